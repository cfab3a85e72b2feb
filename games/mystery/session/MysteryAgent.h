#pragma once

#include <vector>

#include "base/Allowance.h"
#include "engine/net/NetCall.h"
#include "engine/net/NetVar.h"
#include "games/mystery/session/MysteryWire.h"
#include "platform/net/player/PlayerComponent.h"
#include "platform/net/session/WorldList.h"

namespace Zuvo::Games::Mystery
{

class MysteryRoom;

/// What makes a player a member of the crew: their seat, their work, and everything they may ask of the server.
class MysteryAgent final : public Platform::PlayerComponent
{
public:
    /// Those in the game on this machine: on a client only those the player may see.
    static const std::vector<MysteryAgent*>& All() { return Platform::WorldList<MysteryAgent>::Here(); }
    static MysteryAgent* Find(int seat);
    /// The agent of the player at this device, or none.
    static MysteryAgent* Local() { return OfLocalPlayer<MysteryAgent>(); }

    // Written by the server. The order is part of the protocol
    NetVar<uint8_t> Seat{*this, "Seat"};
    NetVar<uint8_t> WorkSpot{*this, "WorkSpot", ReadBy::Owner};    ///< A number more than the spot's; 0 while not at work.
    NetVar<float> WorkProgress{*this, "WorkProgress", ReadBy::Owner};

    // The player's wishes
    ServerCall<uint8_t> BeginWorkRpc{*this, "BeginWorkRpc", &MysteryAgent::OnBeginWork};
    ServerCall<> EndWorkRpc{*this, "EndWorkRpc", &MysteryAgent::OnEndWork};
    ServerCall<uint8_t> FreezeRpc{*this, "FreezeRpc", &MysteryAgent::OnFreeze};
    ServerCall<uint8_t> ReportRpc{*this, "ReportRpc", &MysteryAgent::OnReport};
    ServerCall<SabotageKind> SabotageRpc{*this, "SabotageRpc", &MysteryAgent::OnSabotage};
    ServerCall<int16_t> VoteRpc{*this, "VoteRpc", &MysteryAgent::OnVote};
    ServerCall<ChatChannel, ChatLine> ChatRpc{*this, "ChatRpc", &MysteryAgent::OnChat};
    /// The answer, to the owner.
    ClientCall<MysteryAction, MysteryResult> ResultRpc{*this, "ResultRpc", &MysteryAgent::OnResult};

    void Spawned() override;
    void Despawned() override;

private:
    /// The server's room, for a request. None when the player asks too often.
    MysteryRoom* Ask();
    void OnBeginWork(uint8_t spot);
    void OnEndWork();
    void OnFreeze(uint8_t targetSeat);
    void OnReport(uint8_t victimSeat);
    void OnSabotage(SabotageKind kind);
    void OnVote(int16_t target);
    void OnChat(ChatChannel channel, const ChatLine& text);
    void OnResult(MysteryAction action, MysteryResult result);

    Allowance _requests{20.0, 10.0};    ///< On the server. More than fingers can press.
};

}
