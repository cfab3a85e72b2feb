/*
 * Carries out a survivor's single presses: a request that passes its checks of place, item or pace
 * is handed on, mostly to the room's simulation, which decides the outcome. Results go back to the
 * owner, while strikes and pings are announced to all. The cooldowns are state shared by these
 * methods. IsDue stands last in their conditions because passing it starts the wait, so a press
 * refused for another reason costs nothing.
 */
#include "games/survival/forest/SurvivalLayout.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/session/SurvivorAgent.h"
#include "games/survival/session/ZombieAgent.h"
#include "games/survival/session/server/Shots.h"
#include "games/survival/session/server/SurvivalRoom.h"
#include "games/survival/session/server/SurvivorBody.h"
#include "games/survival/session/server/ZombieMind.h"

// What a survivor's owner asks for with one press.
namespace Zuvo::Games::Survival
{

namespace
{

constexpr float BenchReach = 1, FireReach = 2, PeddlerReach = 1.5f;
constexpr int LogsAtOnce = 5;
constexpr float TrapAhead = 1.2f, DropAhead = 0.9f;

}

// Tests and starts the wait in one go: with a pace of 2, a call at 0 sets the cooldown to 2 and
// returns true, and later calls return false until it has run down.
bool SurvivorBody::IsDue(float& cooldown, float pace)
{
    if (cooldown > 0)
        return false;
    cooldown = pace;
    return true;
}

void SurvivorBody::Trade(uint8_t offer)
{
    if (_room.Runner.IsTutorial() || !IsNear(Peddler::Spot, PeddlerReach) || !IsDue(_cooldowns.Trade, TradePace))
        return;
    _agent.TradeResultRpc.ToOwner(_room.Sim.Trade(Survivor, offer, Peddler::DropSpot), offer);
}

void SurvivorBody::UpgradeBench()
{
    // Uses the same cooldown as Trade, so a trade just made also holds back an upgrade, and the
    // reverse.
    if (_room.Runner.IsTutorial() || !IsNear(SurvivalLayout::Workbench, BenchReach) || !IsDue(_cooldowns.Trade, TradePace))
        return;
    _agent.BenchResultRpc.ToOwner(_room.Sim.UpgradeBench(Survivor));
}

void SurvivorBody::Craft(RecipeId recipe)
{
    if (IsNear(SurvivalLayout::Workbench, BenchReach))
        _agent.CraftResultRpc.ToOwner(_room.Sim.Craft(Survivor, recipe));
}

void SurvivorBody::BurnFromStock(ItemId item)
{
    if (_room.Runner.IsTutorial() || (item != ItemId::Wood && item != ItemId::Coal) || !IsNear(SurvivalLayout::Fire, FireReach) ||
        !IsDue(_cooldowns.Burn, BurnPace))
        return;
    // Only a refusal is reported; a log that burns sends no message from here.
    if (const ActionResult result = _room.Sim.BurnFromStock(Survivor, item, LogsAtOnce); result != ActionResult::Ok)
        _agent.FireResultRpc.ToOwner(result);
}

// The first branch that fits wins, and an item that fits none does nothing. A lit lantern goes
// dark whatever is carried; a dark one lights only if the inventory holds one. Arrows stand for
// the best ranged weapon carried.
void SurvivorBody::UseItem(ItemId item)
{
    SurvivalMission& mission = _room.Sim;
    Logic::Survivor& me = Survivor;
    if (ItemRules::IsFood(item))
        mission.Eat(me, item);
    else if (item == ItemId::Bandage)
        mission.UseBandage(me);
    else if (item == ItemId::Medkit)
        mission.UseMedkit(me);
    else if (item == ItemId::Lantern)
        me.HasLitLantern = !me.HasLitLantern && me.Inventory.Count(item) > 0;
    else if (item == ItemId::Trap)
        mission.PlaceTrap(me, Position() + _agent.Ahead() * TrapAhead);
    else if (Ranged::IsWeapon(item) || item == ItemId::Arrows)
        Shoot(item == ItemId::Arrows ? Ranged::BestOn(me.Inventory) : item);
}

void SurvivorBody::Shoot(ItemId weapon)
{
    // Only looks at the cooldown instead of calling IsDue, because the wait depends on the weapon
    // and starts only after a shot that came off.
    if (_cooldowns.Shoot > 0)
        return;
    const ShotResult result = Shots::Loose(_room, _agent, weapon);
    if (result == ShotResult::Ok)
        _cooldowns.Shoot = Ranged::Spec(weapon).Cooldown;
    else if (result != ShotResult::CannotAct)
        _agent.ShotResultRpc.ToOwner(result);
}

void SurvivorBody::DropItem(ItemId item)
{
    if (item == ItemId::None || ItemRules::IsRadioPart(item))
        return;
    const Vec3 place = Position() + _agent.Ahead() * DropAhead;
    _room.Sim.Drop(Survivor, item, {place.x, 0, place.z});
}

/// At the nearest foe before it; of two as near, first a cultist, then a zombie.
void SurvivorBody::Strike()
{
    if (!Survivor.Vitals.CanAct() || !IsDue(_cooldowns.Strike, _room.Sim.Config.StrikeCooldown))
        return;
    const SurvivalConfig& rules = _room.Sim.Config;
    // Noise and effect come before the search for a target, so a swing at thin air is heard too.
    _room.AddNoise(Position(), rules.NoiseStrike);
    _agent.StrikeFxRpc.ToAll();

    // The clamp keeps the grade inside the table: a StrikeDamage of 10 gives 10, 14 or 20, and a
    // grade above 2 still gives 20.
    constexpr float ByAxe[] = {1, 1.4f, 2};    // none, good, strong
    const float damage = rules.StrikeDamage * ByAxe[std::clamp(Survivor.Inventory.AxeGrade(), 0, 2)];
    // The choice below compares these distances without asking whether a zombie was found, so it
    // relies on a search that finds nothing reporting a large distance.
    float toZombie = 0, toBeast = 0, toKeeper = 0;
    ZombieAgent* zombie = _room.Zombies->InReach(Position(), _agent.Ahead(), rules.StrikeRange, toZombie);
    Beast* beast = _room.Life->AnimalInReach(Position(), _agent.Ahead(), rules.StrikeRange, toBeast);
    Keeper* keeper = _room.Cult->InReach(Position(), _agent.Ahead(), rules.StrikeRange, toKeeper);
    const Blow blow{damage, rules.StrikeStunSeconds, Survivor, Position()};
    // With a zombie at 1.4 and a beast and a keeper both at 1, the keeper takes the blow: 1 < 1.4
    // and 1 <= 1. Just one foe is hit per strike.
    if (keeper && toKeeper < toZombie && toKeeper <= toBeast)
        _room.Cult->Hit(*keeper, blow);
    else if (beast && toBeast < toZombie)
        _room.Life->Hit(*beast, blow);
    else if (zombie)
        zombie->Mind->Hit(blow.Damage, blow.Stun);
}

void SurvivorBody::Ping(const Vec3& position, PingKind kind)
{
    constexpr float Edge = SurvivalLayout::HalfSize;
    // Not a number is never near
    const bool isNear =
        glm::distance(position, Position()) <= SurvivorAgent::PingRange && std::abs(position.x) <= Edge && std::abs(position.z) <= Edge;
    // A kind numbered past Danger is dropped here, before it can reach the other players.
    if (isNear && kind <= PingKind::Danger && IsDue(_cooldowns.Ping, PingPace))
        _room.Runner.PingRpc.ToAll(position, kind, Survivor.Id);
}

}
