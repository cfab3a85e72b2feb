#pragma once

#include <functional>
#include <optional>
#include <span>

#include "games/gloamforge/logic/stage/sky/CraftClock.h"
#include "games/gloamforge/logic/world/VoxelGrid.h"

namespace Zuvo::Games::Gloamforge
{

/// A crystal that a player could go for.
struct CrystalSpot
{
    Vec3 At{0.0f};
    bool IsAwake = false;
    bool IsBuried = false;    ///< One has to dig down to it, or find its cave.
    bool IsOpen = false;      ///< No ground lies over it: whoever walks there sees it.
    float Asleep = 0.0f;      ///< Seconds until it wakes.
};

/// Which crystal to go for, of all on the island.
struct NextCrystal
{
    const Logic::VoxelGrid& World;
    const Logic::StageSpec& Spec;
    const Logic::ClockReading& Clock;
    std::span<const Logic::Cell> Crystals;
    std::function<bool(const Vec3&)> IsLit;    ///< Somebody has put a torch beside it.

    /// The one to get soonest, also when it still sleeps for a while. The last answer stays until another is clearly better.
    std::optional<CrystalSpot> From(const Vec3& at, float reach, const std::optional<CrystalSpot>& last = {}) const;

private:
    float SecondsAsleep(const Logic::Cell& cell) const;
};

}
