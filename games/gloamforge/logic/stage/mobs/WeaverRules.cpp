/*
 * Moves a weaver on by one tick: it finishes a leap under way, or else looks for prey and leaps,
 * closes in or strolls. A leap spans several ticks: Think starts it by setting LeapFor, and from
 * the next tick on LeapOn takes over until a bite or the time ends it. Both timers lie in the
 * creature, not in this object. Walking, searching and striking are left to the stage's other
 * features.
 */
#include "games/gloamforge/logic/stage/mobs/WeaverRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

constexpr Blow WeaverLeap{.Reach = 3.5f, .Rise = 1.5f};
constexpr Blow WeaverBite{.Reach = 1.3f, .Rise = 1.5f};
constexpr float WeaverLeapSeconds = 0.4f, WeaverLeapSpeed = 6.0f, WeaverLeapPause = 1.2f;
constexpr int WeaverClimb = 2;    ///< cells at once

}

void WeaverRules::Think(Mob& w, float dt)
{
    constexpr float TooNear = 0.9f, AlwaysClimbs = 4.5f;
    Stage.Walking.Settle(w, dt);
    if (w.Weaver.LeapFor > 0.0f)
        return LeapOn(w, dt);
    // Settling has already been done here, but the leap's pause below doesn't run on while the
    // creature is stunned.
    if (Stage.Creatures.StandsStunned(w, dt))
        return;
    w.Weaver.LeapIn -= dt;
    const bool hunts = Hunts(w);
    const CraftPlayer* prey = hunts ? Stage.Creatures.Seek(w, Stage.Creatures.InFog(HuntSight), 0.6f) : nullptr;
    if (!prey)
    {
        w.Target = nullptr;
        w.Show(MobState::Wander);
        return Stage.Walking.WanderAbout(w, dt, Stage.Walking.StrollPath, StrollSpeed, Stage.Rng);
    }
    const float across = Flat::DistanceXZ(w.Position, prey->Position);
    const bool sees = World().LineOfSight(w.Position + Up * 0.6f, prey->Position + Up);
    // A leap needs all four: near enough across, in sight, at most 1.5 higher or lower, and the
    // pause over.
    if (across <= WeaverLeap.Reach && sees && std::abs(w.Position.y - prey->Position.y) <= WeaverLeap.Rise &&
        w.Weaver.LeapIn <= 0.0f)
    {
        Stage.Walking.Face(w, prey->Position);
        w.DropPath();
        w.Weaver.LeapFor = WeaverLeapSeconds;
        return w.Show(MobState::Leap);
    }
    w.Show(MobState::Chase);
    if (across < TooNear)
        return;
    // Straight at the prey, over walls, when near or in sight. If that fails, or the prey is far
    // and hidden, the path search below takes over.
    if ((across < AlwaysClimbs || sees) &&
        Stage.Walking.Climb(w, prey->Position, dt, Stage.Walking.KeepsToTheDark, w.Speed, WeaverClimb))
        return;
    Stage.Walking.ChaseAfter(w, prey->Position, dt, _hunt);
}

bool WeaverRules::Hunts(const Mob& w) const
{
    // Light at the body rules out hunting even at night, so it is asked before the sky.
    if (Gen.World.InLight(w.Position + Up * 0.5f, 0.0f))
        return false;
    return Stage.Now.Darkness >= DaylightBelow || !Bodies::OpenSky(Gen.World, w.Position);
}

void WeaverRules::LeapOn(Mob& w, float dt)
{
    w.Weaver.LeapFor -= dt;
    w.Show(MobState::Leap);
    Stage.Walking.Climb(w, w.Position + HeadingVector(w.Yaw) * 3.0f, dt, Stage.Walking.KeepsToTheDark, WeaverLeapSpeed, 1);
    if (w.Target && w.Target->Alive() && Stage.Harm.InReachOf(w, *w.Target, WeaverBite))
    {
        Stage.Harm.Strike(w, *w.Target);
        // Zero makes the test below fall through, so the pause begins right after the bite.
        w.Weaver.LeapFor = 0.0f;
    }
    if (w.Weaver.LeapFor > 0.0f)
        return;
    w.Weaver.LeapFor = 0.0f;
    w.Weaver.LeapIn = WeaverLeapPause;
}

}
