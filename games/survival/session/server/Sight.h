#pragma once

#include "engine/physics/Physics.h"
#include "games/survival/logic/forest/ForestLayout.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/session/SurvivorAgent.h"

namespace Zuvo::Games::Survival
{

/// Where a creature's eyes are, what of a survivor it looks for, and what hides it. Metres above the ground.
struct Eyes
{
    float Height;
    float Chest;
    LayerMask Walls;
};

/// The nearest survivor that a creature sees, the earlier one of two as near. `range` says how far it sees each; nothing for survivors
/// who don't interest it.
template <typename Range>
SurvivorAgent* NearestSeen(const SurvivalRunner& session, const Vec3& feet, const Eyes& eyes, const Range& range)
{
    SurvivorAgent* nearest = nullptr;
    float best = std::numeric_limits<float>::max();
    for (SurvivorAgent* agent : session.Agents())
    {
        const Vec3 place = agent->Owner().Position();
        const float distance = glm::distance(feet, place);
        if (distance >= best || distance > range(*agent) ||
            Physics::In(session.InWorld()).IsBlocked(feet + Up * eyes.Height, place + Up * eyes.Chest, eyes.Walls))
            continue;
        best = distance;
        nearest = agent;
    }
    return nearest;
}

/// The nearest foe that a survivor can strike: close by, or before it. `reach` says how far that kind can be struck, or nothing.
template <typename Foe, typename Foes, typename Reach>
Foe* NearestInReach(Foes& foes, const Vec3& feet, const Vec3& forward, const Reach& reach, float& distance)
{
    Foe* nearest = nullptr;
    distance = std::numeric_limits<float>::infinity();
    for (auto& one : foes)
    {
        Foe& foe = *one;
        const float margin = reach(foe);
        const Vec3 place = foe.Place();
        const float away = DistanceXZ(feet, place);
        constexpr float Touching = 0.5f, Ahead = 0.3f;
        if (away >= distance || away > margin ||
            (away > Touching && glm::dot(forward, Platform::Logic::Flat::DirectionXZ(feet, place)) < Ahead))
            continue;
        distance = away;
        nearest = &foe;
    }
    return nearest;
}

}
