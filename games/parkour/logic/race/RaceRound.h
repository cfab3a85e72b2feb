#pragma once

#include "games/parkour/logic/course/CourseDefinition.h"
#include "games/parkour/logic/race/RaceTypes.h"

namespace Zuvo::Games::Parkour::Logic
{

/// The clock of one race, from the lobby to the results. Times are seconds of the session's clock.
class RaceRound
{
public:
    RaceRound(const CourseDefinition& course, double now) : _course(course), _phaseStart(now) {}

    RacePhase Phase() const { return _phase; }
    double PhaseStart() const { return _phaseStart; }
    /// The race has ended by its time limit.
    bool TimedOut() const { return _timedOut; }

    double PhaseRemaining(double now) const;
    /// Goes on to the next phase when it is time, and says so. In the lobby `runners` counts who can start, later who has a
    /// seat, also while their line is down; `expected` is how many there should be.
    bool Update(double now, int runners, int expected, bool allFinished);

private:
    /// Seconds of the present phase.
    float Duration() const;

    const CourseDefinition& _course;
    double _phaseStart;
    RacePhase _phase = RacePhase::WaitingForPlayers;
    bool _timedOut = false;
};

}
