#pragma once

namespace Zuvo
{

/// For tests that must say the same on a busy machine: while one lives, `Clock::Real` moves by `Clock::Skip` alone.
class HeldClock
{
public:
    HeldClock();
    ~HeldClock();
    HeldClock(const HeldClock&) = delete;
    HeldClock& operator=(const HeldClock&) = delete;
};

}
