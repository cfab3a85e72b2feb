#include "games/vantorbel/world/ArenaEffects.h"

#include <algorithm>

#include "engine/graphics/Camera.h"
#include "engine/world/World.h"
#include "platform/core/App.h"
#include "platform/core/DeviceSettings.h"
#include "platform/logic/Flat.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Vantorbel
{

using namespace Platform;
using Platform::Logic::Flat::DistanceXZ;
using ZuvoMaterials::Glow;

namespace
{

constexpr double BeamSeconds = 0.12;
constexpr float BeamWidth = 0.07f, AheadOfEyes = 1.0f;    ///< Metres. Nearer, a beam is a plank across the screen.
constexpr float Failing = 1.0f / 3;                       ///< Of a core.
constexpr float FailingEvery = 0.12f;                     ///< Seconds between its sparks.
constexpr float FlashFades = 2.2f;                        ///< Times as dark each second.
constexpr float GemHeight = 1.9f;
constexpr Color EnergyColor = Color::Hex(0xB4F0FF);

const ParticleSettings BoltSparks{.Max = 120, .Shape = ParticleShape::Sphere, .Radius = 0.05f, .Lifetime = {0.18f, 0.4f}, .Speed = {1.5f, 4.5f},
                                  .Size = {0.05f, 0.11f}, .Gravity = 0.6f, .SizeCurve = {{0, 1}, {1, 0}}, .HiddenWithin = AheadOfEyes};
const ParticleSettings RisingSparks{.Max = 60, .Shape = ParticleShape::Sphere, .Radius = 0.8f, .Lifetime = {0.9f, 1.8f}, .Speed = {0.1f, 0.5f},
                                    .Size = {0.06f, 0.14f}, .Drift = VectorRange({-0.3f, 1.2f, -0.3f}, {0.3f, 2.4f, 0.3f}),
                                    .SizeCurve = {{0, 1}, {0.6f, 0.8f}, {1, 0}}, .HiddenWithin = AheadOfEyes};
const ParticleSettings CoreBurst{.Max = 160, .Shape = ParticleShape::Sphere, .Radius = 0.7f, .Lifetime = {0.7f, 1.9f}, .Speed = {4.0f, 13.0f},
                                 .Size = {0.12f, 0.42f}, .Gravity = 0.8f, .SizeCurve = {{0, 1}, {0.5f, 0.8f}, {1, 0}}, .HiddenWithin = AheadOfEyes};
const ParticleSettings EnergyTrail{.Max = 400, .Shape = ParticleShape::Point, .Lifetime = 0.12f, .Size = {0.1f, 0.15f}, .SizeCurve = {{0, 1}, {1, 0}},
                                   .HiddenWithin = AheadOfEyes};

bool IsCalm()
{
    const App* const app = App::Instance();
    return app && app->Settings.ReduceFlashing;
}

/// The part of the way that lies ahead of whoever looks.
Vec3 BeginAhead(const Vec3& from, const Vec3& to)
{
    const Camera* const camera = Camera::Main();
    if (!camera)
        return from;
    const Vec3 look = camera->Owner().ForwardAxis();
    const float ahead = glm::dot(from - camera->Owner().Position(), look), gains = glm::dot(to - from, look);
    return ahead < AheadOfEyes && gains > 0.0f ? Lerp(from, to, Clamp01((AheadOfEyes - ahead) / gains)) : from;
}

}

void ArenaEffects::Created()
{
    for (const int team : {0, 1})
    {
        const Color& color = ClashMap::TeamColor[static_cast<size_t>(team)];
        TeamSparks& sparks = _teams[static_cast<size_t>(team)];
        sparks.Bolt = &AddSparks(BoltSparks, color);
        sparks.Rising = &AddSparks(RisingSparks, color);
        sparks.Burst = &AddSparks(CoreBurst, color);
        Object& lamp = Owner().AddChild("CoreFlash");
        lamp.SetLocalPosition(_arena.Core(team) + Up * (GemHeight + 1.0f));
        sparks.Flash = &lamp.Add<Light>();
        sparks.Flash->Tint = color;
        sparks.Flash->Range = 30.0f;
        sparks.Flash->SetEnabled(false);
        for (const int i : {0, 1})
        {
            const Vec3 place = _arena.Shard(team, i) + Up * 1.2f;
            constexpr float Shine = 2.6f;    // the floor would cut a wider one off
            _shards.push_back({place, Halo::AddOne(Owner(), place, Shine, EnergyColor).Materials[0].get()});
        }
    }
    _energy = &AddSparks(EnergyTrail, EnergyColor);
}

ParticleSystem& ArenaEffects::AddSparks(const ParticleSettings& settings, const Color& color)
{
    ParticleSystem& sparks = Owner().AddChild("Sparks").Add<ParticleSystem>(settings);
    sparks.Materials = {Glow(color)};
    return sparks;
}

void ArenaEffects::ShowBolt(const Vec3& from, const Vec3& to, int team, bool hasHit)
{
    if (hasHit)
        _teams[static_cast<size_t>(team)].Bolt->Emit(to, 12);
    const Vec3 begin = BeginAhead(from, to);
    const float length = glm::distance(begin, to);
    if (length < 0.05f)
        return;
    Object& beam = Build::Part(Owner(), "Bolt", PrimitiveType::Cube, Glow(ClashMap::TeamColor[static_cast<size_t>(team)]), (begin + to) * 0.5f,
                               {BeamWidth, BeamWidth, length}, LookRotation(to - begin));
    _beams.push_back({beam, InWorld().Time() + BeamSeconds});
}

void ArenaEffects::ShowCores(const std::array<float, 2>& left)
{
    const float seconds = static_cast<float>(InWorld().FrameSeconds());
    for (const int team : {0, 1})
    {
        TeamSparks& sparks = _teams[static_cast<size_t>(team)];
        const Vec3 gem = _arena.Core(team) + Up * GemHeight;
        const float now = left[static_cast<size_t>(team)], before = std::exchange(sparks.Left, now);
        if (now > 0.0f && now < Failing && Random::Shared().NextFloat() < seconds / FailingEvery)
            sparks.Rising->Emit(gem, 1);
        if (now >= before)
            continue;
        const bool falls = now <= 0.0f, cracks = std::ceil(now * 4) < std::ceil(before * 4);
        sparks.Burst->Emit(gem, falls ? CoreBurst.Max : cracks ? 60 : 5);
        if (!falls && !cracks)
            continue;
        sparks.Flash->Intensity = IsCalm() ? 0.0f : falls ? 14.0f : 7.0f;
        sparks.Flash->SetEnabled(true);
    }
}

void ArenaEffects::ShowEnergy(const Vec3& fighter)
{
    constexpr float Chest = 1.1f, Arc = 0.5f;    // metres
    constexpr double LightsPerSecond = 1.2;    // on each of their ways
    constexpr int Ways = 4;
    const auto isOurs = [&](const Shard& shard) { return DistanceXZ(shard.Place, fighter) <= ClashArenas::ShardRadius; };
    const auto shard = std::ranges::find_if(_shards, isOurs);
    if (shard == _shards.end())
        return;
    const double now = InWorld().Time();
    shard->GivesUntil = now + 0.2;
    for (int way = 0; way < Ways; ++way)
    {
        const auto done = static_cast<float>(std::fmod(now * LightsPerSecond + static_cast<double>(way) / Ways, 1.0));
        _energy->Emit(Lerp(shard->Place + Up * 0.6f, fighter + Up * Chest, done) + Up * (Arc * std::sin(done * Pi)), 1);
    }
}

/// It breathes, and faster and brighter while somebody takes from it.
void ArenaEffects::Pulse(const Shard& shard) const
{
    const double now = InWorld().Time();
    const bool gives = now < shard.GivesUntil;
    const float wave = 0.5f + 0.5f * static_cast<float>(std::sin(now * (gives && !IsCalm() ? 9.0 : 2.0)));
    shard.Shine->BaseColor = EnergyColor.WithAlpha(gives ? 0.35f + 0.4f * wave : 0.12f + 0.12f * wave);
}

void ArenaEffects::Update()
{
    std::erase_if(_beams, [now = InWorld().Time()](const Beam& beam)
    {
        if (now >= beam.Until && beam.Shown)
            beam.Shown->Destroy();
        return now >= beam.Until;
    });
    for (TeamSparks& sparks : _teams)
        if (sparks.Flash->IsEnabled())
        {
            sparks.Flash->Intensity *= std::exp(-FlashFades * static_cast<float>(InWorld().FrameSeconds()));
            sparks.Flash->SetEnabled(sparks.Flash->Intensity > 0.1f);
        }
    for (const Shard& shard : _shards)
        Pulse(shard);
}

}
