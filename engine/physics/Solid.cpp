/*
 * Measures how far an upright body is from a box, capsule or triangle, where a ray enters a box or
 * capsule, and when a body moving straight meets a solid. FindNearness picks the Find for the
 * shape, and FindImpact calls it again and again while it moves the body forward. The ray tests
 * stand on their own. Nothing is kept between calls, and an empty result means no contact.
 */
#include "engine/physics/Solid.h"

namespace Zuvo
{

namespace
{

/// The body's line has gone through a surface whose top is at this height there.
std::optional<Nearness> Lifted(const Vec3& low, const MovingBody& body, float top)
{
    // With a radius of 0.3 and the line's lower end at 0.5, a top at 1.0 gives a gap of -0.8 and
    // the body is pushed up. A top at 1.3 gives -1.1, beyond HighestLift, so there is no contact.
    const float gap = low.y - body.Radius - top;
    if (gap < -HighestLift)
        return std::nullopt;
    return Nearness{gap, Up, {low.x, top, low.z}, 1.0f};
}

/// Where along a + s·d, s in 0..1, the distance to a box around the origin is least; the first such place if there are
/// many. The squared distance is a parabola between the places where the line crosses a face's plane, and its slope only
/// ever grows.
float NearestToBox(const Vec3& a, const Vec3& d, const Vec3& half)
{
    // Half the slope of the squared distance; only its sign and its ratios are used, so the factor
    // doesn't matter.
    const auto slopeAt = [&](float s)
    {
        const Vec3 p = a + d * s;
        return glm::dot(p - glm::clamp(p, -half, half), d);
    };
    float from = 0.0f, to = 1.0f;
    float slopeFrom = slopeAt(from), slopeTo = slopeAt(to);
    // The distance doesn't shrink from the start on, so the start is the first nearest place. This
    // also covers a line that begins inside the box.
    if (slopeFrom >= 0.0f)
        return from;
    if (slopeTo <= 0.0f)
        return to;
    for (int axis = 0; axis < 3; ++axis)
        for (const float face : {-half[axis], half[axis]})
        {
            // A line parallel to the face divides by zero; the infinity or NaN that results fails
            // the test below, which is why it is phrased as a negation.
            const float s = (face - a[axis]) / d[axis];
            if (!(s > from && s < to))
                continue;
            // A negative slope means that the least distance lies further on, so this becomes the
            // new beginning; otherwise it becomes the end. No crossing remains between the two
            // after the loop.
            const float slope = slopeAt(s);
            (slope < 0.0f ? from : to) = s;
            (slope < 0.0f ? slopeFrom : slopeTo) = slope;
        }
    // The slope is a straight line between the ends, and this is its zero. From 0.2 to 0.6 with
    // slopes -1 and 3 it lies at 0.3.
    return from + (to - from) * slopeFrom / (slopeFrom - slopeTo);
}

std::optional<Nearness> Find(const MovingBody& body, const Vec3& low, const SolidBox& box)
{
    // The world's up as the box sees it. A vector times Axes goes into the box's space and Axes
    // times a vector goes back, which holds only while the axes are perpendicular and of length 1.
    const Vec3 up{box.Axes[0].y, box.Axes[1].y, box.Axes[2].y};
    const Vec3 start = (low - box.Center) * box.Axes;
    const float s = body.Length > 0.0f ? NearestToBox(start, up * body.Length, box.Half) : 0.0f;
    const Vec3 onBody = start + up * (body.Length * s);
    const Vec3 onBox = glm::clamp(onBody, -box.Half, box.Half);
    const Vec3 outside = onBody - onBox;
    const float distance = glm::length(outside);
    if (distance == 0.0f)
    {
        // The line touches or enters the box, so no direction leads out. Going up, it leaves
        // through whichever face comes first: in an upright box with a half height of 0.5, a point
        // at -0.2 has 0.7 to go.
        float toTop = 1e30f;
        for (int axis = 0; axis < 3; ++axis)
            if (up[axis] != 0.0f)
                toTop = std::min(toTop, (std::copysign(box.Half[axis], up[axis]) - onBody[axis]) / up[axis]);
        return Lifted(low, body, low.y + body.Length * s + toTop);
    }
    // At an edge or corner several faces count, and the one facing most upward wins. For an offset
    // of (0.1, 0.2, 0) from an upright box the normal leans, with 0.89 upward, but the level is 1.
    float level = -1.0f;
    for (int axis = 0; axis < 3; ++axis)
        if (outside[axis] != 0.0f)
            level = std::max(level, std::copysign(1.0f, outside[axis]) * up[axis]);
    return Nearness{distance - body.Radius, box.Axes * (outside / distance), box.Center + box.Axes * onBox, level};
}

/// The nearest points of an upright line and another one; the lowest where they run side by side.
void NearestOfLines(const Vec3& low, float length, const Vec3& a, const Vec3& b, Vec3& onFirst, Vec3& onSecond)
{
    const Vec3 d = b - a, r = low - a;
    const float dd = glm::dot(d, d), rd = glm::dot(r, d), upD = length * d.y;
    // The squared length of the cross product of both lines, 0 when they are parallel. It is
    // compared relative to their lengths, so short and long lines are judged alike; parallel ones
    // start from the lower end.
    const float slant = length * length * dd - upD * upD;
    float s = slant > 1e-6f * length * length * dd ? Clamp01((upD * rd - length * r.y * dd) / slant) : 0.0f;
    float t = dd > 0.0f ? (upD * s + rd) / dd : 0.0f;
    // The place lies beyond an end of the second line, or that line is a point. It is put on the
    // end and the first line is searched again from there. For a line from 0 to 1 in height beside
    // one from 2 to 3, t goes from -2 to 0 and s becomes 1.
    if (t < 0.0f || t > 1.0f || dd == 0.0f)
    {
        t = Clamp01(t);
        s = length > 0.0f ? Clamp01((a.y + d.y * t - low.y) / length) : 0.0f;
    }
    onFirst = {low.x, low.y + length * s, low.z};
    onSecond = a + d * t;
}

std::optional<Nearness> Find(const MovingBody& body, const Vec3& low, const SolidCapsule& capsule)
{
    Vec3 onBody, onCapsule;
    NearestOfLines(low, body.Length, capsule.A, capsule.B, onBody, onCapsule);
    const Vec3 between = onBody - onCapsule;
    const float distance = glm::length(between);
    // A body whose line is within the capsule gets no contact rather than a push, so it can walk
    // out. The second test keeps a capsule without thickness from dividing by zero.
    if (distance < capsule.Radius || distance == 0.0f)
        return std::nullopt;
    const Vec3 normal = between / distance;
    return Nearness{distance - capsule.Radius - body.Radius, normal, onCapsule + normal * capsule.Radius, normal.y};
}

// Rules out the corners and edges in turn, each by the signs of projections onto two sides, until
// only the inside is left. The order matters: later tests rely on earlier ones having failed.
Vec3 NearestOnTriangle(const Vec3& p, const SolidTriangle& triangle)
{
    const auto& [a, b, c, normal] = triangle;
    const Vec3 ab = b - a, ac = c - a, ap = p - a;
    const float d1 = glm::dot(ab, ap), d2 = glm::dot(ac, ap);
    if (d1 <= 0.0f && d2 <= 0.0f)
        return a;
    const Vec3 bp = p - b;
    const float d3 = glm::dot(ab, bp), d4 = glm::dot(ac, bp);
    if (d3 >= 0.0f && d4 <= d3)
        return b;
    // In proportion to the share of corner c in the point. At 0 or below, the point lies on or
    // beyond the side ab; vb and va do the same for the other two sides.
    const float vc = d1 * d4 - d3 * d2;
    if (vc <= 0.0f && d1 >= 0.0f && d3 <= 0.0f)
        return a + ab * (d1 / (d1 - d3));
    const Vec3 cp = p - c;
    const float d5 = glm::dot(ab, cp), d6 = glm::dot(ac, cp);
    if (d6 >= 0.0f && d5 <= d6)
        return c;
    const float vb = d5 * d2 - d1 * d6;
    if (vb <= 0.0f && d2 >= 0.0f && d6 <= 0.0f)
        return a + ac * (d2 / (d2 - d6));
    const float va = d3 * d6 - d5 * d4;
    if (va <= 0.0f && d4 - d3 >= 0.0f && d5 - d6 >= 0.0f)
        return b + (c - b) * ((d4 - d3) / ((d4 - d3) + (d5 - d6)));
    // Drops the point straight onto the plane, which needs a normal of length 1.
    return p - normal * glm::dot(normal, ap);
}

std::optional<Nearness> Find(const MovingBody& body, const Vec3& low, const SolidTriangle& triangle)
{
    const auto& [a, b, c, normal] = triangle;
    const Vec3 high = low + Up * body.Length;
    const float lowSide = glm::dot(normal, low - a), highSide = glm::dot(normal, high - a);
    if (lowSide < 0.0f && highSide < 0.0f)
        return std::nullopt;

    // The lower end is the first candidate and others must be strictly nearer, so beside an
    // upright wall the contact stays low.
    Vec3 onBody = low, onTriangle = NearestOnTriangle(low, triangle);
    float best = glm::dot(onBody - onTriangle, onBody - onTriangle);
    const auto consider = [&](const Vec3& p, const Vec3& q)
    {
        const float squared = glm::dot(p - q, p - q);
        if (squared >= best)
            return;
        best = squared;
        onBody = p;
        onTriangle = q;
    };
    if (body.Length > 0.0f)
    {
        // The ends lie on different sides of the plane. With -0.5 below and 1.5 above, the
        // crossing is at a quarter of the line.
        if (lowSide * highSide < 0.0f)
        {
            const Vec3 crossing = low + Up * (body.Length * lowSide / (lowSide - highSide));
            const Vec3 nearest = NearestOnTriangle(crossing, triangle);
            // The crossing counts as within the triangle when it is less than 0.00001 away. A
            // floor lifts the body; a wall or ceiling lets it go.
            if (glm::dot(nearest - crossing, nearest - crossing) < 1e-10f)
                return normal.y > 0.0f ? Lifted(low, body, crossing.y) : std::nullopt;
        }
        // Where the line doesn't pierce the triangle, the nearest pair includes an end of the line
        // or a side of the triangle, so these candidates are enough.
        consider(high, NearestOnTriangle(high, triangle));
        for (const auto& [from, to] : {std::pair{a, b}, std::pair{b, c}, std::pair{c, a}})
        {
            Vec3 p, q;
            NearestOfLines(low, body.Length, from, to, p, q);
            consider(p, q);
        }
    }
    const float distance = std::sqrt(best);
    // The nearest part of the body may be behind the surface even though one end is in front, and
    // from behind there is no contact.
    if (distance == 0.0f || glm::dot(normal, onBody - a) < 0.0f)
        return std::nullopt;
    return Nearness{distance - body.Radius, (onBody - onTriangle) / distance, onTriangle, normal.y};
}

}

std::optional<Nearness> FindNearness(const MovingBody& body, const Vec3& low, const SolidShape& solid)
{
    if (const auto* box = std::get_if<SolidBox>(&solid))
        return Find(body, low, *box);
    if (const auto* triangle = std::get_if<SolidTriangle>(&solid))
        return Find(body, low, *triangle);
    return Find(body, low, std::get<SolidCapsule>(solid));
}

std::optional<float> FindRayHit(const Vec3& origin, const Vec3& way, const SolidBox& box)
{
    const Vec3 from = (origin - box.Center) * box.Axes, along = way * box.Axes;
    // These start values hold the result within the ray. An origin inside leaves the entry
    // negative, and a box beyond the end has its entry after the exit; both give none.
    float in = -1.0f, out = 1.0f;
    for (int axis = 0; axis < 3; ++axis)
    {
        if (along[axis] == 0.0f)
        {
            if (std::abs(from[axis]) > box.Half[axis])
                return std::nullopt;
            continue;
        }
        // The face turned against the ray is entered, the opposite one left. From -3 towards a
        // half width of 1 with a way of 4, that is at 0.5 and 1.
        const float near = (std::copysign(box.Half[axis], -along[axis]) - from[axis]) / along[axis];
        const float far = (std::copysign(box.Half[axis], along[axis]) - from[axis]) / along[axis];
        in = std::max(in, near);
        out = std::min(out, far);
    }
    return in >= 0.0f && in <= out ? std::optional(in) : std::nullopt;
}

std::optional<float> FindRayHit(const Vec3& origin, const Vec3& way, const SolidCapsule& capsule)
{
    const Vec3 axis = capsule.B - capsule.A, from = origin - capsule.A;
    const float square = capsule.Radius * capsule.Radius;
    const float axisAxis = glm::dot(axis, axis), axisWay = glm::dot(axis, way), axisFrom = glm::dot(axis, from);
    const float place = axisAxis > 0.0f ? Clamp01(axisFrom / axisAxis) : 0.0f;
    if (const Vec3 inside = from - axis * place; glm::dot(inside, inside) < square)
        return std::nullopt;

    // The first root of a·t² + 2b·t + c, if the ray comes from outside.
    const auto enter = [](float a, float b, float c) -> std::optional<float>
    {
        const float root = b * b - a * c;
        // For the wall, a is 0 when the ray runs along the axis or the capsule is a ball; then
        // only the ends can be hit.
        if (root < 0.0f || a <= 0.0f)
            return std::nullopt;
        const float t = (-b - std::sqrt(root)) / a;
        return t >= 0.0f && t <= 1.0f ? std::optional(t) : std::nullopt;
    };
    const float wayWay = glm::dot(way, way);
    // All three terms are multiplied by the axis's squared length, which avoids a division and
    // leaves the roots the same.
    const auto wall = enter(axisAxis * wayWay - axisWay * axisWay, axisAxis * glm::dot(from, way) - axisFrom * axisWay,
                            axisAxis * (glm::dot(from, from) - square) - axisFrom * axisFrom);
    // The height is scaled likewise: on an axis of length 2 it runs from 0 to 4. The endless
    // cylinder encloses both end balls, so a hit between the ends is the first one.
    if (wall)
        if (const float height = axisFrom + *wall * axisWay; height > 0.0f && height < axisAxis)
            return wall;
    std::optional<float> first;
    for (const Vec3& end : {from, origin - capsule.B})
        if (const auto cap = enter(wayWay, glm::dot(end, way), glm::dot(end, end) - square); cap && (!first || *cap < *first))
            first = cap;
    return first;
}

std::optional<Impact> FindImpact(const MovingBody& body, const Vec3& low, const Vec3& way, const SolidShape& solid, float limit)
{
    // Along a straight way the distance to a convex solid is a convex function: each tangent reaches the aim too early,
    // never too late, and the next one starts there.
    constexpr int Enough = 24;
    constexpr float Exact = 1e-5f;
    const float still = 1e-6f * glm::length(way);
    float fraction = 0.0f;
    for (int i = 0;; ++i)
    {
        const std::optional<Nearness> near = FindNearness(body, low + way * fraction, solid);
        if (!near)
            return std::nullopt;
        // How much the gap shrinks over the whole way at the present rate. Sliding along or moving
        // away ends the search, even while overlapping.
        const float closing = -glm::dot(way, near->Normal);
        if (closing <= still)
            return std::nullopt;
        // Aims at a depth of Give, not at the surface. With a gap of 0.999 and a way of 2 straight
        // at a wall, the first step goes to 0.5, where nothing is left; the body then stops at
        // 0.4995.
        const float left = near->Gap + Give;
        if (left <= Exact || i == Enough)
            return Impact{std::max(0.0f, fraction - Give / closing), fraction, *near};
        fraction += left / closing;
        if (fraction >= limit)
            return std::nullopt;
    }
}

}
