/*
 * Steers a survivor bot away from lightning, the Nightwalker and the cold, and against foes. The
 * checks read the session's state, write the wanted movement into m.Hands or send a call through
 * m.Me, and answer true when they claim the moment. Defend and DriveOut both look for foes through
 * EachFoe. The pilot remembers between calls whether it is warming up and when it may next strike,
 * shoot or light the lantern.
 */
#include <fmt/format.h>

#include "engine/physics/Physics.h"
#include "engine/world/World.h"
#include "games/survival/bot/SurvivalBotPilot.h"
#include "games/survival/forest/SurvivalLayout.h"
#include "games/survival/logic/forest/SnowPlan.h"
#include "games/survival/logic/items/ItemRules.h"
#include "games/survival/logic/items/Ranged.h"
#include "games/survival/logic/mission/DifficultyRules.h"
#include "games/survival/logic/survivors/Cold.h"
#include "games/survival/session/ZombieAgent.h"
#include "platform/core/ZuvoLayers.h"

// What a survivor must get away from, or get rid of.
namespace Zuvo::Games::Survival
{

using namespace Platform;
using namespace Platform::Logic::Flat;

namespace
{

// Metres
constexpr float LightningRadius = 4.5f;
constexpr float HomeRing = 4, FireRing = 3.2f;
constexpr float LanternNear = 6;
constexpr float FightWithin = 3.2f, StandWithin = 1.4f, Touching = 0.5f;
constexpr float ShootFrom = 3.5f, ShootWithin = 30, RangeSpare = 3;
constexpr float GuardSight = 16;
// Degrees
constexpr float AimWithin = 8, StrikeWithin = 30, LightWithin = 20;

constexpr float SmallStep = 0.25f;    ///< Share of a full stick.

}

// Calls visit(place, isAfterUs) for each living foe. Zombies and cultists always count as after
// us; an animal does only while it chases, attacks or is the prey of the current hunt. Bunnies are
// passed over unless hunted, or Defend would turn on harmless ones.
template <typename Visit>
void SurvivalBotPilot::EachFoe(const Visit& visit) const
{
    for (const ZombieAgent* zombie : _session.Zombies())
        if (zombie->State != ZombieState::Dead)
            visit(zombie->Place(), true);
    for (const CultNetState& cultist : _session.Cultists)
        if (!cultist.Gone && cultist.State != CultState::Dead)
            visit(Vec3(cultist.X, 0, cultist.Z), true);
    for (const AnimalNetState& animal : _session.Animals)
    {
        const bool isPrey = _errand.Job == BotJob::Hunt && animal.Id == _errand.Target.Id;
        if (!animal.Gone && animal.State != AnimalState::Dead && (animal.Kind != AnimalKind::Bunny || isPrey))
            visit(Vec3(animal.X, 0, animal.Z), isPrey || animal.State == AnimalState::Chase || animal.State == AnimalState::Attack);
    }
}

bool SurvivalBotPilot::DodgeLightning(const BotMoment& m) const
{
    if (m.Now >= _session.LightningUntil() || DistanceXZ(m.Here, _session.LightningAt()) > LightningRadius)
        return false;
    // Standing exactly on the spot gives no direction to flee in, so any fixed one will do.
    const Vec3 away = DirectionXZ(_session.LightningAt(), m.Here);
    m.Hands.Move = away == Zero ? Right : away;
    m.Hands.Sprint = true;
    return true;
}

/// With a light it stands its ground, without one it runs home.
bool SurvivalBotPilot::HuntedByWalker(const BotMoment& m)
{
    const WalkerNetState& walker = _session.Walker;
    // Quarry 0 means that nobody is hunted, so it is ruled out before the ids are compared.
    if ((walker.State != NightwalkerState::Hunting && walker.State != NightwalkerState::Frozen) || walker.Quarry == 0 ||
        walker.Quarry != m.Me.SurvivorId)
        return false;
    if (m.Carries(ItemId::Lantern) == 0)
    {
        Begin(m, _ladder.Guard(HomeRing));
        Walk(m, _errand.Place, true);
        return true;
    }
    // The lantern is asked for at most once a second, which leaves LanternLit time to change
    // before the item is used again.
    if (!m.Body.LanternLit && m.Now > _lanternAt)
    {
        _lanternAt = m.Now + 1;
        m.Me.UseItemRpc(ItemId::Lantern);
    }
    const Vec3 at(walker.X, 0, walker.Z);
    const Vec3 way = DirectionXZ(m.Here, at);
    // Beyond LanternNear it closes in; nearer than that it only turns, so that the light points at
    // the walker.
    if (DistanceXZ(m.Here, at) > LanternNear)
        m.Hands.Move = way;
    else
        Face(m, way, LightWithin);
    // Has to come before Begin, which makes the job Guard: this way the message isn't repeated on
    // every call.
    if (_errand.Job != BotJob::Guard)
        _sight.Options.Tell("lantern on the Nightwalker");
    Begin(m, {BotJob::Guard, {}, m.Here, 1});
    return true;
}

// Cold

bool SurvivalBotPilot::WarmUp(const BotMoment& m)
{
    // Starts below one mark and stops at a higher one, so the bot doesn't hover at the edge. With
    // a drain of 1 a second and 60 s to walk, need is 75 and Enough 85: it sets off below 75 and
    // stays until 85. The place is picked only at the start and then kept.
    const float warmth = m.Body.Warmth;
    if (!_warming)
    {
        PickWarmSpot(m);
        const float need = std::max(35.0f, ColdDrain(m) * _warmth.Seconds + 15);
        _warmth.Enough = std::clamp(need + 10, 80.0f, 100.0f);
        // The start stays 5 below Enough even when need passes 100. A need of 120 gives Enough 100
        // and a start below 95; otherwise a fully warm bot would set off again at once.
        if (warmth >= std::min(need, _warmth.Enough - 5))
            return false;
        _sight.Options.Tell(fmt::format("cold ({:.0f}): to warm up at ({:.0f},{:.0f}), {:.0f} s away, until {:.0f}", warmth, _warmth.Place.x,
                                        _warmth.Place.z, _warmth.Seconds, _warmth.Enough));
    }
    _warming = warmth < _warmth.Enough;
    if (!_warming)
        return false;
    if (DistanceXZ(m.Here, _warmth.Place) > _warmth.Stop)
    {
        // The errand's range ends 0.3 m inside Stop, so a bot within it also counts as arrived
        // here.
        Begin(m, {BotJob::Guard, {}, _warmth.Place, _warmth.Stop - 0.3f});
        Walk(m, _warmth.Place, warmth < 15);
    }
    else
        Defend(m);
    return true;
}

/// The fire, or by day a house that is a good deal nearer.
void SurvivalBotPilot::PickWarmSpot(const BotMoment& m)
{
    const float home = _sight.WalkHome(m.Here);
    _warmth = {.Place = SurvivalLayout::Fire + Polar::OnCircle(_memory.GuardAngle, FireRing), .Stop = 1.5f, .Seconds = home};
    if (m.Clock.Phase != DayPhase::Day)
        return;
    for (const BuildingSpec& building : SurvivalLayout::Buildings())
    {
        // The floor of 0.5 keeps a tiny walking speed from blowing up the time. With the fire 20 s
        // away, a house 14 s away qualifies and one 15 s away doesn't; of several, the quickest
        // wins.
        const float seconds = DistanceXZ(m.Here, building.Center) / std::max(0.5f, _session.Config().WalkSpeed);
        if (_sight.IsReachable(building.Center) && seconds + 5 < home && seconds < _warmth.Seconds)
            _warmth = {.Place = building.Center, .Stop = 1, .Seconds = seconds};
    }
}

/// Warmth a second that the way through the forest costs here.
float SurvivalBotPilot::ColdDrain(const BotMoment& m)
{
    const float rate = Cold::Rate({.SnowDepth = SnowPlan::Depth(m.Here),
                                   .Night = m.IsDark() || m.Clock.Phase == DayPhase::Dawn,
                                   .Weather = m.Camp.Weather,
                                   .Coat = m.Carries(ItemId::FurCoat) > 0});
    // A negative rate is a loss, returned as a positive number. Where nothing is lost the drain is
    // 0, and WarmUp falls back on its minimum of 35.
    return rate < 0 ? -rate * DifficultyRules::Cold(m.Camp.Difficulty) : 0;
}

// Foes

/// Characters face where they walk: a small step turns them. True when it faces that way already.
bool SurvivalBotPilot::Face(const BotMoment& m, const Vec3& way, float within)
{
    if (std::abs(DeltaAngle(m.Me.Motor()->Facing(), HeadingOf(way))) <= within)
        return true;
    m.Hands.Move = way * SmallStep;
    return false;
}

/// True while a foe is within its reach: then nothing else gets done.
bool SurvivalBotPilot::Defend(const BotMoment& m)
{
    // Two searches in one pass: the nearest foe of any kind for close combat, and the nearest one
    // after us, under ShootWithin, as a target for arrows.
    Vec3 foe = Zero, target = Zero;
    float toFoe = BotChoice::Far, toTarget = ShootWithin;
    EachFoe([&](const Vec3& place, bool isAfterUs)
    {
        const float distance = DistanceXZ(m.Here, place);
        if (distance < toFoe)
        {
            toFoe = distance;
            foe = place;
        }
        if (isAfterUs && distance < toTarget)
        {
            toTarget = distance;
            target = place;
        }
    });
    if (toFoe > FightWithin)
    {
        if (toTarget < ShootWithin)
            ShootAt(m, target, toTarget);
        // Shooting doesn't claim the moment: the caller may go on with other work.
        return false;
    }

    // Walks up to StandWithin, then only turns. Within Touching it does neither, since the
    // direction to something so close swings with every small move.
    const Vec3 way = DirectionXZ(m.Here, foe);
    if (toFoe > StandWithin)
        m.Hands.Move = way;
    else if (toFoe > Touching)
        Face(m, way, StrikeWithin);
    const SurvivalConfig& rules = _session.Config();
    if (toFoe > rules.StrikeRange + 0.3f)
        return false;
    if (m.Now >= _strikeAt)
    {
        // Slightly longer than the rule's cooldown, so that the next strike isn't sent too early.
        // The answer is true while waiting as well.
        _strikeAt = m.Now + rules.StrikeCooldown + 0.05f;
        m.Me.StrikeRpc();
    }
    return true;
}

// Lets fly only with a loaded weapon, a fair distance, a clear line and the right facing. A weapon
// with a range of 20 is used from 3.5 m to 17 m.
void SurvivalBotPilot::ShootAt(const BotMoment& m, const Vec3& foe, float distance)
{
    const ItemId weapon = m.Me.BeltWeapon();
    if (weapon == ItemId::None || m.Me.BeltArrows() == 0)
        return;
    const WeaponSpec& spec = Ranged::Spec(weapon);
    // Barricades are taken out of the mask, so they don't count as blocking the shot.
    const LayerMask walls = ZuvoLayers::SolidMask() & ~Layers::Only(ZuvoLayers::Barricade());
    if (distance < ShootFrom || distance > spec.Range - RangeSpare ||
        Physics::In(_session.InWorld()).IsBlocked(m.Here + Up * 1.35f, foe + Up, walls))
        return;
    // Face is asked first so that the bot keeps turning towards its target while the cooldown
    // still runs.
    if (!Face(m, DirectionXZ(m.Here, foe), AimWithin) || m.Now < _shootAt)
        return;
    _shootAt = m.Now + spec.Cooldown + 0.15f;
    m.Me.UseItemRpc(weapon);
}

/// A guard who is well goes for whatever has come into the camp.
bool SurvivalBotPilot::DriveOut(const BotMoment& m)
{
    if (_errand.Job != BotJob::Guard || m.Body.Health < Hurt)
        return false;
    // Starts at the limit of sight and shrinks with each closer intruder, so a value still at
    // GuardSight means that none was found. Only foes after us and inside the barricade ring
    // count.
    float nearest = GuardSight;
    Vec3 intruder = Zero;
    EachFoe([&](const Vec3& place, bool isAfterUs)
    {
        const float distance = DistanceXZ(m.Here, place);
        if (!isAfterUs || distance >= nearest || DistanceXZ(place, SurvivalLayout::CampCenter) > SurvivalLayout::BarricadeRingRadius)
            return;
        nearest = distance;
        intruder = place;
    });
    // Only walks there and leaves the errand alone, so the bot remains a guard; the striking is
    // done by Defend.
    if (nearest < GuardSight)
        Walk(m, intruder, true);
    return nearest < GuardSight;
}

}
