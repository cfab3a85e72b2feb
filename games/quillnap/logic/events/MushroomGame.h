#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>

#include "games/quillnap/logic/map/Cm.h"
#include "platform/logic/SimRandom.h"

namespace Zuvo::Games::Quillnap::Logic
{

struct FarmState;

/// Five mushrooms that light up in turn; a player steps on them in the same order. Five rounds, each one longer.
namespace MushroomRing
{
inline constexpr int Count = 5;
inline constexpr float Radius = 3.5f;
inline constexpr Cm OffsetsCm[Count] = {{350, 0}, {108, 333}, {-283, 206}, {-283, -206}, {108, -333}};
inline constexpr float StartReach = 1.0f, StepReach = 1.2f, StepLeave = 1.5f, LeaveRadius = 10.0f;
inline constexpr int Rounds = 5, FirstLength = 3, SequenceLength = 7;
inline constexpr double ShowLead = 1, ShowStep = 0.8, LitSeconds = 0.6, RoundPause = 1.2;
inline constexpr double StepTimeout = 8, RetrySeconds = 30;
inline constexpr float SweepStep = 0.4f;    ///< a fast runner must not jump over a mushroom between two samples

using Melody = std::array<int, SequenceLength>;

constexpr int LengthOf(int round) { return (round < 1 ? 1 : round > Rounds ? Rounds : round) + FirstLength - 1; }
Vec3 MushroomAt(const Vec3& middle, int i);
/// Never the same mushroom twice in a row.
Melody Sequence(Platform::Logic::SimRandom& rng);
/// When the steps may begin.
constexpr double InputAt(int round, double showAt) { return showAt + ShowStep * LengthOf(round); }
/// The mushroom that glows now, or -1.
int LitAt(std::span<const int> sequence, int round, double showAt, double now);
/// The mushroom that a body is at, or -1.
int Beside(const Vec3& middle, const Vec3& body, float reach);
/// Whether the prize would find a place: a free incubator, or room among the owed eggs.
bool HasRoom(int freeSlot, const FarmState& farm);
}

enum class MushroomPhase : uint8_t { None, Show, Input };

/// The room's game at the ring: one player at a time. Times are room times.
struct MushroomGame
{
    std::string UserId;
    MushroomPhase Phase = MushroomPhase::None;
    int Round = 0;
    int Step = 0;    ///< right steps of this round
    MushroomRing::Melody Sequence{};
    double ShowAt = 0.0, InputFrom = 0.0, LastStepAt = 0.0;
    int Beside = -1;         ///< mushroom that the player is at
    int LastStepped = -1;    ///< last right one
    int Games = 0;

    bool Active() const { return Phase != MushroomPhase::None; }
    int Length() const { return MushroomRing::LengthOf(Round); }
    /// The next right mushroom, or -1 when the round is done.
    int Wanted() const { return Step < Length() ? Sequence[Step] : -1; }
    void Reset();
};

}
