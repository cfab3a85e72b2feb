/*
 * Holds small props as tables of pieces and puts lists of spots into the world. Each table
 * function returns a view of constant data that lives as long as the program, so nothing is copied
 * or freed. AddSolids, AddLooks and AddLights each walk the spots for one purpose; they keep no
 * state between them, and none needs another to have run first.
 */
#include "platform/scenery/Props.h"

#include <array>

#include "platform/scenery/Halo.h"
#include "platform/scenery/Lamps.h"
#include "platform/scenery/Solids.h"

namespace Zuvo::Platform::Props
{

namespace
{

using enum Shape;

constexpr uint32_t Wood = 0x6B4A33, DarkWood = 0x4A3324, Iron = 0x2A2633, Cream = 0xF2EAD8, Flame = 0xFFC857, Fur = 0xD98E4A,
                   PaleFur = 0xF0C690, Leaf = 0x3F7358, Coral = 0xE2675C, Mint = 0x94D2BD, Rose = 0xE57F9A, Sky = 0x5B8BB8;

}

std::span<const Piece> SleepingCat()
{
    // A ball has diameter 1, so its scale is its size: the body spans -0.01 to 0.27 in height. A
    // positive turn about z tips one ear toward -x, a negative one the other toward +x, so they
    // spread.
    static constexpr Piece Pieces[] = {{Ball, Fur, {0, 0.13f, 0}, {0.56f, 0.28f, 0.44f}},
                                       {Ball, Fur, {0.2f, 0.17f, 0.14f}, {0.24f, 0.2f, 0.24f}},
                                       {Ball, PaleFur, {0.22f, 0.13f, 0.23f}, {0.1f, 0.08f, 0.08f}},
                                       {Cone, Fur, {0.13f, 0.24f, 0.14f}, {0.08f, 0.1f, 0.06f}, {0, 0, 14}},
                                       {Cone, Fur, {0.27f, 0.24f, 0.12f}, {0.08f, 0.1f, 0.06f}, {0, 0, -14}},
                                       {Ball, Fur, {-0.06f, 0.07f, 0.24f}, {0.44f, 0.1f, 0.12f}, {0, 12, 0}},
                                       {Ball, PaleFur, {0.13f, 0.07f, 0.27f}, {0.12f, 0.1f, 0.11f}}};
    return Pieces;
}

std::span<const Piece> SittingCat()
{
    constexpr uint32_t Coat = 0x3A3540;
    // Turn comes before Smoothness in a Piece, so the eyes must spell out a zero turn to reach
    // Glows. Their centres lie about on the head's surface; further back they would sink into it.
    static constexpr Piece Pieces[] = {{Ball, Coat, {0, 0.16f, -0.04f}, {0.26f, 0.34f, 0.32f}},
                                       {Ball, Coat, {0, 0.28f, 0.05f}, {0.18f, 0.3f, 0.18f}},
                                       {Ball, Coat, {0, 0.46f, 0.08f}, {0.22f, 0.2f, 0.2f}},
                                       {Cone, Coat, {-0.07f, 0.53f, 0.07f}, {0.08f, 0.11f, 0.06f}, {0, 0, 10}},
                                       {Cone, Coat, {0.07f, 0.53f, 0.07f}, {0.08f, 0.11f, 0.06f}, {0, 0, -10}},
                                       {Ball, Flame, {-0.05f, 0.47f, 0.17f}, {0.035f, 0.045f, 0.03f}, Vec3(0.0f), Glows},
                                       {Ball, Flame, {0.05f, 0.47f, 0.17f}, {0.035f, 0.045f, 0.03f}, Vec3(0.0f), Glows},
                                       {Ball, Coat, {0.16f, 0.05f, -0.12f}, {0.34f, 0.08f, 0.08f}, {0, 40, 0}}};
    return Pieces;
}

std::span<const Piece> Owl()
{
    constexpr uint32_t Feathers = 0x8A6A50;
    // The glowing part of an eye reaches z = 0.1 + 0.025 = 0.125, and the dark pupil is centred
    // there, so its front half shows. A turn of 110 degrees about x points the beak forward and a
    // little down.
    static constexpr Piece Pieces[] = {{Ball, Feathers, {0, 0.17f, 0}, {0.26f, 0.36f, 0.24f}},
                                       {Ball, 0xC9A883, {0, 0.15f, 0.05f}, {0.18f, 0.26f, 0.18f}},
                                       {Ball, Feathers, {0, 0.34f, 0.01f}, {0.26f, 0.2f, 0.22f}},
                                       {Cone, Feathers, {-0.09f, 0.4f, 0}, {0.08f, 0.1f, 0.06f}, {0, 0, 22}},
                                       {Cone, Feathers, {0.09f, 0.4f, 0}, {0.08f, 0.1f, 0.06f}, {0, 0, -22}},
                                       {Ball, Flame, {-0.06f, 0.35f, 0.1f}, {0.09f, 0.09f, 0.05f}, Vec3(0.0f), Glows},
                                       {Ball, Flame, {0.06f, 0.35f, 0.1f}, {0.09f, 0.09f, 0.05f}, Vec3(0.0f), Glows},
                                       {Ball, Iron, {-0.06f, 0.35f, 0.125f}, {0.04f, 0.05f, 0.03f}},
                                       {Ball, Iron, {0.06f, 0.35f, 0.125f}, {0.04f, 0.05f, 0.03f}},
                                       {Cone, Coral, {0, 0.31f, 0.1f}, {0.05f, 0.08f, 0.05f}, {110, 0, 0}}};
    return Pieces;
}

std::span<const Piece> Cushions()
{
    // The rugs span heights 0.01 to 0.04 and 0.03 to 0.05, so the upper one's top lies clear of
    // the lower one's and the two don't flicker.
    static constexpr Piece Pieces[] = {{Cube, 0x6D4A6E, {0, 0.025f, 0}, {2.1f, 0.03f, 1.5f}, {0, 8, 0}},
                                       {Cube, 0x8A5F86, {0, 0.04f, 0}, {1.7f, 0.02f, 1.1f}, {0, 8, 0}},
                                       {Ball, Coral, {-0.6f, 0.13f, -0.3f}, {0.62f, 0.24f, 0.6f}, {0, 20, 0}},
                                       {Ball, Flame, {0.1f, 0.13f, -0.45f}, {0.58f, 0.24f, 0.56f}},
                                       {Ball, Mint, {0.68f, 0.13f, 0.05f}, {0.6f, 0.24f, 0.58f}}};
    return Pieces;
}

std::span<const Piece> TeaThings()
{
    // Heights count from the surface below: the cups span 0 to 0.12. A turn of -52 degrees about z
    // leans the spout toward +x, away from the pot.
    static constexpr Piece Pieces[] = {{Ball, Coral, {0, 0.13f, 0}, {0.28f, 0.24f, 0.28f}, Vec3(0.0f), 0.6f},
                                       {Cylinder, Coral, {0.17f, 0.15f, 0}, {0.05f, 0.09f, 0.05f}, {0, 0, -52}},
                                       {Ball, Flame, {0, 0.27f, 0}, {0.06f, 0.06f, 0.06f}},
                                       {Cylinder, Cream, {-0.3f, 0.06f, 0.1f}, {0.12f, 0.06f, 0.12f}, Vec3(0.0f), 0.6f},
                                       {Cylinder, Mint, {0.36f, 0.06f, 0.12f}, {0.12f, 0.06f, 0.12f}, Vec3(0.0f), 0.6f}};
    return Pieces;
}

std::span<const Piece> Planter()
{
    static constexpr auto Pieces = []
    {
        constexpr uint32_t Petals[] = {Rose, Flame, Cream, Coral, 0xB9C6F2};
        // One box and five pairs of leaves and blossom make 11. The pairs take slots 1 + 2i and 2
        // + 2i, up to 9 and 10, so array size, loop bound and petal list must change together.
        std::array<Piece, 11> made{Piece{Cube, Wood, {0, 0.17f, 0}, {1, 0.34f, 0.4f}}};
        for (int i = 0; i < 5; ++i)
        {
            // x runs from -0.4 to 0.4 while z alternates. Each cone starts at 0.3, just below the
            // box's top at 0.34, and its tip at 0.6 meets the middle of its blossom.
            const float x = 0.2f * static_cast<float>(i) - 0.4f, z = i % 2 ? 0.08f : -0.07f;
            made[static_cast<size_t>(1 + 2 * i)] = {Cone, Leaf, {x, 0.3f, z}, {0.28f, 0.3f, 0.28f}};
            made[static_cast<size_t>(2 + 2 * i)] = {Ball, Petals[i], {x, 0.6f, z}, {0.16f, 0.13f, 0.16f}};
        }
        return made;
    }();
    return Pieces;
}

std::span<const Piece> Telescope()
{
    // The legs lean so that their tops meet at the ball: half a leg is 0.64 long, and 22 degrees
    // of tilt move the top by 0.24, from x = 0.24 to the middle. The last three cylinders share a
    // turn of 58 degrees and lie about on one slanted line, so move or turn them together.
    static constexpr Piece Pieces[] = {{Cylinder, DarkWood, {-0.24f, 0.6f, 0.14f}, {0.06f, 0.64f, 0.06f}, {-14, 0, -22}},
                                       {Cylinder, DarkWood, {0.24f, 0.6f, 0.14f}, {0.06f, 0.64f, 0.06f}, {-14, 0, 22}},
                                       {Cylinder, DarkWood, {0, 0.6f, -0.27f}, {0.06f, 0.64f, 0.06f}, {25, 0, 0}},
                                       {Ball, Iron, {0, 1.2f, 0}, {0.16f, 0.16f, 0.16f}},
                                       {Cylinder, 0xC9A227, {0, 1.36f, 0.08f}, {0.2f, 0.5f, 0.2f}, {58, 0, 0}, 0.7f},
                                       {Cylinder, Sky, {0, 1.63f, 0.5f}, {0.26f, 0.09f, 0.26f}, {58, 0, 0}, 0.7f},
                                       {Cylinder, Iron, {0, 1.08f, -0.37f}, {0.11f, 0.09f, 0.11f}, {58, 0, 0}}};
    return Pieces;
}

std::span<const Piece> Stall()
{
    static constexpr auto Pieces = []
    {
        // Eight fixed pieces, then nine awning strips in slots 8 to 16. The rear posts end at 2.5
        // and the front ones at 2.2, to suit the awning's slope.
        std::array<Piece, 17> made{Piece{Cube, Wood, {0, 0.5f, 0.2f}, {2.8f, 1, 0.7f}},
                                   {Cube, 0x8A6244, {0, 1.02f, 0.22f}, {3, 0.07f, 0.9f}},
                                   {Cube, DarkWood, {-1.4f, 1.25f, -0.5f}, {0.1f, 2.5f, 0.1f}},
                                   {Cube, DarkWood, {1.4f, 1.25f, -0.5f}, {0.1f, 2.5f, 0.1f}},
                                   {Cube, DarkWood, {-1.4f, 1.1f, 0.6f}, {0.1f, 2.2f, 0.1f}},
                                   {Cube, DarkWood, {1.4f, 1.1f, 0.6f}, {0.1f, 2.2f, 0.1f}},
                                   {Cube, Flame, {-0.8f, 1.98f, 0.1f}, {0.2f, 0.26f, 0.2f}, Vec3(0.0f), Glows},
                                   {Cube, Flame, {0.8f, 1.98f, 0.1f}, {0.2f, 0.26f, 0.2f}, Vec3(0.0f), Glows}};
        // Strips 0.36 wide stand 0.36 apart, from x = -1.44 to 1.44, so they meet without gaps. As
        // their number is odd, both outer ones are coral. The turn of 14 degrees lowers the edge
        // toward +z.
        for (int i = 0; i < 9; ++i)
            made[static_cast<size_t>(8 + i)] = {Cube,
                                                i % 2 ? Cream : Coral,
                                                {0.36f * static_cast<float>(i) - 1.44f, 2.42f, 0.1f},
                                                {0.36f, 0.07f, 1.7f},
                                                {14, 0, 0}};
        return made;
    }();
    return Pieces;
}

std::span<const Piece> Barrel()
{
    // A y scale of 0.42 centred at 0.42 spans 0 to 0.84, as a cylinder is 2 high. The hoops are
    // 0.03 wider than the wood, so they stand out by 0.015.
    static constexpr Piece Pieces[] = {{Cylinder, Wood, {0, 0.42f, 0}, {0.62f, 0.42f, 0.62f}},
                                       {Cylinder, Iron, {0, 0.2f, 0}, {0.65f, 0.03f, 0.65f}},
                                       {Cylinder, Iron, {0, 0.64f, 0}, {0.65f, 0.03f, 0.65f}}};
    return Pieces;
}

std::span<const Piece> Parcels()
{
    // A ribbon is a thin box 0.02 larger than its parcel, so it shows by 0.01 on each side, and
    // must keep the parcel's position and turn. The second parcel starts at 0.57 - 0.13 = 0.44,
    // the top of the first.
    static constexpr Piece Pieces[] = {{Cube, 0xB98B5A, {0, 0.22f, 0}, {0.7f, 0.44f, 0.5f}},
                                       {Cube, Coral, {0, 0.22f, 0}, {0.72f, 0.46f, 0.07f}},
                                       {Cube, 0xC9A06E, {0.08f, 0.57f, 0.02f}, {0.45f, 0.26f, 0.36f}, {0, 22, 0}},
                                       {Cube, Sky, {0.08f, 0.57f, 0.02f}, {0.47f, 0.28f, 0.06f}, {0, 22, 0}},
                                       {Cube, 0xA87C4E, {0.62f, 0.15f, 0.1f}, {0.4f, 0.3f, 0.4f}, {0, -16, 0}}};
    return Pieces;
}

std::span<const Piece> Books()
{
    // Each book starts where the one below ends, at 0, 0.1 and 0.18, so a new thickness moves
    // those above.
    static constexpr Piece Pieces[] = {{Cube, Sky, {0, 0.05f, 0}, {0.42f, 0.1f, 0.3f}, {0, 10, 0}},
                                       {Cube, Coral, {0.02f, 0.14f, 0}, {0.38f, 0.08f, 0.28f}, {0, -8, 0}},
                                       {Cube, Flame, {-0.01f, 0.22f, 0.01f}, {0.34f, 0.08f, 0.26f}, {0, 24, 0}}};
    return Pieces;
}

std::span<const Piece> TeaTable()
{
    // The cup's bottom, 0.83 - 0.06 = 0.77, is the height of the table's top. The stools' legs end
    // at 0.4, where the seats begin.
    static constexpr Piece Pieces[] = {{Cylinder, 0x9A6E4C, {0, 0.74f, 0}, {0.9f, 0.03f, 0.9f}, Vec3(0.0f), 0.4f},
                                       {Cylinder, Iron, {0, 0.37f, 0}, {0.08f, 0.37f, 0.08f}},
                                       {Cylinder, Iron, {0, 0.03f, 0}, {0.5f, 0.03f, 0.5f}},
                                       {Cylinder, Rose, {-0.8f, 0.45f, 0.1f}, {0.42f, 0.05f, 0.42f}},
                                       {Cylinder, Iron, {-0.8f, 0.2f, 0.1f}, {0.06f, 0.2f, 0.06f}},
                                       {Cylinder, Mint, {0.8f, 0.45f, -0.1f}, {0.42f, 0.05f, 0.42f}},
                                       {Cylinder, Iron, {0.8f, 0.2f, -0.1f}, {0.06f, 0.2f, 0.06f}},
                                       {Cylinder, Cream, {0.16f, 0.83f, 0.12f}, {0.12f, 0.06f, 0.12f}, Vec3(0.0f), 0.6f},
                                       {Ball, Flame, {-0.12f, 0.86f, -0.05f}, {0.1f, 0.14f, 0.1f}, Vec3(0.0f), Glows}};
    return Pieces;
}

void AddSolids(Object& world, std::span<const Spot> spots)
{
    // Solid is a full size and Position the foot, so the box is raised by half its height. A zero
    // size means no box.
    for (const Spot& spot : spots)
        if (spot.Solid != Zero)
            Solids::Box(world, "Prop", spot.Position + Up * (spot.Solid.y / 2), spot.Solid, AngleAxis(spot.Heading, Up));
}

void AddLooks(Scenery& scenery, std::span<const Spot> spots)
{
    for (const Spot& spot : spots)
        scenery.Add(spot.Look(), spot.Position, spot.Heading);
}

void AddLights(Object& world, std::span<const Spot> spots)
{
    std::vector<Vec3> lanterns;
    for (const Spot& spot : spots)
    {
        // Zero stands for no light; any other value is passed on as the light's range, at a fixed
        // intensity.
        if (spot.Light == 0.0f)
            continue;
        lanterns.push_back(spot.Position + Up * 1.9f);
        Lamps::AddLight(world, "Lantern", lanterns.back(), Lamps::Warm, spot.Light, 2.4f);
    }
    // One call for all lanterns, once the loop has gathered them; with no lit spot the list is
    // empty.
    Halo::Add(world, lanterns, 3.4f, Lamps::Warm.WithAlpha(0.34f));
}

}
