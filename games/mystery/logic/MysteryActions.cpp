#include <algorithm>
#include <cmath>

#include "base/Math.h"
#include "games/mystery/logic/MysteryMatch.h"
#include "games/mystery/logic/Station.h"

// What players do between meetings, and the meetings themselves.
namespace Zuvo::Games::Mystery::Logic
{

using enum MysteryResult;

namespace
{

constexpr size_t MostClues = 12;

/// Held times are sums of steps: a millisecond less is as long.
bool IsLongEnough(float held, float needed)
{
    return held + 0.001f >= needed;
}

}

// Work

MysteryResult MysteryMatch::CompleteTask(int playerId, std::string_view taskId, float heldSeconds)
{
    MysteryPlayer* p = Find(playerId);
    if (_phase != MysteryPhase::Roam)
        return WrongPhase;
    if (!CanAct(p))
        return NotAllowed;
    const Station::StationTask* task = Station::Find(taskId);
    const auto slot = std::ranges::find(p->Tasks, taskId, &TaskSlot::TaskId);
    if (!task || slot == p->Tasks.end())
        return NotAssigned;
    if (slot->Done)
        return AlreadyDone;
    if (!IsLongEnough(heldSeconds, task->Seconds))
        return NotLongEnough;
    slot->Done = true;
    if (slot->Fake)
        return Ok;
    ++p->TasksDone;
    Emit({.Kind = MysteryEventKind::TaskProgress, .Value = RoundToInt(TaskProgress() * 100.0f)});
    CheckWin();
    return Ok;
}

MysteryResult MysteryMatch::DoChore(int playerId, std::string_view choreId, float heldSeconds)
{
    MysteryPlayer* p = Find(playerId);
    if (_phase == MysteryPhase::Lobby || _phase == MysteryPhase::Ended)
        return WrongPhase;
    if (!p || !p->IsSpirit() || !p->Connected)
        return NotAllowed;
    if (std::ranges::find(Station::Chores, choreId) == Station::Chores.end())
        return NotAssigned;
    if (p->ChoreCooldown > 0.0f)
        return OnCooldown;
    if (!IsLongEnough(heldSeconds, Config.ChoreSeconds))
        return NotLongEnough;
    p->ChoreCooldown = Config.ChoreCooldown;
    ++p->SpiritPoints;
    return Ok;
}

// Saboteurs, and what mends their deeds

MysteryResult MysteryMatch::Freeze(int saboteurId, int victimId, int zone)
{
    MysteryPlayer *saboteur = Find(saboteurId), *victim = Find(victimId);
    if (_phase != MysteryPhase::Roam)
        return WrongPhase;
    if (!CanAct(saboteur) || saboteur->Role != MysteryRole::Saboteur)
        return NotAllowed;
    if (!victim || victim->State != PlayerState::Active || victim->Role == MysteryRole::Saboteur || victim->Invulnerable)
        return InvalidTarget;
    if (saboteur->FreezeCooldown > 0.0f)
        return OnCooldown;
    victim->State = PlayerState::Frozen;
    ++saboteur->Freezes;
    saboteur->FreezeCooldown = Config.FreezeCooldown;
    _statues.push_back({victimId, zone});
    Emit({MysteryEventKind::YouWereFrozen, Audience::Player, victimId, victimId, zone});
    AddClue(ClueKind::SensorTripped, zone);
    CheckWin();
    return Ok;
}

MysteryResult MysteryMatch::Sabotage(int saboteurId, SabotageKind kind, int zone)
{
    const MysteryPlayer* saboteur = Find(saboteurId);
    if (_phase != MysteryPhase::Roam)
        return WrongPhase;
    if (!CanAct(saboteur) || saboteur->Role != MysteryRole::Saboteur)
        return NotAllowed;
    if (kind == SabotageKind::None || kind > SabotageKind::Heater)
        return InvalidTarget;
    if (_sabotage != SabotageKind::None)
        return Busy;
    if (_sabotageCooldown > 0.0f)
        return OnCooldown;
    _sabotage = kind;
    _sabotageTimeLeft = kind == SabotageKind::Heater ? Config.HeaterDeadline : 0.0f;
    _sabotageCooldown = Config.SabotageCooldown;
    Emit({.Kind = MysteryEventKind::SabotageStarted, .Value = static_cast<int>(kind)});
    AddClue(ClueKind::BreakerThrown, zone);
    return Ok;
}

MysteryResult MysteryMatch::FixSabotage(int playerId, float heldSeconds)
{
    if (_phase != MysteryPhase::Roam)
        return WrongPhase;
    if (!CanAct(Find(playerId)))
        return NotAllowed;
    if (_sabotage == SabotageKind::None)
        return NothingToFix;
    if (!IsLongEnough(heldSeconds, Config.FixSeconds))
        return NotLongEnough;
    ClearSabotage(playerId);
    return Ok;
}

void MysteryMatch::ClearSabotage(int fixedBy)
{
    const SabotageKind kind = std::exchange(_sabotage, SabotageKind::None);
    _sabotageTimeLeft = 0.0f;
    Emit({.Kind = MysteryEventKind::SabotageFixed, .Subject = fixedBy, .Value = static_cast<int>(kind)});
}

void MysteryMatch::AddClue(ClueKind kind, int zone)
{
    _clues.push_back({kind, zone, _elapsed});
    if (_clues.size() > MostClues)
        _clues.erase(_clues.begin());
    Emit({.Kind = MysteryEventKind::ClueAdded, .Subject = static_cast<int>(kind), .Value = zone});
}

// Meetings

MysteryResult MysteryMatch::Report(int reporterId, int victimId)
{
    if (_phase != MysteryPhase::Roam)
        return WrongPhase;
    if (!CanAct(Find(reporterId)))
        return NotAllowed;
    const auto statue = std::ranges::find(_statues, victimId, &Statue::VictimId);
    if (statue == _statues.end())
        return InvalidTarget;
    if (statue->Reported)
        return AlreadyDone;
    StartMeeting(MeetingReason::Report, reporterId, victimId);
    return Ok;
}

MysteryResult MysteryMatch::CallEmergency(int playerId)
{
    MysteryPlayer* p = Find(playerId);
    if (_phase != MysteryPhase::Roam)
        return WrongPhase;
    if (!CanAct(p))
        return NotAllowed;
    if (p->EmergenciesLeft < 1)
        return AlreadyDone;
    if (_emergencyCooldown > 0.0f)
        return OnCooldown;
    if (_sabotage == SabotageKind::Heater)
        return Busy;
    --p->EmergenciesLeft;
    StartMeeting(MeetingReason::Emergency, playerId, -1);
    return Ok;
}

void MysteryMatch::StartMeeting(MeetingReason reason, int caller, int victim)
{
    if (_sabotage != SabotageKind::None)
        ClearSabotage(-1);
    for (Statue& statue : _statues)
        if (!std::exchange(statue.Reported, true))
            Emit({.Kind = MysteryEventKind::StatueReported, .Subject = statue.VictimId, .Value = statue.Zone});
    _votes.clear();
    _meeting = MeetingView{.Reason = reason, .CalledBy = caller, .ReportedVictim = victim};
    _phase = MysteryPhase::Discuss;
    _phaseLeft = Config.DiscussSeconds;
    Emit({.Kind = MysteryEventKind::MeetingStarted, .Subject = caller, .Value = static_cast<int>(reason)});
}

MysteryResult MysteryMatch::Vote(int voterId, int targetId)
{
    if (_phase != MysteryPhase::Vote)
        return WrongPhase;
    if (!CanAct(Find(voterId)))
        return NotAllowed;
    if (_votes.contains(voterId))
        return AlreadyVoted;
    const MysteryPlayer* target = Find(targetId);
    if (targetId != SkipVote && (!target || target->State != PlayerState::Active))
        return InvalidTarget;
    _votes[voterId] = targetId;
    Emit({.Kind = MysteryEventKind::VoteCast, .Subject = voterId});
    if (AllVoted())
        ResolveVote();
    return Ok;
}

bool MysteryMatch::AllVoted() const
{
    return std::ranges::all_of(_players, [this](const MysteryPlayer& p) { return !CanAct(&p) || _votes.contains(p.Id); });
}

void MysteryMatch::ResolveVote()
{
    std::map<int, int> tally;
    int skips = 0;
    for (const auto& [voter, targetId] : _votes)
    {
        const MysteryPlayer* target = Find(targetId);
        if (!target)
        {
            ++skips;
            continue;
        }
        if (target->Role == MysteryRole::Saboteur)
            ++Find(voter)->CorrectVotes;
        if (target->State == PlayerState::Active)    // players who have left meanwhile can't be ejected
            ++tally[targetId];
    }

    // The most votes, more than any other's and than the skips
    int ejected = -1, most = skips;
    for (const auto& [targetId, votes] : tally)
        if (votes >= most)
        {
            ejected = votes > most ? targetId : -1;
            most = votes;
        }
    MysteryPlayer* out = Find(ejected);
    if (out)
        out->State = PlayerState::Ejected;

    _meeting->Tally = tally;
    _meeting->Skips = skips;
    _meeting->Ejected = ejected;
    _phase = MysteryPhase::Result;
    _phaseLeft = Config.ResultSeconds;
    Emit({.Kind = MysteryEventKind::MeetingResult, .Subject = ejected, .Value = out && Config.RevealRoleOnEject ? static_cast<int>(out->Role) : -1});
    CheckWin();
}

void MysteryMatch::ResumeRoam()
{
    _meeting.reset();
    _votes.clear();
    _phase = MysteryPhase::Roam;
    _emergencyCooldown = Config.EmergencyCooldown;
    for (MysteryPlayer& p : _players)
        if (p.Role == MysteryRole::Saboteur)
            p.FreezeCooldown = std::max(p.FreezeCooldown, Config.FirstFreezeDelay);
}

}
