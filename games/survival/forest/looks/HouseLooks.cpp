/*
 * Adds floors, door posts, windows, dens, the shrine, the camp's furniture and the radio mast to a
 * shared Scenery, and builds roofs as meshes of their own. Fixed models are constant tables of
 * pieces, while parts that depend on a house's measures are worked out in that house's frame.
 * MoveTo sets the frame for the pieces that follow, and functions that move the shared Scenery
 * return it to Zero, or the next models would land at the last house. HouseOf lets a den use the
 * same roof code as a building.
 */
#include "games/survival/forest/ForestColors.h"
#include "games/survival/forest/looks/ForestLooks.h"
#include "games/survival/logic/forest/ShrinePlan.h"
#include "platform/scenery/ZuvoMaterials.h"

// What people have built: the walls are solid and shown with everything that is, here is the rest.
namespace Zuvo::Games::Survival
{

using namespace Platform;
using namespace ForestColors;
using enum Platform::Shape;

namespace
{

constexpr uint32_t Firelight = 0xF2B33D, Mist = 0x7CFFB0, Iron = 0x2B2E2D, Steel = 0x6E7377;

/// Its colours depend on the scout.
void AddPennant(Scenery& scenery, const Color& scout)
{
    // Nearly half canvas, so the wide piece near the floor looks faded beside the flag, which
    // keeps the scout's full colour.
    const Color worn = Lerp(scout, Canvas, 0.45f);
    const Piece pieces[] = {
        {Cube, Rgb(worn), {0.4f, 0.1f, -0.612f}, {0.8f, 0.12f, 1.6f}},
        {Cube, 0xE6DFD0, {0.4f, 0.18f, -1.2f}, {0.55f, 0.08f, 0.3f}},
        {Cylinder, Rgb(WoodDark), {1.02f, 4.3f, 0}, {0.06f, 0.9f, 0.06f}},
        {Cube, Rgb(scout), {1.37f, 4.95f, 0}, {0.7f, 0.4f, 0.03f}},
    };
    scenery.Add(pieces, Mat4(1.0f));
}

constexpr Piece Bench[] = {
    {Cube, Rgb(WoodDark), {0, 1.03f, 0}, {2.4f, 0.08f, 1.15f}},
    {Cube, Rgb(LogEnd), {-0.55f, 1.1f, 0.1f}, {0.9f, 0.06f, 0.22f}, {0, 14, 0}},
    {Cube, Rgb(Metal), {0.25f, 1.1f, 0.25f}, {0.5f, 0.03f, 0.14f}, {0, -30, 0}},
    {Cube, Rgb(Wood), {0.5f, 1.1f, 0.1f}, {0.2f, 0.05f, 0.07f}, {0, -30, 0}},
    {Cube, 0x4A5058, {0.9f, 1.17f, -0.2f}, {0.26f, 0.22f, 0.34f}},
    {Cube, Rgb(Metal), {0.9f, 1.32f, -0.2f}, {0.34f, 0.08f, 0.12f}},
    {Cube, 0xB23A2E, {-0.8f, 1.17f, -0.3f}, {0.42f, 0.2f, 0.24f}},
    {Cube, Rgb(WoodDark), {0, 0.5f, 0}, {2.22f, 0.1f, 1.02f}},
    {Cube, Rgb(LogEnd), {0, 0.76f, 0.505f}, {0.7f, 0.2f, 0.02f}},
    {Cube, Rgb(LogEnd), {0, 0.76f, -0.505f}, {0.7f, 0.2f, 0.02f}},
};
constexpr Piece Chest[] = {
    {Cube, Rgb(WoodDark), {0, 0.94f, 0}, {1.48f, 0.14f, 0.98f}},
    {Cube, Rgb(Metal), {-0.45f, 0.5f, 0}, {0.1f, 1.04f, 0.94f}},
    {Cube, Rgb(Metal), {0.45f, 0.5f, 0}, {0.1f, 1.04f, 0.94f}},
    {Cube, Rgb(Gold), {0, 0.72f, 0.47f}, {0.2f, 0.22f, 0.06f}},
};
constexpr Piece GrinderParts[] = {
    {Cylinder, Rgb(Rust), {0, 1.2f, 0}, {0.8f, 0.45f, 0.8f}, {0, 0, 90}},
    {Cube, Rgb(Metal), {0, 1.62f, 0}, {0.7f, 0.25f, 0.6f}, {8, 0, 0}},
    {Cylinder, Rgb(StoneDark), {0.62f, 1.2f, 0}, {0.08f, 0.25f, 0.08f}, {0, 0, 90}},
    {Cylinder, Rgb(Wood), {0.86f, 1.38f, 0}, {0.07f, 0.18f, 0.07f}},
    {Cube, Rgb(StoneDark), {0, 0.2f, 0.62f}, {0.7f, 0.4f, 0.4f}},
};
// The braces lean in opposite directions on opposite sides, and the highest pair reverses the
// lowest, which makes them zigzag. The last three pieces stand beside the mast, not on it.
constexpr Piece Mast[] = {
    {Cylinder, Steel, {0, 2.5f, 1}, {0.1f, 1.6f, 0.1f}, {0, 0, 40}},
    {Cylinder, Steel, {0, 2.5f, -1}, {0.1f, 1.6f, 0.1f}, {0, 0, -40}},
    {Cylinder, Steel, {1, 5, 0}, {0.1f, 1.6f, 0.1f}, {40, 0, 0}},
    {Cylinder, Steel, {-1, 5, 0}, {0.1f, 1.6f, 0.1f}, {-40, 0, 0}},
    {Cylinder, Steel, {0, 7.5f, 1}, {0.1f, 1.6f, 0.1f}, {0, 0, -40}},
    {Cylinder, Steel, {0, 7.5f, -1}, {0.1f, 1.6f, 0.1f}, {0, 0, 40}},
    {Cube, Steel, {0, 9.9f, 0}, {2.3f, 0.12f, 2.3f}},
    {Cylinder, 0xC9C4B8, {-1.3f, 7.2f, 0}, {1.3f, 0.08f, 1.3f}, {0, 0, 70}},
    {Cube, 0x39434B, {-3, 2.08f, -2.5f}, {2.8f, 0.16f, 2.3f}},
    {Cube, 0x39434B, {-3, 0.9f, -1.48f}, {0.9f, 1.7f, 0.06f}},
    {Cube, 0x94D2BD, {-2.1f, 1.3f, -1.48f}, {0.4f, 0.26f, 0.05f}, {}, Glows},
};
// The second disc has the floor's colour and is 0.6 smaller than the first, which leaves a ring
// 0.3 wide. The flat layers rise a little from one to the next, so that none hides the one above.
constexpr Piece Sanctum[] = {
    {Cube, Rgb(Color::Hex(0x3E5A48)), {0, 0.93f, -4.2f}, {3.2f, 0.08f, 1.8f}},
    {Cube, 0x3A3F3E, {0, 0.02f, 0}, {15.6f, 0.04f, 15.6f}},
    {Cylinder, 0x324A40, {0, 0.05f, -0.5f}, {5.2f, 0.01f, 5.2f}},
    {Cylinder, 0x3A3F3E, {0, 0.06f, -0.5f}, {4.6f, 0.01f, 4.6f}},
    {Cube, Mist, {0, 0.08f, -0.5f}, {0.5f, 0.01f, 0.5f}, {0, 45, 0}, Glows},
};

}

void ForestLooks::AddBuilding(Scenery& scenery, const BuildingSpec& b)
{
    const bool isMetal = b.Kind == BuildingKind::MetalShed;
    const float post = b.Door / 2, front = b.Depth / 2, side = b.Width / 2 + 0.13f;
    scenery.MoveTo(b.Center, b.Yaw);
    // The posts reach from the ground to 0.6 below the top of the walls: for a height of 3 they
    // are 2.4 tall around a middle of 1.2.
    const Piece frame[] = {
        {Cube, isMetal ? 0x55595C : Rgb(WoodDark), {0, 0.03f, 0}, {b.Width - 0.1f, 0.05f, b.Depth - 0.1f}},
        {Cube, Rgb(WoodDark), {-post, b.Height / 2 - 0.3f, front + 0.02f}, {0.14f, b.Height - 0.6f, 0.3f}},
        {Cube, Rgb(WoodDark), {post, b.Height / 2 - 0.3f, front + 0.02f}, {0.14f, b.Height - 0.6f, 0.3f}},
    };
    scenery.Add(frame, Mat4(1.0f));
    if (b.Kind == BuildingKind::Cabin || b.Kind == BuildingKind::BigCabin)
        for (const float x : {-side, side})
        {
            // Three boxes make a window: a larger dark one, set slightly inwards, forms the
            // border, the glowing pane stands out from it, and the bar is thickest, so it shows in
            // front. Lamps repeats the 0.55 of the height for its shine.
            scenery.Add(Piece{Cube, Rgb(WoodDark), {x * 0.998f, 0.55f * b.Height, 0}, {0.06f, 0.76f, 0.96f}});
            scenery.Add(Piece{Cube, Firelight, {x, 0.55f * b.Height, 0}, {0.08f, 0.6f, 0.8f}, {}, Glows});
            scenery.Add(Piece{Cube, Rgb(WoodDark), {x, 0.55f * b.Height, 0}, {0.1f, 0.6f, 0.06f}});
        }
    if (b.Kind == BuildingKind::Barn)
        scenery.Add(Piece{Cube, 0x24120E, {0, 0.8f * b.Height, front + 0.13f}, {1.2f, 0.9f, 0.04f}});
    scenery.MoveTo(Zero);
}

BuildingSpec ForestLooks::HouseOf(const ScoutDen& den)
{
    // Being a Shed keeps ShowRoof from adding the stone stack that cabins get.
    return {BuildingKind::Shed, den.Center, den.Yaw, ScoutPlan::DenSize, ScoutPlan::DenSize, ScoutPlan::DenHeight, ScoutPlan::DoorWidth};
}

void ForestLooks::AddDen(Scenery& scenery, const ScoutDen& den)
{
    scenery.MoveTo(den.Center, den.Yaw);
    scenery.Add(Piece{Cube, Rgb(WoodDark), {0, 0.03f, 0}, {ScoutPlan::DenSize - 0.1f, 0.05f, ScoutPlan::DenSize - 0.1f}});
    // The remainder lets scouts beyond the number of colours start again from the first. Every
    // entry of Colors must be one that Parse can read, since its result is used directly.
    AddPennant(scenery, *Color::Parse(ScoutPlan::Colors[den.Scout % ScoutPlan::Count]));
    scenery.MoveTo(Zero);
}

/// Two slopes whose ridge runs across, over gables in the colour of old wood.
void ForestLooks::ShowRoof(Object& object, const BuildingSpec& house, const Color& tint, float pitch)
{
    // For a depth of 6 and a pitch of 28 degrees the gable is 0.532 * 3 = 1.6 high and each slab
    // 3.35 / 0.883 = 3.79 long. The slabs are centred 1.6 from the ridge, so they cross it by
    // 0.075 and hang 0.275 over the wall.
    const float rise = std::tan(pitch * DegToRad), length = (house.Depth / 2 + 0.35f) / std::cos(pitch * DegToRad);
    Scenery roof;
    roof.MoveTo(Up * house.Height);
    roof.Add(Piece{Platform::Shape::Roof, Rgb(WoodDark), Zero, {house.Width, rise * house.Depth / 2, house.Depth}});
    for (const float side : {-1.0f, 1.0f})
        roof.Add(Piece{Cube, Rgb(tint), {0, length * std::sin(pitch * DegToRad) / 2, (house.Depth / 4 + 0.1f) * side}, {house.Width + 0.5f, 0.14f, length},
                       {pitch * side, 0, 0}});
    if (house.Kind == BuildingKind::Cabin || house.Kind == BuildingKind::BigCabin)
        roof.Add(Piece{Cube, Rgb(StoneDark), {house.Width * 0.3f, rise * house.Depth / 2, -house.Depth * 0.15f}, {0.6f, 1.5f, 0.6f}});
    roof.Finish(object);
}

void ForestLooks::AddShrine(Scenery& scenery, const ShrineSpec& shrine)
{
    constexpr float Half = ShrinePlan::Size / 2;
    scenery.MoveTo(shrine.Center, shrine.Yaw);
    scenery.Add(Sanctum, Mat4(1.0f));
    for (const float x : {-Half, Half})
        for (const float z : {-Half, Half})
        {
            scenery.Add(Piece{Cylinder, Iron, {x, 4.75f, z}, {0.9f, 0.15f, 0.9f}});
            scenery.Add(Piece{Cone, Mist, {x, 4.85f, z}, {0.55f, 0.9f, 0.55f}, {}, Glows});
        }
    for (const float x : {-2.0f, 2.0f})
    {
        scenery.Add(Piece{Cube, 0x56685E, {x, 1.98f, Half + 0.48f}, {0.6f, 2.2f, 0.04f}});
        // An eighth of a turn makes the square a diamond. Its face lies at Half + 0.51, just in
        // front of the panel's at Half + 0.5, so the two do not flicker.
        scenery.Add(Piece{Cube, Mist, {x, 2.232f, Half + 0.5f}, {0.22f, 0.22f, 0.02f}, {0, 0, 45}, Glows});
    }
    scenery.MoveTo(Zero);
}

void ForestLooks::AddCamp(Scenery& scenery)
{
    // These are places in the world, which holds as long as no earlier MoveTo has left a frame
    // set.
    scenery.Add(Bench, SurvivalLayout::Workbench);
    scenery.Add(Chest, SurvivalLayout::Stash);
    scenery.Add(GrinderParts, SurvivalLayout::Grinder, 60);
}

void ForestLooks::AddRadioTower(Scenery& scenery)
{
    scenery.Add(Mast, SurvivalLayout::RadioTower);
}

}
