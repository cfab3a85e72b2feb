#pragma once

#include <memory>

#include "games/gloamforge/hud/CraftMoment.h"
#include "games/gloamforge/logic/world/VoxelPath.h"

namespace Zuvo::Games::Gloamforge
{

/// Leads a player to one place, step by step: on foot as long as that is quicker than digging.
class Footpath
{
public:
    // One of them, once there is a way
    std::optional<Vec3> Walk;    ///< As far as one gets straight ahead.
    std::optional<Vec3> Dig;     ///< Where to dig next, and then to step.
    std::optional<Vec3> DigSoon;    ///< Or the wall that they get to in a few steps.
    std::optional<Logic::Cell> Mark;    ///< The very block, or the place to walk to.

    /// Five times a second. The way is planned over several looks.
    void Lead(const CraftMoment& m, const Logic::Cell& feet, const Logic::Cell& goal);
    void Forget();
    /// Blocks to dig on that way.
    int Digs() const;

    /// Without turning, with no jump higher than a block and no deep fall.
    static bool IsStraight(const Logic::VoxelGrid& grid, const Vec3& from, const Vec3& to);
    /// Rock over that cell, or in it.
    static bool HasRoof(const Logic::VoxelGrid& grid, Logic::Cell head);

private:
    struct Plan
    {
        Logic::VoxelPath::Options Rules;
        Logic::VoxelPath::Search Search;
    };

    void PlanOrFollow(const CraftMoment& m, const Logic::Cell& feet, const Logic::Cell& goal);
    void HoldStill(const CraftMoment& m);
    void Begin(const CraftMoment& m, const Logic::Cell& feet);
    /// True when it is done.
    bool Search();
    void ForgetPlace();
    void ForgetWalked(const CraftMoment& m);
    /// People go round a tree by themselves: an arrow that points aside of it, or back, would confuse them.
    std::optional<Vec3> PastTree(const Logic::VoxelGrid& grid, const Vec3& feet, size_t end) const;
    /// Where an arrow points: to a step right before them it would turn all the time in a hole.
    Vec3 FarAhead(const Logic::VoxelGrid& grid, const Vec3& feet, size_t next, size_t end) const;
    static std::optional<Logic::Cell> NextBlock(const CraftMoment& m, const Logic::PathStep& step);
    /// False when they have left the way.
    bool Follow(const CraftMoment& m);

    Logic::Cell _goal;
    std::unique_ptr<Plan> _plan;              ///< While it is being planned.
    std::vector<Logic::PathStep> _way;        ///< What is left of it.
    double _nextPlan = CraftMemory::Never;
    int _plannedAt = 0;                       ///< The level that it was planned from.
    bool _digs = false;                       ///< They were told to last.
    std::optional<Vec3> _shown;               ///< `Walk` at the last look.
    double _shownAt = CraftMemory::Never;
};

}
