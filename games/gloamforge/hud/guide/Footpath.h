#pragma once

#include <memory>

#include "games/gloamforge/hud/CraftMoment.h"
#include "games/gloamforge/logic/world/VoxelPath.h"

namespace Zuvo::Games::Gloamforge
{

/// What comes next on a way.
struct Lead
{
    enum class Step : uint8_t { Walk, Dig, Raise, Drop };
    Step Next = Step::Walk;
    Vec3 Place{0.0f};                      ///< Where to turn: as far as one gets straight ahead.
    std::optional<Logic::Cell> Block;      ///< To dig, or the place to walk to. For `Raise` what is in the way overhead, if anything.

    bool NeedsHands() const { return Next == Step::Dig || Next == Step::Raise; }
};

/// Leads a player to one place, step by step: on foot as long as that is quicker than digging, and straight up where it isn't.
class Footpath
{
public:
    /// Five times a second. The way is planned over several looks; none before, or while there is no way.
    const std::optional<Lead>& To(const Logic::Cell& goal, const CraftMoment& m, const Logic::Cell& feet);
    void Forget();

    /// Those that one can stand on.
    static int BlocksOf(const PackNet& pack);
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
    void ForgetWalked(const CraftMoment& m);
    /// People go round a tree by themselves: an arrow that points aside of it, or back, would confuse them.
    std::optional<Vec3> PastTree(const Logic::VoxelGrid& grid, const Vec3& feet, size_t end) const;
    /// Where an arrow points: to a step right before them it would turn all the time in a hole.
    Vec3 FarAhead(const Logic::VoxelGrid& grid, const Vec3& feet, size_t next, size_t end) const;
    static std::optional<Logic::Cell> NextBlock(const CraftMoment& m, const Logic::PathStep& step);
    std::optional<Logic::Cell> Ceiling(const CraftMoment& m, size_t step) const;
    // What comes next; none when they have left the way
    std::optional<Lead> Follow(const CraftMoment& m, const Logic::Cell& feet);
    std::optional<Lead> Walk(const CraftMoment& m, const Logic::Cell& feet, size_t next, size_t work) const;
    std::optional<Lead> Work(const CraftMoment& m, const Logic::Cell& feet, size_t work) const;

    Logic::Cell _goal;
    std::unique_ptr<Plan> _plan;              ///< While it is being planned.
    std::vector<Logic::PathStep> _way;        ///< What is left of it.
    double _nextPlan = CraftMemory::Never;
    int _plannedAt = 0;                       ///< The height that it was planned from.
    bool _digs = false;                       ///< Whether they were last told to dig.
    std::optional<Lead> _next, _shown;        ///< Now, and at the last look.
    double _shownAt = CraftMemory::Never;
};

}
