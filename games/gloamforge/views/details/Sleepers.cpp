#include "games/gloamforge/views/details/Sleepers.h"

#include "games/gloamforge/controls/CraftSight.h"
#include "games/gloamforge/logic/stage/shared/Gaze.h"
#include "games/gloamforge/logic/stage/shared/Waking.h"
#include "games/gloamforge/views/CraftSounds.h"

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

Sleepers::Sleepers(IslandView& view) : IslandDetail(view)
{
    view.Drawing.IsDormant = [this](int x, int y, int z) { return IsAsleep({x, y, z}); };
}

bool Sleepers::IsAsleep(const Cell& cell) const
{
    switch (View.World.Get(cell))
    {
    case Block::Spawner: return View.World.LitCell(cell);
    case Block::Heart: return !View.AllAwake && !View.HeartsAwake;
    case Block::CrystalOre: return !View.AllAwake && !_awake.contains(cell);
    default: return false;
    }
}

int Sleepers::AwakeCrystalsWithin(const Vec3& at, float reach) const
{
    return static_cast<int>(std::ranges::count_if(_awake, [&](const Cell& cell) { return Flat::DistanceXZ(cell.Center(), at) <= reach; }));
}

std::optional<CrystalSpot> Sleepers::NextCrystal(const Vec3& at, float reach, const std::optional<CrystalSpot>& last) const
{
    constexpr float MetresPerBlock = 6.0f;    // that one walks while digging through one, and climbing out again
    constexpr float OnTheWay = 2.0f;          // the same for the last one underground, or the way would turn with each block over one's head
    constexpr float Clearly = 6.0f, InSight = 15.0f, Beside = 8.0f, AtHand = 3.0f;    // metres
    constexpr float Loyalty = 14.0f;          // metres: among many that nobody sees they would run to and fro
    constexpr float Tempting = 24.0f;         // the same: nobody passes by one that is within their reach
    constexpr float Soon = 10.0f;             // seconds
    constexpr int Buried = 2;                 // blocks
    // By day nobody is sent on from one that they lit. By night nobody waits long beside one while others are awake.
    const bool isNight = View.Look.Clock.Part == DayPart::Night;
    const float chosen = isNight ? 0.0f : 1000.0f;
    std::optional<CrystalSpot> best;
    float least = 0.0f;
    const int over = GroundOver(View.World, Cell::Of(at));
    for (const Cell& cell : View.Cells.Of(Block::CrystalOre))
    {
        const Vec3 center = cell.Center();
        const bool isAwake = _awake.contains(cell);
        if (Flat::DistanceXZ(center, at) > reach)
            continue;
        const int ground = GroundOver(View.World, cell), deeper = std::abs(ground - over);
        // They have chosen the one that they lit, also when they come back to their game. Others light some too.
        const float distance = glm::distance(center, at);
        const bool hasTorch = View.Runner && View.Runner->IsLit(center), isLast = last ? last->At == center : hasTorch;
        const bool isLit = hasTorch && (isLast || distance <= Beside);
        const bool isSeen = (distance <= Beside && ground == 0 && over == 0) ||
                            (distance <= InSight && CraftSenses::Finds(View.World, at + Up * Gaze::EyeHeight, cell));
        const float digging = isSeen ? 0.0f : (isLast && over > 0 ? OnTheWay : MetresPerBlock) * static_cast<float>(deeper);
        // By day they see no reason to pass by one that lies before them.
        const float metresPerSecond = isNight ? (hasTorch || isLast ? 1.0f : 2.0f) : isSeen && distance <= Beside ? 0.5f : 1.0f;
        const float waiting = isAwake ? 0.0f : metresPerSecond * SecondsAsleep(cell) - (isLit ? chosen : 0.0f);
        const float seen = !isSeen ? 0.0f : distance <= AtHand ? Tempting : distance <= Beside ? Loyalty : Clearly;
        const float preferred = seen + (isLast ? Loyalty : 0.0f);
        const bool isWorthIt = !isNight || isAwake || (isLast && waiting <= Soon);
        const float effort = distance + digging + waiting - (isWorthIt ? preferred : 0.0f);
        if (best && effort >= least)
            continue;
        best = {center, isAwake, deeper >= Buried, ground == 0, isAwake ? 0.0f : SecondsAsleep(cell)};
        least = effort;
    }
    return best;
}

/// By day from nightfall on.
float Sleepers::SecondsAsleep(const Cell& cell) const
{
    const ClockReading& clock = View.Look.Clock;
    const float wakes = Waking::WakeAt(View.Spec, cell) * View.Spec.NightSeconds;
    return clock.Part == DayPart::Night ? std::max(0.0f, wakes - clock.PartElapsed)
           : clock.Part == DayPart::Dusk ? wakes + clock.Remaining()
                                         : wakes;
}

void Sleepers::Removed(const Cell& cell, Block block)
{
    if (block == Block::CrystalOre)
        _awake.erase(cell);
}

void Sleepers::Update()
{
    if (!View.Playing || !_check.Due(View.Now, 0.25f))
        return;
    const ClockReading& clock = View.Look.Clock;
    const bool isBeforeNight = clock.Part == DayPart::Day || clock.Part == DayPart::Dusk;
    View.World.LightScale = View.Spec.TorchScaleOn(isBeforeNight ? clock.Night - 1 : clock.Night);
    WakeCrystals(clock);
    WakeHearts(clock.IsDark());
}

void Sleepers::WakeCrystals(const ClockReading& clock)
{
    constexpr float Heard = 45.0f;
    for (const Cell& cell : View.Cells.Of(Block::CrystalOre))
    {
        const bool awake = Waking::CrystalAwake(View.Spec, clock, cell);
        if (awake == _awake.contains(cell))
            continue;
        if (awake)
            _awake.insert(cell);
        else
            _awake.erase(cell);
        View.Drawing.LookChanged(cell);
        if (awake && View.Near(cell.Center(), Heard))
            CraftSounds::At("crystal.wake", cell.Center(), 0.9f, {0.92f, 1.08f});
    }
}

void Sleepers::WakeHearts(bool awake)
{
    if (std::exchange(View.HeartsAwake, awake) != awake)
        for (const Cell& heart : View.Cells.Of(Block::Heart))
            View.Drawing.LookChanged(heart);
}

}
