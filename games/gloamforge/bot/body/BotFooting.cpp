/*
 * Keeps the bot's feet off harmful ground, by tests of single places and by short moves away from
 * them. OutOfLava, Float and ShiftSpot steer the bot themselves and return true while they do; the
 * first two also interrupt what it was doing. VoidGap grades a column by its distance from the
 * void, and OffVoid and the searches for a better place build on it. SafeStand and FindSpot scan
 * the cells around the feet and keep the cheapest one that passes their tests.
 */
#include "games/gloamforge/bot/body/BotFooting.h"

#include "games/gloamforge/bot/BotMind.h"
#include "games/gloamforge/logic/stage/shared/CraftReach.h"
#include "games/gloamforge/logic/stage/shared/Waking.h"

namespace Zuvo::Games::Gloamforge
{

// Lava

bool BotFooting::LavaAt(const VoxelGrid& world, const Vec3& feet, float margin, bool below)
{
    // Looks at each cell that the widened body overlaps, at the height of feet and head, and on
    // request at the level beneath.
    const float reach = Bodies::PlayerRadius + margin;
    const Cell lo = Cell::Of(feet - Vec3(reach, 0.0f, reach)), hi = Cell::Of(feet + Vec3(reach, 0.0f, reach));
    const int y0 = Bodies::StandCellOf(feet).Y;
    for (int y = below ? y0 - 1 : y0; y <= y0 + 1; ++y)
        for (int z = lo.Z; z <= hi.Z; ++z)
            for (int x = lo.X; x <= hi.X; ++x)
                if (BotRoutes::Burns(world.Get(x, y, z)))
                    return true;
    return false;
}

std::optional<Vec3> BotFooting::SafeStand(const Moment& m, int reach, int rise) const
{
    const Cell at = BotLegs::StandCell(m.World, m.Feet);
    std::optional<Vec3> best;
    float least = BlockIndex::Everywhere;
    for (int dy = -1; dy <= rise; ++dy)
        for (int dz = -reach; dz <= reach; ++dz)
            for (int dx = -reach; dx <= reach; ++dx)
            {
                const Cell c = at.Offset(dx, dy, dz);
                // A level up or down costs as much as half a metre: a place 1.0 m off and one
                // level higher (1.5) loses to a level one 1.4 m off.
                const float cost = 0.5f * static_cast<float>(std::abs(dy)) + Flat::DistanceXZ(m.Feet, c.Center());
                if (cost >= least || !m.World.CanStand(c, 2) || LavaAt(m.World, c.Feet(), 0.05f, false))
                    continue;
                best = c.Feet();
                least = cost;
            }
    return best;
}

bool BotFooting::OutOfLava(const Moment& m)
{
    if (!_bot.Index.HasLava() || !LavaAt(m.World, m.Feet, 0.0f, false))
        return false;
    // The near search comes first; only when it finds nothing are four blocks around and two
    // levels up tried.
    std::optional<Vec3> place = SafeStand(m, 2, 1);
    if (!place)
        place = SafeStand(m, 4, 2);
    if (!place || Flat::DistanceXZ(m.Feet, *place) < 0.01f)
        return false;
    m.StepTo(*place);
    m.Hands.Jump = place->y > m.Feet.y + 0.4f;
    _bot.Interrupt();
    return true;
}

// The void

int BotFooting::VoidGap(int x, int z) const
{
    if (!_bot.Isles.Known())
        return 2;
    if (_bot.Isles.At(x, z) < 0)
        return 0;
    // Diagonal neighbours count too, so a column that touches the void only at a corner is rim.
    for (int dz = -1; dz <= 1; ++dz)
        for (int dx = -1; dx <= 1; ++dx)
            if (_bot.Isles.At(x + dx, z + dz) < 0)
                return 1;
    return 2;
}

bool BotFooting::OffVoid(const Vec3& feet, int x, int z) const
{
    const int gap = VoidGap(x, z);
    const Cell own = Cell::Of(feet);
    // From a rim column another rim column is allowed, which lets a bot already at the edge move
    // along it; a column over the void is refused from anywhere.
    return gap == 2 || (gap == 1 && VoidGap(own.X, own.Z) < 2);
}

bool BotFooting::Float(const Moment& m)
{
    constexpr double Landing = 1.5;
    const double until = m.Me.FloatUntil, now = m.Me.LocalTime();
    // The steering goes on after the lift has ended, until the bot stands on the ground, but for
    // 1.5 s at most.
    if (until <= 0.0 || (now >= until && (now >= until + Landing || m.Me.Motor()->IsGrounded())))
    {
        _floatNoted = false;
        return false;
    }
    // Work is interrupted once for each lift, not in each frame of it.
    if (!_floatNoted)
    {
        _bot.Interrupt();
        _bot.Building.StopHop();
        _floatNoted = true;
        _bot.Say("an orb lifts me: back over the isle");
    }
    const Vec3 middle = _bot.Isles.MiddleOfMine();
    if (Flat::DistanceXZ(m.Feet, middle) > 0.5f)
        m.StepTo(middle);
    return true;
}

// Icicles

bool BotFooting::Beneath(const VoxelGrid& world, const Cell& icicle, const Vec3& feet, float radius)
{
    constexpr int FallMost = 11;
    constexpr float BodyAbove = 1.6f;
    if (Flat::DistanceXZ(feet, icicle.Center()) > radius || feet.y >= static_cast<float>(icicle.Y))
        return false;
    int floor = icicle.Y - 1;
    // Follows the fall down to the first cell with solid ground under it, 11 cells at most. An
    // icicle at 20 above a solid block at 15 ends at 16: feet at 16 are hit, feet at 18 are not,
    // being 2 m above that floor.
    for (int fallen = 0; fallen < FallMost && floor > 1 && !world.IsSolid(icicle.X, floor - 1, icicle.Z); ++fallen)
        --floor;
    return std::abs(feet.y - static_cast<float>(floor)) < BodyAbove;
}

bool BotFooting::UnderIcicle(const VoxelGrid& world, const Vec3& feet) const
{
    constexpr float Radius = 1.7f;
    BlockIndex::Walk walk = _bot.Index.Near(_bot.Index.Icicle, feet, Radius);
    // An entry of the index counts only while the world still has an icicle there.
    while (const std::optional<int> index = walk.Next(Radius))
        if (const Cell c = world.CellAt(*index); world.Get(c) == Block::Icicle && Beneath(world, c, feet, Radius))
            return true;
    return false;
}

// A better place to work from

bool BotFooting::ShiftSpot(const Moment& m)
{
    constexpr double ShiftMost = 2.5, LookEvery = 0.5;
    const Cell target = *_bot.Task.Target(), own = Cell::Of(m.Feet);
    const bool waits = _bot.Task.TargetBlock() == Block::CrystalOre && !Waking::CrystalAwake(m.Spec, m.Clock, target);
    const bool icicle = UnderIcicle(m.World, m.Feet);
    // Cover matters only while it waits for a sleeping crystal; once that wakes, the storm is no
    // reason to leave.
    const bool storm = _bot.Senses.StormNight() && waits && Bodies::OpenSky(m.World, m.Feet);
    const bool rim = m.World.VoidBelow && VoidGap(own.X, own.Z) < 2;
    if (!icicle && !storm && !rim)
        return false;
    if (!_shiftSince)
        _shiftSince = m.Now;
    // Counted from the first reason to move and cleared by NewJob, so one job can't spend more
    // than 2.5 s on shifting, and then works from where it is.
    if (m.Now - *_shiftSince > ShiftMost)
        return false;
    if (m.Now >= _nextShiftLook)
    {
        _nextShiftLook = m.Now + LookEvery;
        _shiftTo = FindSpot(m, storm);
        if (_shiftTo)
            _bot.Say("a better spot by {}: {}{}", target, *_shiftTo, icicle ? " (an icicle over me)" : storm ? " (under cover)" : " (off the void)");
    }
    return _shiftTo && *_shiftTo != BotLegs::StandCell(m.World, m.Feet) && _bot.Legs.StepToward(m, *_shiftTo);
}

std::optional<Cell> BotFooting::FindSpot(const Moment& m, bool covered) const
{
    constexpr float Reach = 3.6f;
    const Cell at = BotLegs::StandCell(m.World, m.Feet), target = *_bot.Task.Target();
    std::optional<Cell> best;
    float least = BlockIndex::Everywhere;
    for (int dy = -1; dy <= 1; ++dy)
        for (int dz = -2; dz <= 2; ++dz)
            for (int dx = -2; dx <= 2; ++dx)
            {
                const Cell c = at.Offset(dx, dy, dz);
                const Vec3 eye = c.Feet() + Up * Gaze::EyeHeight;
                const float cost = 0.5f * static_cast<float>(std::abs(dy)) + Flat::DistanceXZ(m.Feet, c.Center());
                // Its own column is left out. The void, the reach to the target and icicles are
                // tested for the new place too, so that one danger isn't traded for another.
                if ((dx == 0 && dz == 0) || cost >= least || !m.World.CanStand(c, 2) || (m.World.VoidBelow && VoidGap(c.X, c.Z) < 2) ||
                    glm::distance(eye, target.Center()) > Reach || UnderIcicle(m.World, c.Feet()))
                    continue;
                if (_bot.Index.HasLava() && (BotRoutes::LavaCell(m.World, c) || BotRoutes::LavaBeside(m.World, c)))
                    continue;
                // The line of sight comes last, so that it is traced only for cells that pass all
                // else.
                if ((covered && Bodies::OpenSky(m.World, c.Feet())) || !CraftReach::VisibleFrom(m.World, eye, target))
                    continue;
                best = c;
                least = cost;
            }
    return best;
}

}
