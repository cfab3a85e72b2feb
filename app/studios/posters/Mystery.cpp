/*
 * Builds the polar station and stages a cold scene near the far end of one room: a startled
 * lantern bearer, a frozen crew member and a dark figure behind them. Figures are posed first,
 * then lights and materials are set from their rigs. The lamps of the station itself are dimmed
 * later, by the callback handed over in Before.
 */
#include "app/studios/posters/Stages.h"
#include "engine/graphics/Environment.h"
#include "games/mystery/logic/StationPlans.h"
#include "games/mystery/world/MysteryWorld.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Shell
{

using namespace Games::Mystery;
using namespace Staging;
using Platform::PrimitiveType;
using Platform::ZuvoMaterials::Glow;
using Platform::ZuvoMaterials::Lit;

/// One of the crew is ice, and whoever did it still stands there.
Shot Stages::Mystery(Object& root)
{
    const StationPlan& plan = *StationPlans::ById(StationPlans::PolarId);
    MysteryWorld& world = root.AddChild("MysteryWorld").Add<MysteryWorld>();
    world.Build(plan);
    // Depths below count from here, with z0 + 30 on the room's far edge; the eye at z0 + 21.6 is
    // thus 8.4 short of it.
    const float z0 = plan.RoomOf(5).Area.MaxZ - 30;

    Environment::Fog = {.Enabled = true, .Mode = FogMode::Exponential, .Tint = {0.03f, 0.04f, 0.07f}, .Density = 0.045f};
    Environment::Ambient = AmbientSettings(Color(0.2f, 0.26f, 0.42f));
    Moonlight(root, {0.3f, 1, 0.4f}, {0.62f, 0.75f, 1}, 0.2f, false);
    Fill(root, {0.4f, 1.8f, z0 + 31.2f}, Color::Hex(0xFF5A4C), 9, 7);

    const Vec3 eye(0.2f, 1.25f, z0 + 21.6f), frozen(1.05f, 0, z0 + 25.3f), finder(-0.4f, 0, z0 + 25.2f);
    AvatarConfig bearer = Outfit(1);
    bearer.Accessory = "lantern";
    bearer.Eyes = "round";
    const AvatarRig& found = *Figure(root, bearer, finder, Yaw(finder, frozen) + 50, LanternUp(-32)).Rig;
    Startle(found);
    // The flame's place is read from the posed rig, so this light has to follow the figure's
    // creation.
    Fill(root, LanternFlame(found), Color::Hex(0xFFD9A0), 1.5f, 3);
    Fill(root, {1.3f, 1.8f, z0 + 23.4f}, Color::Hex(0xB8ECFF), 1.5f, 4);

    AvatarRig& ice = *Hero(root, eye, Outfit(0), frozen, -20, Idle).Rig;
    AvatarAnimator::FreezePose(ice);
    ice.SetMaterial(Lit({0.72f, 0.86f, 0.96f}, 0.85f));
    Object& place = *ice.Owner().Parent();
    Platform::Build::Part(place, "Snow", PrimitiveType::Sphere, Lit({0.9f, 0.94f, 1}), {0, 0.02f, 0}, {1.2f, 0.18f, 1.2f});

    // Stands 2.5 behind the ice, and the red halo lies farther back still, so the near-black body
    // shows as an outline.
    AvatarAnimator& shadow = Figure(root, Outfit(2), {0.48f, 0, z0 + 27.8f}, 185, Idle);
    Bend(shadow.Rig->Head, {4, 0, 12});
    shadow.Rig->SetMaterial(Lit(Color::Hex(0x0B0B12), 0.2f));

    Platform::Halo::AddOne(root, {0.5f, 1.3f, z0 + 31}, 5, Color::Hex(0xE2402C, 0.8f));
    // world is itself a reference, so the capture reaches the component below the root and not a
    // local that is gone when the callback runs.
    const auto dimLamps = [&world]
    {
        world.SetEnabled(false);
        world.Owner().ForEach<Light>([](Light& lamp) { lamp.Intensity = 0.3f; });
    };
    return {.Eye = eye, .Target = {0.6f, 1.45f, z0 + 30}, .Fov = 52, .Glow = 0.8f, .Vignette = 0.4f, .Before = dimLamps};
}

}
