#pragma once

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <functional>
#include <stdexcept>
#include <string>
#include <utility>

#include <dirent.h>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include "Patience.h"
#include "engine/world/SharedClock.h"

namespace Zuvo::Platform::Testing
{

/// Moves the shared clock of this test program and of all processes that it starts. Time passes as outside, but it waits while one of
/// them is late with its frame for want of the processor; not for one that sleeps or was stopped.
class ClockKeeper
{
public:
    /// From now on until the program ends.
    static void Start() { static const ClockKeeper keeper; }

    ClockKeeper(const ClockKeeper&) = delete;
    ClockKeeper& operator=(const ClockKeeper&) = delete;

private:
    static constexpr double LongestFrame = 1.0 / 30;    ///< Seconds after which it waits for the next one.
    static constexpr double LongestStep = 0.01;         ///< Of the clock, when this keeper itself comes late.

    ClockKeeper() : _file(std::filesystem::temp_directory_path() / ("zuvo-clock-" + std::to_string(::getpid())))
    {
        const int file = ::open(_file.c_str(), O_RDWR | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
        void* const memory = ::ftruncate(file, sizeof(SharedClock::Board)) == 0
                                 ? ::mmap(nullptr, sizeof(SharedClock::Board), PROT_READ | PROT_WRITE, MAP_SHARED, file, 0)
                                 : MAP_FAILED;
        ::close(file);
        if (memory == MAP_FAILED)
            throw std::runtime_error("The tests' clock has no place for its file: " + _file.string());
        auto& board = *static_cast<SharedClock::Board*>(memory);
        board.Now = Steady();
        _process = ::fork();
        if (_process == 0)
            Keep(board);
        ::munmap(memory, sizeof board);
        ::setenv(SharedClock::Variable, _file.c_str(), 1);
        SharedClock::Join();
    }
    ~ClockKeeper()
    {
        ::kill(_process, SIGKILL);
        ::waitpid(_process, nullptr, 0);
        std::filesystem::remove(_file);
    }

    static double Steady() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

    [[noreturn]] static void Keep(SharedClock::Board& board)
    {
        ::prctl(PR_SET_PDEATHSIG, SIGKILL);
        ::close_range(3, ~0U, 0);
        for (double last = Steady();;)
        {
            ::usleep(2000);
            const double now = Steady(), passed = std::min(now - std::exchange(last, now), LongestStep);
            const auto isLate = [&](SharedClock::Member& member)
            { return member.Process != 0 && board.Now - member.FrameAt > LongestFrame && WantsProcessor(member); };
            if (std::ranges::none_of(board.Members, isLate))
                board.Now = board.Now + passed;
        }
    }

    static bool WantsProcessor(SharedClock::Member& member)
    {
        const std::string folder = "/proc/" + std::to_string(member.Process) + "/task/";
        DIR* const threads = ::opendir(folder.c_str());
        if (!threads)
            member.Process = 0;    // It has ended.
        bool wants = false;
        while (const dirent* thread = threads && !wants ? ::readdir(threads) : nullptr)
            wants = std::strchr("RD", StateOf(folder + thread->d_name + "/stat")) != nullptr;
        if (threads)
            ::closedir(threads);
        return wants;
    }
    /// The letter behind the program's name: R for one that runs or would like to, D for one that waits for the disk.
    static char StateOf(const std::string& file)
    {
        char text[64] = {};
        const int stat = ::open(file.c_str(), O_RDONLY);
        const bool isRead = stat >= 0 && ::read(stat, text, sizeof text - 1) > 0;
        ::close(stat);
        const char* const name = isRead ? std::strrchr(text, ')') : nullptr;
        return name ? name[2] : '-';
    }

    const std::filesystem::path _file;
    pid_t _process = 0;
};

/// Lets this many seconds pass for all processes.
inline void Rest(double seconds)
{
    SharedClock::SleepUntil(SharedClock::Now() + seconds);
}

/// Waits for what other processes do. The seconds are those of an idle machine: only what hangs takes longer.
inline bool Happens(const std::function<bool()>& condition, double seconds)
{
    for (const double end = SharedClock::Now() + seconds * Patience; SharedClock::Now() < end && !condition();)
        Rest(0.02);
    return condition();
}

}
