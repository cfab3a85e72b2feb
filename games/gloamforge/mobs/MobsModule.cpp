#include "engine/world/World.h"
#include "games/gloamforge/mobs/CraftMobViews.h"

namespace Zuvo::Games::Gloamforge
{

static const bool Added = Scenes::Extend("Gloamforge", [](World& world) { world.Create("Creatures").Add<CraftMobViews>(); });

}
