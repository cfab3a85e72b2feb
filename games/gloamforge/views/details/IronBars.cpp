/*
 * Builds iron bars from thin boxes: four bars and two rails on each side of the cell that has no
 * solid neighbour. AxesOf turns a side into three axes, so that one piece of code draws all six.
 */
#include "games/gloamforge/views/details/IronBars.h"

#include "games/gloamforge/logic/world/BlockTiles.h"
#include "games/gloamforge/views/AtlasBox.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

constexpr float BarHalf = 0.035f, Inset = 0.07f;

/// Which of a point's three numbers says what.
struct Axes
{
    int Out, Along, Across;
};

Axes AxesOf(const Logic::Cell& side)
{
    // For the side below, `Out` is y, the bars run along x and are spread over z.
    return side.Y != 0 ? Axes{1, 0, 2} : side.X != 0 ? Axes{0, 1, 2} : Axes{2, 1, 0};
}

}

void IronBars::Paint(const Logic::Cell& cell, MeshData& mesh) const
{
    constexpr float Bars[] = {0.125f, 0.375f, 0.625f, 0.875f}, Rails[] = {0.06f, 0.94f};
    for (const Logic::Cell& side : Sides)
    {
        if (View.World.IsSolid(cell + side))
            continue;
        const auto [out, along, across] = AxesOf(side);
        // The grille lies inside its cell: from 0.895 to 0.965 on a positive side, from 0.035 to
        // 0.105 on a negative one.
        const float plane = side.X + side.Y + side.Z > 0 ? 1.0f - Inset : Inset;
        /// All the way along one axis, at one place of the other
        const auto rod = [&, out = out](int length, int place, float at, int x, int y)
        {
            // The three axes differ, so each number of both corners is set once.
            Vec3 min, max;
            min[length] = 0.0f;
            max[length] = 1.0f;
            min[place] = at - BarHalf;
            max[place] = at + BarHalf;
            min[out] = plane - BarHalf;
            max[out] = plane + BarHalf;
            AtlasBox(mesh, CornerOf(cell) + min, CornerOf(cell) + max, Logic::BlockTiles::IronBars, x, y);
        };
        for (int i = 0; i < 4; ++i)
            rod(along, across, Bars[i], 4 * i + 1, 6);
        for (const float rail : Rails)
            rod(across, along, rail, 0, 13);
    }
}

}
