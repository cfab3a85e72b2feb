/*
 * Puts the ground, the four edge walls and the layout's solids on its owner, then adds the scenery
 * unless the process is headless. Darkness and festival calls go straight on to that scenery and
 * do nothing without it, so a call made before `Build` is lost.
 */
#include "games/townlife/world/TownWorld.h"

#include "engine/graphics/Environment.h"
#include "games/townlife/logic/TownLayout.h"
#include "games/townlife/world/TownNooks.h"
#include "games/townlife/world/TownScenery.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/Solids.h"

namespace Zuvo::Games::TownLife
{

using namespace Logic;
using Platform::Solids::Box;
using Platform::Solids::Post;

void TownWorld::Build()
{
    if (std::exchange(_built, true))
        return;
    constexpr float Side = 2 * TownLayout::Bound;
    // The box is 0.2 high with its middle at -0.1, so its top lies at 0, where the solids stand.
    Box(Owner(), "Ground", {0, -0.1f, 0}, {Side + 6, 0.2f, Side + 6});
    for (const float end : {TownLayout::Bound, -TownLayout::Bound})
    {
        Box(Owner(), "Edge", {0, 2, end}, {Side, 4, 1});
        Box(Owner(), "Edge", {end, 2, 0}, {1, 4, Side});
    }
    for (const TownSolid& solid : TownLayout::Solids())
    {
        // A box is placed by its middle: one 3 high with its centre at 0 is raised by 1.5.
        if (solid.IsPost())
            Post(Owner(), solid.Name, solid.Center, solid.Radius, solid.Height);
        else
            Box(Owner(), solid.Name, solid.Center + Up * (solid.Height / 2), {solid.SizeX, solid.Height, solid.SizeZ});
    }
    Platform::Props::AddSolids(Owner(), TownNooks());
    if (!Platform::Build::Headless())
        _scenery = Owner().Add<TownScenery>();
}

void TownWorld::ApplyDarkness(float dark)
{
    if (_scenery)
        _scenery->ApplyDarkness(dark);
}

void TownWorld::ShowFestival(uint8_t hooks, bool lit)
{
    if (_scenery)
        _scenery->ShowFestival(hooks, lit);
}

void TownWorld::Destroyed()
{
    // The fog setting doesn't belong to this object and would outlast the town.
    Environment::Fog.Enabled = false;
}

}
