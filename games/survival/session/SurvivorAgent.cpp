#include "games/survival/session/SurvivorAgent.h"

#include <algorithm>

#include "engine/world/World.h"
#include "games/survival/logic/forest/SnowPlan.h"
#include "games/survival/logic/mission/DifficultyRules.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/session/SurvivorMotorRules.h"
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

SurvivorAgent* SurvivorAgent::Local()
{
    const NetPlayer* player = NetPlayer::Local();
    return player ? player->Owner().Get<SurvivorAgent>() : nullptr;
}

void SurvivorAgent::Created()
{
    _motor = Owner().Get<PredictedMotor>();
}

void SurvivorAgent::ServerInit(SurvivalRunner& session, Logic::Survivor& survivor)
{
    _session = session;
    _survivor = &survivor;
    SurvivorId = survivor.Id;
    Mirror();
}

void SurvivorAgent::Spawned()
{
    if (!_session)
        _session = SurvivalRunner::In(InWorld());
    _session->Enrol(*this);
    _motor->SetRules(std::make_shared<SurvivorMotorRules>(*this, _session));
    if (IsServer())
        _stepped = _motor->ServerStepped.Subscribe([this](const InputCmd& cmd, bool sprinted) { Played(cmd, sprinted); });
}

void SurvivorAgent::Despawned()
{
    _stepped.Reset();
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

SurvivalMission& SurvivorAgent::Mission() const
{
    return _session->Sim();
}

void SurvivorAgent::ServerDisconnected()
{
    _survivor->Connected = false;
    _survivor->Sprinting = false;
    CancelHold();
}

/// Turning alone doesn't count as playing.
void SurvivorAgent::Played(const InputCmd& cmd, bool sprinted)
{
    if (!_survivor)
        return;
    _survivor->Sprinting = sprinted;
    if (cmd.MoveX != 0 || cmd.MoveY != 0 || cmd.Buttons != InputButtons::None)
        Mission().MarkActive(*_survivor, PredictedMotor::Step);
    if (sprinted)
        _session->AddNoise(Position(), Mission().Config.NoiseSprint);
}

void SurvivorAgent::ServerTick(float dt)
{
    for (float* cooldown : {&_cooldowns.Strike, &_cooldowns.Shoot, &_cooldowns.Ping, &_cooldowns.Pick, &_cooldowns.Burn, &_cooldowns.Trade})
        *cooldown = std::max(0.0f, *cooldown - dt);
    if (Mission().Config.Weather)
        TickCold(dt);
    WatchLife();
    if (_hold)
        ProcessHold(dt);
    Mirror();
}

/// Hunger and cold bring survivors down without an event of the rules, so it is the body that tells.
void SurvivorAgent::WatchLife()
{
    const LifeState before = std::exchange(_life, _survivor->Vitals.State);
    if (_life != LifeState::Alive)
        CancelHold();
    if (before == LifeState::Alive && _life == LifeState::Downed)
        _session->Tell(FeedbackKind::Downed, _survivor->Id);
    if (before == LifeState::Out && _life == LifeState::Alive)
        _motor->ServerTeleport(SurvivalLayout::CampCenter + Vec3(Mission().Random.Range(-2.0f, 2.0f), 0.2f, -5), 0);
}

void SurvivorAgent::TickCold(float dt)
{
    const SurvivalMission& mission = Mission();
    const DayPhase phase = mission.Now().Phase;
    const float toFire = DistanceXZ(Position(), SurvivalLayout::Fire);
    const Cold::Exposure exposure{.SnowDepth = SnowPlan::Depth(Position()),
                                  .Night = phase == DayPhase::Dusk || phase == DayPhase::Night || phase == DayPhase::Dawn,
                                  .InLight = mission.Fire.Lit() && toFire <= mission.Fire.LightRadius(),
                                  .NearFire = mission.Fire.Lit() && toFire <= Cold::NearFire,
                                  .Indoors = SurvivalRunner::IsIndoors(Position()),
                                  .Weather = mission.Weather,
                                  .Coat = _survivor->Inventory.Count(ItemId::FurCoat) > 0};
    const float rate = Cold::Rate(exposure);
    _survivor->Vitals.TickWarmth(dt, rate < 0 ? rate * DifficultyRules::Cold(mission.Config.Difficulty) : rate);

    const bool frozen = _survivor->Vitals.Frozen();
    if (frozen && IsAlive())
        _session->CountFreezing(dt);
    float pace = frozen ? Cold::FrozenPace : 1.0f;
    if (!exposure.InLight && !exposure.Indoors)
        pace *= WeatherPlan::WindPace(mission.Weather);
    _slow = RoundToInt((1 - pace) * 100);
}

void SurvivorAgent::Mirror()
{
    Logic::Survivor& s = *_survivor;
    const SurvivorVitals& body = s.Vitals;
    if (s.HasLitLantern && s.Inventory.Count(ItemId::Lantern) == 0)
        s.HasLitLantern = false;
    Vitals = {.Health = std::nearbyint(body.Health),
              .Stamina = std::nearbyint(body.Stamina),
              .Hunger = std::nearbyint(body.Hunger),
              .Life = body.State,
              .BleedOut = std::ceil(body.BleedOutRemaining),
              .ReviveProgress = std::nearbyint(body.ReviveProgress * 10) / 10,
              .Class = s.Kit.Id,
              .ClassLevel = s.Kit.Level,
              .LanternLit = s.HasLitLantern,
              .NightsSurvived = static_cast<uint8_t>(s.NightsSurvived),
              .Gems = static_cast<uint8_t>(std::clamp(s.Gems, 0, 255)),
              .Fishing = static_cast<uint8_t>(s.Line ? s.Line->Pond + 1 : 0),
              .Biting = s.Line && s.Line->Biting,
              .Warmth = static_cast<uint8_t>(std::clamp(RoundToInt(body.Warmth), 0, 100)),
              .Slow = static_cast<uint8_t>(std::clamp(_slow, 0, 90))};
    MirrorInventory();
}

void SurvivorAgent::MirrorInventory()
{
    const std::vector<ItemStack> slots = _survivor->Inventory.Snapshot();
    const int count = static_cast<int>(slots.size());
    while (Inventory.Count() > count)
        Inventory.RemoveAt(Inventory.Count() - 1);
    for (int i = 0; i < count; ++i)
    {
        const ItemStack& slot = slots[static_cast<size_t>(i)];
        const InventorySlotNet seen{slot.Item, static_cast<uint8_t>(std::clamp(slot.Count, 0, 255))};
        i < Inventory.Count() ? Inventory.Set(i, seen) : Inventory.Add(seen);
    }
    SackSize = static_cast<uint8_t>(_survivor->Inventory.SackCapacity);
}

}
