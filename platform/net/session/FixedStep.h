#pragma once

#include <algorithm>
#include <limits>

namespace Zuvo::Platform
{

/// Cuts frames of any length into steps of one length, so that rules play the same at any frame rate:
///
///     _steps.Add(InWorld().FrameSeconds());
///     while (!_isOver && _steps.Take())
///         Step();
class FixedStep
{
public:
    /// Both in seconds. Of a longer pause only `maxCatchUp` is played afterwards: nobody could have acted in the rest, and a
    /// server that plays it all in one frame stalls again. Leave it out where the steps themselves are the game's clock.
    explicit FixedStep(double seconds, double maxCatchUp = std::numeric_limits<double>::infinity())
        : _seconds(seconds), _maxCatchUp(std::max(maxCatchUp, seconds))
    {}

    void Add(double frameSeconds) { _unspent = std::min(_unspent + frameSeconds, _maxCatchUp); }
    /// True for each step that is due.
    bool Take()
    {
        if (_unspent < _seconds)
            return false;
        _unspent -= _seconds;
        return true;
    }
    /// Seconds that have passed and are not played yet: the age of the step that has just been taken.
    double Unspent() const { return _unspent; }

private:
    double _seconds;
    double _maxCatchUp;
    double _unspent = 0.0;
};

}
