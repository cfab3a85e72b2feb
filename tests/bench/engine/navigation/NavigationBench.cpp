/*
 * Times the navigation in a forest: baking it, a frame with seventy agents, one long path, and a
 * door that opens and shuts. Each benchmark makes a forest of the same size for itself; all but
 * the first bake it before their timing starts.
 */
#include <benchmark/benchmark.h>

#include "engine/navigation/Forest.h"

using namespace Zuvo;

namespace
{

void BakeForest(benchmark::State& state)
{
    Forest forest(207.0f, 1300);
    for (auto _ : state)
        forest.Bake();
    state.SetLabel("414 × 414 m with 1,300 trees");
}
BENCHMARK(BakeForest)->Unit(benchmark::kMillisecond);

void SeventyAgents(benchmark::State& state)
{
    Forest forest(207.0f, 1300);
    forest.Bake();
    std::vector<NavigationAgent*> agents;
    // A fixed seed, for the same starting places in every run.
    Random chance(5);
    while (agents.size() < 70)
    {
        const Vec3 place = HeadingVector(chance.Range(0.0f, 360.0f)) * chance.Range(20.0f, 90.0f);
        NavigationAgent& agent = forest.AddAgent(place);
        agent.Speed = 4.0f;
        // The hunters are the first forty, so ten of them and all thirty roamers avoid at low
        // quality.
        agent.Avoidance = agents.size() < 30 ? AvoidanceQuality::High : AvoidanceQuality::Low;
        agent.Warp(place);
        agents.push_back(&agent);
    }
    int frame = 0;
    for (auto _ : state)
    {
        // Forty hunt somebody who runs in circles, thirty roam.
        if (++frame % 12 == 0)
            for (size_t i = 0; i < agents.size(); ++i)
            {
                // The hunted goes 0.5° a frame on a circle of 12 m: 6° or 1.26 m between two
                // looks, more than the 0.75 m below, so the hunters keep getting new goals. Those
                // of the roamers leap by 70° every 300 frames.
                const Vec3 goal = i < 40 ? HeadingVector(static_cast<float>(frame) * 0.5f) * 12.0f
                                         : HeadingVector(static_cast<float>(i * 40) + std::floor(frame / 300.0f) * 70.0f) * 60.0f;
                if (glm::distance(goal, agents[i]->Destination()) > 0.75f)
                    agents[i]->SetDestination(goal);
            }
        forest.Ground.Frame(1.0 / 60.0);
    }
    state.SetLabel("one frame, forty of them hunting");
}
BENCHMARK(SeventyAgents)->Unit(benchmark::kMicrosecond)->Iterations(6000);

void PathAcrossForest(benchmark::State& state)
{
    Forest forest(207.0f, 1300);
    forest.Bake();
    for (auto _ : state)
        benchmark::DoNotOptimize(forest.Mesh.FindPath({-200.0f, 0.0f, -200.0f}, {200.0f, 0.0f, 200.0f}));
    state.SetLabel("566 m");
}
BENCHMARK(PathAcrossForest)->Unit(benchmark::kMicrosecond);

void OpenAndShutDoor(benchmark::State& state)
{
    Forest forest(207.0f, 1300);
    Object& door = forest.Root.AddChild("Door");
    door.SetLocalPosition({20.0f, 1.2f, 5.0f});
    NavigationObstacle& obstacle = door.Add<NavigationObstacle>(Vec3(1.8f, 2.4f, 0.6f), Zero, true);
    forest.Bake();
    for (auto _ : state)
    {
        // Each round flips the door, so the figure is the mean of opening and shutting.
        obstacle.SetEnabled(!obstacle.IsEnabled());
        forest.Ground.Frame(1.0 / 60.0);
    }
    state.SetLabel("one change of the ground");
}
BENCHMARK(OpenAndShutDoor)->Unit(benchmark::kMicrosecond);

}
