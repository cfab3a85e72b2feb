/*
 * Hangs icicles in the island's mesh and lets single ones come loose as bodies of their own. A
 * crack event swaps the nearest icicle for a shivering body of the same shape; a fall event sends
 * a loose one down, or cracks one first if none is loose. Update settles and moves the busy drops.
 * Paint leaves out cells that have a busy drop in `_drops`, so that no icicle shows twice.
 */
#include "games/gloamforge/views/details/Icicles.h"

#include "games/gloamforge/blocks/CraftParticles.h"
#include "games/gloamforge/blocks/atlas/BlockAtlas.h"
#include "games/gloamforge/logic/world/BlockTiles.h"
#include "games/gloamforge/views/AtlasBox.h"
#include "games/gloamforge/views/CraftSounds.h"
#include "platform/scenery/Build.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

constexpr double FallSeconds = 0.34, ShiverSeconds = 3.0;

/// Four boxes, each narrower than the one above.
void AddPoint(MeshData& mesh, Vec3 top, float length, float width, int column)
{
    // The lengths add up to 1, so the tip lies `length` below the top, which Move counts on. At
    // 0.8 m the boxes end 0.208, 0.432, 0.64 and 0.8 m down.
    constexpr float Widths[] = {1.0f, 0.7f, 0.45f, 0.2f}, Lengths[] = {0.26f, 0.28f, 0.26f, 0.2f};
    for (int i = 0; i < 4; ++i)
    {
        const float half = Widths[i] * width * 0.5f, bottom = top.y - Lengths[i] * length;
        AtlasBox(mesh, {top.x - half, bottom, top.z - half}, {top.x + half, top.y, top.z + half}, BlockTiles::Icicle, (column + 3 * i) % 12, 3 * i);
        top.y = bottom;
    }
}

/// Most have a smaller one beside them.
void AddIcicle(MeshData& mesh, const Cell& cell, const Vec3& root)
{
    // The shape follows from the cell alone, so Crack can build the same icicle again for the
    // loose body.
    const float length = Icicles::LengthOf(cell), width = 0.24f + 0.1f * CellHash(cell, 2);
    const Vec3 top = root + Vec3(CellHash(cell, 3) - 0.5f, 0.0f, CellHash(cell, 4) - 0.5f) * 0.3f;
    AddPoint(mesh, top, length, width, 0);
    if (CellHash(cell, 5) >= 0.6f)
        return;
    const Vec3 aside(CellHash(cell, 6) < 0.5f ? -0.17f : 0.17f, 0.0f, CellHash(cell, 7) < 0.5f ? -0.13f : 0.13f);
    AddPoint(mesh, top + aside, 0.5f * length, 0.6f * width, 6);
}

Vec3 RootOf(const Cell& cell)
{
    return cell.Feet() + Up;
}

float Across(const Vec3& a, const Vec3& b)
{
    return glm::distance(Vec2(a.x, a.z), Vec2(b.x, b.z));
}

}

Icicles::Icicles(IslandView& view) : ModelBlocks(view, Block::Icicle, {"Icicles", {view.Drawing.Lit()}, true}) {}

float Icicles::LengthOf(const Cell& cell)
{
    return 0.62f + 0.3f * CellHash(cell, 1);
}

void Icicles::Paint(const Cell& cell, MeshData& mesh) const
{
    if (!IsCracking(cell))
        AddIcicle(mesh, cell, RootOf(cell));
}

bool Icicles::IsCracking(const Cell& cell) const
{
    return std::ranges::any_of(_drops, [&](const Drop& drop) { return drop.Busy && drop.Cell == cell; });
}

void Icicles::Crumbs(const Vec3& at, int count) const
{
    CraftParticles::Emit(CraftFx::Dust, BlockAtlas::ColorOf(Block::Icicle, View.Spec.Biome), at, count);
}

void Icicles::Happens(const StageEventNet& event)
{
    if (event.Kind == CraftEventKind::IcicleCrack)
    {
        CrackNear(event.At);
        CraftSounds::At("icicle.crack", event.At, 0.8f, {0.94f, 1.06f});
    }
    else if (event.Kind == CraftEventKind::IcicleFell)
    {
        FallNear(event.At);
        CraftSounds::At("icicle.fall", event.At, 0.9f, {0.94f, 1.06f});
    }
}

void Icicles::CrackNear(const Vec3& at)
{
    if (const std::optional<Cell> cell = NearestOf(Cells(), at, 1.5f); cell && !IsCracking(*cell))
        Crack(*cell);
}

/// The event tells where it lands: it may hang anywhere above.
void Icicles::FallNear(const Vec3& at)
{
    // Loose drops go first, measured flat. `within` shrinks with each better match, so the nearest
    // wins; one already falling is passed over.
    float within = 0.9f;
    Drop* falling = nullptr;
    for (Drop& drop : _drops)
        if (const float across = Across(drop.Hang, at); drop.Busy && !drop.FellAt && across < within)
        {
            within = across;
            falling = &drop;
        }
    if (!falling)
    {
        std::optional<Cell> above;
        // `within` is still 0.9 here, as no drop was found. The height between icicle and landing
        // point doesn't count.
        for (const Cell& cell : Cells())
            if (const float across = Across(cell.Center(), at); static_cast<float>(cell.Y + 1) >= at.y && across < within && !IsCracking(cell))
            {
                within = across;
                above = cell;
            }
        if (!above)
            return Crumbs(at + Up * 0.15f, 10);
        falling = &Crack(*above);
    }
    falling->FellAt = View.Now;
    falling->Land = at;
}

Icicles::Drop& Icicles::Crack(const Cell& cell)
{
    // Released drops are used again with their body. Adding one may move the others in memory, so
    // a Drop reference taken before this call must not be used after it.
    auto free = std::ranges::find(_drops, false, &Drop::Busy);
    if (free == _drops.end())
    {
        Object& body = Platform::Build::Part(View.Root, "Icicle", MakeMesh("Icicle"), View.Drawing.Lit(), Zero);
        free = _drops.insert(_drops.end(), Drop{.Body = &body});
    }
    Drop& drop = *free;
    // This also clears `FellAt` and `Land` of the last fall. Busy must be set before Repaint, or
    // Paint would still draw the icicle.
    drop = {.Cell = cell, .Body = drop.Body, .Hang = RootOf(cell), .CrackedAt = View.Now, .Busy = true};
    MeshData& shape = drop.Body->Get<MeshRenderer>()->Mesh->Edit();
    shape.Clear();
    AddIcicle(shape, cell, Zero);
    drop.Body->SetLocalPosition(drop.Hang);
    drop.Body->SetActive(true);
    Repaint(cell);
    Crumbs(drop.Hang - Up * 0.08f, 4);
    return drop;
}

void Icicles::Update()
{
    for (Drop& drop : _drops)
        if (drop.Busy)
        {
            Settle(drop);
            if (drop.Busy)
                Move(drop);
        }
}

/// It lands; or it never fell, and hangs as before; or it is gone without a word, and must fall somewhere.
void Icicles::Settle(Drop& drop)
{
    if (drop.FellAt)
    {
        if (View.Now - *drop.FellAt < FallSeconds)
            return;
        Crumbs(drop.Land + Up * 0.15f, 16);
        Release(drop);
    }
    else if (View.Now - drop.CrackedAt > ShiverSeconds)
    {
        // If the block is still there, it goes back into the mesh. If not, the fall starts now,
        // and the branch above ends it 0.34 s later.
        if (View.World.Get(drop.Cell) == Block::Icicle)
            return Release(drop);
        drop.FellAt = View.Now;
        drop.Land = FloorUnder(drop.Hang);
    }
}

void Icicles::Move(Drop& drop) const
{
    if (!drop.FellAt)
    {
        const float shiver = View.Calm ? 0.006f : 0.018f;
        drop.Body->SetLocalPosition(drop.Hang + Vec3(View.Wave(53.0f), 0.0f, View.Wave(61.0f, 0.5f * Pi)) * shiver);
        return;
    }
    // Its tip meets the ground.
    const auto fallen = static_cast<float>((View.Now - *drop.FellAt) / FallSeconds);
    // Squared, so it speeds up: after 0.17 s it has come a quarter of the way. Settle runs first
    // and releases it in time, so `fallen` stays below 1.
    drop.Body->SetLocalPosition(Lerp(drop.Hang, drop.Land + Up * LengthOf(drop.Cell), fallen * fallen));
}

void Icicles::Release(Drop& drop)
{
    // Cleared before Repaint, as Paint skips a cell with a busy drop.
    drop.Busy = false;
    drop.Body->SetActive(false);
    if (View.World.Get(drop.Cell) == Block::Icicle)
        Repaint(drop.Cell);
}

Vec3 Icicles::FloorUnder(const Vec3& point) const
{
    const Cell from = Cell::Of(point);
    // `Hang` is the top of the icicle's cell and so belongs to the cell above: one less is its
    // own. Without a floor the fall ends 2 m down.
    const int floor = View.World.StandAtOrBelow(from.X, from.Y - 1, from.Z, 1);
    return {point.x, floor < 0 ? point.y - 2.0f : static_cast<float>(floor), point.z};
}

}
