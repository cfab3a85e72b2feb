/*
 * Ties a player's networked agent to the session and hands its owner's requests to the body on the
 * server. The constructor binds each request to its own instance of Ask, which calls the matching
 * SurvivorBody method. Spawned looks up the session first, because enrolling, the motor rules and
 * Ask all use it. The belt queries read only the replicated inventory, so they need no body, while
 * Survivor and IsAlive do.
 */
#include "games/survival/session/SurvivorAgent.h"

#include <algorithm>

#include "engine/world/World.h"
#include "games/survival/forest/SurvivalLayout.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/session/SurvivorMotorRules.h"
#include "games/survival/session/server/SurvivorBody.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

// Movement

float SurvivorMotorRules::MoveSpeed(bool wantsSprint)
{
    if (!_session)
        return 0;
    const SurvivalConfig& rules = _session->Config();
    const SurvivorNetState& body = _agent.Vitals;
    // A downed survivor crawls at one speed whatever its Slow is; in any other state but Alive it
    // stays put.
    if (body.Life != LifeState::Alive)
        return body.Life == LifeState::Downed ? rules.DownedCrawlSpeed : 0.0f;
    // Slow is a percentage: 30 leaves 0.7 of the speed. With stamina of 1 or less, a wish to
    // sprint gives walking speed.
    return (wantsSprint && body.Stamina > 1 ? rules.SprintSpeed : rules.WalkSpeed) * (1 - body.Slow / 100.0f);
}

Vec3 SurvivorMotorRules::ExternalDisplacement(const Vec3& position, double, float dt)
{
    return _session ? SurvivalLayout::FogPush(position, _session->FireLevel, dt, _session->Config().SprintSpeed) : Zero;
}

// The object

/// Nothing happens before all are there.
template <auto Request, typename... Args>
void SurvivorAgent::Ask(const Args&... args)
{
    // A request is dropped without an answer while there is no body, or while LobbyRemaining is 0
    // or more.
    if (Body && _session->LobbyRemaining < 0)
        (Body.get()->*Request)(args...);
}

// The members are set up in the order the class declares them, whatever the order of this list.
SurvivorAgent::SurvivorAgent()
    : BeginHoldRpc(*this, "BeginHoldRpc", &SurvivorAgent::Ask<&SurvivorBody::BeginHold, InteractTarget>),
      EndHoldRpc(*this, "EndHoldRpc", &SurvivorAgent::Ask<&SurvivorBody::CancelHold>),
      TradeRpc(*this, "TradeRpc", &SurvivorAgent::Ask<&SurvivorBody::Trade, uint8_t>),
      UpgradeBenchRpc(*this, "UpgradeBenchRpc", &SurvivorAgent::Ask<&SurvivorBody::UpgradeBench>),
      CraftRpc(*this, "CraftRpc", &SurvivorAgent::Ask<&SurvivorBody::Craft, RecipeId>),
      BurnFromStockRpc(*this, "BurnFromStockRpc", &SurvivorAgent::Ask<&SurvivorBody::BurnFromStock, ItemId>),
      UseItemRpc(*this, "UseItemRpc", &SurvivorAgent::Ask<&SurvivorBody::UseItem, ItemId>),
      DropItemRpc(*this, "DropItemRpc", &SurvivorAgent::Ask<&SurvivorBody::DropItem, ItemId>),
      StrikeRpc(*this, "StrikeRpc", &SurvivorAgent::Ask<&SurvivorBody::Strike>),
      PingRpc(*this, "PingRpc", &SurvivorAgent::Ask<&SurvivorBody::Ping, Vec3, PingKind>)
{
}
// Defined here because the header only declares SurvivorBody, and the unique_ptr needs the whole
// type to delete it.
SurvivorAgent::~SurvivorAgent() = default;

void SurvivorAgent::Spawned()
{
    _session = SurvivalRunner::In(InWorld());
    _session->Enrol(*this);
    _motor->SetRules(std::make_shared<SurvivorMotorRules>(*this, _session));
}

void SurvivorAgent::Despawned()
{
    if (_session)
        _session->Forget(*this);
}

ItemId SurvivorAgent::BeltWeapon() const
{
    const auto has = [this](ItemId weapon)
    {
        const auto belt = Inventory.begin();
        // The list may be shorter than the belt, so the smaller count keeps the search inside it.
        return std::any_of(belt, belt + std::min(Inventory.Count(), Logic::Inventory::BeltSlots),
                           [&](const auto& slot) { return slot.Item == weapon; });
    };
    return has(ItemId::Crossbow) ? ItemId::Crossbow : has(ItemId::Bow) ? ItemId::Bow : ItemId::None;
}

int SurvivorAgent::BeltArrows() const
{
    int arrows = 0;
    // Adds up all stacks on the belt: 12 and 5 arrows give 17. Arrows in the sack don't count.
    for (int i = 0; i < std::min(Inventory.Count(), Logic::Inventory::BeltSlots); ++i)
        arrows += Inventory[i].Item == ItemId::Arrows ? Inventory[i].Count : 0;
    return arrows;
}

// On the server

Logic::Survivor& SurvivorAgent::Survivor() const
{
    return Body->Survivor;
}

bool SurvivorAgent::IsAlive() const
{
    return Body->IsAlive();
}

}
