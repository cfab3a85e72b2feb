#pragma once

#include <set>

#include "games/gloamforge/bot/CraftBotPilot.h"
#include "games/gloamforge/logic/stage/items/CraftHints.h"
#include "games/gloamforge/session/CraftParty.h"

namespace Zuvo::Games::Gloamforge::Testing
{

/// Somebody new to the game. They play by the pilot, but never run, and before each thing that the screen tells them for the first time
/// they stand, look around and read. A blow ends that.
class Newcomer final : public Platform::IBotPilot
{
public:
    static constexpr double Reads = 20.0;    // seconds

    Newcomer(const Machine& here, CraftBotPilot& pilot) : _here(here), _pilot(pilot) {}

    void Tick(Platform::BotHands& hands, float dt) override
    {
        const CraftAgent& me = *_here.Agent();
        const double now = _here.Here.Time();
        const bool isHurt = me.Health < std::exchange(_health, me.Health);
        if (_here.Runner().State->Started && _known.insert(NextThing(me)).second)
            _readsUntil = now + Reads;
        if (isHurt || me.Down)
            _readsUntil = now;
        if (now < _readsUntil)
            hands.Look = static_cast<float>(std::fmod(now * 40.0, 360.0));
        else
            _pilot.Tick(hands, dt);
        hands.Sprint = false;
    }
    std::string Outcome() const override { return _pilot.Outcome(); }

private:
    /// A step on the way to the pickaxe, then crystals, then the beacon.
    int NextThing(const CraftAgent& me) const
    {
        constexpr int Crystals = 100, Beacon = 101;
        if (me.Pack->Has(Item::Crystal))
            return Beacon;
        const bool atTable = CraftReach::IsAtHand(_here.Grid(), me.Owner().Position(), Station::Table);
        const CraftHint step = CraftHints::Next(me.Pack.Value(), atTable, false, _here.Runner().Spec()->CrystalTier, me.Food, false);
        return step == CraftHint::None && _here.Runner().Clock().IsDark() ? Crystals : static_cast<int>(step);
    }

    const Machine& _here;
    CraftBotPilot& _pilot;
    std::set<int> _known{static_cast<int>(CraftHint::None)};
    double _readsUntil = 0.0;
    uint8_t _health = 100;
};

}
