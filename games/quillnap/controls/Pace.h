#pragma once

#include "engine/world/World.h"

namespace Zuvo::Games::Quillnap
{

/// Lets one thing through, and the next only a while later: fingers are faster than the server cares to answer.
class Pace
{
public:
    explicit Pace(double seconds = 0.15) : _seconds(seconds) {}

    bool Take()
    {
        if (Clock::Real() - _last < _seconds)
            return false;
        _last = Clock::Real();
        return true;
    }

private:
    double _seconds;
    double _last = -10.0;
};

}
