#pragma once

#include "engine/graphics/Particles.h"

namespace Zuvo::Games::Gloamforge
{

/// A moment that comes again and again.
class Every
{
public:
    /// Whether it has come. `seconds`: how long until the next one.
    bool Due(double now, const FloatRange& seconds)
    {
        if (now < _next)
            return false;
        _next = now + seconds.Pick(Random::Shared());
        return true;
    }
    void Now() { _next = 0.0; }

private:
    double _next = 0.0;
};

}
