/*
 * Turns the map's plans into one flat list of solid pieces: ground, props, buildings, dens,
 * shrine, ponds, camp, radio tower and the trees that can be felled. Each Add function moves a
 * shared Sketch to the place of its subject and then adds pieces in local measures, which the
 * Sketch turns and shifts into the world. Nothing is created in the scene here; the list is plain
 * data, and its order follows from the seed and the dens. Stump works on a single finished piece,
 * and relies on how trees are measured here.
 */
#include "games/survival/forest/ForestSolids.h"

#include "games/survival/forest/ForestColors.h"
#include "games/survival/logic/forest/PondPlan.h"
#include "games/survival/logic/forest/ShrinePlan.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

using namespace ForestColors;
using enum PrimitiveType;
namespace Map = SurvivalLayout;

// For a tree of scale 1, in metres. Stump uses the ratio of the two heights, so it fits trees of
// any scale.
constexpr float TreeHeight = 5, TrunkRadius = 0.35f, StumpHeight = 0.7f;

/// Collects pieces around a point that they are measured from.
class Sketch
{
public:
    std::vector<SolidPiece> Pieces;

    // Holds for all pieces added until the next call. Leaving out the yaw sets it back to none, so
    // a turn never carries over to the next subject.
    void MoveTo(const Vec3& origin, float yaw = 0)
    {
        _origin = origin;
        _turn = AngleAxis(yaw, Up);
    }
    SolidPiece& Add(std::string_view name, PrimitiveType shape, const Color& tint, const Vec3& at, const Vec3& size, const Vec3& turned = Zero)
    {
        // The offset is turned by the yaw before the origin is added, and the piece's own turn is
        // applied inside that yaw. The returned reference is good until the next Add, which may
        // move the vector's storage; set extra fields on it at once.
        return Pieces.emplace_back(SolidPiece{name, shape, _origin + _turn * at, _turn * Euler(turned), size, tint});
    }
    void Box(std::string_view name, const Color& tint, const Vec3& at, const Vec3& size) { Add(name, Cube, tint, at, size); }

private:
    Vec3 _origin = Zero;
    Quat _turn = NoRotation;
};

void AddGround(Sketch& sketch)
{
    // The slab is 1 thick with its centre at -0.5, so its top is at height 0, where everything
    // else stands. It reaches 2 beyond the border walls on each side, which leaves no gap at their
    // feet.
    constexpr float Half = Map::HalfSize, Side = 2 * Half;
    sketch.MoveTo(Map::CampCenter);
    sketch.Box("Ground", Clear, {0, -0.5f, 0}, {Side + 4, 1, Side + 4});
    for (const float z : {Half, -Half})
        sketch.Box("Border", Clear, {0, 5, z}, {Side, 10, 1});
    for (const float x : {Half, -Half})
        sketch.Box("Border", Clear, {x, 5, 0}, {1, 10, Side});
}

SolidPiece& AddTree(Sketch& sketch, const Vec3& at, float scale)
{
    sketch.MoveTo(at);
    return sketch.Add("Tree", Capsule, Clear, {0, 0.5f * TreeHeight * scale, 0},
                      Vec3(2 * TrunkRadius, 0.5f * TreeHeight, 2 * TrunkRadius) * scale);
}

void AddRangerTower(Sketch& sketch)
{
    // Size 3 makes the legs 6 high. The cabin begins at 6.6 - 0.8 = 5.8, so they end inside it and
    // no gap shows.
    for (const Vec3& leg : {Vec3(-1.4f, 3, -1.4f), Vec3(1.4f, 3, -1.4f), Vec3(-1.4f, 3, 1.4f), Vec3(1.4f, 3, 1.4f)})
        sketch.Add("Leg", Cylinder, Wood, leg, {0.3f, 3, 0.3f});
    sketch.Box("Cabin", Wood, {0, 6.6f, 0}, {3.6f, 1.6f, 3.6f});
}

void AddProp(Sketch& sketch, const PropSpec& prop)
{
    const float s = prop.Scale;
    sketch.MoveTo(prop.Position, prop.Yaw);
    switch (prop.Kind)
    {
    case PropKind::PineTree:
    case PropKind::DeadTree: AddTree(sketch, prop.Position, s); break;
    case PropKind::Rock: sketch.Add("Rock", Sphere, Stone, {0, 0.4f * s, 0}, Vec3(1.6f, 1, 1.3f) * s); break;
    case PropKind::Tent: sketch.Box("Tent", Clear, {0, 0.8f, 0}, {2.6f, 1.6f, 2.2f}); break;
    case PropKind::Tower: AddRangerTower(sketch); break;
    case PropKind::Truck:
        sketch.Box("Body", Rust, {0, 1.1f, 0}, {2.4f, 1.6f, 5.5f});
        sketch.Box("Cab", Rust, {0, 2.1f, 1.6f}, {2.2f, 1.2f, 1.8f});
        break;
    // The last vector rolls it by 6 degrees about its long axis, so it leans to one side. This
    // needs Add, as Box takes no turn.
    case PropKind::Bus: sketch.Add("Body", Cube, Color::Hex(0xB0893C), {0, 1.5f, 0}, {2.8f, 2.6f, 10}, {0, 0, 6}); break;
    case PropKind::Gravestone: sketch.Box("Grave", Stone, {0, 0.55f, 0}, Vec3(0.7f, 1.1f, 0.2f) * s); break;
    case PropKind::Fence: sketch.Box("Fence", Clear, {0, 0.6f, 0}, {0.1f, 1.2f, 1.9f}); break;
    case PropKind::Lamppost: sketch.Add("Lamppost", Cylinder, Bark, {0, 1.5f, 0}, {0.15f, 1.5f, 0.15f}); break;
    case PropKind::Mound: sketch.Add("Hill", Sphere, ForestColors::Ground, Zero, {16, 4, 16}); break;
    case PropKind::Chapel: sketch.Box("Walls", Stone, {0, 2, 0}, {5, 4, 7}); break;
    case PropKind::Cart: sketch.Box("Bed", Rust, {0, 0.7f, 0}, {1.4f, 0.5f, 2.2f}); break;
    case PropKind::RuinedTent:
    case PropKind::OldFireRing: break;    // low enough to step over
    }
}

struct House
{
    float Width, Depth, Height, Door, Wall;
    Color Tint;
};

/// Four walls around the origin, with a door toward +z, and something to stand under.
void AddHouse(Sketch& sketch, const House& h)
{
    // What is left of the front on each side of the door. With a width of 6 and a door of 2 it is
    // 2: the front pieces are centred at 2 and -2 and cover 1 to 3 on either side, which leaves -1
    // to 1 open.
    const float w = h.Width, d = h.Depth, beside = (w - h.Door) / 2;
    sketch.Box("Back", h.Tint, {0, h.Height / 2, -d / 2}, {w, h.Height, h.Wall});
    for (const float side : {-1.0f, 1.0f})
    {
        sketch.Box("Side", h.Tint, {side * w / 2, h.Height / 2, 0}, {h.Wall, h.Height, d});
        sketch.Box("Front", h.Tint, {side * (w - beside) / 2, h.Height / 2, d / 2}, {beside, h.Height, h.Wall});
    }
    // Its top is level with the walls, so the doorway is 0.6 lower than the house.
    sketch.Box("Lintel", h.Tint, {0, h.Height - 0.3f, d / 2}, {h.Door, 0.6f, h.Wall});
    // Lies on top of the walls and juts out 0.2 on every side. It is Clear, so it collides without
    // being painted here.
    sketch.Box("RoofCollider", Clear, {0, h.Height + 0.1f, 0}, {w + 0.4f, 0.2f, d + 0.4f});
}

void AddBuilding(Sketch& sketch, const BuildingSpec& b)
{
    const Color tint = b.Kind == BuildingKind::MetalShed ? Color::Hex(0x6E7377) : b.Kind == BuildingKind::Barn ? Color::Hex(0x7A3A2C) : Wood;
    sketch.MoveTo(b.Center, b.Yaw);
    AddHouse(sketch, {b.Width, b.Depth, b.Height, b.Door, 0.25f, tint});
}

void AddDen(Sketch& sketch, const ScoutDen& den)
{
    // The door faces +z after the den's yaw. SurvivalWorldBuilder hangs the door that can be
    // opened by the same centre, yaw and size, so a change here must be made there too.
    sketch.MoveTo(den.Center, den.Yaw);
    AddHouse(sketch, {ScoutPlan::DenSize, ScoutPlan::DenSize, ScoutPlan::DenHeight, ScoutPlan::DoorWidth, 0.22f, Color::Hex(0x5E4632)});
}

void AddShrine(Sketch& sketch, const ShrineSpec& shrine)
{
    constexpr Color ShrineStone = Color::Hex(0x4E5554), Moss = Color::Hex(0x3E5A48);
    constexpr float Size = ShrinePlan::Size, Half = Size / 2, Height = ShrinePlan::WallHeight, Thick = ShrinePlan::WallThick;
    constexpr float Beside = (Size - ShrinePlan::GateWidth) / 2;
    sketch.MoveTo(shrine.Center, shrine.Yaw);
    sketch.Box("Back", ShrineStone, {0, Height / 2, -Half}, {Size, Height, Thick});
    for (const float side : {-1.0f, 1.0f})
    {
        sketch.Box("Side", ShrineStone, {side * Half, Height / 2, 0}, {Thick, Height, Size});
        sketch.Box("Front", ShrineStone, {side * (Size - Beside) / 2, Height / 2, Half}, {Beside, Height, Thick});
        // The posts stand at 2 to either side whatever GateWidth is, and their inner faces are 1.6
        // from the middle: the way between them is 3.2 wide.
        sketch.Box("GatePost", Moss, {side * 2, 2.2f, Half}, {0.8f, 4.4f, 0.9f});
        for (const float end : {-1.0f, 1.0f})
            sketch.Box("Pillar", Moss, {side * Half, 2.3f, end * Half}, {1, 4.6f, 1});
    }
    sketch.Box("Altar", ShrineStone, {0, 0.45f, -4.2f}, {3, 0.9f, 1.6f});
}

/// Walkers are stopped a little inside the shore.
void AddPond(Sketch& sketch, const PondSpec& pond)
{
    sketch.MoveTo(pond.Center);
    // The sizes are diameters, so taking off 0.6 draws the rim in by 0.3 all round: a radius of 5
    // becomes 4.7. The water flag gives it a collider with flat ends and keeps the navigation mesh
    // off it.
    sketch.Add("Water", Cylinder, Clear, {0, 0.6f, 0}, {2 * pond.RadiusX - 0.6f, 0.6f, 2 * pond.RadiusZ - 0.6f}).IsWater = true;
}

void AddCamp(Sketch& sketch)
{
    sketch.MoveTo(Map::Fire);
    sketch.Add("FirePit", Cylinder, StoneDark, {0, 0.18f, 0}, {2.1f, 0.18f, 2.1f});
    sketch.MoveTo(Map::Workbench);
    sketch.Box("Workbench", Wood, {0, 0.5f, 0}, {2.2f, 1, 1});
    sketch.MoveTo(Map::Stash);
    sketch.Box("Stash", Color::Hex(0x7A5230), {0, 0.45f, 0}, {1.4f, 0.9f, 0.9f});
    sketch.MoveTo(Map::Grinder, 60);
    sketch.Box("Stand", WoodDark, {0, 0.45f, 0}, {1.2f, 0.9f, 0.9f});
}

void AddRadioTower(Sketch& sketch)
{
    sketch.MoveTo(Map::RadioTower);
    for (const Vec3& strut : {Vec3(-1, 5, -1), Vec3(1, 5, -1), Vec3(-1, 5, 1), Vec3(1, 5, 1)})
        sketch.Add("Strut", Cylinder, Color::Hex(0x6E7377), strut, {0.2f, 5, 0.2f});
    sketch.Box("Shed", Color::Hex(0x4F5A63), {-3, 1, -2.5f}, {2.5f, 2, 2});
}

}

std::vector<SolidPiece> ForestSolids::Find(uint64_t seed, std::span<const ScoutDen> dens)
{
    Sketch sketch;
    AddGround(sketch);
    for (const PropSpec& prop : Map::Props(seed))
        AddProp(sketch, prop);
    for (const BuildingSpec& building : Map::Buildings())
        AddBuilding(sketch, building);
    for (const ScoutDen& den : dens)
        AddDen(sketch, den);
    AddShrine(sketch, ShrinePlan::For(seed));
    for (const PondSpec& pond : PondPlan::For(seed))
        AddPond(sketch, pond);
    AddCamp(sketch);
    AddRadioTower(sketch);
    // Only trees become solids here; nodes of other kinds are left out. The id lets the builder
    // find the trunk again, and 0 is taken to mean that a piece is no such tree.
    for (const NodeSpec& node : Map::Nodes(seed))
        if (node.Kind == NodeKind::Tree)
            AddTree(sketch, node.Position, ForestSolids::NodeTreeScale).Node = node.Id;
    // The move is needed: a member of a local object would otherwise be copied on return.
    return std::move(sketch.Pieces);
}

SolidPiece ForestSolids::Stump(const SolidPiece& tree)
{
    SolidPiece stump = tree;
    // 0.7 / 5 leaves 0.14 of the height. A tree of scale 0.85 goes from 2.125 to 0.2975, which is
    // a stump 0.595 high.
    stump.Size.y *= StumpHeight / TreeHeight;
    // The size is half the height, so this puts the foot back on the ground. It holds for trees
    // that stand at height 0.
    stump.Position.y = stump.Size.y;
    return stump;
}

}
