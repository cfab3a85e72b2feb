#pragma once

#include <map>
#include <string>
#include <vector>

#include "base/Event.h"
#include "games/mystery/logic/MysteryView.h"
#include "platform/logic/SimRandom.h"

namespace Zuvo::Games::Mystery::Logic
{

/// How a match is tuned. Times are seconds.
struct MysteryConfig
{
    int MinPlayers = 4;
    int MaxPlayers = 8;
    int Saboteurs = 1;
    int SaboteursFrom7 = 1;             ///< With seven players or more.
    int TasksPerPlayer = 4;
    float MatchSeconds = 840.0f;        ///< Then the saboteurs have won.
    float FirstFreezeDelay = 20.0f;     ///< From the start, and after each meeting: time to get away from each other.
    float FreezeCooldown = 25.0f;
    float SabotageCooldown = 40.0f;     ///< For all saboteurs together.
    float HeaterDeadline = 75.0f;       ///< Then the saboteurs have won.
    float FixSeconds = 3.0f;
    float EmergencyCooldown = 20.0f;    ///< Before the bell rings, from the start and after each meeting.
    int EmergenciesPerPlayer = 1;
    float DiscussSeconds = 40.0f;
    float VoteSeconds = 30.0f;
    float ResultSeconds = 6.0f;
    float DisconnectGrace = 60.0f;      ///< Seconds for which a dropped player keeps the seat.
    bool RevealRoleOnEject = false;
    float ChoreSeconds = 2.0f;
    float ChoreCooldown = 8.0f;
    int MinActivePlayers = 3;           ///< With fewer, a match that somebody leaves is over.

    int SaboteursFor(int players) const { return players < 7 ? Saboteurs : SaboteursFrom7; }
};

struct MysteryPlayer
{
    int Id;                        ///< The seat: from 1 on, never used twice.
    std::string UserId;
    MysteryRole Role = MysteryRole::Crew;
    PlayerState State = PlayerState::Active;
    bool Invulnerable = false;     ///< Can't be frozen. A cheat.
    std::vector<TaskSlot> Tasks;
    int EmergenciesLeft = 0;
    float FreezeCooldown = 0.0f;
    float ChoreCooldown = 0.0f;
    bool Connected = true;
    float DisconnectedFor = 0.0f;
    float ActiveSeconds = 0.0f;    ///< Connected, of the match.
    int TasksDone = 0;
    int Freezes = 0;
    int CorrectVotes = 0;          ///< For a saboteur.
    int SpiritPoints = 0;

    bool IsSpirit() const { return Logic::IsSpirit(State); }
};

/// What a frozen player leaves behind.
struct Statue
{
    int VictimId;
    int Zone;
    bool Reported = false;
};

struct MysteryPlayerResult
{
    int Id;
    std::string UserId;
    MysteryRole Role;
    PlayerState State;
    bool Won;
    int Placement;    ///< 1 for winners, 2 for everybody else.
    int TasksDone, Freezes, CorrectVotes, SpiritPoints;
    float ActiveSeconds;
};

/// One match: a crew at its tasks, and saboteurs among them who freeze one after the other.
///
/// It knows rules, not places: the server checks who stands where, and says in which zone it happens. Events are raised within the
/// call that causes them; their handlers must not call back.
class MysteryMatch
{
public:
    MysteryMatch(const MysteryConfig& config, uint64_t seed) : Config(config), _rng(seed) {}

    const MysteryConfig Config;
    Event<const MysteryEvent&> Events;

    // What everybody may read
    MysteryPhase Phase() const { return _phase; }
    MysteryOutcome Outcome() const { return _outcome; }
    EndReason Reason() const { return _reason; }
    float Elapsed() const { return _elapsed; }
    SabotageKind ActiveSabotage() const { return _sabotage; }
    float SabotageTimeLeft() const { return _sabotageTimeLeft; }
    float PhaseTimeLeft() const { return std::max(0.0f, _phaseLeft); }
    /// 0..1, over all real tasks.
    float TaskProgress() const;
    /// In the order in which they joined.
    const std::vector<MysteryPlayer>& Players() const { return _players; }
    const std::vector<Statue>& Statues() const { return _statues; }
    const std::vector<Clue>& Clues() const { return _clues; }

    MysteryPlayer* Find(int id);
    const MysteryPlayer* Find(int id) const { return const_cast<MysteryMatch*>(this)->Find(id); }
    const MysteryPlayer* FindByUser(std::string_view userId) const;

    // Lobby
    /// The id is −1 when there is no seat.
    MysteryResult Join(const std::string& userId, int& id);
    /// Deals roles and tasks.
    MysteryResult Start();

    // Coming and going
    void Disconnect(int id);
    MysteryResult Reconnect(int id);
    void Leave(int id);

    void Tick(float dt);

    // What players do while they roam. Times are how long they held on
    MysteryResult CompleteTask(int playerId, std::string_view taskId, float heldSeconds);
    MysteryResult FixSabotage(int playerId, float heldSeconds);
    MysteryResult DoChore(int playerId, std::string_view choreId, float heldSeconds);
    MysteryResult Freeze(int saboteurId, int victimId, int zone);
    MysteryResult Sabotage(int saboteurId, SabotageKind kind, int zone);

    // Meetings
    MysteryResult Report(int reporterId, int victimId);
    MysteryResult CallEmergency(int playerId);
    MysteryResult Vote(int voterId, int targetId);

    // What players are told: MysteryViews.cpp
    MysteryView ViewFor(int viewerId) const;
    bool CanWrite(int playerId, ChatChannel channel) const;
    std::vector<int> Readers(ChatChannel channel) const;

    std::vector<MysteryPlayerResult> Results() const;
    /// As the backend calls it.
    static const char* OutcomeCode(MysteryOutcome outcome);

private:
    struct TaskCount
    {
        int Done = 0;    ///< By all of the crew.
        int Owed = 0;    ///< By those who can still do them.
    };

    template <typename T>
    void Shuffle(std::vector<T>& items);
    void Emit(const MysteryEvent& event) const { Events.Raise(event); }
    static bool CanAct(const MysteryPlayer* p) { return p && p->State == PlayerState::Active && p->Connected; }
    TaskCount Owed() const;
    int ActiveCount(MysteryRole role) const;

    bool TickPlayers(float dt);
    void TickRoam(float dt);
    void AddClue(ClueKind kind, int zone);
    void ClearSabotage(int fixedBy);
    void CheckWin();
    void End(MysteryOutcome outcome, EndReason reason);

    void StartMeeting(MeetingReason reason, int caller, int victim);
    bool AllVoted() const;
    void ResolveVote();
    void ResumeRoam();

    Platform::Logic::SimRandom _rng;
    std::vector<MysteryPlayer> _players;
    std::vector<Statue> _statues;
    std::vector<Clue> _clues;
    std::map<int, int> _votes;    ///< By voter.
    std::optional<MeetingView> _meeting;
    int _nextId = 1;

    MysteryPhase _phase = MysteryPhase::Lobby;
    MysteryOutcome _outcome = MysteryOutcome::Running;
    EndReason _reason = EndReason::None;
    float _elapsed = 0.0f;
    float _phaseLeft = 0.0f;
    SabotageKind _sabotage = SabotageKind::None;
    float _sabotageTimeLeft = 0.0f;    ///< Seconds left to mend the heater.
    float _sabotageCooldown = 0.0f;
    float _emergencyCooldown = 0.0f;
};

}
