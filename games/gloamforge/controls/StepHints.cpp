/*
 * Tells a player who jumps or pushes without getting anywhere which block is in the way, or that
 * they should walk up. `Look` runs once a frame: it remembers the cell they last stood in, decides
 * whether they are stuck, and has `WhatKeepsFromStep` examine the blocks about that cell. On the
 * ground, being stuck means pushing in vain; in the air, having risen but not moved away.
 */
#include "games/gloamforge/controls/StepHints.h"

#include <cmath>

#include "engine/world/World.h"
#include "games/gloamforge/logic/stage/shared/Bodies.h"
#include "platform/core/ZuvoInput.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;
using namespace Platform;
using Platform::Logic::Flat::LengthXZ;

namespace
{

/// A block above them, where they don't look, or else that they walk. `isPit`: a wall too high to jump is told of as well.
StepHint WhatKeepsFromStep(const VoxelGrid& world, const Cell& feet, float yaw, std::string_view walks, bool isPit)
{
    const Vec3 way = HeadingVector(yaw);
    // The stronger axis of the view decides, so that the step is one of four neighbours and never
    // a diagonal one.
    const Cell ahead = std::abs(way.x) > std::abs(way.z) ? Cell{way.x > 0.0f ? 1 : -1, 0, 0} : Cell{0, 0, way.z > 0.0f ? 1 : -1};
    const Cell step = feet + ahead, wall = step.Offset(0, 1, 0), roof = feet.Offset(0, 2, 0), above = step.Offset(0, 2, 0);
    if (isPit && world.IsSolid(step) && world.IsSolid(wall) && !world.IsSolid(roof) && !world.IsSolid(above))
        return {"gloamforge.goal.out", wall};
    // Only a step exactly one block high counts: without a block there is nothing to climb, and
    // with two it is too high to jump.
    if (!world.IsSolid(step) || world.IsSolid(wall))
        return {};
    return world.IsSolid(roof)    ? StepHint{"gloamforge.jump_roof", roof}
           : world.IsSolid(above) ? StepHint{"gloamforge.jump_step", above}
                                  : StepHint{walks, std::nullopt};
}

}

StepHint StepHints::Look(const PlayerView& view, const ZuvoInput& input, bool isBusy)
{
    constexpr float Risen = 0.05f, Aside = 1.0f;    // metres
    const double now = view.Agent.InWorld().Time();
    const bool isOnGround = view.Agent.Motor()->IsGrounded();
    // Kept while they are in the air, so that a jump is judged from the cell it began in.
    if (isOnGround)
        _tookOff = Bodies::StandCellOf(view.Feet);
    const bool hasRisen = view.Feet.y > static_cast<float>(_tookOff.Y) + Risen && LengthXZ(view.Feet - _tookOff.Center()) < Aside;
    // Asked before the early return, since it has to see each frame to keep its spot and its timer
    // right.
    const bool pushes = PushesInVain(view, input, now);
    if (isBusy || !(isOnGround ? pushes : hasRisen))
        return {};
    const std::string_view walks = input.Active() == ActiveInput::Touch ? "gloamforge.jump_up_touch" : "gloamforge.jump_up_keys";
    // In the air the advice to walk is an empty text, which the check below drops.
    const StepHint hint = WhatKeepsFromStep(view.World, _tookOff, view.Yaw, isOnGround ? walks : "", !isOnGround && IsInLowPit);
    // The same one again and again would keep the pinned lines away for good.
    if (hint.Text.empty() || (hint.Text == _told && !_sameAgain.Ready(now)))
        return {};
    // A view is enough here, as the hint texts are literals.
    _told = hint.Text;
    _sameAgain.Restart(now);
    return hint;
}

bool StepHints::PushesInVain(const PlayerView& view, const ZuvoInput& input, double now)
{
    constexpr float Ahead = 0.7f, Spot = 0.2f;    // share of the stick, metres
    // Letting go of the stick or moving over 0.2 m starts the wait again from the present spot.
    if (input.MoveValue().y < Ahead || LengthXZ(view.Feet - _pushedFrom) > Spot)
    {
        _pushedFrom = view.Feet;
        _inVain.Restart(now);
    }
    return _inVain.Ready(now);
}

}
