#pragma once

#include <span>

#include "games/survival/logic/forest/PondPlan.h"
#include "games/survival/logic/items/Inventory.h"
#include "platform/logic/SimRandom.h"

namespace Zuvo::Games::Survival::Logic
{

using Platform::Logic::SimRandom;

enum class RodGrade : uint8_t { None, Old, Good };

/// Travels.
enum class FishOutcome : uint8_t { Cast, Caught, TooEarly, NoRod, NotHere };

/// One survivor's cast. Times are the mission's.
struct FishingLine
{
    int Pond = 0;
    PondKind Kind = PondKind::Lake;
    double BiteAt = 0;
    double WindowEnd = 0;    ///< of the bite
    bool Biting = false;
    int Missed = 0;    ///< bites since the last catch
    // The fisher's class
    float WaitFactor = 1;
    float WindowFactor = 1;
};

/// Wait for a bite, then pull while it lasts.
namespace Fishing
{

inline constexpr float CastReach = 3.2f;    ///< Metres from the shore, to cast and to pull.
inline constexpr float WadeReach = 0.6f;    ///< Metres that one may wade in, to cast and to pull.
inline constexpr float StayReach = 4.6f;    ///< Farther away the line is lost.
inline constexpr float WaitMin = 5.0f, WaitMax = 14.0f;
inline constexpr float ScarePenalty = 4.0f;    ///< Seconds that a pull at the wrong time costs.
inline constexpr float Window = 1.5f;
inline constexpr float WindowPerMiss = 0.25f;     ///< Longer after each miss, three times.
inline constexpr float MaxLagAllowance = 0.6f;    ///< Seconds: a phone sees the bite late.

/// What bites: an item, and how often.
struct Entry
{
    ItemId Item;
    int Count;
    float Weight;
};
std::span<const Entry> TableOf(PondKind pond);

/// The better rod counts.
RodGrade RodOn(const Inventory& inventory);
/// Seconds until a bite; one draw.
float BiteWait(SimRandom& rng, PondKind pond, RodGrade rod, float classFactor);
/// Seconds that a bite lasts.
float WindowFor(int missed, float classFactor);
/// One draw.
ItemStack Catch(SimRandom& rng, PondKind pond, RodGrade rod);

}

}
