/*
 * Draws flowers as buds or open blossoms, and gives the open ones eyes that turn to the viewer.
 * The plants are painted into the blocks' mesh and change when ReadClock sees one open or close.
 * The eyes live in a mesh of their own that TurnEyes refills five times a second, so following and
 * blinking need no repaint of the plants. FootOf and SizeOf depend on the cell alone, which keeps
 * eyes, sound and plant together.
 */
#include "games/gloamforge/views/details/Eyeblossoms.h"

#include "games/gloamforge/logic/stage/shared/Waking.h"
#include "games/gloamforge/logic/world/BlockTiles.h"
#include "games/gloamforge/views/CraftSounds.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

Vec3 FootOf(const Cell& cell)
{
    // A hash of 0.5 leaves the flower in the middle, and one of 0 moves it 0.15 aside.
    return cell.Feet() + Vec3(CellHash(cell, 82) - 0.5f, 0.0f, CellHash(cell, 83) - 0.5f) * 0.3f;
}

float SizeOf(const Cell& cell)
{
    return 0.9f + 0.25f * CellHash(cell, 81);
}

}

Eyeblossoms::Eyeblossoms(IslandView& view)
    : ModelBlocks(view, Block::Eyeblossom, {"Eyeblossoms", {view.Drawing.Lit()}, true}), _eyes(view.Root, "Eyeblossom eyes", view.Drawing.Glow())
{
}

void Eyeblossoms::Removed(const Cell& cell, Block block)
{
    ModelBlocks::Removed(cell, block);
    if (block == Block::Eyeblossom)
        _open.erase(cell);
}

void Eyeblossoms::Paint(const Cell& cell, MeshData& mesh) const
{
    const Vec3 foot = FootOf(cell);
    const float size = SizeOf(cell), stem = 0.34f * size, reach = 0.16f * size;
    const auto box = [&](const Vec3& min, const Vec3& max, int x, int y) { AtlasBox(mesh, foot + min, foot + max, BlockTiles::Eyeblossom, x, y); };
    box({-0.03f, 0, -0.03f}, {0.03f, stem, 0.03f}, 1, 0);
    box({-0.17f * size, 0.04f, -0.025f}, {-0.03f, 0.07f, 0.025f}, 0, 4);
    box({-0.025f, 0.08f, 0.03f}, {0.025f, 0.11f, 0.15f * size}, 0, 9);
    // A closed flower is a bud with a tip. An open one has four flat petals around a middle that
    // carries the eyes.
    if (!IsOpen(cell))
    {
        box({-0.065f, stem, -0.065f}, {0.065f, stem + reach, 0.065f}, 12, 0);
        box({-0.035f, stem + reach, -0.035f}, {0.035f, stem + 0.2f * size, 0.035f}, 6, 6);
        return;
    }
    const float low = stem + 0.03f, high = stem + 0.055f;
    box({0.04f, low, -0.045f}, {reach, high, 0.045f}, 5, 2);
    box({-reach, low, -0.045f}, {-0.04f, high, 0.045f}, 5, 7);
    box({-0.045f, low, 0.04f}, {0.045f, high, reach}, 7, 2);
    box({-0.045f, low, -reach}, {0.045f, high, -0.04f}, 7, 9);
    box({-0.05f, stem, -0.05f}, {0.05f, stem + 0.1f * size, 0.05f}, 12, 12);
}

void Eyeblossoms::Update()
{
    if (Cells().empty())
        return _eyes.Show(false);
    // The clock is read before the test for open flowers below, or the first to open would never
    // be noticed.
    if (View.Playing && _check.Due(View.Now, 0.25f))
        ReadClock();
    if (!View.AllAwake && _open.empty())
        return _eyes.Show(false);
    // Hiding the whole mesh for 0.14 seconds is the blink, so all flowers blink together.
    if (_blink.Due(View.Now, {3.0f, 8.0f}))
        _shutUntil = View.Now + 0.14;
    _eyes.Show(View.Now >= _shutUntil);
    if (_turn.Due(View.Now, 0.2f))
        TurnEyes();
}

void Eyeblossoms::ReadClock()
{
    // Gathered apart from _open, because the sound must choose among those that opened just now.
    std::vector<Cell> opened;
    for (const Cell& cell : Cells())
    {
        const bool open = Waking::EyeblossomOpen(View.Spec, View.Look.Clock, cell);
        if (open == _open.contains(cell))
            continue;
        if (open)
            opened.push_back(cell);
        else
            _open.erase(cell);
        Repaint(cell);
    }
    _open.insert(opened.begin(), opened.end());
    // Those that were open before anybody came have opened long ago.
    const std::optional<Cell> heard = _clockSeen ? NearestOf(opened, View.Focus, 24.0f) : std::nullopt;
    if (heard)
        CraftSounds::At("eyeblossom.open", FootOf(*heard) + Up * 0.4f, 0.55f, {0.94f, 1.06f});
    _clockSeen = true;
}

void Eyeblossoms::TurnEyes()
{
    constexpr float Seen = 40.0f, Half = 0.022f;
    MeshData& mesh = _eyes.Refill();
    for (const Cell& cell : Cells())
    {
        // At size 1 the eyes sit at 0.39, halfway up the open middle, which spans 0.34 to 0.44.
        const Vec3 eye = FootOf(cell) + Up * (0.39f * SizeOf(cell));
        const Vec3 way(View.Focus.x - eye.x, 0.0f, View.Focus.z - eye.z);
        if (!IsOpen(cell) || glm::length(way) > Seen)
            continue;
        // With the viewer straight above or below there is no direction to normalize, so the eyes
        // look forward.
        const Vec3 ahead = glm::length(way) > 0.01f ? Normalize(way) : Forward, aside(ahead.z, 0.0f, -ahead.x);
        for (const float side : {-1.0f, 1.0f})
        {
            // Pushed out by 0.05, half the middle's width. The eyes are 0.052 apart and 0.044
            // wide, which leaves a gap of 0.008.
            const Vec3 pupil = eye + ahead * 0.05f + aside * (0.026f * side);
            AtlasBox(mesh, pupil - Half, pupil + Half, BlockTiles::EyeblossomEye, 7, 7);
        }
    }
}

}
