/*
 * Draws each bed as nine boxes from a fixed table. ModelBlocks is told which block to handle, and
 * Paint appends the boxes to the mesh it is given, shifted to the cell's corner.
 */
#include "games/gloamforge/views/details/Beds.h"

#include "games/gloamforge/logic/world/BlockTiles.h"
#include "games/gloamforge/views/AtlasBox.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

struct Part
{
    Vec3 Min, Max;
    int Tile;
};
// Corners are fractions of a cell, with the head at high z. Parts rest on each other: the frame
// ends at 0.3 where blanket and sheet begin, and the pillow starts at the sheet's top, 0.44.
constexpr Part Parts[] = {
    {{0.04f, 0.0f, 0.04f}, {0.16f, 0.14f, 0.16f}, BlockTiles::Planks},    // legs
    {{0.84f, 0.0f, 0.04f}, {0.96f, 0.14f, 0.16f}, BlockTiles::Planks},
    {{0.04f, 0.0f, 0.84f}, {0.16f, 0.14f, 0.96f}, BlockTiles::Planks},
    {{0.84f, 0.0f, 0.84f}, {0.96f, 0.14f, 0.96f}, BlockTiles::Planks},
    {{0.02f, 0.14f, 0.02f}, {0.98f, 0.3f, 0.98f}, BlockTiles::Planks},    // frame
    {{0.0f, 0.0f, 0.94f}, {1.0f, 0.62f, 1.0f}, BlockTiles::Planks},       // headboard
    {{0.04f, 0.3f, 0.03f}, {0.96f, 0.47f, 0.72f}, BlockTiles::BedBlanket},
    {{0.05f, 0.3f, 0.72f}, {0.95f, 0.44f, 0.95f}, BlockTiles::Wool},      // sheet
    {{0.14f, 0.44f, 0.75f}, {0.86f, 0.56f, 0.93f}, BlockTiles::Wool},     // pillow
};

}

Beds::Beds(IslandView& view) : ModelBlocks(view, Block::Bed, {"Beds", {view.Drawing.Lit()}, true}) {}

void Beds::Paint(const Cell& cell, MeshData& mesh) const
{
    for (const Part& part : Parts)
        AtlasBox(mesh, CornerOf(cell) + part.Min, CornerOf(cell) + part.Max, part.Tile);
}

}
