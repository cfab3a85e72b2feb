#pragma once

#include <functional>
#include <limits>
#include <vector>

#include "engine/physics/Collider.h"
#include "games/parkour/logic/course/CourseLayout.h"

namespace Zuvo::Games::Parkour
{

using namespace Logic;

/// The course as it stands in the scene: something solid for every deck, platform, gate and plank. Where somebody looks, a
/// `CourseView` beside it shows it all. Arms are not solid: they shove (`CourseLayout::Displacement`).
class ParkourWorld final : public Component
{
public:
    /// Once: a scene keeps its course.
    void Build(Course course);
    bool IsBuilt() const { return _course != nullptr; }

    // Asked with moments of the session's clock, also past ones
    std::function<double()> ShortcutOpenUntil = [] { return -std::numeric_limits<double>::infinity(); };
    std::function<bool(double)> GateClosed = [](double) { return true; };

    /// Puts what moves or comes and goes around a body to where it is at that moment. Each runner's steps do so for themselves.
    void PlaceSolids(double time, const Vec3& around);

    /// The moment that is shown on this machine. Without a session it runs all the same.
    double ShownTime() const;

private:
    /// Boxes that are not always there, or not always at one place.
    struct Moving
    {
        BoxCollider* Solid;    ///< On a child of its own.
        Bounds Reach;          ///< Where it matters, wherever it is on its way.
    };

    BoxCollider& AddSolid(const char* name, const Vec3& center, const Vec3& size);
    Moving AddMoving(const char* name, const Vec3& center, const Vec3& size, const Vec3& way = Zero);

    Course _course;
    std::vector<Moving> _movers, _blinkers;    ///< As in the course's lists.
    std::vector<Moving> _gates, _bridge;
};

}
