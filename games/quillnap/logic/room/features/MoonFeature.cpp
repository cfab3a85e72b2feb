/*
 * Raises and sets the blood moon by the room's clock and seed, and sends an event only when the
 * state changes. Debug overrides the schedule for the current day; Tick drops the override once
 * the day number differs.
 */
#include "games/quillnap/logic/room/features/MoonFeature.h"

#include "games/quillnap/logic/events/BloodMoon.h"
#include "games/quillnap/logic/events/EggClock.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

void MoonFeature::Tick()
{
    const int cycle = EggClock::Cycle(Room.Elapsed());
    if (_forced && _forced->Cycle != cycle)
        _forced.reset();
    const bool on = _forced ? _forced->On : BloodMoon::On(Room.Seed, Room.Elapsed());
    if (on == std::exchange(Up, on))
        return;
    // Cycle still holds the day the moon rose, even if the clock has moved on to the next.
    if (!on)
        return Room.Emit<SimEventKind::BloodMoonSet>({.Night = Cycle});
    Cycle = cycle;
    ++Room.Totals.BloodMoons;
    Room.Emit<SimEventKind::BloodMoonRose>({.Night = cycle, .UntilSet = Room.RoomStart + BloodMoon::SetsAt(cycle) - Room.Now});
}

void MoonFeature::Debug(bool on)
{
    if (!Room.Started)
        return;
    _forced = {on, EggClock::Cycle(Room.Elapsed())};
    Tick();
}

}
