// The weaver climbs walls and leaps at its prey. Light and an open day sky make it harmless.

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

// One leap covers at most 0.4 s times 6.0, which is 2.4. Begun 3.5 away it can thus end 1.1 away,
// just within the bite's reach of 1.3. Change these numbers together.
constexpr Blow WeaverLeap{.Reach = 3.5f, .Rise = 1.5f};
constexpr Blow WeaverBite{.Reach = 1.3f, .Rise = 1.5f};
constexpr float WeaverLeapSeconds = 0.4f, WeaverLeapSpeed = 6.0f, WeaverLeapPause = 1.2f;
constexpr int WeaverClimb = 2;  ///< cells at once

}

void CraftStage::ThinkWeaver(Mob& w, float dt)
{
    constexpr float TooNear = 0.9f, AlwaysClimbs = 4.5f;
    Settle(w, dt);
    // A leap under way comes before stun, pause and search, so nothing below interrupts it.
    if (w.LeapFor > 0.0f)
        return LeapOn(w, dt);
    if (StandsStunned(w, dt))
        return;
    // Not reached during a leap or a stun, so the pause between leaps stands still meanwhile.
    w.AttackIn -= dt;
    const bool hunts = WeaverHunts(w);
    const CraftPlayer* prey = hunts ? Seek(w, InFog(HuntSight), 0.6f) : nullptr;
    if (!prey)
    {
        w.Target = nullptr;
        w.Show(MobState::Wander);
        return WanderAbout(w, dt, _strollPath, StrollSpeed, _rng);
    }
    const float across = Flat::DistanceXZ(w.Position, prey->Position);
    const bool sees = World().LineOfSight(w.Position + Up * 0.6f, prey->Position + Up);
    if (across <= WeaverLeap.Reach && sees && std::abs(w.Position.y - prey->Position.y) <= WeaverLeap.Rise &&
        w.AttackIn <= 0.0f)
    {
        Face(w, prey->Position);
        w.DropPath();
        w.LeapFor = WeaverLeapSeconds;
        return w.Show(MobState::Leap);
    }
    w.Show(MobState::Chase);
    // Comes after the leap test: a weaver this close stands and waits for its pause to end, then
    // leaps from here.
    if (across < TooNear)
        return;
    if ((across < AlwaysClimbs || sees) && Climb(w, prey->Position, dt, _zombieAvoids, w.Speed, WeaverClimb))
        return;
    ChaseAfter(w, prey->Position, dt, _weaverPath);
}

bool CraftStage::WeaverHunts(const Mob& w) const
{
    if (Gen.World.InLight(w.Position + Up * 0.5f, 0.0f))
        return false;
    return Now.Darkness >= DaylightBelow || !Bodies::OpenSky(Gen.World, w.Position);
}

void CraftStage::LeapOn(Mob& w, float dt)
{
    w.LeapFor -= dt;
    w.Show(MobState::Leap);
    Climb(w, w.Position + HeadingVector(w.Yaw) * 3.0f, dt, _zombieAvoids, WeaverLeapSpeed, 1);
    // Tested after the move, so the bite counts from where this tick has brought the weaver.
    if (w.Target && w.Target->Alive() && InReachOf(w, *w.Target, WeaverBite))
    {
        Strike(w, *w.Target);
        // Ends the leap at once, which allows one bite per leap and lets the pause start below in
        // the same tick.
        w.LeapFor = 0.0f;
    }
    if (w.LeapFor > 0.0f)
        return;
    w.LeapFor = 0.0f;
    w.AttackIn = WeaverLeapPause;
}

}
