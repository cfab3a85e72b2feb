/*
 * Gives props their decorative parts and says where lights shine. The parts are constant tables of
 * pieces measured from the prop's own origin. AddProps and Lamps walk the same list of props for a
 * seed: the first picks a table by kind and has the Scenery place, turn and scale it, the second
 * collects the spots at glowing pieces. Those spots repeat numbers from the tables here and from
 * AddBuilding, so moving a lamp or window means changing both.
 */
#include "games/survival/forest/ForestColors.h"
#include "games/survival/forest/looks/ForestLooks.h"

// What props have besides their solid parts.
namespace Zuvo::Games::Survival
{

using namespace Platform;
using namespace ForestColors;
using enum Platform::Shape;

namespace
{

constexpr uint32_t Rubber = 0x1C1C1F, Pane = 0x26323A, Iron = 0x2B2B2E, Moss = 0x3E5A48, TentLight = 0x9A6232;

constexpr Piece MossyRock[] = {{Ball, Moss, {0.08f, 0.58f, 0.02f}, {1.05f, 0.6f, 0.85f}}};
// Shape::Roof is written out in these tables because ForestColors has a Roof as well. The glowing
// wedges reach x = 1.32, just past the canvas at 1.3, so they show at both ends.
constexpr Piece CampTent[] = {
    {Platform::Shape::Roof, Rgb(Canvas), {0, 0, 0}, {2.6f, 1.75f, 2.3f}},
    {Platform::Shape::Roof, TentLight, {1.29f, 0, 0}, {0.06f, 1.3f, 1.2f}, {}, Glows},
    {Platform::Shape::Roof, TentLight, {-1.29f, 0, 0}, {0.06f, 1.3f, 1.2f}, {}, Glows},
    {Cylinder, Rgb(Wood), {0, 1.75f, 0}, {0.06f, 1.55f, 0.06f}, {0, 0, 90}},
    {Cube, 0x8A5A3A, {0, 0.02f, 1.5f}, {1.7f, 0.03f, 0.7f}},
};
// Lamps puts a shine in front of the glowing pane, at a height of 6.8 and z = 1.81.
constexpr Piece RangerTower[] = {
    {Cube, Rgb(WoodDark), {0, 5.75f, 0}, {4.6f, 0.14f, 4.6f}},
    {Cube, Rgb(Wood), {0, 6.4f, 2.2f}, {4.6f, 0.1f, 0.08f}},
    {Cube, Rgb(Wood), {0, 6.4f, -2.2f}, {4.6f, 0.1f, 0.08f}},
    {Cube, Rgb(Wood), {2.2f, 6.4f, 0}, {0.08f, 0.1f, 4.6f}},
    {Cube, Rgb(Wood), {-2.2f, 6.4f, 0}, {0.08f, 0.1f, 4.6f}},
    {Platform::Shape::Roof, Rgb(ForestColors::Roof), {0, 7.4f, 0}, {4.4f, 1.3f, 4.4f}},
    {Cube, 0xF2B33D, {0, 6.8f, 1.81f}, {1.4f, 0.6f, 0.04f}, {}, Glows},
    {Cube, Rgb(WoodDark), {0, 3, 1.4f}, {0.1f, 4.2f, 0.1f}, {0, 0, 40}},
    {Cube, Rgb(WoodDark), {0, 3, -1.4f}, {0.1f, 4.2f, 0.1f}, {0, 0, -40}},
    {Cube, Rgb(WoodDark), {1.4f, 3, 0}, {0.1f, 4.2f, 0.1f}, {40, 0, 0}},
    {Cube, Rgb(WoodDark), {-1.4f, 3, 0}, {0.1f, 4.2f, 0.1f}, {-40, 0, 0}},
};
// Three wheels stand upright, turned by 90 degrees. The fourth lies almost flat at 20, lower and
// further out, like one that has come off.
constexpr Piece RustyTruck[] = {
    {Cube, Pane, {0, 2.2f, 2.52f}, {1.9f, 0.8f, 0.06f}},
    {Cube, Pane, {0, 2.2f, 1.6f}, {2.24f, 0.7f, 1.2f}},
    {Cube, Rubber, {0, 0.85f, 2.78f}, {2.2f, 0.5f, 0.1f}},
    {Cylinder, 0xC9C4A8, {0.8f, 1.3f, 2.74f}, {0.36f, 0.04f, 0.36f}, {90, 0, 0}},
    {Cylinder, 0x3A3A3A, {-0.8f, 1.3f, 2.74f}, {0.36f, 0.04f, 0.36f}, {90, 0, 0}},
    {Cube, Rgb(WoodDark), {0, 1.93f, -1.2f}, {2.1f, 0.06f, 2.8f}},
    {Cylinder, Rubber, {1.15f, 0.45f, 1.7f}, {0.95f, 0.14f, 0.95f}, {0, 0, 90}},
    {Cylinder, Rubber, {-1.15f, 0.45f, 1.7f}, {0.95f, 0.14f, 0.95f}, {0, 0, 90}},
    {Cylinder, Rubber, {1.15f, 0.45f, -1.7f}, {0.95f, 0.14f, 0.95f}, {0, 0, 90}},
    {Cylinder, Rubber, {-1.3f, 0.2f, -1.9f}, {0.95f, 0.14f, 0.95f}, {0, 0, 20}},
    {Ball, Moss, {0.3f, 1.9f, -1.8f}, {1.2f, 0.4f, 1.3f}},
};
// The body leans by 6 degrees, so the wheels are turned by 96 and body pieces shift sideways with
// their height, around a pivot at 1.5. At 2.05 the shift is -0.55 * tan 6 = -0.057, and at 1.3 it
// is 0.02. A body piece moved up or down needs a new x too.
constexpr Piece OldBus[] = {
    {Cube, Pane, {-0.057f, 2.05f, 0}, {2.86f, 0.75f, 8.6f}, {0, 0, 6}},
    {Cube, Pane, {-0.047f, 1.95f, 5.02f}, {2.3f, 0.9f, 0.06f}, {0, 0, 6}},
    {Cube, 0xE8DFC8, {0.02f, 1.3f, 0}, {2.84f, 0.16f, 10.04f}, {0, 0, 6}},
    {Cube, 0xB0893C, {-0.057f, 2.05f, 2.2f}, {2.88f, 0.8f, 0.16f}, {0, 0, 6}},
    {Cube, 0xB0893C, {-0.057f, 2.05f, 0}, {2.88f, 0.8f, 0.16f}, {0, 0, 6}},
    {Cube, 0xB0893C, {-0.057f, 2.05f, -2.2f}, {2.88f, 0.8f, 0.16f}, {0, 0, 6}},
    {Cylinder, Rubber, {1.35f, 0.5f, 3}, {1, 0.14f, 1}, {0, 0, 96}},
    {Cylinder, Rubber, {1.35f, 0.5f, -3}, {1, 0.14f, 1}, {0, 0, 96}},
    {Cylinder, Rubber, {-1.35f, 0.35f, 3}, {1, 0.14f, 1}, {0, 0, 96}},
    {Ball, Moss, {-0.5f, 2.75f, -3.4f}, {1.8f, 0.4f, 2.2f}},
};
// The bars are 0.4 apart and end 0.2 before the rails do, so pieces of fence set 2 metres apart in
// a row keep the same gap across the joint.
constexpr Piece IronFence[] = {
    {Cube, Iron, {0, 0.25f, 0}, {0.06f, 0.07f, 2}},
    {Cube, Iron, {0, 0.95f, 0}, {0.06f, 0.07f, 2}},
    {Cube, Iron, {0, 0.6f, -0.8f}, {0.05f, 1.2f, 0.05f}},
    {Cube, Iron, {0, 0.6f, -0.4f}, {0.05f, 1.2f, 0.05f}},
    {Cube, Iron, {0, 0.6f, 0}, {0.05f, 1.2f, 0.05f}},
    {Cube, Iron, {0, 0.6f, 0.4f}, {0.05f, 1.2f, 0.05f}},
    {Cube, Iron, {0, 0.6f, 0.8f}, {0.05f, 1.2f, 0.05f}},
};
constexpr Piece StreetLamp[] = {
    {Ball, Rgb(Lantern), {0, 3.1f, 0}, Vec3(0.35f), {}, Glows},
    {Cone, Iron, {0, 3.22f, 0}, {0.6f, 0.25f, 0.6f}},
};
// The wedge's ridge runs along x, so a quarter turn lays it from front to back and makes 7.6 its
// length along z.
constexpr Piece OldChapel[] = {
    {Cone, 0x2B2140, {0, 4, -2}, {2.4f, 4, 2.4f}},
    {Platform::Shape::Roof, 0x2B2140, {0, 4, 0}, {7.6f, 2, 5.7f}, {0, 90, 0}},
    {Cube, 0x8EF0B0, {0, 2.2f, 3.52f}, {1, 1.6f, 0.05f}, {}, Glows},
    {Cube, Rgb(StoneDark), {0, 3.15f, 3.55f}, {1.5f, 0.25f, 0.16f}},
    {Cube, Rgb(StoneDark), {0.65f, 2.1f, 3.55f}, {0.2f, 2, 0.16f}},
    {Cube, Rgb(StoneDark), {-0.65f, 2.1f, 3.55f}, {0.2f, 2, 0.16f}},
};
constexpr Piece TornTent[] = {
    {Cylinder, Rgb(Wood), {0.8f, 0.6f, 0}, {0.08f, 0.6f, 0.08f}},
    {Cube, 0x8F8470, {0, 0.55f, 0}, {2.2f, 0.05f, 1.8f}, {0, 0, 28}},
    {Cube, 0x7A705E, {-0.7f, 0.25f, 0.5f}, {0.9f, 0.04f, 0.9f}, {12, 30, -8}},
};
// The seven stones stand on a circle of radius 0.8, a seventh of a turn apart: the second is at
// 0.8 * cos 51.4 = 0.5 and 0.8 * sin 51.4 = 0.63.
constexpr Piece ColdFire[] = {
    {Cylinder, Rgb(Coal), {0, 0.08f, 0}, {0.5f, 0.05f, 0.5f}, {0, 0, 90}},
    {Cylinder, 0x55524E, {0, 0.03f, 0}, {1.2f, 0.01f, 1.2f}},
    {Ball, Rgb(StoneDark), {0.8f, 0.12f, 0}, {0.35f, 0.22f, 0.3f}},
    {Ball, Rgb(StoneDark), {0.5f, 0.12f, 0.63f}, {0.35f, 0.22f, 0.3f}},
    {Ball, Rgb(StoneDark), {-0.18f, 0.12f, 0.78f}, {0.35f, 0.22f, 0.3f}},
    {Ball, Rgb(StoneDark), {-0.72f, 0.12f, 0.35f}, {0.35f, 0.22f, 0.3f}},
    {Ball, Rgb(StoneDark), {-0.72f, 0.12f, -0.35f}, {0.35f, 0.22f, 0.3f}},
    {Ball, Rgb(StoneDark), {-0.18f, 0.12f, -0.78f}, {0.35f, 0.22f, 0.3f}},
    {Ball, Rgb(StoneDark), {0.5f, 0.12f, -0.63f}, {0.35f, 0.22f, 0.3f}},
};
constexpr Piece CoalCart[] = {
    {Ball, Rgb(Coal), {0, 0.98f, 0}, {1.2f, 0.35f, 1.9f}},
    {Cylinder, Rgb(StoneDark), {0.75f, 0.32f, -0.7f}, {0.6f, 0.05f, 0.6f}, {0, 0, 90}},
    {Cylinder, Rgb(StoneDark), {0.75f, 0.32f, 0.7f}, {0.6f, 0.05f, 0.6f}, {0, 0, 90}},
    {Cylinder, Rgb(StoneDark), {-0.75f, 0.32f, -0.7f}, {0.6f, 0.05f, 0.6f}, {0, 0, 90}},
    {Cylinder, Rgb(StoneDark), {-0.75f, 0.32f, 0.7f}, {0.6f, 0.05f, 0.6f}, {0, 0, 90}},
};

// The spans look into constant tables that live as long as the program, so callers may keep them.
// As the switch has no default, compilers that check enums can point out a new kind that is not
// handled.
std::span<const Piece> ModelOf(PropKind kind)
{
    switch (kind)
    {
    case PropKind::Rock: return MossyRock;
    case PropKind::Tent: return CampTent;
    case PropKind::Tower: return RangerTower;
    case PropKind::Truck: return RustyTruck;
    case PropKind::Bus: return OldBus;
    case PropKind::Fence: return IronFence;
    case PropKind::Lamppost: return StreetLamp;
    case PropKind::Chapel: return OldChapel;
    case PropKind::RuinedTent: return TornTent;
    case PropKind::OldFireRing: return ColdFire;
    case PropKind::Cart: return CoalCart;
    // Trees get their look from TreeModels through AddTrees; the other two kinds add no pieces
    // here.
    case PropKind::PineTree:
    case PropKind::DeadTree:
    case PropKind::Gravestone:
    case PropKind::Mound: break;
    }
    return {};
}

}

void ForestLooks::AddProps(Scenery& scenery, uint64_t seed)
{
    for (const PropSpec& prop : SurvivalLayout::Props(seed))
        scenery.Add(ModelOf(prop.Kind), prop.Position, prop.Yaw, prop.Scale);
}

std::vector<Vec3> ForestLooks::Lamps(uint64_t seed)
{
    std::vector<Vec3> lamps;
    // A lamppost shines from the middle of StreetLamp's ball, at 3.1. A tower's offset is turned
    // with the tower and ends 0.19 in front of its pane.
    for (const PropSpec& prop : SurvivalLayout::Props(seed))
        if (prop.Kind == PropKind::Lamppost)
            lamps.push_back(prop.Position + Up * 3.1f);
        else if (prop.Kind == PropKind::Tower)
            lamps.push_back(prop.Position + AngleAxis(prop.Yaw, Up) * Vec3(0, 6.8f, 2));
    // Cabins get one shine for each side window, at the height of the pane. It lies 0.3 outside
    // half the width, and the pane 0.13, so the shine floats 0.17 in front of it.
    for (const BuildingSpec& house : SurvivalLayout::Buildings())
        if (house.Kind == BuildingKind::Cabin || house.Kind == BuildingKind::BigCabin)
            for (const float side : {-1.0f, 1.0f})
                lamps.push_back(house.Local(side * (house.Width / 2 + 0.3f), 0) + Up * (0.55f * house.Height));
    return lamps;
}

}
