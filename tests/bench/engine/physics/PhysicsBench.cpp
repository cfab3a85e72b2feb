/*
 * Times the physics in two settings: a flat town of tiles, walls and posts from AddTown, and hilly
 * blocks from MakeChunk. Walkers move through them, lines are tested, and colliders are moved,
 * replaced or made anew. Where colliders change, a query follows inside the timing, so that work
 * put off until the next query is counted too.
 */
#include <benchmark/benchmark.h>

#include "engine/physics/Course.h"

using namespace Zuvo;

namespace
{

/// A course of tiles, walls and posts on 100 × 100 m.
void AddTown(World& world, int colliders)
{
    Random chance(5);
    // 2,500 tiles of 4 m, with centres from −98 to 98 and their tops at height 0.
    for (int x = -25; x < 25; ++x)
        for (int z = -25; z < 25; ++z)
            AddBox(world, {4.0f * x + 2.0f, -0.5f, 4.0f * z + 2.0f}, {4.0f, 1.0f, 4.0f});
    // The tiles count among the colliders, so 5,000 adds 2,500: 1,667 boxes and, for every third
    // i, 833 posts. A number below 2,500 still gives all tiles.
    for (int i = 2500; i < colliders; ++i)
    {
        const Vec3 place(chance.Range(-100.0f, 100.0f), 0.0f, chance.Range(-100.0f, 100.0f));
        if (i % 3)
            AddBox(world, place, {chance.Range(0.2f, 4.0f), chance.Range(0.2f, 3.0f), 0.4f},
                   AngleAxis(chance.Range(0.0f, 360.0f), Up));
        else
        {
            Object& post = world.Create("Post");
            post.SetLocalPosition(place);
            post.Add<CapsuleCollider>(0.35f, 5.0f);
        }
    }
}

/// 16³ cells of hilly ground: what a server remakes when a block is dug.
void MakeChunk(std::vector<Vec3>& positions, std::vector<uint32_t>& indices)
{
    // Heights from 6 to 9. The mask repeats them every 16 cells, also for −1, which counts as 15,
    // so chunks side by side meet without a gap.
    const auto height = [](int x, int z) { return 6 + ((x & 15) * 7 + (z & 15) * 5) % 4; };
    const auto quad = [&](const Vec3& corner, const Vec3& u, const Vec3& v)
    {
        const auto first = static_cast<uint32_t>(positions.size());
        // Squares share no corners. u × v points out of the ground and both triangles keep that
        // winding, so swapping the two edges would turn the square around.
        positions.insert(positions.end(), {corner, corner + u, corner + u + v, corner + v});
        indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    };
    for (int x = 0; x < 16; ++x)
        for (int z = 0; z < 16; ++z)
        {
            const auto y = static_cast<float>(height(x, z));
            const Vec3 corner(static_cast<float>(x), y, static_cast<float>(z));
            quad(corner, Forward, Right);
            const auto wall = [&](int neighbour, const Vec3& foot, const Vec3& along)
            {
                // Only the higher cell builds the wall, one square for each unit of height: cell
                // (1, 0) is 9 high and (0, 0) is 6, which makes three.
                for (int down = 1; down <= height(x, z) - neighbour; ++down)
                    quad(corner + foot - Up * static_cast<float>(down), Up, along);
            };
            wall(height(x + 1, z), Right, Forward);
            wall(height(x - 1, z), Forward, -Forward);
            wall(height(x, z + 1), Right + Forward, -Right);
            wall(height(x, z - 1), Zero, Right);
        }
}

void ReplaySteps(benchmark::State& state)
{
    World world;
    AddTown(world, 5000);
    Walker walker(world, {1.0f, 1.0f, 1.0f});
    // Lets the walker come to rest, so that the rounds start from a settled place.
    walker.Walk(Zero, 30);
    const Vec3 start = walker.At();
    for (auto _ : state)
    {
        // Puts the walker back with its controller off, then walks a curve that turns 2° a step:
        // the same way in every round.
        walker.Controller->SetEnabled(false);
        walker.Body.SetPosition(start);
        walker.Controller->SetEnabled(true);
        for (int i = 0; i < 128; ++i)
            walker.Walk(HeadingVector(i * 2.0f) * 8.5f);
    }
    state.SetLabel("128 steps among 5,000 colliders");
}
BENCHMARK(ReplaySteps)->Unit(benchmark::kMicrosecond);

void SightLines(benchmark::State& state)
{
    World world;
    AddTown(world, 5000);
    Physics& physics = Physics::In(world);
    Random chance(1);
    for (auto _ : state)
    {
        const Vec3 eye(chance.Range(-80.0f, 80.0f), 1.5f, chance.Range(-80.0f, 80.0f));
        benchmark::DoNotOptimize(physics.IsBlocked(eye, eye + HeadingVector(chance.Range(0.0f, 360.0f)) * 30.0f, Layers::All));
    }
    state.SetLabel("30 m among 5,000 colliders");
}
BENCHMARK(SightLines);

void MovingPlatforms(benchmark::State& state)
{
    World world;
    AddTown(world, 5000);
    std::vector<Object*> platforms;
    for (int i = 0; i < 50; ++i)
        platforms.push_back(&AddBox(world, {3.0f * i - 75.0f, 5.0f, 0.0f}, {2.0f, 0.5f, 2.0f}));
    float time = 0.0f;
    for (auto _ : state)
    {
        // The platforms sway up to 5 m to each side, all 50 in step.
        time += 0.033f;
        for (Object* platform : platforms)
            platform->SetPosition({platform->Position().x, 5.0f, 5.0f * std::sin(time)});
        benchmark::DoNotOptimize(Physics::In(world).IsBlocked(Up, Up * 2.0f, Layers::All));
    }
    state.SetLabel("50 of them, then a query");
}
BENCHMARK(MovingPlatforms)->Unit(benchmark::kMicrosecond);

void RemakeChunk(benchmark::State& state)
{
    std::vector<Vec3> positions;
    std::vector<uint32_t> indices;
    MakeChunk(positions, indices);
    World world;
    MeshCollider& chunk = world.Create("Chunk").Add<MeshCollider>();
    for (auto _ : state)
    {
        // Building the mesh is part of the timing. The line below then goes straight down through
        // the chunk.
        chunk.SetMesh(std::make_shared<CollisionMesh>(positions, indices));
        benchmark::DoNotOptimize(Physics::In(world).IsBlocked({8.0f, 16.0f, 8.0f}, {8.0f, 0.0f, 8.0f}, Layers::All));
    }
    state.SetLabel(std::to_string(indices.size() / 3) + " triangles, until the next query");
}
BENCHMARK(RemakeChunk)->Unit(benchmark::kMicrosecond);

void WalkOnChunks(benchmark::State& state)
{
    std::vector<Vec3> positions;
    std::vector<uint32_t> indices;
    MakeChunk(positions, indices);
    World world;
    // All 64 chunks share this one mesh; together they cover 128 × 128 m.
    const auto mesh = std::make_shared<CollisionMesh>(positions, indices);
    for (int x = -4; x < 4; ++x)
        for (int z = -4; z < 4; ++z)
        {
            Object& chunk = world.Create("Chunk");
            chunk.SetLocalPosition({16.0f * x, 0.0f, 16.0f * z});
            chunk.Add<MeshCollider>(mesh);
        }
    Walker walker(world, {0.5f, 12.0f, 0.5f});
    int step = 0;
    for (auto _ : state)
    {
        if (++step % 20 == 0 && walker.Controller->IsGrounded())
            walker.Jump(8.0f);
        // Two degrees a step bend the walk into a circle of 180 steps.
        walker.Walk(HeadingVector(step * 2.0f) * 5.0f);
    }
    state.SetLabel("one move");
}
BENCHMARK(WalkOnChunks);

void BuildTown(benchmark::State& state)
{
    for (auto _ : state)
    {
        // Made inside the loop, so that taking the world down counts too.
        World world;
        AddTown(world, 16000);
        benchmark::DoNotOptimize(Physics::In(world).IsBlocked(Up, Up * 2.0f, Layers::All));
    }
    state.SetLabel("16,000 colliders and their objects, until the first query, and away again");
}
BENCHMARK(BuildTown)->Unit(benchmark::kMillisecond);

}
