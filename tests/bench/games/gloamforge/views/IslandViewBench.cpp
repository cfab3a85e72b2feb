/*
 * Measures an island's view by running whole scene frames, once with the camera off and once with
 * it on. Viewed builds the stage, aims a camera at the beacon and runs frames until the island is
 * meshed, so the timed loops start from a finished island. Draw adds the batches and triangles of
 * what the camera sees.
 */
#include <benchmark/benchmark.h>

#include "engine/device/Screen.h"
#include "engine/graphics/FrameCounters.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/graphics/Quality.h"
#include "engine/world/World.h"
#include "games/gloamforge/views/CraftWorldView.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

/// A stage from above its beacon, by day or by night.
struct Viewed
{
    Viewed(int stage, bool night)
    {
        Object& eye = Scene.Create("Eye");
        eye.IsMainCamera = true;
        Eye = &eye.Add<Camera>();
        Object& object = Scene.Create("Island");
        IslandBlocks& island = object.Add<IslandBlocks>();
        CraftWorldView& view = object.Add<CraftWorldView>();
        view.Look.Darkness = night ? 1.0f : 0.0f;
        view.Look.Clock = {.Part = night ? Logic::DayPart::Night : Logic::DayPart::Day, .Night = 1, .PartLength = 100.0f, .Darkness = view.Look.Darkness};
        const Vec3 beacon = view.BuildForClient(stage).Beacon.Center();
        // The eye stands 9 above the beacon's centre and 12 back on both axes, looking forward and
        // down.
        eye.SetPose(beacon + Vec3(-12.0f, 9.0f, -12.0f), LookRotation({1.0f, -0.7f, 1.0f}));
        // Off while the meshes are made, so those frames do not render through it. Update leaves
        // it off; Draw turns it on again.
        Eye->SetEnabled(false);
        while (!island.Meshed())
            Scene.Frame(1.0 / 60.0);
    }

    World Scene;
    // Declared after Scene, which it is built from, and therefore destroyed before it.
    GraphicsDevice Device{Scene};
    Camera* Eye;
};

/// What the details of an island take of a frame, without drawing.
void Update(benchmark::State& state)
{
    Viewed stage(static_cast<int>(state.range(0)), true);
    for (auto _ : state)
        stage.Scene.Frame(1.0 / 60.0);
}
BENCHMARK(Update)->Arg(13)->Arg(55)->Arg(76)->ArgName("stage")->Unit(benchmark::kMicrosecond);

/// What is drawn, on a phone (quality 0) and a desktop.
void Draw(benchmark::State& state)
{
    // Quality and screen size come before the stage, so that it is built and meshed under them.
    Quality::Set(static_cast<int>(state.range(0)));
    Screen::SetSize(160, 72);
    Viewed stage(static_cast<int>(state.range(1)), state.range(2) != 0);
    stage.Eye->SetEnabled(true);
    for (auto _ : state)
        stage.Scene.Frame(1.0 / 60.0);
    // A counter without a reading falls back to a default Reading, so the lambda needs no separate
    // check.
    const auto last = [](FrameCounter counter) { return FrameCounters::Read(counter).value_or(FrameCounters::Reading{}).Highest; };
    state.counters["calls"] = last(FrameCounter::Batches);
    state.counters["triangles"] = last(FrameCounter::Triangles);
}
// Two qualities, two stages and day or night make eight runs of 125 frames each.
BENCHMARK(Draw)
    ->ArgsProduct({{0, 1}, {13, 52}, {0, 1}})
    ->ArgNames({"quality", "stage", "night"})
    ->Iterations(125)
    ->Unit(benchmark::kMillisecond);

}

}
