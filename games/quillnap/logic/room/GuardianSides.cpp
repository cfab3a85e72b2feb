// How a valley guardian gets at a thief who hides behind the rocks and trees of the valley's sides. As long as it closes in
// it runs straight at the thief. Once it has stalled beside the scenery it heads for a stand: a free spot right next to the
// thief, within sight. When no stand is in sight it circles the landform that it is stuck at until one comes into view.

#include <array>
#include <utility>

#include "games/quillnap/logic/map/DimensionLayout.h"
#include "games/quillnap/logic/room/GuardianBrain.h"
#include "games/quillnap/logic/map/ValleyLayout.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap::Logic
{

namespace Flat = Platform::Logic::Flat;

namespace
{

// A watch, once stalled this long beside scenery, moves on from running straight at the thief to
// stands and orbits.
constexpr double SidesStallSeconds = 1.0;    // without closing in
constexpr float SidesCloseStep = 0.3f;       // nearer than ever by this much counts as closing in
constexpr float SidesQuarryDrift = 3.0f;     // a thief who moved this far is watched anew
constexpr double SidesHeld = 0.5;            // a watch lapses after a pause this long

constexpr float StandReach = 1.35f;    // inside the catch radius
constexpr float StandSlack = 0.05f;
constexpr float StandSpare = 1.0f;    // seconds on top of the walk to a stand
constexpr float StandMoved = 0.3f;    // a thief who moved less keeps its stands
constexpr float LineGraze = 0.15f;    // a line of sight may cut a blocker's edge by this much

constexpr float OrbitMargin = 1.5f;
constexpr float OrbitLead = 6.0f;
constexpr int OrbitSamples = 8;
constexpr double OrbitSeconds = 12.0;
// Cosine of about 1.1 degrees. Two directions closer than that are too nearly alike to say which
// way round is shorter.
constexpr float OrbitSameCos = 0.9998f;

// Radii around the thief where stands are sought. Ring 0 is the thief's own place and gives one
// candidate, the four others give 16, so a search tests up to 65 points.
constexpr float StandRings[] = {0.0f, 0.5f, 0.85f, 1.1f, StandReach};
constexpr int Directions = 16;
constexpr std::array<float, Directions> RingX = {1, 0.92388f, 0.707107f, 0.382683f, 0, -0.382683f, -0.707107f, -0.92388f,
                                                 -1, -0.92388f, -0.707107f, -0.382683f, 0, 0.382683f, 0.707107f, 0.92388f};
constexpr std::array<float, Directions> RingZ = {0, 0.382683f, 0.707107f, 0.92388f, 1, 0.92388f, 0.707107f, 0.382683f,
                                                 0, -0.382683f, -0.707107f, -0.92388f, -1, -0.92388f, -0.707107f, -0.382683f};

float DistanceSquared(const Vec3& a, const Vec3& b)
{
    const float x = a.x - b.x, z = a.z - b.z;
    return x * x + z * z;
}

}

// Picks the point to run to in this step. The tests go from general to special: a changed or
// lapsed watch starts over, then a running orbit or stand continues, and only a plain chase gets
// as far as the stall clock. Avoid is false in the result where the way has been tested or bending
// it would miss the spot.
GuardianBrain::Goal GuardianBrain::SidesGoal(const std::string& who, const Vec3& quarry, double now, float dt)
{
    const float gap = Flat::DistanceXZ(Position, quarry);
    // Stores this call's time and keeps the previous one, so that a pause in the asking shows up
    // below.
    const double askedBefore = std::exchange(_sides.AskedAt, now);

    if (who != _sides.WatchOf || Flat::DistanceXZ(quarry, _sides.WatchQuarry) > SidesQuarryDrift)
    {
        _sides.WatchOf = who;
        _sides.WatchQuarry = quarry;
        _sides.StandTried = false;
        return Rewatch(quarry, gap, now);
    }
    if (now - askedBefore > SidesHeld)
        return Rewatch(quarry, gap, now);
    // Closest moves only in steps of more than 0.3 m. From 5.0 a gap of 4.8 changes nothing, while
    // 4.6 becomes the new mark and restarts the stall clock. Slow progress still adds up, as the
    // mark stays at 5.0 until then.
    if (gap < _sides.Closest - SidesCloseStep)
    {
        _sides.Closest = gap;
        _sides.ClosestAt = now;
    }

    if (_sides.Move == SidesMove::Orbit)
    {
        // KnowsStands must run before OrbitStep, whose search for a view uses the stored stands.
        // When the time is up or no stand is left, clearing StandTried permits an unseen stand
        // again after the next stall.
        if (now - _sides.Since < OrbitSeconds && KnowsStands(quarry))
            return OrbitStep(now, dt);
        _sides.StandTried = false;
        return Rewatch(quarry, gap, now);
    }
    if (_sides.Move == SidesMove::Stand)
    {
        if (now >= _sides.StandUntil)
            return Rewatch(quarry, gap, now);
        if (Flat::DistanceXZ(quarry, _sides.StandFor) <= StandMoved)
            return {_sides.Stand, false};
        // FindStands replaces the list and StandFor, so the old stand is given up here even if it
        // is still free. The deadline StandUntil stays as it was, which keeps a restless thief
        // from prolonging the attempt.
        const Vec3* stand = FindStands(quarry) ? Sees(Position) : nullptr;
        if (!stand)
            return Rewatch(quarry, gap, now);
        _sides.Stand = *stand;
        return {_sides.Stand, false};
    }

    // Away from the scenery the mark follows the present gap, even a growing one. The stall second
    // therefore starts counting once the guardian is beside it.
    if (!_sides.Beside)
    {
        _sides.Closest = gap;
        _sides.ClosestAt = now;
        return {quarry};
    }
    if (now - _sides.ClosestAt < SidesStallSeconds)
        return {quarry};
    // Fallbacks in order: a stand in view, an orbit around the nearest landform, then the nearest
    // stand without a view, once until StandTried is cleared. If none applies the watch restarts
    // and the thief is run at directly.
    if (FindStands(quarry))
    {
        if (const Vec3* stand = Sees(Position))
        {
            ++SidesStalls;
            return BeginStand(*stand, now);
        }
        if (const int landform = NearestLandform(); landform >= 0 && BeginOrbit(landform, quarry, now))
        {
            ++SidesStalls;
            return OrbitStep(now, dt);
        }
        if (!_sides.StandTried)
        {
            ++SidesStalls;
            return BeginStand(NearestStand(Position), now);
        }
    }
    _sides.StandTried = false;
    return Rewatch(quarry, gap, now);
}

// Leaves StandTried alone on purpose of its callers: after a stand that timed out it stays set, so
// the next stall does not pick an unseen one again.
GuardianBrain::Goal GuardianBrain::Rewatch(const Vec3& quarry, float gap, double now)
{
    _sides.Closest = gap;
    _sides.ClosestAt = now;
    _sides.Move = SidesMove::None;
    return {quarry};
}

bool GuardianBrain::KnowsStands(const Vec3& quarry)
{
    return Flat::DistanceXZ(quarry, _sides.StandFor) <= StandMoved || FindStands(quarry);
}

bool GuardianBrain::FindStands(const Vec3& quarry)
{
    // Probe has to be filled for this quarry before RoomAt reads it in the loop.
    _map.BlockersNear(quarry, StandReach + BodyRadius + StandSlack, _sides.Probe);
    _sides.Stands.clear();
    _sides.StandFor = quarry;
    for (const float ring : StandRings)
        for (int k = 0; k < (ring > 0.0f ? Directions : 1); ++k)
        {
            const Vec3 p{quarry.x + ring * RingX[k], 0.0f, quarry.z + ring * RingZ[k]};
            // A point that Bound would shift lies outside the guardian's ground and is dropped,
            // not moved, since moving it could take it out of reach of the thief.
            if (Bound(p) == p && RoomAt(p))
                _sides.Stands.push_back(p);
        }
    return !_sides.Stands.empty();
}

bool GuardianBrain::RoomAt(const Vec3& p) const
{
    return std::none_of(_sides.Probe.begin(), _sides.Probe.end(), [&](const Blocker& b) {
        return Flat::DistanceXZ(p, {b.X, 0.0f, b.Z}) < b.Radius + BodyRadius + StandSlack;
    });
}

/// The nearest stand with a clear way to it.
const Vec3* GuardianBrain::Sees(const Vec3& from)
{
    if (_sides.Stands.empty())
        return nullptr;
    // One query serves the lines to the whole list. The circle sits halfway to the thief and is
    // widened by the stand reach and the body: at 10 m its radius is 5 + 1.35 + 0.9 = 7.25 m.
    const float way = Flat::DistanceXZ(from, _sides.StandFor);
    _map.BlockersNear(Flat::OnGround((from + _sides.StandFor) * 0.5f), way * 0.5f + StandReach + BodyRadius, _sides.Line);
    const Vec3* best = nullptr;
    // Distance is compared first, which spares the costlier line test for stands that could not
    // win. The result points into Stands and is invalid after the next FindStands, so callers copy
    // it.
    for (const Vec3& stand : _sides.Stands)
        if ((!best || DistanceSquared(from, stand) < DistanceSquared(from, *best)) && LineClear(from, stand))
            best = &stand;
    return best;
}

bool GuardianBrain::LineClear(const Vec3& a, const Vec3& b) const
{
    const float x = b.x - a.x, z = b.z - a.z;
    const float lengthSquared = x * x + z * z;
    return std::none_of(_sides.Line.begin(), _sides.Line.end(), [&](const Blocker& blocker) {
        // Clamped to the segment, so a blocker behind either end is measured from that end. With a
        // and b at one place t is 0, which avoids dividing by zero.
        const float t =
            lengthSquared <= 0.000001f ? 0.0f : Clamp01(((blocker.X - a.x) * x + (blocker.Z - a.z) * z) / lengthSquared);
        // A blocker of radius 1.0 blocks within 1.0 + 0.9 - 0.15 = 1.75 m of the line.
        const float clear = blocker.Radius + BodyRadius - LineGraze;
        return DistanceSquared({a.x + t * x, 0.0f, a.z + t * z}, {blocker.X, 0.0f, blocker.Z}) < clear * clear;
    });
}

// Needs a non-empty list, because the end iterator would be dereferenced otherwise. Its caller
// asks after FindStands has returned true.
const Vec3& GuardianBrain::NearestStand(const Vec3& p) const
{
    return *std::min_element(_sides.Stands.begin(), _sides.Stands.end(),
                             [&](const Vec3& a, const Vec3& b) { return DistanceSquared(p, a) < DistanceSquared(p, b); });
}

GuardianBrain::Goal GuardianBrain::BeginStand(const Vec3& stand, double now)
{
    _sides.Since = now;
    _sides.Stand = stand;
    _sides.Move = SidesMove::Stand;
    _sides.StandTried = true;
    // Walking time plus a second: 10 m at 20 m/s gives 1.5 s.
    _sides.StandUntil = now + Flat::DistanceXZ(Position, stand) / Speed() + StandSpare;
    return {stand, false};
}

int GuardianBrain::NearestLandform() const
{
    const Blocker* nearest = nullptr;
    // Measured to the edge, so a big rock close by beats a small one whose centre is nearer.
    const auto gap = [&](const Blocker& b) { return Flat::DistanceXZ(Position, {b.X, 0.0f, b.Z}) - b.Radius; };
    for (const Blocker& blocker : _near)
        if (blocker.Index >= _sides.PartFrom && (!nearest || gap(blocker) < gap(*nearest)))
            nearest = &blocker;
    return nearest ? _valley->Sides.Parts[nearest->Index - _sides.PartFrom].Landform : -1;
}

/// Round the landform in the sense that turns towards the thief. Where that says nothing, the other way than last time.
bool GuardianBrain::BeginOrbit(int landform, const Vec3& quarry, double now)
{
    const Vec3& centre = _valley->Sides.Landforms[landform].Centre;
    const Vec3 mine{Position.x - centre.x, 0.0f, Position.z - centre.z};
    const Vec3 its{quarry.x - centre.x, 0.0f, quarry.z - centre.z};
    const float distance = glm::length(mine), itsDistance = glm::length(its);
    // At the very centre there is no direction to circle from; the caller then falls back to an
    // unseen stand.
    if (distance < 0.001f)
        return false;
    // The sign of the cross product gives the side. With mine (1, 0) and its (0, 1) in x and z it
    // is 1, and OrbitPoint then leads towards +z, where the thief is.
    if (itsDistance >= 0.001f && glm::dot(mine, its) < OrbitSameCos * distance * itsDistance)
        _sides.OrbitSign = its.z * mine.x - its.x * mine.z >= 0.0f ? 1.0f : -1.0f;
    else
        _sides.OrbitSign = -_sides.OrbitSign;
    _sides.Landform = landform;
    _sides.Move = SidesMove::Orbit;
    _sides.Since = now;
    return true;
}

GuardianBrain::Goal GuardianBrain::OrbitStep(double now, float dt)
{
    if (const Vec3* stand = Sees(Position))
        return BeginStand(*stand, now);
    const Vec3 target = OrbitPoint();
    const float length = Flat::DistanceXZ(Position, target);
    if (length > 0.001f)
    {
        const Vec3 stride = Flat::DirectionXZ(Position, target) * std::min(length, Speed() * dt);
        // Looks for a view along the stride in eighths, so that a fast guardian does not run past
        // a narrow gap. A stride of 2 m is tested each 0.25 m, and the first point with a view
        // becomes the goal.
        for (int i = 1; i <= OrbitSamples; ++i)
        {
            const Vec3 probe = Position + stride * (static_cast<float>(i) / OrbitSamples);
            if (InsideAny(probe))
                break;
            if (Sees(probe))
                return {probe, false};
        }
    }
    return {target, true};
}

Vec3 GuardianBrain::OrbitPoint() const
{
    const Landform& landform = _valley->Sides.Landforms[_sides.Landform];
    const float radius = landform.Radius + BodyRadius + OrbitMargin;
    Vec3 out = Flat::DistanceXZ(landform.Centre, Position) < 0.001f ? Right : Flat::DirectionXZ(landform.Centre, Position);
    // Leads the guardian along the tangent and pulls the point back onto the circle. With a circle
    // of 6 m the lead of 6 m puts it 45 degrees ahead.
    const Vec3 ahead = Normalize(radius * out + OrbitLead * _sides.OrbitSign * Vec3(-out.z, 0.0f, out.x));
    return Flat::OnGround(landform.Centre + radius * ahead);
}

}
