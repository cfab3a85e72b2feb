#include "games/quillnap/session/server/RequestDesk.h"

#include <fmt/format.h>

#include "games/quillnap/logic/events/Sling.h"
#include "games/quillnap/session/EggAgent.h"
#include "games/quillnap/session/server/EggRoom.h"
#include "platform/core/Log.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

/// Requests that one action of one feature answers.
ActionResult Do(EggSim& sim, SimPlayer& p, EggRequest request, const RequestNumbers& with)
{
    const auto [first, second, third] = with;
    switch (request)
    {
    // The farm
    case EggRequest::Buy:
        return first > static_cast<int>(BuyItem::Sakura) ? ActionResult::Unknown : sim.Farming.Buy(p, static_cast<BuyItem>(first));
    case EggRequest::EquipBest: return sim.Farming.EquipBest(p);
    case EggRequest::Equip: return sim.Farming.Equip(p, first, second != 0);
    case EggRequest::Sell: return sim.Farming.Sell(p, first);
    case EggRequest::Fuse: return sim.Farming.Fuse(p, first);
    case EggRequest::Rebirth: return sim.Farming.Rebirth(p);
    case EggRequest::Lock: return sim.Guards.Lock(p);
    case EggRequest::Trap: return sim.Guards.PlaceTrap(p);
    case EggRequest::Hatch: return sim.Hatching.Hatch(p, first);
    case EggRequest::FeedFrog: return sim.Frog.Feed(p);
    case EggRequest::OpenChest: return sim.Frog.OpenChest(p);
    // Rift and lab
    case EggRequest::Offer: return sim.RiftMarket.Offer(p, first, second, third);
    case EggRequest::BossShop: return sim.RiftMarket.Buy(p, static_cast<BossItem>(first));
    case EggRequest::UseLuminous: return sim.RiftMarket.UseLuminous(p, static_cast<uint8_t>(first));
    case EggRequest::UseCharm: return sim.RiftMarket.UseCharm(p);
    case EggRequest::LabOffer: return sim.Lab.Offer(p, static_cast<uint8_t>(first), static_cast<uint8_t>(second), static_cast<uint8_t>(third));
    case EggRequest::ExperimentShop: return sim.Lab.Buy(p, static_cast<ExperimentItem>(first));
    case EggRequest::UseBooster: return sim.Lab.UseBooster(p, static_cast<BoosterKind>(first));
    // Valley and forest
    case EggRequest::Catch: return sim.Butterflies.Catch(p, first);
    case EggRequest::ShrineTrade: return sim.Butterflies.Trade(p);
    case EggRequest::UseEssence: return sim.Butterflies.UseEssence(p, first);
    case EggRequest::UseStar: return sim.Stars.Use(p, first);
    case EggRequest::Mount: return sim.Riding.Mount(p, first != 0, second);
    case EggRequest::StartRace: return sim.Race.Start(p);
    case EggRequest::JoinRace: return sim.Race.Join(p);
    case EggRequest::PlayLute: return sim.Forest.PlayLute(p);
    // Dimension
    case EggRequest::BuyTicket: return sim.Candy.BuyTicket(p);
    case EggRequest::Board: return sim.Train.Board(p, first != 0);
    case EggRequest::PumpkinBuy: return sim.Candy.BuyEgg(p);
    default: return ActionResult::Unknown;
    }
}

}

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

void RequestDesk::Serve(EggAgent& a, EggRequest request, const RequestNumbers& with)
{
    switch (request)
    {
    case EggRequest::Fire: return ServerFire(a, with[0]);
    case EggRequest::OpenVault: return ServerOpenVault(a);
    case EggRequest::FuseShrine: return ServerFuseShrine(a);
    default: return Serve(a, request, [&](EggSim& sim, SimPlayer& p) { return Do(sim, p, request, with); });
    }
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
    case EggInteract::Hatch: return Serve(a, EggRequest::Hatch, RequestNumbers{arg});
    case EggInteract::Lock: return Serve(a, EggRequest::Lock, RequestNumbers{});
    case EggInteract::FeedFrog: return Serve(a, EggRequest::FeedFrog, RequestNumbers{});
    case EggInteract::Shrine: return ServerFuseShrine(a);
    case EggInteract::Vault: return ServerOpenVault(a);
    case EggInteract::Catch: return Serve(a, EggRequest::Catch, RequestNumbers{arg});
    case EggInteract::Race: return Serve(a, _room.Sim.Race.Joining() ? EggRequest::JoinRace : EggRequest::StartRace, RequestNumbers{});
    case EggInteract::EnchantShrine: return Serve(a, EggRequest::ShrineTrade, RequestNumbers{});
    case EggInteract::Board: return Serve(a, EggRequest::Board, RequestNumbers{arg});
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

}
