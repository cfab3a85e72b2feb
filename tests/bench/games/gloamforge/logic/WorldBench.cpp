/*
 * Times the work on voxel worlds that needs no engine scene: generating an island, meshing it,
 * packing it for the wire and back, finding paths, reading the isles and reading light. Benchmarks
 * that only read share one island; the one that places blocks generates its own.
 */
#include <benchmark/benchmark.h>

#include "games/gloamforge/logic/generation/WorldGen.h"
#include "games/gloamforge/logic/world/IslesMap.h"
#include "games/gloamforge/logic/world/VoxelMesher.h"
#include "games/gloamforge/logic/world/VoxelPath.h"
#include "games/gloamforge/logic/world/WorldCodec.h"

using namespace Zuvo;
using namespace Zuvo::Games::Gloamforge::Logic;

namespace
{

/// The largest islands of each realm. A phone is about three times slower, and players watch a clock meanwhile.
void Build(benchmark::State& state)
{
    const StageSpec spec = StageSpec::For(static_cast<int>(state.range(0)));
    for (auto _ : state)
        benchmark::DoNotOptimize(WorldGen::Build(spec).Beacon);
}
BENCHMARK(Build)->Arg(47)->Arg(75)->Arg(63)->Arg(98)->Unit(benchmark::kMillisecond);

// Generated on the first call and kept until the program ends. Callers fetch it ahead of their
// loops, so its making is not timed, and it is const because several benchmarks depend on the same
// blocks.
const StageWorld& Island()
{
    static const StageWorld island = WorldGen::Build(StageSpec::For(50));
    return island;
}

void MeshIsland(benchmark::State& state)
{
    const VoxelGrid& grid = Island().World;
    const Int3 chunks = VoxelMesher::Chunks(grid);
    // One mesh serves all chunks, so storage it keeps between builds can be used again.
    ChunkMesh mesh;
    int64_t quads = 0;
    for (auto _ : state)
        for (int z = 0; z < chunks.z; ++z)
            for (int x = 0; x < chunks.x; ++x)
                for (int y = 0; y < chunks.y; ++y)
                {
                    VoxelMesher::Build(grid, {x, y, z}, mesh, {}, false);
                    quads += mesh.Faces();
                }
    state.SetItemsProcessed(quads);
    // A rate turned over, which gives seconds a chunk: 100 passes over 50 chunks in 2 s are 2500
    // chunks a second, shown as 0.0004 s.
    state.counters["chunk"] = benchmark::Counter(static_cast<double>(state.iterations() * chunks.x * chunks.y * chunks.z),
                                                 benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}
BENCHMARK(MeshIsland)->Unit(benchmark::kMillisecond);

/// What a client that built another island waits for.
void Wire(benchmark::State& state)
{
    const std::span<const uint8_t> cells = Island().World.RawCells();
    // Sized once to the unpacked cells, so the loop does not time the making of this buffer. The
    // span above only views the shared island, which outlives it.
    WorldCodec::Bytes back(cells.size());
    size_t size = 0;
    for (auto _ : state)
    {
        const WorldCodec::Bytes wire = WorldCodec::ForWire(WorldCodec::Pack(cells));
        size = wire.size();
        benchmark::DoNotOptimize(WorldCodec::FromWire(wire, back));
    }
    state.counters["bytes"] = static_cast<double>(size);
}
BENCHMARK(Wire)->Unit(benchmark::kMillisecond);

/// A creature that hunts across a wood.
void FindPath(benchmark::State& state)
{
    const StageWorld& island = Island();
    VoxelPath::Options options;
    options.MaxNodes = 1500;
    options.Near = 1.0f;
    const Cell goal = island.Spawns[0];
    size_t next = 0;
    bool whole = false;
    for (auto _ : state)
    {
        // Goes round all the animal spots towards one fixed goal, so the time is a mean over near
        // and far starts. MaxNodes limits how much a hopeless search may cost.
        const Cell& from = island.AnimalSpots[next++ % island.AnimalSpots.size()];
        benchmark::DoNotOptimize(VoxelPath::FindOrNearest(island.World, from, goal, options, whole));
    }
}
BENCHMARK(FindPath)->Unit(benchmark::kMicrosecond);

void ReadIsles(benchmark::State& state)
{
    const StageWorld world = WorldGen::Build(StageSpec::For(99));
    for (auto _ : state)
        benchmark::DoNotOptimize(IslesMap::Read(world.World, world.Beacon));
}
BENCHMARK(ReadIsles)->Unit(benchmark::kMillisecond);

void ReadLight(benchmark::State& state)
{
    // A copy of its own, since the loop changes blocks and the shared island has to stay as it is.
    StageWorld island = WorldGen::Build(StageSpec::For(50));
    bool torch = false;
    for (auto _ : state)
    {
        // The first pass places a torch, the second takes it away, and so on. The block changes
        // before every reading, so the light is never asked for twice in an unchanged world.
        torch = !torch;
        island.World.Set(island.Spawns[1], torch ? Block::Torch : Block::Air);
        benchmark::DoNotOptimize(island.World.LitCell(island.Spawns[2]));
    }
}
BENCHMARK(ReadLight)->Unit(benchmark::kMicrosecond);

}
