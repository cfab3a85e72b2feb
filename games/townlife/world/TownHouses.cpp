/*
 * Puts together the town's buildings from simple shapes and adds them to a Scenery, which the
 * caller has to finish. Walls and counters come from the solids of TownLayout by way of Look, so
 * what is seen matches the layout. Doors, windows, roofs and signs are lists of pieces in a
 * building's own space, laid in place by a position and, where needed, a heading. Change a
 * building's place in the layout, not here, and the details follow it.
 */
#include "games/townlife/world/TownHouses.h"

#include "games/townlife/logic/TownLayout.h"
#include "platform/scenery/Props.h"

namespace Zuvo::Games::TownLife
{

using namespace Platform;
using namespace Logic;
using namespace TownLayout;

namespace
{

using enum Shape;

constexpr uint32_t Stone = 0x2B2733, Wood = 0x6B4A33, Cream = 0xF0E3CE, Flame = 0xFFC857, Rose = 0xE57F9A,
                   Iron = 0x1F1C24, Leaf = 0x4B8262;

// A solid's centre lies on the ground but a cube's in its middle, hence the lift by half the
// height: a solid 3 high gets its cube at 1.5.
Piece Look(const TownSolid& solid, uint32_t tint)
{
    return {Cube, tint, solid.Center + Up * (solid.Height / 2), {solid.SizeX, solid.Height, solid.SizeZ}};
}

/// Stripes of cloth between two heights, along x, falling towards +z.
void AddAwning(Scenery& scenery, const Vec3& middle, float heading, float width, float depth, uint32_t tint)
{
    // Stripes are about 0.5 wide, then stretched to fill the width exactly: 2.2 gives 4 stripes of
    // 0.55. A width under 0.25 rounds to none, and nothing is added.
    const int stripes = RoundToInt(width / 0.5f);
    const float each = width / static_cast<float>(stripes);
    for (int i = 0; i < stripes; ++i)
    {
        // The stripes are centred on `middle`: for a width of 2 they sit at -0.75, -0.25, 0.25 and
        // 0.75. Half the depth moves them forward, so the awning starts at the wall and hangs out
        // from it.
        const Piece stripe = {Cube,
                              i % 2 ? Cream : tint,
                              {each * (static_cast<float>(i) + 0.5f) - width / 2, 0, depth / 2},
                              {each, 0.07f, depth},
                              {16, 0, 0}};
        scenery.Add(std::span(&stripe, 1), middle, heading);
    }
}

}

// `house` picks the paint and the place, and has to lie between 0 and Doors - 1.
void AddHouse(Scenery& scenery, int house)
{
    struct Paint
    {
        uint32_t Walls, Roof, Door;
    };
    // One row per house. A house without a row of its own would get zeros, which is black for
    // walls, roof and door.
    constexpr Paint Paints[Doors] = {{0xC98B6B, 0x6E3F4E, 0x3E5A7A}, {0x8FA6C9, 0x4A4468, 0xC9566B},
                                     {0xB7C98F, 0x5E4A3E, 0x8C5A3C}, {0xD9B36C, 0x7A4638, 0x3F7358},
                                     {0xA98FC9, 0x46406A, 0xE8A33D}, {0xC98FA4, 0x54405E, 0x4A7C8C}};
    const Paint& paint = Paints[house];
    const Vec3 middle = HouseCenter(house);
    // The lists below have their front at +z. Half a turn points it to -z for houses 0 to 2; the
    // others keep it.
    const float heading = house < 3 ? 180.0f : 0.0f;    // the front looks at the street
    // Takes no heading: a box looks the same after half a turn.
    scenery.Add(Look(HouseBox(house), paint.Walls));

    // Heights are middles, so neighbours have to be worked out: the chimney at 5.6 is 2.2 high and
    // reaches 6.7, and its cap starts at 6.66 to close over it. In the same way the dormer's front
    // lies at 2.8 and its window reaches 2.84, just far enough to be seen.
    const Piece body[] = {{Cube, 0x8B8496, {0, 0.2f, 0}, {7.2f, 0.4f, 6.2f}},
                          {Cube, paint.Roof, {0, 3.68f, 0}, {7.6f, 0.18f, 6.7f}},
                          {Roof, paint.Roof, {0, 3.76f, 0}, {8, 2.5f, 7.1f}},
                          {Cube, 0x7A6A66, {2, 5.6f, -1}, {0.7f, 2.2f, 0.7f}},
                          {Cube, Stone, {2, 6.72f, -1}, {0.86f, 0.12f, 0.86f}},
                          // A dormer in the roof
                          {Cube, paint.Walls, {-1.5f, 4.5f, 2.0f}, {1.3f, 1.2f, 1.6f}},
                          {Cube, Flame, {-1.5f, 4.6f, 2.82f}, {0.6f, 0.6f, 0.04f}, Zero, Glows},
                          {Cone, paint.Roof, {-1.5f, 5.05f, 2.0f}, {2.3f, 0.9f, 2.3f}}};
    scenery.Add(body, middle, heading);

    // The layers step forward so that no two faces share a plane, which would flicker: the frame
    // ends at 3.05 and the door at 3.08.
    const Piece door[] = {{Cube, Cream, {0, 1.1f, 3.0f}, {1.4f, 2.3f, 0.1f}},
                          {Cube, paint.Door, {0, 1.05f, 3.05f}, {1.1f, 2.1f, 0.06f}},
                          {Ball, 0xC9A227, {0.38f, 1.0f, 3.1f}, {0.1f, 0.1f, 0.1f}, Zero, 0.7f},
                          {Cube, Flame, {0, 2.5f, 3.06f}, {0.5f, 0.3f, 0.07f}},
                          {Cube, 0x8B8496, {0, 0.08f, 3.5f}, {1.8f, 0.16f, 0.9f}},
                          {Cube, 0xC9566B, {0, 0.17f, 3.6f}, {1, 0.03f, 0.5f}},
                          {Cube, Flame, {-0.95f, 2.0f, 3.16f}, {0.2f, 0.28f, 0.2f}, Zero, Glows},
                          {Cone, Iron, {-0.95f, 2.14f, 3.16f}, {0.34f, 0.16f, 0.34f}},
                          {Sphere, 0xE8772E, {0.9f, 0.25f, 3.5f}, {0.5f, 0.42f, 0.5f}},
                          {Cylinder, Leaf, {0.9f, 0.48f, 3.5f}, {0.06f, 0.05f, 0.06f}}};
    scenery.Add(door, middle, heading);
    // The awning takes a place in the town, so its offset from the house has to be turned by hand:
    // with a heading of 180, z = 3 becomes -3.
    AddAwning(scenery, middle + AngleAxis(heading, Up) * Vec3(0, 2.95f, 3), heading, 2, 0.9f, paint.Door);

    // Built around x = 0 to be used twice. The pane ends at 3.075 and the bars at 3.1, so they
    // show in front of it. The shutters begin at 0.62, just beside the frame's edge at 0.6.
    const Piece window[] = {{Cube, Cream, {0, 1.9f, 3.0f}, {1.2f, 1.1f, 0.1f}},
                            {Cube, 0xFFD27A, {0, 1.9f, 3.05f}, {1, 0.9f, 0.05f}, Zero, Glows},
                            {Cube, Cream, {0, 1.9f, 3.08f}, {0.06f, 0.9f, 0.04f}},
                            {Cube, Cream, {0, 1.9f, 3.08f}, {1, 0.06f, 0.04f}},
                            {Cube, paint.Door, {-0.82f, 1.9f, 3.04f}, {0.4f, 1.1f, 0.08f}},
                            {Cube, paint.Door, {0.82f, 1.9f, 3.04f}, {0.4f, 1.1f, 0.08f}},
                            {Cube, Wood, {0, 1.28f, 3.2f}, {1.2f, 0.22f, 0.3f}},
                            {Ball, Leaf, {-0.3f, 1.42f, 3.2f}, {0.5f, 0.26f, 0.3f}},
                            {Ball, Leaf, {0.3f, 1.42f, 3.2f}, {0.5f, 0.26f, 0.3f}},
                            {Ball, Rose, {-0.35f, 1.54f, 3.26f}, {0.13f, 0.12f, 0.12f}},
                            {Ball, Flame, {-0.02f, 1.52f, 3.28f}, {0.13f, 0.12f, 0.12f}},
                            {Ball, Rose, {0.32f, 1.55f, 3.24f}, {0.13f, 0.12f, 0.12f}}};
    // The shutters reach 1.02 from a window's middle, so at 2.2 they stop 1.18 from the middle of
    // the house, clear of the door frame at 0.7. Moving the windows inwards uses up that gap.
    for (const float x : {-2.2f, 2.2f})
        scenery.Add(window, middle + AngleAxis(heading, Up) * Vec3(x, 0, 0), heading);
}

void AddKiosk(Scenery& scenery)
{
    // Only the walls come from the layout. The pieces below are placed around `PostKiosk`, so box
    // and kiosk have to move together.
    scenery.Add(Look(KioskBox(), 0x4C7199));
    // The front looks towards +x and is built up in that direction: the dark opening ends at
    // 0.735, the glow within it at 0.755, and the counter sticks out to 1.05. The envelope's seal
    // is a square turned by 45 degrees about x, which makes it a diamond from the front.
    constexpr Piece Kiosk[] = {{Cube, 0xE8A33D, {-0.2f, 2.55f, 0}, {2.8f, 0.25f, 3.6f}},
                               {Cone, 0xC98328, {-0.3f, 2.65f, 0}, {3.4f, 1.1f, 3.8f}, {0, 18, 0}},
                               {Cube, 0x26384C, {0.71f, 1.4f, 0}, {0.05f, 0.9f, 2}},
                               {Cube, Flame, {0.73f, 1.5f, 0}, {0.05f, 0.5f, 1.7f}, Vec3(0.0f), Glows},
                               {Cube, Wood, {0.85f, 0.92f, 0}, {0.4f, 0.08f, 2.3f}},
                               // An envelope over the counter
                               {Cube, Cream, {0.78f, 2.16f, 0}, {0.06f, 0.5f, 0.8f}},
                               {Cube, 0xC23B3B, {0.82f, 2.2f, 0}, {0.04f, 0.16f, 0.16f}, {45, 0, 0}},
                               {Cube, 0xC23B3B, {0.9f, 0.55f, 1.2f}, {0.45f, 1.1f, 0.45f}},
                               {Cube, Cream, {1.13f, 0.85f, 1.2f}, {0.02f, 0.06f, 0.3f}}};
    scenery.Add(Kiosk, PostKiosk);
}

void AddHomesArch(Scenery& scenery)
{
    // The pillars stand on both sides of the middle along z, and the beam below spans them.
    for (const int side : {-1, 1})
        scenery.Add(Look(ArchPillar(side), 0x7A6A86));
    // One passes through along x. Of the two glowing sheets the smaller is shifted by 0.05, so it
    // stands out on the +x side only, and from behind there is just the larger one.
    constexpr Piece Arch[] = {{Cube, 0x7A6A86, {0, 2.95f, 0}, {0.45f, 0.35f, 2.6f}},
                              {Roof, 0xC9566B, {0, 3.1f, 0}, {0.9f, 0.8f, 3.2f}, {0, 0, 0}},
                              {Cube, Rose, {0, 1.3f, 0}, {0.08f, 2.5f, 1.8f}, Vec3(0.0f), Glows},
                              {Cube, 0xF7B7C8, {0.05f, 1.35f, 0}, {0.06f, 1.7f, 1.1f}, Vec3(0.0f), Glows},
                              {Ball, Leaf, {0.2f, 2.7f, -1.1f}, {0.5f, 0.6f, 0.6f}},
                              {Ball, Leaf, {0.2f, 2.9f, 0.9f}, {0.5f, 0.5f, 0.8f}},
                              {Ball, Rose, {0.42f, 2.75f, -1}, {0.16f, 0.16f, 0.16f}},
                              {Ball, Cream, {0.42f, 2.95f, 0.8f}, {0.16f, 0.16f, 0.16f}},
                              {Ball, Rose, {0.42f, 2.85f, 1.15f}, {0.14f, 0.14f, 0.14f}}};
    scenery.Add(Arch, HomesArch);
}

// The awning and the hanging lamps belong to the roof as well, so whoever hides the roof hides
// everything overhead at once.
void AddCafeRoof(Scenery& scenery)
{
    // With a steaming cup for a sign
    constexpr Piece CafeRoof[] = {{Cube, 0x8E3B4A, {0, 3.35f, 0}, {9.8f, 0.3f, 13.4f}},
                                  {Cube, 0xA8505E, {0, 3.6f, 0}, {8.8f, 0.3f, 12.2f}},
                                  {Cylinder, Cream, {-4.2f, 4.2f, 0}, {1.1f, 0.45f, 1.1f}},
                                  {Cylinder, 0x6B3E26, {-4.2f, 4.63f, 0}, {0.9f, 0.04f, 0.9f}},
                                  {Cylinder, Cream, {-4.2f, 4.25f, 0.68f}, {0.5f, 0.08f, 0.5f}, {0, 0, 90}},
                                  {Ball, Flame, {-4.2f, 5.0f, -0.1f}, {0.3f, 0.34f, 0.3f}, Vec3(0.0f), Glows}};
    scenery.Add(CafeRoof, CafeCenter);
    // A heading of 270 turns the awning's slope from +z to -x, out over the café's open front. At
    // 13 wide it has 26 stripes.
    AddAwning(scenery, CafeCenter + Vec3(-4.6f, 3.15f, 0), 270, 13, 1.5f, Rose);
    for (const float z : {-4.5f, -1.5f, 1.5f, 4.5f})
    {
        const Piece lamp[] = {{Cylinder, Iron, {0, 3.0f, 0}, {0.03f, 0.25f, 0.03f}},
                              {Cone, 0x8E3B4A, {0, 2.6f, 0}, {0.6f, 0.3f, 0.6f}},
                              {Ball, Flame, {0, 2.58f, 0}, {0.2f, 0.2f, 0.2f}, Zero, Glows}};
        // The lamps hang in a row along z, 3 apart, one unit nearer the front than the café's
        // middle.
        scenery.Add(lamp, CafeCenter + Vec3(-1, 0, z));
    }
}

void AddCafe(Scenery& scenery)
{
    constexpr Piece Cafe[] = {{Cube, 0x7A5544, {0, 0.0f, 0}, {9, 0.06f, 12.6f}, Vec3(0.0f), 0.3f},
                              {Cube, Wood, {4.3f, 2.2f, 0}, {0.4f, 0.08f, 9}},
                              {Cube, 0xB98B6E, {4.43f, 0.55f, 0}, {0.06f, 1.1f, 12.3f}}};
    // In this list the back is at +x, where the shelf hangs; guests come in from -x.
    scenery.Add(Cafe, CafeCenter);
    for (const TownSolid& wall : CafeWalls())
        scenery.Add(Look(wall, 0xE2C9A8));
    scenery.Add(Look(CounterBox(), 0x7A5238));
    const TownSolid counter = CounterBox();
    // The board overhangs the counter by 0.1 on each side. It is 0.06 thick around 1.02, so its
    // upper face is at 1.05, where the tea things are put down.
    scenery.Add(Piece{Cube, 0x9A6E4C, counter.Center + Up * 1.02f, {counter.SizeX + 0.2f, 0.06f, counter.SizeZ + 0.2f}});
    scenery.Add(Props::TeaThings(), counter.Center + Vec3(-0.6f, 1.05f, 0), 0);
    // Spaced 0.6 apart from -3.9 to 3.9, so they are centred on the shelf, which is 9 long. Tints
    // repeat after three and heights after two, so the whole pattern repeats after six.
    for (int i = 0; i < 14; ++i)    // mugs and jars on the shelf
        scenery.Add(Piece{Cylinder,
                          i % 3 == 0   ? 0x94D2BDu
                          : i % 3 == 1 ? Cream
                                       : 0xE8A33Du,
                          CafeCenter + Vec3(4.3f, 2.36f, 0.6f * static_cast<float>(i) - 3.9f),
                          {0.2f, i % 2 ? 0.14f : 0.1f, 0.2f},
                          Zero,
                          0.5f});
    // Just past the ends of the floor, which reaches 6.3 to either side.
    for (const float z : {-6.9f, 6.9f})
        scenery.Add(Props::Planter(), CafeCenter + Vec3(-4.9f, 0, z), 0);

    // What each drink station offers, over its cupboard
    constexpr Piece Tops[CafeStations] = {{Sphere, 0xF0EDE6, {0, 0, 0}, {0.4f, 0.4f, 0.4f}, Vec3(0.0f), 0.4f},
                                          {Cylinder, 0x6B3E26, {0, 0, 0}, {0.45f, 0.25f, 0.45f}, Vec3(0.0f), 0.4f},
                                          {Cylinder, 0x7FA35A, {0, 0, 0}, {0.45f, 0.25f, 0.45f}, Vec3(0.0f), 0.4f},
                                          {Sphere, 0xFFF4D6, {0, 0, 0}, {0.4f, 0.4f, 0.4f}, Vec3(0.0f), 0.4f},
                                          {Sphere, 0xFFD9E8, {0, 0, 0}, {0.4f, 0.4f, 0.4f}, Vec3(0.0f), 0.4f},
                                          {Sphere, 0xB5651D, {0, 0, 0}, {0.4f, 0.4f, 0.4f}, Vec3(0.0f), 0.4f}};
    // The same index picks the cupboard, the station and the thing on top, so `Tops` has to keep
    // the stations' order; otherwise a cupboard shows what another one offers.
    for (int i = 0; i < CafeStations; ++i)
    {
        scenery.Add(Look(StationBox(i), 0x6B4A38));
        // A station's place is where it is used from; the cupboard's top lies 1.15 further towards
        // +x.
        const Vec3 top = Station(FirstCafeStation + i) + Vec3(1.15f, 0, 0);
        scenery.Add(Piece{Cube, 0x9A6E4C, top + Up * 1.02f, {0.8f, 0.06f, 1.3f}});
        // A ball 0.4 across with its middle at 1.25 rests on the board, whose upper face is at
        // 1.05.
        scenery.Add(std::span(&Tops[i], 1), top + Up * 1.25f);
    }
}

}
