/*
 * Builds each torch from three cubes and stands it on the ground or leans it from a wall. PlaceOf
 * finds the foot and the lean from the solid cells around it, and Paint puts the cubes through
 * that matrix.
 */
#include "games/gloamforge/views/details/Torches.h"

#include "games/gloamforge/views/CraftSounds.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;
using namespace Platform;

// The order of the materials matters: Paint passes the index of a part along with its cube.
Torches::Torches(IslandView& view)
    : ModelBlocks(view, Block::Torch, {"Torches", {ZuvoMaterials::Lit(Color::Hex(0x5E4026)), ZuvoMaterials::Glow(Color::Hex(0xFFB13D)),
                                                   ZuvoMaterials::Glow(Color::Hex(0xFFF2B0))}, false})
{
}

Mat4 Torches::PlaceOf(const VoxelGrid& world, const Cell& cell)
{
    constexpr float Lift = 0.18f, ToWall = 0.36f, Lean = 0.6f;
    // Solid ground wins, even if there are walls beside it.
    if (world.IsSolid(cell.Offset(0, -1, 0)))
        return Compose(cell.Feet(), NoRotation, One);
    const auto wall = std::ranges::find_if(FlatSides, [&](const Cell& side) { return world.IsSolid(cell + side); });
    const Vec3 out = wall == FlatSides.end() ? Zero : -WayOf(*wall);
    // A wall towards +x draws the foot 0.36 m that way and tips the stick to -x by about 31
    // degrees, as its slope is 0.6. With no wall, out is zero and the torch stays upright, only
    // lifted.
    return Compose(cell.Feet() + Up * Lift - out * ToWall, FromToRotation(Up, Normalize(Up + out * Lean)), One);
}

void Torches::Paint(const Cell& cell, MeshData& mesh) const
{
    struct Part
    {
        Vec3 At, Size;
    };
    // Stick, flame and its core: a cube of each material
    constexpr Part Parts[] = {{{0, 0.28f, 0}, {0.09f, 0.56f, 0.09f}}, {{0, 0.62f, 0}, Vec3(0.16f)}, {{0, 0.66f, 0}, Vec3(0.088f)}};
    const Mat4 place = PlaceOf(View.World, cell);
    for (int i = 0; i < static_cast<int>(std::size(Parts)); ++i)
        mesh.Append(UnitMesh::Cube()->Data(), 0, place * Compose(Parts[i].At, NoRotation, Parts[i].Size), i);
}

void Torches::Placed(const Cell& cell, Block block)
{
    ModelBlocks::Placed(cell, block);
    if (block == Block::Torch && !View.Quiet)
        CraftSounds::At("whoosh", cell.Feet() + Up * 0.6f, 0.25f, 1.6f);
}

}
