/*
 * Decides which crystals, hearts and cages look dormant, and sets how strongly torches light the
 * world. The constructor hands the drawing a callback, and Update refreshes what it reads four
 * times a second while playing. Crystals and hearts are drawn anew only when their state flips.
 */
#include "games/gloamforge/views/details/Sleepers.h"

#include "games/gloamforge/logic/stage/shared/Waking.h"
#include "games/gloamforge/views/CraftSounds.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

Sleepers::Sleepers(IslandView& view) : IslandDetail(view)
{
    // The lambda holds a bare this, so the drawing must not call it once this object is gone.
    view.Drawing.IsDormant = [this](int x, int y, int z) { return IsAsleep({x, y, z}); };
}

bool Sleepers::IsAsleep(const Cell& cell) const
{
    switch (View.World.Get(cell))
    {
    // A cage sleeps while its cell is lit, which is asked of the world each time and not kept
    // here.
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

void Sleepers::Removed(const Cell& cell, Block block)
{
    // WakeCrystals visits only cells that still hold ore, so a mined crystal left in the set would
    // be counted for good.
    if (block == Block::CrystalOre)
        _awake.erase(cell);
}

void Sleepers::Update()
{
    if (!View.Playing || !_check.Due(View.Now, 0.25f))
        return;
    const ClockReading& clock = View.Look.Clock;
    const bool isBeforeNight = clock.Part == DayPart::Day || clock.Part == DayPart::Dusk;
    // By day and at dusk the night before still counts: at noon with Night at 3, the scale is that
    // of night 2.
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
        // The set has to be changed before this, since IsAsleep reads it when the cell is drawn
        // again.
        View.Drawing.LookChanged(cell);
        if (awake && View.Near(cell.Center(), Heard))
            CraftSounds::At("crystal.wake", cell.Center(), 0.9f, {0.92f, 1.08f});
    }
}

void Sleepers::WakeHearts(bool awake)
{
    // The exchange stores the new state before any heart is drawn anew, and an unchanged state
    // redraws none.
    if (std::exchange(View.HeartsAwake, awake) != awake)
        for (const Cell& heart : View.Cells.Of(Block::Heart))
            View.Drawing.LookChanged(heart);
}

}
