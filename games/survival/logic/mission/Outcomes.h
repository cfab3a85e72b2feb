#pragma once

#include <cstdint>

namespace Zuvo::Games::Survival::Logic
{

/// What a survivor's action came to. Travels.
enum class ActionResult : uint8_t
{
    Ok, NotAllowed, Empty, InventoryFull, MissingItem, MissingMaterials, AlreadyDone, TooEarly, InProgress,
};

/// How a mission stands or ended. Travels.
enum class MissionOutcome : uint8_t { Running, Victory, Defeat };
/// Travels.
enum class DefeatReason : uint8_t { None, Overrun, NoSignal, Abandoned };

/// What gems were given for. Travels.
enum class GemReason : uint8_t { Shrine = 1, Raid, Scout };

}
