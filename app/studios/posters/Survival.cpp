#include "app/studios/posters/Stages.h"
#include "engine/net/NetObject.h"
#include "games/survival/logic/sky/MissionClock.h"
#include "games/survival/views/SurvivalClient.h"

namespace Zuvo::Shell
{

using namespace Games::Survival;
using namespace Staging;

/// The dead come for the fire, and two people stand in their way.
Shot Stages::Survival(Object& root)
{
    root.AddChild("Forest").Add<SurvivalWorldBuilder>();
    Object& session = root.AddChild("Session");
    session.Add<NetObject>();
    SurvivalRunner& runner = session.Add<SurvivalRunner>();
    runner.Seed = 20261009;
    runner.FireLevel = 3;
    MissionNetState mission;
    mission.Elapsed = Games::Survival::Logic::MissionClock::PhaseStart(runner.Config(), 1, Games::Survival::Logic::DayPhase::Night) + 20;
    mission.FireFill = 1.0f;
    runner.Mission = mission;
    runner.Spawned();
    root.AddChild("Views").Add<SurvivalClient>();

    const Vec3 eye(-0.4f, 1.1f, -7.0f), keeper(-1.45f, 0, -3.7f), fighter(0.75f, 0, -3.4f);
    AvatarConfig look = Outfit(4);
    look.Eyes = "round";
    const AvatarAnimator& carrier = Hero(root, eye, look, keeper, -35, With(LanternUp(-10), {{&AvatarRig::Head, {0, -25, 0}}}));
    Fill(root, LanternFlame(*carrier.Rig) + Vec3(0, 0.1f, -0.5f), Color::Hex(0xFFD3A1), 1.2f, 4);
    Figure(root, Outfit(2), fighter, 70, Strike);
    Fill(root, {0.4f, 2.0f, -5.0f}, Color::Hex(0xFFB070), 0.8f, 6);
    for (const auto& [at, phase] : {std::pair(Vec3(1.8f, 0, -3.0f), 0.9f), {Vec3(2.9f, 0, -1.4f), 2.6f}, {Vec3(3.7f, 0, -2.6f), 4.1f}, {Vec3(-3.6f, 0, 0.5f), 1.7f}})
        Zombie(root, at, Yaw(at, at.x > 0 ? fighter : keeper), phase);
    Fill(root, {3.4f, 2.4f, -3.6f}, Color::Hex(0x8FE0A0), 1.0f, 5);
    return {.Eye = eye, .Target = {0.15f, 1.3f, 0}, .Fov = 46, .Glow = 0.6f, .Vignette = 0.3f};
}

}
