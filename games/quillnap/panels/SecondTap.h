#pragma once

#include <optional>

#include "engine/world/World.h"

namespace Zuvo::Games::Quillnap
{

/// What can't be undone takes two taps on the same thing. In between its button asks whether the player means it. A double tap
/// counts as one: panels see to that.
template <typename Thing>
class SecondTap
{
public:
    static constexpr double Seconds = 3.0;

    /// True for the second one.
    bool Take(const Thing& thing)
    {
        const bool second = Awaited(thing);
        _thing = second ? std::nullopt : std::optional(thing);
        _until = Clock::Real() + Seconds;
        return second;
    }
    bool Awaited(const Thing& thing) const { return _thing == thing && Clock::Real() <= _until; }
    void Forget() { _thing.reset(); }

private:
    std::optional<Thing> _thing;
    double _until = 0.0;
};

}
