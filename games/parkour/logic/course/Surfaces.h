#pragma once

#include <optional>
#include <string>

#include <boost/describe/enum.hpp>

#include "games/parkour/logic/course/CourseLayout.h"

namespace Zuvo::Games::Parkour::Logic
{

enum class SurfaceKind : uint8_t
{
    Deck,
    Mover,
    Blinker
};
BOOST_DESCRIBE_ENUM(SurfaceKind, Deck, Mover, Blinker)

/// Something to stand on.
struct Surface
{
    SurfaceKind Kind = SurfaceKind::Deck;
    int Index = 0;             ///< Among the course's movers or blinkers.
    Vec3 Center{0.0f};         ///< For a mover, the middle of its way.
    Vec3 Size{0.0f};
    std::vector<int> Links;    ///< Where a jump or a drop from here can land.
};

/// What counts as a jump that can be made.
struct JumpRules
{
    float MaxGap = 5.2f;        ///< Metres between the edges.
    float MaxRise = 1.6f;
    float MaxDrop = 12.0f;
    bool JumpReach = false;     ///< A real jump must also cover the gap with its margins.

    /// What bots try.
    static JumpRules Pilot() { return {}; }
    /// What we ask of players.
    static JumpRules Design() { return {4.8f, 1.5f, 10.0f, true}; }
};

/// A course as places to stand and the jumps between them: how bots find their way, and how we know that there is one.
class Surfaces
{
public:
    static constexpr float Inset = 0.45f;    ///< Metres from the edge at which feet leave and land.

    Surfaces(Course course, const JumpRules& rules);

    const std::vector<Surface>& All() const { return _all; }
    const Surface& operator[](int index) const { return _all[static_cast<size_t>(index)]; }

    Vec3 CenterAt(const Surface& s, double t) const;
    float TopAt(const Surface& s, double t) const { return CenterAt(s, t).y + s.Size.y * 0.5f; }
    /// It carries from that moment on, for `duration` seconds.
    bool SolidFor(const Surface& s, double t, double duration) const;
    /// The point lies over it, at least `inset` from its edges.
    bool Contains(const Surface& s, const Vec3& p, double t, float inset) const;

    /// The surface a body at p stands on, whose top is at most `below` under it or `above` over it; −1 for none.
    int SurfaceUnder(const Vec3& p, double t, float below, float above) const;
    /// The one that somebody stands on.
    int SurfaceAt(const Vec3& feet, double t) const { return SurfaceUnder(feet, t, 0.7f, 0.4f); }
    /// The one that a checkpoint or the finish is on.
    int SurfaceOf(const Vec3& goal) const { return SurfaceUnder(goal, 0.0, 2.0f, 0.8f); }
    /// The shortest way, with both ends in it. Empty when there is none.
    std::vector<int> Route(int from, int to) const;
    /// For feet that stand there: the point on the next surface to head for on the way to the goal. The goal itself at the way's end, or
    /// where we know of no way.
    Vec3 HeadFor(const Vec3& feet, double t, const Vec3& goal) const;
    /// "Deck at <0, 9.5, 0>"
    std::string Describe(int index) const;

private:
    bool Linked(const Surface& a, const Surface& b, const JumpRules& rules) const;

    Course _course;
    std::vector<Surface> _all;
};

/// Metres over the ground between two boxes; 0 when they touch.
float Gap(const Vec3& centerA, const Vec3& sizeA, const Vec3& centerB, const Vec3& sizeB);

/// Where a runner from that spawn point gets stuck on the way to a checkpoint or the finish; none on a sound course.
std::optional<std::string> RouteProblem(const Course& course, const Vec3& spawn, const JumpRules& rules);

}
