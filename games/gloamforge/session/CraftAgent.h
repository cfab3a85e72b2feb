#pragma once

#include <optional>
#include <vector>

#include "base/Allowance.h"
#include "engine/net/NetCall.h"
#include "engine/net/NetVar.h"
#include "games/gloamforge/session/CraftNet.h"
#include "games/gloamforge/session/PlayerRequest.h"
#include "games/gloamforge/session/SignsOfLife.h"
#include "platform/net/player/PlayerComponent.h"

namespace Zuvo::Games::Gloamforge
{

class CraftRunner;

/// What makes a player a crafter: what is known of them, how they move, and all that they can ask the server for.
///
/// A request travels twice, once so that it surely arrives, and once with the body's steps that follow it: on a bad network it is
/// there in time all the same, and a block is gone before its digger walks where it was.
class CraftAgent final : public Platform::PlayerComponent
{
public:
    /// Every player of the stage, in the order of their spawn.
    static const std::vector<CraftAgent*>& All();
    /// The agent of the player at this device, or none.
    static CraftAgent* Local();

    // Written by the server. The order is part of the protocol
    NetVar<uint8_t> Health{*this, "Health", 100};
    NetVar<bool> Down{*this, "Down"};
    NetVar<bool> Taken{*this, "Taken"};                  ///< Carried off by a creature.
    NetVar<PackNet> Pack{*this, "Pack", ReadBy::Owner};
    NetVar<uint8_t> Food{*this, "Food", 20, ReadBy::Owner};
    NetVar<uint8_t> Armor{*this, "Armor"};
    NetVar<SmeltNet> Smelt{*this, "Smelt", ReadBy::Owner};
    NetVar<bool> BedReady{*this, "BedReady", ReadBy::Owner};
    NetVar<int16_t> Delivered{*this, "Delivered"};       ///< crystals
    NetVar<bool> Pumpkin{*this, "Pumpkin"};              ///< Wears one.
    NetVar<bool> Withering{*this, "Withering"};
    NetVar<double> FloatUntil{*this, "FloatUntil"};      ///< Server time.
    NetVar<double> HoldUntil{*this, "HoldUntil"};        ///< Server time: can't walk until then.

    // The player's wishes, on their own device. Each answers the number that its result will have
    uint32_t StartMine(const Logic::Cell& cell) { return Send(Ask::StartMine, cell); }
    /// These two show at once when the server is sure to agree.
    uint32_t Break(const Logic::Cell& cell);
    uint32_t Place(const Logic::Cell& cell, Logic::Item item);
    uint32_t Interact(const Logic::Cell& cell) { return Send(Ask::Interact, cell); }
    uint32_t Throw(const Logic::Cell& cell) { return Send(Ask::Throw, cell); }
    uint32_t CraftRpc(Logic::Recipe recipe) { return Send(Ask::Craft, {}, static_cast<uint8_t>(recipe)); }
    /// A count of 0 stops the furnace job.
    uint32_t SmeltRpc(Logic::Recipe recipe, uint8_t count) { return Send(Ask::Smelt, {}, static_cast<uint8_t>(recipe), count); }
    uint32_t EatRpc(Logic::Item food) { return Send(Ask::Eat, {}, static_cast<uint8_t>(food)); }
    uint32_t DepositRpc() { return Send(Ask::Deposit); }
    uint32_t AttackRpc() { return Send(Ask::Attack); }
    uint32_t WearRpc(bool on) { return Send(Ask::Wear, {}, on); }
    /// A command of debug builds. No answer.
    uint32_t DebugRpc(DebugCommand what) { return Send(Ask::Debug, {}, static_cast<uint8_t>(what)); }
    /// The camera's pitch in whole degrees, positive down.
    ServerCall<int8_t> LookRpc{*this, "LookRpc", &CraftAgent::OnLook, {.How = Delivery::Fast}};
    /// The island stands: seconds to build and to draw it, whether it is the server's, and its hash.
    ServerCall<float, float, bool, uint64_t> WorldReadyRpc{*this, "WorldReadyRpc", &CraftAgent::OnWorldReady};

    /// Enough for another block. More than the server takes, it drops without an answer.
    bool MayDig() const;

    /// The server's answer to a request, in their order.
    Event<Logic::ActionResult, uint32_t> ResultReceived;
    Logic::ActionResult LastResult = Logic::ActionResult::Ok;
    int ResultCount = 0;

    CraftRunner* Runner() const { return _runner.Get(); }

    /// An orb lifts them.
    bool FloatingNow() const { return FloatUntil > LocalTime(); }

    // On the server
    float ServerYaw = 0.0f;
    float ServerPitch = 18.0f;
    bool ServerSprinting() const;
    bool ServerActive() const;
    void ServerResult(uint32_t request, Logic::ActionResult result);
    /// Places them, facing that way, and holds them until their phone has heard of it.
    void ServerPut(const Vec3& feet, std::optional<float> facing = {});

    void Spawned() override;
    void OwnerChanged(uint64_t before, uint64_t now) override;
    void Despawned() override;
    void Update() override;

private:
    static constexpr float ActiveSeconds = 3.0f;     ///< A player counts as active for this long after a sign of life.
    static constexpr float SprintSeconds = 0.5f;     ///< A player counts as sprinting for this long after a step that does.

    uint32_t Send(Ask what, const Logic::Cell& cell = {}, uint8_t thing = 0, uint8_t count = 0);
    void SendAgain();
    void OnResult(uint32_t request, Logic::ActionResult result);

    void OnAsk(const PlayerRequest& request);
    void OnAskAgain(const RequestBatch& batch);
    void OnLook(int8_t pitch);
    void OnWorldReady(float builtSeconds, float meshedSeconds, bool serversIsland, uint64_t islandHash);
    void OnStep(const Platform::InputCmd& cmd, bool sprinting);
    void RunRequests();

    ServerCall<PlayerRequest> AskRpc{*this, "AskRpc", &CraftAgent::OnAsk};
    ServerCall<RequestBatch> AskAgainRpc{*this, "AskAgainRpc", &CraftAgent::OnAskAgain, {.How = Delivery::Fast}};
    ClientCall<uint32_t, Logic::ActionResult> ResultRpc{*this, "ResultRpc", &CraftAgent::OnResult};

    Ref<CraftRunner> _runner;
    std::vector<Subscription> _listening;
    Allowance _budget{PlayerRequest::Burst, PlayerRequest::PerSecond};    ///< Counted at both ends.

    // The owner
    uint32_t _asked = 0;
    RequestBatch _recent;
    uint32_t _sentAgainAt = 0;    ///< The step that came next by then.

    // The server
    RequestInbox _inbox;
    SignsOfLife _signs;
    double _activeAt = -100.0;
    double _steppedAt = -100.0;
    bool _sprinting = false;
};

}
