#pragma once

#include <algorithm>
#include <array>
#include <iterator>
#include <span>

#include "games/gloamforge/logic/rules/MobKind.h"
#include "games/gloamforge/logic/stage/items/Items.h"

/// The bodies of the creatures, and who counts as what. What each kind does stands in its own file beside this one.
namespace Zuvo::Games::Gloamforge::Logic::MobKinds
{

struct Rules
{
    MobKind Kind;
    bool Animal, Hostile;
    bool NightThing;    ///< Burns in daylight, and counts against what a night may send.
    bool Strikeable;
    float Height, Radius;         ///< metres
    float AnimalHealth = 0.0f;    ///< Others get theirs when they are made.
    std::array<ItemCount, 2> Drops{};
};

namespace Table
{

inline constexpr bool Yes = true, No = false;
inline constexpr Rules All[] = {
    // Kind, animal, hostile, night thing, strikeable, height, radius, health, drops
    {MobKind::Zombie,      No,  Yes, Yes, Yes, 1.8f, 0.35f, 0,  {{{Item::RottenFlesh, 1}}}},
    {MobKind::SilentHead,  No,  No,  No,  No,  4.0f, 0.35f},
    {MobKind::Pig,         Yes, No,  No,  Yes, 0.9f, 0.45f, 50, {{{Item::RawMeat, 2}}}},
    {MobKind::Cow,         Yes, No,  No,  Yes, 1.4f, 0.45f, 60, {{{Item::RawMeat, 2}, {Item::Leather, 2}}}},
    {MobKind::Sheep,       Yes, No,  No,  Yes, 1.3f, 0.45f, 40, {{{Item::RawMeat, 1}, {Item::Wool, 2}}}},
    {MobKind::Chicken,     Yes, No,  No,  Yes, 0.7f, 0.25f, 20, {{{Item::RawMeat, 1}, {Item::Feather, 1}}}},
    {MobKind::Hisser,      No,  Yes, Yes, Yes, 1.6f, 0.35f, 0,  {{{Item::Powder, 2}}}},
    {MobKind::BoneArcher,  No,  Yes, Yes, Yes, 1.9f, 0.35f, 0,  {{{Item::Bone, 1}, {Item::Arrow, 2}}}},
    {MobKind::Weaver,      No,  Yes, Yes, Yes, 0.9f, 0.6f,  0,  {{{Item::String, 2}}}},
    {MobKind::Watcher,     No,  Yes, No,  Yes, 2.9f, 0.35f},
    {MobKind::NightFlyer,  No,  Yes, Yes, Yes, 0.5f, 0.6f,  0,  {{{Item::Feather, 1}}}},
    {MobKind::Listener,    No,  Yes, No,  Yes, 2.6f, 0.5f},
    {MobKind::Wailer,      No,  Yes, No,  Yes, 3.5f, 1.6f,  0,  {{{Item::Powder, 2}}}},
    {MobKind::FlameSpirit, No,  Yes, No,  Yes, 1.8f, 0.35f, 0,  {{{Item::FlameRod, 1}}}},
    {MobKind::BlackBone,   No,  Yes, Yes, Yes, 2.4f, 0.4f,  0,  {{{Item::Coal, 1}, {Item::Bone, 1}}}},
    {MobKind::EmberBoar,   Yes, No,  No,  Yes, 1.1f, 0.55f, 60, {{{Item::RawMeat, 3}, {Item::Leather, 1}}}},
    {MobKind::Shell,       No,  Yes, No,  Yes, 1.0f, 0.5f},
    {MobKind::ElderSilent, No,  No,  No,  No,  8.5f, 1.2f},
};

}

inline constexpr float AnimalWalk = 1.1f;    ///< metres a second

inline constexpr int Count = static_cast<int>(std::size(Table::All));
static_assert([] {
    for (int i = 0; i < Count; ++i)
        if (static_cast<int>(Table::All[i].Kind) != i)
            return false;
    return true;
}());

/// A number from elsewhere that names no kind: something of a zombie's size.
inline constexpr Rules Unknown{MobKind{255}, false, false, false, true, 1.8f, 0.35f};

constexpr const Rules& Of(MobKind k) { return static_cast<int>(k) < Count ? Table::All[static_cast<int>(k)] : Unknown; }

constexpr bool IsAnimal(MobKind k) { return Of(k).Animal; }
constexpr bool IsHostile(MobKind k) { return Of(k).Hostile; }
constexpr bool IsNightThing(MobKind k) { return Of(k).NightThing; }
constexpr bool IsStrikeable(MobKind k) { return Of(k).Strikeable; }
constexpr float BodyHeight(MobKind k) { return Of(k).Height; }
constexpr float BodyRadius(MobKind k) { return Of(k).Radius; }
constexpr float AnimalHealth(MobKind k) { return Of(k).AnimalHealth; }

/// How many cells it needs to stand in.
constexpr int BodyCells(MobKind k)
{
    const float height = BodyHeight(k) - 0.01f;
    const int whole = static_cast<int>(height);
    return std::max(1, static_cast<float>(whole) < height ? whole + 1 : whole);
}

/// How many free cells it walks through. The Listener stoops.
constexpr int WalkCells(MobKind k)
{
    return k == MobKind::Listener ? 2 : BodyCells(k);
}

constexpr std::span<const ItemCount> Drops(MobKind k)
{
    const auto& drops = Of(k).Drops;
    return {drops.data(),
            static_cast<size_t>(std::count_if(drops.begin(), drops.end(), [](const ItemCount& d) { return d.Count > 0; }))};
}

}
