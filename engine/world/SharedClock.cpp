/*
 * Tells the time from a board in memory that several processes map, or from the machine's steady
 * clock when the environment names none. One atomic pointer, opened on first use and opened anew
 * by `Join`, decides which of the two the functions here go by. `Frame` reports back on the same
 * board when this process last began a frame.
 */
#include "engine/world/SharedClock.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <stdexcept>
#include <thread>

#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

namespace Zuvo
{

namespace
{

using SharedClock::Board;

double Steady()
{
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

/// None for almost everybody.
Board* Open()
{
#ifndef ZUVO_RELEASE
    const char* const name = std::getenv(SharedClock::Variable);
    const int file = name ? ::open(name, O_RDWR | O_CLOEXEC) : -1;
    if (file < 0)
        return nullptr;
    void* const memory = ::mmap(nullptr, sizeof(Board), PROT_READ | PROT_WRITE, MAP_SHARED, file, 0);
    ::close(file);
    return memory == MAP_FAILED ? nullptr : static_cast<Board*>(memory);
#else
    return nullptr;
#endif
}

std::atomic<Board*>& Shared()
{
    static std::atomic<Board*> board = Open();
    return board;
}

}

void SharedClock::Join()
{
    Shared() = Open();
}

double SharedClock::Now()
{
    const Board* const board = Shared();
    return board ? board->Now.load() : Steady();
}

double SharedClock::Waited()
{
    const Board* const board = Shared();
    return board ? std::max(Steady() - board->Now, 0.0) : 0.0;
}

void SharedClock::SleepUntil(double moment)
{
    // While the clock waits, what is left stays as short as it is.
    const double least = Shared() ? 0.001 : 0.0;
    // Asks the clock again after each sleep, since the shared one may have stood still meanwhile.
    for (double left; (left = moment - Now()) > 0.0;)
        std::this_thread::sleep_for(std::chrono::duration<double>(std::max(left, least)));
}

void SharedClock::Frame()
{
    Board* const board = Shared();
    if (!board)
        return;
    // Claimed once, on the first frame with a board. The swap from 0 to the process id is atomic,
    // so two processes can't get the same place.
    static Member* const mine = [board]
    {
        for (Member& member : board->Members)
            if (int free = 0; member.Process.compare_exchange_strong(free, ::getpid()))
                return &member;
        throw std::runtime_error("Too many processes follow the shared clock");
    }();
    mine->FrameAt = board->Now.load();
}

}
