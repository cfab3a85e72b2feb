/*
 * Gives each cell a fixed moment from its position and the stage's seed, then compares it with the
 * clock, so nothing is stored. Crystals measure that moment against the night, eyeblossoms against
 * dusk and dawn.
 */
#include "games/gloamforge/logic/stage/shared/Waking.h"

#include "games/gloamforge/logic/stage/shared/CellHash.h"

namespace Zuvo::Games::Gloamforge::Logic::Waking
{

float WakeAt(const StageSpec& spec, const Cell& c)
{
    return CellHash::Share(CellHash::MixOnce(CellHash::Of(c, spec.Seed))) * WakeSpread;
}

bool CrystalAwake(const StageSpec& spec, const ClockReading& now, const Cell& c)
{
    return now.Part == DayPart::Night && now.PartElapsed >= WakeAt(spec, c) * now.PartLength;
}

bool EyeblossomOpen(const StageSpec& spec, const ClockReading& now, const Cell& c)
{
    constexpr float Later = 0.15f;
    // A cell at 0.4 turns after 0.55 of the part, 33 s into a dusk of 60 s.
    const bool passed = now.PartElapsed >= (WakeAt(spec, c) + Later) * now.PartLength;
    switch (now.Part)
    {
    case DayPart::Day: return false;
    case DayPart::Dusk: return passed;
    // The same moment closes at dawn what it opened at dusk, so early openers close first.
    case DayPart::Dawn: return !passed;
    case DayPart::Night:
    case DayPart::Over: break;
    }
    return true;
}

}
