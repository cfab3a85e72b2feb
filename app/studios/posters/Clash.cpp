#include "app/studios/posters/Stages.h"
#include "games/vantorbel/logic/ClashArenas.h"
#include "games/vantorbel/world/ClashWorld.h"

namespace Zuvo::Shell
{

using namespace Games::Vantorbel;
using namespace Staging;

namespace
{

// Cloth colours of the teams
constexpr int Orange = 11, Teal = 10;

}

/// Two storm the other team's core.
Shot Stages::Clash(Object& root)
{
    const ClashArena& arena = ClashArenas::All().front();
    ClashWorld& world = root.AddChild("ClashWorld").Add<ClashWorld>();
    world.Build(arena);
    world.ShowState(1, 1, false);

    const Vec3 core = arena.Core(1), eye = core + Vec3(-8.2f, 1.5f, -4.6f);
    const auto inTeam = [](int outfit, int color)
    {
        AvatarConfig look = Outfit(outfit);
        look.TopColor = color;
        return look;
    };
    const Vec3 shooter = core + Vec3(-5.6f, 0, -0.9f), runner = core + Vec3(-3.9f, 0, -3.4f), guard = core + Vec3(-1.6f, 0, 2.2f);
    Figure(root, inTeam(0, Orange), shooter, Yaw(shooter, core), Strike);
    Figure(root, inTeam(2, Orange), runner, Yaw(runner, core) - 20, Run(7, 0.4f, true));
    Figure(root, inTeam(5, Teal), guard, Yaw(guard, shooter), Air(3));
    Fill(root, core + Vec3(-6.6f, 2.6f, -3), Color::Hex(0xFFE2C0), 1.6f, 8);
    Sun(root, Color::Hex(0xA8B4F0), 0.8f, {42, 60, 0});
    Fill(root, core + Vec3(-3, 4, -1), Color::Hex(0x9FF0FF), 2.4f, 12);
    Fill(root, core + Vec3(3, 4, 5), Color::Hex(0x9A8CFF), 2.6f, 14);
    const auto shoot = [&world, shooter, guard, core]
    {
        world.Bolt(shooter + Vec3(0.5f, 1.3f, 0), core + Up * 1.9f, 0);
        world.Bolt(guard + Up * 1.9f, shooter + Vec3(0.2f, 1.2f, 0.3f), 1);
    };
    return {.Eye = eye, .Target = core + Vec3(-0.6f, 1.9f, 0), .Fov = 46, .Glow = 0.6f, .Vignette = 0.25f, .Before = shoot, .Ambient = Color::Hex(0x8088B8), .FogDensity = 0.008f};
}

}
