#include "games/survival/session/SurvivorAgent.h"

#include <algorithm>

#include "engine/world/World.h"
#include "games/survival/forest/SurvivalLayout.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/session/SurvivorMotorRules.h"
#include "games/survival/session/server/SurvivorBody.h"
#include "platform/net/player/NetPlayer.h"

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
    if (body.Life != LifeState::Alive)
        return body.Life == LifeState::Downed ? rules.DownedCrawlSpeed : 0.0f;
    return (wantsSprint && body.Stamina > 1 ? rules.SprintSpeed : rules.WalkSpeed) * (1 - body.Slow / 100.0f);
}

Vec3 SurvivorMotorRules::ExternalDisplacement(const Vec3& position, double, float dt)
{
    return _session ? SurvivalLayout::FogPush(position, _session->FireLevel, dt, _session->Config().SprintSpeed) : Zero;
}

// The object

SurvivorAgent::SurvivorAgent() = default;
SurvivorAgent::~SurvivorAgent() = default;

SurvivorAgent* SurvivorAgent::Local()
{
    const NetPlayer* player = NetPlayer::Local();
    return player ? player->Owner().Get<SurvivorAgent>() : nullptr;
}

void SurvivorAgent::Created()
{
    _motor = Owner().Get<PredictedMotor>();
}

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
        return std::any_of(belt, belt + std::min(Inventory.Count(), Logic::Inventory::BeltSlots), [&](const auto& slot) { return slot.Item == weapon; });
    };
    return has(ItemId::Crossbow) ? ItemId::Crossbow : has(ItemId::Bow) ? ItemId::Bow : ItemId::None;
}

int SurvivorAgent::BeltArrows() const
{
    int arrows = 0;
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

void SurvivorAgent::BeginHold(const InteractTarget& target)
{
    if (Body)
        Body->BeginHold(target);
}

void SurvivorAgent::CancelHold()
{
    if (Body)
        Body->CancelHold();
}

void SurvivorAgent::Trade(uint8_t offer)
{
    if (Body)
        Body->Trade(offer);
}

void SurvivorAgent::UpgradeBench()
{
    if (Body)
        Body->UpgradeBench();
}

void SurvivorAgent::Craft(RecipeId recipe)
{
    if (Body)
        Body->Craft(recipe);
}

void SurvivorAgent::BurnFromStock(ItemId item)
{
    if (Body)
        Body->BurnFromStock(item);
}

void SurvivorAgent::UseItem(ItemId item)
{
    if (Body)
        Body->UseItem(item);
}

void SurvivorAgent::DropItem(ItemId item)
{
    if (Body)
        Body->DropItem(item);
}

void SurvivorAgent::Strike()
{
    if (Body)
        Body->Strike();
}

void SurvivorAgent::Ping(const Vec3& position, PingKind kind)
{
    if (Body)
        Body->Ping(position, kind);
}

}
