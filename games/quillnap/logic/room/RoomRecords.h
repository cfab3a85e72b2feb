#pragma once

#include <array>
#include <optional>
#include <string>

#include "games/quillnap/logic/room/CarriedEgg.h"
#include "games/quillnap/logic/map/ValleyLayout.h"

namespace Zuvo::Games::Quillnap::Logic
{

struct SimPlayer;

/// A nest and the egg in it. Its place in the room's list is its global index: biome × 8 + i, the valley's first.
struct NestState
{
    Logic::Nest Nest;
    int Species = -1;    ///< catalogue index; -1 when empty
    Logic::Rarity Rarity{};
    bool Rare = false;        ///< the room's rare egg
    bool Infested = false;    ///< a parasite hatches with it
    double RefillAt = 0.0;
    std::optional<CarriedEgg> Pending;    ///< came back to a full nest; goes in when that one empties

    int Index() const { return Nest.Index; }
    int Biome() const { return Nest.Biome; }
    bool HasEgg() const { return Species >= 0; }
};

/// One of the eight farms. It stands empty until a player joins.
struct PlotState
{
    int Index = 0;
    const PlotSpec* Spec = nullptr;
    SimPlayer* Owner = nullptr;
    double LockedUntil = 0.0;
    double LockReadyAt = 0.0;
    std::array<bool, 8> Taken{};    ///< the egg of that incubator is being carried off; its record stays in the farm

    /// A new owner, or none: locks and thefts of the last one are forgotten.
    void SetOwner(SimPlayer* owner);
    const std::string& OwnerUserId() const;
    int Treadmill() const;
    bool IsLocked(double now) const { return Owner && now < LockedUntil; }
};

/// Holds the first guardian that steps on it.
struct Trap
{
    Vec3 Position = Zero;
    std::string OwnerUserId;
    double Until = 0.0;
};

}
