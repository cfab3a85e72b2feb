#pragma once

#include "engine/graphics/Camera.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/Light.h"
#include "engine/world/World.h"
#include "platform/avatar/AvatarAnimator.h"
#include "platform/avatar/AvatarFactory.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Platform
{

/// A meadow at dusk with a house, trees, and somebody to play: what a HUD has to stand out from. Returns the camera's object.
inline Object& BuildGameView(World& world)
{
    Environment::Ambient = AmbientSettings({0.42f, 0.45f, 0.62f}, {0.32f, 0.33f, 0.42f}, {0.16f, 0.17f, 0.2f});
    Object& place = world.Create("Meadow");
    const auto part = [&](PrimitiveType type, uint32_t color, const Vec3& at, const Vec3& scale, const Quat& turn = NoRotation)
    { Build::Part(place, "Part", type, ZuvoMaterials::Lit(Color::Hex(color)), at, scale, turn); };
    const auto glow = [&](PrimitiveType type, uint32_t color, const Vec3& at, const Vec3& scale)
    { Build::Part(place, "Glow", type, ZuvoMaterials::Glow(Color::Hex(color)), at, scale); };

    Object& moon = world.Create("Moonlight");
    moon.SetLocalRotation(Euler(45, 40, 0));
    Light& light = moon.Add<Light>();
    light.Kind = LightKind::Directional;
    light.Tint = Color::Hex(0xFFE9C8);
    light.Intensity = 0.9f;

    part(PrimitiveType::Plane, 0x4E7F4C, Zero, Vec3(20));
    part(PrimitiveType::Cube, 0xA07A58, {0, 0.01f, 15}, {3, 0.02f, 60});
    glow(PrimitiveType::Sphere, 0xF6ECC9, {14, 17, 60}, Vec3(5));
    for (const Vec3& tree : {Vec3(-9, 0, 12), Vec3(-14, 0, 20), Vec3(-5, 0, 26), Vec3(9, 0, 22), Vec3(13, 0, 14), Vec3(17, 0, 24),
                             Vec3(-19, 0, 13)})
    {
        part(PrimitiveType::Cylinder, 0x6B4632, tree + Vec3(0, 1.2f, 0), {0.6f, 1.2f, 0.6f});
        part(PrimitiveType::Sphere, 0x3F7358, tree + Vec3(0, 3.4f, 0), {3.6f, 3.0f, 3.6f});
        part(PrimitiveType::Sphere, 0x4B8262, tree + Vec3(0.9f, 4.4f, 0.4f), Vec3(2.2f));
    }
    part(PrimitiveType::Cube, 0xB7A9C4, {5.5f, 2, 19}, {5, 4, 4});
    Build::Part(place, "Roof", PrimitiveMeshes::Cone(), ZuvoMaterials::Lit(Color::Hex(0x8C4B49)), {5.5f, 4, 19}, {8, 2.6f, 7});
    glow(PrimitiveType::Cube, 0xFFC857, {4.5f, 2.4f, 16.99f}, {0.9f, 0.9f, 0.05f});
    glow(PrimitiveType::Cube, 0xFFC857, {6.7f, 2.4f, 16.99f}, {0.9f, 0.9f, 0.05f});
    part(PrimitiveType::Sphere, 0xF2C14E, {4.2f, 0.9f, 7}, {1.5f, 1.9f, 1.5f});

    Object& player = world.Create("Player");
    player.SetLocalPosition({0.4f, 0, 3.5f});
    AvatarRig& rig = AvatarFactory::Create(player, {.Hat = "beanie"});
    AvatarAnimator& animator = rig.Owner().Add<AvatarAnimator>();
    animator.Rig = rig;
    animator.Speed = 4;
    animator.Silent = true;

    Object& eye = world.Create("Eye");
    eye.SetLocalPose({0, 2.9f, -1.6f}, Euler(12, 0, 0));
    eye.IsMainCamera = true;
    eye.Add<Camera>().Background = Color::Hex(0x3C3F7E);
    return eye;
}

}
