/*
 * Speeds up rare happenings so that bots meet them within a test. Direct is meant to be called
 * each frame but acts at most once per simulated second: it starts due events, calls a race until
 * one has been held, and moves the thief to where there is something to take.
 */
#pragma once

#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Testing
{

using namespace Logic;

/// Brings about what would take its time.
class Director
{
public:
    explicit Director(EggSim& sim) : _sim(sim) {}

    void Direct()
    {
        if (_sim.Now < _next)
            return;
        _next = _sim.Now + 1.0;
        // The event is called last, and only once due. If it returns false, it is tried again a
        // second later, and those after it wait.
        if (_due < std::size(Events) && _sim.Elapsed() > Events[_due].At && Events[_due].Call(_sim))
            ++_due;
        if (_sim.Totals.Races == 0)
            CallRace(*_sim.Find("traveller"));
        if (_sim.Elapsed() > 60.0 && _sim.Now > _mischiefAt)
            Waylay(*_sim.Find("thief"));
    }

private:
    struct Event
    {
        double At;    ///< Seconds since the room was opened.
        bool (*Call)(EggSim&);
    };
    static constexpr Event Events[] = {
        {100.0, [](EggSim& sim) { return sim.Butterflies.DebugNow(); }},
        {130.0, [](EggSim& sim) { return sim.Stars.DebugNow(); }},
        {150.0, [](EggSim& sim) { return sim.Raid.DebugNow(true); }},
        {250.0, [](EggSim& sim) { return sim.Rift.DebugNow(RiftBoss::Overlord); }},
    };

    /// For a rider who is somewhere else.
    void CallRace(SimPlayer& rider)
    {
        if (!rider.Riding() || rider.Carry)
            return;
        // The race is started with the rider at the gate, who is then put back.
        const Vec3 at = std::exchange(rider.Position, RaceRules::Gate());
        _sim.Race.Start(rider);
        rider.Position = at;
    }
    /// Brings the thief to somebody with an egg, or to the athlete's incubators.
    void Waylay(SimPlayer& thief)
    {
        // This also keeps the thief from being found as his own victim below.
        if (thief.Carry)
            return;
        const auto hasEgg = [&](const SimPlayer& p)
        { return p.Carry && ValleyLayout::PlotAt(p.Position) < 0 && Spaces::Of(p.Position) == EggSpace::Main; };
        const auto victim = std::ranges::find_if(_sim.Players, hasEgg);
        if (_sim.Totals.Snatches > 0)
            _sim.MoveBody(thief, ValleyLayout::Plot(_sim.Find("athlete")->Plot).Local(12.0f, 0.0f), 0.0f, 0.0);
        else if (victim != _sim.Players.end())
            _sim.MoveBody(thief, victim->Position - Forward * 4.0f, 0.0f, 0.0);
        else
            return;
        // Reached only after a move, so without a victim the search repeats a second later.
        _mischiefAt = _sim.Now + 30.0;
    }

    EggSim& _sim;
    double _next = 0.0, _mischiefAt = 0.0;
    size_t _due = 0;
};

}
