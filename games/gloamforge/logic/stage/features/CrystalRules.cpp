/*
 * Collects crystals at the beacon and puts lost ones back into the rock. Deposit adds to the
 * player's and the stage's totals, and once the need is met LightBeacon either wins or announces
 * that hearts still hold it back. Lose goes the other way, with one call of Hide for each crystal.
 * Outside the overworld, hiding places are limited to the home land, a column map filled once in
 * the constructor, so later digging doesn't change it.
 */
#include "games/gloamforge/logic/stage/features/CrystalRules.h"

#include "games/gloamforge/logic/generation/Ember.h"
#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

using enum ActionResult;

namespace
{

constexpr float BeaconReach = 3.4f;    ///< metres on the ground

// Where lost crystals are hidden: metres from the beacon.
constexpr int HideLeast = 10, HideMost = 48;

int Square(int v)
{
    return v * v;
}

}

CrystalRules::CrystalRules(CraftStage& stage) : StageFeature(stage)
{
    // In the overworld the map stays empty, which OnHomeLand reads as every column inside the
    // world.
    if (Spec.Realm != Realm::Overworld)
        FindHomeLand();
}

bool CrystalRules::NearBeacon(const Vec3& feet) const
{
    constexpr float Rise = 2.5f;
    // Distance on the ground and height are tested apart, so standing in a tunnel more than 2.5
    // below the beacon doesn't count.
    return Flat::DistanceXZ(feet, Gen.Beacon.Center()) <= BeaconReach &&
           std::abs(feet.y - static_cast<float>(Gen.Beacon.Y)) <= Rise;
}

ActionResult CrystalRules::Deposit(std::string_view id)
{
    CraftPlayer* p = Stage.Acting(id);
    if (!p)
        return NotNow;
    if (!NearBeacon(p->Position))
        return NotNearBeacon;
    const int crystals = p->Items.Count(Item::Crystal);
    if (crystals == 0)
        return NoItem;
    p->Items.Take(Item::Crystal, crystals);
    p->Delivered += crystals;
    Stage.Delivered += crystals;
    Stage.Emit(CraftEventKind::Deposited, {.Player = p, .Cell = Gen.Beacon, .Value = crystals});
    // Once the need is met each further deposit tries again. If hearts hold the beacon back,
    // FinaleRules wins by itself when the last one breaks.
    if (Stage.Delivered >= Stage.Needed)
        LightBeacon(p);
    return Ok;
}

void CrystalRules::LightBeacon(const CraftPlayer* by)
{
    if (Stage.Finale.BeaconMayLight())
        Stage.Win();
    else
        Stage.Emit(CraftEventKind::BeaconWaits, {.Player = by, .Cell = Gen.Beacon, .Value = Stage.Finale.HeartsLeft()});
}

void CrystalRules::Lose(CraftPlayer& p, int count)
{
    // Hide runs count times whatever Take removed, so count must not exceed what the player holds.
    p.Items.Take(Item::Crystal, count);
    for (int i = 0; i < count; ++i)
        Hide();
}

int CrystalRules::FromBeaconSquared(int x, int z) const
{
    return Square(x - Gen.Beacon.X) + Square(z - Gen.Beacon.Z);
}

bool CrystalRules::InHidingRing(int x, int z) const
{
    const int distance = FromBeaconSquared(x, z);
    // Both ends belong to the ring: an offset of 6 and 8 gives 36 + 64 = 100, which is just far
    // enough.
    return distance >= Square(HideLeast) && distance <= Square(HideMost);
}

void CrystalRules::Hide()
{
    const bool overworld = Spec.Realm == Realm::Overworld, isles = Spec.Realm == Realm::FarIsles;
    // Limits the draw to the ring's bounding square and keeps off the world's edge: beacon 50 in a
    // size of 200 gives bounds 2 and 99. The square's corners lie outside the ring and are turned
    // down below.
    const auto draw = [&](int beacon, int size) {
        return Stage.Rng.Range(std::max(2, beacon - HideMost), std::min(size - 2, beacon + HideMost + 1));
    };
    for (int i = 0; i < (overworld ? 60 : 150); ++i)
    {
        const int x = draw(Gen.Beacon.X, World().SizeX()), z = draw(Gen.Beacon.Z, World().SizeZ());
        if (!InHidingRing(x, z) || (!overworld && !OnHomeLand(x, z)))
            continue;
        const int top = overworld ? World().Surface(x, z) : LandTop(x, z);
        // The ore lies well under the top: for a top of 40 the isles start at 34, the overworld at
        // 2 and the remaining realm at 10. A top of -1 from LandTop fails the test for 6.
        const int lowest = isles ? top - 6 : overworld ? 2 : 10;
        if (top >= 6 && lowest < top - 3 && TryHide({x, Stage.Rng.Range(lowest, top - 3), z}))
            return;
    }
    if (isles)
        HideOnTheIsles();
}

bool CrystalRules::TryHide(const Cell& c)
{
    const Block b = World().Get(c);
    // Just plain rock is replaced, so ores, buildings and open space stay as they are.
    if ((b != Block::Stone && b != Block::Deepslate) || (Spec.Realm == Realm::FarIsles && !IslesHideOk(c)))
        return false;
    World().Set(c, Block::CrystalOre);
    Stage.Emit(CraftEventKind::CrystalHidden, {.Cell = c});
    return true;
}

/// Thin isles leave few places, so this looks at every one: first near the beacon, then beyond.
void CrystalRules::HideOnTheIsles()
{
    const int sizeX = World().SizeX(), sizeZ = World().SizeZ(), columns = sizeX * sizeZ;
    // A random start with wrap-around visits each column once without favouring one corner. The
    // index runs along x first: 250 in a world 100 wide is x 50, z 2.
    const int start = Stage.IslesRng.Range(0, columns);
    for (bool beyond : {false, true})
        for (int i = 0; i < columns; ++i)
        {
            const int index = (start + i) % columns, x = index % sizeX, z = index / sizeX;
            const bool ring = beyond ? FromBeaconSquared(x, z) > Square(HideMost) : InHidingRing(x, z);
            if (!ring || x < 2 || z < 2 || x > sizeX - 3 || z > sizeZ - 3 || !OnHomeLand(x, z))
                continue;
            const int top = LandTop(x, z);
            for (int y = top - 6; top > 5 && y <= top - 3; ++y)
                if (TryHide({x, y, z}))
                    return;
        }
}

/// A crystal on the isles must not open the ground to the void, nor lie where nobody may dig or everybody passes.
bool CrystalRules::IslesHideOk(const Cell& c)
{
    int below = 0;
    // Counts solid blocks below, gaps allowed, and stops at two; with fewer, digging out the ore
    // could leave a hole to the void.
    for (int y = c.Y - 1; y >= 0 && below < 2; --y)
        below += World().IsSolid(c.X, y, c.Z) ? 1 : 0;
    if (below < 2 || Stage.Blasts.InClearing(c))
        return false;
    for (int y = c.Y + 1; y < World().SizeY(); ++y)
        if (const Block b = World().Get(c.X, y, c.Z); b == Block::Bedrock || b == Block::Gateway)
            return false;
    // Tower bounds are compared by column alone, so the rock beneath a tower is ruled out too.
    return !Stage.Isles.UnderGateway(c) && std::none_of(Gen.Towers.begin(), Gen.Towers.end(), [&](const Tower& t) {
        return c.X >= t.Min.X && c.X <= t.Max.X && c.Z >= t.Min.Z && c.Z <= t.Max.Z;
    });
}

int CrystalRules::LandTop(int x, int z) const
{
    const VoxelGrid& world = Gen.World;
    int y = world.SizeY() - 1;
    // First passes through a solid roof, if there is one, then falls through the open space to the
    // ground. With rock from 100 to 90 and ground at 40 the result is 41, the cell above the
    // ground; lava met first gives -1.
    while (y > 0 && world.IsSolid(x, y, z))
        --y;
    for (; y >= 1; --y)
    {
        if (world.IsSolid(x, y, z))
            return y + 1;
        if (Blocks::IsLava(world.Get(x, y, z)))
            return -1;
    }
    return -1;
}

bool CrystalRules::OnHomeLand(int x, int z) const
{
    return Gen.World.In(x, 0, z) && (_homeLand.empty() || _homeLand[x + z * Gen.World.SizeX()]);
}

void CrystalRules::FindHomeLand()
{
    const VoxelGrid& world = World();
    const auto isLand = [&](int x, int z) {
        return Spec.Realm == Realm::FarIsles ? world.Surface(x, z) >= 0 : world.Get(x, WorldGen::SeaLevel, z) != Block::LavaSea;
    };
    _homeLand.assign(static_cast<size_t>(world.SizeX()) * world.SizeZ(), false);
    std::vector<Int2> open{{Gen.Beacon.X, Gen.Beacon.Z}};
    _homeLand[Gen.Beacon.X + Gen.Beacon.Z * world.SizeX()] = true;
    // Flood fill from the beacon's column. Columns are marked when they are pushed, not when they
    // are popped, so none enters the list twice.
    while (!open.empty())
    {
        const Int2 at = open.back();
        open.pop_back();
        for (const Int2& side : Sides)
        {
            const int x = at.x + side.x, z = at.y + side.y;
            if (!world.In(x, 0, z) || _homeLand[x + z * world.SizeX()] || !isLand(x, z))
                continue;
            _homeLand[x + z * world.SizeX()] = true;
            open.push_back({x, z});
        }
    }
}

}
