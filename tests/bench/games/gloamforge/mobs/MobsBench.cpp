/*
 * Times the update of the creatures' views in a crowded night, then measures whole frames for
 * comparison. The timed loop covers the views alone; the frames run after it and only feed
 * counters, with shadows on and off and with the creatures shown and hidden.
 */
#include <benchmark/benchmark.h>

#include "games/gloamforge/mobs/NightStage.h"

namespace Zuvo::Games::Gloamforge::Testing
{

namespace
{

using namespace Logic;

/// A phone's frame at night with 700 creatures on the island, sixty of them in sight. The time is the main thread's for the creatures
/// alone; the counters are those of the whole picture, with the creatures and without.
void SixtyOf700(benchmark::State& state)
{
    Screen::SetSize(320, 144);
    NightStage night(22);
    SimRandom random(9);
    CraftStage& stage = night.Stage();
    // Zombie stands twice in the list, so the sixty are 20 zombies and 10 of each other kind.
    constexpr MobKind Kinds[] = {MobKind::Zombie, MobKind::Hisser, MobKind::BoneArcher, MobKind::Weaver, MobKind::Zombie, MobKind::Watcher};
    // A fan from -40 to 36 degrees, 7 to 36.5 away. For i = 25 the angle is 5 * 4 - 40 = -20 and
    // the distance 19.5.
    for (int i = 0; i < 60; ++i)
        night.Put(Kinds[i % std::size(Kinds)],
                  night.Feet() + HeadingVector(static_cast<float>(i % 20) * 4.0f - 40.0f) * (7.0f + 0.5f * static_cast<float>(i)));
    while (stage.Mobs.size() < 700)
        night.Put(MobKind::Pig, {random.Range(0, stage.World().SizeX()), stage.Gen.Plateau, random.Range(0, stage.World().SizeZ())});
    night.LookTo(0);
    night.Party.For(1.0);

    CraftMobViews& views = night.Views();
    for (auto _ : state)
        views.Update();
    state.counters["creatures"] = static_cast<double>(views.Count());
    state.counters["shown"] = static_cast<double>(views.CountShown());
    // Runs 121 frames in the state just set, then stores the averages under names that end in the
    // given suffix. The division by 1e6 turns nanoseconds into milliseconds.
    const auto count = [&](const char* name)
    {
        for (int i = 0; i < 121; ++i)
            night.Phone.Here.Frame(1.0 / 60.0);
        state.counters[std::string("calls") + name] = FrameCounters::Read(FrameCounter::Batches)->Average;
        state.counters[std::string("triangles") + name] = FrameCounters::Read(FrameCounter::Triangles)->Average;
        state.counters[std::string("frame_ms") + name] = FrameCounters::Read(FrameCounter::MainThreadTime)->Average / 1e6;
    };
    for (const bool shadows : {true, false})
    {
        night.Moon->Shadows = shadows ? LightShadows::Soft : LightShadows::None;
        count(shadows ? "" : "_low");
        // Hidden for one count, so that calls less calls_island is the creatures' own share. They
        // must be shown again before the next round, or its first count would lack them too.
        views.Owner().SetActive(false);
        count(shadows ? "_island" : "_low_island");
        views.Owner().SetActive(true);
    }
}
BENCHMARK(SixtyOf700)->Unit(benchmark::kMicrosecond);

}

}
