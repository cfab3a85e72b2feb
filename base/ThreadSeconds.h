#pragma once

#include <ctime>

namespace Zuvo
{

/// How long this thread has worked so far: other programs on the machine don't count.
inline double ThreadSeconds()
{
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + 1e-9 * static_cast<double>(time.tv_nsec);
}

}
