/*
 * Gives the colour of a floor point from its coordinates: the patterns come from hashes with fixed
 * salts, so nothing is kept between calls. GroundAt tests its regions in turn and returns at the
 * first match; what is left goes to WildAt, which takes the band colour for z and passes it
 * through that biome's painter. HollowGroundAt colours a second floor with the same noise and
 * flagstones. Noise is read at x less DimensionShift, while landmarks are compared with the
 * unshifted x.
 */
#include "games/quillnap/art/dimension/DimensionParts.h"
#include "games/quillnap/logic/events/GiantPumpkin.h"
#include "games/quillnap/logic/map/DimensionLayout.h"

// The colour of every place on the floors. Both are flat.
namespace Zuvo::Games::Quillnap::DimensionModels
{

namespace
{

constexpr uint32_t PlazaGround = 0x4A465A, PlazaRoad = 0x625C76;
constexpr std::array<uint32_t, 3> BandGround{0x4E5A46, 0x3E5240, 0x52464E}, BandRoad{0x7A7484, 0x686A5C, 0x7E7078};

// A bare cast rounds towards zero and would merge the cells on either side of it: −0.5 has to give
// −1, not 0.
int Floor(float v) { return static_cast<int>(std::floor(v)); }
float Lattice(int x, int z) { return ArtHash::Signed(ArtHash::Of(x, z, 5150)); }

/// Smooth hills and hollows, −1 to 1, one unit apart.
float Noise(float x, float z)
{
    const int column = Floor(x), row = Floor(z);
    const float across = SmoothStep(0, 1, x - column), along = SmoothStep(0, 1, z - row);
    // Blends the values at the cell's four corners. At a whole coordinate both weights are 0 and
    // the result is that corner's own value, so adjoining cells meet without a seam.
    return Lerp(Lerp(Lattice(column, row), Lattice(column + 1, row), across), Lerp(Lattice(column, row + 1), Lattice(column + 1, row + 1), across),
                along);
}

/// The plaza's colour, then each biome's; they blend where a gate stands.
Color32 Band(float z, const std::array<uint32_t, 3>& perBand, uint32_t plaza)
{
    Color32 colour = Palette::Hex(plaza);
    float end = DimensionLayout::PlazaMaxZ;
    for (size_t i = 0; i < perBand.size(); ++i)
    {
        const BiomeSpec& biome = DimensionLayout::Biomes[i];
        // The weight runs from 0 where the previous stretch ends to 1 at this biome's Near, so
        // colours change in the gap between them. perBand must follow the order of Biomes. The
        // loop runs on past the biome that holds z, so it relies on weights outside 0 to 1 being
        // held at the nearer end.
        colour = Palette::Mix(colour, perBand[i], InverseLerp(end, biome.Near, z));
        end = biome.Far;
    }
    return colour;
}

Color32 Flagstone(uint32_t colour, float x, float z, int salt, float darkest, float range)
{
    return Palette::Shade(colour, darkest + range * ArtHash::Unit(ArtHash::Of(Floor(x / 2), Floor(z / 2), salt)));
}

Color32 PlazaAt(float x, float z)
{
    const Vec3& portal = DimensionLayout::StallOf(StallKind::HomePortal).Position;
    const float distance = std::hypot(x - portal.x, z - portal.z);
    if (distance > 5.5f && distance < 7)
        return Palette::Hex(0x7E749A);
    return Palette::Hex((Floor(x / 2) + Floor(z / 2)) % 2 == 0 ? PlazaRoad : PlazaGround);
}

Color32 RoadAt(float x, float z, float noise)
{
    constexpr float StoneLength = 1.5f, BetweenRows = 0.3f, BetweenStones = 0.25f, KerbFrom = 5.8f;
    Color32 colour = Band(z, BandRoad, PlazaRoad);
    const float across = x - DimensionLayout::RoadX, row = std::floor(z / StoneLength);
    if (std::abs(across) > KerbFrom)
        colour = Palette::Shade(colour, 0.86f);
    // Each row moves its joints on by half a stone, 0.75, so they don't line up with those of the
    // row before.
    if (Wrap(z, StoneLength) < BetweenRows || Wrap(across + row * StoneLength / 2, StoneLength) < BetweenStones)
        colour = Palette::Shade(colour, 0.82f);
    return noise > 0.35f ? Palette::Mix(colour, Moss, 0.35f) : colour;
}

Color32 GraveyardAt(Color32 ground, float x, float z, float noise)
{
    if (noise < -0.3f)
        ground = Palette::Mix(ground, 0x6E5C44, 0.55f);
    else if (noise > 0.45f)
        ground = Palette::Mix(ground, 0x62784E, 0.4f);
    // Noise crosses zero along winding lines, and a narrow band around that value makes the path.
    // A noise cell is about 11 units long in x but 5 in z, so paths tend to run along x.
    const bool path = std::abs(Noise(0.09f * x + 3, 0.2f * z)) < 0.05f;
    return path ? Palette::Mix(ground, 0x7A6A58, 0.6f) : ground;
}

Color32 SwampAt(Color32 ground, float x, float z, float noise)
{
    if (noise < -0.25f)
        ground = Palette::Mix(ground, 0x26382E, 0.6f);
    else if (noise > 0.35f)
        ground = Palette::Mix(ground, 0x5E8040, 0.5f);
    const bool algae = Noise(0.07f * x + 13, 0.07f * z - 5) > 0.5f;
    return algae ? Palette::Mix(ground, 0x6A8A3A, 0.35f) : ground;
}

// Takes the unshifted x, unlike the other two painters, because it measures against the house and
// the road.
Color32 ManorAt(Color32 ground, float x, float z, float noise)
{
    constexpr uint32_t Paving = 0x827C86;
    const Vec3& house = DimensionLayout::ManorSpot;
    // The weight grows from nothing at 0.3, which gives these patches soft edges: noise 0.5 gives
    // 0.36, and the cap of 0.6 is reached near 0.63.
    if (noise > 0.3f)
        ground = Palette::Mix(ground, 0x8A5E38, std::min(1.8f * (noise - 0.3f), 0.6f));
    else if (noise < -0.35f)
        ground = Palette::Mix(ground, 0x38383E, 0.45f);
    ground = Palette::Mix(ground, Paving, 0.6f * Clamp01((14 - std::hypot(x - house.x, z - house.z)) / 3));
    const bool path = x > DimensionLayout::RoadX && x < house.x && std::abs(z - house.z) < 2.2f;
    return path ? Palette::Mix(ground, Paving, 0.7f) : ground;
}

Color32 WildAt(float x, float z, float noise)
{
    const float patternX = x - DimensionLayout::DimensionShift;
    Color32 ground = Palette::Shade(Band(z, BandGround, PlazaGround), 1 + 0.08f * noise);
    switch (DimensionLayout::BiomeAt(z))
    {
    case 10: ground = GraveyardAt(ground, patternX, z, noise); break;
    case 11: ground = SwampAt(ground, patternX, z, noise); break;
    case 12: ground = ManorAt(ground, x, z, noise); break;
    }
    for (const BiomeSpec& biome : DimensionLayout::Biomes)
        if (std::abs(z - biome.Near) < 1.1f)
            ground = Palette::Mix(ground, 0x6A6478, 0.6f);
    // GroundAt has already returned the road itself, out to 7.2, so this darkens the 1.8 units
    // beside it.
    const bool shoulder = z >= DimensionLayout::PlazaMinZ && std::abs(x - DimensionLayout::RoadX) < 9;
    return shoulder ? Palette::Shade(ground, 0.9f) : ground;
}

}

Color32 GroundAt(float x, float z)
{
    constexpr float RoadHalf = 7.2f, TrackZ = 45, TrackHalf = 2.4f, PlatformEnd = TrackZ - TrackHalf;
    const float patternX = x - DimensionLayout::DimensionShift;
    // The two weights add up to 1, so the sum stays within −1 to 1, the range the painters'
    // thresholds are set for.
    const float noise = 0.6f * Noise(0.04f * patternX, 0.04f * z) + 0.4f * Noise(0.13f * patternX + 21, 0.13f * z);
    const auto worn = [noise](Color32 colour) { return Palette::Shade(colour, 1 + 0.05f * noise); };

    // The order of these tests settles overlaps: the rim comes before everything else, and the
    // track and platform before the plaza and the road.
    if (x < DimensionLayout::MinX + 2 || x > DimensionLayout::MaxX - 2 || z < DimensionLayout::MinZ + 2 || z > DimensionLayout::MaxZ - 2)
        return Palette::Shade(0x464050, 1 + 0.08f * noise);    // under the ridges
    if (x > 2227 && std::abs(z - TrackZ) < TrackHalf)
        return Palette::Shade(0x3A343E, 1 + 0.12f * Noise(0.6f * patternX, 0.6f * z));
    if (x >= 2213 && x <= DimensionLayout::StationMaxX && z >= DimensionLayout::StationMinZ && z <= PlatformEnd)
        return Flagstone(0x6A6474, patternX, z, 515, 0.86f, 0.22f);
    if (DimensionLayout::InPlaza({x, 0, z}))
        return worn(PlazaAt(x, z));
    if (z >= DimensionLayout::PlazaMinZ && std::abs(x - DimensionLayout::RoadX) <= RoadHalf)
        return worn(RoadAt(x, z, noise));
    return WildAt(x, z, noise);
}

Color32 HollowGroundAt(float x, float z)
{
    constexpr float StationEnd = 2589, PatchEdge = 6.5f, PatchFade = 2.5f;
    const float patternX = x - DimensionLayout::DimensionShift, noise = Noise(0.11f * patternX + 40, 0.11f * z);
    const Vec3& pumpkin = GiantPumpkin::Position();
    const float distance = std::hypot(x - pumpkin.x, z - pumpkin.z);
    if (distance < PatchEdge)
        return Palette::Mix(0x3A2E26, 0x4A3A2E, 0.5f + 0.5f * noise);
    Color32 ground = Flagstone(x < StationEnd ? 0x7E7888 : 0x6A6676, patternX, z, 717, 0.85f, 0.25f);
    if (noise > 0.3f)
        ground = Palette::Mix(ground, Moss, 0.45f);
    // Soil fades from 0.6 at the patch's edge to 0 at 9 units, with 0.3 at 7.75. Farther out the
    // weight is negative, which counts on Mix holding it at 0.
    return Palette::Mix(ground, 0x3A2E26, 0.6f * (PatchEdge + PatchFade - distance) / PatchFade);
}

}
