#include "engine/physics/CapsuleMove.h"

#include <tuple>

namespace Zuvo
{

namespace
{

/// Ways shorter than this are done, in metres.
constexpr float Done = 1e-5f;
/// Feet this close to the ground stand on it.
constexpr float Touching = 0.003f;
/// What moves into a body pushes it aside no faster than this, in metres a move: faster would throw it.
constexpr float MostPush = 0.15f;
/// More than any corner of walls, slopes and steps takes; a long move up a flight of stairs takes one or two a step.
constexpr int MostTurns = 24;

Vec3 Flat(const Vec3& v)
{
    return {v.x, 0.0f, v.z};
}

bool IsDone(const Vec3& way)
{
    return glm::dot(way, way) < Done * Done;
}

/// Any order among different contacts, so that of two at the same distance the same one counts, whichever was found first.
bool ComesFirst(const Nearness& a, const Nearness& b)
{
    return std::tie(a.Normal.y, a.Normal.x, a.Normal.z, a.Level) > std::tie(b.Normal.y, b.Normal.x, b.Normal.z, b.Level);
}

/// The walls a body has met on its way. What is left of the way turns along them, and ends in a corner.
class Walls
{
public:
    Vec3 Along(const Vec3& way, const Vec3& normal)
    {
        const Vec3 wall = Normalize(Flat(normal));
        const Vec3 turned = way - wall * std::min(glm::dot(way, wall), 0.0f);
        const bool cornered = wall == Zero || (_last != Zero && glm::dot(turned, _last) < -Done * 0.1f);
        _last = wall;
        return cornered ? Zero : turned;
    }

private:
    Vec3 _last = Zero;
};

}

CapsuleMove::CapsuleMove(const CharacterBody& body, std::span<const NearSolid> solids)
    : _body(body), _line{body.Height - 2.0f * body.Radius, body.Radius}, _walkable(std::cos((body.SlopeLimit + 0.01f) * DegToRad)),
      _solids(solids)
{
}

Bounds CapsuleMove::Reach(const CharacterBody& body, const Vec3& displacement)
{
    const float way = glm::length(displacement) + 0.05f, aside = way + body.Radius;
    return {{-aside, -way, -aside}, {aside, body.Height + std::max(body.StepOffset, HighestLift) + way, aside}};
}

bool CapsuleMove::Run(const Vec3& displacement)
{
    LeaveOverlaps();
    Vec3 way = displacement;
    if (displacement.y > 0.0f || !IsStanding())
        switch (Fly(way))
        {
        case Flight::Goes: return false;
        case Flight::IsHeld: return true;
        case Flight::HasLanded: break;
        }
    Walk(way);
    return IsStanding();
}

std::optional<Impact> CapsuleMove::FindFirst(const Vec3& way) const
{
    const Vec3 low = Low();
    Bounds swept{low - Vec3(_line.Radius), low + Vec3(_line.Radius) + Up * _line.Length};
    swept.Min += glm::min(way, Zero);
    swept.Max += glm::max(way, Zero);

    std::optional<Impact> first;
    for (const NearSolid& solid : _solids)
    {
        if (!solid.Box.Intersects(swept))
            continue;
        const std::optional<Impact> impact = FindImpact(_line, low, way, solid.Shape, 1.0f);
        if (impact && (!first || impact->Contact < first->Contact ||
                       (impact->Contact == first->Contact && ComesFirst(impact->Near, first->Near))))
            first = impact;
    }
    if (first)
        first->Near.Level = FindLevel(low + way * first->Contact, first->Near);
    return first;
}

/// An edge belongs to the floor on top as much as to the wall below, whichever of them is touched.
float CapsuleMove::FindLevel(const Vec3& low, const Nearness& touched) const
{
    float level = touched.Level;
    if (level < _walkable)
        for (const NearSolid& solid : _solids)
            if (const auto near = FindNearness(_line, low, solid.Shape);
                near && near->Gap < touched.Gap + Give && glm::dot(near->Normal, touched.Normal) > 0.999f)
                level = std::max(level, near->Level);
    return level;
}

std::optional<Nearness> CapsuleMove::Advance(Vec3& way)
{
    const std::optional<Impact> impact = FindFirst(way);
    const float fraction = impact ? impact->Fraction : 1.0f;
    _feet += way * fraction;
    way *= 1.0f - fraction;
    return impact ? std::optional(impact->Near) : std::nullopt;
}

/// A foot also stands on the edge of a floor, as long as it could step onto it.
bool CapsuleMove::IsGround(const Nearness& touched) const
{
    if (touched.Normal.y >= _walkable)
        return true;
    return touched.Level >= _walkable && touched.Normal.y > 0.0f && touched.Point.y - _feet.y <= _body.StepOffset + Give;
}

bool CapsuleMove::IsStanding() const
{
    for (const NearSolid& solid : _solids)
        if (const auto near = FindNearness(_line, Low(), solid.Shape);
            near && near->Gap < Touching && IsGround(*near))
            return true;
    return false;
}

/// Something has moved into the body, or appeared around it. Ground lifts it, walls push it out; what comes from above
/// can't push it anywhere.
void CapsuleMove::LeaveOverlaps()
{
    float push = MostPush;
    for (int i = 0; i < 4; ++i)
    {
        std::optional<Nearness> deepest;
        for (const NearSolid& solid : _solids)
            if (const auto near = FindNearness(_line, Low(), solid.Shape);
                near && near->Gap < -Give && near->Normal.y > -0.5f &&
                (!deepest || near->Gap < deepest->Gap || (near->Gap == deepest->Gap && ComesFirst(*near, *deepest))))
                deepest = near;
        if (!deepest)
            return;
        deepest->Level = FindLevel(Low(), *deepest);
        Vec3 out;
        if (IsGround(*deepest))
            out = Up * std::min(-deepest->Gap / deepest->Normal.y, deepest->Point.y - _feet.y);
        else
        {
            const float aside = std::min(-deepest->Gap, push);
            push -= aside;
            out = Normalize(Flat(deepest->Normal)) * aside;
        }
        Advance(out);
    }
}

CapsuleMove::Flight CapsuleMove::Fly(Vec3& way)
{
    const float start = _feet.y, wanted = way.y;
    bool held = false;
    Walls walls;
    for (int turn = 0; turn < MostTurns && !IsDone(way); ++turn)
    {
        const std::optional<Nearness> touched = Advance(way);
        if (!touched)
            break;
        if (wanted <= 0.0f && IsGround(*touched))
            return Flight::HasLanded;
        const Vec3& normal = touched->Normal;
        held |= normal.y > 0.05f;
        if (std::abs(normal.y) >= _walkable)
            way.y = -glm::dot(Flat(way), normal) / normal.y;    // up a slope or down under a ceiling, as fast as before
        else
        {
            // A steep side never lifts: it turns the flat part like a wall, and a falling body slides down along it.
            Vec3 fall = Up * way.y;
            fall -= normal * std::min(glm::dot(fall, normal), 0.0f);
            way = walls.Along(Flat(way), normal) + fall;
        }
    }
    const bool wedged = held && wanted < 0.0f && start - _feet.y < -0.1f * wanted;
    return wedged ? Flight::IsHeld : Flight::Goes;
}

void CapsuleMove::Walk(const Vec3& displacement)
{
    const float floor = _feet.y + std::min(displacement.y, 0.0f);
    Vec3 way = Flat(displacement);
    Walls walls;
    for (int turn = 0; turn < MostTurns && !IsDone(way); ++turn)
    {
        const std::optional<Nearness> touched = Advance(way);
        if (!touched)
            break;
        const Vec3& normal = touched->Normal;
        const bool isEdge = touched->Level >= _walkable && normal.y < touched->Level - 0.001f;
        way = Flat(way);
        if (isEdge && StepOnto(touched->Point.y, floor))
            continue;
        if (normal.y >= _walkable)
            way.y = -glm::dot(way, normal) / normal.y;
        else
            way = walls.Along(way, normal);
    }
    ComeDown(floor);
}

/// Lifts the body over an edge in its way, if that is low enough above the ground and there is room overhead.
bool CapsuleMove::StepOnto(float edge, float floor)
{
    const Vec3 before = _feet;
    ComeDown(floor);
    Vec3 lift = Up * (edge + Give - _feet.y);
    if (edge - _feet.y <= _body.StepOffset + Give && !Advance(lift))
        return true;
    _feet = before;
    return false;
}

/// Down to that height, or to what is in between.
void CapsuleMove::ComeDown(float height)
{
    Vec3 way = Up * std::min(height - _feet.y, 0.0f);
    Advance(way);
}

}
