/*
 * Turns cheat operations into flags and flags into names and back, and keeps one player's ledger
 * of what is allowed, on and used. Allow sets the limits that Press and MarkUsed then work within.
 */
#include "platform/logic/Cheats.h"

#include <algorithm>

#include "base/Text.h"

namespace Zuvo::Platform::Logic
{

CheatFlags CheatRules::Needs(CheatOp op)
{
    switch (op)
    {
    case CheatOp::God: return CheatFlags::God;
    case CheatOp::Speed: return CheatFlags::Speed;
    case CheatOp::Items: return CheatFlags::Items;
    case CheatOp::Finish: return CheatFlags::Stages;
    // State and unknown numbers need no flag; Press answers State earlier and refuses the rest, as
    // None overlaps nothing.
    default: return CheatFlags::None;
    }
}

std::string_view CheatRules::NameOf(CheatFlags one)
{
    switch (one)
    {
    case CheatFlags::God: return "god";
    case CheatFlags::Speed: return "speed";
    case CheatFlags::Items: return "items";
    case CheatFlags::Stages: return "stages";
    default: return {};
    }
}

std::vector<std::string> CheatRules::Names(CheatFlags set)
{
    std::vector<std::string> names;
    for (CheatFlags one : Each)
        if (Has(set, one))
            names.emplace_back(NameOf(one));
    return names;
}

CheatFlags CheatRules::FromNames(const std::vector<std::string>& names)
{
    CheatFlags set = CheatFlags::None;
    for (const std::string& name : names)
        for (CheatFlags one : Each)
            if (EqualsIgnoreCase(Trim(name), NameOf(one)))
                set = set | one;
    return set;
}

void CheatLedger::Allow(CheatFlags allowed)
{
    _allowed = CheatRules::Clean(int(allowed));
    // Only _on shrinks; _used keeps what was used before permission was withdrawn.
    _on = _on & _allowed;
}

CheatAnswer CheatLedger::Press(CheatOp op, CheatFlags supported)
{
    if (op == CheatOp::State)
        return CheatAnswer::Ok;
    const CheatFlags kind = CheatRules::Needs(op);
    if ((Usable(supported) & kind) == CheatFlags::None)
        return CheatAnswer::NotAllowed;
    if (CheatRules::IsSwitch(op))
    {
        _on = _on ^ kind;
        // Counts only switching on: with God on, Speed makes _on 1 ^ 2 = 3 and marks 2 used; a
        // second press returns _on to 1 and leaves _used alone.
        _used = _used | (_on & kind);
    }
    return CheatAnswer::Ok;
}

bool CheatLedger::MarkUsed(CheatFlags kind)
{
    const CheatFlags before = _used;
    // A kind that is not allowed is masked out, so the result is false for it too.
    _used = _used | (kind & _allowed);
    return _used != before;
}

}
