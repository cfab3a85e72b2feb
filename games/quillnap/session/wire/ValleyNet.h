#pragma once

#include "engine/net/FixedText.h"
#include "games/quillnap/logic/economy/Economy.h"
#include "games/quillnap/logic/room/GuardianBrain.h"
#include "games/quillnap/session/wire/Units.h"

// The valley's nests and guardians, its eight farms and what lies about. A new record is an empty one.
namespace Zuvo::Games::Quillnap
{

using Logic::EggKind;

inline constexpr int EggKindCount = 8;

struct NestNet
{
    static constexpr uint16_t None = Wire::NoSpecies;

    uint16_t Species = None;    ///< of the egg in it
    uint8_t Rarity = 0;
    uint8_t Flags = 0;        ///< bit 0: the room's rare egg
    uint8_t Infested = 0;

    bool HasEgg() const { return Species != None; }
    bool Rare() const { return (Flags & 1) != 0; }
    bool IsInfested() const { return HasEgg() && Infested != 0; }

    bool operator==(const NestNet&) const = default;
};
static_assert(sizeof(NestNet) == 6);

struct GuardianNet
{
    int16_t X = 0, Z = 0;    ///< decimetres
    int16_t YawDeg = 0;
    uint8_t State = 0;
    uint8_t Stuck = 0;       ///< in a trap
    uint32_t Target = 0;     ///< player it is after
    uint16_t SleepAt = 0;    ///< from `SleepMark`; 0 while awake

    Vec3 Position() const { return Wire::FromDm(X, Z); }
    Logic::GuardianState Phase() const { return static_cast<Logic::GuardianState>(State); }

    /// When it wakes up, in tenths of a second that start anew every 6553.6 s. Reaches 3276 seconds ahead.
    static uint16_t SleepMark(double sleepUntil, double serverTime);
    double SleepLeft(double serverTime) const;
    bool Asleep(double serverTime) const { return SleepLeft(serverTime) > 0.0; }
    /// 0 while awake.
    double SleepEnds(double serverTime) const;

    bool operator==(const GuardianNet&) const = default;
};
static_assert(sizeof(GuardianNet) == 16);

/// One of the eight farms.
struct PlotNet
{
    static constexpr uint8_t Loading = 0, LoadedSaved = 1, LoadedTemporary = 2;

    FixedText<32> OwnerUserId;    ///< empty while the plot is free
    FixedText<64> OwnerName;
    double LockedUntil = 0.0;
    double LockReadyAt = 0.0;
    uint8_t Treadmill = 0;      ///< this and the next: 0 until the farm is loaded
    uint8_t Pen = 0;
    uint8_t Incubators = 0;
    uint8_t Loaded = Loading;    ///< a temporary farm lasts for this visit only
    uint8_t Sakura = 0;

    bool Free() const { return OwnerUserId.IsEmpty(); }
    bool LockedAt(double serverTime) const { return !Free() && serverTime < LockedUntil; }
    bool BeltRuns() const { return !Free() && Treadmill != 0; }
    bool HasSakura() const { return !Free() && Sakura != 0; }
    bool IsSakuraSlot(int slot) const { return slot == 0 && HasSakura(); }

    bool operator==(const PlotNet&) const = default;
};
static_assert(sizeof(PlotNet) == 120);

/// A farm's place for one egg.
struct IncubatorNet
{
    static constexpr uint16_t None = Wire::NoSpecies;

    uint16_t Species = None;
    uint8_t Rarity = 0;
    uint8_t Biome = 0;    ///< where the egg came from
    double ReadyAt = 0.0;
    uint8_t Taken = 0;    ///< a thief is carrying it away
    uint8_t Kind = 0;
    uint8_t Infested = 0;
    uint8_t Luminous = 0;

    bool HasEgg() const { return Species != None; }
    bool ReadyBy(double serverTime) const { return HasEgg() && Taken == 0 && serverTime >= ReadyAt; }
    EggKind EggKindOf() const { return Wire::KindOf<EggKind>(Kind, EggKindCount); }
    bool IsMonster() const { return Is(EggKind::Monster); }
    bool IsRift() const { return Is(EggKind::Rift); }
    bool IsSecret() const { return Is(EggKind::Secret); }
    bool IsInfested() const { return HasEgg() && Infested != 0; }
    bool IsLuminous() const { return HasEgg() && Luminous != 0; }

    bool operator==(const IncubatorNet&) const = default;

private:
    bool Is(EggKind kind) const { return HasEgg() && EggKindOf() == kind; }
};
static_assert(sizeof(IncubatorNet) == 24);

/// A crystal of the great bloom.
struct CrystalNet
{
    int16_t X = 0, Z = 0;    ///< decimetres
    uint8_t Taken = 0;

    Vec3 Position() const { return Wire::FromDm(X, Z); }
    bool Here() const { return Taken == 0; }

    bool operator==(const CrystalNet&) const = default;
};
static_assert(sizeof(CrystalNet) == 6);

/// A pet in a farm's pen.
struct PenPetNet
{
    static constexpr uint16_t None = Wire::NoSpecies;

    int32_t Id = 0;           ///< within its owner's farm
    uint16_t Species = None;
    uint8_t Mutation = 0;
    uint8_t Size = 0;         ///< percent
    uint8_t Star = 0;

    bool HasPet() const { return Species != None; }
    float SizeFactor() const { return static_cast<float>(Size) / 100.0f; }

    bool operator==(const PenPetNet&) const = default;
};
static_assert(sizeof(PenPetNet) == 12);

struct TrapNet
{
    int16_t X = 0, Z = 0;    ///< decimetres
    uint64_t Owner = 0;      ///< player who laid it
    double Until = 0.0;

    Vec3 Position() const { return Wire::FromDm(X, Z); }

    bool operator==(const TrapNet&) const = default;
};
static_assert(sizeof(TrapNet) == 24);

}
