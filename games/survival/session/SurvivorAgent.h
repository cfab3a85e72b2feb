#pragma once

#include "engine/net/NetList.h"
#include "engine/net/NetVar.h"
#include "games/survival/logic/camp/Fishing.h"
#include "games/survival/logic/items/Crafting.h"
#include "games/survival/logic/items/Ranged.h"
#include "games/survival/logic/mission/Outcomes.h"
#include "games/survival/session/Notice.h"
#include "games/survival/session/SurvivalNetState.h"
#include "platform/net/player/PlayerComponent.h"

namespace Zuvo::Games::Survival::Logic
{
struct Survivor;
}

namespace Zuvo::Games::Survival
{

class SurvivalRunner;
class SurvivorBody;

/// What makes a player a survivor. Everybody sees its body and what it has; its own client asks for actions, which a
/// `SurvivorBody` carries out on the server. Whoever answers the player or shows an effect listens to the notices.
class SurvivorAgent final : public Platform::PlayerComponent
{
public:
    static constexpr float PingRange = 60;    ///< Metres.

    /// The agent of the player at this device, or none.
    static SurvivorAgent* Local() { return OfLocalPlayer<SurvivorAgent>(); }

    // Written by the server. The order is part of the protocol
    NetVar<SurvivorNetState> Vitals{*this, "Vitals"};
    NetVar<int> SurvivorId{*this, "SurvivorId"};
    NetVar<InteractTarget> Holding{*this, "Holding"};     ///< What it works on.
    NetVar<float> HoldProgress{*this, "HoldProgress"};    ///< 0 to 1.
    NetList<InventorySlotNet> Inventory{*this, "Inventory"};    ///< The belt's four slots, then the sack's.
    NetVar<uint8_t> SackSize{*this, "SackSize", 5};

    // Requests of the owner, which the body on the server carries out. Those that come too fast or from too far are dropped without an answer
    ServerCall<InteractTarget> BeginHoldRpc;
    ServerCall<> EndHoldRpc;
    ServerCall<uint8_t> TradeRpc;    ///< The offer.
    ServerCall<> UpgradeBenchRpc;
    ServerCall<RecipeId> CraftRpc;
    ServerCall<ItemId> BurnFromStockRpc, UseItemRpc, DropItemRpc;
    ServerCall<> StrikeRpc;
    ServerCall<Vec3, PingKind> PingRpc;

    // Answers to the owner
    Notice<ActionResult, ItemId> PickUpResultRpc{*this, "PickUpResultRpc"};
    Notice<int> GrindResultRpc{*this, "GrindResultRpc"};                     ///< Scrap.
    Notice<ActionResult> FireResultRpc{*this, "FireResultRpc"};              ///< Only when nothing burnt.
    Notice<ScoutAsk, ActionResult, uint8_t> ScoutResultRpc{*this, "ScoutResultRpc"};
    Notice<ActionResult, uint8_t> TradeResultRpc{*this, "TradeResultRpc"};    ///< And the offer.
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
    Vec3 Position() const { return Owner().Position(); }
    /// The direction it faces.
    Vec3 Ahead() const { return HeadingVector(_motor->Facing()); }
    /// The better one on the belt, or none.
    ItemId BeltWeapon() const;
    int BeltArrows() const;

    // On the server
    /// None on clients.
    std::unique_ptr<SurvivorBody> Body;
    /// In the mission.
    Logic::Survivor& Survivor() const;
    bool IsAlive() const;

    SurvivorAgent();
    ~SurvivorAgent() override;

    void Spawned() override;
    void Despawned() override;

private:
    template <auto Request, typename... Args>
    void Ask(const Args&... args);

    Ref<SurvivalRunner> _session;
};

}
