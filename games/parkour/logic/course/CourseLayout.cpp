/*
 * Answers questions about a finished course: where to run next, which leg begins, and what
 * carries, shoves or lies under a body. Moving pieces are worked out afresh from the time passed
 * in, so the answers depend only on the layout and the arguments.
 */
#include "games/parkour/logic/course/CourseLayout.h"

#include <limits>

namespace Zuvo::Games::Parkour::Logic
{

namespace
{

// A foot over the edge still rides, and so does one that a step has lifted off or pressed in.
constexpr float RideMargin = 0.2f, RideBelow = 0.25f, RideAbove = 0.45f;

constexpr float ArmHeight = 1.4f;    ///< Feet this much above or below its way are still hit.

bool Rides(const Vec3& p, const Vec3& center, const Vec3& size)
{
    // Height of the feet over the top: with a top at 2, feet from 1.75 to 2.45 ride.
    const float over = p.y - (center.y + size.y * 0.5f);
    return std::abs(p.x - center.x) <= size.x * 0.5f + RideMargin && std::abs(p.z - center.z) <= size.z * 0.5f + RideMargin &&
           over >= -RideBelow && over <= RideAbove;
}

}

const Vec3& CourseLayout::GoalAfter(int checkpoint) const
{
    // The count leaves out the start, so it equals the last checkpoint's index, and from there on
    // the goal is the finish.
    return checkpoint < CheckpointCount() ? Definition.Checkpoints[static_cast<size_t>(checkpoint) + 1].Position : Finish();
}

int CourseLayout::LegStartedAt(int checkpoint) const
{
    const int perLeg = UserMade ? 0 : CheckpointCount() / std::max(Legs, 1);
    // With 12 checkpoints on 3 legs, 4 a leg, checkpoints 1, 5 and 9 give 1, 2 and 3. The last
    // condition keeps checkpoints left over by the division from starting a further leg.
    if (Legs <= 1 || checkpoint <= 0 || perLeg <= 0 || (checkpoint - 1) % perLeg != 0 || (checkpoint - 1) / perLeg >= Legs)
        return 0;
    return (checkpoint - 1) / perLeg + 1;
}

Vec3 CourseLayout::Displacement(const Vec3& p, double t, float dt) const
{
    Vec3 moved(0.0f);
    // Tested against where the platform is at the end of the step, then moved by what it covered
    // during it. Pieces that act together add up.
    for (const MovingPlatform& mover : Movers)
        if (const Vec3 center = mover.At(t); Rides(p, center, mover.Size))
            moved += center - mover.At(t - dt);

    for (const Sweeper& arm : Sweepers)
        if (std::abs(p.y - arm.FeetHeight()) <= ArmHeight)
            moved += arm.Shove(p, t) * dt;
    return moved;
}

const MovingPlatform* CourseLayout::RiddenAt(const Vec3& p, double t) const
{
    for (const MovingPlatform& mover : Movers)
        if (Rides(p, mover.At(t), mover.Size))
            return &mover;
    return nullptr;
}

const StaticBlock& CourseLayout::DeckUnder(const Vec3& p) const
{
    const StaticBlock* deck = &Blocks.front();
    float nearest = std::numeric_limits<float>::max();
    for (const StaticBlock& block : Blocks)
    {
        const float gap = p.y - block.Top();
        // A point up to half a metre below a top still counts: at height 2.8, a top at 3 has a gap
        // of -0.2 and wins over one at 0.
        if (block.Decor || !block.IsUnder(p) || gap < -0.5f || gap > nearest)
            continue;
        deck = &block;
        nearest = gap;
    }
    return *deck;
}

}
