/*
 * Registers at program start a step that gives the runner's scene its CraftWorldView, on
 * IslandBlocks' own object.
 */
#include "engine/world/World.h"
#include "games/gloamforge/views/CraftWorldView.h"

namespace Zuvo::Games::Gloamforge
{

static const bool Added = Scenes::Extend(std::string(CraftRunner::Scene), [](World& world)
{
    world.FindFirst<IslandBlocks>()->Owner().Add<CraftWorldView>();
});

}
