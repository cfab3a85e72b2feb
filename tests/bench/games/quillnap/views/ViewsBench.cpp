/*
 * Measures building the views of a full room and updating them each frame. `FullRoom` starts a
 * server, lets eight players in and fills their farms; the benchmarks then attach or begin
 * `EggViews` on the runner's object. `Measure` times `LateUpdate` alone, so the views must have
 * begun before it is called.
 */
#include <benchmark/benchmark.h>

#include "bench/StepCost.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/RenderScene.h"
#include "engine/net/NetManager.h"
#include "games/quillnap/session/server/EggRoom.h"
#include "games/quillnap/views/EggViews.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

/// Eight farms full of pets, seen by the server itself.
struct FullRoom
{
    FullRoom()
    {
        net.ListenAddress = "127.0.0.1";
        net.Port = 0;
        net.StartServer();
        net.LoadScene("Quillnap");
        world.Frame(0);
        world.Frame(0);
        // Fetched only after the scene is loaded and two frames of no length have run, as it is
        // used at once on the next line.
        runner = EggRunner::Instance();
        runner->ServerBegin(assignment);
        for (PlayerIdentity& player : players)
        {
            // The distance from the first element is the index, which gives "p0" to "p7". All are
            // approved first and join half a second of play later.
            player.UserId = "p" + std::to_string(&player - players.data());
            runner->ServerPlayerApproved(player);
        }
        Pass(30);
        for (const PlayerIdentity& player : players)
        {
            runner->ServerPlayerJoined(player);
            FarmState& farm = runner->Room()->Sim.Find(player.UserId)->Farm;
            farm.Incubators = 8;
            farm.Pen = 6;
            // Sixteen pets with ids 10 to 25. Every ninth species is taken, up to index 135, so
            // the catalog must have at least 136. `M` runs from 0 to 13, then the last two pets
            // get 0 and 1 again.
            for (int i = 0; i < 16; ++i)
                farm.Pets.push_back({.Id = i + 10, .S = std::string(SpeciesCatalog::All[i * 9].Id), .M = i % 14, .Eq = true});
            for (int i = 0; i < 8; ++i)
                farm.Eggs.push_back({.Slot = i, .S = std::string(SpeciesCatalog::All[i].Id), .Ready = 1LL << 40});
        }
        Pass(30);
        eye = &world.Create("Eye");
        eye->IsMainCamera = true;
        eye->Add<Camera>();
        eye->SetPose({0, 4, -90}, NoRotation);
    }
    void Pass(int frames)
    {
        for (int i = 0; i < frames; ++i)
        {
            // The clock is moved by the same amount as the world, so 30 frames are half a second
            // of play without waiting for it.
            Clock::Skip(1.0 / 60);
            world.Frame(1.0 / 60);
        }
    }

    // `net` is created in `world` by its initialiser, so `world` must stay declared before it.
    World world;
    NetManager& net = world.Create("Network").Add<NetManager>();
    const SessionAssignment assignment{.SessionId = "bench", .MapId = std::string(ValleyLayout::MapId), .Capacity = 8};
    std::array<PlayerIdentity, 8> players;
    EggRunner* runner = nullptr;
    Object* eye = nullptr;
};

void BuildViews(benchmark::State& state)
{
    FullRoom room;
    for (auto _ : state)
    {
        EggViews& views = room.runner->Owner().Add<EggViews>();
        views.Begin(*room.runner);
        // Removed off the clock: only building is measured, and views do not pile up on the runner
        // from pass to pass.
        state.PauseTiming();
        room.runner->Owner().Remove(views);
        state.ResumeTiming();
    }
}
BENCHMARK(BuildViews)->Unit(benchmark::kMillisecond)->Iterations(5);

/// What the views add to a frame. Drawing itself is not in it.
void Measure(benchmark::State& state, FullRoom& room)
{
    EggViews& views = *room.runner->Owner().Get<EggViews>();
    long before = 0;
    for (auto _ : state)
    {
        // Only the clock goes on; the world gets no frame, so the room stands still while its
        // views are timed.
        Clock::Skip(1.0 / 60);
        const long asked = allocations;
        const double began = ThreadSeconds();
        views.LateUpdate();
        state.SetIterationTime(ThreadSeconds() - began);
        before += allocations - asked;
        RenderScene::Of(room.world).ForgetCopies();
    }
    state.counters["allocations"] = benchmark::Counter(static_cast<double>(before), benchmark::Counter::kAvgIterations);
}

void ShowAFullRoom(benchmark::State& state)
{
    FullRoom room;
    room.runner->Owner().Get<EggViews>()->Begin(*room.runner);
    room.Pass(10);
    Measure(state, room);
}
BENCHMARK(ShowAFullRoom)->UseManualTime()->Unit(benchmark::kMicrosecond);

/// Eight players around a boss that fights, and a raid above them.
void ShowAFight(benchmark::State& state)
{
    FullRoom room;
    room.runner->Owner().Get<EggViews>()->Begin(*room.runner);
    EggSim& sim = room.runner->Room()->Sim;
    sim.Rift.DebugNow(state.range(0) ? RiftBoss::Mech : RiftBoss::Overlord);
    sim.Raid.DebugNow(false);
    // The boss rises 0.1 s from now and fights 0.1 s after that: at `Now` = 50, these are 50.1 and
    // 50.2. Both fall well within the 600 frames, or 10 s, that pass before measuring.
    sim.Rift.FightFrom = (sim.Rift.RisesAt = sim.Now + 0.1) + 0.1;
    const Vec3 arena = sim.Rift.Position;
    int n = 0;
    // Steps of 45° put the eight players evenly on a circle of 12 m around the boss, from 0° to
    // 315°.
    for (const SimPlayer& p : sim.Players)
        room.runner->Room()->AgentOf(p.UserId)->Motor()->ServerTeleport(arena + HeadingVector(45.0f * n++) * 12.0f, 0);
    room.eye->SetPose(arena + Vec3(0, 5, -24), NoRotation);
    room.Pass(600);
    Measure(state, room);
}
BENCHMARK(ShowAFight)->Arg(0)->Arg(1)->UseManualTime()->Unit(benchmark::kMicrosecond);

}

}
