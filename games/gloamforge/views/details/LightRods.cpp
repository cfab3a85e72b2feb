/*
 * Models a light rod from three boxes and sets up the hum that Update, in the header, plays from
 * the nearest one.
 */
#include "games/gloamforge/views/details/LightRods.h"

#include "games/gloamforge/logic/world/BlockTiles.h"
#include "games/gloamforge/views/AtlasBox.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

LightRods::LightRods(IslandView& view)
    : ModelBlocks(view, Block::LightRod, {"Light rods", {view.Drawing.Glow()}, false}), _hum(view.Root, "lightrod.hum", {.Reach = 6.0f, .Full = 1.5f})
{
}

void LightRods::Paint(const Cell& cell, MeshData& mesh) const
{
    struct Part
    {
        float Half, From, To;
        int X, Y;
    };
    // Foot, post and tip: each begins at the height where the last one ends, so no gap shows. The
    // tip stops at 0.98, inside the cell.
    for (const Part& part : {Part{0.16f, 0.0f, 0.0625f, 2, 0}, Part{0.0625f, 0.0625f, 0.94f, 7, 4}, Part{0.09f, 0.94f, 0.98f, 6, 8}})
        AtlasBox(mesh, cell.Feet() + Vec3(-part.Half, part.From, -part.Half), cell.Feet() + Vec3(part.Half, part.To, part.Half), BlockTiles::LightRod,
                 part.X, part.Y);
}

}
