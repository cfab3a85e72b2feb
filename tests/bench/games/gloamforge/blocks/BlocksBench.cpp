/*
 * Times three costs of a block island: painting its atlas, rebuilding a chunk's mesh, and moving
 * one character over its ground. The island is generated ahead of the timed loops, so none of them
 * pays for that.
 */
#include <benchmark/benchmark.h>

#include "engine/graphics/GraphicsDevice.h"
#include "engine/physics/CharacterController.h"
#include "engine/world/World.h"
#include "games/gloamforge/blocks/IslandDrawing.h"
#include "games/gloamforge/blocks/VoxelCollider.h"
#include "games/gloamforge/blocks/atlas/BlockAtlas.h"
#include "games/gloamforge/logic/generation/WorldGen.h"
#include "platform/core/ZuvoLayers.h"

using namespace Zuvo;
using namespace Zuvo::Games::Gloamforge;

namespace
{

/// Once a land.
void PaintAtlas(benchmark::State& state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(BlockAtlas::Pixels(Logic::Biome::EchoGrove));
}
BENCHMARK(PaintAtlas)->Unit(benchmark::kMillisecond);

/// From blocks to a mesh on the GPU, for the chunk around the beacon.
void RebuildChunk(benchmark::State& state)
{
    World world;
    const GraphicsDevice device(world);
    const Logic::StageSpec spec = Logic::StageSpec::For(60);
    const auto gen = std::make_shared<Logic::StageWorld>(Logic::WorldGen::Build(spec));
    IslandDrawing island(world.Create("Island"), gen->World, spec);
    const Vec3 beacon = gen->Beacon.Center();
    // Untimed, so that the first building these calls get done is not charged to the loop.
    for (int i = 0; i < 2000; ++i)
        island.Build(beacon);
    for (auto _ : state)
    {
        // Reports a changed look at the beacon's cell on every pass, to give the Build after it
        // something to redo.
        island.LookChanged(gen->Beacon);
        island.Build(beacon);
    }
}
BENCHMARK(RebuildChunk)->Unit(benchmark::kMicrosecond);

/// One step of a player on a hilly island.
void Walk(benchmark::State& state)
{
    World world;
    const auto gen = std::make_shared<Logic::StageWorld>(Logic::WorldGen::Build(Logic::StageSpec::For(1)));
    // The raw pointer leads into the object that gen shares, so the grid lasts as long as somebody
    // holds gen.
    IslandGround::Build(world.Create("Island"), {gen, &gen->World});
    Object& body = world.Create("Player");
    body.SetLayer(Platform::ZuvoLayers::Player());
    CharacterController& walker = body.Add<CharacterController>();
    float heading = 0.0f;
    for (auto _ : state)
    {
        // Heading is 0 only on the first pass, as 0.5 is added right after. From then on the
        // walker returns to the spawn each time it reaches 360, after 720 steps.
        if (heading >= 360.0f || heading == 0.0f)
        {
            heading = 0.0f;
            body.SetPosition(gen->Spawns[0].Feet());
        }
        heading += 0.5f;
        // 4.5 forward and 2 down a second, in steps of 1/30 s: 0.15 forward and about 0.067 down.
        walker.Move((HeadingVector(heading) * 4.5f - Up * 2.0f) / 30.0f);
    }
}
BENCHMARK(Walk)->Unit(benchmark::kMicrosecond);

}
