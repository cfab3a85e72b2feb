/*
 * Starts a survival session without a game around it and stages its campfire at night: a lantern
 * bearer and a fighter in front, the dead closing in. The runner gets its seed, fire level and
 * mission state before Spawned is called, and the client that shows the session is added last.
 */
#include "app/studios/posters/Stages.h"
#include "engine/net/NetObject.h"
#include "games/survival/logic/sky/MissionClock.h"
#include "games/survival/views/SurvivalClient.h"

namespace Zuvo::Shell
{

using namespace Games::Survival;
using namespace Staging;

/// The dead come for the fire, and a lantern holds them off.
Shot Stages::Survival(Object& root)
{
    root.AddChild("Forest").Add<SurvivalWorldBuilder>();
    Object& session = root.AddChild("Session");
    session.Add<NetObject>();
    SurvivalRunner& runner = session.Add<SurvivalRunner>();
    runner.Seed = 20261009;
    runner.FireLevel = 3;
    MissionNetState mission;
    // Sets the clock 20 past the start of the night phase, computed from the runner's own
    // configuration, so the scene stays at night if phase lengths change.
    mission.Elapsed = Games::Survival::Logic::MissionClock::PhaseStart(runner.Config(), 1, Games::Survival::Logic::DayPhase::Night) + 20;
    mission.FireFill = 1.0f;
    runner.Mission = mission;
    runner.Spawned();
    root.AddChild("Views").Add<SurvivalClient>();

    const Vec3 eye(-0.3f, 1.0f, -6.4f), keeper(-0.8f, 0, -2.9f), dead(0.68f, 0, -2.6f), fighter(2.3f, 0, -1.4f);
    AvatarConfig look = Outfit(0);
    look.Accessory = "lantern";
    const AvatarAnimator& carrier = Hero(root, eye, look, keeper, -42, With(LanternUp(-32), {{&AvatarRig::Head, {0, 12, 0}}}));
    // Follows the flame of the posed rig, shifted 0.5 toward the camera's side so that it lights
    // the front of the bearer.
    Fill(root, LanternFlame(*carrier.Rig) + Vec3(0, 0.1f, -0.5f), Color::Hex(0xFFD3A1), 0.4f, 4);
    Zombie(root, dead, Yaw(dead, eye) + 28, 0.9f);
    Hero(root, eye, Outfit(2), fighter, -60, Strike);
    Fill(root, {0.6f, 1.7f, -4.4f}, Color::Hex(0xFFC088), 1.4f, 6);
    // Pairs a place with a phase of the walk; the phases differ so the dead don't move in step.
    for (const auto& [at, phase] : {std::pair(Vec3(3.1f, 0, -1.2f), 0.9f), {Vec3(2.3f, 0, 2.4f), 2.6f}, {Vec3(0.2f, 0, 3.6f), 4.1f}, {Vec3(-3.4f, 0, 0.9f), 1.7f}, {Vec3(-1.9f, 0, 3.2f), 3.1f}})
        Zombie(root, at, Yaw(at, eye), phase);
    Fill(root, {0.5f, 2.2f, 2.0f}, Color::Hex(0x9FF0B0), 1.0f, 6);
    return {.Eye = eye, .Target = {0, 1.25f, 0}, .Fov = 46, .Glow = 0.6f, .Vignette = 0.3f};
}

}
