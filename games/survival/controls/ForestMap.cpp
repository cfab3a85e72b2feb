#include "games/survival/controls/ForestMap.h"

#include <memory>

namespace Zuvo::Games::Survival
{

using namespace Logic;

ForestMap::ForestMap(uint64_t seed) : Seed(seed), Ponds(PondPlan::For(seed)), Dens(ScoutPlan::For(seed)), Shrine(ShrinePlan::For(seed))
{
    for (const NodeSpec& node : ForestLayout::Nodes(seed))
        Nodes.emplace(node.Id, node.Position);
}

const ForestMap& ForestMap::Of(uint64_t seed)
{
    static std::unique_ptr<ForestMap> last;
    if (!last || last->Seed != seed)
        last = std::make_unique<ForestMap>(seed);
    return *last;
}

}
