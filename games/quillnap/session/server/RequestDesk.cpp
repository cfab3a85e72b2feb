#include "games/quillnap/session/server/RequestDesk.h"

#include <fmt/format.h>

#include "games/quillnap/logic/events/Sling.h"
#include "games/quillnap/session/EggAgent.h"
#include "games/quillnap/session/server/EggRoom.h"
#include "platform/core/Log.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

SimPlayer* RequestDesk::Ready(EggAgent& a, EggRequest request)
{
    SimPlayer* p = _room.Sim.Find(a.UserId());
    if (!p)
        return nullptr;
    if (p->Loading)
    {
        a.ServerResult(request, EggAgent::FarmLoading);
        return nullptr;
    }
    p->Position = a.Owner().Position();
    p->Yaw = a.Motor()->Facing();
    return p;
}

void RequestDesk::Answer(EggAgent& a, EggRequest request, ActionResult result)
{
    _room.ApplyMoves();
    a.ServerResult(request, result);
    _room.DrainEvents();
    _room.Mirror.All();
}

void RequestDesk::Serve(EggAgent& a, EggRequest request, const Action& action)
{
    if (SimPlayer* p = Ready(a, request))
        Answer(a, request, action(_room.Sim, *p));
}

void RequestDesk::ServerInteract(EggAgent& a, EggInteract kind, int arg, uint32_t seq)
{
    switch (kind)
    {
    case EggInteract::Grab:
    case EggInteract::TakeEgg:
        if (SimPlayer* p = Ready(a, static_cast<EggRequest>(kind)))
        {
            _room.Farms.SyncSaving();
            if (const auto result = _room.Waiting.Check(*p, kind, arg, _room.ServerNow()))
                Answer(a, static_cast<EggRequest>(kind), *result);
        }
        return;
    case EggInteract::Snatch:
        if (!a.ServerDeferSnatch(arg, seq))
            ServerSnatch(a, arg, 0.0);
        return;
    case EggInteract::Hatch: return Serve(a, EggRequest::Hatch, [arg](EggSim& sim, SimPlayer& p) { return sim.Hatching.Hatch(p, arg); });
    case EggInteract::Lock: return Serve(a, EggRequest::Lock, [](EggSim& sim, SimPlayer& p) { return sim.Guards.Lock(p); });
    case EggInteract::FeedFrog: return Serve(a, EggRequest::FeedFrog, [](EggSim& sim, SimPlayer& p) { return sim.Frog.Feed(p); });
    case EggInteract::Shrine: return ServerFuseShrine(a);
    case EggInteract::Vault: return ServerOpenVault(a);
    case EggInteract::Catch: return Serve(a, EggRequest::Catch, [arg](EggSim& sim, SimPlayer& p) { return sim.Butterflies.Catch(p, arg); });
    case EggInteract::Race:
        if (_room.Sim.Race.Joining())
            return Serve(a, EggRequest::JoinRace, [](EggSim& sim, SimPlayer& p) { return sim.Race.Join(p); });
        return Serve(a, EggRequest::StartRace, [](EggSim& sim, SimPlayer& p) { return sim.Race.Start(p); });
    case EggInteract::EnchantShrine: return Serve(a, EggRequest::ShrineTrade, [](EggSim& sim, SimPlayer& p) { return sim.Butterflies.Trade(p); });
    case EggInteract::Board: return Serve(a, EggRequest::Board, [arg](EggSim& sim, SimPlayer& p) { return sim.Train.Board(p, arg != 0); });
    }
}

void RequestDesk::ServerOpenVault(EggAgent& a)
{
    if (SimPlayer* p = Ready(a, EggRequest::OpenVault))
        if (const auto result = _room.Waiting.Check(*p, EggInteract::Vault, 0, _room.ServerNow()))
            Answer(a, EggRequest::OpenVault, *result);
}

// Snatching

ActionResult RequestDesk::Snatch(SimPlayer& thief, int arg, double waited)
{
    const EggAgent* target = EggAgent::ByOwner(static_cast<uint64_t>(std::max(0, arg)));
    SimPlayer* victim = target ? _room.Sim.Find(target->UserId()) : nullptr;
    if (!victim)
        return ActionResult::Unknown;
    victim->Position = target->Owner().Position();
    return _room.Sim.Hands.Snatch(thief, *victim, waited);
}

void RequestDesk::ServerSnatch(EggAgent& a, int arg, double waited)
{
    Serve(a, EggRequest::Snatch, [&](EggSim&, SimPlayer& p)
    {
        _room.Farms.SyncSaving();
        const ActionResult result = Snatch(p, arg, waited);
        if (waited > 0.0)
        {
            ++SnatchesWaited;
            SnatchesWaitedTaken += result == ActionResult::Ok;
            SnatchWaitLongest = std::max(SnatchWaitLongest, waited);
        }
        return result;
    });
}

// Boost and slingshot

void RequestDesk::ServerBoost(EggAgent& a, double pressedAt, uint32_t fromSeq)
{
    Serve(a, EggRequest::Boost, [&](EggSim& sim, SimPlayer& p)
    {
        const ActionResult result = sim.Boosts.Start(p, pressedAt, _room.ServerNow());
        if (result == ActionResult::Ok)
            a.ServerBoostSteps(fromSeq);
        return result;
    });
}

/// Many shots fly in a fight: each shows only what it can have changed.
void RequestDesk::ServerFire(EggAgent& a, int targetHint)
{
    SimPlayer* p = Ready(a, EggRequest::Fire);
    if (!p)
        return;
    const std::vector<SimEvent>& events = _room.Sim.Events;
    const auto before = static_cast<std::ptrdiff_t>(events.size());
    a.ServerResult(EggRequest::Fire, _room.Sim.Slingshot.Fire(*p, targetHint, _room.RoomNow()));
    const bool more = std::any_of(events.begin() + before, events.end(), [](const SimEvent& e) { return e.Kind != SimEventKind::SlingShot; });
    _room.DrainEvents();
    if (more)
        return _room.Mirror.All();
    _room.Mirror.Rift();
    _room.Mirror.Raid();
    _room.Mirror.Monsters();
}

void RequestDesk::ServerFuseShrine(EggAgent& a)
{
    Serve(a, EggRequest::FuseShrine, [&](EggSim& sim, SimPlayer& p)
    {
        const ActionResult result = sim.RiftMarket.FuseShrine(p);
        if (result == ActionResult::TooFar)
            Log::Info(fmt::format("[quillnap] shrine: {} asked {:.1f} m from it (at {:.1f}, {:.1f}; its inputs received {}, done {}): too far.",
                                  Log::Short(p.UserId), Flat::DistanceXZ(p.Position, sim.Layout.ShrineSpot), p.Position.x, p.Position.z,
                                  a.Motor()->LastInputSeq(), a.Motor()->State().LastSeq));
        return result;
    });
}

void RequestDesk::ServerBuy(EggAgent& a, BuyItem item)
{
    Serve(a, EggRequest::Buy, [item](EggSim& sim, SimPlayer& p)
    {
        return item > BuyItem::Sakura ? ActionResult::Unknown : sim.Farming.Buy(p, item);
    });
}

}
