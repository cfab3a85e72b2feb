/*
 * Lists the prop kinds with their names and sizes, and turns a dice roll into a kind. The enum
 * value is the row number in the table, so the lookups cost no search but depend on both lists
 * having the same order. Radii are kept in whole centimetres for the map builder, which scales
 * them with integers, and are converted to metres on request. The mixture code is a template, so
 * that other kinds than props can be rolled the same way.
 */
#pragma once

#include <array>
#include <cstdint>
#include <string_view>

namespace Zuvo::Games::Quillnap::Logic
{

/// Everything that stands about on the maps. Kinds from `Gravestone` to `ManorHouse` are the dimension's.
enum class PropKind : uint8_t
{
    // A kind's position here is its index into PropKinds. Adding, removing or moving one calls for
    // the same change at the same place in the table.
    Oak, Bush, Flower, Rock, Stump, Pine, Fern, Boulder, Mushroom, Willow, Reed, Cactus, DesertRock, Dune, DeadBush,
    SnowPine, Drift, IceRock, LavaRock, Basalt, AshMound, EmberVent, CherryTree, StoneLantern, PetalBush, PetalPatch,
    Column, Rubble, Terrace, Vines, Brazier, GiantStatue, TwinTree, HillStone, GlowTuft, Obelisk, ShrineRock, GlowTree,
    CrystalTree, GlowFern, Toadstool, MossBoulder, EnchantedTree, EnchantShrine, RingMushroom, LuteRoot, Gravestone, Crypt,
    CrookedFence, DeadTree, GraveLantern, OldBones, BogTree, SwampReed, MurkyWater, MossLog, RuinedWall, BrokenStatue,
    Hedge, Candelabra, JackOLantern, ManorHouse, Barn, Haystack, FruitTree, CropField,
};

struct PropKindSpec
{
    PropKind Kind;
    std::string_view Name;
    int BaseRadiusCm;    ///< what a prop of scale 1 blocks; 0 for one that players walk through
};

// One row for each kind, in the order of the enum. The lookups below don't compare the Kind
// column, so a row out of place would give a kind the name and radius of another.
inline constexpr PropKindSpec PropKinds[] = {
    {PropKind::Oak, "Oak", 120},
    {PropKind::Bush, "Bush", 45},
    {PropKind::Flower, "Flower", 0},
    {PropKind::Rock, "Rock", 90},
    {PropKind::Stump, "Stump", 75},
    {PropKind::Pine, "Pine", 90},
    {PropKind::Fern, "Fern", 0},
    {PropKind::Boulder, "Boulder", 160},
    {PropKind::Mushroom, "Mushroom", 0},
    {PropKind::Willow, "Willow", 140},
    {PropKind::Reed, "Reed", 0},
    {PropKind::Cactus, "Cactus", 75},
    {PropKind::DesertRock, "DesertRock", 110},
    {PropKind::Dune, "Dune", 0},
    {PropKind::DeadBush, "DeadBush", 0},
    {PropKind::SnowPine, "SnowPine", 90},
    {PropKind::Drift, "Drift", 0},
    {PropKind::IceRock, "IceRock", 100},
    {PropKind::LavaRock, "LavaRock", 100},
    {PropKind::Basalt, "Basalt", 90},
    {PropKind::AshMound, "AshMound", 0},
    {PropKind::EmberVent, "EmberVent", 0},
    {PropKind::CherryTree, "CherryTree", 110},
    {PropKind::StoneLantern, "StoneLantern", 75},
    {PropKind::PetalBush, "PetalBush", 45},
    {PropKind::PetalPatch, "PetalPatch", 0},
    {PropKind::Column, "Column", 90},
    {PropKind::Rubble, "Rubble", 120},
    {PropKind::Terrace, "Terrace", 0},
    {PropKind::Vines, "Vines", 0},
    {PropKind::Brazier, "Brazier", 75},
    {PropKind::GiantStatue, "GiantStatue", 500},
    {PropKind::TwinTree, "TwinTree", 110},
    {PropKind::HillStone, "HillStone", 90},
    {PropKind::GlowTuft, "GlowTuft", 0},
    {PropKind::Obelisk, "Obelisk", 80},
    {PropKind::ShrineRock, "ShrineRock", 120},
    {PropKind::GlowTree, "GlowTree", 110},
    {PropKind::CrystalTree, "CrystalTree", 95},
    {PropKind::GlowFern, "GlowFern", 0},
    {PropKind::Toadstool, "Toadstool", 0},
    {PropKind::MossBoulder, "MossBoulder", 130},
    {PropKind::EnchantedTree, "EnchantedTree", 300},
    {PropKind::EnchantShrine, "EnchantShrine", 100},
    {PropKind::RingMushroom, "RingMushroom", 0},
    {PropKind::LuteRoot, "LuteRoot", 65},
    {PropKind::Gravestone, "Gravestone", 75},
    {PropKind::Crypt, "Crypt", 220},
    {PropKind::CrookedFence, "CrookedFence", 0},
    {PropKind::DeadTree, "DeadTree", 90},
    {PropKind::GraveLantern, "GraveLantern", 45},
    {PropKind::OldBones, "OldBones", 0},
    {PropKind::BogTree, "BogTree", 120},
    {PropKind::SwampReed, "SwampReed", 0},
    {PropKind::MurkyWater, "MurkyWater", 0},
    {PropKind::MossLog, "MossLog", 90},
    {PropKind::RuinedWall, "RuinedWall", 160},
    {PropKind::BrokenStatue, "BrokenStatue", 85},
    {PropKind::Hedge, "Hedge", 130},
    {PropKind::Candelabra, "Candelabra", 40},
    {PropKind::JackOLantern, "JackOLantern", 40},
    {PropKind::ManorHouse, "ManorHouse", 900},
    {PropKind::Barn, "Barn", 600},
    {PropKind::Haystack, "Haystack", 140},
    {PropKind::FruitTree, "FruitTree", 100},
    {PropKind::CropField, "CropField", 0},
};

// The value indexes the table without a range check; it must be one of the listed kinds, not a
// number cast from elsewhere.
constexpr std::string_view NameOf(PropKind kind) { return PropKinds[static_cast<size_t>(kind)].Name; }
constexpr int BaseRadiusCmOf(PropKind kind) { return PropKinds[static_cast<size_t>(kind)].BaseRadiusCm; }
// The division is done in float, so 45 cm becomes 0.45 m and not 0.
constexpr float BaseRadius(PropKind kind) { return static_cast<float>(BaseRadiusCmOf(kind)) / 100.0f; }

/// One kind of a mixture: a roll of 0 to 99 takes the first kind whose threshold lies above it, else the last.
template <typename Kind>
struct Share
{
    // Below is a running total, not the kind's own share: with Oak below 30 and Bush below 70, Oak
    // gets 30 rolls of a hundred and Bush 40.
    Kind Of;
    int Below;
};
using PropShare = Share<PropKind>;

// The thresholds must rise, since the first match wins. With Oak below 30 and Bush below 70, a
// roll of 29 gives Oak and 30 gives Bush.
template <typename Shares>
constexpr auto KindFor(const Shares& shares, int roll)
{
    for (const auto& share : shares)
        if (share.Below > roll)
            return share.Of;
    // Rolls at or above the final threshold end here, so 85 also gives Bush in that mixture. The
    // list must hold at least one share, or there is no last element to read.
    return std::end(shares)[-1].Of;
}

}
