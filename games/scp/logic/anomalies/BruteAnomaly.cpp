/*
 * Drives the shared behaviour of brutes as one state machine. `Prowl` first sits out a timed
 * state, then takes whoever is in reach, then asks `Sense` for a goal, and only then moves. While
 * `State` is `Hunting`, `_goal` is set: `HuntAt` and `CalmDown` change the two together, and
 * bashing leaves the goal alone.
 */
#include "games/scp/logic/anomalies/BruteAnomaly.h"

#include "games/scp/logic/anomalies/Senses.h"

namespace Zuvo::Games::Scp::Logic
{

void BruteAnomaly::HuntAt(const Vec3& goal)
{
    _goal = goal;
    State = Hunting;
}

void BruteAnomaly::CalmDown()
{
    _goal.reset();
    State = Roaming;
}

void BruteAnomaly::Prowl(SiteMatch& m, float dt, const Habits& habits)
{
    constexpr float Arrived = 0.9f;

    if (State == Bashing || State == habits.Eating)
    {
        if (m.Time < _until)
            return;
        if (State == Bashing)
            m.BreakDoor(_door);
        State = State == Bashing ? _afterBash : uint8_t{Roaming};
        return;
    }
    if (SitePlayer* p = FirstInReach(m, Position, habits.TakeReach))
    {
        Seize(m, *p);
        // Resets `State` to `Roaming`, so it has to come before `Eating` is set.
        CalmDown();
        State = habits.Eating;
        _until = m.Time + habits.EatSeconds;
        return;
    }
    if (const std::optional<Vec3> prey = Sense(m))
        HuntAt(*prey);

    if (State == Hunting)
    {
        // A door to smash is checked first, since `BashAhead` changes `State` and no walking may
        // follow in that step. No route or arrival ends the hunt.
        if (!BashAhead(m, habits) && (Walk(m, *_goal, habits.HuntSpeed * dt, UnlockedDoors{m}, habits.StopShort) < 0.0f ||
                                      DistanceXZ(*_goal, Position) <= Arrived + WalkSlack))
            CalmDown();
    }
    else if (Pauses(m))
        return;
    else if (!_goal)
        _goal = SomeRoom(m);
    else if (!BashAhead(m, habits))
        Stroll(m, _goal, habits.RoamSpeed * dt, UnlockedDoors{m}, Arrived);
}

bool BruteAnomaly::BashAhead(SiteMatch& m, const Habits& habits)
{
    const SiteDoor* door = DoorAhead(m, Position, NextPoint(*_goal), habits.BashReach);
    if (door == nullptr)
        return false;
    _door = door->Id;
    // Kept so that a hunt interrupted by a door resumes as a hunt.
    _afterBash = State;
    _until = m.Time + habits.BashSeconds;
    State = Bashing;
    Face(door->Center, Around);
    TellAt(m, door->Center, Event::AnomalyMoved, door->Id);
    return true;
}

}
