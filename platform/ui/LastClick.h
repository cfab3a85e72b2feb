#pragma once

#include "engine/ui/UiEvent.h"
#include "engine/world/World.h"

namespace Zuvo::Platform
{

/// Where and when somebody clicked last: tells the second half of a double tap, which comes soon after and as near as a finger can.
class LastClick
{
public:
    static constexpr float Finger = 40.0f;    ///< As far apart as two taps of one finger land.

    LastClick() = default;
    explicit LastClick(const UiEvent& click) : _place(click.Position), _at(Clock::Real()) {}

    bool IsRepeatedBy(const UiEvent& click, float reach = Finger, double seconds = 0.5) const
    {
        return Clock::Real() - _at < seconds && glm::distance(click.Position, _place) < reach;
    }

private:
    Vec2 _place{0.0f};
    double _at = -10.0;
};

}
