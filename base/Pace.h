#pragma once

namespace Zuvo
{

/// Lets one thing through, and the next only a while later.
class Pace
{
public:
    explicit constexpr Pace(double seconds) : _seconds(seconds) {}

    /// `now` in seconds, by a clock that never goes back, such as `Clock::Real()`.
    bool Ready(double now) const { return now >= _last + _seconds; }
    bool Take(double now)
    {
        const bool isReady = Ready(now);
        if (isReady)
            _last = now;
        return isReady;
    }
    /// As if something had just come through.
    void Restart(double now) { _last = now; }
    /// When something came through last.
    double Last() const { return _last; }

private:
    double _seconds;
    double _last = -1e9;
};

}
