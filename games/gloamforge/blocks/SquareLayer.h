#pragma once

#include <functional>
#include <map>

#include "games/gloamforge/blocks/DrawnPart.h"
#include "games/gloamforge/logic/world/ChunkStreamer.h"

namespace Zuvo::Games::Gloamforge
{

/// The columns of one square, 32 × 32 of them or what is left at the island's edge. Ends are exclusive.
struct LandSquare
{
    int Index;
    int X0, Z0, X1, Z1;
};

/// Details that aren't faces of blocks: surfaces of lava, glowing rims, lichen, icicles. One mesh shows all of a square's, built
/// when a camera comes near.
class SquareLayer
{
public:
    /// Writes what a square shows into an empty mesh of one sub-mesh.
    using Painter = std::function<void(const LandSquare&, MeshData&)>;

    SquareLayer(Object& island, const Logic::VoxelGrid& grid, Logic::ChunkStreamer& stream, DrawnPart::Look look, Painter paint);

    /// A square has something to show from now on, or other things than before.
    void Mark(int square);
    /// The square that this cell is in; none outside the island.
    void MarkAt(const Logic::Cell& cell);

    /// For details that stand in cells: those of a square, in the order they came. Marks it.
    void Add(const Logic::Cell& cell);
    void Remove(const Logic::Cell& cell);
    const std::vector<Logic::Cell>& CellsOf(int square) const;

    /// Whether any of it is in reach of the camera.
    bool Shows() const;

private:
    friend class IslandDrawing;

    struct Square
    {
        bool Used = false, Changed = false;
        std::vector<Logic::Cell> Cells;
        DrawnPart Part;
    };

    void Build(int index, bool afresh);
    void Release(int index);
    Bounds BoxOf(const LandSquare& square) const;

    Object& _island;
    const Logic::VoxelGrid& _grid;
    Logic::ChunkStreamer& _stream;
    DrawnPart::Look _look;
    Painter _paint;
    std::vector<Square> _squares;
};

/// Adds a flat piece whose front faces along the normal. The same corner twice paints all of it with one pixel.
void AddQuad(MeshData& mesh, const Vec3& center, const Vec3& normal, const Vec3& up, float halfWidth, float halfHeight,
             const Vec2& uvMin, const Vec2& uvMax);

/// What makes one cell's detail differ from the next: 0..1, the same on every device.
float CellHash(const Logic::Cell& cell, int salt);

}
