#include "games/scp/views/FogView.h"

#include <algorithm>

#include <fmt/format.h>

#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Scp
{

using namespace Logic;
using namespace Platform;

void FogView::Set(int cell, float level)
{
    if (cell < 0 || cell >= std::ssize(_cells))
        return;
    Cell& now = _cells[static_cast<size_t>(cell)];
    now.Level = level;
    if (level >= FrostFrom && !now.Frost)
        now.Frost = Freeze(_shell.Map().Cells[static_cast<size_t>(cell)]);
    if (now.Frost)
        now.Frost->SetEnabled(level >= FrostFrom);
}

void FogView::Fill(float level)
{
    for (int cell = 0; cell < std::ssize(_cells); ++cell)
        Set(cell, level);
    _here = level;
}

float FogView::At(const Vec3& point) const
{
    const SiteCell* cell = _shell.Map().CellAt({point.x, 0.0f, point.z});
    return cell ? _cells[static_cast<size_t>(cell->Index)].Level : 0.0f;
}

MeshRenderer* FogView::Freeze(const SiteCell& cell)
{
    FaceMesh& faces = _shell.Builder().Faces();
    for (int z = 9 * cell.Z; z < 9 * cell.Z + 9; ++z)
        for (int x = 9 * cell.X; x < 9 * cell.X + 9; ++x)
            if (_shell.Map().At(x, z) != Tile::Wall)
                FreezeTile(x, z);
    if (faces.IsEmpty())
        return nullptr;
    if (!_mist)
    {
        _mist = ZuvoMaterials::NewUnlitTextured(SiteAtlas::Texture());
        _mist->BaseColor = Color::Hex(0xAEB8C3);
    }
    MeshRenderer& frost = _shell.Show(_shell.CellRoot(cell.Index), faces.Take(fmt::format("Frost {},{}", cell.X, cell.Z), true));
    frost.Materials = {_shell.Lit(), _mist};
    return &frost;
}

/// Patches on the floor, a rim along the walls, an icicle and a mound of mist.
void FogView::FreezeTile(int x, int z)
{
    FaceMesh& faces = _shell.Builder().Faces();
    const uint32_t h = static_cast<uint32_t>(z) * 19349663u ^ 0x9E3779B9u ^ static_cast<uint32_t>(x) * 73856093u;
    std::array<float, 8> chance;
    for (int k = 0; k < 8; ++k)
        chance[static_cast<size_t>(k)] = static_cast<float>(h >> (4 * k) & 15) / 15.0f;

    const Vec3 corner(x, 0, z);
    for (int q = 0; q < 4; ++q)
        if (chance[static_cast<size_t>(q)] >= 0.35f)
        {
            const float x0 = corner.x + 0.5f * static_cast<float>(q & 1), z0 = corner.z + 0.5f * static_cast<float>(q >> 1);
            faces.Floor(x0, z0, x0 + 0.5f, z0 + 0.5f, 0.012f, SiteSurface::Frost);
        }

    std::array<bool, 4> open;    // by TileEdges
    for (size_t side = 0; side < 4; ++side)
    {
        const TileEdge& edge = TileEdges[side];
        open[side] = _shell.Map().At(x + edge.X, z + edge.Z) != Tile::Wall;
        if (!open[side])
            faces.Wall(corner + edge.A + edge.Normal * 0.01f, corner + edge.B + edge.Normal * 0.01f, edge.Normal, 0.0f,
                       0.35f + 0.4f * chance[4], SiteSurface::Frost);
    }
    if (std::ranges::count(open, true) == 4)
        return;
    if (chance[5] > 0.55f)
        faces.Post(corner + Vec3(0.2f + 0.6f * chance[6], 0.0f, 0.2f + 0.6f * chance[7]), 0.03f,
                   _shell.Height() - 0.15f - 0.3f * chance[4], _shell.Height(), SiteSurface::Frost, FaceMesh::Caps::Bottom);
    if (_shell.Map().At(x, z) == Tile::Floor && chance[3] > 0.45f)
        Mist(x, z, chance, open);
}

/// It gathers along walls, and stretches along corridors.
void FogView::Mist(int x, int z, const std::array<float, 8>& chance, const std::array<bool, 4>& open)
{
    const auto [north, south, east, west] = open;
    const float size = 0.6f + 0.35f * chance[2], spread = 0.8f + 0.5f * chance[1], height = 0.12f + 0.16f * chance[0];
    const auto offset = [size](bool far, bool near, float free) {
        return !far ? 0.5f - size / 3 : !near ? size / 3 - 0.5f : 0.3f * (free - 0.5f);
    };
    const bool alongX = east && west;
    const float rx = (alongX ? spread : size) / 2, rz = (alongX ? size : spread) / 2, shift = 0.7f * spread * (chance[5] - 0.5f);
    const Vec3 at = SiteMap::Center(x, z) + Vec3(offset(east, west, chance[6]), 0.0f, offset(north, south, chance[7]));

    FaceMesh& faces = _shell.Builder().Faces();
    faces.Use(1);
    faces.Dome(at, rx, rz, height, SiteSurface::Mist);
    faces.Dome(at + (alongX ? Right : Forward) * shift, 0.64f * rx, 0.64f * rz, 0.7f * height, SiteSurface::Mist);
    faces.Use(0);
}

}
