/*
 * Fills the free ground with small growth and lines the road with stones and lights. Undergrowth
 * gives Wilds one rectangle per biome, then one for the hollow, and finishes with Roadside. Wilds
 * tries one spot in each grid cell, drops it if paving, a blocker or a nest is there, and
 * otherwise lets Grow choose from the Flora entry of that ground. Choices come from hashes of the
 * cell or the stone's index, so the same layout gives the same plants.
 */
#include "games/quillnap/art/dimension/DimensionParts.h"
#include "games/quillnap/logic/events/PhantomExpress.h"
#include "games/quillnap/logic/map/DimensionLayout.h"
#include "games/quillnap/logic/map/PortalRules.h"

// What lies between the props: weeds and stones, and the kerb and little lights that lead along the road. None of it is solid.
namespace Zuvo::Games::Quillnap::DimensionModels
{

namespace
{

constexpr int HollowGround = DimensionLayout::LastBiome + 1;    // no biome, but things grow there too
constexpr float RoadEdge = DimensionLayout::RoadHalfWidth + 0.4f;

void Tuft(const ModelFrame& tuft, float height, uint32_t colour, uint32_t hash)
{
    for (int i = 0; i < 5; ++i)
    {
        // 2.4 radians is close to the golden angle, so the blades don't line up. They lose a tenth
        // of the height one by one: 0.7, 0.63, 0.56, 0.49, 0.42.
        const float angle = 2.4f * i;
        const Vec3 foot = Around(angle, 0.05f + 0.05f * i), side = Around(angle + Pi / 2, 0.09f);
        const Vec3 tip = Around(angle + 0.5f * Sway(hash, i), 0.35f, height * (1 - 0.1f * i));
        Tri2(tuft.Mesh, tuft.Point(foot - side), tuft.Point(tip), tuft.Point(foot + side), Vary(colour, hash + i));
    }
}

void Pebble(const ModelFrame& place, uint32_t colour, uint32_t hash)
{
    place.Prism({0, -0.05f, 0}, 0.3f, 0.18f, 0.2f + 0.1f * Chance(hash, 4), 5, Vary(colour, hash));
}

void Mushrooms(const ModelFrame& place, uint32_t colour, uint32_t hash)
{
    for (int i = 0; i < 2; ++i)
    {
        // 3 radians is nearly half a turn and both stems add the same Chance, so they stay on
        // opposite sides of the middle.
        const ModelFrame stem = place.Part(Around(3 * i + Chance(hash, 5), 0.14f));
        const float height = 0.14f + 0.12f * Chance(hash, 6 + i);
        stem.Box({0, height / 2, 0}, {0.04f, height, 0.04f}, CandleWax);
        stem.Prism({0, height, 0}, 0.12f, 0, 0.1f, 5, colour, Glow);
    }
}

/// The grave of somebody who had no money for a stone.
void WoodenMarker(const ModelFrame& place, uint32_t hash)
{
    constexpr uint32_t Plank = 0x7A6450;
    const ModelFrame marker = place.Part(Zero, Euler(8 * Sway(hash, 0), 0, 12 * Sway(hash, 1)));
    // Planks 0.155 wide on steps of 0.17 leave gaps of 0.015, and the outer two sit 0.04 lower.
    for (int i = -1; i <= 1; ++i)
        marker.Box({0.17f * i, 0.32f - 0.04f * std::abs(i), 0}, {0.155f, 0.8f - 0.1f * Chance(hash, 3 + i), 0.07f}, Vary(Plank, hash + i + 1));
    marker.Box({0, 0.35f, 0.05f}, {0.56f, 0.1f, 0.05f}, Euler(0, 0, 8 * Sway(hash, 2)), 0x54443A);
    // Goes into `place`, not `marker`, so the mound stays flat on the ground while the planks
    // lean.
    place.Box({0, 0.03f, 0.55f}, {0.6f, 0.1f, 0.9f}, 0x5E4E40);
}

void Puddle(const ModelFrame& place, uint32_t hash)
{
    place.Disc({0, 0.015f, 0}, 1 + Chance(hash, 0), 0.7f + 0.5f * Chance(hash, 1), 9, 0x2E4A44);
    Tuft(place.Part({0.9f, 0, 0.2f}), 0.7f, 0x5E8A4E, hash);
}

void RoseBush(const ModelFrame& place, uint32_t hash)
{
    place.Ball({0, 0.28f, 0}, {1, 0.8f, 1}, Vary(0x466246, hash));
    // The four flowers read the same bit and the same Chance, so a bush has one colour and its
    // flowers stay 1.6 radians apart, about a quarter turn.
    for (int i = 0; i < 4; ++i)
        Gem(place, Around(1.6f * i + Chance(hash, 0), 0.4f, 0.46f), 0.2f, hash & 16 ? 0xD84A6A : 0xE8D8F0);
}

void FallenLeaves(const ModelFrame& place, uint32_t hash)
{
    constexpr uint32_t Colours[] = {0xC8662A, 0xA8462A, 0xD89A3A};
    // The leaves lie 0.005 above one another so that overlapping ones don't flicker. The sum is
    // unsigned, so the colour index stays within 0 to 2 even when it wraps.
    for (uint32_t i = 0; i < 4; ++i)
        place.Disc(Around(1.7f * i, 0.25f + 0.5f * Chance(hash, i), 0.02f + 0.005f * i), 0.13f, 0.08f, 4, Colours[(hash + i) % 3], Lit,
                   2 * Chance(hash, i + 4));
}

void LeavesAndRoses(const ModelFrame& place, uint32_t hash) { hash & 32 ? FallenLeaves(place, hash) : RoseBush(place, hash); }
// Pumpkin gets a mesh and a point instead of a frame, so scale and turn have to be handed on here.
void YoungPumpkin(const ModelFrame& place, uint32_t) { Pumpkin(place.Mesh, place.At, 0.35f * place.Scale, place.Turn); }

// What Grow can plant on one kind of ground. `Own` gets the same hash that led to it, so its looks
// are tied to the choice.
struct Flora
{
    uint32_t Grass, Mushrooms;
    float Tall;
    void (*Own)(const ModelFrame& place, uint32_t hash);    ///< What is only found here.
};
// Indexed by biome number minus FirstBiome, with the entry for HollowGround last. A new biome
// needs its entry before that one, or the hollow gets the wrong plants.
constexpr Flora Grounds[] = {
    {0xA0A27A, GateGlow[0], 0.5f, WoodenMarker},
    {0x6E9A58, GateGlow[1], 0.7f, Puddle},
    {0x8E7A80, GateGlow[2], 0.5f, LeavesAndRoses},
    {0x8A8A5E, FaceGlow, 0.4f, YoungPumpkin},
};

void Grow(const ModelFrame& place, const Flora& flora, uint32_t hash)
{
    // Half of the last digits give grass, three in ten what is special to this ground, and one in
    // ten each a pebble or mushrooms. 1234 % 10 is 4, so that hash calls Own.
    switch (hash % 10)
    {
    case 0: return Pebble(place, Stone, hash);
    case 1: return Mushrooms(place, flora.Mushrooms, hash);
    case 2:
    case 3:
    case 4: return flora.Own(place, hash);
    default: return Tuft(place, flora.Tall, flora.Grass, hash);
    }
}

/// Where people walk and wait.
bool IsPaved(const Vec3& at)
{
    // The margins widen the platform by 4 at its low x end and by 2 on the other sides.
    const bool station = at.x > DimensionLayout::StationMinX - 4 && at.x < DimensionLayout::StationMaxX + 2 && at.z > DimensionLayout::StationMinZ - 2
        && at.z < DimensionLayout::StationMaxZ + 2;
    const bool track = at.x > DimensionLayout::StationMaxX && std::abs(at.z - 45) < 4;
    // Covers the hollow's full depth in z up to 7 past the door, and a circle of 7 around the
    // portal.
    const bool arrival = at.x > DimensionLayout::HollowMinX
        && (at.x < TrainRules::HollowDoor.x + 7 || glm::distance(at, Logic::PortalRules::HollowPortal()) < 7);
    const Vec3& house = DimensionLayout::ManorSpot;
    const bool drive = at.x > DimensionLayout::RoadX && at.x < house.x && std::abs(at.z - house.z) < 3;
    return std::abs(at.x - DimensionLayout::RoadX) < RoadEdge + 1 || DimensionLayout::InPlaza(at) || station || track || arrival || drive;
}

// A rectangle in world x and z. Cells start at the minimum and stop before the maximum.
struct Ground
{
    float MinX, MaxX, MinZ, MaxZ;
};

void Wilds(const MeshAt& into, int biome, const Ground& ground)
{
    constexpr int Cell = 5;
    constexpr float NestClear = 1.6f, Body = 0.3f;
    const DimensionLayout& layout = DimensionLayout::Current();
    // Refuses paving, spots within Body of a blocker, and spots closer than NestClear to a nest of
    // this biome. A refused cell stays empty, as no second spot is tried.
    const auto taken = [&](const Vec3& at)
    {
        return IsPaved(at) || layout.InBlocker(at, Body)
            || std::ranges::any_of(layout.NestsOf(biome), [&](const Logic::Nest& nest) { return glm::distance(nest.Position, at) < NestClear; });
    };
    for (int z = static_cast<int>(ground.MinZ); z < ground.MaxZ; z += Cell)
        for (int x = static_cast<int>(ground.MinX); x < ground.MaxX; x += Cell)
        {
            const uint32_t hash = ArtHash::Of(x, z, 1151);
            // Moves the spot away from the cell's corner: 2005 and a Chance of 0.4 give 2007. A
            // spot can so end up past MaxX, and Undergrowth keeps at least one cell's width free
            // there.
            const Vec3 at(x + Cell * Chance(hash, 10), 0, z + Cell * Chance(hash, 11));
            if (!taken(at))
                Grow({into(at), at, Euler(0, 360 * Chance(hash, 12), 0), 0.8f + 0.7f * Chance(hash, 13)},
                     Grounds[biome - DimensionLayout::FirstBiome], hash);
        }
}

void Roadside(const MeshAt& into)
{
    constexpr float From = 78, To = 694, StoneEvery = 3.5f;
    constexpr int LightEvery = 4;
    int index = 0;
    for (float z = From; z < To; z += StoneEvery, ++index)
    {
        // Clamped because GateGlow is read with 0 to 2 here, whatever biome number z leads to.
        const int band = std::clamp(DimensionLayout::ReachedAt(z) - DimensionLayout::FirstBiome, 0, 2);
        for (const float s : Sides)
        {
            const uint32_t hash = ArtHash::Of(index, s > 0, 1153);
            const Vec3 at(DimensionLayout::RoadX + s * RoadEdge, 0, z);
            const ModelFrame kerb{into(at), at};
            // Lights stand on both sides at the same z, 4 * 3.5 = 14 apart: 78, 92, 106. In
            // between, four hashes in five get a stone, which leaves gaps in the kerb.
            if (index % LightEvery == 0)
            {
                kerb.Box({0, 0.4f, 0}, {0.1f, 0.8f, 0.1f}, Euler(0, 0, 5 * Sway(hash, 0)), IronLight);
                Gem(kerb, {0, 1, 0}, 0.34f, GateGlow[band], Glow);
            }
            else if (hash % 5 != 0)
                kerb.Box({0, 0.08f, 0}, {0.5f, 0.3f + 0.12f * Chance(hash, 1), 1.9f + 0.8f * Chance(hash, 2)},
                         Euler(3 * Sway(hash, 3), 7 * Sway(hash, 4), 5 * Sway(hash, 5)),
                         Vary(0x74708A, hash));
        }
    }
}

}

void Undergrowth(const MeshAt& into)
{
    float from = DimensionLayout::BoundMinZ;    // the first biome's weeds reach around the plaza
    for (const BiomeSpec& biome : DimensionLayout::Biomes)
    {
        Wilds(into, biome.Index, {DimensionLayout::BoundMinX, DimensionLayout::BoundMaxX - 5, from, biome.Far});
        // The next rectangle starts where this one ends, so Biomes must be sorted by Far. Out of
        // order, a rectangle would be empty or cover its neighbour.
        from = biome.Far;
    }
    Wilds(into, HollowGround,
          {DimensionLayout::HollowMinX + 4, DimensionLayout::HollowMaxX - 8, DimensionLayout::HollowMinZ + 3, DimensionLayout::HollowMaxZ - 8});
    Roadside(into);
}

}
