#pragma once

#include "base/Random.h"

namespace Zuvo::Games::Scp
{

/// Nobody stares at one thing for ever: eyes stray now and then, more often and for longer the less skilled they are.
class Glances
{
public:
    /// Seconds from one to the next, for the average player, and how long they are for the worst and the best.
    struct Habit
    {
        float Earliest, Latest, Longest, Shortest;
    };

    Glances(const Habit& habit) : _habit(habit) {}

    /// It has just come into view.
    void Begin(double now, float skill) { _next = now + Pause(skill); }
    /// Whether the eyes are elsewhere.
    bool Stray(double now, float skill)
    {
        if (now >= _next)
        {
            _until = now + Lerp(_habit.Longest, _habit.Shortest, skill);
            _next = _until + Pause(skill);
        }
        return now < _until;
    }

private:
    float Pause(float skill) const { return Random::Shared().Range(_habit.Earliest, _habit.Latest) * (skill + 0.5f); }

    const Habit _habit;
    double _next = 0.0, _until = 0.0;
};

}
