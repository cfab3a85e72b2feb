#pragma once

#include <limits>

#include "games/survival/logic/items/Inventory.h"
#include "games/survival/logic/items/ItemRules.h"

namespace Zuvo::Games::Survival::Logic
{

/// Travels.
enum class ShotResult : uint8_t { Ok, NoWeapon, NoArrows, Cooldown, CannotAct };

struct WeaponSpec
{
    ItemId Item;
    float Damage;
    float Range;         ///< metres
    float Cooldown;      ///< seconds between two shots
    float Cone;          ///< degrees to either side within which a shot finds its target
    float ArrowSpeed;    ///< metres a second, for the arrow that is shown
};

/// Bow and crossbow. The phone's aim and the server's hit ask the same questions, so they pick the same target.
namespace Ranged
{

inline constexpr WeaponSpec Bow{ItemId::Bow, 30, 28, 0.9f, 20, 40};
inline constexpr WeaponSpec Crossbow{ItemId::Crossbow, 60, 36, 1.6f, 16, 60};
inline constexpr float Stun = 0.3f;          ///< Seconds that a hit stops a creature.
inline constexpr float PointBlank = 1.2f;    ///< Nearer than this, nobody needs to aim.

constexpr bool IsWeapon(ItemId item) { return item == ItemId::Bow || item == ItemId::Crossbow; }
constexpr const WeaponSpec& Spec(ItemId item) { return item == ItemId::Crossbow ? Crossbow : Bow; }
/// The better one that the survivor has, or `None`.
ItemId BestOn(const Inventory& inventory);

ShotResult CanShoot(const Inventory& inventory, ItemId weapon);
/// Shoots, and takes an arrow unless the roll is below the chance to keep it.
ShotResult Loose(Inventory& inventory, ItemId weapon, float keepRoll, float keepChance);

struct Aim
{
    bool Hits = false;
    float Distance = 0;
    float Score = std::numeric_limits<float>::max();    ///< The lowest is the target.
};
/// At something dx east and dz north of a shooter who faces `yaw`.
Aim InCone(const WeaponSpec& weapon, float dx, float dz, float yaw);

/// `bonus`: the factor of the shooter's class.
constexpr float Damage(const WeaponSpec& weapon, float bonus) { return weapon.Damage * (bonus > 0.1f ? bonus : 0.1f); }

}

}
