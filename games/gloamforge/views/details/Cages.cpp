/*
 * Tracks spawner cages, and lends one light and one humming loop to the nearest that stands in the
 * dark. Placed and Removed keep the list, Look refreshes who is awake and picks the nearest, and
 * Update applies that pick each time it runs.
 */
#include "games/gloamforge/views/details/Cages.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

Cages::Cages(IslandView& view)
    : IslandDetail(view), _light(view.Root.AddChild("CageLight").Add<Light>()), _hum(view.Root, "spawner.hum", {.Reach = 10.0f, .Full = 4.0f})
{
    _light.Tint = Color(0.784f, 0.125f, 0.235f);
    _light.Range = 4.5f;
    _light.Intensity = 0.0f;
}

void Cages::Placed(const Cell& cell, Block block)
{
    if (block != Block::Spawner)
        return;
    _cages.push_back({cell, !View.World.LitCell(cell)});
    _check.Now();
}

void Cages::Removed(const Cell& cell, Block block)
{
    if (block != Block::Spawner)
        return;
    std::erase_if(_cages, [&](const Cage& cage) { return cage.Cell == cell; });
    _check.Now();
}

void Cages::Look()
{
    // Starting at 14 makes this the reach as well: an awake cage at 14 or farther is not picked.
    float nearest = 14.0f;
    _nearest.reset();
    for (Cage& cage : _cages)
    {
        const bool awake = !View.World.LitCell(cage.Cell);
        // Told just when the state flips, so a cage that stays as it was costs no redraw.
        if (std::exchange(cage.Awake, awake) != awake)
            View.Drawing.LookChanged(cage.Cell);
        const Vec3 at = cage.Cell.Center();
        if (const float distance = glm::distance(at, View.Focus); awake && distance < nearest)
        {
            nearest = distance;
            _nearest = at;
        }
    }
}

void Cages::Update()
{
    if (_check.Due(View.Now, 0.25f))
        Look();
    const std::optional<Vec3> at = View.Over ? std::nullopt : _nearest;
    _light.Intensity = !at ? 0.0f : View.Calm ? 0.55f : 0.3f + 0.55f * View.Flicker(7.0f, 3.1f);
    if (at)
        _light.Owner().SetLocalPosition(*at);
    _hum.Play(at, View.Focus, 0.5f);
}

}
