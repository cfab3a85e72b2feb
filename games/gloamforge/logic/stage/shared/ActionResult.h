#pragma once

#include <cstdint>

namespace Zuvo::Games::Gloamforge::Logic
{

/// The answer to a player's request, sent back as this number. Whatever is not `Ok` has changed nothing.
enum class ActionResult : uint8_t
{
    Ok, TooFar, NothingThere, Unbreakable, TooSoon, Occupied, NoItem, Full, NoSupport, Blocked, NotNow, NotNearBeacon,
    NothingToHit, Cooldown, CannotCraft, OutOfWorld, Hidden, Protected, Asleep, NeedsTool, NeedsTable, NeedsFurnace,
    NoFuel, NotHungry, NotFood, NotUsable, AlreadyOpen,
};
static_assert(static_cast<int>(ActionResult::AlreadyOpen) == 26);

}
