/*
 * Checks players' requests against where their agents stand on the server and leaves roles,
 * cooldowns and votes to the rules. Work takes time: BeginWork notes the spot, StepWork adds up
 * the time for as long as MayWork agrees, and CompleteWork then hands the deed to the rules.
 * Freeze, Report, Sabotage, Vote and Chat are settled within the call and return a result. Freeze
 * and Sabotage also refresh visibility when they succeed, as both change who may see whom.
 */
#include <boost/describe/enum_to_string.hpp>
#include <fmt/format.h>

#include "engine/world/World.h"
#include "games/mystery/logic/Station.h"
#include "games/mystery/logic/StationMap.h"
#include "games/mystery/session/MysteryAgent.h"
#include "games/mystery/session/MysteryRunner.h"
#include "games/mystery/session/MysteryStatue.h"
#include "games/mystery/session/server/MysteryRoom.h"
#include "platform/core/Log.h"
#include "platform/logic/ChatText.h"

// What players ask for: who stands where is judged here, everything else by the rules.
namespace Zuvo::Games::Mystery
{

using namespace Platform;
using Platform::Logic::Flat::DistanceXZ;
using boost::describe::enum_to_string;
using enum MysteryResult;

namespace
{

constexpr float BellSeconds = 1.0f;
constexpr float OtherSeconds = 3.0f;    // for a console without a task

int ZoneOf(const Vec3& place)
{
    // A place in no zone gives a negative number, which counts as zone 0 here.
    return std::max(0, StationMap::Current().ZoneAt(place));
}

bool IsWithin(const MysteryAgent& agent, const Vec3& place, float reach)
{
    // Only the distance along the floor counts, not height, and the slack accepts a player
    // slightly beyond the nominal reach.
    return DistanceXZ(agent.Owner().Position(), place) <= reach + StationMap::ServerReachSlack;
}

}

bool MysteryRoom::CanMove(int seat) const
{
    // Outside meetings this holds for any seat number, even one without a player. During a meeting
    // only spirits may move.
    if (!IsMeeting(Match.Phase()))
        return true;
    const MysteryPlayer* p = Match.Find(seat);
    return p && p->IsSpirit();
}

// Work: whoever holds on long enough at one spot gets it done

float MysteryRoom::WorkSeconds(const Spot& spot) const
{
    switch (spot.Kind)
    {
    case SpotKind::Chore: return Match.Config.ChoreSeconds;
    case SpotKind::Fix: return Match.Config.FixSeconds;
    case SpotKind::Bell: return BellSeconds;
    case SpotKind::Console: break;
    }
    // Consoles end up here: their time comes from the station's task with the spot's id.
    const Station::StationTask* task = Station::Find(spot.Id);
    return task ? task->Seconds : OtherSeconds;
}

bool MysteryRoom::MayWork(const MysteryAgent& agent, const Spot& spot) const
{
    const MysteryPlayer* p = Match.Find(agent.Seat);
    // StepWork asks again at each step, so walking off, losing the connection or a change of state
    // ends work that was allowed when it began.
    if (!p || !p->Connected || !IsWithin(agent, spot.Position, StationMap::Reach(spot)))
        return false;
    const MysteryPhase phase = Match.Phase();
    // Chores are for spirits and go on through meetings. All other spots need an active player and
    // the Roam phase.
    if (spot.Kind == SpotKind::Chore)
        return p->IsSpirit() && phase != MysteryPhase::Lobby && phase != MysteryPhase::Ended;
    return p->State == PlayerState::Active && phase == MysteryPhase::Roam;
}

void MysteryRoom::BeginWork(MysteryAgent& agent, size_t spot)
{
    const auto& spots = StationMap::Current().Spots;
    // An index beyond the list is dropped without an answer, while a spot that may not be worked
    // at is answered with NotAllowed.
    if (spot >= spots.size())
        return;
    if (!MayWork(agent, spots[spot]))
        return agent.ResultRpc.ToOwner(MysteryAction::Work, NotAllowed);
    // Stored one higher, so that 0 can mean no work: index 4 becomes 5, and StepWork subtracts the
    // one again. The byte has room for indices up to 254.
    agent.WorkSpot = static_cast<uint8_t>(spot + 1);
    agent.WorkProgress = 0.0f;
    // Beginning again, even at the same spot, loses the time already held.
    _seats[agent.Seat].Worked = 0.0f;
}

void MysteryRoom::StopWork(MysteryAgent& agent)
{
    // The seat's Worked keeps its old value, which does no harm because BeginWork clears it before
    // it counts again.
    agent.WorkSpot = 0;
    agent.WorkProgress = 0.0f;
}

void MysteryRoom::StepWork(Seat& seat)
{
    MysteryAgent& agent = *seat.Agent;
    if (agent.WorkSpot == 0)
        return;
    const Spot& spot = StationMap::Current().Spots[agent.WorkSpot - 1u];
    if (!MayWork(agent, spot))
        return StopWork(agent);
    seat.Worked += SimStep;
    const float seconds = WorkSeconds(spot);
    // After 1.5 of 3 seconds this is 0.5. A spot that takes no time counts as full, which avoids
    // dividing by zero.
    agent.WorkProgress = seconds > 0.0f ? Clamp01(seat.Worked / seconds) : 1.0f;
    // Many steps of 0.1 can add up to a hair less than the whole. Without the small margin such
    // work would need one step more; the bell's second takes ten.
    if (seat.Worked + 0.0001f < seconds)
        return;
    const MysteryResult result = CompleteWork(agent, spot, seat.Worked);
    // The spot is an element of the map's list, so it can still be read for the answer after the
    // agent has let go of it.
    StopWork(agent);
    agent.ResultRpc.ToOwner(spot.Kind == SpotKind::Bell ? MysteryAction::Emergency : MysteryAction::Work, result);
}

MysteryResult MysteryRoom::CompleteWork(const MysteryAgent& agent, const Spot& spot, float held)
{
    const auto complete = [&]
    {
        switch (spot.Kind)
        {
        case SpotKind::Console: return Match.CompleteTask(agent.Seat, spot.Id, held);
        case SpotKind::Chore: return Match.DoChore(agent.Seat, spot.Id, held);
        case SpotKind::Bell: return Match.CallEmergency(agent.Seat);
        case SpotKind::Fix: break;
        }
        // Addresses are compared, so the spot must be the map's own element and not a copy. A fix
        // counts only at the spot that belongs to the sabotage now active.
        return StationMap::Current().FixFor(Match.ActiveSabotage()) == &spot ? Match.FixSabotage(agent.Seat, held) : NothingToFix;
    };
    const MysteryResult result = complete();
    Log::Info(fmt::format("[mystery] t={:.0f} seat {} worked {}:{} for {:.1f}s -> {}", Match.Elapsed(), int(agent.Seat),
                          enum_to_string(spot.Kind, "?"), spot.Id, held, enum_to_string(result, "?")));
    // Set whatever the result, so a refused deed also brings fresh views.
    _viewsDirty = true;
    return result;
}

// Deeds

MysteryResult MysteryRoom::Freeze(const MysteryAgent& agent, int targetSeat)
{
    // A search rather than an index, because indexing would add an entry for a seat number that
    // doesn't exist.
    const auto found = _seats.find(targetSeat);
    MysteryAgent* target = found == _seats.end() ? nullptr : found->second.Agent.Get();
    if (!target || target == &agent || !IsWithin(agent, target->Owner().Position(), StationMap::FreezeReach))
        return InvalidTarget;
    // The place is noted before the rules act, and serves both for the zone they are told and for
    // the statue. Until they answer Ok, nothing in the room changes.
    const Vec3 place = target->Owner().Position();
    const MysteryResult result = Match.Freeze(agent.Seat, targetSeat, ZoneOf(place));
    if (result != Ok)
        return result;
    StopWork(*target);
    SpawnStatue(targetSeat, place, target->Motor()->Facing());
    // The victim and the new statue fall under other rules of sight at once, not at the next
    // timer.
    RefreshVisibility();
    return Ok;
}

void MysteryRoom::SpawnStatue(int victimSeat, const Vec3& position, float facing)
{
    Object& object = *Templates::Create(Runner.InWorld(), MysteryRunner::StatueTemplate, position, AngleAxis(facing, Up));
    MysteryStatue& statue = *object.Get<MysteryStatue>();
    // The victim and the check are set before Spawn, so the statue is complete when it first goes
    // out to clients.
    statue.VictimSeat = static_cast<uint8_t>(victimSeat);
    statue.Net().VisibilityCheck = [this, &statue](uint64_t client) { return CanSeeStatue(client, statue); };
    statue.Net().Spawn();
    _seats[victimSeat].Statue = statue;
}

MysteryResult MysteryRoom::Report(const MysteryAgent& agent, int victimSeat)
{
    const auto found = _seats.find(victimSeat);
    const MysteryStatue* statue = found == _seats.end() ? nullptr : found->second.Statue.Get();
    // The reporter must be near the statue; where the victim's own agent has gone since doesn't
    // matter.
    if (!statue || !IsWithin(agent, statue->Owner().Position(), StationMap::ReportReach))
        return InvalidTarget;
    return Match.Report(agent.Seat, victimSeat);
}

MysteryResult MysteryRoom::Sabotage(const MysteryAgent& agent, SabotageKind kind)
{
    const MysteryResult result = Match.Sabotage(agent.Seat, kind, ZoneOf(agent.Owner().Position()));
    if (result == Ok)
        RefreshVisibility();    // in the dark the crew loses sight of each other
    return result;
}

MysteryResult MysteryRoom::Vote(const MysteryAgent& agent, int target)
{
    return Match.Vote(agent.Seat, target);
}

// Chat

MysteryResult MysteryRoom::Chat(const MysteryAgent& agent, ChatChannel channel, std::string_view text)
{
    if (!Match.CanWrite(agent.Seat, channel))
        return NotAllowed;
    // Permission is tested first, so a line for a closed channel uses up nothing. A line that is
    // then rejected for its text has already been counted.
    if (!_seats[agent.Seat].Chat.Take(Now()))
        return OnCooldown;
    const std::optional<std::string> clean = Platform::Logic::ChatText::Clean(text, Platform::Logic::ChatText::MaxLength);
    if (!clean)
        return InvalidTarget;
    // ChatText limits the length first; this cut then keeps the line within 500 bytes, so that it
    // fits a ChatLine.
    const ChatLine line = CutUtf8(*clean, ChatBytes);
    for (const int reader : Match.Readers(channel))
        if (const Seat& seat = _seats[reader]; seat.Who && seat.Who->Connected)
            Runner.ChatLineRpc.To(seat.Who->ClientId, channel, agent.Seat, line);
    return Ok;
}

}
