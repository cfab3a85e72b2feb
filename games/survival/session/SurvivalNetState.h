#pragma once

#include "engine/net/NetStream.h"
#include "games/survival/logic/camp/Farming.h"
#include "games/survival/logic/creatures/AnimalSpec.h"
#include "games/survival/logic/creatures/CreatureStates.h"
#include "games/survival/logic/creatures/CultSpec.h"
#include "games/survival/logic/forest/ForestScatter.h"
#include "games/survival/logic/forest/ScoutPlan.h"
#include "games/survival/logic/items/Loot.h"
#include "games/survival/logic/mission/Outcomes.h"
#include "games/survival/logic/mission/SurvivalConfig.h"
#include "games/survival/logic/sky/WeatherPlan.h"
#include "games/survival/logic/survivors/Classes.h"
#include "games/survival/logic/survivors/LifeState.h"

// What travels of a mission. Values are rounded before they are compared: what hasn't changed visibly isn't sent. The order and
// width of all members is part of the protocol.
namespace Zuvo::Games::Survival
{

using namespace Logic;

/// Headings travel as a byte: 256 to a full turn.
inline constexpr float YawStep = 360.0f / 256.0f;
inline uint8_t YawByte(float degrees) { return static_cast<uint8_t>(RoundToInt(Wrap(degrees, 360.0f) / YawStep)); }
/// To the centimetre.
inline float Cm(float metres) { return static_cast<float>(RoundToInt(metres * 100.0f)) / 100.0f; }
/// Share of a full bar, so that the last bit of life still shows.
inline uint8_t ShareByte(float value, float full)
{
    return static_cast<uint8_t>(std::clamp(std::ceil(value / full * 255.0f), 0.0f, 255.0f));
}

/// The mission as everybody sees it. Ten times a second.
struct MissionNetState
{
    double Elapsed = 0;
    FogState Fog = FogState::Clear;
    float FogDensity = 0;
    FogLevel FogTarget = FogLevel::None;
    float FireFill = 0;
    uint16_t FireLeft = 0;     ///< seconds, an hour at most
    bool FireShort = false;    ///< It will be out before dawn.
    uint8_t RadioMask = 0;     ///< antenna, battery, tuner
    float InstallProgress = 0, TransmitProgress = 0;    ///< seconds of work
    bool Transmitted = false;
    MissionOutcome Outcome = MissionOutcome::Running;
    DefeatReason Defeat = DefeatReason::None;
    int16_t Wood = 0, Scrap = 0, Cloth = 0, Food = 0, FuelCans = 0, Coal = 0, BunnyPelts = 0, WolfPelts = 0, AlphaPelts = 0, BearPelts = 0;
    uint8_t BenchLevel = 0;
    bool PeddlerHere = false;
    uint8_t BedMask = 0;
    uint8_t Clues = 0;
    int16_t ScoutNights = 0;
    WeatherKind Weather = WeatherKind::Clear;
    Logic::Difficulty Difficulty = Logic::Difficulty::Normal;

    /// Count of an item in the camp's store; 0 for what it doesn't keep.
    int StockOf(ItemId item) const;

    void Serialize(NetStream& s)
    {
        s.Fields(Elapsed, Fog, FogDensity, FogTarget, FireFill, FireLeft, FireShort, RadioMask, InstallProgress, TransmitProgress, Transmitted,
                 Outcome, Defeat, Wood, Scrap, Cloth, Food, FuelCans, Coal, BunnyPelts, WolfPelts, AlphaPelts, BearPelts, BenchLevel, PeddlerHere,
                 BedMask, Clues, ScoutNights, Weather, Difficulty);
    }
    bool operator==(const MissionNetState&) const = default;
};

/// A survivor's body.
struct SurvivorNetState
{
    float Health = 0, Stamina = 0, Hunger = 0;
    LifeState Life = LifeState::Alive;
    float BleedOut = 0;
    float ReviveProgress = 0;
    ClassId Class = ClassId::None;
    uint8_t ClassLevel = 0;
    bool LanternLit = false;
    uint8_t NightsSurvived = 0;
    uint8_t Gems = 0;
    uint8_t Fishing = 0;    ///< pond + 1, or 0
    bool Biting = false;
    uint8_t Warmth = 0;
    uint8_t Slow = 0;       ///< per cent that cold and wind take from its pace

    ClassKit Kit() const { return {Class, ClassLevel}; }
    int FishingPond() const { return Fishing - 1; }
    /// Hunger and cold take less at a time than any blow.
    bool WasStruckSince(const SurvivorNetState& before) const { return Health <= before.Health - 3; }

    void Serialize(NetStream& s)
    {
        s.Fields(Health, Stamina, Hunger, Life, BleedOut, ReviveProgress, Class, ClassLevel, LanternLit, NightsSurvived, Gems, Fishing, Biting,
                 Warmth, Slow);
    }
    bool operator==(const SurvivorNetState&) const = default;
};

struct NodeNetState
{
    int16_t NodeId = 0;
    uint8_t Remaining = 0;    ///< harvests; 0 when there is nothing to take now
    ItemId Loot = ItemId::None;
    NodeKind Kind = NodeKind::Tree;
    ChestTier Tier = ChestTier::Wooden;
    bool Absent = false;

    bool operator==(const NodeNetState&) const = default;
};
static_assert(sizeof(NodeNetState) == 8);

struct BarricadeNetState
{
    uint8_t SocketId = 0;
    bool Built = false;
    int16_t Health = 0;

    bool operator==(const BarricadeNetState&) const = default;
};
static_assert(sizeof(BarricadeNetState) == 4);

struct TrapNetState
{
    int16_t Id = 0;
    float X = 0, Z = 0;
    bool Armed = false;

    bool operator==(const TrapNetState&) const = default;
};
static_assert(sizeof(TrapNetState) == 16);

/// An item on the ground.
struct GroundNetState
{
    int16_t Id = 0;
    ItemId Item = ItemId::None;
    float X = 0, Z = 0;

    bool operator==(const GroundNetState&) const = default;
};
static_assert(sizeof(GroundNetState) == 12);

struct PlotNetState
{
    uint8_t Id = 0;
    bool Built = false;
    CropKind Crop = CropKind::None;
    uint8_t Growth = 0;    ///< of 255
    bool Watered = false;

    bool Ripe() const { return Crop != CropKind::None && Growth == 255; }
    bool operator==(const PlotNetState&) const = default;
};
static_assert(sizeof(PlotNetState) == 5);

struct AnimalNetState
{
    int16_t Id = 0;
    AnimalKind Kind = AnimalKind::None;
    AnimalState State = AnimalState::Idle;
    float X = 0, Z = 0;
    uint8_t Yaw = 0;
    uint8_t Health = 0;    ///< of 255
    uint8_t Bites = 0;     ///< Keeps counting: each step is a bite to show.
    bool Gone = false;

    float YawDegrees() const { return Yaw * YawStep; }
    bool operator==(const AnimalNetState&) const = default;
};
static_assert(sizeof(AnimalNetState) == 16);

struct ScoutNetState
{
    uint8_t Index = 0;
    ScoutState State = ScoutState::Lost;
    bool Unlocked = false;    ///< its den
    int8_t Bed = -1;
    float X = 0, Z = 0;
    uint8_t Yaw = 0;
    int16_t Leader = 0;       ///< survivor, or 0

    bool AtCamp() const { return State == ScoutState::WaitingForBed || State == ScoutState::Rescued; }
    float YawDegrees() const { return Yaw * YawStep; }
    bool operator==(const ScoutNetState&) const = default;
};
static_assert(sizeof(ScoutNetState) == 16);

struct CultNetState
{
    int16_t Id = 0;
    CultKind Kind = CultKind::None;
    CultState State = CultState::Idle;
    float X = 0, Z = 0;
    uint8_t Yaw = 0;
    uint8_t Health = 0;    ///< of 255
    uint8_t Swings = 0;    ///< Keeps counting, as bites do.
    bool Raider = false;
    bool Gone = false;

    float YawDegrees() const { return Yaw * YawStep; }
    bool operator==(const CultNetState&) const = default;
};
static_assert(sizeof(CultNetState) == 20);

/// A cultist's throw. It never changes: whoever sees it flies it.
struct OrbNetState
{
    int16_t Id = 0;
    float FromX = 0, FromZ = 0, ToX = 0, ToZ = 0;
    float Speed = 0;

    bool operator==(const OrbNetState&) const = default;
};
static_assert(sizeof(OrbNetState) == 24);

/// The nightwalker.
struct WalkerNetState
{
    float X = 0, Z = 0;
    uint8_t Yaw = 0;
    NightwalkerState State = NightwalkerState::Gone;
    int16_t Quarry = 0;    ///< survivor, or 0

    float YawDegrees() const { return Yaw * YawStep; }
    bool operator==(const WalkerNetState&) const = default;
};
static_assert(sizeof(WalkerNetState) == 12);

struct InventorySlotNet
{
    ItemId Item = ItemId::None;
    uint8_t Count = 0;

    bool operator==(const InventorySlotNet&) const = default;
};
static_assert(sizeof(InventorySlotNet) == 2);

enum class InteractKind : uint8_t
{
    None, Node, Workbench, Fire, Radio, Barricade, Survivor, Stash, Ground, Grinder, Peddler, Scout, Bed, Pond, Plot,
};

/// What a survivor works on, or wants to.
struct InteractTarget
{
    InteractKind Kind = InteractKind::None;
    int32_t Id = 0;    ///< Which of its kind; nothing where there is only one.

    explicit operator bool() const { return Kind != InteractKind::None; }
    bool operator==(const InteractTarget&) const = default;
};
static_assert(sizeof(InteractTarget) == 8);

enum class PingKind : uint8_t { Help, FollowMe, ResourcesHere, ComeBack, Ready, Danger };

/// What somebody wants of a lost scout.
enum class ScoutAsk : uint8_t { Unlock, Follow, Wait };

}
