#pragma once

#include <array>
#include <atomic>

namespace Zuvo
{

/// For tests whose game servers and players are processes of their own. They all live by one clock, which waits for whoever gets too
/// little of the processor: on a busy machine the same things happen, only more slowly. Without a test it is the machine's own.
namespace SharedClock
{

/// What the processes share: a file that each of them finds by this variable of its environment.
inline constexpr const char* Variable = "ZUVO_CLOCK";

struct Member
{
    std::atomic<int> Process;       ///< 0 while the place is free.
    std::atomic<double> FrameAt;    ///< Start of its main thread's last frame.
};
struct Board
{
    std::atomic<double> Now;        ///< By the test alone.
    std::array<Member, 100> Members;
};

/// Seconds of the machine's steady clock, less those that the shared one has waited.
double Now();
/// Seconds that it has waited so far.
double Waited();
/// Puts this thread to sleep until `Now` is there.
void SleepUntil(double moment);

/// The main thread begins a frame.
void Frame();
/// Follows the board that the environment names. Processes that start with the variable do so by themselves.
void Join();

}

}
