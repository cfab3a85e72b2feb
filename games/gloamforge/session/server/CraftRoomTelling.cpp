// What the server tells players: how everything stands, what happens, and in the end how it went.

#include <cmath>

#include "games/gloamforge/session/CraftAgent.h"
#include "games/gloamforge/session/CraftRunner.h"
#include "games/gloamforge/session/Gateways.h"
#include "games/gloamforge/session/server/CraftRoom.h"
#include "platform/core/Log.h"

#include <fmt/format.h>

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;
using namespace Platform;

// Events

void CraftRoom::TellEvents()
{
    // Telling one may add others: by index.
    for (; _eventsTold < Sim->Events.size(); ++_eventsTold)
        Tell(CraftEvent(Sim->Events[_eventsTold]));
}

// Nothing comes back for a creature that appeared and vanished between two calls of SyncMobs:
// neither the stage nor the list has it then.
std::optional<MobKind> CraftRoom::KindOf(int mob) const
{
    if (const Mob* known = Sim->FindMob(mob))
        return known->Kind;
    // The stage has dropped it already, the list not yet.
    const auto shown = std::ranges::find(Runner.Mobs, static_cast<uint16_t>(mob), &MobNet::Id);
    return shown == Runner.Mobs.end() ? std::nullopt : std::optional(shown->Kind);
}

void CraftRoom::Tell(const CraftEvent& event)
{
    // Stays null for events without a player, and also when the stage's player has no agent here.
    CraftAgent* const agent = event.Player ? _agents.Find(event.Player->Id) : nullptr;
    // Counted ahead of the switch, so events that return from it without being sent as such, like
    // CrystalHidden, are in the tally too.
    _tally.Count(event, KindOf(event.Mob));
    if (agent)
        Affect(*agent, event);
    switch (event.Kind)
    {
    case CraftEventKind::CrystalHidden: return;    // or phones would know where
    case CraftEventKind::ArrowShot:
    case CraftEventKind::FireballShot:
    case CraftEventKind::EyeThrown:
    // For these four the launch itself is the whole message, and no StageEventNet follows.
    case CraftEventKind::OrbSteered: return TellLaunch(event.Mob);
    // A returned fireball needs both: its new flight, and the event for the blow that turned it.
    case CraftEventKind::FireballReturned: TellLaunch(event.Mob); break;
    case CraftEventKind::Victory:
        Log::Info(fmt::format("Gloamforge stage {}: the beacon burns ({}/{}).", Sim->Spec.Stage, Sim->Delivered, Sim->Needed));
        break;
    case CraftEventKind::Defeat:
        Log::Info(fmt::format("Gloamforge stage {}: the last night ended ({}/{}).", Sim->Spec.Stage, Sim->Delivered, Sim->Needed));
        break;
    default: break;
    }

    // An event whose At is exactly Zero has no point of its own and is told at the centre of its
    // cell. Who is 0 when no agent belongs to it.
    const StageEventNet told{.Kind = event.Kind,
                             .Who = agent ? agent->ObjectId() : 0,
                             .At = event.At == Zero ? event.Cell.Center() : event.At,
                             .Value = event.Value,
                             .Mob = WireId(event.Mob)};
    if (event.Kind != CraftEventKind::ShellOpens)
        return Runner.EventRpc.ToAll(told);
    // Hundreds of shells peek all the time. Only those nearby can be seen or heard.
    constexpr float PeekSeen = 48.0f;
    // The distance is measured from where each agent is now, and at exactly 48 nothing is sent.
    // Agents whose OwnerClientId is 0 are passed over.
    for (const auto& [userId, near] : _agents.All())
        if (near.OwnerClientId() != 0 && glm::distance(near.Owner().Position(), told.At) < PeekSeen)
            Runner.EventRpc.To(near.OwnerClientId(), told);
}

void CraftRoom::TellLaunch(int projectile)
{
    // Events are told after the fact, so the projectile may be gone from the stage by now. Then
    // there is no flight left to show.
    const auto found = std::ranges::find(Sim->Projectiles, projectile, &Projectile::Id);
    if (found != Sim->Projectiles.end())
        Runner.ArrowRpc.ToAll(LaunchNet::Of(*found));
}

/// What the stage has done to where a player is.
void CraftRoom::Affect(CraftAgent& agent, const CraftEvent& event)
{
    // Never null here: Tell calls this only with an agent, and it finds one only through
    // event.Player.
    const CraftPlayer& player = *event.Player;
    switch (event.Kind)
    {
    case CraftEventKind::PlayerTaken:
    case CraftEventKind::VoidTook: agent.FloatUntil = 0.0; break;
    // The place comes from the event's cell, while the cases below take the player's position from
    // the stage, which has moved them already.
    case CraftEventKind::PlayerBack:
        agent.FloatUntil = 0.0;
        agent.ServerPut(event.Cell.Feet());
        break;
    case CraftEventKind::GatewayUsed: agent.ServerPut(player.Position, Gateways::AwayFromGate(Sim->Gen.Gateways, event.At)); break;
    case CraftEventKind::EchoBlink: agent.ServerPut(player.Position); break;
    case CraftEventKind::EyeLanded:
        // An eye that did not arrive leaves its thrower where they are.
        if (event.Detail().EyeArrived())
            agent.ServerPut(player.Position);
        break;
    // The stage's time and the server's run from different starts, so only the remainder is
    // carried over: until 130 at stage time 125 leaves 5, which at server time 1000 gives 1005. A
    // float that has already run out ends now.
    case CraftEventKind::Floated: agent.FloatUntil = Runner.ServerTime() + std::max(0.0f, player.FloatUntil - Sim->Time); break;
    default: break;
    }
}

// How things stand

void CraftRoom::Mirror()
{
    // Capped before the cast, because 40000 would come out negative in 16 bits.
    const auto few = [](int count) { return static_cast<int16_t>(std::min(count, 32767)); };
    Runner.State = CraftStateNet{.Stage = static_cast<uint8_t>(Sim->Spec.Stage),
                                 .Outcome = Sim->Outcome,
                                 .Started = Sim->Started,
                                 .Needed = few(Sim->Needed),
                                 .Delivered = few(Sim->Delivered),
                                 .StartedAt = _startedAt,
                                 .WorldHash = _copies.Hash()};
    // An agent whose player the stage doesn't know keeps the values it last had.
    for (const auto& [userId, agent] : _agents.All())
        if (const CraftPlayer* player = Sim->Find(userId))
            Mirror(agent, *player);
}

void CraftRoom::Mirror(CraftAgent& agent, const CraftPlayer& player)
{
    // Rounded up, so 0.2 health still shows as 1, and 0 shows only when nothing is left.
    agent.Health = static_cast<uint8_t>(std::clamp(std::ceil(player.Health), 0.0f, 255.0f));
    agent.Down = player.Down;
    agent.Taken = player.Taken;
    agent.Pack = PackNet::From(player.Items);
    agent.Food = static_cast<uint8_t>(std::clamp(std::ceil(player.Food), 0.0f, CraftPlayer::MostFood));
    agent.Armor = static_cast<uint8_t>(player.Armor());
    agent.Pumpkin = player.WearsPumpkin;
    agent.Withering = Sim->Withering(player);
    // Comes after the events in Flush, so it also takes back a float that was told in the same
    // round.
    if (!player.Alive())
        agent.FloatUntil = 0.0;
    agent.Smelt = SmeltNet::From(player, Sim->Time);
    // Having a bed is not enough: its block may have been broken or its place built over since, so
    // the world is asked each time.
    agent.BedReady = player.HasBed && Sim->World().Get(player.Bed) == Block::Bed && Sim->World().CanStand(player.Bed, 2);
    agent.Delivered = static_cast<int16_t>(std::min(player.Delivered, 32767));
}

/// The stage and the list know creatures in the same order, so one walk finds who is gone, who has moved and who is new.
void CraftRoom::SyncMobs()
{
    // Everything before this index already matches the stage. With 1, 2, 3 in the list and 1, 3, 4
    // in the stage, 1 is updated, 2 removed, 3 updated and 4 added. Were the orders to differ,
    // creatures that still live would be removed and added again.
    int at = 0;
    for (const Mob& mob : Sim->Mobs)
    {
        while (at < Runner.Mobs.Count() && Runner.Mobs[at].Id != MobNet::IdOf(mob))
            Runner.Mobs.RemoveAt(at);
        // The end of the list is reached without a match, so this creature is new to the players.
        // Only then does the tally see it.
        if (at == Runner.Mobs.Count())
        {
            Runner.Mobs.Add(MobNet::From(mob));
            _tally.Saw(mob);
        }
        else
            Runner.Mobs.Set(at, MobNet::From(mob));
        ++at;
    }
    // Whatever is left lies behind the stage's last creature and is gone. A stage without
    // creatures empties the whole list here.
    while (Runner.Mobs.Count() > at)
        Runner.Mobs.RemoveAt(Runner.Mobs.Count() - 1);
}

// The end

void CraftRoom::ReportWhenOver()
{
    if (_reported || Sim->Outcome == StageOutcome::Playing)
        return;
    // Set before the work, so nothing that Finish sets off can report a second time.
    _reported = true;
    constexpr std::array Words{"", "victory", "defeat", "aborted"};
    // Words is read by the outcome's number, so its order has to follow StageOutcome.
    GameOutcome outcome{Words[static_cast<size_t>(Sim->Outcome)], Sim->Elapsed, {}};
    for (const CraftPlayer& player : Sim->Players)
    {
        // A victory counts only for those present at the end; the others still get their stats.
        // Active time can't exceed the stage's own.
        PlayerOutcome result{.UserId = player.Id,
                             .Completed = Sim->Outcome == StageOutcome::Victory && player.Present,
                             .ActiveSeconds = std::min(player.ActiveSeconds, Sim->Elapsed)};
        // The score is the stage's number, so winning stage 7 gives 7. Without completion it is
        // left as it was.
        if (result.Completed)
            result.Score = Sim->Spec.Stage;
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
    Log::Info(_tally.Summary(*Sim, outcome.Outcome, Runner.Edits.Count()));
    Runner.Finish(outcome);
}

}
