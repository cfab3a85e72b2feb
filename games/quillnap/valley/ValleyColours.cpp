/*
 * Works out the colour of the ground at a point from its place and the hill's form alone, so
 * meshes that share a point agree on it. GroundAt settles farms, plaza and road first, each with
 * its own colour. For other land it takes the biome's blended base, adds patches from smooth noise
 * and then marks such as rims and borders. SideGroundAt does the same for the wide land outside
 * with broader patches, and GroundAt fades into it near its edge.
 */
#include "games/quillnap/valley/ValleyColours.h"

#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/art/DimensionModels.h"
#include "games/quillnap/logic/map/Cm.h"
#include "games/quillnap/logic/map/DimensionLayout.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

using Platform::Logic::Flat::DistanceXZ;

Color32 Vary(uint32_t rgb, uint32_t hash) { return Palette::Vary(rgb, hash); }

// Wraps any number into 0 to 7, negative ones too: −1 gives 7, where a single remainder would give
// −1.
Color32 PlotColour(int plot) { return Palette::Hex(PlotColourHex[((plot % 8) + 8) % 8]); }

Color GateColour(int biome)
{
    // Dimension biomes have a table of their own, counted from the first of them. Others are
    // clamped, so a number out of range gets the nearest gate's colour.
    return Color::Hex(DimensionLayout::IsDimensionBiome(biome) ? DimensionModels::GateGlow[biome - DimensionLayout::FirstBiome]
                                                               : GateGlow[std::clamp(biome, 0, ValleyLayout::BiomeCount - 1)]);
}

namespace
{

constexpr uint32_t FarmGrass = 0x86BC55, FarmRoad = 0xB89A6A;
constexpr uint32_t Paving = 0xCBB99B, Paving2 = 0xBCAA8C;
constexpr uint32_t YardDirt = 0xB08F62, YardPath = 0xC7A878, PenGrass = 0x79C05A, IncubatorStones = 0xB5A898;
constexpr uint32_t WaterBed = 0x2E5A5A;

constexpr auto& Mix = Palette::Mix;
constexpr auto& Shade = Palette::Shade;
const auto& Biomes = ValleyLayout::Biomes;

float Lattice(int x, int z) { return ArtHash::Signed(ArtHash::Of(x, z, 1234)); }

/// Smooth, −1 to 1, with a new value every metre.
float Noise(float x, float z)
{
    // Floor and not a plain cast, so cells go on evenly below zero: x = −0.3 lies in cell −1 at
    // share 0.7. Callers scale the coordinates; at 0.035 a cell is about 29 m wide.
    const float floorX = std::floor(x), floorZ = std::floor(z);
    const int ix = static_cast<int>(floorX), iz = static_cast<int>(floorZ);
    // The smoothed shares flatten out at the corners, so no creases show between cells.
    const float u = SmoothStep(0, 1, x - floorX), v = SmoothStep(0, 1, z - floorZ);
    return Lerp(Lerp(Lattice(ix, iz), Lattice(ix + 1, iz), u), Lerp(Lattice(ix, iz + 1), Lattice(ix + 1, iz + 1), u), v);
}

/// A gate's ground counts to no biome, but the temple's paving runs on to the hill, and the forest to the world's end.
int GroundBiomeAt(float z)
{
    if (z > Biomes.back().Far)
        return ValleyLayout::BiomeCount - 1;
    if (z > Biomes[ValleyLayout::TempleBiome].Far && z < Biomes[ValleyLayout::HillBiome].Near)
        return ValleyLayout::TempleBiome;
    return ValleyLayout::BiomeAt(z);
}

/// 1 is the shore.
float PoolDistance(const Pool& pool, float x, float z)
{
    // A ratio of the radii and not metres: with a radius of 20 m, 1.12 is 2.4 m outside the shore.
    return glm::length(Vec2((x - pool.Centre.x) / pool.RadiusX, (z - pool.Centre.z) / pool.RadiusZ));
}

float BrookDistance(const Vec3& p)
{
    // With fewer than two points the distance stays at its maximum, so nothing counts as near the
    // brook.
    float nearest = std::numeric_limits<float>::max();
    for (size_t i = 1; i < ValleyLayout::Brook.size(); ++i)
        nearest = std::min(nearest, SegmentDistance(ValleyLayout::Brook[i - 1], ValleyLayout::Brook[i], p));
    return nearest;
}

/// 1 on the rim of a rift's arena, 0 from 1.6 m on.
float ArenaRing(const Vec3& p)
{
    for (const RiftArena& arena : ValleyLayout::Current().Arenas)
        if (const float off = std::abs(DistanceXZ(p, arena.Centre) - arena.Radius); off < 1.6f)
            return 1 - off / 1.6f;
    return 0;
}

Color32 PlotGround(const PlotSpec& plot, const Vec3& p, float noise)
{
    const auto [depth, across] = plot.ToLocal(p);
    if (depth >= 24.5f)
        return Shade(noise > 0.35f ? Mix(PenGrass, 0x9AD46B, 0.5f) : Palette::Hex(PenGrass), 1 + 0.06f * noise);
    // Tested before the path, so the stones cut across it between 15.5 and 20.5 m of depth.
    if (depth > 15.5f && depth < 20.5f && std::abs(across) < 12)
        return Shade(IncubatorStones, 1 + 0.05f * noise);
    return std::abs(across) < 1.8f ? Shade(YardPath, 1 + 0.05f * noise) : Shade(YardDirt, 1 + 0.08f * noise);
}

Color32 CraterAt(Color32 c, const Vec3& p, float noise)
{
    // Noise is close to zero only along thin winding lines, which become dark cracks.
    if (std::abs(Noise(0.07f * p.x + 5, 0.07f * p.z)) < 0.06f)
        c = Palette::Hex(0x1A1412);
    else if (noise > 0.45f)
        c = Mix(c, 0x5A2E22, 0.45f);
    for (const Pool& pool : ValleyLayout::Current().LavaPools)
        if (const float off = DistanceXZ(p, pool.Centre) - pool.RadiusX; off < 2.5f)
            c = Mix(c, 0x1A1412, 1 - std::max(off, 0.0f) / 2.5f);
    return c;
}

Color32 TempleAt(Color32 c, float x, float z, float noise)
{
    // The paving's edge wanders between 28 and 56 m from the middle as z changes. Near the stairs
    // everything is paved.
    const bool paved = std::abs(x) < 42 + 14 * Noise(0.03f * z, 3) || z > ValleyLayout::TempleStairCentre.z - 10;
    if (!paved)
        return noise < -0.3f ? Mix(c, 0x5A6E3A, 0.5f) : noise > 0.5f ? Mix(c, 0x8C7A58, 0.35f) : c;
    // One hash for each slab of 4 by 4 m gives it a single brightness.
    const uint32_t slab = ArtHash::Of(static_cast<int>(std::floor(x / 4)), static_cast<int>(std::floor(z / 4)), 91);
    c = Shade(0xA9A28C, 0.84f + 0.24f * ArtHash::Unit(slab));
    // The moss starts at a share of 0, so it has no hard edge: noise of 0.45 gives 0.44.
    return noise > 0.25f ? Mix(c, 0x6E8A44, std::min(2.2f * (noise - 0.25f), 0.85f)) : c;
}

Color32 ForestAt(Color32 c, const Vec3& p, float noise)
{
    if (noise < -0.3f)
        c = Mix(c, 0x2C5A40, 0.55f);
    else if (noise > 0.42f)
        c = Mix(c, 0x6FAE6A, 0.45f);
    if (Noise(0.09f * p.x + 41, 0.09f * p.z - 13) > 0.55f)
        c = Mix(c, 0x8FD0B0, 0.35f);
    if (const float tree = DistanceXZ(p, ValleyLayout::TreeSpot); tree < 10)
        c = Mix(c, 0x5A5A40, 0.55f * (1 - tree / 10));
    if (const float ring = std::abs(DistanceXZ(p, ValleyLayout::Current().MushroomRingSpot) - 3.5f); ring < 1.2f)
        c = Mix(c, 0x24502F, 0.55f * (1 - ring / 1.2f));
    const float brook = BrookDistance(p);
    // The brook comes last and covers the other patches. Its bank fades out from 2.5 to 4.3 m: at
    // 3.4 m the share is 0.3.
    return brook < 2.5f ? Palette::Hex(0x2E5650) : brook < 4.3f ? Mix(c, 0x9A9478, 0.6f * (1 - (brook - 2.5f) / 1.8f)) : c;
}

}

Color32 GroundColours::HillGround(float x, bool road) const
{
    return Palette::Hex(road ? (Shadow(x) ? 0x3A3444 : 0xE8E2D4) : HillGrassHex(HillLookOf(_form, x >= 0)));
}

Color32 GroundColours::BandColour(float x, float z, const BiomeColours* table, uint32_t farm) const
{
    const auto of = [&](int biome)
    {
        // A table means the road is being coloured, so the hill is asked for its road as well.
        // Without one the biome's own ground is used.
        return biome == ValleyLayout::HillBiome ? HillGround(x, table != nullptr) : Palette::Hex(table ? (*table)[biome] : Biomes[biome].Ground);
    };
    // The share runs from 0 at the plaza's end to 1 where the first biome begins.
    if (z < Biomes[0].Near)
        return Mix(farm, of(0), (z - ValleyLayout::PlazaMaxZ) / (Biomes[0].Near - ValleyLayout::PlazaMaxZ));
    const int biome = ValleyLayout::ReachedAt(z);
    // Testing for the last biome here keeps biome + 1 inside the list below.
    if (z <= Biomes[biome].Far || biome + 1 == ValleyLayout::BiomeCount)
        return of(biome);
    // Blends across the gap between two biomes. If one ends at 300 and the next begins at 320, z =
    // 305 gives a share of 0.25.
    return Mix(of(biome), of(biome + 1), (z - Biomes[biome].Far) / (Biomes[biome + 1].Near - Biomes[biome].Far));
}

Color32 GroundColours::RoadAt(float x, float z, float noise) const
{
    Color32 c = BandColour(x, z, &RoadHex, FarmRoad);
    if (std::abs(x) > 5.8f)
        c = Shade(c, 0.88f);
    // Bands 2 m deep across the road every 8 m, centred on multiples of 8.
    if (z >= Biomes[8].Near && z < Biomes[9].Near - 4 && Wrap(z + 1, 8) < 2)
        c = Mix(c, Shadow(x) ? 0x8A3A28 : 0xD9B860, 0.45f);
    if (z >= Biomes[9].Near)
    {
        if (noise > 0.3f)
            c = Mix(c, 0x4F7A48, 0.4f);
        if (const float tree = DistanceXZ({x, 0, z}, ValleyLayout::TreeSpot); tree < 9)
            c = Mix(c, 0x5A5A40, 0.5f * (1 - tree / 9));
    }
    return Shade(c, 1 + 0.05f * noise);
}

/// `patchScale` is how wide its pale patches are, `patchFrom` how many there are.
Color32 GroundColours::HillAt(Color32 c, float x, float z, float noise, float patchScale, float patchFrom) const
{
    // The shadowed side returns early and uses neither of the patch settings.
    if (Shadow(x))
        return noise < -0.25f ? Mix(c, 0x3A2E52, 0.55f) : c;
    if (noise > 0.35f)
        c = Mix(c, 0xEEDDA0, 0.55f);
    return Noise(patchScale * x + 11, patchScale * z + 3) > patchFrom ? Mix(c, 0xF6EED2, 0.4f) : c;
}

Color32 GroundColours::GroundAt(float x, float z) const
{
    const Vec3 p(x, 0, z);
    // Two layers, about 29 m and 8 m wide. Their weights add up to 1, so the sum keeps the noise's
    // range and the thresholds below hold.
    const float noise = 0.6f * Noise(0.035f * x, 0.035f * z) + 0.4f * Noise(0.12f * x + 17, 0.12f * z), off = std::abs(x);
    if (const int plot = ValleyLayout::PlotAt(p); plot >= 0)
        return PlotGround(ValleyLayout::Plot(plot), p, noise);
    // Compared with 0 because an odd negative sum leaves −1, not 1; the checks thus stay regular
    // across zero.
    if (ValleyLayout::InPlaza(p))
        return Shade(static_cast<int>(std::floor(x / 2) + std::floor(z / 2)) % 2 == 0 ? Paving : Paving2, 1 + 0.03f * noise);
    if (off <= 7.2f && z >= ValleyLayout::RoadStartZ)
        return RoadAt(x, z, noise);

    Color32 c = Shade(BandColour(x, z, nullptr, FarmGrass), 1 + 0.07f * noise);
    switch (GroundBiomeAt(z))
    {
    case 0:
        if (noise > 0.4f)
            c = Mix(c, 0x9FCF60, 0.5f);
        break;
    case 1:
        if (noise < -0.25f)
            c = Mix(c, 0x2C4D24, 0.55f);
        break;
    case ValleyLayout::PondBiome:
        // Inside the shore the bed is returned at once, without the later marks. The sand fades
        // out over 0.12 of the radius: 1.06 gives a share of 0.5.
        if (const float shore = PoolDistance(ValleyLayout::Pond, x, z); shore < 1)
            return Palette::Hex(WaterBed);
        else if (shore < 1.12f)
            c = Mix(c, 0xCDBE8E, 1 - (shore - 1) / 0.12f);
        else if (noise > 0.5f)
            c = Mix(c, 0xA9C79A, 0.4f);
        break;
    // Ripples about 7 m apart along z; the inner sine bends them as x changes.
    case 3: c = Shade(c, 1 + 0.05f * std::sin(0.9f * z + 3 * std::sin(0.07f * x))); break;
    case 4: c = Mix(c, 0xC9D9EA, 0.55f * std::max(noise, 0.0f)); break;
    case ValleyLayout::LavaBiome: c = CraterAt(c, p, noise); break;
    case ValleyLayout::BlossomBiome:
    {
        const float shore = PoolDistance(ValleyLayout::KoiPond, x, z), petals = Noise(0.06f * x + 31, 0.06f * z - 7);
        if (shore < 1)
            return Palette::Hex(WaterBed);
        if (petals > 0.22f)
            c = Mix(c, 0xF2C4D6, std::min(2.4f * (petals - 0.22f), 0.78f));
        else if (noise > 0.45f)
            c = Mix(c, 0xA8D48A, 0.4f);
        // Mixed after the petals so that the shore shows through them.
        if (shore < 1.14f)
            c = Mix(c, 0xD8CFC0, 1 - (shore - 1) / 0.14f);
        break;
    }
    case ValleyLayout::TempleBiome: c = TempleAt(c, x, z, noise); break;
    case ValleyLayout::HillBiome:
        c = HillAt(c, x, z, noise, 0.05f, 0.45f);
        if (Shadow(x) && std::abs(Noise(0.07f * x + 23, 0.07f * z - 9)) < 0.05f)
            c = Palette::Hex(0x6A2E2A);
        break;
    case ValleyLayout::ForestBiome: c = ForestAt(c, p, noise); break;
    }

    // Done after the biome's colours, so a rim shows on whatever ground it crosses.
    if (const float rim = ArenaRing(p); rim > 0)
        c = Mix(Shade(c, 1 - 0.14f * rim), 0x6A4A8A, 0.12f * rim);
    // At 172.5 m from the middle half of the colour is the side's, at 180 m all of it, so the two
    // grounds meet without a seam.
    if (off > 165)
        c = Mix(c, SideGroundAt(x, z), (off - 165) / 15);
    // Starts at 1, so the first biome's near border gets no stone band.
    for (size_t biome = 1; biome < Biomes.size(); ++biome)
        if (std::abs(z - Biomes[biome].Near) < 1.1f)
            c = Mix(c, GateStone, 0.6f);
    if (off > 114 && off < 158 && z > -95 && z < 16)    // the farms' fields
        c = static_cast<int>(std::floor(x / 2)) % 2 ? Mix(c, 0x7FA84A, 0.35f) : Mix(c, 0x9C8A50, 0.55f);
    // The road has already returned, so this darkens only the verge from 7.2 to 9 m.
    return off < 9 && z >= ValleyLayout::RoadStartZ ? Shade(c, 0.9f) : c;
}

Color32 GroundColours::SideGroundAt(float x, float z) const
{
    // Layers about 50 and 143 m wide, far broader than in GroundAt.
    const float noise = 0.6f * Noise(0.02f * x, 0.02f * z) + 0.4f * Noise(0.007f * x + 31, 0.007f * z - 17);
    const Color32 c = Shade(BandColour(x, z, nullptr, FarmGrass), 1 + 0.07f * noise);
    /// One colour where the noise is high, another where it is low.
    const auto patches = [&](float above, uint32_t high, float highShare, float below, uint32_t low, float lowShare)
    {
        return noise > above ? Mix(c, high, highShare) : noise < below ? Mix(c, low, lowShare) : c;
    };
    if (z < ValleyLayout::SafeLineZ)
        return patches(0.35f, 0x9FCF60, 0.35f, -0.4f, 0x5E9A42, 0.3f);
    switch (GroundBiomeAt(z))
    {
    // The noise stays within −1 to 1, so a limit of −2 or 2 is never passed and switches that half
    // off.
    case 0: return patches(0.4f, 0x9FCF60, 0.5f, -2, 0, 0);
    case 1: return patches(2, 0, 0, -0.25f, 0x2C4D24, 0.55f);
    case 2: return patches(0.5f, 0xA9C79A, 0.4f, -0.45f, 0x4F7A5A, 0.35f);
    // The same ripples as in GroundAt, stretched to about 140 m.
    case 3: return Shade(c, 1 + 0.05f * std::sin(0.045f * z + 3 * std::sin(0.011f * x)));
    case 4: return Mix(c, 0xC9D9EA, 0.55f * std::max(noise, 0.0f));
    case 5: return patches(0.45f, 0x5A2E22, 0.45f, -0.45f, 0x1A1412, 0.5f);
    case 6:
        if (const float petals = Noise(0.02f * x + 31, 0.02f * z - 7); petals > 0.22f)
            return Mix(c, 0xF2C4D6, std::min(2.4f * (petals - 0.22f), 0.7f));
        return patches(0.45f, 0xA8D48A, 0.4f, -2, 0, 0);
    case 7: return patches(0.5f, 0x8C7A58, 0.35f, -0.3f, 0x5A6E3A, 0.5f);
    // The scale of 0.018 makes the pale patches about 56 m wide, against 20 m in the valley.
    case 8: return HillAt(c, x, z, noise, 0.018f, 0.45f);
    case 9:
    {
        const Color32 mossy = patches(0.42f, 0x6FAE6A, 0.45f, -0.3f, 0x2C5A40, 0.55f);
        return Noise(0.025f * x + 41, 0.025f * z - 13) > 0.55f ? Mix(mossy, 0x8FD0B0, 0.35f) : mossy;
    }
    default: return c;
    }
}

}
