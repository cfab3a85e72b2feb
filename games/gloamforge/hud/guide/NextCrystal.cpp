#include "games/gloamforge/hud/guide/NextCrystal.h"

#include "games/gloamforge/controls/CraftSight.h"
#include "games/gloamforge/logic/stage/shared/Gaze.h"
#include "games/gloamforge/logic/stage/shared/Waking.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

/// Blocks above it. Trees don't count as ground.
int GroundOver(const VoxelGrid& world, const Cell& cell)
{
    int blocks = 0;
    for (int y = cell.Y + 1; y < world.SizeY(); ++y)
        if (const Block block = world.Get(cell.X, y, cell.Z); Blocks::IsOpaque(block) && block != Block::Leaves && block != Block::Log)
            ++blocks;
    return blocks;
}

}

std::optional<CrystalSpot> NextCrystal::From(const Vec3& at, float reach, const std::optional<CrystalSpot>& last) const
{
    constexpr float MetresPerBlock = 6.0f;    // that one walks while digging through one, and climbing out again
    constexpr float OnTheWay = 2.0f;          // the same for the last one underground, or the way would turn with each block over one's head
    constexpr float Clearly = 6.0f, InSight = 15.0f, Beside = 8.0f, AtHand = 3.0f;    // metres
    constexpr float Loyalty = 14.0f;          // metres: among many that nobody sees they would run to and fro
    constexpr float Tempting = 24.0f;         // the same: nobody passes by one that is within their reach
    constexpr float Soon = 10.0f;             // seconds
    constexpr int Buried = 2;                 // blocks
    // By day nobody is sent on from one that they lit. By night nobody waits long beside one while others are awake.
    const bool isNight = Clock.Part == DayPart::Night;
    const float chosen = isNight ? 0.0f : 1000.0f;
    std::optional<CrystalSpot> best;
    float least = 0.0f;
    const int over = GroundOver(World, Cell::Of(at));
    for (const Cell& cell : Crystals)
    {
        const Vec3 center = cell.Center();
        if (Flat::DistanceXZ(center, at) > reach)
            continue;
        const int ground = GroundOver(World, cell), deeper = std::abs(ground - over);
        // They have chosen the one that they lit, also when they come back to their game. Others light some too.
        const float distance = glm::distance(center, at), asleep = SecondsAsleep(cell);
        const bool isAwake = Waking::CrystalAwake(Spec, Clock, cell);
        const bool hasTorch = IsLit(center), isLast = last ? last->At == center : hasTorch;
        const bool isChosen = hasTorch && (isLast || distance <= Beside);
        const bool isSeen = (distance <= Beside && ground == 0 && over == 0) ||
                            (distance <= InSight && CraftSenses::Finds(World, at + Up * Gaze::EyeHeight, cell));
        const float digging = isSeen ? 0.0f : (isLast && over > 0 ? OnTheWay : MetresPerBlock) * static_cast<float>(deeper);
        // By day they see no reason to pass by one that lies before them.
        const float metresPerSecond = isNight ? (hasTorch || isLast ? 1.0f : 2.0f) : isSeen && distance <= Beside ? 0.5f : 1.0f;
        const float waiting = isAwake ? 0.0f : metresPerSecond * asleep - (isChosen ? chosen : 0.0f);
        const float seen = !isSeen ? 0.0f : distance <= AtHand ? Tempting : distance <= Beside ? Loyalty : Clearly;
        const float preferred = seen + (isLast ? Loyalty : 0.0f);
        const bool isWorthIt = !isNight || isAwake || (isLast && waiting <= Soon);
        const float effort = distance + digging + waiting - (isWorthIt ? preferred : 0.0f);
        if (best && effort >= least)
            continue;
        best = {center, isAwake, deeper >= Buried, ground == 0, isAwake ? 0.0f : asleep};
        least = effort;
    }
    return best;
}

/// By day from nightfall on.
float NextCrystal::SecondsAsleep(const Cell& cell) const
{
    const float wakes = Waking::WakeAt(Spec, cell) * Spec.NightSeconds;
    return Clock.Part == DayPart::Night ? std::max(0.0f, wakes - Clock.PartElapsed)
           : Clock.Part == DayPart::Dusk ? wakes + Clock.Remaining()
                                         : wakes;
}

}
