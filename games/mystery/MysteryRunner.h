#pragma once

#include <map>

#include "base/Allowance.h"
#include "engine/net/NetCall.h"
#include "engine/net/NetList.h"
#include "engine/net/NetVar.h"
#include "games/mystery/MysteryWire.h"
#include "games/mystery/logic/MysteryMatch.h"
#include "games/mystery/logic/StationPlan.h"
#include "platform/logic/MapScale.h"
#include "platform/net/GameRunner.h"
#include "platform/net/session/FixedStep.h"
#include "platform/net/session/Roster.h"
#include "platform/net/session/WorldSlot.h"

namespace Zuvo::Games::Mystery
{

class MysteryAgent;
class MysteryStatue;
class MysteryWorld;

/// One session of the game. On the server it owns the match: it seats players, lets time pass, and tells each of them only what
/// they may know. On clients it builds the same station and hands what arrives to the `MysteryClient`.
///
/// The file of that name holds the session; MysteryRequests.cpp judges what players ask for, MysteryVisibility.cpp decides whom
/// each client may see.
class MysteryRunner final : public Platform::GameRunner
{
public:
    static constexpr std::string_view PlayerTemplate = "Zuvo/Prefabs/CrewMember";
    static constexpr std::string_view StatueTemplate = "Zuvo/Prefabs/FrostStatue";

    static constexpr float SightRange = Platform::Logic::MapScale::M(22);    ///< Metres,
    static constexpr float DarkSightRange = 7.0f;                            ///< and for the crew while the lights are out.
    static constexpr float SimStep = 0.1f;
    static constexpr float ViewInterval = 0.2f;
    static constexpr float VisibilityInterval = 0.25f;
    static constexpr double LobbyFillSeconds = 25.0;      ///< Waits so long for more than the fewest players,
    static constexpr double LobbyGiveUpSeconds = 60.0;    ///< and for those.

    /// The session of the scene now loaded, or none.
    static MysteryRunner* Instance() { return Platform::WorldSlot<MysteryRunner>::Current(); }

    // For everybody, written by the server. The order is part of the protocol
    NetList<SeatInfo> Directory{*this, "Directory"};
    NetVar<FixedText<64>> MapId{*this, "MapId"};

    // To one player each
    ClientCall<MysteryViewNet> ViewRpc{*this, "ViewRpc", &MysteryRunner::OnView};
    ClientCall<MysteryEventKind, int16_t, int16_t> EventRpc{*this, "EventRpc", &MysteryRunner::OnEvent};
    ClientCall<ChatChannel, uint8_t, ChatLine> ChatLineRpc{*this, "ChatLineRpc", &MysteryRunner::OnChatLine};
    /// To all: too few came.
    ClientCall<> LobbyFailedRpc{*this, "LobbyFailedRpc", &MysteryRunner::OnLobbyFailed};

    const SeatInfo* SeatInfoOf(int seat) const;
    /// The client has its station.
    bool WorldBuilt() const { return _clientBuilt; }

    // On the server, for the players' objects
    const MysteryMatch* Match() const { return _match.get(); }
    bool ServerCanMove(int seat) const;
    /// How long that must be held.
    float WorkSeconds(const Spot& spot) const;
    bool ServerMayWork(const MysteryAgent& agent, const Spot& spot) const;
    MysteryResult ServerCompleteWork(const MysteryAgent& agent, const Spot& spot, float held);
    MysteryResult ServerFreeze(const MysteryAgent& agent, int targetSeat);
    MysteryResult ServerReport(const MysteryAgent& agent, int victimSeat);
    MysteryResult ServerSabotage(const MysteryAgent& agent, SabotageKind kind);
    MysteryResult ServerVote(const MysteryAgent& agent, int target);
    MysteryResult ServerChat(const MysteryAgent& agent, ChatChannel channel, std::string_view text);

    // On the server: whom a client may see
    bool CanSee(uint64_t client, const MysteryAgent& target) const;
    bool CanSeeStatue(uint64_t client, const MysteryStatue& statue) const;

    // GameRunner
    std::string GameId() const override;
    Task<> ServerLoad(const Platform::SessionAssignment& assignment) override;
    void ServerBegin(const Platform::SessionAssignment& assignment) override;
    bool ServerAcceptsNewPlayers() const override;
    void ServerPlayerJoined(const Platform::PlayerIdentity& player) override;
    void ServerPlayerDisconnected(const Platform::PlayerIdentity& player) override;
    void ServerPlayerLeft(const Platform::PlayerIdentity& player) override;
    bool VoiceCanHear(const std::string& speakerUserId, const std::string& listenerUserId) const override;
    bool ClientVoiceOpen() const override;
    bool ClientWorldReady() const override;
    std::unique_ptr<Platform::IBotPilot> CreateBotPilot() override;
    Platform::Logic::CheatFlags SupportedCheats() const override;
    void ServerCheatGod(const Platform::PlayerIdentity& player, bool on) override;

    void Created() override;
    void Spawned() override;
    void Update() override;

private:
    /// A player at the server. The seat's number is the player's id everywhere, and stays taken when they leave a match.
    struct Seat
    {
        const Platform::PlayerIdentity* Who;
        Ref<MysteryAgent> Agent;            ///< None once they have left for good.
        Ref<MysteryStatue> Statue;
        Allowance Chat{4.0, 1.0 / 1.5};     ///< Lines.
    };

    // Stations
    static const StationPlan& SelectStation(std::string_view mapId);
    void BuildForClient(std::string_view mapId);

    // Players
    int SeatOf(std::string_view userId) const;
    int SeatOfClient(uint64_t client) const;
    const MysteryPlayer* PlayerOf(std::string_view userId) const;
    void TakeSeat(const Platform::PlayerIdentity& player);
    void RemoveSeat(int seat);

    // The match
    void LobbyTick();
    float LobbyTimeLeft() const;
    void PhaseChanged();
    void GatherAtTable();
    void OnMatchEvent(const MysteryEvent& event);
    void SendViews();
    void FinishMatch();

    // Visibility
    /// The player at that client, or none.
    const MysteryPlayer* Observer(uint64_t client) const;
    float SightFor(const MysteryPlayer& observer) const;
    bool InSight(const MysteryPlayer& observer, const Vec3& place) const;
    void RefreshVisibility() const;

    void SpawnStatue(int victimSeat, const Vec3& position, float facing);

    // Calls, on clients
    void OnView(const MysteryViewNet& view);
    void OnEvent(MysteryEventKind kind, int16_t subject, int16_t value);
    void OnChatLine(ChatChannel channel, uint8_t seat, const ChatLine& text);
    void OnLobbyFailed();

    Ref<MysteryWorld> _world;

    // On the server
    std::unique_ptr<MysteryMatch> _match;
    Platform::Roster<MysteryAgent> _players;
    std::map<int, Seat> _seats;    ///< By number, from 1 on.
    Platform::Logic::LobbyGate _gate;
    std::optional<double> _firstJoinAt;     ///< World time.
    std::optional<double> _minimumSince;    ///< While there are enough players.
    int _spawnIndex = 0;
    MysteryPhase _lastPhase = MysteryPhase::Lobby;
    Platform::FixedStep _steps{SimStep};
    float _viewTimer = 0.0f, _visibilityTimer = 0.0f;
    bool _viewsDirty = false;    ///< Something has changed: views go out with this frame.
    bool _finished = false;

    // On clients
    bool _clientBuilt = false;
    Subscription _mapChanged;
};

}
