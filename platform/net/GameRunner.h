#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "base/Event.h"
#include "base/Task.h"
#include "engine/net/NetComponent.h"
#include "platform/logic/Cheats.h"
#include "platform/net/BotPilot.h"
#include "platform/net/GameOutcome.h"
#include "platform/net/GameRoom.h"
#include "platform/net/PlayerIdentity.h"
#include "platform/net/session/WorldSlot.h"
#include "platform/records/SessionAssignment.h"

namespace Zuvo::Platform
{

class BackendWorkerClient;

/// A game's session object. One stands in each game's scene, on the worker, where it runs the match, and on every client, where
/// it holds the state that all players see. The worker knows no game: it drives this class alone.
///
/// Derive from it, say `GameRunner::Created()` first where you override that, and call `MarkStarted` when the match begins and
/// `Finish` when it ends. If it has a room, `Update` ticks that: say `GameRunner::Update()` where you override it, or the match never
/// begins.
class GameRunner : public NetComponent
{
public:
    /// The session of the scene now loaded, or none.
    static GameRunner* Active() { return WorldSlot<GameRunner>::Current(); }

    virtual std::string GameId() const = 0;
    /// For runners that serve several games.
    virtual bool Hosts(std::string_view gameId) const { return gameId == GameId(); }

    // On the worker, in this order. The assignment stays until the process ends
    /// Loads what the backend keeps of the session, through `Backend`. An exception closes the session.
    virtual Task<> ServerLoad(const SessionAssignment& assignment);
    virtual void ServerBegin(const SessionAssignment& assignment) = 0;
    /// What has begun. It answers all the rest; runners without one do so themselves.
    virtual GameRoom* ServerRoom() const { return nullptr; }
    /// Lets in users who have no seat yet. Those who drop may come back in any case.
    virtual bool ServerAcceptsNewPlayers() const { return Answering().HasSeat(); }
    /// Lets the backend send more. Whoever is sent needs a few seconds to get here: say no that much sooner.
    virtual bool ServerWantsNewPlayers() const { return ServerAcceptsNewPlayers(); }
    /// May join, and is on the way.
    virtual void ServerPlayerApproved(const PlayerIdentity& player) { Answering().PlayerApproved(player); }
    /// Is here, also after each return: give them their old player object back, or a new one.
    virtual void ServerPlayerJoined(const PlayerIdentity& player) { Answering().PlayerJoined(player); }
    /// Has dropped. The seat is theirs for a while: keep the player object.
    virtual void ServerPlayerDisconnected(const PlayerIdentity& player) { Answering().PlayerDisconnected(player); }
    /// Is gone for good.
    virtual void ServerPlayerLeft(const PlayerIdentity& player) { Answering().PlayerLeft(player); }
    /// Ends once the backend has what the game keeps of somebody who has left, or after a few seconds. Only then may they enter their
    /// next game server, which reads it.
    virtual Task<> ServerPlayerSaved(std::string userId) { return Answering().PlayerSaved(std::move(userId)); }
    /// Seconds without anybody after which the session ends; none leaves that to the worker.
    virtual std::optional<float> ServerEmptyTimeout() const { return Answering().EmptyTimeout(); }
    /// Saves what the backend is to keep. Only then does the session close.
    virtual Task<> ServerBeforeClose() { return Answering().BeforeClose(); }
    virtual bool VoiceCanHear(const std::string& speakerUserId, const std::string& listenerUserId) const
    {
        return Answering().CanHear(speakerUserId, listenerUserId);
    }

    // Cheats, on the worker
    virtual Logic::CheatFlags SupportedCheats() const { return Logic::CheatFlags::Speed; }
    /// Also called when nothing has changed.
    virtual void ServerCheatGod(const PlayerIdentity& player, bool on) { Answering().CheatGod(player, on); }
    /// The worker itself doubles the player's speed.
    virtual void ServerCheatSpeed(const PlayerIdentity& player, bool on) { Answering().CheatSpeed(player, on); }
    /// False when it can't be done now.
    virtual bool ServerCheatItems(const PlayerIdentity& player) { return Answering().CheatItems(player); }
    virtual bool ServerCheatFinish(const PlayerIdentity& player) { return Answering().CheatFinish(player); }
    virtual void ServerCheatUsed(const PlayerIdentity& player, Logic::CheatFlags kinds) { Answering().CheatUsed(player, kinds); }

    // On clients
    /// People may talk now.
    virtual bool ClientVoiceOpen() const { return true; }
    /// The world has arrived: bots wait for it.
    virtual bool ClientWorldReady() const { return true; }
    /// None for a game without one.
    virtual std::unique_ptr<IBotPilot> CreateBotPilot() { return BotPilots::Make(*this); }

    // For the worker
    BackendWorkerClient* Backend = nullptr;    ///< None on clients.
    Event<> Started;
    Event<const GameOutcome&> Finished;

    void Created() override;
    void Update() override;

protected:
    /// The match begins. Nothing on clients.
    void MarkStarted();
    /// The match is over: once. Nothing on clients.
    void Finish(const GameOutcome& outcome);

private:
    /// The room, or one in which nothing happens.
    GameRoom& Answering() const;
};

}
