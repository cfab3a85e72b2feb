/*
 * Covers the sides of lichen cells with small overlapping patches and places two roaming lights
 * among them. Grown chooses the sides from the solid neighbors, and AddPatches scatters patches
 * there by hashes of the cell, so a repaint gives the same picture. PlaceLights moves the lights
 * to lichen near the viewer twice a second, and Update lets them swell.
 */
#include "games/gloamforge/views/details/GlowLichen.h"

#include "games/gloamforge/blocks/atlas/BlockAtlas.h"
#include "games/gloamforge/logic/world/BlockTiles.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

constexpr int FirstLevel = static_cast<int>(FlatSides.size());

void AddPatches(MeshData& mesh, const Cell& cell, int side)
{
    // The wall is at 0.5 from the center. Patches start just short of it, and each later one lies
    // 0.002 farther into the cell.
    constexpr float Inset = 0.02f / BlockAtlas::Size, Off = 0.488f, Layer = 0.002f;    // Patches that overlap must not flicker.
    const Vec3 way = WayOf(Sides[side]), up = side >= FirstLevel ? Forward : Up, aside = glm::cross(-way, up);
    const int count = 4 + static_cast<int>(2.99f * CellHash(cell, 20 + side));
    for (int i = 0; i < count; ++i)
    {
        // There are at most six patches to a side, so steps of eight keep the sides from sharing a
        // number.
        const int q = 8 * side + i;
        // What the patch leaves free is how far it may shift. At size 0.2 its middle moves up to
        // 0.4 from the center, and its edge ends at 0.5, within the face.
        const float size = 0.14f + 0.16f * CellHash(cell, q + 30), free = 1.0f - size;
        const Vec3 at = cell.Center() + way * (Off - Layer * static_cast<float>(i)) + up * ((CellHash(cell, q + 50) - 0.5f) * free) +
                        aside * ((CellHash(cell, q + 40) - 0.5f) * free);
        // The piece of tile matches the patch: size 0.25 takes 4 of 16 units and starts between 0
        // and 12, so it stays inside the tile.
        const Vec2 from = Vec2(CellHash(cell, q + 60), CellHash(cell, q + 70)) * (16.0f * free), to = from + 16.0f * size;
        AddQuad(mesh, at, -way, up, size * 0.5f, size * 0.5f, BlockAtlas::TileUv(BlockTiles::GlowLichen, from.x, from.y) + Inset,
                BlockAtlas::TileUv(BlockTiles::GlowLichen, to.x, to.y) - Inset);
    }
}

}

GlowLichen::GlowLichen(IslandView& view) : ModelBlocks(view, Block::GlowLichen, {"Glow lichen", {view.Drawing.Glow()}, false})
{
    for (Light*& light : _lights)
    {
        light = &view.Root.AddChild("LichenLight").Add<Light>();
        light->Tint = Color(0.498f, 0.91f, 0.816f);
        light->Range = 2.8f;
        light->Intensity = 0.0f;
    }
}

std::vector<int> GlowLichen::Grown(const VoxelGrid& world, const Cell& cell)
{
    std::vector<int> sides;
    // The flat sides come first, and two of them are enough. Ceiling and floor are tried while
    // nothing is found, so there is one of them at most.
    for (int side = 0; side < 6 && sides.size() < 2 && (side < FirstLevel || sides.empty()); ++side)
        if (world.IsSolid(cell + Sides[side]))
            sides.push_back(side);
    return sides;
}

void GlowLichen::Paint(const Cell& cell, MeshData& mesh) const
{
    for (const int side : Grown(View.World, cell))
        AddPatches(mesh, cell, side);
}

void GlowLichen::PlaceLights()
{
    constexpr float Reach = 16.0f;
    constexpr int Apart = 6;    // cells, squared
    const std::optional<Cell> first = NearestOf(Cells(), View.Focus, Reach);
    std::optional<Cell> second;
    float within = Reach;
    // The second light goes to the nearest lichen that is not close to the first. Cells 2, 1 and 1
    // apart give 6 and are too close, while 2, 2 and 0 give 8 and will do.
    for (const Cell& cell : Cells())
        if (const float distance = glm::distance(cell.Center(), View.Focus); first && distance < within && SquaredDistance(cell, *first) > Apart)
        {
            within = distance;
            second = cell;
        }
    const std::optional<Cell> cells[] = {first, second};
    for (size_t i = 0; i < _lights.size(); ++i)
    {
        _lights[i]->SetEnabled(cells[i].has_value());
        if (cells[i])
            _lights[i]->Owner().SetLocalPosition(cells[i]->Center());
    }
}

void GlowLichen::Update()
{
    // When the last lichen is gone this goes on until PlaceLights has switched the lights off.
    // Testing the first is enough, since the second is never on without it.
    if (Cells().empty() && !_lights[0]->IsEnabled())
        return;
    if (_pick.Due(View.Now, 0.5f))
        PlaceLights();
    for (size_t i = 0; i < _lights.size(); ++i)
        _lights[i]->Intensity = View.Calm ? 0.5f : 0.42f + 0.1f * View.Wave(0.7f, 2.1f * static_cast<float>(i));
}

}
