/*
 * Draws lava into one mesh per land square and keeps it moving, glowing and sounding. The
 * constructor scans the island and marks the squares with lava; Changed marks them again when
 * blocks change. Painting a square adds its faces and, where there is a sea, picks its cells to
 * light from, which are gathered for all squares in `_seaLights`. Update drifts and dims the
 * shared material and now and then starts bubbles and embers near the view's focus.
 */
#include "games/gloamforge/views/details/LavaSurface.h"

#include "games/gloamforge/blocks/CraftParticles.h"
#include "games/gloamforge/blocks/atlas/BlockAtlas.h"
#include "games/gloamforge/logic/world/IslandScan.h"
#include "games/gloamforge/views/CraftSounds.h"
#include "games/gloamforge/views/ModelBlocks.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

constexpr float Surface = 0.875f;    // of its cell
constexpr int SeaTop = 9;            // No sea lies higher.

bool Hides(Block block)
{
    // Lava hides lava, so no faces are drawn inside a pool.
    return Blocks::IsLava(block) || Blocks::IsOpaque(block);
}

constexpr int Tiles = 8;             // A side of the picture, in metres.

/// The atlas shows a metre of lava, which on a whole sea would be a pattern: here it cools and glows in wide patches, too.
std::shared_ptr<Texture> WideLava()
{
    constexpr int Patch = 4;    // pixels
    const Picture& tile = BlockAtlas::LavaTexture()->Pixels();
    Picture wide(tile.Width * Tiles, tile.Height * Tiles);
    // One turn of the sine spans the picture's width. The factors below are whole numbers, so the
    // waves meet again at its left and right edges and the picture can repeat.
    const auto wave = [step = 2.0f * Pi / static_cast<float>(wide.Width)](int along, float phase)
    { return std::sin(step * static_cast<float>(along) + phase); };
    for (int y = 0; y < wide.Height; ++y)
        for (int x = 0; x < wide.Width; ++x)
        {
            // Rounded down to steps of 4 pixels, so heat comes in square patches: pixels 8 to 11
            // all count as 8.
            const int px = x / Patch * Patch, py = y / Patch * Patch;
            const float heat = wave(2 * px + py, 0.0f) + wave(3 * py - px, 1.3f) + wave(3 * px - 2 * py, 4.1f) + 0.6f * wave(5 * px + 4 * py, 2.2f);
            // The waves reach 3.6 at most. A heat of 0 gives 0.556, hardly any glow; from 1.6 on
            // the glow is full.
            const float glow = SmoothStep(0.55f, 1.0f, (heat + 2.0f) / 3.6f);
            // Green and blue fade faster than red: a glow of 0.5 leaves 0.5, 0.25 and 0.125 of
            // them.
            const Color cooled(glow, glow * glow, glow * glow * glow);    // to red
            wide.At(x, y) = Color32(tile.At(x % tile.Width, y % tile.Height).ToColor() * cooled);
        }
    return MakeTexture("gloamforge-lava-sea", std::move(wide), {.Filter = TextureFilter::Point, .Mips = true});
}

/// All but the surface.
void AddSides(const VoxelGrid& world, const Cell& cell, MeshData& mesh)
{
    const Vec3 corner = CornerOf(cell);
    // Under more lava the side goes up to the full metre, or a gap would show between the two
    // cells.
    const float height = Blocks::IsLava(world.Get(cell.Offset(0, 1, 0))) ? 1.0f : Surface;
    for (const Cell& side : FlatSides)
    {
        // Nothing is drawn towards the outside of the world.
        if (!world.In(cell + side) || Hides(world.Get(cell + side)))
            continue;
        const Vec3 out = WayOf(side);
        // The picture is placed by world position in metres, so it runs on from one cell to the
        // next.
        const Vec2 from(side.X != 0 ? corner.z : corner.x, corner.y);
        AddQuad(mesh, corner + Vec3(0.5f, height * 0.5f, 0.5f) + out * 0.5f, out, Up, 0.5f, height * 0.5f, from, from + Vec2(1.0f, height));
    }
    if (!Hides(world.Get(cell.Offset(0, -1, 0))))
        AddQuad(mesh, corner + Vec3(0.5f, 0.0f, 0.5f), -Up, Forward, 0.5f, 0.5f, {corner.x, corner.z}, {corner.x + 1.0f, corner.z + 1.0f});
}

}

LavaSurface::LavaSurface(IslandView& view)
    : IslandDetail(view),
      _material(Platform::ZuvoMaterials::NewUnlitTextured(WideLava())),
      _layer(view.Drawing.AddLayer({"Lava", {_material}, false}, [this](const LandSquare& square, MeshData& mesh)
      {
          AddFaces(View.World, square, mesh);
          if (_hasSea)
              FindSeaLights(square);
      }))
{
    _material->MapScale = Vec2(1.0f / Tiles);
    const IslandScan scan = IslandScan::Of(view.World);
    _hasSea = scan.HasSea;
    // The layer's painter uses `_hasSea` and `_lightsOf`, so both are set before the first square
    // is marked.
    _lightsOf.resize(scan.SeaSquares.size());
    for (size_t i = 0; i < scan.SeaSquares.size(); ++i)
        if (scan.SeaSquares[i])
            _layer.Mark(static_cast<int>(i));
    for (const int index : scan.Cells)
        if (const Cell cell = view.World.CellAt(index); view.World.Get(cell) == Block::Lava)
            _layer.MarkAt(cell);
}

/// Lava beside it may show another side now, also across the border of its square.
void LavaSurface::Changed(const Cell& cell, Block before, Block now)
{
    // A cell that was lava counts too, so that its old faces go.
    if (Blocks::IsLava(before) || Blocks::IsLava(now))
        _layer.MarkAt(cell);
    for (const Cell& side : Sides)
        if (const Cell beside = cell + side; Blocks::IsLava(View.World.Get(beside)))
            _layer.MarkAt(beside);
}

void LavaSurface::AddFaces(const VoxelGrid& world, const LandSquare& square, MeshData& mesh)
{
    const auto isSurface = [&](int x, int y, int z) { return Blocks::IsLava(world.Get(x, y, z)) && !Hides(world.Get(x, y + 1, z)); };
    for (int y = 0; y < world.SizeY(); ++y)
        for (int z = square.Z0; z < square.Z1; ++z)
            for (int x = square.X0; x < square.X1; ++x)
            {
                if (Blocks::IsLava(world.Get(x, y, z)))
                    AddSides(world, {x, y, z}, mesh);
                // The sea is wide: its surface is drawn in long strips.
                if (!isSurface(x, y, z) || (x > square.X0 && isSurface(x - 1, y, z)))
                    continue;
                int end = x + 1;
                while (end < square.X1 && isSurface(end, y, z))
                    ++end;
                const auto length = static_cast<float>(end - x);
                const Vec2 from(x, z);
                AddQuad(mesh, Vec3(from.x + length * 0.5f, static_cast<float>(y) + Surface, from.y + 0.5f), Up, Forward, length * 0.5f, 0.5f, from,
                        from + Vec2(length, 1.0f));
            }
}

/// One in each piece of `Apart` × `Apart` columns: the open surface that is nearest to its middle.
void LavaSurface::FindSeaLights(const LandSquare& square)
{
    constexpr int Apart = 7;
    std::vector<Cell>& lights = _lightsOf[static_cast<size_t>(square.Index)];
    lights.clear();
    for (int z0 = square.Z0; z0 < square.Z1; z0 += Apart)
        for (int x0 = square.X0; x0 < square.X1; x0 += Apart)
        {
            std::optional<Cell> best;
            // More than any cell of a piece can reach: the farthest corner is 3 and 3 from the
            // middle, which makes 18 against 49. So any open sea in the piece gives a light.
            int nearest = Apart * Apart;
            for (int y = 0; y < SeaTop; ++y)
                for (int z = z0; z < std::min(z0 + Apart, square.Z1); ++z)
                    for (int x = x0; x < std::min(x0 + Apart, square.X1); ++x)
                    {
                        const int distance = SquaredDistance({x, 0, z}, {x0 + Apart / 2, 0, z0 + Apart / 2});
                        // The distance is flat and must be smaller to win, so of two surfaces in
                        // one column the lower stays.
                        if (distance >= nearest || View.World.Get(x, y, z) != Block::LavaSea || Hides(View.World.Get(x, y + 1, z)))
                            continue;
                        nearest = distance;
                        best = Cell{x, y, z};
                    }
            if (best)
                lights.push_back(*best);
        }
    // Put together anew from all squares. This may move the list in memory, so a span from
    // SeaLights() must not be kept across a repaint.
    _seaLights.clear();
    for (const std::vector<Cell>& some : _lightsOf)
        _seaLights.insert(_seaLights.end(), some.begin(), some.end());
    View.LightsChanged = true;
}

/// A place on the open sea, when chance finds one.
std::optional<Cell> LavaSurface::SeaNear(float reach) const
{
    for (int attempt = 0; attempt < 4; ++attempt)
    {
        const Vec2 way = Random::Shared().InsideUnitDisc() * reach;
        Cell cell = Cell::Of(View.Focus + Vec3(way.x, 0.0f, way.y));
        // Goes down from above the sea, so the first sea cell met is the top one. An opaque block
        // on the way ends this attempt, as does leaving the world.
        for (cell.Y = SeaTop; View.World.In(cell) && !Blocks::IsOpaque(View.World.Get(cell)); --cell.Y)
            if (View.World.Get(cell) == Block::LavaSea)
                return cell;
    }
    return std::nullopt;
}

void LavaSurface::Bubble(const Cell& cell, const FloatRange& volume, const FloatRange& pitch) const
{
    CraftSounds::At("lava.bubble", cell.Feet() + Up * Surface, volume.Pick(Random::Shared()), pitch);
}

void LavaSurface::ThrowEmbers(const Cell& cell) const
{
    const Vec3 at = CornerOf(cell) + Vec3(Random::Shared().Range(0.15f, 0.85f), Surface + 0.05f, Random::Shared().Range(0.15f, 0.85f));
    CraftParticles::Emit(CraftFx::Embers, Color(1.0f, 0.549f, 0.149f), at, Random::Shared().Range(1, 3));
}

void LavaSurface::Update()
{
    // Cut to less than 1000 s while still a double: a float would lose its fine steps as the time
    // grows.
    const auto t = static_cast<float>(std::fmod(View.Now, 1000.0));
    const float bright = (View.Calm ? 0.95f : 0.88f + 0.12f * View.Wave(0.8f)) * View.LavaGlow;
    // The drift is in metres a second, and the division makes it a share of the picture: after 100
    // s, 3.1 m are 0.3875 of it.
    _material->MapOffset = {Wrap(0.031f * t / Tiles, 1.0f), Wrap(0.017f * t / Tiles, 1.0f)};
    _material->BaseColor = Color(bright, bright, bright);

    const std::vector<Cell>& pools = View.Cells.Of(Block::Lava);
    // The pools are checked first, so the timer isn't asked on an island without them.
    if (!pools.empty() && _bubble.Due(View.Now, {1.0f, 2.6f}))
        if (const auto cell = RandomNear(pools, View.Focus, 14.0f))
            Bubble(*cell, {0.4f, 0.6f}, {0.85f, 1.15f});
    if (!pools.empty() && _embers.Due(View.Now, 0.3f))
        if (const auto cell = RandomNear(pools, View.Focus, 20.0f))
            ThrowEmbers(*cell);
    if (_hasSea && _seaEmbers.Due(View.Now, 0.25f))
        if (const auto cell = SeaNear(16.0f))
            ThrowEmbers(*cell);
    if (_hasSea && _seaBubble.Due(View.Now, {0.9f, 2.2f}))
        if (const auto cell = SeaNear(12.0f))
            Bubble(*cell, {0.3f, 0.5f}, {0.8f, 1.1f});
}

}
