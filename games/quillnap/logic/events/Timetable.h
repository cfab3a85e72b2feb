#pragma once

#include <algorithm>
#include <cmath>

namespace Zuvo::Games::Quillnap::Logic
{

/// An event that comes again and again: first after `First` seconds of a room, then every `Every`, each time for `Lasts`. All
/// take elapsed room time, seconds since the room's first step; one that is negative or not finite lies before everything.
template <int First, int Every, int Lasts>
struct Timetable
{
    static constexpr double FirstSeconds = First, EverySeconds = Every, LastsSeconds = Lasts;

    static constexpr double StartOf(int k) { return FirstSeconds + EverySeconds * std::max(0, k); }

    /// Which one is on, or -1.
    static int OnAt(double elapsed)
    {
        const int k = LastStarted(elapsed);
        return k >= 0 && elapsed < StartOf(k) + LastsSeconds ? k : -1;
    }
    static bool IsOn(double elapsed) { return OnAt(elapsed) >= 0; }
    static double SecondsLeft(double elapsed)
    {
        const int k = OnAt(elapsed);
        return k >= 0 ? StartOf(k) + LastsSeconds - elapsed : 0.0;
    }
    /// 0 while one is on.
    static double UntilNext(double elapsed)
    {
        if (!std::isfinite(elapsed) || elapsed < 0.0)
            return FirstSeconds;
        return IsOn(elapsed) ? 0.0 : StartOf(LastStarted(elapsed) + 1) - elapsed;
    }

private:
    static int LastStarted(double elapsed)
    {
        if (!std::isfinite(elapsed) || elapsed < FirstSeconds)
            return -1;
        return static_cast<int>(std::floor((elapsed - FirstSeconds) / EverySeconds));
    }
};

}
