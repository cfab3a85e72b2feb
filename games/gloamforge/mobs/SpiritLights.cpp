/*
 * Finds the two nearest shown mobs that shine within reach of the camera, and moves two shared
 * lights onto them in each frame. A light without a mob is dimmed to 0 and kept for the next one.
 */
#include "games/gloamforge/mobs/SpiritLights.h"

#include "games/gloamforge/mobs/MobView.h"

namespace Zuvo::Games::Gloamforge
{

void SpiritLights::Update(const Surroundings& around, std::span<MobView* const> views)
{
    constexpr float Reach = 24.0f;
    std::array<const MobView*, 2> lit{};
    const auto isNearer = [&](const MobView& view, const MobView* than)
    {
        // Near is asked first and fails without a camera, so Eye holds a value here.
        return !than || glm::distance(view.Feet(), *around.Eye) < glm::distance(than->Feet(), *around.Eye);
    };
    for (const MobView* view : views)
    {
        if (!view->IsShown() || !around.Near(view->Feet(), Reach) || !view->Shine())
            continue;
        // With mobs at 10 and 15 m chosen, one at 8 m leaves 8 and 10.
        if (isNearer(*view, lit[0]))
            lit = {view, lit[0]};
        else if (isNearer(*view, lit[1]))
            lit[1] = view;
    }
    if (lit[0] && !_lights[0])
        for (Light*& light : _lights)
        {
            light = &around.Root.AddChild("Spirit light").Add<Light>();
            light->Tint = MobColors::SpiritLight;
            light->Range = 6.0f;
        }
    for (size_t i = 0; _lights[0] && i < lit.size(); ++i)
    {
        _lights[i]->Intensity = lit[i] ? *lit[i]->Shine() : 0.0f;
        if (lit[i])
            _lights[i]->Owner().SetPosition(lit[i]->Muzzle().value_or(lit[i]->Feet() + Up));
    }
}

}
