/*
 * Draws nests and incubators by appending simple shapes to a mesh the caller passes in. Nest picks
 * colours and piece sizes by biome, lays the bed and the rim around it, then adds the trim of the
 * few biomes that have one; scattered parts take their places from the seed through ArtHash. The
 * incubator functions are separate calls whose heights fit together when they get the same
 * position: the bought base ends at 0.25, where the dome begins, and the dressing's ring lies just
 * above that.
 */
#include <array>

#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/art/EggArtKit.h"
#include "games/quillnap/logic/map/DimensionLayout.h"
#include "games/quillnap/logic/map/ValleyLayout.h"

// Where eggs lie: nests in the wild, incubators on a farm.
namespace Zuvo::Games::Quillnap::EggModels
{

namespace
{

constexpr int Glow = PaletteMesh::Glow;

struct NestLook
{
    uint32_t EvenTwigs, OddTwigs, Bed;
};
/// By biome; the hill's follow below.
constexpr std::array<NestLook, 10> Looks{{
    {0x8A6440, 0x6B4A2F, 0xD9BF73},
    {0x5C4330, 0x3E2C20, 0xB59A63},
    {0x8C8A4A, 0x5F6B34, 0xC9B77A},
    {0xC9A15A, 0x9C7440, 0xE8CF96},
    {0x9C8A7A, 0xE8EEF2, 0xDCE4EA},
    {0x2E2826, 0x1B1716, 0x5A3A2E},
    {0x6B3F3A, 0x8C5A50, 0xF2D4DC},
    {0xA39C8A, 0x7A7464, 0x6E9444},
    {0xE8DDB8, 0xC9A85A, 0xF2DE8A},
    {0x5A4632, 0x3E6A44, 0x4F8A4A},
}};
constexpr NestLook HillShadow{0x3A2E3A, 0x251C26, 0x4A3A50};

void HillTrim(const ModelFrame& nest, int seed, bool shadow)
{
    if (shadow)
    {
        // The glow lies 0.01 above the bed disc at 0.12; at the same height the two would flicker
        // through each other.
        nest.Disc({0, 0.13f, 0}, 0.18f, 0.18f, 8, 0xFF6A2E, Glow);
        for (int i = 0; i < 3; ++i)
        {
            const float angle = ArtHash::Unit(ArtHash::Of(seed, i, 35)) * 2 * Pi;
            nest.Box(Around(angle, 0.3f, 0.14f), {0.05f, 0.02f, 0.05f}, Euler(0, angle * 57, 0), 0xFFA347, Glow);
        }
        return;
    }
    for (int i = 0; i < 2; ++i)    // feathers
    {
        const float angle = ArtHash::Unit(ArtHash::Of(seed, i, 45)) * 2 * Pi;
        const ModelFrame feather = nest.Part(Around(angle, 0.48f, 0.2f), Euler(-35, -angle * RadToDeg, 0));
        feather.Box(Zero, {0.08f, 0.02f, 0.3f}, 0xFFFDF4);
        // The vane's top is at 0.01 and this strip reaches 0.018, so it shows as a ridge along the
        // feather.
        feather.Box({0, 0.012f, 0}, {0.012f, 0.012f, 0.3f}, 0xE8C36A);
    }
}

void BlossomTrim(const ModelFrame& nest, int seed)
{
    for (int i = 0; i < 6; ++i)
    {
        const uint32_t hash = ArtHash::Of(seed, i, 15);
        // One hash feeds both values; the shift takes other bits for the distance, so that it does
        // not follow the angle.
        const float angle = ArtHash::Unit(hash) * 2 * Pi, far = 0.1f * ArtHash::Unit(hash >> 8);
        // The first three petals lie inside the nest, just above the bed at 0.12, and the other
        // three on the ground outside the rim.
        const bool inside = i < 3;
        nest.Box(Around(angle, (inside ? 0.2f : 0.62f) + far, inside ? 0.135f : 0.015f), {0.09f, 0.012f, 0.06f}, Euler(0, angle * RadToDeg, 0),
                 i % 2 ? 0xFBD6E3 : 0xF7B2CB);
    }
}

void TempleTrim(const ModelFrame& nest, int seed)
{
    const float angle = ArtHash::Unit(ArtHash::Of(seed, 2, 25)) * 2 * Pi;
    // The three leaves share one angle and one spot and differ only in yaw, by 35 degrees each, so
    // they spread like a fan.
    for (int leaf = -1; leaf <= 1; ++leaf)
        nest.Box(Around(angle, 0.5f, 0.28f), {0.06f, 0.02f, 0.34f}, Euler(-30, angle * RadToDeg + 90 + 35 * leaf, 0), 0x5E8A3A);
}

void ForestTrim(const ModelFrame& nest, int seed)
{
    for (int i = 0; i < 2; ++i)
    {
        const float angle = i * Pi + ArtHash::Unit(ArtHash::Of(seed, i, 465)) * 2 * Pi;
        const Vec3 foot = Around(angle, 0.55f, 0.1f);
        nest.Prism(foot, 0.025f, 0.02f, 0.14f, 6, 0xE8E2D6);
        // The cap starts at 0.13 above the foot while the stem is 0.14 tall, so they overlap and
        // no gap shows.
        nest.Prism(foot + Vec3(0, 0.13f, 0), 0.09f, 0.02f, 0.06f, 6, i == 0 ? 0x8FE3FF : 0x9CF0C8, Glow);
    }
    // Gem knows nothing of frames, so the local position goes through nest.Point first and the
    // frame's mesh is passed directly.
    Gem(nest.Mesh, nest.Point(0.18f, 0.15f, -0.12f), 0.06f, 0xBFF7FF, Glow);
}

}

void Nest(PaletteMesh& mesh, const Vec3& at, int biome, int seed, int look)
{
    // Has to come before the range check below, which would turn a dimension biome outside the
    // table into biome 0.
    if (DimensionLayout::IsDimensionBiome(biome))
        return DimensionModels::Nest(mesh, at, biome, seed);
    // Unknown biomes look like biome 0, which also keeps the index into Looks in range. A new
    // biome needs its own row there.
    if (biome < 0 || biome >= static_cast<int>(Looks.size()))
        biome = 0;
    // Only the hill has a second look; elsewhere the look argument changes nothing.
    const bool hill = biome == ValleyLayout::HillBiome, shadow = hill && look != 0;
    const NestLook& colours = shadow ? HillShadow : Looks[biome];
    const bool stones = biome == ValleyLayout::LavaBiome || biome == ValleyLayout::TempleBiome;
    const ModelFrame nest{mesh, at};

    nest.Disc({0, 0.12f, 0}, 0.42f, 0.42f, 10, colours.Bed);
    // Eleven pieces stand about 33 degrees apart, odd ones higher and in the second colour. As
    // eleven is odd, pieces 0 and 10 are neighbours of the same height and colour.
    for (int i = 0; i < 11; ++i)
    {
        const uint32_t hash = ArtHash::Of(seed, i, 5);
        const float angle = i * 2 * Pi / 11 + ArtHash::Signed(hash) * 0.15f;
        // The shifts take different bits of one hash, so pitch, yaw and roll vary separately.
        const Quat turn = Euler(ArtHash::Signed(hash >> 3) * 18, 90 - angle * RadToDeg + ArtHash::Signed(hash >> 9) * 20,
                                ArtHash::Signed(hash >> 5) * 12);
        nest.Box(Around(angle, 0.45f, i % 2 ? 0.15f : 0.1f), stones ? Vec3(0.22f, 0.15f, 0.26f) : Vec3(0.07f, 0.07f, 0.42f), turn,
                 i % 2 ? colours.OddTwigs : colours.EvenTwigs);
    }
    // Biomes without a case end here with just the bed and the rim.
    switch (biome)
    {
    case ValleyLayout::LavaBiome: return nest.Disc({0, 0.13f, 0}, 0.2f, 0.2f, 8, 0xFF7A2F, Glow);
    case ValleyLayout::BlossomBiome: return BlossomTrim(nest, seed);
    case ValleyLayout::TempleBiome: return TempleTrim(nest, seed);
    case ValleyLayout::HillBiome: return HillTrim(nest, seed, shadow);
    case ValleyLayout::ForestBiome: return ForestTrim(nest, seed);
    }
}

void IncubatorBase(PaletteMesh& mesh, const Vec3& at, bool bought, Paint trim)
{
    const ModelFrame base{mesh, at};
    if (!bought)
    {
        base.Ring({0, 0.03f, 0}, 0.62f, 0.86f, 12, 0x8C8A86);
        base.Disc({0, 0.025f, 0}, 0.62f, 0.62f, 12, 0x9C8B6E);
        base.Box({0, 0.04f, 0}, {0.5f, 0.02f, 0.1f}, 0xBDB6A8);
        base.Box({0, 0.04f, 0}, {0.1f, 0.02f, 0.5f}, 0xBDB6A8);
        return;
    }
    base.Prism(Zero, 0.92f, 0.85f, 0.22f, 12, 0x6E7B8C);
    // The stack is built upward: the body ends at 0.22, this plate at 0.25, and the glowing disc
    // floats at 0.26 to stay clear of it.
    base.Prism({0, 0.22f, 0}, 0.8f, 0.8f, 0.03f, 12, trim);
    base.Disc({0, 0.26f, 0}, 0.55f, 0.55f, 12, 0xFF9A4A, Glow);
    base.Box({0, 0.12f, -0.93f}, {0.36f, 0.14f, 0.06f}, 0x2B2F38);
    // Reaches 0.015 further out than the dark panel behind it, so the light is not hidden.
    base.Box({0, 0.12f, -0.965f}, {0.1f, 0.06f, 0.02f}, 0x7CFFB0, Glow);
}

void Dome(PaletteMesh& glass, const Vec3& at)
{
    constexpr struct
    {
        // Each ring starts at the height and radius where the last one ends: 0.25 + 0.35 = 0.6,
        // then 0.6 + 0.3 = 0.9. The final one closes to a point at 1.22. Changing one number means
        // changing its neighbour too.
        float Foot, Bottom, Top, Height;
    } Rings[] = {{0.25f, 0.8f, 0.8f, 0.35f}, {0.6f, 0.8f, 0.6f, 0.3f}, {0.9f, 0.6f, 0, 0.32f}};
    for (const auto& ring : Rings)
        glass.Prism(at + Vec3(0, ring.Foot, 0), ring.Bottom, ring.Top, ring.Height, 14, NoRotation, 0xFFFFFF, PaletteMesh::Lit, false);
}

void SakuraDressing(PaletteMesh& mesh, const Vec3& at, const Quat& facing)
{
    const ModelFrame plot{mesh, at, facing};
    plot.Ring({0, 0.255f, 0}, 0.8f, 0.94f, 14, 0xF29BB8);
    const std::array<Vec3, 4> branch{{{-0.82f, 0.22f, -0.2f}, {-0.62f, 1.05f, -0.16f}, {-0.05f, 1.42f, -0.1f}, {0.55f, 1.2f, -0.05f}}};
    // Thickness falls from 0.07 to 0.05 along the three sticks. Stick works in mesh space, so the
    // points go through plot.Point to follow the facing.
    for (int i = 0; i < 3; ++i)
        Stick(mesh, plot.Point(branch[i]), plot.Point(branch[i + 1]), 0.07f - 0.01f * i, 0x6B3F3A);
    for (int i = 0; i < 7; ++i)
    {
        constexpr uint32_t Blossoms[] = {0xF7B2CB, 0xFBD6E3, 0xF29BB8};
        const float along = i / 6.0f;
        // Spreads the seven blossoms over the last two stretches and leaves the first one bare.
        // Blossom 3 has along = 0.5 and sits exactly on branch[2]; blossom 6 sits on the end.
        const Vec3 on = along < 0.5f ? Lerp(branch[1], branch[2], 2 * along) : Lerp(branch[2], branch[3], 2 * along - 1);
        Gem(mesh, plot.Point(on + Vec3(0, i % 2 ? -0.036f : 0.06f, 0.05f * (i % 3 - 1))), i % 2 ? 0.2f : 0.16f, Blossoms[i % 3]);
    }
    for (int i = 0; i < 6; ++i)
    {
        // Six steps of 1.05 radians make about one full turn. These petals are placed from at
        // directly, so unlike the branch they do not turn with the facing.
        const float angle = 1.05f * i + 0.3f;
        mesh.Box(at + Around(angle, 1.05f, 0.02f), {0.12f, 0.01f, 0.08f}, Euler(0, angle * 57, 0), 0xF7B2CB);
    }
}

}
