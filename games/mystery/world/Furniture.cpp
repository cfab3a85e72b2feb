/*
 * Builds furniture, spot markers and floors from tables of primitive shapes, and decides where
 * furniture stands in a room. Add turns a whole table to a heading and hands its parts to the
 * caller's Scenery, which the caller finishes. Of picks a model for each free place along the
 * walls; a piece's Center and Size give its solid box, and Show draws it from the same position
 * and heading. Nothing here keeps state between calls: pieces follow from the plan and the room
 * alone, so whoever has the same plan gets the same furniture.
 */
#include "games/mystery/world/Furniture.h"

#include <algorithm>
#include <span>

#include "base/Random.h"
#include "games/mystery/logic/StationMap.h"
#include "games/mystery/world/MysteryWorld.h"
#include "platform/logic/Flat.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Mystery::Furniture
{

using namespace Platform;
using Platform::Logic::Flat::LengthXZ;
using Platform::ZuvoMaterials::Glow;
using Platform::ZuvoMaterials::Lit;

namespace
{

constexpr PrimitiveType Cube = PrimitiveType::Cube, Cylinder = PrimitiveType::Cylinder, Sphere = PrimitiveType::Sphere;

/// Colours that each station has of its own; all others are the things' own.
enum class Paint : uint8_t
{
    Own,       ///< Takes light.
    Shine,     ///< Glows.
    Steel,
    Wall,
    Accent,    ///< The zone's colour.
    Light      ///< The same, glowing.
};

// One primitive of a model, in the model's own coordinates. Tint counts for Own and Shine alone;
// the other paints take their colour from the station or the zone, so their rows hold 0.
struct Part
{
    PrimitiveType Shape;
    Paint Look;
    uint32_t Tint;    ///< 0xRRGGBB.
    Vec3 Position, Scale;
    // Rows that leave this out stand square to their model.
    Vec3 Turn{0.0f};

    // Passes on the reference that Glow or Lit returns, so it lives as long as what they hand out,
    // not as long as this part.
    const std::shared_ptr<Material>& Surface(const StationLook& look, const Color& accent) const
    {
        switch (Look)
        {
        case Paint::Shine: return Glow(Color::Hex(Tint));
        case Paint::Steel: return Lit(look.Steel, 0.4f);
        case Paint::Wall: return Lit(look.Wall * 0.8f, 0.3f);
        case Paint::Accent: return Lit(accent, 0.25f);
        case Paint::Light: return Glow(accent);
        case Paint::Own: break;
        }
        // Own breaks out of the switch to get here. A value outside the enum would land here too,
        // so every path returns a material.
        return Lit(Color::Hex(Tint), 0.3f);
    }
};

// Adds a model's parts at a place in the coordinates of the Scenery. Position is the model's
// origin: for furniture the middle of its back on the floor, for spots the spot itself.
void Add(Scenery& parts, std::span<const Part> all, const Vec3& position, float heading, const StationLook& look, const Color& accent)
{
    // One turn serves both offset and orientation, or the parts would drift apart. Turned by 180
    // degrees, a part 0.3 in front of the wall at +z lies 0.3 towards -z. A part's own Turn is
    // applied first, within the model.
    const Quat turn = AngleAxis(heading, Up);
    for (const Part& part : all)
        parts.Add(part.Shape, part.Surface(look, accent), position + turn * part.Position, part.Scale, turn * Euler(part.Turn));
}

// Models stand on the floor with their back at z = 0 and look along +z

constexpr Part Lockers[] = {
    {Cube, Paint::Steel, 0, {0, 1.05f, 0.3f}, {3.2f, 2.1f, 0.6f}},
    {Cube, Paint::Accent, 0, {-1.2f, 1.05f, 0.61f}, {0.7f, 1.95f, 0.04f}},
    {Cube, Paint::Wall, 0, {-0.4f, 1.05f, 0.61f}, {0.7f, 1.95f, 0.04f}},
    {Cube, Paint::Accent, 0, {0.4f, 1.05f, 0.61f}, {0.7f, 1.95f, 0.04f}},
    {Cube, Paint::Wall, 0, {1.2f, 1.05f, 0.61f}, {0.7f, 1.95f, 0.04f}},
    {Cube, Paint::Own, 0xE8DCC8, {-0.95f, 1.1f, 0.65f}, {0.05f, 0.25f, 0.05f}},
    {Cube, Paint::Own, 0xE8DCC8, {0.65f, 1.1f, 0.65f}, {0.05f, 0.25f, 0.05f}},
    {Cube, Paint::Own, 0xB5543F, {0.9f, 2.2f, 0.3f}, {0.7f, 0.2f, 0.45f}, {0, 12, 0}},
};
// Bands share the place and turn of what they go around and are slightly larger, so they show on
// its outside: 1.16 around a crate of 1.1. Move or turn both rows together.
constexpr Part Crates[] = {
    {Cube, Paint::Own, 0x9A6B42, {-0.75f, 0.55f, 0.62f}, {1.1f, 1.1f, 1.1f}, {0, 4, 0}},
    {Cube, Paint::Own, 0x7C5534, {-0.75f, 0.55f, 0.62f}, {1.16f, 0.16f, 1.16f}, {0, 4, 0}},
    {Cube, Paint::Own, 0xB07D4F, {0.6f, 0.45f, 0.55f}, {0.9f, 0.9f, 0.9f}, {0, -9, 0}},
    {Cube, Paint::Accent, 0, {0.6f, 0.45f, 0.55f}, {0.3f, 0.92f, 0.92f}, {0, -9, 0}},
    {Cube, Paint::Own, 0xA8754A, {-0.6f, 1.45f, 0.55f}, {0.7f, 0.7f, 0.7f}, {0, 18, 0}},
    {Cylinder, Paint::Own, 0xD9A441, {1.55f, 0.5f, 0.5f}, {0.65f, 0.5f, 0.65f}},
    {Cylinder, Paint::Own, 0x8C6A2B, {1.55f, 0.5f, 0.5f}, {0.68f, 0.05f, 0.68f}},
};
// The cabinets' fronts are at 0.4 + 0.8 / 2 = 0.8. Lights 0.02 thick at 0.81 begin right there and
// stick out, instead of sharing a face with the cabinet.
constexpr Part Servers[] = {
    {Cube, Paint::Own, 0x20262F, {-0.95f, 1.15f, 0.4f}, {0.9f, 2.3f, 0.8f}},
    {Cube, Paint::Own, 0x20262F, {0.0f, 1.15f, 0.4f}, {0.9f, 2.3f, 0.8f}},
    {Cube, Paint::Own, 0x20262F, {0.95f, 1.15f, 0.4f}, {0.9f, 2.3f, 0.8f}},
    {Cube, Paint::Light, 0, {-0.95f, 1.85f, 0.81f}, {0.6f, 0.06f, 0.02f}},
    {Cube, Paint::Shine, 0x7BE495, {-0.95f, 1.5f, 0.81f}, {0.6f, 0.04f, 0.02f}},
    {Cube, Paint::Light, 0, {0.0f, 1.6f, 0.81f}, {0.6f, 0.4f, 0.02f}},
    {Cube, Paint::Shine, 0x7BE495, {0.1f, 1.1f, 0.81f}, {0.4f, 0.04f, 0.02f}},
    {Cube, Paint::Shine, 0xFFC857, {0.95f, 1.75f, 0.81f}, {0.6f, 0.04f, 0.02f}},
    {Cube, Paint::Light, 0, {0.95f, 1.3f, 0.81f}, {0.6f, 0.06f, 0.02f}},
};
// The upper bed is the lower one raised by 1.25: frame, mattress, blanket and pillow alike.
// Blankets are wider than mattresses, 0.96 against 0.9, so they hang over the edge.
constexpr Part Bunk[] = {
    {Cube, Paint::Steel, 0, {0, 0.35f, 0.55f}, {2.2f, 0.12f, 1.0f}},
    {Cube, Paint::Steel, 0, {0, 1.6f, 0.55f}, {2.2f, 0.12f, 1.0f}},
    {Cube, Paint::Steel, 0, {-1.08f, 1.1f, 0.55f}, {0.1f, 2.2f, 1.0f}},
    {Cube, Paint::Steel, 0, {1.08f, 1.1f, 0.55f}, {0.1f, 2.2f, 1.0f}},
    {Cube, Paint::Own, 0xE8DCC8, {0, 0.5f, 0.55f}, {2.0f, 0.2f, 0.9f}},
    {Cube, Paint::Own, 0xE8DCC8, {0, 1.75f, 0.55f}, {2.0f, 0.2f, 0.9f}},
    {Cube, Paint::Own, 0xB5543F, {0.25f, 0.56f, 0.57f}, {1.5f, 0.18f, 0.96f}},
    {Cube, Paint::Own, 0x4F7CAC, {0.25f, 1.81f, 0.57f}, {1.5f, 0.18f, 0.96f}},
    {Cube, Paint::Own, 0xFFF3DC, {-0.75f, 0.66f, 0.55f}, {0.4f, 0.14f, 0.6f}},
    {Cube, Paint::Own, 0xFFF3DC, {-0.75f, 1.91f, 0.55f}, {0.4f, 0.14f, 0.6f}},
    {Sphere, Paint::Shine, 0xFFD98A, {-0.95f, 1.3f, 0.2f}, {0.16f, 0.16f, 0.16f}},
};
// The glowing strip hangs under the shelf: the shelf's underside is at 2.01, the strip's top at
// 2.0.
constexpr Part Kitchen[] = {
    {Cube, Paint::Own, 0x6B4E3A, {0, 0.45f, 0.35f}, {3.0f, 0.9f, 0.7f}},
    {Cube, Paint::Own, 0xE8DCC8, {0, 0.93f, 0.36f}, {3.1f, 0.07f, 0.76f}},
    {Cube, Paint::Own, 0x6B4E3A, {0, 2.05f, 0.2f}, {3.0f, 0.08f, 0.4f}},
    {Cylinder, Paint::Own, 0xB5543F, {-0.9f, 1.12f, 0.35f}, {0.34f, 0.16f, 0.34f}},
    {Cylinder, Paint::Steel, 0, {-0.3f, 1.05f, 0.35f}, {0.4f, 0.08f, 0.4f}},
    {Cylinder, Paint::Own, 0x94D2BD, {0.5f, 2.2f, 0.2f}, {0.16f, 0.11f, 0.16f}},
    {Cylinder, Paint::Own, 0xFFC857, {0.75f, 2.2f, 0.2f}, {0.16f, 0.11f, 0.16f}},
    {Cylinder, Paint::Own, 0xB5543F, {1.0f, 2.2f, 0.2f}, {0.16f, 0.11f, 0.16f}},
    {Cylinder, Paint::Own, 0x4A3728, {-0.9f, 2.2f, 0.2f}, {0.26f, 0.12f, 0.26f}},
    {Sphere, Paint::Own, 0x5FA65B, {-0.9f, 2.45f, 0.2f}, {0.45f, 0.35f, 0.4f}},
    {Cube, Paint::Shine, 0xFFD98A, {0.0f, 1.98f, 0.3f}, {2.6f, 0.04f, 0.08f}},
};
// The lit screen begins where its dark housing ends, at z = 0.29, and is smaller by 0.12 both
// ways, which leaves a frame.
constexpr Part Bench[] = {
    {Cube, Paint::Wall, 0, {0, 0.45f, 0.4f}, {3.0f, 0.9f, 0.8f}},
    {Cube, Paint::Own, 0xDCE6EA, {0, 0.93f, 0.42f}, {3.1f, 0.06f, 0.86f}},
    {Cylinder, Paint::Shine, 0x6EE7C8, {-1.1f, 1.15f, 0.4f}, {0.22f, 0.19f, 0.22f}},
    {Cylinder, Paint::Shine, 0xFF9ECF, {-0.8f, 1.09f, 0.5f}, {0.16f, 0.13f, 0.16f}},
    {Cylinder, Paint::Shine, 0xFFD166, {-0.55f, 1.12f, 0.35f}, {0.14f, 0.16f, 0.14f}},
    {Cube, Paint::Own, 0x20262F, {0.6f, 1.35f, 0.25f}, {1.1f, 0.7f, 0.08f}},
    {Cube, Paint::Light, 0, {0.6f, 1.35f, 0.3f}, {0.98f, 0.58f, 0.02f}},
    {Cylinder, Paint::Steel, 0, {1.3f, 1.2f, 0.45f}, {0.1f, 0.25f, 0.1f}, {18, 0, 0}},
};
// The posts run from 0.65, just inside the box, up to 2.35, just inside the board that carries the
// lamp. Change one height and the others have to follow.
constexpr Part Planter[] = {
    {Cube, Paint::Own, 0x7A5638, {0, 0.35f, 0.55f}, {3.2f, 0.7f, 1.0f}},
    {Cube, Paint::Own, 0x3B2A20, {0, 0.71f, 0.55f}, {3.0f, 0.04f, 0.85f}},
    {Sphere, Paint::Own, 0x5FA65B, {-1.2f, 1.0f, 0.55f}, {0.75f, 0.8f, 0.75f}},
    {Sphere, Paint::Own, 0x74BF6A, {-0.45f, 0.95f, 0.6f}, {0.65f, 0.65f, 0.65f}},
    {Sphere, Paint::Own, 0x4E9455, {0.3f, 1.08f, 0.5f}, {0.8f, 0.95f, 0.75f}},
    {Sphere, Paint::Own, 0x74BF6A, {1.1f, 0.98f, 0.6f}, {0.75f, 0.7f, 0.7f}},
    {Sphere, Paint::Own, 0xE2574C, {-1.0f, 1.15f, 0.85f}, {0.15f, 0.15f, 0.15f}},
    {Sphere, Paint::Own, 0xE2574C, {0.45f, 1.2f, 0.82f}, {0.17f, 0.17f, 0.17f}},
    {Sphere, Paint::Own, 0xFFC857, {1.2f, 1.1f, 0.92f}, {0.16f, 0.16f, 0.16f}},
    {Cube, Paint::Shine, 0xFFB3E6, {0, 2.3f, 0.5f}, {2.8f, 0.06f, 0.14f}},
    {Cube, Paint::Steel, 0, {-1.5f, 1.5f, 0.12f}, {0.08f, 1.7f, 0.08f}},
    {Cube, Paint::Steel, 0, {1.5f, 1.5f, 0.12f}, {0.08f, 1.7f, 0.08f}},
    {Cube, Paint::Steel, 0, {0, 2.36f, 0.3f}, {3.1f, 0.06f, 0.5f}},
};
// The steel bands are 1.36 wide on a drum of 1.3 and so stand out by 0.03 all round.
constexpr Part Boiler[] = {
    {Cylinder, Paint::Own, 0xB5543F, {-0.7f, 1.1f, 0.75f}, {1.3f, 1.0f, 1.3f}},
    {Sphere, Paint::Own, 0xB5543F, {-0.7f, 2.1f, 0.75f}, {1.3f, 0.6f, 1.3f}},
    {Cylinder, Paint::Steel, 0, {-0.7f, 0.8f, 0.75f}, {1.36f, 0.06f, 1.36f}},
    {Cylinder, Paint::Steel, 0, {-0.7f, 1.6f, 0.75f}, {1.36f, 0.06f, 1.36f}},
    {Cube, Paint::Shine, 0xFF9A3C, {-0.7f, 0.55f, 1.38f}, {0.5f, 0.3f, 0.08f}},
    {Cylinder, Paint::Steel, 0, {0.5f, 1.9f, 0.6f}, {0.22f, 0.8f, 0.22f}, {0, 0, 90}},
    {Cylinder, Paint::Steel, 0, {1.25f, 0.95f, 0.6f}, {0.22f, 0.95f, 0.22f}},
    {Cylinder, Paint::Own, 0xFFC857, {1.25f, 1.2f, 0.8f}, {0.4f, 0.03f, 0.4f}, {90, 0, 0}},
    {Cylinder, Paint::Own, 0xF5F1E8, {0.35f, 1.45f, 0.72f}, {0.3f, 0.03f, 0.3f}, {90, 0, 0}},
};
// The stars are spheres pressed flat to 0.04. Their centres lie 0.01 in front of the chart's face
// at z = 0.15, so a little more than half of each shows.
constexpr Part StarChart[] = {
    {Cube, Paint::Own, 0x6B4E3A, {0, 1.75f, 0.08f}, {3.0f, 1.7f, 0.1f}},
    {Cube, Paint::Own, 0x121A3A, {0, 1.75f, 0.14f}, {2.8f, 1.5f, 0.02f}},
    {Sphere, Paint::Shine, 0xFFF3DC, {-0.9f, 2.1f, 0.16f}, {0.09f, 0.09f, 0.04f}},
    {Sphere, Paint::Shine, 0xFFF3DC, {-0.45f, 1.85f, 0.16f}, {0.07f, 0.07f, 0.04f}},
    {Sphere, Paint::Shine, 0xFFC857, {0.0f, 1.95f, 0.16f}, {0.12f, 0.12f, 0.04f}},
    {Sphere, Paint::Shine, 0xFFF3DC, {0.5f, 1.55f, 0.16f}, {0.07f, 0.07f, 0.04f}},
    {Sphere, Paint::Shine, 0xFFF3DC, {1.0f, 1.7f, 0.16f}, {0.09f, 0.09f, 0.04f}},
    {Sphere, Paint::Shine, 0xBBD0FF, {0.75f, 2.25f, 0.16f}, {0.06f, 0.06f, 0.04f}},
    {Cube, Paint::Own, 0x6B4E3A, {0, 0.4f, 0.35f}, {2.6f, 0.8f, 0.6f}},
    {Cube, Paint::Own, 0xB5543F, {-0.8f, 0.87f, 0.35f}, {0.5f, 0.12f, 0.36f}, {0, 14, 0}},
    {Cube, Paint::Own, 0x4F7CAC, {-0.78f, 0.98f, 0.35f}, {0.45f, 0.1f, 0.32f}, {0, -8, 0}},
    {Sphere, Paint::Own, 0x4FB3C9, {0.7f, 1.02f, 0.35f}, {0.4f, 0.4f, 0.4f}},
};
/// Its shade shines by itself: see ShadeOf.
constexpr Part FloorLamp[] = {
    {Cylinder, Paint::Steel, 0, {0, 0.04f, 0.4f}, {0.6f, 0.04f, 0.6f}},
    {Cylinder, Paint::Steel, 0, {0, 1.0f, 0.4f}, {0.07f, 1.0f, 0.07f}},
    {Cylinder, Paint::Steel, 0, {0, 2.32f, 0.4f}, {0.2f, 0.05f, 0.2f}},
};

}

// Stands outside the unnamed namespace because the header declares it and Piece points to it. It
// holds a view of its parts, so the tables behind it must last as long as the program, as the
// constants here do.
struct Model
{
    std::span<const Part> Parts;
    // Across, up and out from the wall, before the piece is turned.
    Vec3 Size;    ///< What it takes of the room.
};

namespace
{

// Sizes are written by hand, not worked out from the parts, and both the solid box and the
// distance to spots come from them. Whoever changes a table has to look at its size here too.
// Pieces point at these objects, and ShadeOf tells a lamp by its address.
constexpr Model LockersModel{Lockers, {3.2f, 2.2f, 0.65f}}, CratesModel{Crates, {3.2f, 1.8f, 1.2f}}, ServersModel{Servers, {2.9f, 2.3f, 0.8f}},
    BunkModel{Bunk, {2.3f, 2.2f, 1.05f}}, KitchenModel{Kitchen, {3.1f, 2.2f, 0.75f}}, BenchModel{Bench, {3.1f, 1.7f, 0.85f}},
    PlanterModel{Planter, {3.2f, 2.3f, 1.05f}}, BoilerModel{Boiler, {2.8f, 2.4f, 1.45f}}, StarChartModel{StarChart, {3.0f, 2.6f, 0.65f}},
    LampModel{FloorLamp, {0.6f, 2.4f, 0.8f}};

/// What stands in each zone, again and again along the walls.
constexpr std::array<std::array<const Model*, 4>, Station::ZoneCount> Furnishing{{
    {&CratesModel, &LockersModel, &CratesModel, &BenchModel},          // Dock
    {&BenchModel, &ServersModel, &BenchModel, &PlanterModel},          // Lab
    {&PlanterModel, &PlanterModel, &CratesModel, &PlanterModel},       // Greenhouse
    {&BoilerModel, &ServersModel, &BoilerModel, &CratesModel},         // Generator
    {&ServersModel, &BenchModel, &ServersModel, &LockersModel},        // Comms
    {&BunkModel, &KitchenModel, &BunkModel, &LockersModel},            // Quarters
    {&StarChartModel, &BenchModel, &StarChartModel, &PlanterModel},    // Observatory
}};

constexpr float DoorRoom = StationMap::CorridorWidth / 2 + 1.0f;    ///< Kept free on both sides of a wall's middle.
// Kept free at the wall's ends when the middle of a place is worked out.
constexpr float CornerRoom = 1.6f;
constexpr float SpotRoom = 2.4f;                                     ///< From a spot to the nearest thing.

}

// Position is at the back and on the floor, so the middle is half a depth into the room and half a
// height up. Crates, 1.2 deep and 1.8 high, have theirs 0.6 out and 0.9 up.
Vec3 Piece::Center() const
{
    return Position + HeadingVector(Heading) * (Look->Size.z / 2) + Up * (Look->Size.y / 2);
}

// The size along the world's axes. Pieces that look along x have width and depth swapped: lockers
// of 3.2 by 0.65 become 0.65 by 3.2. This holds for quarter turns only, which are the headings
// that Of gives; 0.5 leaves room for rounding in the heading's vector.
Vec3 Piece::Size() const
{
    return std::abs(HeadingVector(Heading).x) > 0.5f ? Vec3(Look->Size.z, Look->Size.y, Look->Size.x) : Look->Size;
}

// Goes round the four walls with two places on each, one on either side of the middle where a door
// may be, then adds two lamps. Places near a spot stay empty, so a room gets between two and ten
// pieces.
std::vector<Piece> Of(const StationPlan& plan, const Room& room)
{
    std::vector<Piece> pieces;
    const Area& area = room.Area;
    // The zone is used as an index unchecked and has to be one of the station's.
    const auto& models = Furnishing[static_cast<size_t>(room.Zone)];
    // Each heading looks away from its wall: 180 belongs to the one at the greatest z, 0 to the
    // one at the least. The order matters, as it decides which model comes where.
    for (const float heading : {180.0f, 270.0f, 0.0f, 90.0f})
    {
        // Along is inward turned by a quarter on the floor, so it runs beside the wall and has the
        // same length.
        const Vec3 inward = HeadingVector(heading), along{inward.z, 0.0f, -inward.x};
        // Half the wall's length. A wall whose inward side looks along x runs along z, so the
        // room's depth counts.
        const float half = (std::abs(inward.x) > 0.5f ? area.Depth() : area.Width()) / 2;
        // From the room's middle to the backs of the pieces. Half the wall's thickness lies inside
        // the area, and the wall's ribs stand out another 0.08, see MysteryWorld::BuildWall. A
        // room 14 wide gives 7 - 0.15 - 0.08 = 6.77.
        const float depth = (std::abs(inward.x) > 0.5f ? area.Width() : area.Depth()) / 2 - MysteryWorld::WallThickness / 2 - 0.08f;
        // Were DoorRoom 3 and half the wall 10, this would be (3 + 10 - 1.6) / 2 = 5.7 from the
        // wall's middle.
        const float at = (DoorRoom + half - CornerRoom) / 2;    // between door and corner
        for (const float side : {-1.0f, 1.0f})
        {
            // Counts pieces placed, not places tried, so an empty place uses up no model. In the
            // dock, if lockers don't fit at the second place, the third tries lockers again.
            const Piece piece{models[pieces.size() % models.size()], area.Center() - inward * depth + along * (side * at), heading};
            const auto isNear = [&](const Spot& spot)
            {
                // From the spot to the box's surface on each axis, and zero where it is within the
                // box's extent. A spot 3 to the side of a box 3.2 wide has a gap of 3 - 1.6 = 1.4,
                // which is too near.
                const Vec3 gap = glm::max(glm::abs(spot.Position - piece.Center()) - piece.Size() * 0.5f, Zero);
                return LengthXZ(gap) < (spot.Kind == SpotKind::Bell ? 4.5f : SpotRoom);
            };
            // Looks at the spots of the whole plan, not just this room's, so one behind the wall
            // can keep a place empty too.
            if (std::ranges::none_of(plan.Spots, isNear))
                pieces.push_back(piece);
        }
    }
    // Lamps in two corners
    for (const float side : {-1.0f, 1.0f})
    {
        // Opposite corners: least x with least z, and greatest with greatest. The lamp's back is
        // 0.3 from the wall's line and clears the wall's half thickness of 0.15.
        const Vec3 corner(side * (area.Width() / 2 - 1.0f), 0, side * (area.Depth() / 2 - 0.3f));
        // Added after the walls are done, because models are chosen by the number of pieces so
        // far.
        pieces.push_back({&LampModel, area.Center() + corner, side > 0 ? 180.0f : 0.0f});
    }
    return pieces;
}

// The 0.4 is where FloorLamp has its pole, and 2.12 is just below its cap at 2.32. Keep them in
// step with that table.
std::optional<Vec3> ShadeOf(const Piece& piece)
{
    return piece.Look == &LampModel ? std::optional(piece.Position + HeadingVector(piece.Heading) * 0.4f + Up * 2.12f) : std::nullopt;
}

void Show(Scenery& parts, const Piece& piece, const StationLook& look, const Color& accent)
{
    Add(parts, piece.Look->Parts, piece.Position, piece.Heading, look, accent);
}

// Spots

namespace
{

// Models of spots are built around their origin, not in front of a wall, and can be seen from both
// sides. Frame and screen share their tilt of -20 degrees; the screen is 0.015 nearer to -z and so
// shows on that side.
constexpr Part Console[] = {
    {Cube, Paint::Steel, 0, {0, 0.5f, 0}, {0.9f, 1.0f, 0.55f}},
    {Cube, Paint::Wall, 0, {0, 0.06f, 0}, {1.1f, 0.12f, 0.75f}},
    {Cube, Paint::Own, 0x20262F, {0, 1.12f, 0.015f}, {0.83f, 0.5f, 0.06f}, {-20, 0, 0}},
    {Cube, Paint::Light, 0, {0, 1.12f, 0}, {0.75f, 0.42f, 0.06f}, {-20, 0, 0}},
    {Cube, Paint::Light, 0, {0, 0.75f, -0.28f}, {0.6f, 0.05f, 0.02f}},
    {Cube, Paint::Light, 0, {0, 0.75f, 0.28f}, {0.6f, 0.05f, 0.02f}},
};
// The smaller boxes are thicker, 0.45, then 0.47, then 0.6, so each sticks out of the one around
// it in front and behind.
constexpr Part FixPanel[] = {
    {Cube, Paint::Own, 0x5C2E33, {0, 0.9f, 0}, {0.9f, 1.8f, 0.45f}},
    {Cube, Paint::Own, 0x2A1A1E, {0, 1.15f, 0}, {0.7f, 0.9f, 0.47f}},
    {Cube, Paint::Shine, 0xFFC857, {0, 0.45f, 0}, {0.92f, 0.08f, 0.47f}},
    {Cube, Paint::Own, 0xE8DCC8, {0, 1.15f, 0}, {0.1f, 0.5f, 0.6f}},
    {Sphere, Paint::Shine, 0xE2574C, {0, 1.95f, 0}, {0.25f, 0.25f, 0.25f}},
};
constexpr Part Wisp[] = {
    {Sphere, Paint::Shine, 0x8CBFF2, {0, 1.2f, 0}, {0.18f, 0.18f, 0.18f}},
};
// Nothing here reaches the floor: the plate sits at 0.94.
constexpr Part Bell[] = {
    {Cylinder, Paint::Own, 0x8C6A2B, {0, 0.94f, 0}, {0.6f, 0.03f, 0.6f}},
    {Sphere, Paint::Shine, 0xFFC857, {0, 1.05f, 0}, {0.45f, 0.35f, 0.45f}},
    {Sphere, Paint::Shine, 0xFFF3DC, {0, 1.24f, 0}, {0.1f, 0.1f, 0.1f}},
};

}

// Places are relative to the spot, so the caller has to finish the parts on an object that stands
// there, as MysteryWorld::BuildSpots does.
void ShowSpot(Scenery& parts, const Spot& spot, const StationLook& look, const Color& accent)
{
    // Indexed by the spot's kind: the order has to be that of SpotKind, and a new kind needs a
    // model here.
    constexpr std::array<std::span<const Part>, 4> Looks{Console, FixPanel, Wisp, Bell};
    Add(parts, Looks[static_cast<size_t>(spot.Kind)], Zero, 0.0f, look, accent);
}

// Floors

void LayFloor(Scenery& parts, const Area& area, const Color& tint, const Color& accent, float plate)
{
    const Vec3 middle = area.Center();
    const float width = area.Width(), depth = area.Depth();
    // Rounded to whole plates, which are then stretched to fit: 15 metres at 1.75 make 9 columns
    // of 1.67. Both sides have to be at least half a plate long, since the counts are divided by
    // next.
    const int columns = static_cast<int>(std::round(width / plate)), rows = static_cast<int>(std::round(depth / plate));
    const Vec3 step(width / static_cast<float>(columns), 0, depth / static_cast<float>(rows));
    const Color carpet = Lerp(accent * 0.42f, tint, 0.15f);
    // A dark slab up to 0.04. The plates lie just above it at 0.045 and are 0.05 smaller than
    // their step, so it shows between them as seams.
    parts.Add(Cube, Lit(Lerp(tint, carpet, 0.75f) * 0.7f, 0.3f), middle + Up * 0.02f, {width, 0.04f, depth});

    // Metal along the walls, the zone's colour within; each plate a little different
    constexpr float Shades[] = {0.92f, 1.0f, 1.08f, 1.0f, 1.16f};
    // Rows of metal plates along each wall. Of 8 columns, 2 to 5 are carpet; with 4 or fewer there
    // is none.
    constexpr int Border = 2;
    // Seeded by the size alone, so a floor looks the same each time it is laid, and rooms with
    // equal counts share a pattern.
    Random random(static_cast<uint64_t>(columns * 31 + rows));
    const auto isInside = [](int at, int count) { return at >= Border && at < count - Border; };
    // Each plate is a quad laid flat by a quarter turn about x, so the x and y of its scale are
    // its sides on the floor.
    for (int x = 0; x < columns; ++x)
        for (int z = 0; z < rows; ++z)
            parts.Add(PrimitiveType::Quad, Lit((isInside(x, columns) && isInside(z, rows) ? carpet : tint * 1.2f) * Shades[random.Below(5)], 0.35f),
                      {area.MinX + step.x * (static_cast<float>(x) + 0.5f), 0.045f, area.MinZ + step.z * (static_cast<float>(z) + 0.5f)},
                      {step.x - 0.05f, step.z - 0.05f, 1}, Euler(90, 0, 0));
    // A glowing line across, and a frame in the zone's colour
    parts.Add(Cube, Glow(accent * 0.8f), middle + Up * 0.05f, {width - 1.2f, 0.02f, 0.12f});
    // Both pairs of bars follow the carpet's edge. With 8 columns of 1.75 the frame is 14 - 7 = 7
    // wide, 3.5 to each side of the middle.
    for (const float side : {-0.5f, 0.5f})
    {
        parts.Add(Cube, Lit(accent, 0.3f), middle + Vec3(0, 0.05f, side * (depth - 2 * Border * step.z)), {width - 2 * Border * step.x, 0.02f, 0.1f});
        parts.Add(Cube, Lit(accent, 0.3f), middle + Vec3(side * (width - 2 * Border * step.x), 0.05f, 0), {0.1f, 0.02f, depth - 2 * Border * step.z});
    }
}

void LayCorridor(Scenery& parts, const Corridor& c, const Color& tint, const Color& accent)
{
    const Vec3 middle = c.Area.Center();
    // Lets the rest think in along and across, whichever way the corridor runs.
    const auto size = [&](float along, float across) { return c.AlongZ ? Vec3(across, 0.04f, along) : Vec3(along, 0.04f, across); };
    const float length = c.AlongZ ? c.Area.Depth() : c.Area.Width();
    parts.Add(Cube, Lit(tint, 0.3f), middle + Up * 0.02f, {c.Area.Width(), 0.04f, c.Area.Depth()});
    // About one for every 3 metres, and one at least in a short corridor.
    const int arrows = std::max(1, static_cast<int>(length / 3.0f));
    for (int i = 0; i < arrows; ++i)
    {
        // The middles of equal shares, measured from the corridor's middle: three over 10 metres
        // come at -3.33, 0 and 3.33.
        const float at = ((static_cast<float>(i) + 0.5f) / static_cast<float>(arrows) - 0.5f) * length;
        // Bars as thick as the slab but 0.01 higher, so just their tops glow above it.
        parts.Add(Cube, Glow(accent * 0.6f), middle + Up * 0.03f + (c.AlongZ ? Forward : Right) * at, size(0.12f, 2.6f));
    }
}

}
