/*
 * Moves a race through its phases, at most one step per call of `Update`. The phase and its start
 * time are the state; durations come from the course.
 */
#include "games/parkour/logic/race/RaceRound.h"

namespace Zuvo::Games::Parkour::Logic
{

float RaceRound::Duration() const
{
    switch (_phase)
    {
    case RacePhase::WaitingForPlayers: return _course.LobbyWaitSeconds;
    case RacePhase::Countdown: return _course.CountdownSeconds;
    case RacePhase::Racing: return _course.TimeLimitSeconds;
    case RacePhase::Results: return _course.ResultsSeconds;
    case RacePhase::Closed: break;
    }
    return 0.0f;
}

double RaceRound::PhaseRemaining(double now) const
{
    return std::max(0.0, Duration() - (now - _phaseStart));
}

bool RaceRound::Update(double now, int runners, int expected, bool allFinished)
{
    const bool timeIsUp = now - _phaseStart >= Duration();
    bool isOver = timeIsUp;
    // An empty lobby waits on past its time, and then starts as soon as one runner is there.
    if (_phase == RacePhase::WaitingForPlayers)
        isOver = runners >= 1 && (runners >= expected || timeIsUp);
    else if (_phase == RacePhase::Racing)
    {
        isOver = allFinished || timeIsUp || runners == 0;
        _timedOut = timeIsUp && !allFinished;
    }
    if (!isOver || _phase == RacePhase::Closed)
        return false;
    // Relies on the phases being declared in the order in which they are played.
    _phase = static_cast<RacePhase>(static_cast<int>(_phase) + 1);
    _phaseStart = now;
    return true;
}

}
