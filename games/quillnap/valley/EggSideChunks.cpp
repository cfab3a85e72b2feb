/*
 * Sorts the solid props and landforms beside the valley into a grid of squares, once, and then
 * finds the squares that come near a point. A filled square keeps indices into the sides' lists, a
 * collider count and a box around its circles. The constructor also measures how far these boxes
 * stick out, because the search has to look that much wider.
 */
#include "games/quillnap/valley/EggSideChunks.h"

#include <algorithm>
#include <cmath>

namespace Zuvo::Games::Quillnap
{

namespace
{
constexpr float GridMinX = -1650, GridMinZ = -100;
}

void EggSideChunks::Chunk::Cover(float x, float z, float radius)
{
    MinX = std::min(MinX, x - radius);
    MaxX = std::max(MaxX, x + radius);
    MinZ = std::min(MinZ, z - radius);
    MaxZ = std::max(MaxZ, z + radius);
}

float EggSideChunks::Chunk::DistanceSq(float x, float z) const
{
    // Inside the box the zero wins: for a box from 10 to 20, x = 26 gives 6 and x = 15 gives 0.
    const float dx = std::max({MinX - x, x - MaxX, 0.0f}), dz = std::max({MinZ - z, z - MaxZ, 0.0f});
    return dx * dx + dz * dz;
}

// A point outside the grid, which spans x from −1650 to 1650, counts to the edge column instead of
// indexing past the cells.
int EggSideChunks::ColumnOf(float x) { return std::clamp(static_cast<int>(std::floor((x - GridMinX) / Size)), 0, Columns - 1); }
int EggSideChunks::RowOf(float z) { return std::clamp(static_cast<int>(std::floor((z - GridMinZ) / Size)), 0, Rows - 1); }

EggSideChunks::Chunk& EggSideChunks::Make(float x, float z)
{
    const int column = ColumnOf(x), row = RowOf(z);
    auto& cell = _cells[column + row * Columns];
    if (!cell)
        cell = std::make_unique<Chunk>(Chunk{.Column = column, .Row = row});
    return *cell;
}

EggSideChunks::EggSideChunks(const ValleySides& sides) : _cells(Columns * Rows)
{
    for (size_t i = 0; i < sides.Props.size(); ++i)
    {
        const Prop& prop = sides.Props[i];
        if (!prop.Blocks())
            continue;
        Chunk& chunk = Make(prop.Position.x, prop.Position.z);
        chunk.Props.push_back(static_cast<int>(i));
        chunk.Cover(prop.Position.x, prop.Position.z, prop.Radius);
        ++chunk.Colliders;
    }
    for (size_t i = 0; i < sides.Landforms.size(); ++i)
    {
        const Landform& landform = sides.Landforms[i];
        Chunk& chunk = Make(landform.Centre.x, landform.Centre.z);
        chunk.Landforms.push_back(static_cast<int>(i));
        for (int k = 0; k < landform.PartCount; ++k)
        {
            const LandformPart& part = sides.Parts[landform.FirstPart + k];
            chunk.Cover(part.Centre.x, part.Centre.z, part.Radius);
            ++chunk.Colliders;
        }
    }
    for (const auto& cell : _cells)
    {
        if (!cell)
            continue;
        _all.push_back(cell.get());
        _colliders += cell->Colliders;
        const float x = GridMinX + Size * cell->Column, z = GridMinZ + Size * cell->Row;
        // Column 16 starts at x = −50. A prop at x = 45 with radius 8 reaches 53, so it sticks out
        // by 53 + 50 − 100 = 3.
        _reach = std::max({_reach, x - cell->MinX, cell->MaxX - x - Size, z - cell->MinZ, cell->MaxZ - z - Size});
    }
}

void EggSideChunks::Near(float x, float z, float radius, std::vector<Chunk*>& into) const
{
    into.clear();
    const float around = _reach + radius;
    // A circle can reach in from a square that lies outside the radius itself, so the search is
    // widened by the largest overhang. The box test then drops what is still too far. The result
    // goes by rows, not by distance.
    for (int row = RowOf(z - around); row <= RowOf(z + around); ++row)
        for (int column = ColumnOf(x - around); column <= ColumnOf(x + around); ++column)
            if (Chunk* chunk = _cells[column + row * Columns].get(); chunk && chunk->DistanceSq(x, z) <= radius * radius)
                into.push_back(chunk);
}

}
