#pragma once

#include <memory>

#include "engine/net/NetCall.h"
#include "engine/net/NetList.h"
#include "engine/net/NetVar.h"
#include "games/mystery/session/MysteryWire.h"
#include "platform/net/GameRunner.h"

namespace Zuvo::Games::Mystery::Logic
{
class StationPlan;
}

namespace Zuvo::Games::Mystery
{

class MysteryRoom;
class MysteryWorld;

/// One session of the game. Its server plays the match in a `MysteryRoom`; each client builds the same station, and hands what
/// arrives here to its `MysteryClient`.
class MysteryRunner final : public Platform::GameRunner
{
public:
    static constexpr std::string_view Scene = "MysteryMap";
    static constexpr std::string_view PlayerTemplate = "Zuvo/Prefabs/CrewMember";
    static constexpr std::string_view StatueTemplate = "Zuvo/Prefabs/FrostStatue";

    /// The session of the scene now loaded, or none.
    static MysteryRunner* Instance() { return dynamic_cast<MysteryRunner*>(Active()); }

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
    /// The match at its server. None on clients, and none before the session begins.
    MysteryRoom* Room() const { return _room.get(); }

    MysteryRunner();
    ~MysteryRunner() override;

    // GameRunner
    std::string GameId() const override;
    Task<> ServerLoad(const Platform::SessionAssignment& assignment) override;
    void ServerBegin(const Platform::SessionAssignment& assignment) override;
    Platform::GameRoom* ServerRoom() const override;
    bool ClientVoiceOpen() const override;
    bool ClientWorldReady() const override;
    Platform::Logic::CheatFlags SupportedCheats() const override;

    void Spawned() override;

private:
    friend class MysteryRoom;

    /// Selects the station on this machine, and builds it in the scene.
    const StationPlan& BuildStation(std::string_view mapId);
    void BuildForClient(std::string_view mapId);

    // Calls, on clients
    void OnView(const MysteryViewNet& view);
    void OnEvent(MysteryEventKind kind, int16_t subject, int16_t value);
    void OnChatLine(ChatChannel channel, uint8_t seat, const ChatLine& text);
    void OnLobbyFailed();

    std::unique_ptr<MysteryRoom> _room;
    bool _clientBuilt = false;
    Subscription _mapChanged;
};

}
