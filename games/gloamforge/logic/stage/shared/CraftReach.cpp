/*
 * Decides what a player can mine, strike, use or build on from where they stand. The functions
 * keep no state and read only what they are given, so the same input gives the same answer. Sight
 * of a cell goes through SeesAny, which tries several rays and lets its caller put a further
 * condition on them. Dig and StrikeCheck give the reason for a refusal, and the order of their
 * tests decides which reason is told when several apply.
 */
#include "games/gloamforge/logic/stage/shared/CraftReach.h"

#include "games/gloamforge/logic/stage/mobs/MobKinds.h"
#include "games/gloamforge/logic/stage/shared/Gaze.h"
#include "games/gloamforge/logic/stage/shared/Waking.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Gloamforge::Logic::CraftReach
{

namespace Flat = Platform::Logic::Flat;

namespace
{

/// What the eye meets on its way to the cell's middle, and to that of each of its sides.
template<typename Check>
bool SeesAny(const VoxelGrid& world, const Vec3& eye, const Cell& c, bool pastTorches, const Check& check)
{
    // The side marks lie 0.45 from the middle, just short of the cell's faces. Rays run 0.6 past
    // their mark, so a hit slightly behind it still counts.
    constexpr float Side = 0.45f, Beyond = 0.6f;
    constexpr Vec3 Marks[]{{0, 0, 0}, {Side, 0, 0}, {-Side, 0, 0}, {0, Side, 0}, {0, -Side, 0}, {0, 0, Side}, {0, 0, -Side}};
    return std::any_of(std::begin(Marks), std::end(Marks), [&](const Vec3& mark) {
        const Vec3 way = c.Center() + mark - eye;
        const std::optional<VoxelHit> hit = world.Raycast(eye, way, glm::length(way) + Beyond, pastTorches);
        // The cell must be the first thing hit. The check runs only then, and the first ray to
        // pass it ends the search.
        return hit && hit->Cell == c && check(way);
    });
}

}

bool VisibleFrom(const VoxelGrid& world, const Vec3& eye, const Cell& c, bool pastTorches)
{
    return SeesAny(world, eye, c, pastTorches, [](const Vec3&) { return true; });
}

std::optional<Cell> TorchBefore(const VoxelGrid& world, const Vec3& eye, const Cell& c)
{
    std::optional<Cell> before;
    // This pass ignores torches to find rays that would reach the cell. The same ray is then cast
    // with torches counting, and what it hits first is the obstacle.
    SeesAny(world, eye, c, true, [&](const Vec3& way) {
        const std::optional<VoxelHit> first = world.Raycast(eye, way, glm::length(way), false);
        if (first && first->Cell != c && Blocks::IsBreakable(world.Get(first->Cell)))
            before = first->Cell;
        return before.has_value();
    });
    return before;
}

std::optional<Cell> CrystalPast(const VoxelGrid& world, const Vec3& from, const Vec3& way, float length)
{
    const std::optional<VoxelHit> first = world.Raycast(from, way, length, false), wall = world.Raycast(from, way, length, true);
    // Two rays along one line, without and with passing torches. If both end in the same cell,
    // nothing stood in between.
    if (!first || !wall || first->Cell == wall->Cell || world.Get(wall->Cell) != Block::CrystalOre)
        return std::nullopt;
    return Blocks::IsBreakable(world.Get(first->Cell)) ? std::optional(wall->Cell) : std::nullopt;
}

ToolTier TierToBreak(const StageSpec* spec, Block b)
{
    const ToolTier own = Blocks::MinTier(b);
    // The larger of the two, so a stage can raise what crystal ore needs but not lower it.
    return spec && b == Block::CrystalOre ? std::max(own, spec->CrystalTier) : own;
}

// The first failed test gives the answer: an unbreakable block out of reach is Unbreakable, not
// TooFar. The rays come last, as they cost the most.
ActionResult Dig(const VoxelGrid& world, const StageSpec* spec, const ClockReading& now, const Vec3& eye, const Cell& c,
                 ToolTier pickaxe)
{
    if (!world.In(c))
        return ActionResult::OutOfWorld;
    const Block b = world.Get(c);
    if (b == Block::Air)
        return ActionResult::NothingThere;
    if (!Blocks::IsBreakable(b))
        return ActionResult::Unbreakable;
    if (spec && ((b == Block::Heart && !now.IsDark()) || (b == Block::CrystalOre && !Waking::CrystalAwake(*spec, now, c))))
        return ActionResult::Asleep;
    if (pickaxe < TierToBreak(spec, b))
        return ActionResult::NeedsTool;
    if (glm::distance(eye, c.Center()) > Reach)
        return ActionResult::TooFar;
    return VisibleFrom(world, eye, c) ? ActionResult::Ok : ActionResult::Hidden;
}

StrikeReach StrikeCheck(const VoxelGrid& world, const Vec3& me, const Vec3& mob, MobKind kind, float yaw,
                        const StrikeLimits& limits)
{
    constexpr float MostRise = 1.8f, AnyWay = 0.6f;
    const Vec3 way = mob - me;
    const float across = Flat::DistanceXZ(me, mob);
    // Reach counts on the ground only; height has its own limit of 1.8.
    if (std::abs(way.y) > MostRise || across > limits.Reach)
        return StrikeReach::TooFar;

    // A hostile creature that stands on one's toes is met whichever way one looks.
    const bool animal = MobKinds::IsAnimal(kind);
    // Animals get no such exception and a narrower cone: for the server 0.8, about 37 degrees to
    // either side, against 0.26, about 75. The tiny minimum refuses an animal at the very same
    // spot, where no direction exists.
    const bool faced = animal ? across >= 0.001f && Gaze::FacingCos(yaw, way) >= limits.AnimalCone
                              : across <= AnyWay || Gaze::FacingCos(yaw, way) >= limits.Cone;
    if (!faced)
        return StrikeReach::NotFacing;
    const Vec3 middle = mob + Up * (MobKinds::BodyHeight(kind) / 2.0f);
    return world.LineOfSight(me + Up * Gaze::EyeHeight, middle) ? StrikeReach::InReach : StrikeReach::Hidden;
}

float StrikeOrder(const Vec3& me, const Vec3& mob, MobKind kind)
{
    constexpr float HostileFirst = 0.8f;    ///< metres that a hostile creature may be farther than a harmless one
    // A hostile creature at 2.5 counts as 1.7 and is hit before an animal at 1.8, but not before
    // one at 1.6.
    return Flat::DistanceXZ(me, mob) - (MobKinds::IsHostile(kind) ? HostileFirst : 0.0f);
}

bool FireballInReach(const VoxelGrid& world, const Vec3& eye, float yaw, const Vec3& ball, const StrikeLimits& limits)
{
    constexpr float AnyWay = 0.6f;
    // Measured through the air from the eye, unlike StrikeCheck, so no separate height limit is
    // needed.
    if (glm::distance(eye, ball) > limits.Reach)
        return false;
    // A ball nearly straight above or below has no useful direction on the ground, so facing is
    // not asked.
    if (Flat::DistanceXZ(eye, ball) > AnyWay && Gaze::FacingCos(yaw, ball - eye) < limits.Cone)
        return false;
    return world.LineOfSight(eye, ball);
}

std::optional<Cell> StationNear(const VoxelGrid& world, const Vec3& feet, Station station, float reach)
{
    const auto serves = [&](Block b) {
        return station == Station::Table ? b == Block::CraftingTable : b == Block::Furnace || b == Block::FurnaceLit;
    };
    // Must come before the search: serves takes any station but Table for a furnace.
    if (station == Station::Hand)
        return std::nullopt;
    // Bounds the cells whose middle can lie within reach, with one to spare at the upper end. The
    // distance test below does the exact cut.
    const Cell from = Cell::Of(feet - Vec3(reach + 0.5f)), to = Cell::Of(feet + Vec3(reach - 0.5f)).Offset(1, 1, 1);
    std::optional<Cell> best;
    float bestDistance = reach * reach;
    for (int y = std::max(0, from.Y); y <= std::min(world.SizeY() - 1, to.Y); ++y)
        for (int z = std::max(0, from.Z); z <= std::min(world.SizeZ() - 1, to.Z); ++z)
            for (int x = std::max(0, from.X); x <= std::min(world.SizeX() - 1, to.X); ++x)
            {
                if (!serves(world.Get(x, y, z)))
                    continue;
                const Vec3 way = Cell{x, y, z}.Center() - feet;
                const float distance = glm::dot(way, way);
                // Compares squares, which spares the root. A station exactly at the limit still
                // counts, and of two equally near ones the later in the scan wins.
                if (distance > bestDistance)
                    continue;
                bestDistance = distance;
                best = Cell{x, y, z};
            }
    return best;
}

std::optional<Cell> BuildUpCell(const VoxelGrid& world, const Vec3& takeOffFeet)
{
    // The small lift keeps feet that hang slightly low in the right cell: 4.98 becomes 5.03 and
    // gives cell 5.
    const Cell c = Cell::Of(takeOffFeet + Vec3(0.0f, 0.05f, 0.0f));
    // Needs real air, so a plant or torch there refuses too, and solid ground below.
    const bool free = world.In(c) && world.Get(c) == Block::Air && world.IsSolid(c.Offset(0, -1, 0));
    return free ? std::optional(c) : std::nullopt;
}

}
