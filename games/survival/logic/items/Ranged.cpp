/*
 * Picks the weapon a survivor shoots with, settles whether a shot is possible, spends its arrow
 * and measures how well a target lies in the aim. Loose asks CanShoot first, so a refused shot
 * costs nothing. InCone judges one target at a time and leaves the comparing of scores to its
 * caller.
 */
#include "games/survival/logic/items/Ranged.h"

#include "base/Math.h"
#include "games/survival/logic/forest/Polar.h"

namespace Zuvo::Games::Survival::Logic
{

ItemId Ranged::BestOn(const Inventory& inventory)
{
    for (ItemId weapon : {ItemId::Crossbow, ItemId::Bow})
        if (inventory.Count(weapon) > 0)
            return weapon;
    return ItemId::None;
}

ShotResult Ranged::CanShoot(const Inventory& inventory, ItemId weapon)
{
    if (!IsWeapon(weapon) || inventory.Count(weapon) < 1)
        return ShotResult::NoWeapon;
    return inventory.Count(ItemId::Arrows) < 1 ? ShotResult::NoArrows : ShotResult::Ok;
}

ShotResult Ranged::Loose(Inventory& inventory, ItemId weapon, float keepRoll, float keepChance)
{
    const ShotResult result = CanShoot(inventory, weapon);
    // A chance of 0.25 keeps the arrow on a roll of 0.2 and spends it on 0.25.
    if (result == ShotResult::Ok && keepRoll >= keepChance)
        inventory.TryRemove(ItemId::Arrows, 1);
    return result;
}

Ranged::Aim Ranged::InCone(const WeaponSpec& weapon, float dx, float dz, float yaw)
{
    Aim aim{.Distance = std::sqrt(dx * dx + dz * dz)};
    // Out of range, the score stays at the largest float, so it can't beat a target that is hit.
    if (aim.Distance > weapon.Range)
        return aim;
    const Vec3 facing = Polar::Heading(yaw);
    const float cosine = aim.Distance > 0 ? (facing.x * dx + facing.z * dz) / aim.Distance : 1.0f;
    // Close up, the weapon's cone gives way to about 101 degrees either side, and within 5 cm
    // direction no longer counts.
    if (aim.Distance < PointBlank)
        aim.Hits = aim.Distance <= 0.05f || cosine >= -0.2f;
    else
        aim.Hits = cosine >= static_cast<float>(std::cos(Polar::Radians(weapon.Cone)));
    // Being off the axis makes a target count as farther: at 10 m, 20 degrees off scores about
    // 13.6, so one 12 m straight ahead wins.
    if (aim.Hits)
        aim.Score = aim.Distance < PointBlank ? aim.Distance : ((1.0f - cosine) * 6.0f + 1.0f) * aim.Distance;
    return aim;
}

}
