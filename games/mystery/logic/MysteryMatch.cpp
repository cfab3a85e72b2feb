/*
 * Runs a match from the first seat to the last result, with no clock of its own: nothing moves on
 * unless the caller ticks it. Join fills the seats, Start deals roles and tasks once and opens the
 * roaming phase, and Tick then advances the players, the match time and either the cooldowns or
 * the current meeting phase. Disconnect starts a grace period that Tick counts, and Leave gives
 * the seat up for good. The ways to finish here all lead to End, where the first outcome stands.
 */
#include "games/mystery/logic/MysteryMatch.h"

#include <algorithm>
#include <numeric>

#include "games/mystery/logic/Station.h"

// Lobby, deal, the passing of time, who comes and goes, and how it ends.
namespace Zuvo::Games::Mystery::Logic
{

namespace
{

// Steps of dt rarely add up to exactly the starting value, so a rest below a thousandth becomes a
// true zero and callers can test for <= 0. A value that is already zero stays there.
float CountDown(float& left, float dt)
{
    left -= dt;
    if (left < 0.001f)    // what a sum of steps leaves over
        left = 0.0f;
    return left;
}

}

// The pointer leads into _players: a Join or a Leave in the lobby can move the elements and make
// it stale.
MysteryPlayer* MysteryMatch::Find(int id)
{
    const auto player = std::ranges::find(_players, id, &MysteryPlayer::Id);
    return player == _players.end() ? nullptr : &*player;
}

const MysteryPlayer* MysteryMatch::FindByUser(std::string_view userId) const
{
    const auto player = std::ranges::find(_players, userId, &MysteryPlayer::UserId);
    return player == _players.end() ? nullptr : &*player;
}

// Lobby

MysteryResult MysteryMatch::Join(const std::string& userId, int& id)
{
    id = -1;
    if (_phase != MysteryPhase::Lobby)
        return MysteryResult::WrongPhase;
    // Comes before the check for a full lobby, so that a user who joins again gets the same seat
    // back even when no other is free.
    if (const MysteryPlayer* seated = FindByUser(userId))
    {
        id = seated->Id;
        return MysteryResult::Ok;
    }
    if (static_cast<int>(_players.size()) >= Config.MaxPlayers)
        return MysteryResult::Full;
    // An id is a counter, not an index. When 1, 2 and 3 have joined and 2 leaves the lobby, the
    // next player gets 4.
    id = _nextId++;
    _players.push_back({.Id = id, .UserId = userId});
    return MysteryResult::Ok;
}

template <typename T>
void MysteryMatch::Shuffle(std::vector<T>& items)
{
    // Swaps from the back, each time with an item at or before that place. The upper bound must be
    // exclusive: on the first round, an index equal to left would lie past the end.
    for (int left = static_cast<int>(items.size()); left > 1; --left)
        std::swap(items[static_cast<size_t>(left - 1)], items[static_cast<size_t>(_rng.Range(0, left))]);
}

/// The same seed and seats give the same deal: first the roles are drawn, then each player's tasks.
MysteryResult MysteryMatch::Start()
{
    const int count = static_cast<int>(_players.size());
    if (_phase != MysteryPhase::Lobby)
        return MysteryResult::WrongPhase;
    if (count < Config.MinPlayers)
        return MysteryResult::NotAllowed;

    std::vector<size_t> order(_players.size());
    std::iota(order.begin(), order.end(), 0);
    Shuffle(order);
    // From three players on, the crew starts in the majority, whatever the config asks for;
    // otherwise the first CheckWin could end the match by parity. With six players and three
    // saboteurs wanted, (6 - 1) / 2 allows two. There is at least one in any case.
    const int saboteurs = std::max(1, std::min(Config.SaboteursFor(count), (count - 1) / 2));
    for (int i = 0; i < count; ++i)
        _players[order[static_cast<size_t>(i)]].Role = i < saboteurs ? MysteryRole::Saboteur : MysteryRole::Crew;

    for (MysteryPlayer& p : _players)
    {
        const bool isSaboteur = p.Role == MysteryRole::Saboteur;
        p.State = PlayerState::Active;
        p.EmergenciesLeft = Config.EmergenciesPerPlayer;
        p.FreezeCooldown = isSaboteur ? Config.FirstFreezeDelay : 0.0f;
        // A fresh copy for each player: draws are independent, so two players may get the same
        // task.
        std::vector<Station::StationTask> tasks(Station::Tasks.begin(), Station::Tasks.end());
        Shuffle(tasks);
        // The negative count has to go before the cast: −1 as size_t would be huge, and min would
        // then deal the whole list instead of nothing.
        tasks.resize(std::min(tasks.size(), static_cast<size_t>(std::max(0, Config.TasksPerPlayer))));
        for (const Station::StationTask& task : tasks)
            p.Tasks.push_back({task.Id, false, isSaboteur});
    }
    _sabotageCooldown = Config.FirstFreezeDelay;
    _emergencyCooldown = Config.EmergencyCooldown;
    _phase = MysteryPhase::Roam;

    // Raised only when the whole deal and the phase are set, as handlers run inside Emit and may
    // read the match.
    for (const MysteryPlayer& p : _players)
        Emit({MysteryEventKind::RoleAssigned, Audience::Player, p.Id, p.Id, static_cast<int>(p.Role)});
    Emit({.Kind = MysteryEventKind::MatchStarted, .Value = count});
    return MysteryResult::Ok;
}

// Time

void MysteryMatch::Tick(float dt)
{
    if (_phase == MysteryPhase::Lobby || _phase == MysteryPhase::Ended || dt <= 0.0f)
        return;
    // Runs on during meetings, so talking uses up match time.
    _elapsed += dt;
    if (!TickPlayers(dt))
        return;
    if (_elapsed >= Config.MatchSeconds)
        return End(MysteryOutcome::SaboteurWin, EndReason::TimeUp);

    if (_phase == MysteryPhase::Roam)
        return TickRoam(dt);
    // At most one phase is left by this timer per tick, and time overshot isn't carried over: a dt
    // of 100 in Discuss still gives the vote its full length.
    _phaseLeft -= dt;
    if (_phaseLeft > 0.0f)
        return;
    if (_phase == MysteryPhase::Discuss)
    {
        _phase = MysteryPhase::Vote;
        _phaseLeft = Config.VoteSeconds;
    }
    else if (_phase == MysteryPhase::Vote)
        ResolveVote();
    else
        ResumeRoam();
}

/// In every phase. False when it has ended the match.
bool MysteryMatch::TickPlayers(float dt)
{
    for (MysteryPlayer& p : _players)
    {
        if (p.State == PlayerState::Left)
            continue;
        CountDown(p.ChoreCooldown, dt);
        if (p.Connected)
        {
            p.ActiveSeconds += dt;
            continue;
        }
        p.DisconnectedFor += dt;
        if (p.DisconnectedFor < Config.DisconnectGrace)
            continue;
        // Outside the lobby, Leave only marks the player and doesn't erase from _players, which
        // keeps this loop valid.
        Leave(p.Id);
        if (_phase == MysteryPhase::Ended)
            return false;
    }
    return true;
}

/// What stands still during meetings.
void MysteryMatch::TickRoam(float dt)
{
    CountDown(_sabotageCooldown, dt);
    CountDown(_emergencyCooldown, dt);
    for (MysteryPlayer& p : _players)
        CountDown(p.FreezeCooldown, dt);
    // The kind is tested first: with no sabotage the time left is zero, and the countdown alone
    // would end the match at once.
    if (_sabotage == SabotageKind::Heater && CountDown(_sabotageTimeLeft, dt) <= 0.0f)
        End(MysteryOutcome::SaboteurWin, EndReason::HeaterFailed);
}

// Coming and going

void MysteryMatch::Disconnect(int id)
{
    MysteryPlayer* p = Find(id);
    if (!p || p->State == PlayerState::Left)
        return;
    if (_phase == MysteryPhase::Lobby)
        return Leave(id);
    p->Connected = false;
    // Each drop gets the full grace: with 60 seconds, two absences of 40 don't add up.
    p->DisconnectedFor = 0.0f;
    if (_phase == MysteryPhase::Vote && AllVoted())
        ResolveVote();
}

MysteryResult MysteryMatch::Reconnect(int id)
{
    MysteryPlayer* p = Find(id);
    if (!p || p->State == PlayerState::Left)
        return MysteryResult::NotAllowed;
    p->Connected = true;
    p->DisconnectedFor = 0.0f;
    return MysteryResult::Ok;
}

// In the lobby the seat disappears. Later the player stays in the list as Left, so that finished
// tasks and results still count.
void MysteryMatch::Leave(int id)
{
    MysteryPlayer* p = Find(id);
    if (!p || p->State == PlayerState::Left)
        return;
    if (_phase == MysteryPhase::Lobby)
    {
        std::erase_if(_players, [id](const MysteryPlayer& each) { return each.Id == id; });
        return;
    }
    const bool wasActive = p->State == PlayerState::Active;
    p->Connected = false;
    p->State = PlayerState::Left;
    _votes.erase(id);
    Emit({.Kind = MysteryEventKind::PlayerLeft, .Subject = id});
    // A spirit who leaves doesn't change the balance, so nothing needs to be decided.
    if (!wasActive || _phase == MysteryPhase::Ended)
        return;

    // Leaving hands nobody the victory.
    const int saboteurs = ActiveCount(MysteryRole::Saboteur), crew = ActiveCount(MysteryRole::Crew);
    // These tests must come before CheckWin, which would turn the same numbers into a victory.
    // With one saboteur and two crew, a crew member leaving makes it 1 against 1: aborted, not
    // parity. CheckWin can still find the crew's tasks done, as those of the leaver are no longer
    // owed.
    if (p->Role == MysteryRole::Saboteur && saboteurs == 0)
        End(MysteryOutcome::Aborted, EndReason::SaboteurLeft);
    else if (saboteurs >= crew || saboteurs + crew < Config.MinActivePlayers)
        End(MysteryOutcome::Aborted, EndReason::TooFewPlayers);
    else if (_phase == MysteryPhase::Vote && AllVoted())
        ResolveVote();
    else
        CheckWin();
}

// How it ends

MysteryMatch::TaskCount MysteryMatch::Owed() const
{
    TaskCount count;
    for (const MysteryPlayer& p : _players)
    {
        if (p.Role == MysteryRole::Saboteur)
            continue;
        const int done = static_cast<int>(std::ranges::count(p.Tasks, true, &TaskSlot::Done));
        count.Done += done;
        // What spirits and leavers have finished still counts, but what they left undone is
        // dropped.
        if (p.State == PlayerState::Active)
            count.Owed += static_cast<int>(p.Tasks.size()) - done;
    }
    return count;
}

float MysteryMatch::TaskProgress() const
{
    const TaskCount count = Owed();
    // Can jump when somebody is frozen: with 3 of 4 and 1 of 4 tasks done it is 4 / 8, and without
    // the second player's open tasks 4 / 5. The test for zero also avoids 0 / 0.
    return count.Done == 0 ? 0.0f : static_cast<float>(count.Done) / static_cast<float>(count.Done + count.Owed);
}

// Dropped players count as active until their grace is over.
int MysteryMatch::ActiveCount(MysteryRole role) const
{
    return static_cast<int>(
        std::ranges::count_if(_players, [role](const MysteryPlayer& p) { return p.Role == role && p.State == PlayerState::Active; }));
}

void MysteryMatch::CheckWin()
{
    if (_phase == MysteryPhase::Lobby || _phase == MysteryPhase::Ended)
        return;
    const int saboteurs = ActiveCount(MysteryRole::Saboteur);
    if (saboteurs == 0)
        return End(MysteryOutcome::CrewWin, EndReason::SaboteursOut);
    // Comes before the tasks: a freeze that brings parity and also removes the last owed task is a
    // win for the saboteurs.
    if (saboteurs >= ActiveCount(MysteryRole::Crew))
        return End(MysteryOutcome::SaboteurWin, EndReason::Parity);
    // Without a finished task there is no win, or a match dealt no tasks would be over at the
    // first check.
    if (const TaskCount count = Owed(); count.Owed == 0 && count.Done > 0)
        End(MysteryOutcome::CrewWin, EndReason::TasksDone);
}

void MysteryMatch::End(MysteryOutcome outcome, EndReason reason)
{
    if (_phase == MysteryPhase::Ended)
        return;
    _outcome = outcome;
    _reason = reason;
    // Set before the event, so that handlers already see a finished match.
    _phase = MysteryPhase::Ended;
    _sabotage = SabotageKind::None;
    _sabotageTimeLeft = 0.0f;
    Emit({.Kind = MysteryEventKind::MatchEnded, .Subject = static_cast<int>(reason), .Value = static_cast<int>(outcome)});
}

std::vector<MysteryPlayerResult> MysteryMatch::Results() const
{
    std::vector<MysteryPlayerResult> results;
    for (const MysteryPlayer& p : _players)
    {
        // Frozen and ejected players win with their side; those who left don't. After an abort
        // nobody wins.
        const bool won = p.State != PlayerState::Left && Wins(p.Role, _outcome);
        results.push_back(
            {p.Id, p.UserId, p.Role, p.State, won, won ? 1 : 2, p.TasksDone, p.Freezes, p.CorrectVotes, p.SpiritPoints, p.ActiveSeconds});
    }
    return results;
}

const char* MysteryMatch::OutcomeCode(MysteryOutcome outcome)
{
    switch (outcome)
    {
    case MysteryOutcome::Running: return "running";
    case MysteryOutcome::Aborted: return "aborted";
    default: return "completed";
    }
}

}
