#include <benchmark/benchmark.h>

#include <GLES3/gl3.h>

#include "engine/graphics/Camera.h"
#include "engine/graphics/FrameCounters.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Quality.h"
#include "engine/world/World.h"
#include "platform/avatar/AvatarAnimator.h"
#include "platform/avatar/AvatarFactory.h"

// A full plaza: 40 players who all look different. Building one should stay under 1 ms, a frame's movement of all of them
// under 0.3 ms, and a frame within 350 draw calls and 150,000 triangles.
using namespace Zuvo;
using namespace Zuvo::Platform;

namespace
{

constexpr int Players = 40;

/// Every number is another look; costumes, hats and accessories take turns.
AvatarConfig LookOf(int number)
{
    AvatarConfig look;
    look.Skin = number % 8;
    look.TopColor = number / 8 % 12;
    look.BottomColor = number / 96 % 12;
    look.HairColor = number / 1152 % 10;
    look.Hair = AvatarCatalog::Hair[number % 6];
    look.Hat = AvatarCatalog::Hat[number % 7];
    look.Accessory = AvatarCatalog::Accessory[number % 6];
    if (number % 3 == 0)
        look.Costume = AvatarCatalog::Costume[number / 3 % 16];
    return look;
}

struct Plaza
{
    Plaza()
    {
        for (int i = 0; i < Players; ++i)
        {
            Object& place = World.Create("Player");
            place.SetPosition({static_cast<float>(i % 8) * 1.5f - 5.25f, 0, 8.0f + static_cast<float>(i / 8) * 2});
            AvatarRig& rig = AvatarFactory::Create(place, LookOf(i));
            AvatarAnimator& animator = rig.Owner().Add<AvatarAnimator>();
            animator.Rig = rig;
            animator.Speed = static_cast<float>(i % 7);
            animator.Grounded = i % 5 != 0;
            animator.Emote = i % 7 == 0 ? Emote::Dance : Emote::None;
            animator.SetEnabled(false);
            Animators.push_back(&animator);
        }
    }

    Zuvo::World World;
    GraphicsDevice Device{World};
    std::vector<AvatarAnimator*> Animators;
};

void Build(benchmark::State& state)
{
    World world;
    GraphicsDevice device(world);
    int number = 0;
    for (auto _ : state)
    {
        Object& place = world.Create("Player");
        AvatarFactory::Create(place, LookOf(++number));
        state.PauseTiming();
        glFinish();
        place.DestroyNow();
        state.ResumeTiming();
    }
}

void Animate(benchmark::State& state)
{
    Plaza plaza;
    for (auto _ : state)
        for (AvatarAnimator* animator : plaza.Animators)
            animator->Step(1.0f / 60);
}

void Draw(benchmark::State& state)
{
    Plaza plaza;
    Quality::Set("Low");
    Camera& camera = plaza.World.Create("Eye").Add<Camera>();
    camera.Owner().SetLocalPose({0, 2.5f, 0}, Euler(8, 0, 0));
    camera.Owner().IsMainCamera = true;
    Light& sun = plaza.World.Create("Sun").Add<Light>();
    sun.Kind = LightKind::Directional;
    sun.Owner().SetLocalRotation(Euler(50, 30, 0));
    sun.Shadows = state.range(0) != 0 ? LightShadows::Hard : LightShadows::None;
    for (auto _ : state)
    {
        for (AvatarAnimator* animator : plaza.Animators)
            animator->Step(1.0f / 60);
        plaza.World.Frame(1.0 / 60);
    }
    for (const auto& [name, counter] : {std::pair("calls", FrameCounter::Batches), {"triangles", FrameCounter::Triangles}})
        if (const auto reading = FrameCounters::Read(counter))
            state.counters[name] = reading->Highest;
}

}

BENCHMARK(Build)->Unit(benchmark::kMillisecond);
BENCHMARK(Animate)->Unit(benchmark::kMillisecond);
BENCHMARK(Draw)->Arg(0)->Arg(1)->ArgName("shadows")->Unit(benchmark::kMillisecond);
