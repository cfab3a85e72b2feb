#pragma once

#include <array>
#include <bit>

#include "games/quillnap/logic/economy/MountRules.h"
#include "games/quillnap/logic/events/ForestQuests.h"
#include "games/quillnap/logic/events/MushroomGame.h"
#include "games/quillnap/logic/room/SimPlayer.h"
#include "games/quillnap/session/wire/Units.h"
#include "games/quillnap/session/wire/ValleyNet.h"

// What a player carries, rides and does. A new record says: nothing. `FarmNet.h` holds what the player owns.
namespace Zuvo::Games::Quillnap
{

/// The egg in a player's hands.
struct CarryNet
{
    uint16_t Species = Wire::NoSpecies;
    uint8_t Rarity = 0;
    uint8_t Biome = 0;
    int16_t From = 0;          ///< as `CarriedEgg::From`: a nest, or a farm's incubator
    float Remaining = 0.0f;    ///< seconds of incubation left
    uint8_t Kind = 0;
    uint8_t Infested = 0;
    uint8_t Luminous = 0;

    bool Carrying() const { return Species != Wire::NoSpecies; }
    bool FromNest() const { return Carrying() && From >= 0; }
    // -1 for an egg out of a nest
    int FromPlot() const { return From < 0 ? ~From >> 3 : -1; }
    int FromSlot() const { return From < 0 ? ~From & 7 : -1; }
    bool FromDimension() const { return FromNest() && Logic::Spaces::SpaceOf(Biome) == Logic::EggSpace::Dimension; }
    EggKind EggKindOf() const { return Wire::KindOf<EggKind>(Kind, EggKindCount); }
    bool IsMonster() const { return Carrying() && EggKindOf() == EggKind::Monster; }
    bool IsRift() const { return Carrying() && EggKindOf() == EggKind::Rift; }
    bool IsInfested() const { return Carrying() && Infested != 0; }
    bool IsLuminous() const { return Carrying() && Luminous != 0; }

    bool operator==(const CarryNet&) const = default;
};
static_assert(sizeof(CarryNet) == 16);

/// The last knock-back.
struct KnockNet
{
    static constexpr double MinSeconds = 0.35;
    static constexpr double Speed = 12.0;    ///< metres a second

    float X = 0.0f, Z = 0.0f;    ///< metres it moves the player
    double At = 0.0;             ///< 0: never knocked

    double Duration() const { return std::max(MinSeconds, std::hypot(double(X), double(Z)) / Speed); }

    bool operator==(const KnockNet&) const = default;
};
static_assert(sizeof(KnockNet) == 16);

/// The species a player has discovered: one bit each.
struct IndexNet
{
    static constexpr int Capacity = 192;
    static_assert(Logic::SpeciesCatalog::Count <= Capacity);

    std::array<uint64_t, Capacity / 64> Words{};

    bool Has(int species) const { return species >= 0 && species < Capacity && (Words[species / 64] >> (species % 64) & 1) != 0; }
    void Set(int species)
    {
        if (species >= 0 && species < Capacity)
            Words[species / 64] |= uint64_t(1) << (species % 64);
    }
    int Count() const { return std::popcount(Words[0]) + std::popcount(Words[1]) + std::popcount(Words[2]); }

    bool operator==(const IndexNet&) const = default;
};
static_assert(sizeof(IndexNet) == 24);

/// A pet or mount of the player's farm.
struct PetNet
{
    int32_t Id = 0;
    uint16_t Species = Wire::NoSpecies;
    uint8_t Biome = 0;
    uint8_t Mutation = 0;
    uint8_t Size = 0;       ///< percent
    uint8_t Star = 0;
    bool Equipped = false;
    float Income = 0.0f;    ///< a second

    float SizeFactor() const { return static_cast<float>(Size) / 100.0f; }
    bool IsHuge() const { return Size >= 130; }

    bool operator==(const PetNet&) const = default;
};
static_assert(sizeof(PetNet) == 16);

/// What a player rides.
struct MountNet
{
    int32_t PetId = 0;
    uint16_t Species = Wire::NoSpecies;
    uint8_t Rarity = 0;
    uint8_t Riding = 0;
    uint8_t Mutation = 0;
    uint8_t Size = 0;      ///< percent
    uint8_t Star = 0;
    double Since = 0.0;      ///< the player last got on or off
    double ReadyAt = 0.0;    ///< may do so again

    static MountNet Of(const Logic::SimPlayer& player);

    bool IsRiding() const { return Riding != 0 && Species != Wire::NoSpecies; }
    Logic::Rarity RarityKind() const { return static_cast<Logic::Rarity>(Rarity); }
    float SpeedFactor() const { return IsRiding() ? Logic::MountRules::SpeedFactor(RarityKind()) : 1.0f; }
    float SizeFactor() const { return static_cast<float>(Size) / 100.0f; }
    bool Ready(double serverTime) const { return serverTime >= ReadyAt; }
    double LockoutLeft(double serverTime) const { return Wire::SecondsUntil(ReadyAt, serverTime); }

    bool operator==(const MountNet&) const = default;
};
static_assert(sizeof(MountNet) == 32);

/// The wisp that leads this player to the forest.
struct WispNet
{
    uint8_t Shown = 0;
    uint8_t Stage = 0;     ///< its spot on the trail
    double Since = 0.0;    ///< it came there

    static WispNet Of(const Logic::SimPlayer& player);

    bool Showing() const { return Shown != 0; }
    Vec3 Spot() const;
    /// When it goes back one spot; 0 when it won't.
    double BackAt() const { return Showing() && Stage != 0 ? Since + Logic::WispTrail::BackSeconds : 0.0; }
    double SecondsToBack(double serverTime) const { return BackAt() > 0.0 ? Wire::SecondsUntil(BackAt(), serverTime) : 0.0; }

    bool operator==(const WispNet&) const = default;
};
static_assert(sizeof(WispNet) == 16);

/// This player's game at the mushroom ring.
struct MushroomNet
{
    uint8_t Phase = 0;
    uint8_t Round = 0;
    uint8_t Step = 0;      ///< right steps of this round
    int8_t Beside = -1;    ///< mushroom the player is at
    std::array<uint8_t, Logic::MushroomRing::SequenceLength> Sequence{};
    double ShowAt = 0.0;
    double InputFrom = 0.0;
    double LastStepAt = 0.0;
    double RetryAt = 0.0;

    static MushroomNet Of(const Logic::MushroomGame& game, const Logic::SimPlayer& player);
    static Vec3 MushroomAt(int i);

    Logic::MushroomPhase PhaseKind() const { return Wire::KindOf<Logic::MushroomPhase>(Phase, 3); }
    bool Active() const { return PhaseKind() != Logic::MushroomPhase::None; }
    bool Showing() const { return PhaseKind() == Logic::MushroomPhase::Show; }
    bool Repeating() const { return PhaseKind() == Logic::MushroomPhase::Input; }
    int Length() const { return Active() ? Logic::MushroomRing::LengthOf(Round) : 0; }
    /// -1 past the end.
    int SequenceAt(int k) const { return k >= 0 && k < static_cast<int>(Sequence.size()) ? Sequence[k] : -1; }
    /// The mushroom to step on next, or -1.
    int Wanted() const { return Step < Length() ? SequenceAt(Step) : -1; }
    /// The mushroom that glows, or -1.
    int LitAt(double serverTime) const;
    double StepSecondsLeft(double serverTime) const;
    double RetryIn(double serverTime) const { return Wire::SecondsUntil(RetryAt, serverTime); }

    bool operator==(const MushroomNet&) const = default;
};
static_assert(sizeof(MushroomNet) == 48);

/// The input steps that run boosted: from the first up to, but not including, the second. `To` 0: none.
struct BoostStepsNet
{
    uint32_t From = 0, To = 0;

    bool operator==(const BoostStepsNet&) const = default;
};
static_assert(sizeof(BoostStepsNet) == 8);

}
