#pragma once

#include "engine/net/NetList.h"
#include "engine/net/NetVar.h"
#include "games/survival/logic/items/Crafting.h"
#include "games/survival/logic/mission/SurvivalMission.h"
#include "games/survival/session/Notice.h"
#include "games/survival/session/SurvivalNetState.h"
#include "platform/net/player/PredictedMotor.h"

namespace Zuvo::Games::Survival
{

class SurvivalRunner;

/// What makes a player a survivor. Everybody sees its body and what it has; its own client asks for actions, the server checks
/// how near and how fast, and the rules say what comes of it. Whoever answers the player or shows an effect listens to the
/// notices.
///
/// The file of that name is the body; SurvivorHold.cpp is work that takes time, SurvivorRequests.cpp all else that is asked for.
class SurvivorAgent final : public NetComponent
{
public:
    static constexpr float PickPace = 0.2f, BurnPace = 0.5f, TradePace = 0.4f, PingPace = 2;    ///< Seconds between two requests.
    static constexpr float PingRange = 60;

    /// The agent of the player at this device, or none.
    static SurvivorAgent* Local();

    // Written by the server. The order is part of the protocol
    NetVar<SurvivorNetState> Vitals{*this, "Vitals"};
    NetVar<int> SurvivorId{*this, "SurvivorId"};
    NetVar<InteractTarget> Holding{*this, "Holding"};    ///< What it works on.
    NetVar<float> HoldProgress{*this, "HoldProgress"};   ///< 0 to 1.
    NetList<InventorySlotNet> Inventory{*this, "Inventory"};    ///< The belt's four slots, then the sack's.
    NetVar<uint8_t> SackSize{*this, "SackSize", 5};

    // Requests of the owner. Those that come too fast or from too far are dropped without an answer
    ServerCall<InteractTarget> BeginHoldRpc{*this, "BeginHoldRpc", &SurvivorAgent::BeginHold};
    ServerCall<> EndHoldRpc{*this, "EndHoldRpc", &SurvivorAgent::CancelHold};
    ServerCall<uint8_t> TradeRpc{*this, "TradeRpc", &SurvivorAgent::Trade};
    ServerCall<> UpgradeBenchRpc{*this, "UpgradeBenchRpc", &SurvivorAgent::UpgradeBench};
    ServerCall<RecipeId> CraftRpc{*this, "CraftRpc", &SurvivorAgent::Craft};
    ServerCall<ItemId> BurnFromStockRpc{*this, "BurnFromStockRpc", &SurvivorAgent::BurnFromStock};
    ServerCall<ItemId> UseItemRpc{*this, "UseItemRpc", &SurvivorAgent::UseItem};
    ServerCall<ItemId> DropItemRpc{*this, "DropItemRpc", &SurvivorAgent::DropItem};
    ServerCall<> StrikeRpc{*this, "StrikeRpc", &SurvivorAgent::Strike};
    ServerCall<Vec3, PingKind> PingRpc{*this, "PingRpc", &SurvivorAgent::Ping};

    // Answers to the owner
    Notice<ActionResult, ItemId> PickUpResultRpc{*this, "PickUpResultRpc"};
    Notice<int> GrindResultRpc{*this, "GrindResultRpc"};                     ///< Scrap.
    Notice<ActionResult> FireResultRpc{*this, "FireResultRpc"};              ///< Only when nothing burnt.
    Notice<ScoutAsk, ActionResult, uint8_t> ScoutResultRpc{*this, "ScoutResultRpc"};
    Notice<ActionResult, uint8_t> TradeResultRpc{*this, "TradeResultRpc"};   ///< And the offer.
    Notice<ActionResult> BenchResultRpc{*this, "BenchResultRpc"};
    Notice<CraftResult> CraftResultRpc{*this, "CraftResultRpc"};
    Notice<FishOutcome, ItemId, uint8_t> FishResultRpc{*this, "FishResultRpc"};
    Notice<TendResult, ItemId, uint8_t> TendResultRpc{*this, "TendResultRpc"};
    Notice<ShotResult> ShotResultRpc{*this, "ShotResultRpc"};                ///< Only when it failed.

    // What everybody sees of it
    Notice<bool> FishFxRpc{*this, "FishFxRpc"};                              ///< Caught, or just cast.
    Notice<TendResult, uint8_t> TendFxRpc{*this, "TendFxRpc"};
    Notice<> StrikeFxRpc{*this, "StrikeFxRpc"};
    Notice<Vec3, Vec3, ItemId, bool> ShotFxRpc{*this, "ShotFxRpc"};          ///< From, to, weapon, and whether it hit.

    // Everywhere
    Platform::PredictedMotor* Motor() const { return _motor.Get(); }
    Vec3 Position() const { return Owner().Position(); }
    /// The direction it faces.
    Vec3 Ahead() const { return HeadingVector(_motor->Facing()); }
    /// The better one on the belt, or none.
    ItemId BeltWeapon() const;
    int BeltArrows() const;

    // On the server
    void ServerInit(SurvivalRunner& session, Logic::Survivor& survivor);
    /// In the mission.
    Logic::Survivor& Survivor() const { return *_survivor; }
    bool IsAlive() const { return _survivor->Vitals.State == LifeState::Alive; }
    void ServerTick(float dt);
    void ServerReconnected() { _survivor->Connected = true; }
    void ServerDisconnected();

    void BeginHold(const InteractTarget& target);
    void CancelHold();
    void Trade(uint8_t offer);
    void UpgradeBench();
    void Craft(RecipeId recipe);
    void BurnFromStock(ItemId item);
    void UseItem(ItemId item);
    void DropItem(ItemId item);
    void Strike();
    void Ping(const Vec3& position, PingKind kind);

    void Created() override;
    void Spawned() override;
    void Despawned() override;

private:
    SurvivalMission& Mission() const;
    void Played(const Platform::InputCmd& cmd, bool sprinted);
    void TickCold(float dt);
    void WatchLife();
    void Mirror();
    void MirrorInventory();

    // Work that takes time
    bool IsNear(const Vec3& place, float extra) const;
    float HoldDuration(const InteractTarget& target) const;
    void ProcessHold(float dt);
    void Complete(const InteractTarget& target);
    ActionResult ReviveHeld(float dt);
    ActionResult WorkOnRadio(float dt);
    void PickUp(int groundId);
    void Fish(int pond);
    void Tend(int plot);
    void HelpScout(int scout);

    void Shoot(ItemId weapon);
    /// Takes the turn when it has come.
    static bool IsDue(float& cooldown, float pace);

    Ref<SurvivalRunner> _session;
    Logic::Survivor* _survivor = nullptr;
    Ref<Platform::PredictedMotor> _motor;
    Subscription _stepped;

    InteractTarget _hold;
    float _held = 0;                        ///< Seconds.
    LifeState _life = LifeState::Alive;     ///< At the last step.
    int _slow = 0;                          ///< Per cent.
    struct
    {
        float Strike = 0, Shoot = 0, Ping = 0, Pick = 0, Burn = 0, Trade = 0;
    } _cooldowns;    ///< Seconds left.
};

}
