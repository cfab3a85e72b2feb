#pragma once

#include <cstddef>
#include <iterator>

#include "games/survival/logic/items/ItemId.h"

namespace Zuvo::Games::Survival::Logic
{

/// Travels.
enum class AnimalKind : uint8_t { None, Bunny, Wolf, Alpha, Bear, Fox, PolarBear };

/// Metres, seconds, metres a second.
struct AnimalSpec
{
    AnimalKind Kind;
    float Health;
    float WalkSpeed, RunSpeed;
    float Damage;    ///< of one bite
    float AttackRange, AttackCooldown;
    float Sight, NightSight;
    float Leash;     ///< from home, hunting or fleeing
    float Wander;    ///< around home
    float FleeAt;    ///< nearer survivors make it run
    bool Hostile;
    ItemId Pelt;
    int Meat;

    /// The bunny's for anything that is no animal.
    static const AnimalSpec& Of(AnimalKind kind);
};

inline constexpr AnimalSpec Animals[] = {
    // kind, health, walk, run, damage, reach, cooldown, sight, at night, leash, wander, flees at, hostile, pelt, meat
    {AnimalKind::Bunny, 15, 1.6f, 5, 0, 0, 0, 9, 9, 30, 8, 7, false, ItemId::BunnyPelt, 1},
    {AnimalKind::Wolf, 60, 2.2f, 5.4f, 6, 1.7f, 1.5f, 15, 22, 28, 10, 0, true, ItemId::WolfPelt, 2},
    {AnimalKind::Alpha, 150, 2.4f, 5.8f, 12, 1.9f, 1.6f, 18, 24, 32, 10, 0, true, ItemId::AlphaPelt, 3},
    {AnimalKind::Bear, 280, 1.8f, 5, 22, 2.2f, 2, 12, 14, 18, 6, 0, true, ItemId::BearPelt, 4},
    {AnimalKind::Fox, 45, 2.6f, 6.1f, 7, 1.5f, 1.2f, 16, 22, 30, 12, 0, true, ItemId::WolfPelt, 1},
    {AnimalKind::PolarBear, 380, 1.9f, 5.2f, 28, 2.3f, 2.1f, 14, 16, 22, 8, 0, true, ItemId::BearPelt, 5},
};

inline const AnimalSpec& AnimalSpec::Of(AnimalKind kind)
{
    const auto index = static_cast<size_t>(kind);
    return Animals[index >= 1 && index <= std::size(Animals) ? index - 1 : 0];
}

}
