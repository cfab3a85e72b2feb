#include "platform/scenery/Campfire.h"

#include "base/Random.h"
#include "engine/world/World.h"
#include "platform/core/App.h"
#include "platform/core/DeviceSettings.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/Lamps.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Platform
{

namespace
{

using enum Shape;

// The nearer the middle, the lighter
constexpr Piece Flames[] = {{Cone, 0xFF8A3D, {0, 0.2f, 0}, {0.9f, 1.5f, 0.9f}},
                            {Cone, 0xF4762B, {0.3f, 0.18f, 0.14f}, {0.55f, 0.95f, 0.55f}},
                            {Cone, 0xF4762B, {-0.28f, 0.18f, 0.1f}, {0.55f, 1.05f, 0.55f}},
                            {Cone, 0xF4762B, {0.02f, 0.18f, -0.3f}, {0.55f, 0.9f, 0.55f}},
                            {Cone, 0xFFC857, {0, 0.25f, -0.02f}, {0.62f, 0.95f, 0.62f}}};

}

void Campfire::Created()
{
    Scenery still;
    for (int i = 0; i < 4; ++i)
        still.Add(Piece{Cylinder, 0x3B2C24, {0, 0.18f, 0}, {0.28f, 0.7f, 0.28f}, {80, 45.0f * static_cast<float>(i), 0}});
    constexpr int Stones = 13;
    for (int i = 0; i < Stones; ++i)
    {
        const float heading = 360.0f / Stones * static_cast<float>(i);
        still.Add(Piece{Ball,
                        i % 3 ? 0x6B6470u : 0x7C7482u,
                        HeadingVector(heading) * 1.25f + Up * 0.1f,
                        Vec3(0.5f, 0.36f, 0.42f) * (i % 2 ? 1.0f : 0.84f),
                        {0, heading, 0}});
    }
    still.FinishCells(Owner(), "Hearth");
    for (const Piece& flame : Flames)
        _flames.push_back({Build::Part(Owner(), "Flame", MeshOf(flame.Form), ZuvoMaterials::Glow(Color::Hex(flame.Tint)),
                                       flame.Position, flame.Scale),
                           flame.Scale});

    _light = Lamps::AddLight(Owner(), "FireLight", {0, 1.6f, 0}, Color::Hex(0xFFB45A), 14, SteadyLight);
    Lamps::AddLight(Owner(), "FireGlow", {0, 3.5f, 0}, Color::Hex(0xFF9A45), 30, 1.7f);
    Halo::AddOne(Owner(), {0, 0.9f, 0}, 7, Color::Hex(0xFF9A45, 0.4f));

    Object& sparks = Owner().AddChild("Sparks");
    sparks.SetLocalPosition({0, 1, 0});
    ParticleSystem& rising = sparks.Add<ParticleSystem>(ParticleSettings{
        .Max = 60, .Rate = 11, .Prewarm = true, .Radius = 0.4f, .Lifetime = {1.8f, 4.2f}, .Speed = {0.05f, 0.25f},
        .Size = {0.03f, 0.06f}, .Drift = VectorRange({-0.2f, 0.6f, -0.2f}, {0.2f, 1.3f, 0.2f}),
        .SizeCurve = {{0, 1}, {0.7f, 0.8f}, {1, 0}}, .HiddenWithin = 2.0f,
    });
    rising.Materials = {ZuvoMaterials::Glow(Color::Hex(0xFFC857))};
}

void Campfire::Update()
{
    const App* app = App::Instance();
    const bool steady = app && app->Settings.ReduceFlashing;
    _time += Clock::Delta();
    _light->Intensity = steady ? SteadyLight : SteadyLight + 0.8f * Noise(3.0f * _time, 0.4f);
    for (size_t i = 0; i < _flames.size(); ++i)
    {
        const float seed = 7.3f * static_cast<float>(i), speed = steady ? 0.7f : 2.2f;
        const float tall = 0.8f + 0.4f * Noise(speed * _time, seed),
                    lean = 14.0f * (Noise(speed * 0.6f * _time, seed + 3.1f) - 0.5f);
        _flames[i].Shape->SetLocalScale(_flames[i].Size * Vec3(1.0f, tall, 1.0f));
        _flames[i].Shape->SetLocalRotation(Euler(lean, 0, -lean));
    }
}

}
