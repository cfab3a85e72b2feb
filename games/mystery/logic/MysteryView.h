#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "games/mystery/logic/MysteryTypes.h"

// What players are told. The match itself never leaves the server.
namespace Zuvo::Games::Mystery::Logic
{

struct TaskSlot
{
    std::string_view TaskId;
    bool Done = false;
    bool Fake = false;    ///< Dealt to a saboteur as cover: it counts for nothing.
};

struct Clue
{
    ClueKind Kind;
    int Zone;
    float At;    ///< Match time.
};

struct MeetingView
{
    MeetingReason Reason = MeetingReason::Report;
    int CalledBy = -1;
    int ReportedVictim = -1;               ///< −1 for the bell.
    int YourVote = NoVote;
    int VotesCast = 0;
    // Once the votes are counted
    std::optional<std::map<int, int>> Tally;    ///< Votes, by the player they name.
    int Skips = 0;
    int Ejected = -1;
};

struct PlayerView
{
    int Id;
    std::string UserId;
    PlayerState State;
    bool Connected;
    bool HasVoted;
    std::optional<MysteryRole> Role;    ///< None when the viewer may not know.
};

/// The match as one player may see it.
struct MysteryView
{
    int You = -1;    ///< −1 without a seat.
    MysteryRole YourRole = MysteryRole::Crew;
    PlayerState YourState = PlayerState::Active;
    std::vector<int> FellowSaboteurs;
    std::vector<TaskSlot> YourTasks;
    int EmergenciesLeft = 0;
    // For saboteurs
    float FreezeCooldown = 0.0f;
    float SabotageCooldown = 0.0f;

    MysteryPhase Phase = MysteryPhase::Lobby;
    float PhaseTimeLeft = 0.0f;    ///< Seconds left in a meeting's phase.
    float MatchTimeLeft = 0.0f;
    SabotageKind ActiveSabotage = SabotageKind::None;
    float SabotageTimeLeft = 0.0f;
    float TaskProgress = 0.0f;     ///< 0..1, or −1 while nobody may see it.
    std::vector<PlayerView> Players;
    std::vector<Clue> Clues;       ///< Oldest first.
    std::optional<MeetingView> Meeting;
    MysteryOutcome Outcome = MysteryOutcome::Running;
    EndReason Reason = EndReason::None;
};

enum class Audience : uint8_t { Everyone, Player, Saboteurs, Spirits };

struct MysteryPlayer;

struct MysteryEvent
{
    MysteryEventKind Kind;
    Logic::Audience Audience = Audience::Everyone;
    int Recipient = -1;    ///< For one player alone.
    int Subject = -1;
    int Value = 0;

    bool IsFor(const MysteryPlayer& p) const;
};

}
