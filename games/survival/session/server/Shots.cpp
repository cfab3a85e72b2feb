#include "games/survival/session/server/Shots.h"

#include "engine/physics/Physics.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/session/SurvivorAgent.h"
#include "games/survival/session/ZombieAgent.h"
#include "games/survival/session/server/SurvivalRoom.h"
#include "games/survival/session/server/ZombieMind.h"
#include "platform/core/ZuvoLayers.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

constexpr float EyeHeight = 1.35f, ChestHeight = 1;
constexpr float MissDrop = 1.3f;    ///< Metres that an arrow falls on its full way.

LayerMask Walls()
{
    return ZuvoLayers::SolidMask() & ~Layers::Only(ZuvoLayers::Barricade());
}

/// Finds the foe with the best aim.
struct Aiming
{
    const WeaponSpec& Weapon;
    Physics& World;
    Vec3 Feet;
    float Yaw;

    float Best = std::numeric_limits<float>::max();
    Vec3 Place = Zero;
    ZombieAgent* Zombie = nullptr;
    Beast* Animal = nullptr;
    Keeper* Cultist = nullptr;

    bool Hits() const { return Zombie || Animal || Cultist; }
    bool Prefers(const Vec3& foe)
    {
        const Ranged::Aim aim = Ranged::InCone(Weapon, foe.x - Feet.x, foe.z - Feet.z, Yaw);
        if (!aim.Hits || aim.Score >= Best || World.IsBlocked(Feet + Up * EyeHeight, foe + Up * ChestHeight, Walls()))
            return false;
        Best = aim.Score;
        Place = foe;
        Zombie = nullptr, Animal = nullptr, Cultist = nullptr;
        return true;
    }
    Vec3 EndOfMiss() const
    {
        const Vec3 eye = Feet + Up * EyeHeight, way = HeadingVector(Yaw);
        const auto hit = World.Ray(eye, way, Weapon.Range, Walls());
        return hit ? hit->Point : eye + way * Weapon.Range - Up * MissDrop;
    }
};

Aiming Aim(SurvivalRoom& room, const SurvivorAgent& shooter, ItemId weapon)
{
    Aiming aim{Ranged::Spec(weapon), Physics::In(shooter.InWorld()), shooter.Position(), shooter.Motor()->Facing()};
    for (ZombieAgent* zombie : room.Runner.Zombies())
        if (!zombie->Mind->IsDead() && aim.Prefers(zombie->Place()))
            aim.Zombie = zombie;
    for (const auto& beast : room.Life->Beasts())
        if (beast->IsLiving() && aim.Prefers(beast->Place()))
            aim.Animal = beast.get();
    for (const auto& keeper : room.Cult->Keepers())
        if (keeper->IsLiving() && aim.Prefers(keeper->Place()))
            aim.Cultist = keeper.get();
    return aim;
}

/// Whether it fell.
bool Strike(SurvivalRoom& room, const Aiming& aim, const Blow& blow)
{
    if (aim.Zombie)
    {
        aim.Zombie->Mind->Hit(blow.Damage, blow.Stun);
        return aim.Zombie->Mind->IsDead();
    }
    if (aim.Animal)
    {
        room.Life->Hit(*aim.Animal, blow);
        return aim.Animal->Brain->IsDead();
    }
    if (!aim.Cultist)
        return false;
    room.Cult->Hit(*aim.Cultist, blow);
    return aim.Cultist->Brain->IsDead();
}

}

ShotResult Shots::Loose(SurvivalRoom& room, SurvivorAgent& shooter, ItemId weapon)
{
    SurvivalMission& mission = room.Sim;
    Logic::Survivor& me = shooter.Survivor();
    if (!me.Vitals.CanAct())
        return ShotResult::CannotAct;
    if (const ShotResult result = Ranged::CanShoot(me.Inventory, weapon); result != ShotResult::Ok)
        return result;
    const Aiming aim = Aim(room, shooter, weapon);
    if (const ShotResult result = mission.Shoot(me, weapon, ClassPerks::ArrowKeepChance(me.Kit)); result != ShotResult::Ok)
        return result;

    room.AddNoise(aim.Feet, mission.Config.NoiseStrike * 0.5f);
    const Blow blow{Ranged::Damage(aim.Weapon, ClassPerks::RangedDamageFactor(me.Kit)), Ranged::Stun, me, aim.Feet};
    const bool killed = Strike(room, aim, blow);
    mission.ArrowLanded(me, aim.Hits(), killed);
    shooter.ShotFxRpc.ToAll(aim.Feet + Up * EyeHeight, aim.Hits() ? aim.Place + Up * ChestHeight : aim.EndOfMiss(), weapon, aim.Hits());
    return ShotResult::Ok;
}

}
