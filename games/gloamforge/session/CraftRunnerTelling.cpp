// What the server tells players: how everything stands, what happens, and in the end how it went.

#include <cmath>

#include "games/gloamforge/logic/stage/ServerStage.h"
#include "games/gloamforge/session/CraftAgent.h"
#include "games/gloamforge/session/CraftRunner.h"
#include "games/gloamforge/session/Gateways.h"
#include "platform/core/Log.h"

#include <fmt/format.h>

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

// Events

void CraftRunner::TellEvents()
{
    // Telling one may add others: by index.
    for (; _eventsTold < _sim->Events.size(); ++_eventsTold)
        Tell(CraftEvent(_sim->Events[_eventsTold]));
}

std::optional<MobKind> CraftRunner::KindOf(int mob) const
{
    if (const Mob* known = _sim->FindMob(mob))
        return known->Kind;
    // The stage has dropped it already, the list not yet.
    const auto shown = std::ranges::find(Mobs, static_cast<uint16_t>(mob), &MobNet::Id);
    return shown == Mobs.end() ? std::nullopt : std::optional(shown->Kind);
}

void CraftRunner::Tell(const CraftEvent& event)
{
    CraftAgent* const agent = event.Player ? _agents.Find(event.Player->Id) : nullptr;
    _tally.Count(event, KindOf(event.Mob));
    if (agent)
        Affect(*agent, event);
    switch (event.Kind)
    {
    case CraftEventKind::CrystalHidden: return;    // or phones would know where
    case CraftEventKind::ArrowShot:
    case CraftEventKind::FireballShot:
    case CraftEventKind::EyeThrown:
    case CraftEventKind::OrbSteered: return TellLaunch(event.Mob);
    case CraftEventKind::FireballReturned: TellLaunch(event.Mob); break;
    case CraftEventKind::Victory: Log::Info(fmt::format("Gloamforge stage {}: the beacon burns ({}/{}).", _spec->Stage, _sim->Delivered, _sim->Needed)); break;
    case CraftEventKind::Defeat: Log::Info(fmt::format("Gloamforge stage {}: the last night ended ({}/{}).", _spec->Stage, _sim->Delivered, _sim->Needed)); break;
    default: break;
    }

    const StageEventNet told{event.Kind, agent ? agent->ObjectId() : 0, event.At == Zero ? event.Cell.Center() : event.At, event.Value,
                             WireId(event.Mob)};
    if (event.Kind != CraftEventKind::ShellOpens)
        return EventRpc.ToAll(told);
    // Hundreds of shells peek all the time. Only those nearby can be seen or heard.
    constexpr float PeekSeen = 48.0f;
    for (const auto& [userId, near] : _agents.All())
        if (near.OwnerClientId() != 0 && glm::distance(near.Owner().Position(), told.At) < PeekSeen)
            EventRpc.To(near.OwnerClientId(), told);
}

void CraftRunner::TellLaunch(int projectile)
{
    const auto found = std::ranges::find(_sim->Projectiles, projectile, &Projectile::Id);
    if (found != _sim->Projectiles.end())
        ArrowRpc.ToAll(LaunchNet::Of(*found));
}

/// What the stage has done to where a player is.
void CraftRunner::Affect(CraftAgent& agent, const CraftEvent& event)
{
    const CraftPlayer& player = *event.Player;
    switch (event.Kind)
    {
    case CraftEventKind::PlayerTaken:
    case CraftEventKind::VoidTook: agent.FloatUntil = 0.0; break;
    case CraftEventKind::PlayerBack:
        agent.FloatUntil = 0.0;
        agent.ServerPut(event.Cell.Feet());
        break;
    case CraftEventKind::GatewayUsed: agent.ServerPut(player.Position, Gateways::AwayFromGate(_sim->Gen.Gateways, event.At)); break;
    case CraftEventKind::EchoBlink: agent.ServerPut(player.Position); break;
    case CraftEventKind::EyeLanded:
        if (event.Value == 0)
            agent.ServerPut(player.Position);
        break;
    case CraftEventKind::Floated: agent.FloatUntil = ServerTime() + std::max(0.0f, player.FloatUntil - _sim->Time); break;
    default: break;
    }
}

// How things stand

void CraftRunner::Mirror()
{
    const auto few = [](int count) { return static_cast<int16_t>(std::min(count, 32767)); };
    State = CraftStateNet{.Stage = static_cast<uint8_t>(_spec->Stage),
                          .Outcome = _sim->Outcome,
                          .Started = _sim->Started,
                          .Needed = few(_sim->Needed),
                          .Delivered = few(_sim->Delivered),
                          .StartedAt = _startedAt,
                          .WorldHash = _copies.Hash()};
    for (const auto& [userId, agent] : _agents.All())
        if (const CraftPlayer* player = _sim->Find(userId))
            Mirror(agent, *player);
}

void CraftRunner::Mirror(CraftAgent& agent, const CraftPlayer& player)
{
    agent.Health = static_cast<uint8_t>(std::clamp(std::ceil(player.Health), 0.0f, 255.0f));
    agent.Down = player.Down;
    agent.Taken = player.Taken;
    agent.Pack = PackNet::From(player.Items);
    agent.Food = static_cast<uint8_t>(std::clamp(std::ceil(player.Food), 0.0f, CraftPlayer::MostFood));
    agent.Armor = static_cast<uint8_t>(player.Armor());
    agent.Pumpkin = player.WearsPumpkin;
    agent.Withering = _sim->Withering(player);
    if (!player.Alive())
        agent.FloatUntil = 0.0;
    agent.Smelt = SmeltNet::From(player, _sim->Time);
    agent.BedReady = player.HasBed && _sim->World().Get(player.Bed) == Block::Bed && _sim->World().CanStand(player.Bed, 2);
    agent.Delivered = static_cast<int16_t>(std::min(player.Delivered, 32767));
}

/// The stage and the list know creatures in the same order, so one walk finds who is gone, who has moved and who is new.
void CraftRunner::SyncMobs()
{
    int at = 0;
    for (const Mob& mob : _sim->Mobs)
    {
        while (at < Mobs.Count() && Mobs[at].Id != MobNet::IdOf(mob))
            Mobs.RemoveAt(at);
        if (at == Mobs.Count())
        {
            Mobs.Add(MobNet::From(mob));
            _tally.Saw(mob);
        }
        else
            Mobs.Set(at, MobNet::From(mob));
        ++at;
    }
    while (Mobs.Count() > at)
        Mobs.RemoveAt(Mobs.Count() - 1);
}

// The end

void CraftRunner::ReportWhenOver()
{
    if (_reported || _sim->Outcome == StageOutcome::Playing)
        return;
    _reported = true;
    constexpr std::array Words{"", "victory", "defeat", "aborted"};
    GameOutcome outcome{Words[static_cast<size_t>(_sim->Outcome)], _sim->Elapsed, {}};
    for (const CraftPlayer& player : _sim->Players)
    {
        PlayerOutcome result{.UserId = player.Id,
                             .Completed = _sim->Outcome == StageOutcome::Victory && player.Present,
                             .ActiveSeconds = std::min(player.ActiveSeconds, _sim->Elapsed)};
        if (result.Completed)
            result.Score = _spec->Stage;
        result.Stats = {{"crystalsDelivered", player.Delivered}, {"blocksMined", player.Mined},
                        {"blocksPlaced", player.Placed},         {"timesTaken", player.TimesTaken},
                        {"downs", player.Downs},                 {"animalsKilled", player.AnimalsKilled},
                        {"itemsCrafted", player.Crafted},        {"itemsSmelted", player.Smelted},
                        {"foodEaten", player.Eaten},             {"chestsOpened", player.ChestsOpened},
                        {"arrowsShot", player.ArrowsShot},       {"creaturesBeaten", _tally.BeatenBy(player.Id)}};
        if (_debugged)
            result.Cheats = {"debug"};
        outcome.Players.push_back(std::move(result));
    }
    Log::Info(_tally.Summary(*_sim, outcome.Outcome, Edits.Count()));
    Finish(outcome);
}

}
