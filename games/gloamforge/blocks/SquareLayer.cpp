/*
 * Keeps the details of an island in squares of 32 × 32 columns and paints a square's mesh when the
 * streamer's turn comes to it. Mark, directly or through MarkAt, Add and Remove, only notes that a
 * square is out of date and tells the streamer. The painting happens later, when IslandDrawing
 * passes a task on to Build. Two free functions help painters: AddQuad for flat pieces and
 * CellHash for variation.
 */
#include "games/gloamforge/blocks/SquareLayer.h"

#include <algorithm>

namespace Zuvo::Games::Gloamforge
{

using Logic::Cell;

SquareLayer::SquareLayer(Object& island, const Logic::VoxelGrid& grid, Logic::ChunkStreamer& stream, DrawnPart::Look look, Painter paint)
    : _island(island), _grid(grid), _stream(stream), _look(std::move(look)), _paint(std::move(paint)), _squares(stream.SquareCount())
{
}

void SquareLayer::Mark(int square)
{
    if (square < 0 || square >= static_cast<int>(_squares.size()))
        return;
    // A square stays in use even after its last cell is removed: it must be painted once more, or
    // the old detail would remain visible.
    _squares[square].Used = _squares[square].Changed = true;
    _stream.SetSquareUsed(square, true);
    _stream.StaleSquare(square);
}

void SquareLayer::MarkAt(const Cell& cell)
{
    // Height 0 stands in for the cell's own, so only the column decides.
    if (_grid.In(cell.X, 0, cell.Z))
        Mark(_stream.SquareOfCell(cell.X, cell.Z));
}

void SquareLayer::Add(const Cell& cell)
{
    const int square = _stream.SquareOfCell(cell.X, cell.Z);
    std::vector<Cell>& cells = _squares[square].Cells;
    // A cell that is already there isn't added twice, but its square is still marked and painted
    // again.
    if (std::find(cells.begin(), cells.end(), cell) == cells.end())
        cells.push_back(cell);
    Mark(square);
}

void SquareLayer::Remove(const Cell& cell)
{
    const int square = _stream.SquareOfCell(cell.X, cell.Z);
    std::erase(_squares[square].Cells, cell);
    Mark(square);
}

const std::vector<Cell>& SquareLayer::CellsOf(int square) const
{
    return _squares[square].Cells;
}

bool SquareLayer::Shows() const
{
    return std::any_of(_squares.begin(), _squares.end(), [](const Square& square) { return square.Part.HasFaces(); });
}

void SquareLayer::Build(int index, bool afresh)
{
    Square& square = _squares[index];
    // The exchange comes first, so the mark is cleared even if the square is painted afresh
    // anyway. A square not in use keeps its mark untouched.
    if (!square.Used || !(std::exchange(square.Changed, false) || afresh))
        return;
    const Int2 corner = _stream.SquareOf(index) * 32;
    // For square (2, 1) the corner is (64, 32); on an island 80 wide, X1 is 80 instead of 96.
    const LandSquare land{index, corner.x, corner.y, std::min(_grid.SizeX(), corner.x + 32), std::min(_grid.SizeZ(), corner.y + 32)};
    MeshData mesh;
    mesh.Clear();
    _paint(land, mesh);
    square.Part.Show(_island, _look, BoxOf(land), std::move(mesh));
}

void SquareLayer::Release(int index)
{
    // The mark may go, because a square that comes back is built afresh. Its cells and its use are
    // kept for that.
    _squares[index].Changed = false;
    _squares[index].Part.Hide();
}

Bounds SquareLayer::BoxOf(const LandSquare& square) const
{
    return {Vec3(square.X0, 0, square.Z0), Vec3(square.X1, _grid.SizeY(), square.Z1)};
}

void AddQuad(MeshData& mesh, const Vec3& center, const Vec3& normal, const Vec3& up, float halfWidth, float halfHeight,
             const Vec2& uvMin, const Vec2& uvMax)
{
    // Normal and up must be unit vectors at right angles, or the piece comes out narrower than
    // asked.
    const Vec3 aside = glm::cross(normal, up) * halfWidth, rise = up * halfHeight;
    const uint32_t first = static_cast<uint32_t>(mesh.Positions.size());
    mesh.Positions.insert(mesh.Positions.end(), {center - aside - rise, center - aside + rise, center + aside + rise, center + aside - rise});
    mesh.Normals.insert(mesh.Normals.end(), 4, normal);
    mesh.Uvs.insert(mesh.Uvs.end(), {uvMin, {uvMin.x, uvMax.y}, uvMax, {uvMax.x, uvMin.y}});
    mesh.Triangles[0].insert(mesh.Triangles[0].end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

float CellHash(const Cell& cell, int salt)
{
    uint32_t h = static_cast<uint32_t>(cell.X) * 73856093u ^ static_cast<uint32_t>(salt) * 2654435761u ^
                 static_cast<uint32_t>(cell.Z) * 83492791u ^ static_cast<uint32_t>(cell.Y) * 19349663u;
    h = (h ^ h >> 13) * 1274126177u;
    // Both sides of the xor fit in 24 bits, so the result is at most 1 - 2^-24 and never reaches
    // 1. The sums above are unsigned, so overflow and negative coordinates wrap in a defined way.
    return static_cast<float>((h & 0xFFFFFF) ^ h >> 16) * 0x1p-24f;
}

}
