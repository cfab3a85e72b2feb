#pragma once

#include <algorithm>
#include <vector>

#include "engine/net/FixedText.h"
#include "engine/net/NetStream.h"
#include "games/mystery/logic/MysteryTypes.h"
#include "games/mystery/logic/Station.h"

namespace Zuvo::Games::Mystery::Logic
{
struct MysteryView;
}

// What travels between the game server and its clients.
namespace Zuvo::Games::Mystery
{

using namespace Logic;

/// Which kind of request a result answers.
enum class MysteryAction : uint8_t { Work, Freeze, Report, Sabotage, Vote, Chat, Emergency };

/// A chat line as it travels. Longer ones are cut.
using ChatLine = FixedText<512>;
inline constexpr size_t ChatBytes = 500;

inline constexpr uint8_t UnknownRole = 255;

struct SeatNet
{
    uint8_t Seat = 0;
    PlayerState State = PlayerState::Active;
    uint8_t Role = UnknownRole;    ///< Unknown unless the viewer may know it.
    bool Connected = false;
    bool HasVoted = false;
    uint8_t Votes = 0;             ///< Once they are counted.

    bool RoleKnown() const { return Role != UnknownRole; }
    MysteryRole KnownRole() const { return static_cast<MysteryRole>(Role); }
    bool operator==(const SeatNet&) const = default;
    void Serialize(NetStream& s) { s.Fields(Seat, State, Role, Connected, HasVoted, Votes); }
};

struct TaskNet
{
    uint8_t Task = 0;    ///< Its place in Station::Tasks.
    bool Done = false;

    /// Never beyond the list, whatever has arrived.
    const Station::StationTask& What() const { return Station::Tasks[Task % Station::Tasks.size()]; }
    bool operator==(const TaskNet&) const = default;
    void Serialize(NetStream& s) { s.Fields(Task, Done); }
};

struct ClueNet
{
    ClueKind Kind = ClueKind::SensorTripped;
    uint8_t Zone = 0;
    uint16_t Unused = 0;
    float At = 0.0f;

    void Serialize(NetStream& s) { s.Fields(Kind, Zone, Unused, At); }
};

/// A `MysteryView` on its way to the one player it was made for: nothing else of the match ever reaches a client.
struct MysteryViewNet
{
    static constexpr int MaxSeats = 8, MaxTasks = 8, MaxClues = 12;

    uint8_t You = 0;    ///< The viewer's seat; 0 for none.
    MysteryRole Role = MysteryRole::Crew;
    PlayerState State = PlayerState::Active;
    MysteryPhase Phase = MysteryPhase::Lobby;
    SabotageKind Sabotage = SabotageKind::None;
    MysteryOutcome Outcome = MysteryOutcome::Running;
    EndReason Reason = EndReason::None;
    uint8_t Emergencies = 0;
    uint8_t LobbyPlayers = 0;
    float LobbyTimeLeft = 0.0f;
    float FreezeCooldown = 0.0f;
    float SabotageCooldown = 0.0f;
    float PhaseTimeLeft = 0.0f;
    float MatchTimeLeft = 0.0f;
    float SabotageTimeLeft = 0.0f;
    float TaskProgress = 0.0f;
    bool InMeeting = false;
    MeetingReason CalledFor = MeetingReason::Report;
    int16_t CalledBy = -1;
    int16_t ReportedVictim = -1;
    int16_t YourVote = NoVote;
    int16_t Ejected = -1;
    uint8_t VotesCast = 0;
    uint8_t Skips = 0;
    std::vector<SeatNet> Seats;
    std::vector<TaskNet> Tasks;
    std::vector<ClueNet> Clues;        ///< The newest, oldest first.
    std::vector<uint8_t> Partners;     ///< Fellow saboteurs.

    static MysteryViewNet From(const MysteryView& v, float lobbyTimeLeft, int lobbyPlayers);

    bool IsPlayer() const { return You != 0; }
    bool IsSpirit() const { return Logic::IsSpirit(State); }
    bool IsSaboteur() const { return IsPlayer() && Role == MysteryRole::Saboteur && Phase != MysteryPhase::Lobby; }
    bool HasWon() const { return Wins(Role, Outcome); }
    const SeatNet* SeatOf(int seat) const
    {
        const auto found = std::ranges::find(Seats, seat, &SeatNet::Seat);
        return found == Seats.end() ? nullptr : &*found;
    }
    bool IsActive(int seat) const
    {
        const SeatNet* entry = SeatOf(seat);
        return entry && entry->State == PlayerState::Active;
    }
    bool IsPartner(int seat) const { return std::ranges::find(Partners, seat) != Partners.end(); }

    void Serialize(NetStream& s);
};

/// A seat's player, as everybody knows them.
struct SeatInfo
{
    uint8_t Seat = 0;
    FixedText<64> UserId;
    FixedText<64> Name;      ///< With the clan's tag.
    FixedText<64> Avatar;    ///< As AvatarConfig packs it.

    bool operator==(const SeatInfo&) const = default;
};
static_assert(sizeof(SeatInfo) == 194);

}
