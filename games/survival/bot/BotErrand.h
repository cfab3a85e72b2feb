#pragma once

#include "games/survival/session/SurvivalNetState.h"

namespace Zuvo::Games::Survival
{

enum class BotJob : uint8_t
{
    None, Harvest, Deposit, Barricade, Feed, Install, Transmit, Revive, Guard, PickUp, BurnStore, Grind, Hunt, Trade, Upgrade, Bed, Scout,
    Escort, Craft, Fish, Plot,
};

/// Something to do, and where to stand for it.
struct BotErrand
{
    BotJob Job = BotJob::None;
    InteractTarget Target;
    Vec3 Place = Zero;
    float Range = 0;    ///< Metres from `Place` within which it can be done.

    bool IsAbout(BotJob job, int id) const { return Job == job && Target.Id == id; }
    /// The place may differ: prey runs.
    bool IsSameAs(const BotErrand& other) const { return Job == other.Job && Target == other.Target; }
};

}
