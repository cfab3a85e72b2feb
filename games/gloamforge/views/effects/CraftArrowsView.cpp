/*
 * Flies local copies of what the server launches, in a fixed pool of slots. Launched fills a slot
 * or steers an orb that is already there. Update moves those in flight with Fly; once Stop has
 * halted one, RestOn counts how long it stays. Bursting kinds leave through End when their time is
 * up, arrows and eyes through Hide.
 */
#include "games/gloamforge/views/effects/CraftArrowsView.h"

#include "games/gloamforge/blocks/CraftParticles.h"
#include "games/gloamforge/logic/stage/mobs/MobKinds.h"
#include "games/gloamforge/logic/stage/shared/Bodies.h"
#include "games/gloamforge/session/CraftAgent.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

CraftArrowsView::Thrown* CraftArrowsView::Find(uint16_t id, bool (*isIt)(const Thrown&))
{
    // A slot that is hidden or settled may still carry an old number, so both flags are checked
    // along with the Id.
    const auto found = std::ranges::find_if(_thrown, [&](const Thrown& t) { return t.Live && !t.Settled && t.Id == id && isIt(t); });
    return found == _thrown.end() ? nullptr : &*found;
}

CraftArrowsView::Thrown* CraftArrowsView::FindBursting(uint16_t id)
{
    return Find(id, [](const Thrown& t) { return t.Bursts(); });
}

/// An unused one; else the oldest arrow that sticks somewhere; else the oldest of all.
CraftArrowsView::Thrown& CraftArrowsView::Free()
{
    // The lowest pair wins: an unused slot is (0, 0), a stuck arrow launched fifth (1, 5), and an
    // orb launched third (2, 3), so the stuck arrow goes before the older orb.
    const auto rank = [](const Thrown& t) { return std::pair(t.Live ? t.Flying || !t.Is(ProjectileKind::Arrow) ? 2 : 1 : 0, t.Live ? t.Order : 0); };
    Thrown& free = *std::ranges::min_element(_thrown, {}, rank);
    if (free.Live)
        Hide(free);
    return free;
}

void CraftArrowsView::Launched(const LaunchNet& launch)
{
    Thrown* const known = FindBursting(launch.Id);
    // A known orb keeps its Age and Order, so steering does not start its flight time anew.
    if (known && launch.Kind == ProjectileKind::Orb)
        return Steer(*known, launch);
    // A fireball that was struck back keeps its number, also when it has burst here already.
    const bool returned = known || (launch.Kind == ProjectileKind::Fireball && (launch.ByPlayer || EndedHere(launch.Id)));

    Thrown& thrown = known ? *known : Free();
    thrown.Id = launch.Id;
    thrown.Kind = launch.Kind;
    // A fireball that was struck back counts as the player's, so BodyAlong tests it against mobs
    // and no longer against agents.
    thrown.ByPlayer = launch.ByPlayer || returned;
    thrown.Returned = returned;
    thrown.Live = thrown.Flying = true;
    thrown.Settled = false;
    thrown.At = launch.From;
    thrown.Velocity = launch.Velocity;
    // A zero vector has no direction to normalize, so Forward takes its place.
    thrown.Way = launch.Velocity == Zero ? Forward : Normalize(launch.Velocity);
    thrown.Offset = Zero;
    thrown.Age = thrown.Rest = thrown.Trail = thrown.Smoke = 0.0f;
    thrown.Order = ++_launched;
    Dress(thrown);
    Show(thrown);
    if (returned)
        CraftParticles::Emit(CraftFx::Sparks, Color(1.0f, 0.72f, 0.3f), launch.From, 14);
    else
        SoundLaunch(thrown);
}

/// The server turns an orb: what is seen glides over to its new way.
void CraftArrowsView::Steer(Thrown& orb, const LaunchNet& launch) const
{
    constexpr float Snaps = 3.0f;
    // Taken before At changes, and from the shown place, so a glide still under way carries on.
    // Shown at x 10 and told 9, the orb gets an offset of 1 and is still seen at 10; from 3 m on
    // it jumps.
    const Vec3 gap = orb.Seen() - launch.From;
    orb.Offset = glm::length(gap) < Snaps ? gap : Zero;
    orb.At = launch.From;
    orb.Velocity = launch.Velocity;
    orb.Way = Normalize(launch.Velocity);
    orb.Flying = true;
    orb.Rest = 0.0f;
}

void CraftArrowsView::Update()
{
    for (Thrown& thrown : _thrown)
    {
        if (thrown.Live && thrown.Flying)
            Fly(thrown);
        else if (thrown.Live)
            RestOn(thrown);
        // Asked again, because Fly and RestOn may just have hidden it.
        if (thrown.Live)
            Show(thrown);
    }
    _lights.Update();
}

void CraftArrowsView::Fly(Thrown& thrown)
{
    constexpr float FireFlight = 9.0f, ArrowFlight = 6.0f, Abyss = -16.0f, ArrowSinks = 0.12f, EyeStays = 0.12f, FireStays = 0.15f;
    thrown.Age += View.Dt;
    // The flight works on a copy: At has to stay at the start of the step, for the tests along the
    // way.
    Vec3 next = thrown.At;
    Flight::Fly(next, thrown.Velocity, View.Dt, thrown.Kind);
    const Vec3 way = next - thrown.At;
    // A step of almost no length gives no direction, so the last one is kept.
    if (glm::length(way) > 1e-5f)
        thrown.Way = Normalize(way);

    const std::optional<float> block = BlockAlong(thrown, next), body = BodyAlong(thrown, next);
    // Both are shares of this step. A body at 0.4 comes before a block at 0.6, and a tie goes to
    // the body.
    if (body && *body <= block.value_or(1.0f))
    {
        // An arrow vanishes in a body; the others stop there and wait in RestOn.
        if (thrown.Is(ProjectileKind::Arrow))
            return Hide(thrown);
        return Stop(thrown, thrown.At + way * *body);
    }
    if (block)
    {
        // Positive goes on into the block, negative backs out of it: an arrow sticks 0.12 m deep,
        // while fire halts 0.15 m short of the hit.
        const float sinks = thrown.Is(ProjectileKind::Arrow) ? ArrowSinks : thrown.Is(ProjectileKind::Eye) ? -EyeStays : -FireStays;
        Stop(thrown, thrown.At + way * *block + thrown.Way * sinks);
    }
    else
        thrown.At = next;
    LeaveTrail(thrown);
    // Ends what hits nothing: after 9 seconds if it bursts, 6 if not, or once it falls below -16.
    if (thrown.Age > (thrown.Bursts() ? FireFlight : ArrowFlight) || thrown.At.y < Abyss)
        thrown.Bursts() ? End(thrown) : Hide(thrown);
}

void CraftArrowsView::Stop(Thrown& thrown, const Vec3& at)
{
    thrown.At = at;
    thrown.Flying = false;
    thrown.Rest = 0.0f;
}

/// What bursts waits for the server's word, but not for long.
void CraftArrowsView::RestOn(Thrown& thrown)
{
    constexpr float FireWaits = 0.5f, EyeWaits = 1.5f, ArrowSticks = 4.0f;
    thrown.Rest += View.Dt;
    if (thrown.Bursts())
    {
        if (thrown.Rest > FireWaits)
            End(thrown);
    }
    else if (thrown.Rest > (thrown.Is(ProjectileKind::Eye) ? EyeWaits : ArrowSticks))
        Hide(thrown);
}

/// The share of the way that is left to it, if any block ends it. Fire goes out in lava.
std::optional<float> CraftArrowsView::BlockAlong(const Thrown& thrown, const Vec3& next) const
{
    const float length = glm::distance(thrown.At, next);
    // Too short a step would make the division below blow up.
    if (length <= 1e-5f)
        return std::nullopt;
    // The direction has length 1, so a hit at 0.5 m on a step of 2 m gives 0.25.
    if (const std::optional<VoxelHit> hit = View.World.Raycast(thrown.At, (next - thrown.At) / length, length, true))
        return hit->Distance / length;
    // Lava is looked for only where the step ends, and only if the ray met nothing; 1 means that
    // the whole step is flown.
    if (thrown.IsFire() && Blocks::IsLava(View.World.Get(Cell::Of(next))))
        return 1.0f;
    return std::nullopt;
}

std::optional<float> CraftArrowsView::BodyAlong(const Thrown& thrown, const Vec3& next) const
{
    std::optional<float> first;
    // An eye passes through bodies, and without a runner there are none to meet.
    if (!View.Runner || thrown.Is(ProjectileKind::Eye))
        return first;
    const auto meets = [&](const Vec3& feet, float low, float high, float radius)
    {
        // The smallest share is kept, so the nearest body counts, whatever the order of the list.
        if (const std::optional<float> at = Bodies::SegmentHitsBody(thrown.At, next, feet, low, high, radius))
            first = std::min(*at, first.value_or(1.0f));
    };
    // The player's shots meet hostile mobs that are not crumbling; all others meet agents that are
    // not down.
    if (thrown.ByPlayer)
    {
        for (const MobNet& mob : View.Runner->Mobs)
            if (MobKinds::IsHostile(mob.Kind) && mob.State != MobState::Crumble)
                meets(mob.Position(), 0.0f, MobKinds::BodyHeight(mob.Kind), MobKinds::BodyRadius(mob.Kind));
    }
    else
        for (const CraftAgent* agent : View.Runner->Agents())
            if (!agent->Down)
                meets(agent->Owner().Position(), 0.2f, 1.7f, 0.4f);
    return first;
}

}
