#pragma once

namespace Zuvo
{

/// For tests that must say the same on a busy machine: while one lives, `Clock::Real` moves by `Clock::Skip` alone, and
/// connections do their work with the frames of those who hold them.
class HeldClock
{
public:
    static bool IsHeld();

    HeldClock();
    ~HeldClock();
    HeldClock(const HeldClock&) = delete;
    HeldClock& operator=(const HeldClock&) = delete;
};

}
