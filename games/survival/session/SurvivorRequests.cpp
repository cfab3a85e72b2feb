/*
 * Carries out requests that need one press and no holding: trading, crafting, burning stock, using
 * or dropping items, striking and pinging. Each handler first checks the survivor and whatever
 * limits apply, such as reach and pace, then leaves the outcome to the mission or the session.
 * Several results go back to the owner as notices, while strikes and pings are sent to everybody.
 * The pauses between requests are kept in _cooldowns, mostly through IsDue.
 */
#include "games/survival/logic/mission/SurvivalTutorial.h"
#include "games/survival/session/CultLife.h"
#include "games/survival/session/ForestLife.h"
#include "games/survival/session/Shots.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/session/SurvivorAgent.h"
#include "games/survival/session/ZombieAgent.h"

// What a survivor's owner asks for with one press, on the server.
namespace Zuvo::Games::Survival
{

namespace
{

constexpr float BenchReach = 1, FireReach = 2, PeddlerReach = 1.5f;
constexpr int LogsAtOnce = 5;
constexpr float TrapAhead = 1.2f, DropAhead = 0.9f;

}

// Starts the next pause as it says yes, so it must come last in a condition. Asked earlier, it
// would use up the pause for a request that another check then refuses.
bool SurvivorAgent::IsDue(float& cooldown, float pace)
{
    if (cooldown > 0)
        return false;
    cooldown = pace;
    return true;
}

void SurvivorAgent::Trade(uint8_t offer)
{
    // The pause is shared with UpgradeBench, so a trade also delays an upgrade. It starts even if
    // the mission then refuses the offer.
    if (!_survivor || _session->IsTutorial() || !IsNear(Peddler::Spot, PeddlerReach) || !IsDue(_cooldowns.Trade, TradePace))
        return;
    TradeResultRpc.ToOwner(Mission().Trade(*_survivor, offer, Peddler::DropSpot), offer);
}

void SurvivorAgent::UpgradeBench()
{
    if (!_survivor || _session->IsTutorial() || !IsNear(SurvivalLayout::Workbench, BenchReach) || !IsDue(_cooldowns.Trade, TradePace))
        return;
    BenchResultRpc.ToOwner(Mission().UpgradeBench(*_survivor));
}

void SurvivorAgent::Craft(RecipeId recipe)
{
    if (_survivor && IsNear(SurvivalLayout::Workbench, BenchReach))
        CraftResultRpc.ToOwner(Mission().Craft(*_survivor, recipe));
}

void SurvivorAgent::BurnFromStock(ItemId item)
{
    // The item is the client's choice, so anything but the two fuels is turned away here.
    if (!_survivor || _session->IsTutorial() || (item != ItemId::Wood && item != ItemId::Coal) || !IsNear(SurvivalLayout::Fire, FireReach) ||
        !IsDue(_cooldowns.Burn, BurnPace))
        return;
    // Asks for up to five pieces with one press. Success gets no notice.
    if (const ActionResult result = Mission().BurnFromStock(*_survivor, item, LogsAtOnce); result != ActionResult::Ok)
        FireResultRpc.ToOwner(result);
}

void SurvivorAgent::UseItem(ItemId item)
{
    if (!_survivor)
        return;
    SurvivalMission& mission = Mission();
    Logic::Survivor& me = *_survivor;
    if (ItemRules::IsFood(item))
        mission.Eat(me, item);
    else if (item == ItemId::Bandage)
        mission.UseBandage(me);
    else if (item == ItemId::Medkit)
        mission.UseMedkit(me);
    else if (item == ItemId::Lantern)
        me.HasLitLantern = !me.HasLitLantern && me.Inventory.Count(item) > 0;
    else if (item == ItemId::Trap)
        mission.PlaceTrap(me, Position() + Ahead() * TrapAhead);
    else if (Ranged::IsWeapon(item) || item == ItemId::Arrows)
        Shoot(item == ItemId::Arrows ? Ranged::BestOn(me.Inventory) : item);
}

void SurvivorAgent::Shoot(ItemId weapon)
{
    if (_cooldowns.Shoot > 0)
        return;
    // The pause is checked before but set only after a shot that went off, with the length that
    // belongs to the weapon. A failed shot can be tried again at once.
    const ShotResult result = Shots::Loose(*_session, *this, weapon);
    if (result == ShotResult::Ok)
        _cooldowns.Shoot = Ranged::Spec(weapon).Cooldown;
    else if (result != ShotResult::CannotAct)
        ShotResultRpc.ToOwner(result);
}

void SurvivorAgent::DropItem(ItemId item)
{
    // Radio parts can't be dropped by request, so a player can't throw the mission's parts away.
    if (!_survivor || item == ItemId::None || ItemRules::IsRadioPart(item))
        return;
    const Vec3 place = Position() + Ahead() * DropAhead;
    // Height is set to 0, so the item lies at ground level wherever the survivor stands.
    Mission().Drop(*_survivor, item, {place.x, 0, place.z});
}

/// At the nearest foe before it; of two as near, first a cultist, then a zombie.
void SurvivorAgent::Strike()
{
    if (!_survivor || !_survivor->Vitals.CanAct() || !IsDue(_cooldowns.Strike, Mission().Config.StrikeCooldown))
        return;
    const SurvivalConfig& rules = Mission().Config;
    // Noise and effect come before the search for a foe, so a miss is heard and seen too.
    _session->AddNoise(Position(), rules.NoiseStrike);
    StrikeFxRpc.ToAll();

    constexpr float byAxe[] = {1, 1.4f, 2};    // none, good, strong
    // With a StrikeDamage of 20, a strong axe gives 20 * 2 = 40.
    const float damage = rules.StrikeDamage * byAxe[std::clamp(_survivor->Inventory.AxeGrade(), 0, 2)];
    float toZombie = 0, toBeast = 0, toKeeper = 0;
    ZombieAgent* zombie = _session->ZombieInReach(Position(), Ahead(), rules.StrikeRange, toZombie);
    Beast* beast = _session->Life()->AnimalInReach(Position(), Ahead(), rules.StrikeRange, toBeast);
    Keeper* keeper = _session->Cult()->InReach(Position(), Ahead(), rules.StrikeRange, toKeeper);
    const Blow blow{damage, rules.StrikeStunSeconds, *_survivor, Position()};
    // The branches exclude each other, so one strike hits at most one foe, however many are in
    // reach.
    if (keeper && toKeeper < toZombie && toKeeper <= toBeast)
        _session->Cult()->Hit(*keeper, blow);
    else if (beast && toBeast < toZombie)
        _session->Life()->Hit(*beast, blow);
    else if (zombie)
        zombie->ServerHit(blow.Damage, blow.Stun);
}

void SurvivorAgent::Ping(const Vec3& position, PingKind kind)
{
    constexpr float edge = SurvivalLayout::HalfSize;
    // Not a number is never near
    const bool isNear = glm::distance(position, Position()) <= PingRange && std::abs(position.x) <= edge && std::abs(position.z) <= edge;
    // The kind comes from the client and may lie past the last value, so it is checked. IsDue
    // stands last, so a refused ping costs no pause.
    if (_survivor && isNear && kind <= PingKind::Danger && IsDue(_cooldowns.Ping, PingPace))
        _session->PingRpc.ToAll(position, kind, _survivor->Id);
}

}
