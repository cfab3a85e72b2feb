#include <gtest/gtest.h>

#include <cstdlib>
#include <string_view>

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/syscall.h>
#include <unistd.h>

#include "backend/Program.h"

namespace
{

/// Seconds that the served backend's clock is ahead of the machine's: in a file that tests write to.
volatile const int64_t* ahead = nullptr;

void TakeClock()
{
    const char* const name = std::getenv("ZUVO_TEST_CLOCK");
    const int file = name ? ::open(name, O_RDONLY) : -1;
    void* const shared = ::mmap(nullptr, sizeof *ahead, PROT_READ, MAP_SHARED, file, 0);
    ahead = shared == MAP_FAILED ? nullptr : static_cast<const int64_t*>(shared);
}

}

/// In place of the system's, for this whole program.
extern "C" int clock_gettime(clockid_t clock, timespec* time) noexcept
{
    const auto result = static_cast<int>(::syscall(SYS_clock_gettime, clock, time));
    if (clock == CLOCK_REALTIME && ahead)
        time->tv_sec += *ahead;
    return result;
}

/// The tests start this same program in a second role, "serve": a real backend in a process of its own, which may be killed.
int main(int count, char** words)
{
    if (count > 1 && std::string_view(words[1]) == "serve")
    {
        TakeClock();
        return Zuvo::Backend::RunProgram(count - 1, words + 1);
    }
    testing::InitGoogleTest(&count, words);
    return RUN_ALL_TESTS();
}
