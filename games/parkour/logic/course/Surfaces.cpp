/*
 * Turns a course into a graph of boxes to stand on, joined by one-way links wherever the jump
 * rules allow a hop. The constructor builds boxes and links once, and the queries only read them.
 * Points become indices through SurfaceUnder, Route finds the cheapest chain between two indices,
 * and from that chain come the point to run to in HeadFor and the first broken stretch in
 * RouteProblem. Links say nothing about when a jump works; CenterAt and SolidFor answer for a
 * given moment.
 */
#include "games/parkour/logic/course/Surfaces.h"

#include <limits>

#include <boost/describe/enum_to_string.hpp>
#include <fmt/format.h>

#include "games/parkour/logic/course/RunnerMoves.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Parkour::Logic
{

namespace
{

// Moments at which moving surfaces are compared
constexpr int MoverSamples = 48;
// With 48 samples, the moments compared run from 0 to 11.75 s.
constexpr double MoverSampleStep = 0.25;

constexpr float StepOver = 0.3f;         ///< Metres that need no jump.
constexpr float FootMargin = 0.3f;
constexpr float HopCost = 0.5f, TimedHopCost = 2.5f;    ///< In metres of way: decks never make anybody wait.

std::string Text(const Vec3& v)
{
    return fmt::format("<{}, {}, {}>", v.x, v.y, v.z);
}

}

Surfaces::Surfaces(Course course, const JumpRules& rules) : _course(std::move(course))
{
    for (const StaticBlock& block : _course->Blocks)
        _all.push_back({SurfaceKind::Deck, 0, block.Center, block.Size, {}});
    // Index restarts at 0 for each kind because it points into the course's own list of that kind,
    // while links and routes use positions in _all.
    for (int i = 0; const MovingPlatform& mover : _course->Movers)
        _all.push_back({SurfaceKind::Mover, i++, (mover.A + mover.B) * 0.5f, mover.Size, {}});
    for (int i = 0; const TimedPlatform& blinker : _course->Blinkers)
        _all.push_back({SurfaceKind::Blinker, i++, blinker.Center, blinker.Size, {}});

    // Links hold positions in _all, so the list must be complete before this and keep its order
    // afterwards.
    for (Surface& from : _all)
        for (int to = 0; const Surface& other : _all)
        {
            if (&other != &from && Linked(from, other, rules))
                from.Links.push_back(to);
            ++to;
        }
}

// One direction only: a drop of 10 m may be allowed where the climb back is not. For movers one
// fitting moment is enough, and both surfaces are placed at that same moment.
bool Surfaces::Linked(const Surface& a, const Surface& b, const JumpRules& rules) const
{
    const bool moves = a.Kind == SurfaceKind::Mover || b.Kind == SurfaceKind::Mover;
    for (int i = 0; i < (moves ? MoverSamples : 1); ++i)
    {
        const Vec3 from = CenterAt(a, i * MoverSampleStep), to = CenterAt(b, i * MoverSampleStep);
        const float gap = Gap(from, a.Size, to, b.Size);
        const float rise = (to.y + b.Size.y * 0.5f) - (from.y + a.Size.y * 0.5f);
        // Under the Design rules a level jump reaches 5.36 m, less 0.9 m for the insets, so the
        // gap may be 4.46 m although MaxGap is 4.8; a landing further down gives more air time,
        // and then MaxGap is the limit.
        if (rise <= rules.MaxRise && rise >= -rules.MaxDrop && gap <= rules.MaxGap &&
            (!rules.JumpReach || gap <= StepOver || gap + 2.0f * Inset <= RunnerMoves::Reach(rise)))
            return true;
    }
    return false;
}

Vec3 Surfaces::CenterAt(const Surface& s, double t) const
{
    return s.Kind == SurfaceKind::Mover ? _course->Movers[static_cast<size_t>(s.Index)].At(t) : s.Center;
}

bool Surfaces::SolidFor(const Surface& s, double t, double duration) const
{
    if (s.Kind != SurfaceKind::Blinker)
        return true;
    const TimedPlatform& blinker = _course->Blinkers[static_cast<size_t>(s.Index)];
    // Looks at five moments, both ends included: for 1 s these are 0, 0.25, 0.5, 0.75 and 1 s
    // after t.
    for (int i = 0; i <= 4; ++i)
        if (!blinker.Solid(t + duration * i / 4.0))
            return false;
    return true;
}

bool Surfaces::Contains(const Surface& s, const Vec3& p, double t, float inset) const
{
    // IsUnder takes a margin that widens the box, hence the changed sign: SurfaceUnder passes
    // -FootMargin, so feet up to 0.3 m past the edge still count.
    return StaticBlock{CenterAt(s, t), s.Size}.IsUnder(p, -inset);
}

int Surfaces::SurfaceUnder(const Vec3& p, double t, float below, float above) const
{
    int best = -1;
    float nearest = std::numeric_limits<float>::max();
    for (int i = 0; const Surface& s : _all)
    {
        const float over = p.y - TopAt(s, t);
        // The strict comparison leaves a tie with the earlier entry, so a deck wins over a mover
        // or blinker at the same height.
        if (over >= -above && over <= below && std::abs(over) < nearest && Contains(s, p, t, -FootMargin))
        {
            best = i;
            nearest = std::abs(over);
        }
        ++i;
    }
    return best;
}

// Dijkstra's search with a plain scan for the nearest open stop. Asking for the way from a surface
// to itself gives that one entry, so an empty result always means that there is no way.
std::vector<int> Surfaces::Route(int from, int to) const
{
    if (from < 0 || to < 0)
        return {};
    struct Stop
    {
        float Way = std::numeric_limits<float>::max();
        int Before = -1;
        bool Done = false;
    };
    std::vector<Stop> stops(_all.size());
    stops[from].Way = 0.0f;
    while (!stops[to].Done)
    {
        int next = -1;
        for (int i = 0; i < static_cast<int>(stops.size()); ++i)
            if (!stops[i].Done && stops[i].Way < (next < 0 ? std::numeric_limits<float>::max() : stops[next].Way))
                next = i;
        // Stops that no link has reached still have the largest float as their way and are never
        // picked, so running out of candidates means that the target is cut off.
        if (next < 0)
            return {};
        stops[next].Done = true;
        for (const int link : _all[next].Links)
        {
            // The cost falls on the surface landed on: for centres 6 m apart, a deck costs 6.5 and
            // a mover or blinker 8.5.
            const float hop = _all[link].Kind == SurfaceKind::Deck ? HopCost : TimedHopCost;
            const float way = stops[next].Way + Platform::Logic::Flat::DistanceXZ(_all[next].Center, _all[link].Center) + hop;
            if (way < stops[link].Way)
            {
                stops[link].Way = way;
                stops[link].Before = next;
            }
        }
    }
    std::vector<int> route;
    // Before is -1 at the start, which ends the walk back from the target.
    for (int at = to; at >= 0; at = stops[at].Before)
        route.insert(route.begin(), at);
    return route;
}

Vec3 Surfaces::HeadFor(const Vec3& feet, double t, const Vec3& goal) const
{
    constexpr float Margin = 3.0f;    // metres: small decks are headed for in their middle, wide ones straight on
    const std::vector<int> way = Route(SurfaceAt(feet, t), SurfaceOf(goal));
    // Fewer than three entries mean no way, the goal's own surface, or a goal on the very next
    // one; each time the goal itself is the point to head for.
    if (way.size() < 3)
        return goal;
    const Surface& next = (*this)[way[1]];
    // A deck of 8 by 36 m leaves 1 m of room to each side in x and 15 m in z; with sides up to 6 m
    // the room is 0, which gives the centre.
    const Vec3 center = CenterAt(next, t), room = glm::max(next.Size * 0.5f - Margin, Vec3(0.0f));
    return glm::clamp(feet, center - room, center + room);
}

std::string Surfaces::Describe(int index) const
{
    const Surface& s = (*this)[index];
    return fmt::format("{} at {}", boost::describe::enum_to_string(s.Kind, "?"), Text(s.Center));
}

float Gap(const Vec3& centerA, const Vec3& sizeA, const Vec3& centerB, const Vec3& sizeB)
{
    // Boxes that overlap along one axis count 0 there, so only a diagonal gap uses both terms.
    // Height is ignored; Linked checks it separately.
    const float x = std::max(0.0f, std::abs(centerA.x - centerB.x) - (sizeA.x + sizeB.x) * 0.5f);
    const float z = std::max(0.0f, std::abs(centerA.z - centerB.z) - (sizeA.z + sizeB.z) * 0.5f);
    return std::sqrt(x * x + z * z);
}

std::optional<std::string> RouteProblem(const Course& course, const Vec3& spawn, const JumpRules& rules)
{
    const Surfaces surfaces(course, rules);
    int at = surfaces.SurfaceAt(spawn, 0.0);
    if (at < 0)
        return "no surface under the spawn point " + Text(spawn);

    const CourseDefinition& definition = course->Definition;
    // Entry 0 is the start itself, so targets begin at 1, and the step after the last checkpoint
    // is the finish. Each stretch sets out from the surface of the target before it.
    for (size_t next = 1; next <= definition.Checkpoints.size(); ++next)
    {
        const bool isFinish = next == definition.Checkpoints.size();
        const Vec3& target = isFinish ? definition.FinishPosition : definition.Checkpoints[next].Position;
        const std::string label = isFinish ? "the finish" : fmt::format("checkpoint {}", next);
        const int to = surfaces.SurfaceOf(target);
        if (to < 0)
            return "no surface under " + label + " at " + Text(target);
        if (surfaces.Route(at, to).empty())
            return "no chain of jumps from " + surfaces.Describe(at) + " to " + label + " (" + surfaces.Describe(to) + ")";
        at = to;
    }
    return std::nullopt;
}

}
