#pragma once

#include <optional>
#include <vector>

#include "base/Random.h"
#include "engine/navigation/NavigationMesh.h"
#include "platform/net/BotPilot.h"

namespace Zuvo::Games::Survival
{

/// Walks a bot along the forest's ways, and gets it out of where it is stuck.
class BotLegs
{
public:
    explicit BotLegs(Random& random) : _random(random) {}

    /// One frame toward a goal. Without walkable ground it goes straight. Hands that already steer are left alone.
    void MoveTo(Platform::BotHands& hands, NavigationMesh* ground, const Vec3& from, const Vec3& goal, bool sprint, double now);

private:
    bool NoticeStuck(const Vec3& from, double now);
    void StepAside(Platform::BotHands& hands, const Vec3& way, double now);
    void FindWay(NavigationMesh& ground, const Vec3& from, const Vec3& goal, double now);

    Random& _random;

    std::vector<Vec3> _corners;    ///< Still ahead.
    std::optional<Vec3> _goal;     ///< Where they lead.
    double _repathAt = 0;

    std::optional<Vec3> _lastPlace;
    double _movedAt = 0;
    double _walkedAt = 0;
    Vec3 _aside = Zero;
    double _asideUntil = 0;
};

}
