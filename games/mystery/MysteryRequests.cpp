/*
 * Answers on the server what a player's agent asks to do. Requests that depend on place are first
 * checked for distance, then _match decides by the rules and its result goes back to the caller. A
 * freeze or a sabotage changes who may see whom, so those two refresh visibility at once instead
 * of waiting for the runner's timer. Finished work marks the views as stale, so fresh ones go out
 * early.
 */
#include <boost/describe/enum_to_string.hpp>
#include <fmt/format.h>

#include "engine/world/World.h"
#include "games/mystery/MysteryAgent.h"
#include "games/mystery/MysteryRunner.h"
#include "games/mystery/MysteryStatue.h"
#include "games/mystery/logic/Station.h"
#include "games/mystery/logic/StationMap.h"
#include "platform/core/Log.h"
#include "platform/logic/ChatText.h"

// What players ask for, on the server: who stands where is judged here, everything else by the rules.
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

// A negative answer from ZoneAt becomes zone 0, so the rules get a zone number that is not
// negative.
int ZoneOf(const Vec3& place)
{
    return std::max(0, StationMap::Current().ZoneAt(place));
}

// The slack allows for the server's idea of a position differing a little from what the player saw
// when the prompt appeared.
bool IsWithin(const MysteryAgent& agent, const Vec3& place, float reach)
{
    return DistanceXZ(agent.Owner().Position(), place) <= reach + StationMap::ServerReachSlack;
}

}

bool MysteryRunner::ServerCanMove(int seat) const
{
    // Everybody may move outside meetings, also before there is a match; during one only spirits
    // may, and an unknown seat may not.
    if (!_match || !IsMeeting(_match->Phase()))
        return true;
    const MysteryPlayer* p = std::as_const(*_match).Find(seat);
    return p && p->IsSpirit();
}

// Work

float MysteryRunner::WorkSeconds(const Spot& spot) const
{
    // Chores and fixes read _match without a check, so a match must exist before this is called.
    switch (spot.Kind)
    {
    case SpotKind::Chore: return _match->Config.ChoreSeconds;
    case SpotKind::Fix: return _match->Config.FixSeconds;
    case SpotKind::Bell: return BellSeconds;
    case SpotKind::Console: break;
    }
    const Station::StationTask* task = Station::Find(spot.Id);
    return task ? task->Seconds : OtherSeconds;
}

// Says only who may stand and work here now; whether this piece of work is still due is left to
// the match in ServerCompleteWork.
bool MysteryRunner::ServerMayWork(const MysteryAgent& agent, const Spot& spot) const
{
    const MysteryPlayer* p = _match ? std::as_const(*_match).Find(agent.Seat) : nullptr;
    if (!p || !p->Connected || !IsWithin(agent, spot.Position, StationMap::Reach(spot)))
        return false;
    const MysteryPhase phase = _match->Phase();
    if (spot.Kind == SpotKind::Chore)
        return p->IsSpirit() && phase != MysteryPhase::Lobby && phase != MysteryPhase::Ended;
    return p->State == PlayerState::Active && phase == MysteryPhase::Roam;
}

MysteryResult MysteryRunner::ServerCompleteWork(const MysteryAgent& agent, const Spot& spot, float held)
{
    const auto complete = [&]
    {
        switch (spot.Kind)
        {
        case SpotKind::Console: return _match->CompleteTask(agent.Seat, spot.Id, held);
        case SpotKind::Chore: return _match->DoChore(agent.Seat, spot.Id, held);
        case SpotKind::Bell: return _match->CallEmergency(agent.Seat);
        case SpotKind::Fix: break;
        }
        // Addresses are compared, so the spot must be the map's own entry; a copy would give
        // NothingToFix.
        return StationMap::Current().FixFor(_match->ActiveSabotage()) == &spot ? _match->FixSabotage(agent.Seat, held) : NothingToFix;
    };
    const MysteryResult result = complete();
    Log::Info(fmt::format("[mystery] t={:.0f} seat {} worked {}:{} for {:.1f}s -> {}", _match->Elapsed(), int(agent.Seat), enum_to_string(spot.Kind, "?"),
                          spot.Id, held, enum_to_string(result, "?")));
    _viewsDirty = true;
    return result;
}

// Deeds

MysteryResult MysteryRunner::ServerFreeze(const MysteryAgent& agent, int targetSeat)
{
    // Uses find, as indexing with an unknown seat would add an empty entry.
    const auto found = _seats.find(targetSeat);
    MysteryAgent* target = found == _seats.end() ? nullptr : found->second.Agent.Get();
    if (!_match || !target || target == &agent || !IsWithin(agent, target->Owner().Position(), StationMap::FreezeReach))
        return InvalidTarget;
    // Read before the freeze, so zone and statue share one place, whatever Freeze sets off.
    const Vec3 place = target->Owner().Position();
    const MysteryResult result = _match->Freeze(agent.Seat, targetSeat, ZoneOf(place));
    if (result != Ok)
        return result;
    target->StopWork();
    SpawnStatue(targetSeat, place, target->Motor()->Facing());
    RefreshVisibility();
    return Ok;
}

void MysteryRunner::SpawnStatue(int victimSeat, const Vec3& position, float facing)
{
    Object& object = *Templates::Create(InWorld(), StatueTemplate, position, AngleAxis(facing, Up));
    MysteryStatue& statue = *object.Get<MysteryStatue>();
    // The victim's number and the visibility check are in place before Spawn, so the first sending
    // already goes by them.
    statue.VictimSeat = static_cast<uint8_t>(victimSeat);
    statue.Net().VisibilityCheck = [this, &statue](uint64_t client) { return CanSeeStatue(client, statue); };
    statue.Net().Spawn();
    _seats[victimSeat].Statue = statue;
}

MysteryResult MysteryRunner::ServerReport(const MysteryAgent& agent, int victimSeat)
{
    const auto found = _seats.find(victimSeat);
    // A report needs the statue that SpawnStatue stored with the seat; once it is gone, there is
    // nothing to report.
    const MysteryStatue* statue = found == _seats.end() ? nullptr : found->second.Statue.Get();
    if (!_match || !statue || !IsWithin(agent, statue->Owner().Position(), StationMap::ReportReach))
        return InvalidTarget;
    return _match->Report(agent.Seat, victimSeat);
}

MysteryResult MysteryRunner::ServerSabotage(const MysteryAgent& agent, SabotageKind kind)
{
    if (!_match)
        return NotAllowed;
    const MysteryResult result = _match->Sabotage(agent.Seat, kind, ZoneOf(agent.Owner().Position()));
    if (result == Ok)
        RefreshVisibility();    // in the dark the crew loses sight of each other
    return result;
}

MysteryResult MysteryRunner::ServerVote(const MysteryAgent& agent, int target)
{
    return _match ? _match->Vote(agent.Seat, target) : NotAllowed;
}

// Chat

MysteryResult MysteryRunner::ServerChat(const MysteryAgent& agent, ChatChannel channel, std::string_view text)
{
    if (!_match || !_match->CanWrite(agent.Seat, channel))
        return NotAllowed;
    // Counted before the text is examined, so rejected text uses up the allowance too.
    if (!_seats[agent.Seat].Chat.Take(InWorld().Time()))
        return OnCooldown;
    const std::optional<std::string> clean = Platform::Logic::ChatText::Clean(text, Platform::Logic::ChatText::MaxLength);
    if (!clean)
        return InvalidTarget;
    const ChatLine line = CutUtf8(*clean, ChatBytes);
    for (const int reader : _match->Readers(channel))
        if (const Seat& seat = _seats[reader]; seat.Who && seat.Who->Connected)
            ChatLineRpc.To(seat.Who->ClientId, channel, agent.Seat, line);
    return Ok;
}

}
