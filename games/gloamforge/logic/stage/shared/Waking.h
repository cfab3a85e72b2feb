#pragma once

#include "games/gloamforge/logic/stage/sky/CraftClock.h"
#include "games/gloamforge/logic/world/Cell.h"

/// What wakes at night, each cell at its own moment: crystals, and the eyeblossoms that show it.
namespace Zuvo::Games::Gloamforge::Logic::Waking
{

inline constexpr float WakeSpread = 0.75f;    ///< Share of the night; later, nobody would get to the last ones.

/// The share of the night that passes before a cell wakes.
float WakeAt(const StageSpec& spec, const Cell& c);
/// Crystal ore can be mined only while awake.
bool CrystalAwake(const StageSpec& spec, const ClockReading& now, const Cell& c);
bool EyeblossomOpen(const StageSpec& spec, const ClockReading& now, const Cell& c);

}
