#include "games/gloamforge/logic/generation/AirPieces.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

namespace
{

constexpr int BigCave = 200;    ///< cells

}

void AirPieces::Find(const Site& site)
{
    _site = &site;
    _piece.assign(site.Grid.CellCount(), 0);
    _worth.assign(2, 0);
    Except = Worthless;
    const std::span<const uint8_t> cells = site.Grid.RawCells();
    const int columns = static_cast<int>(site.Height.size());
    for (int y = 0, cell = 0; y < site.Grid.SizeY(); ++y)
        for (int column = 0; column < columns; ++column, ++cell)
            if (cells[cell] == 0 && y < site.Height[column] && _piece[cell] == 0)
                Label(cell);
}

void AirPieces::Label(int start)
{
    const VoxelGrid& grid = _site->Grid;
    const uint16_t id = static_cast<uint16_t>(_worth.size());
    bool open = false;
    _queue.assign(1, start);
    _piece[start] = id;
    for (size_t next = 0; next < _queue.size(); ++next)
    {
        const Cell at = grid.CellAt(_queue[next]);
        for (const Cell& side : Sides6)
        {
            const Cell to = at + side;
            if (!grid.In(to) || grid.Get(to) != Block::Air)
                continue;
            if (to.Y >= _site->HeightAt(to.X, to.Z))
                open = true;
            else if (uint16_t& piece = _piece[grid.Index(to)]; piece == 0)
            {
                piece = id;
                _queue.push_back(grid.Index(to));
            }
        }
    }
    const int size = static_cast<int>(_queue.size());
    if (open || size >= RealCave)
        _worth.push_back(open ? 3 : size >= BigCave ? 2 : 1);
    else
        for (int cell : _queue)
            _piece[cell] = Worthless;
}

int AirPieces::Worth(int x, int y, int z) const
{
    const VoxelGrid& grid = _site->Grid;
    if (!grid.In(x, y, z) || grid.Get(x, y, z) != Block::Air)
        return 0;
    if (y >= _site->HeightAt(x, z))
        return 3;
    const int piece = _piece[grid.Index(x, y, z)];
    return piece == Except ? 0 : _worth[piece];
}

}
