/*
 * Sorts the players around the car into those it may follow, run over or lure. The tests build on
 * each other: InTruck feeds Huntable, Huntable feeds Prey, and Notice picks the nearest Prey that
 * the car can also perceive. Hit and Lure are the two ways to take somebody here, and both end in
 * StartLeaving. InWay, Blocked and Crosses look at people as obstacles and take nobody.
 */
#include <algorithm>

#include "games/scp/logic/anomalies/Senses.h"
#include "games/scp/logic/anomalies/VolgaAnomaly.h"

// Whom the car hunts, hits and lures. Nobody is in danger in the truck that the team came in.
namespace Zuvo::Games::Scp::Logic
{

namespace
{

/// Where somebody is, seen from a car that drives in that direction: metres to its right and ahead.
Vec2 SeenFrom(const Vec3& car, float heading, const Vec3& p)
{
    const Vec3 forward = HeadingVector(heading), way = p - car;
    // Cross and dot product with the heading on the ground plane. With forward (0, 0, 1), somebody
    // 2 m along x and 5 m along z comes out as 2 right, 5 ahead; negative values mean left and
    // behind.
    return {way.x * forward.z - way.z * forward.x, way.x * forward.x + way.z * forward.z};
}

}

bool VolgaAnomaly::InTruck(const SiteMatch& m, const SitePlayer& p)
{
    return m.Map.Village->CellAt(p.Position) == m.Map.Village->Start;
}

bool VolgaAnomaly::Huntable(const SiteMatch& m, const SitePlayer& p)
{
    if (!m.CanTake(p) || InTruck(m, p))
        return false;
    // The dead are no company. One living companion within LoneRadius still protects unless
    // HuntsPairs holds; two protect in any case.
    const auto company = std::ranges::count_if(m.Players, [&](const SitePlayer& other) {
        return &other != &p && other.Alive() && DistanceXZ(other.Position, p.Position) <= LoneRadius(m.Spec);
    });
    return company == 0 || (company == 1 && HuntsPairs(m.Spec));
}

bool VolgaAnomaly::Prey(const SiteMatch& m, const SitePlayer& p)
{
    return m.Time >= _sparedUntil[p] && m.Map.OnRoad(p.Position, 0.8f) && Huntable(m, p);
}

void VolgaAnomaly::Spare(const SiteMatch& m)
{
    // Needs `_prey` still set, so call it before the prey is dropped. At T 0.5 the player is left
    // alone for 14 - 3 = 11 seconds.
    if (_prey != nullptr)
        _sparedUntil[*_prey] = m.Time + LostInterest(m.Spec);
}

SitePlayer* VolgaAnomaly::Notice(SiteMatch& m)
{
    const Vec3 eye = Above(1.2f);
    return Nearest(m, Position, [&](const SitePlayer& p, float away) {
        // Being made out, sprinting within 15 m or standing in the headlights is enough, but each
        // still needs a clear line from the car's eye height.
        return away < NoticeRange && Prey(m, p) &&
               (MadeOut(m, p, away, CloseNotice) || (p.Sprinting && p.Moving && away <= 15.0f) ||
                SiteMatch::InCone(eye, _car.Heading, p.Position, HeadlightRange, HeadlightHalfAngle)) &&
               m.Map.ClearLine(eye, p.Eye(), NoDoors);
    });
}

bool VolgaAnomaly::InWay(const SiteMatch& m, const SitePlayer* except) const
{
    const float onward = _car.HeadingOnward();
    return std::ranges::any_of(m.Players, [&](const SitePlayer& p) {
        const Vec2 at = SeenFrom(Position, onward, p.Position);
        // The lane reaches 1.75 m to each side, wider than the 1.35 m of Hit, so the car counts
        // somebody as in its way before its body would touch them.
        return &p != except && p.Alive() && at.y > 0.0f && at.y < _car.StopsWithin() && std::abs(at.x) < 1.75f && !InTruck(m, p);
    });
}

bool VolgaAnomaly::Blocked(const SiteMatch& m, float dt)
{
    const bool blocked = InWay(m);
    // Adds `dt` on each call, so call it once a tick; a single free tick starts the count again.
    _blockedFor = blocked ? _blockedFor + dt : 0.0f;
    return blocked;
}

/// Takes the first player whom its body meets, and leaves.
bool VolgaAnomaly::Hit(SiteMatch& m)
{
    if (_car.Speed < 2.0f)
        return false;
    const auto hit = std::ranges::find_if(m.Players, [&](const SitePlayer& p) {
        const Vec2 at = SeenFrom(Position, _car.Heading, p.Position);
        // Measured from the car's middle: 2.5 m ahead and 1 m aside is hit, 2.5 m behind is not.
        return at.y > -HalfLength && at.y < HitFront && std::abs(at.x) < HitSide && m.CanTake(p) && !InTruck(m, p);
    });
    if (hit == m.Players.end())
        return false;
    m.Take(*hit, this);
    StartLeaving(m);
    return true;
}

/// The open door. Whoever wants it enough gets in.
bool VolgaAnomaly::Lure(SiteMatch& m, float dt)
{
    const Vec3 door = Above(1.0f);
    for (SitePlayer& p : m.Players)
    {
        if (!m.CanTake(p) || InTruck(m, p))
            continue;
        const float away = DistanceXZ(p.Position, Position);
        const bool looks = p.EyesOpen() && SiteMatch::InCone(p.Eye(), p.Yaw, door, LureReach, SiteMatch::ViewHalfAngle);
        if ((!looks && away > CloseReach) || !m.ClearLine(p.Eye(), door))
        {
            Fade(p, dt);
            continue;
        }
        // At T 0 looking fills the urge in 100 / 16 = 6.25 seconds, and merely standing near takes
        // about 14. A negative urge starts from zero.
        p.Urge = std::min(100.0f, std::max(0.0f, p.Urge) + (looks ? LureLook : LureNear) * LureRate(m.Spec) * dt);
        if (p.Urge < 100.0f)
            continue;
        // Cleared before the taking. The return then ends the loop, so one call takes one player
        // at most.
        p.Urge = 0.0f;
        m.Take(p, this);
        StartLeaving(m);
        return true;
    }
    return false;
}

void VolgaAnomaly::Fade(SitePlayer& p, float dt)
{
    if (p.Urge > 0.0f)
        p.Urge = std::max(0.0f, p.Urge - UrgeFade * dt);
}

bool VolgaAnomaly::Crosses(const SiteMatch& m, const std::vector<int>& route) const
{
    // Checks the stretches between cell centres, beginning at the car itself rather than at the
    // first cell. An empty route crosses nobody.
    Vec3 from = Position;
    for (int cell : route)
    {
        const Vec3 to = m.Map.Village->Center(cell);
        if (std::ranges::any_of(m.Players, [&](const SitePlayer& p) {
                return p.Alive() && !InTruck(m, p) && m.Map.OnRoad(p.Position, 1.0f) &&
                       DistanceXZ(VillagePlan::Closest(from, to, p.Position), p.Position) < 2.5f;
            }))
            return true;
        from = to;
    }
    return false;
}

}
