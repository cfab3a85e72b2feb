/*
 * Draws the feelers of listening blocks and makes them glow for a while after a sound. Resting
 * feelers are part of the mesh that Paint fills. An ear that hears gets an object of its own
 * instead, listed in _hearing, until Update finds its time over and Calm gives the feelers back to
 * the mesh.
 */
#include "games/gloamforge/views/details/Ears.h"

#include "games/gloamforge/logic/world/BlockTiles.h"
#include "games/gloamforge/views/AtlasBox.h"
#include "games/gloamforge/views/CraftSounds.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;
using namespace Platform;

namespace
{

constexpr double HeardSeconds = 1.4;

/// Four of them on top of the block, each bent outward.
MeshData Feelers()
{
    MeshData mesh;
    mesh.Clear();
    for (int i = 0; i < 4; ++i)
    {
        // Feelers 0 and 3 stand at opposite corners and are the tall ones. Each has a lower post
        // and a thinner one set 0.035 farther out on both axes, which makes the bend.
        const bool east = i % 2 != 0, south = i < 2;
        const float height = i == 0 || i == 3 ? 0.36f : 0.29f, bend = 0.55f * height;
        const auto post = [&](float x, float z, float half, float from, float to)
        { AtlasBox(mesh, {x - half, from, z - half}, {x + half, to, z + half}, BlockTiles::EarTop); };
        post(east ? 0.6875f : 0.3125f, south ? 0.3125f : 0.6875f, 0.035f, 0.0f, bend);
        post(east ? 0.7225f : 0.2775f, south ? 0.2775f : 0.7225f, 0.03f, bend, height);
    }
    return mesh;
}

}

Ears::Ears(IslandView& view)
    : ModelBlocks(view, Block::Ear, {"Ears", {ZuvoMaterials::Lit(Color(0.812f, 0.784f, 0.706f))}, true}), _feelers(MakeMesh("Feelers", Feelers()))
{
}

void Ears::Paint(const Cell& cell, MeshData& mesh) const
{
    // A hearing ear has its glowing object on the same spot, so painting these too would show the
    // feelers twice.
    if (std::ranges::find(_hearing, cell, &Hearing::Cell) == _hearing.end())
        mesh.Append(_feelers->Data(), 0, Compose(CornerOf(cell) + Up, NoRotation, One), 0);
}

void Ears::Removed(const Cell& cell, Block block)
{
    ModelBlocks::Removed(cell, block);
    if (block == Block::Ear)
        Calm(cell);
}

void Ears::Happens(const StageEventNet& event)
{
    if (event.Kind == CraftEventKind::EarHeard && Hear(event.At))
        CraftSounds::At("ear.click", event.At, 0.55f, {0.9f, 1.1f});
}

bool Ears::Hear(const Vec3& at)
{
    constexpr double ClickApart = 0.3;
    const std::optional<Cell> ear = NearestOf(Cells(), at, 2.0f);
    // With no ear within 2 there is nothing to light, but the sound still plays.
    if (!ear)
        return true;
    auto hearing = std::ranges::find(_hearing, *ear, &Hearing::Cell);
    if (hearing == _hearing.end())
    {
        Object& feelers = Build::Part(View.Root, "Heard", _feelers, ZuvoMaterials::Glow(Color(0.561f, 0.965f, 1.0f)), CornerOf(*ear) + Up);
        // The entry must be in the list before the repaint, since Paint looks there. A last click
        // at -100 lets the first one through.
        hearing = _hearing.insert(hearing, {*ear, &feelers, 0.0, -100.0});
        Repaint(*ear);
    }
    // Each sound restarts the glow, even one too soon to click: heard at 10.0 and 10.2, the ear
    // clicks once and glows until 11.6.
    hearing->Until = View.Now + HeardSeconds;
    const bool clicks = View.Now - hearing->ClickedAt >= ClickApart;
    if (clicks)
        hearing->ClickedAt = View.Now;
    return clicks;
}

void Ears::Calm(const Cell& cell)
{
    const auto hearing = std::ranges::find(_hearing, cell, &Hearing::Cell);
    if (hearing == _hearing.end())
        return;
    hearing->Feelers->SetActive(false);
    hearing->Feelers->Destroy();
    // Erased before the repaint, so that Paint draws the resting feelers again. If the block
    // itself is gone, there is nothing to repaint.
    _hearing.erase(hearing);
    if (View.World.Get(cell) == Block::Ear)
        Repaint(cell);
}

void Ears::Update()
{
    // Runs backward because Calm erases from this list.
    for (size_t i = _hearing.size(); i-- > 0;)
    {
        const Hearing& ear = _hearing[i];
        const auto left = static_cast<float>((ear.Until - View.Now) / HeardSeconds);
        // Calm gets a copy of the cell, as it still uses it after erasing the entry that ear
        // refers to.
        if (left <= 0.0f)
            Calm(Cell(ear.Cell));
        else if (!View.Calm)
            ear.Feelers->SetLocalScale({1.0f, 1.0f + 0.2f * View.Wave(38.0f) * left, 1.0f});
    }
}

}
