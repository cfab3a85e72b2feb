#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>

#include "base/Allowance.h"
#include "games/mystery/logic/MysteryMatch.h"
#include "games/mystery/logic/StationPlan.h"
#include "games/mystery/session/MysteryWire.h"
#include "platform/logic/MapScale.h"
#include "platform/net/GameRoom.h"
#include "platform/net/session/FixedStep.h"
#include "platform/net/session/Roster.h"
#include "platform/records/SessionAssignment.h"

namespace Zuvo::Games::Mystery
{

class MysteryAgent;
class MysteryRunner;
class MysteryStatue;

/// The match as its server runs it. Ten times a second it steps the rules, and it tells each player, through the runner, only what
/// they may know.
///
/// `MysteryRoom.cpp` is that loop and who comes and goes, `MysteryRoomRequests.cpp` judges what players ask for, and
/// `MysteryRoomVisibility.cpp` decides whom each client may see.
class MysteryRoom final : public Platform::GameRoom
{
public:
    static constexpr float SightRange = Platform::Logic::MapScale::M(22);    ///< Metres,
    static constexpr float DarkSightRange = 7.0f;                            ///< and for the crew while the lights are out.
    static constexpr float SimStep = 0.1f;
    static constexpr float ViewInterval = 0.2f;
    static constexpr float VisibilityInterval = 0.25f;
    static constexpr double LobbyFillSeconds = 25.0;      ///< How long it waits for more than the fewest players,
    static constexpr double LobbyGiveUpSeconds = 60.0;    ///< and for those.

    MysteryRoom(MysteryRunner& runner, const Platform::SessionAssignment& assignment);

    MysteryRunner& Runner;
    MysteryMatch Match;

    /// Each frame.
    void Tick() override;

    // Players
    bool HasSeat() const override;
    /// The match waits for them: once it has begun, they can't join.
    void PlayerApproved(const Platform::PlayerIdentity& player) override;
    void PlayerJoined(const Platform::PlayerIdentity& player) override;
    void PlayerDisconnected(const Platform::PlayerIdentity& player) override;
    void PlayerLeft(const Platform::PlayerIdentity& player) override;
    bool CanHear(std::string_view speakerUserId, std::string_view listenerUserId) const override;
    void CheatGod(const Platform::PlayerIdentity& player, bool on) override;

    // What they ask for
    bool CanMove(int seat) const;
    /// How long that must be held.
    float WorkSeconds(const Spot& spot) const;
    bool MayWork(const MysteryAgent& agent, const Spot& spot) const;
    void BeginWork(MysteryAgent& agent, size_t spot);
    void StopWork(MysteryAgent& agent);
    MysteryResult CompleteWork(const MysteryAgent& agent, const Spot& spot, float held);
    MysteryResult Freeze(const MysteryAgent& agent, int targetSeat);
    MysteryResult Report(const MysteryAgent& agent, int victimSeat);
    MysteryResult Sabotage(const MysteryAgent& agent, SabotageKind kind);
    MysteryResult Vote(const MysteryAgent& agent, int target);
    MysteryResult Chat(const MysteryAgent& agent, ChatChannel channel, std::string_view text);

    // Whom a client may see
    bool CanSee(uint64_t client, const MysteryAgent& target) const;
    bool CanSeeStatue(uint64_t client, const MysteryStatue& statue) const;

private:
    /// The seat's number is the player's id everywhere, and stays taken when they leave a match.
    struct Seat
    {
        const Platform::PlayerIdentity* Who;
        Ref<MysteryAgent> Agent;            ///< None once they have left for good.
        Ref<MysteryStatue> Statue;
        float Worked = 0.0f;                ///< Seconds at the spot where they are at work.
        Allowance Chat{4.0, 1.0 / 1.5};     ///< Lines.
    };

    double Now() const;    ///< World time.

    // Players
    int SeatOf(std::string_view userId) const;
    void TakeSeat(const Platform::PlayerIdentity& player);
    void RemoveSeat(int seat);

    // The match
    void LobbyTick();
    float LobbyTimeLeft() const;
    void Step();
    void StepWork(Seat& seat);
    void PhaseChanged();
    void GatherAtTable();
    void SpawnStatue(int victimSeat, const Vec3& position, float facing);
    void FinishMatch();

    // Telling
    void OnMatchEvent(const MysteryEvent& event);
    void SendViews();

    // Visibility
    int SeatOfClient(uint64_t client) const;
    float SightFor(const MysteryPlayer& observer) const;
    bool InSight(const MysteryPlayer& observer, const Vec3& place) const;
    void RefreshVisibility() const;

    Platform::Roster<MysteryAgent> _players;
    std::map<int, Seat> _seats;    ///< By number, from 1 on.
    Platform::Logic::LobbyGate _gate;
    std::set<std::string> _loading;         ///< People who were let in, expected or not.
    std::optional<double> _firstJoinAt;     ///< World time.
    std::optional<double> _minimumSince;    ///< While there are enough players.
    int _spawnIndex = 0;
    MysteryPhase _lastPhase = MysteryPhase::Lobby;
    Platform::FixedStep _steps{SimStep};
    float _viewTimer = 0.0f, _visibilityTimer = 0.0f;
    bool _viewsDirty = false;    ///< Something has changed: views go out with this frame.
    bool _finished = false;
};

}
