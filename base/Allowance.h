#pragma once

#include <algorithm>

namespace Zuvo
{

/// How much somebody may ask or send: some of it at once, and a fixed amount a second on average. Whoever keeps it drops what is too much,
/// so that nobody can keep a server busy; the other side may count along and wait instead.
class Allowance
{
public:
    Allowance(double burst, double perSecond) : _burst(burst), _perSecond(perSecond), _left(burst) {}

    /// `now` in seconds, by a clock that never goes back, such as `Clock::Real()`.
    double Left(double now) const { return std::min(_burst, _left + (now - _at) * _perSecond); }
    /// Pays for one request, or for that many bytes. False when that is more than is left: nothing is paid then.
    bool Take(double now, double amount = 1.0)
    {
        _left = Left(now);
        _at = now;
        if (_left < amount)
            return false;
        _left -= amount;
        return true;
    }

private:
    double _burst;
    double _perSecond;
    double _left;
    double _at = 0.0;
};

}
