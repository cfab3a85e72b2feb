#pragma once

#include "engine/graphics/Camera.h"
#include "engine/world/Component.h"
#include "engine/world/Object.h"
#include "games/parkour/world/CourseTheme.h"

namespace Zuvo::Games::Parkour
{

class ParkourWorld;

/// What is seen of a course. All that stands still is joined to few meshes; each piece that moves is one.
class CourseView final : public Component
{
public:
    CourseView(const ParkourWorld& world, Logic::Course course) : _world(world), _course(std::move(course)), _look(_course->Look) {}

    void Created() override;
    void Destroyed() override;
    /// After everybody has moved, so that riders are seen on their platform.
    void LateUpdate() override;

private:
    // What stands still
    void AddDeck(Scenery& to, const StaticBlock& deck, const Color& accent) const;
    /// A bright frame around the upper side of a box.
    void AddTrim(Scenery& to, const Vec3& center, const Vec3& size) const;
    /// With bulbs, at the start and over the finish.
    void AddArch(Scenery& to, const Vec3& place, float halfWidth, float height, const std::shared_ptr<Material>& posts) const;
    void AddStart(Scenery& to);
    void AddFinish(Scenery& to) const;
    void AddMarkers(Scenery& to, CourseTheme& theme) const;
    void AddClouds(const Color& haze);
    void AddLight(const CourseTheme& theme);

    // What moves, comes or goes
    void AddMovers(const CourseTheme& theme);
    void AddBlinkers(Scenery& still);
    void AddArms(const CourseTheme& theme);
    void AddGates();
    void AddBridge();
    void KeepSkyBehind(Camera& camera);

    const ParkourWorld& _world;
    const Logic::Course _course;
    const CourseLook& _look;

    // As in the course's lists
    std::vector<Object*> _movers, _blinkers, _arms;
    Object* _gates = nullptr;
    Object* _bridge = nullptr;    ///< None without a shortcut.
    Subscription _rendering;
};

}
