/*
 * Draws the soul flames near the focus as one mesh, plays their crackle and the hum of glow
 * clusters, and names the step sound for soul sand. Update has Build refill the mesh when a flame
 * was placed or removed, when a flicker is due or when the focus has moved on. Add then shapes
 * each flame from six boxes, with noise over time and a hash of its cell.
 */
#include "games/gloamforge/views/details/SoulFlames.h"

#include "games/gloamforge/logic/world/BlockTiles.h"
#include "platform/audio/AudioDirector.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

SoulFlames::SoulFlames(IslandView& view)
    : IslandDetail(view),
      _flames(view.Root, "Soul flames", view.Drawing.Glow()),
      _crackle(view.Root, "soulflame.crackle", {.Reach = 9.0f, .Full = 2.5f}),
      _hum(view.Root, "glow.hum", {.Reach = 7.0f, .Full = 2.0f})
{
    Platform::AudioDirector::StepSurface = [&world = view.World](const Vec3& feet) -> std::optional<std::string>
    {
        // Half a metre below the feet lies within the block one stands on: feet at height 5 look
        // at 4.5, so at the cell of height 4.
        if (world.Get(Cell::Of(feet - Up * 0.5f)) == Block::SoulSand)
            return "soulsand.step";
        return std::nullopt;
    };
}

SoulFlames::~SoulFlames()
{
    // The hook is static and refers to this view's world, so left in place it could be called
    // after that world is gone.
    Platform::AudioDirector::StepSurface = nullptr;
}

void SoulFlames::Update()
{
    const std::vector<Cell>& flames = View.Cells.Of(Block::SoulFlame);
    if (_look.Due(View.Now, 0.25f))
        _anyNear = NearestOf(flames, View.Focus, 40.0f).has_value();
    // Far ones stand still.
    const bool flickers = _anyNear && _flicker.Due(View.Now, View.Calm ? 0.3f : 0.08f);
    // The exchange stands first, so the flag is cleared whatever the other conditions say.
    // _builtAt starts far away, which makes the first Update build.
    if (std::exchange(_changed, false) || flickers || !View.Near(_builtAt, 4.0f))
        Build();
    _crackle.PlayNearest(flames, View.Focus, View.Now, 0.45f);
    _hum.PlayNearest(View.Cells.Of(Block::GlowCluster), View.Focus, View.Now, 0.3f);
}

void SoulFlames::Build()
{
    // The focus may drift 4 m before a rebuild, so flames within 44 m are in the mesh even then.
    constexpr float Seen = 48.0f;
    _builtAt = View.Focus;
    MeshData& mesh = _flames.Refill();
    for (const Cell& cell : View.Cells.Of(Block::SoulFlame))
        if (View.Near(cell.Center(), Seen))
            Add(mesh, cell);
}

void SoulFlames::Add(MeshData& mesh, const Cell& cell) const
{
    // The shift hangs on the cell alone, so a flame keeps its foot over all rebuilds.
    const Vec3 foot = cell.Feet() + Vec3(CellHash(cell, 91) - 0.5f, 0.0f, CellHash(cell, 92) - 0.5f) * 0.2f;
    const float seed = 50.0f * CellHash(cell, 90), swing = View.Calm ? 0.4f : 1.0f;
    // Wrapped before it becomes a float, which would lose the small steps of a large time.
    const auto t = static_cast<float>(std::fmod(View.Now, 1000.0));
    const auto flicker = [&](float x, float y) { return swing * (Noise(x, y) - 0.5f); };    // around 0
    // With all noise at 0.5, tall is 0.06, height 0.36 and tongue 0.2. Calm narrows the swing
    // around these same middles.
    const float tall = 0.12f * (flicker(3.3f * t, seed) + 0.5f), core = flicker(4.1f * t + 7.0f, seed) + 0.5f,
                tip = flicker(2.7f * t + 13.0f, seed) + 0.5f, height = tall + 0.3f, tongue = (tall + 0.26f) * 0.5f + 0.04f;
    const float x = 0.08f * flicker(1.9f * t, seed + 3.0f), z = 0.08f * flicker(1.7f * t, seed + 5.0f);

    const auto box = [&](const Vec3& min, const Vec3& max, int row) { AtlasBox(mesh, foot + min, foot + max, BlockTiles::SoulFlame, 4, row); };
    box({-0.26f, 0.0f, -0.26f}, {0.26f, 0.06f, 0.26f}, 0);
    box({-0.19f, 0.04f, -0.19f}, {0.19f, height, 0.19f}, 3);
    // The core moves half as far sideways as the tip above it, so the flame bends instead of
    // sliding.
    box({0.5f * x - 0.11f, 0.08f, 0.5f * z - 0.11f}, {0.5f * x + 0.11f, 0.28f + 0.14f * core, 0.5f * z + 0.11f}, 8);
    box({x - 0.06f, height, z - 0.06f}, {x + 0.06f, height + 0.1f + 0.12f * tip, z + 0.06f}, 12);
    box({0.12f, 0.04f, -0.05f}, {0.22f, tongue + 0.06f + 0.14f * tip, 0.05f}, 5);
    box({-0.05f, 0.04f, -0.22f}, {0.05f, tongue + tall + 0.05f, -0.12f}, 5);
}

}
