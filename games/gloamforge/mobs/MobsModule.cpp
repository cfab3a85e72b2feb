/*
 * Hooks into the runner's scene during static initialisation, adding a "Creatures" object that
 * carries CraftMobViews.
 */
#include "engine/world/World.h"
#include "games/gloamforge/mobs/CraftMobViews.h"
#include "games/gloamforge/session/CraftRunner.h"

namespace Zuvo::Games::Gloamforge
{

static const bool Added = Scenes::Extend(std::string(CraftRunner::Scene), [](World& world) { world.Create("Creatures").Add<CraftMobViews>(); });

}
