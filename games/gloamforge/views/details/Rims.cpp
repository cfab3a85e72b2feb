/*
 * Finds where the island's columns border on empty ones, draws a glowing strip there and lets the
 * wind blow from the nearest edge. TopOf keeps each column's height in `_tops`; Paint compares
 * neighbours by it and notes the edge cells in `_edges`, which Update searches for the wind.
 * Changed drops the kept height and marks squares when it differs.
 */
#include "games/gloamforge/views/details/Rims.h"

#include "games/gloamforge/logic/world/IslandScan.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

/// Bright at its lower edge.
std::shared_ptr<Texture> FadeStrip()
{
    constexpr int Rows = 32;
    Picture picture(2, Rows);
    for (int y = 0; y < Rows; ++y)
    {
        const float left = 1.0f - (static_cast<float>(y) + 0.5f) / Rows;
        picture.At(0, y) = picture.At(1, y) = Color32(White.WithAlpha(left * left));
    }
    // Clamped, so the bright edge doesn't bleed into the faint one.
    return MakeTexture("gloamforge-rim", std::move(picture), {.Wrap = TextureWrap::Clamp});
}

/// On the edge block's top and on its outer side.
void AddStrip(MeshData& mesh, const Cell& top, const Cell& side)
{
    // The faces lie 0.5 from the middle; 0.012 more keeps the strips from flickering against them.
    // Both quads are turned so that their bright ends meet at the block's outer edge.
    constexpr float Off = 0.512f;
    const Vec3 out = WayOf(side), middle = top.Center();
    AddQuad(mesh, middle + Up * Off, Up, -out, 0.5f, 0.5f, Vec2(0.0f), Vec2(1.0f));
    AddQuad(mesh, middle + out * Off, out, -Up, 0.5f, 0.5f, Vec2(0.0f), Vec2(1.0f));
}

}

Rims::Rims(IslandView& view)
    : IslandDetail(view),
      _glow(Platform::ZuvoMaterials::NewFade(FadeStrip())),
      _layer(view.Drawing.AddLayer({"Rims", {_glow}, false}, [this](const LandSquare& square, MeshData& mesh) { Paint(square, mesh); })),
      _tops(static_cast<size_t>(view.World.SizeX() * view.World.SizeZ()), Unknown),
      _edges(static_cast<size_t>(IslandScan::SquaresAcross(view.World.SizeX()) * IslandScan::SquaresAcross(view.World.SizeZ()))),
      _wind(view.Root, "void.wind", {.Reach = 9.0f, .Full = 2.5f})
{
    for (size_t i = 0; i < _edges.size(); ++i)
        _layer.Mark(static_cast<int>(i));
}

int Rims::TopOf(int x, int z)
{
    // Outside the world counts as void, so blocks at its border get a rim too.
    if (!View.World.In(x, 0, z))
        return Void;
    int& top = _tops[static_cast<size_t>(x + z * View.World.SizeX())];
    // Filled on first use. An empty column runs down to -1, which is `Void`.
    if (top == Unknown)
        for (top = View.World.SizeY() - 1; top > Void && !View.World.IsSolid(x, top, z);)
            --top;
    return top;
}

void Rims::Changed(const Cell& cell, Block, Block)
{
    // Read before the entry is reset, as it still holds the old height. With a top of 12, digging
    // at 9 changes nothing and ends here.
    const int before = TopOf(cell.X, cell.Z);
    _tops[static_cast<size_t>(cell.X + cell.Z * View.World.SizeX())] = Unknown;
    if (TopOf(cell.X, cell.Z) == before)
        return;
    _layer.MarkAt(cell);
    // The neighbours' strips depend on this column too, and may belong to another square.
    for (const Cell& side : FlatSides)
        _layer.MarkAt(cell + side);
}

void Rims::Paint(const LandSquare& square, MeshData& mesh)
{
    std::vector<Cell>& edges = _edges[static_cast<size_t>(square.Index)];
    edges.clear();
    for (int z = square.Z0; z < square.Z1; ++z)
        for (int x = square.X0; x < square.X1; ++x)
        {
            const Cell top{x, TopOf(x, z), z};
            bool isEdge = false;
            for (const Cell& side : FlatSides)
                if (top.Y != Void && TopOf(x + side.X, z + side.Z) == Void)
                {
                    AddStrip(mesh, top, side);
                    isEdge = true;
                }
            // Listed once, even when a corner has strips on several sides.
            if (isEdge)
                edges.push_back(top);
        }
}

void Rims::Update()
{
    _glow->BaseColor = Color(0.886f, 0.863f, 1.0f, 0.16f + 0.3f * Clamp01(View.Look.Darkness));
    if (_look.Due(View.Now, 0.25f))
    {
        constexpr float Heard = 9.0f;
        // Shrinks with each find, so a later square must offer a nearer edge to win.
        float within = Heard;
        _nearest.reset();
        for (const std::vector<Cell>& edges : _edges)
            if (const std::optional<Cell> cell = NearestOf(edges, View.Focus, within))
            {
                _nearest = cell->Center();
                within = glm::distance(cell->Center(), View.Focus);
            }
    }
    _wind.Play(_nearest, View.Focus, 0.4f);
}

}
