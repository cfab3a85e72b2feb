#include "games/gloamforge/session/EditPrediction.h"

#include <algorithm>

#include "games/gloamforge/logic/stage/mobs/MobKinds.h"
#include "games/gloamforge/logic/stage/shared/Bodies.h"
#include "games/gloamforge/logic/stage/shared/CraftReach.h"
#include "games/gloamforge/logic/stage/shared/Gaze.h"
#include "games/gloamforge/logic/stage/shared/Placing.h"
#include "games/gloamforge/session/CraftAgent.h"
#include "games/gloamforge/session/CraftRunner.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

Vec3 EyeOf(const CraftAgent& agent)
{
    return agent.Owner().Position() + Up * Gaze::EyeHeight;
}

void Guess(CraftRunner& runner, const Cell& cell, Block block, uint32_t request)
{
    runner.Guesses.Guess(runner.Island()->World(), cell, block, request, static_cast<float>(runner.InWorld().Time()));
}

CraftRunner* RunnerWithIsland(const CraftAgent& agent)
{
    CraftRunner* const runner = agent.Runner();
    return runner && runner->Island() && runner->Island()->Built() ? runner : nullptr;
}

}

void EditPrediction::Break(const CraftAgent& agent, const Cell& cell, uint32_t request)
{
    CraftRunner* const runner = RunnerWithIsland(agent);
    if (!runner)
        return;
    const VoxelGrid& world = runner->Island()->World();
    const PackNet& pack = agent.Pack;
    const bool isFull = Blocks::Drop(world.Get(cell), pack.Pickaxe()) == Item::Crystal && pack.Count(Item::Crystal) >= Items::Cap(Item::Crystal);
    if (!isFull && CraftReach::Dig(world, runner->Spec(), runner->Clock(), EyeOf(agent), cell, pack.Pickaxe()) == ActionResult::Ok)
        Guess(*runner, cell, Block::Air, request);
}

void EditPrediction::Place(const CraftAgent& agent, const Cell& cell, Block block, uint32_t request)
{
    CraftRunner* const runner = RunnerWithIsland(agent);
    if (!runner || block == Block::Air)
        return;
    const StageWorld& gen = runner->Island()->Gen();
    if (Placing::Room(gen.World, cell) == ActionResult::Ok && Placing::May(gen, EyeOf(agent), cell, block) == ActionResult::Ok &&
        !(Blocks::IsSolid(block) && SomeoneIn(*runner, cell)))
        Guess(*runner, cell, block, request);
}

bool EditPrediction::SomeoneIn(const CraftRunner& runner, const Cell& cell)
{
    return std::ranges::any_of(runner.Agents(), [&](const CraftAgent* agent)
           { return !agent->Down && Bodies::Overlaps(cell, agent->Owner().Position(), Bodies::PlayerRadius, Bodies::PlayerHeight); }) ||
           std::ranges::any_of(runner.Mobs, [&](const MobNet& mob)
           { return mob.State != MobState::Crumble &&
                    Bodies::Overlaps(cell, mob.Position(), MobKinds::BodyRadius(mob.Kind), MobKinds::BodyHeight(mob.Kind)); });
}

}
