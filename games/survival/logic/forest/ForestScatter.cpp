/*
 * Turns a seed into the trees, bushes, chests, piles and caches of a forest, and into the items
 * that lie on its ground at the start. Each of the two functions runs its own generator and mixes
 * hand-placed spots with random ones, most of these drawn ring by ring through Clear. Order
 * matters twice: an extra draw moves what is drawn after it, and an extra node renumbers those
 * behind it. Dens and shrine are planned first, since the nodes drawn through Clear keep away from
 * them.
 */
#include "games/survival/logic/forest/ForestScatter.h"

#include "games/survival/logic/forest/ForestPlacement.h"
#include "games/survival/logic/forest/ScoutPlan.h"

namespace Zuvo::Games::Survival::Logic
{

namespace
{

using ForestLayout::S;

/// A ring around the camp, and how many things go there.
struct Band
{
    float Min, Max;
    int Count;
};
// Nineteen chests a pass. Nodes makes one pass and later a doubled one, so 19 + 38 = 57 are placed
// in these rings before ResourceField decides which are there.
constexpr Band ChestBands[] = {
    {S(18), S(37), 3}, {S(42), S(52), 3}, {S(57), S(67), 3}, {S(72), S(82), 3}, {S(88), S(97), 4}, {S(103), S(115), 3},
};
constexpr Band BushBands[] = {{S(18), S(37), 8}, {S(42), S(52), 6}, {S(57), S(67), 4}};
constexpr Band TreeBands[] = {{15, S(37), 30}, {S(42), S(52), 22}, {S(57), S(67), 18}, {S(72), S(82), 14}};
constexpr Band DeepCoal{S(88), S(97), 1};
constexpr Band LooseLogs{16, S(34), 8};

// The order counts: GroundStart picks from the first 4, 6 or 8 entries, so a piece put in front
// changes what the smaller sites may hold.
constexpr ItemId Junk[] = {ItemId::Bolts, ItemId::SheetMetal, ItemId::OldFan,     ItemId::OldPhone,
                           ItemId::Tire,  ItemId::OldHeater,  ItemId::RustyMotor, ItemId::OldFridge};

}

std::vector<NodeSpec> ForestLayout::Nodes(uint64_t seed)
{
    SimRandom rng(seed ^ 0xF07E57);
    // Both come from generators of their own, so planning them here takes no draw from `rng`.
    const auto dens = DenCenters(seed);
    const ShrineSpec shrine = ShrinePlan::For(seed);
    const KeepClear others{.Dens = dens, .Shrine = &shrine};

    std::vector<NodeSpec> nodes;
    nodes.reserve(400);
    // Ids start at 1 and follow the order of adding. ResourceField rolls a chest's contents from
    // its id, so a shifted id also means other loot.
    const auto add = [&](NodeSpec node) {
        node.Id = static_cast<int>(nodes.size()) + 1;
        nodes.push_back(node);
    };
    const auto put = [&](NodeKind kind, const Vec3& p, float yaw = 0) { add({.Kind = kind, .Position = p, .Yaw = yaw}); };
    const auto cache = [&](ItemId part, const Vec3& p) {
        add({.Kind = NodeKind::RadioCache, .Position = p, .Yaw = FacingCamp(p), .RadioPart = part});
    };
    // `fromWall` counts from the wall at minus half the depth: in a house 6 deep, 0.9 gives -2.1.
    // Fixed exempts the chest from the presence roll in ResourceField.
    const auto indoors = [&](const BuildingSpec& house, float x, float fromWall) {
        add({.Kind = NodeKind::Chest,
             .Position = house.Local(x, fromWall - house.Depth * 0.5f),
             .Yaw = house.Yaw,
             .Fixed = true});
    };
    const auto fill = [&](NodeKind kind, const Band& band, int times, float margin) {
        for (int i = 0; i < band.Count * times; ++i)
        {
            // The place is drawn before the yaw, and of the kinds just chests draw a yaw. One more
            // draw for another kind would move what follows.
            const Vec3 p = Clear(rng, band.Min, band.Max, margin, others);
            put(kind, p, kind == NodeKind::Chest ? rng.Range(0.0f, 360.0f) : 0.0f);
        }
    };
    const auto fillAll = [&](NodeKind kind, std::span<const Band> bands, int times, float margin) {
        for (const Band& band : bands)
            fill(kind, band, times, margin);
    };

    // Each radio part may hide in two places.
    cache(ItemId::RadioPartAntenna, RangerTower + Vec3(2, 0, 2));
    cache(ItemId::RadioPartAntenna, OldTruck + Vec3(3, 0, 0));
    cache(ItemId::RadioPartBattery, LakeCabinHouse().Local(1.6f, -1.2f));
    cache(ItemId::RadioPartBattery, AbandonedBus + Vec3(-3, 0, 0));
    cache(ItemId::RadioPartTuner, Graveyard + Vec3(-7.5f, 0, 1.5f));
    cache(ItemId::RadioPartTuner, RadioTower + Vec3(-4, 0, -3));

    indoors(LakeCabinHouse(), -1.4f, 0.9f);
    indoors(MediumCabin(), -1.4f, 0.9f);
    indoors(MetalShed(), -1.4f, 0.9f);
    indoors(BigCabin(), -2.4f, 0.9f);
    indoors(BigCabin(), 2.4f, 0.9f);
    indoors(Barn(), 3.5f, 1);

    put(NodeKind::Chest, AbandonedCamp + Vec3(-2.5f, 0, -1.5f), 200);
    put(NodeKind::Chest, RangerCamp + Vec3(2.2f, 0, 1.2f), 160);
    put(NodeKind::Chest, RangerTower + Vec3(-2.6f, 0, 1.6f), 250);
    put(NodeKind::Chest, AbandonedBus + Vec3(3.4f, 0, 1.5f), 180);
    put(NodeKind::Chest, Graveyard + Vec3(0, 0, -5), 0);
    put(NodeKind::Chest, CoalPit + Vec3(-3, 0, 4), 120);
    fillAll(NodeKind::Chest, ChestBands, 1, 4);

    put(NodeKind::CoalPile, AbandonedCamp + Vec3(2, 0, -2.6f));
    put(NodeKind::CoalPile, RangerCamp + Vec3(2, 0, -2.6f));
    for (int k = 0; k < 4; ++k)
        put(NodeKind::CoalPile, CoalPit + Polar::OnCircle(k * std::numbers::pi / 2 + 0.4, 3.2f));
    fill(NodeKind::CoalPile, DeepCoal, 1, 4);

    put(NodeKind::FuelBarrel, OldTruck + Vec3(-3, 0, 2));
    put(NodeKind::FuelBarrel, RangerCamp + Vec3(3, 0, -2));
    put(NodeKind::FuelBarrel, Barn().Local(-3.5f, 1 - Barn().Depth * 0.5f));

    for (const Vec3& place : {LakeCabin, LakeCabin, AbandonedBus, AbandonedBus})
        put(NodeKind::ClothPile, place + Offset(rng, 4.5f, 7));
    put(NodeKind::ClothPile, AbandonedCamp + Vec3(-1.5f, 0, 3));
    put(NodeKind::ClothPile, MediumCabin().Local(2, MediumCabin().Depth * 0.5f + 2));

    // The forest grew: what came later is drawn later, so that the first things stay where they were.
    fillAll(NodeKind::BerryBush, BushBands, 1, 4);
    // 84 trees here and 168 in the doubled pass below. One pass with `times` 3 would finish each
    // ring before the next, and so draw many trees in another order and place.
    fillAll(NodeKind::Tree, TreeBands, 1, 3);
    fillAll(NodeKind::Tree, TreeBands, 2, 3);
    fillAll(NodeKind::BerryBush, BushBands, 2, 4);
    fill(NodeKind::CoalPile, DeepCoal, 2, 4);
    fillAll(NodeKind::Chest, ChestBands, 2, 4);

    add({.Kind = NodeKind::Chest, .Position = shrine.Chest, .Yaw = shrine.Yaw, .Fixed = true, .Shrine = true});
    return nodes;
}

std::vector<GroundSpot> ForestLayout::GroundStart(uint64_t seed)
{
    SimRandom rng(seed ^ 0x10A5);
    std::vector<GroundSpot> spots;
    spots.reserve(54);
    const auto shelf = [&](ItemId item, const BuildingSpec& shed, float x) {
        spots.push_back({item, shed.Local(x, 0.8f - shed.Depth * 0.5f)});
    };
    // Keeps 5 m from landmarks and buildings but, with no KeepClear given, doesn't look at dens or
    // shrine.
    const auto logs = [&](int times) {
        for (int i = 0; i < LooseLogs.Count * times; ++i)
            spots.push_back({ItemId::Wood, Clear(rng, LooseLogs.Min, LooseLogs.Max, 5)});
    };

    // Angles of 0.7, 1.2, 1.7 and 2.2 radians: an arc of wood 4.5 m from the origin, without a
    // draw.
    for (int k = 0; k < 4; ++k)
        spots.push_back({ItemId::Wood, Polar::OnCircle(k * 0.5 + 0.7, 4.5f)});
    spots.push_back({ItemId::Coal, {3.6f, 0, -0.8f}});
    logs(1);

    shelf(ItemId::Coal, ShedA(), -0.8f);
    shelf(ItemId::Bolts, ShedA(), 0.8f);
    shelf(ItemId::Cloth, ShedB(), -0.8f);
    shelf(ItemId::OldFan, ShedB(), 0.8f);
    spots.push_back({ItemId::RawMeat, RangerCamp + Vec3(1.3f, 0, 0.9f)});
    spots.push_back({ItemId::RawMeat, RangerCamp + Vec3(1.9f, 0, -0.2f)});

    const struct
    {
        Vec3 Place;
        int Count;
        int Choices;    ///< of `Junk`: heavy pieces lie only in barn and shed
    } sites[] = {
        {OldTruck, 4, 4},      {AbandonedBus, 4, 6},       {RangerTower, 3, 4},
        {Barn().Center, 3, 8}, {MetalShed().Center, 3, 8}, {AbandonedCamp, 2, 4},
    };
    for (const auto& [place, count, choices] : sites)
        for (int i = 0; i < count; ++i)
        {
            // The upper bound has to be exclusive, as 8 choices cover the 8 entries of `Junk`. The
            // piece is drawn before its offset; swapping the two would change the map.
            const ItemId junk = Junk[rng.Range(0, choices)];
            spots.push_back({junk, place + Offset(rng, 2.6f, 5)});
        }
    logs(2);
    return spots;
}

}
