#include "games/quillnap/session/server/Holds.h"

#include <algorithm>

#include "games/quillnap/session/EggAgent.h"
#include "games/quillnap/session/server/EggRoom.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

// Metres from the player. A little more than the action itself allows: somebody who walks up may begin early
constexpr float VaultReach = 3.5f, NestReach = 2.7f, IncubatorReach = 2.3f;

// What can be in reach, by number: nests by their global index, then incubators and the vault
constexpr int IncubatorKey = 1000, VaultKey = 2000;

struct HoldKind
{
    float Seconds;
    int FirstKey;
    EggRequest Request;
};

HoldKind KindOf(EggInteract kind)
{
    switch (kind)
    {
    case EggInteract::Vault: return {HandRules::VaultHold, VaultKey, EggRequest::OpenVault};
    case EggInteract::TakeEgg: return {HandRules::TheftHold, IncubatorKey, EggRequest::TakeEgg};
    default: return {HandRules::GrabHold, 0, EggRequest::Grab};
    }
}

}

ActionResult Holds::Before(const SimPlayer& p, EggInteract kind, int arg, double now) const
{
    const EggSim& sim = _room.Sim;
    return kind == EggInteract::Vault     ? sim.Vault.MayOpen(p, now, true)
           : kind == EggInteract::TakeEgg ? sim.Hands.MayTakeEgg(p, arg / PlotSpec::IncubatorSpots, arg % PlotSpec::IncubatorSpots, now, true)
                                          : sim.Hands.MayGrab(p, arg, now, true);
}

ActionResult Holds::Perform(SimPlayer& p, EggInteract kind, int arg)
{
    EggSim& sim = _room.Sim;
    return kind == EggInteract::Vault     ? sim.Vault.Open(p)
           : kind == EggInteract::TakeEgg ? sim.Hands.TakeEgg(p, arg / PlotSpec::IncubatorSpots, arg % PlotSpec::IncubatorSpots)
                                          : sim.Hands.Grab(p, arg);
}

bool Holds::HeldLongEnough(const Reach& reach, EggInteract kind, int arg, double now) const
{
    const HoldKind hold = KindOf(kind);
    const auto target = std::ranges::find(reach.Targets, hold.FirstKey + arg, &Reach::Target::Key);
    return target != reach.Targets.end() && now - target->Since >= hold.Seconds * DwellShare;
}

std::optional<ActionResult> Holds::Check(SimPlayer& p, EggInteract kind, int arg, double now)
{
    if (const ActionResult refused = Before(p, kind, arg, now); refused != ActionResult::Ok)
        return refused;
    Reach& reach = _room.Guests.find(p.UserId)->second.InReach;
    if (HeldLongEnough(reach, kind, arg, now))
        return Perform(p, kind, arg);
    reach.Pending = {kind, arg, now + KindOf(kind).Seconds + HoldGrace};
    return std::nullopt;
}

void Holds::FindInReach(const SimPlayer& p, double now)
{
    const EggSim& sim = _room.Sim;
    const auto isNear = [&p](const Vec3& place, float reach) { return Flat::DistanceXZ(p.Position, place) <= reach; };
    _inReach.clear();
    if (p.Away || p.Stunned(now))
        return;
    if (isNear(sim.Layout.VaultSpot, VaultReach))
        _inReach.push_back(VaultKey);
    if (p.Carrying())
        return;

    if (const int biome = Spaces::BiomeAt(p.Position); biome >= 0)
        for (int i = 0; i < ValleyLayout::NestsPerBiome; ++i)
            if (const int nest = ValleyLayout::NestIndex(biome, i); sim.Nests[nest].HasEgg() && isNear(sim.Nests[nest].Nest.Position, NestReach))
                _inReach.push_back(nest);
    if (const int at = ValleyLayout::PlotAt(p.Position); at >= 0 && at != p.Plot && sim.Plots[at].Owner)
        for (int slot = 0; slot < PlotSpec::IncubatorSpots; ++slot)
            if (const PlotState& plot = sim.Plots[at];
                !plot.Taken[slot] && isNear(plot.Spec->Incubators[slot], IncubatorReach) && plot.Owner->Farm.EggIn(slot))
                _inReach.push_back(IncubatorKey + at * PlotSpec::IncubatorSpots + slot);
}

void Holds::UpdateDwell(double now)
{
    for (auto& [userId, guest] : _room.Guests)
    {
        SimPlayer* p = _room.Sim.Find(userId);
        if (!p)
            continue;
        FindInReach(*p, now);
        auto& targets = guest.InReach.Targets;
        std::erase_if(targets, [this](const Reach::Target& t) { return std::ranges::find(_inReach, t.Key) == _inReach.end(); });
        for (const int key : _inReach)
            if (std::ranges::find(targets, key, &Reach::Target::Key) == targets.end())
                targets.push_back({key, now});
        if (guest.InReach.Pending)
            Settle(guest, *p, now);
    }
}

void Holds::Settle(Guest& guest, SimPlayer& p, double now)
{
    const auto [kind, arg, until] = *guest.InReach.Pending;
    ActionResult result = Before(p, kind, arg, now);
    if (result == ActionResult::Ok)
    {
        if (HeldLongEnough(guest.InReach, kind, arg, now))
            result = Perform(p, kind, arg);
        else if (now > until)
            result = ActionResult::TooFar;
        else
            return;
    }
    guest.InReach.Pending.reset();
    if (EggAgent* agent = _room.AgentOf(p.UserId))
        _room.Desk.Answer(*agent, KindOf(kind).Request, result);
}

}
