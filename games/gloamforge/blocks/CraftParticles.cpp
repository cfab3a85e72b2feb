/*
 * Throws short bursts of small cubes, reusing one particle system for each combination of effect,
 * colour and world. Emit asks SystemFor for the fitting system, which is made from SettingsOf on
 * first need and kept in a static list. The list doesn't keep systems alive; entries whose system
 * is gone are swept out at the next request.
 */
#include "games/gloamforge/blocks/CraftParticles.h"

#include "engine/graphics/Particles.h"
#include "engine/world/World.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

ParticleSettings SettingsOf(CraftFx fx)
{
    ParticleSettings tumbling{.Max = 600, .Rotation = {Zero, Vec3(360.0f)}, .Spin = {Vec3(-230.0f), Vec3(230.0f)}, .Look = ParticleLook::Mesh};
    // Overwrites the base above and hands back a copy, so the cases can adjust theirs freely. Box
    // and Radius both take the spread, and the shape decides which counts.
    const auto settings = [&](ParticleShape shape, float spread, FloatRange size, FloatRange life, FloatRange speed, float gravity)
    {
        tumbling.Shape = shape;
        tumbling.Radius = spread;
        tumbling.Box = Vec3(spread);
        tumbling.Size = size;
        tumbling.Lifetime = life;
        tumbling.Speed = speed;
        tumbling.Gravity = gravity;
        return tumbling;
    };
    // Full size until `from`, then down to `left` at the end of life. Smoke with 0.35 and 0.2
    // holds its size for 35 % of its life and ends at a fifth; debris with 1.0 doesn't shrink.
    const auto shrinking = [](ParticleSettings s, float from, float left)
    {
        s.SizeCurve = {{0.0f, 1.0f}, {from, 1.0f}, {1.0f, left}};
        return s;
    };
    using enum ParticleShape;
    switch (fx)
    {
    case CraftFx::Dust:
    {
        ParticleSettings dust = settings(Box, 0.6f, 0.12f, 0.9f, 2.2f, 1.2f);
        dust.Rotation = dust.Spin = Zero;
        return dust;
    }
    case CraftFx::Debris:
    {
        ParticleSettings debris = shrinking(settings(Sphere, 0.8f, {0.12f, 0.3f}, {1.2f, 2.2f}, {5.0f, 11.0f}, 1.6f), 0.8f, 1.0f);
        debris.Collides = true;
        debris.Bounce = 0.3f;
        debris.CollisionDampen = 0.35f;
        return debris;
    }
    case CraftFx::Puff:
    {
        ParticleSettings puff = shrinking(settings(Sphere, 1.2f, {0.35f, 0.8f}, {1.6f, 2.8f}, {1.2f, 3.8f}, -0.04f), 0.3f, 0.1f);
        puff.SpeedLimit = 0.4f;
        puff.Dampen = 0.12f;
        return puff;
    }
    case CraftFx::Smoke:
        return shrinking(settings(Sphere, 0.25f, {0.14f, 0.32f}, {1.1f, 1.8f}, {0.3f, 0.9f}, -0.12f), 0.35f, 0.2f);
    case CraftFx::Sparks:
        return shrinking(settings(Sphere, 0.5f, {0.05f, 0.12f}, {0.25f, 0.6f}, {7.0f, 14.0f}, 0.8f), 0.2f, 0.0f);
    case CraftFx::Motes:
    {
        ParticleSettings motes = shrinking(settings(Box, 0.8f, {0.06f, 0.15f}, {0.9f, 1.6f}, {0.3f, 1.2f}, -0.06f), 0.3f, 0.0f);
        // Only the height is stretched, after settings() made all three sides 0.8.
        motes.Box.y = 2.8f;
        return motes;
    }
    case CraftFx::Embers:
        return shrinking(settings(Sphere, 0.3f, {0.04f, 0.08f}, {0.5f, 1.0f}, {0.6f, 1.6f}, -0.25f), 0.4f, 0.0f);
    }
    return tumbling;
}

/// One for each kind and colour, for as long as its scene.
struct System
{
    CraftFx Fx;
    Color32 Tint;
    Ref<ParticleSystem> Particles;
};

ParticleSystem& SystemFor(World& world, CraftFx fx, const Color& color)
{
    static std::vector<System> systems;
    // Has to come before the search, which follows each reference to ask for its world.
    std::erase_if(systems, [](const System& system) { return !system.Particles; });
    // Compared in the coarser Color32, so colours that differ by less than it can hold share a
    // system.
    const Color32 tint(color);
    for (const auto& [kind, hue, particles] : systems)
        if (kind == fx && hue == tint && &particles->InWorld() == &world)
            return *particles;

    ParticleSystem& made = world.Create("Particles").Add<ParticleSystem>(SettingsOf(fx));
    // Relies on the order of CraftFx: Sparks, Motes and Embers must stay last, and a new kind
    // after them would glow too.
    made.Materials = {fx >= CraftFx::Sparks ? Platform::ZuvoMaterials::Glow(color) : Platform::ZuvoMaterials::Lit(color)};
    systems.push_back({fx, tint, made});
    return made;
}

}

void CraftParticles::Emit(CraftFx fx, const Color& color, const Vec3& at, int count)
{
    if (count > 0 && !Platform::Build::Headless())
        SystemFor(World::Current(), fx, color).Emit(at, count);
}

}
