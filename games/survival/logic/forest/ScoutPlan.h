#pragma once

#include <array>
#include <string_view>

#include "base/Math.h"
#include "games/survival/logic/creatures/AnimalSpec.h"

namespace Zuvo::Games::Survival::Logic
{

/// Travels.
enum class ScoutState : uint8_t { Lost, Following, WaitingForBed, Rescued };

/// One lost scout as the mission knows it.
struct Scout
{
    int Index = 0;
    ScoutState State = ScoutState::Lost;
    int Leader = 0;           ///< survivor that it follows, or 0
    bool Unlocked = false;    ///< its den
    int Bed = -1;             ///< of `ScoutPlan::BedSpots`, or -1

    bool AtCamp() const { return State == ScoutState::WaitingForBed || State == ScoutState::Rescued; }
};

/// Where a scout waits. Its keepsake lies on the way there.
struct ScoutDen
{
    int Scout;
    Vec3 Center;
    float Yaw;    ///< degrees, toward the camp
    Vec3 Door;
    AnimalKind Guard;
    bool Locked;
    Vec3 Keepsake;
    ItemId KeepsakeItem;
};

/// Four scouts got lost in the forest.
namespace ScoutPlan
{

inline constexpr int Count = 4;
// Metres
inline constexpr float DenSize = 3.4f, DenHeight = 3, DoorWidth = 1.6f;
inline constexpr float ArriveRadius = 8;    ///< of the camp's centre: there a scout has arrived
inline constexpr float LoseLeader = 40;     ///< Farther away it gives up following.

inline constexpr std::string_view Names[Count] = {"arman", "niloofar", "kian", "taraneh"};
inline constexpr std::string_view Colors[Count] = {"#D64545", "#3D7DD8", "#3FA65A", "#E8C33A"};
inline constexpr ItemId Keepsakes[Count] = {ItemId::Kite, ItemId::Harmonica, ItemId::ToyBoat, ItemId::StarChart};
inline constexpr std::array<Vec3, 4> BedSpots{{{-3.2f, 0, 6.8f}, {3.2f, 0, 6.8f}, {-5.6f, 0, 7.6f}, {5.6f, 0, 7.6f}}};
inline constexpr int AllScouts = (1 << Count) - 1, AllBeds = (1 << BedSpots.size()) - 1;    ///< as bits

std::array<ScoutDen, Count> For(uint64_t seed);

}

namespace ForestLayout
{
std::array<Vec3, ScoutPlan::Count> DenCenters(uint64_t seed);
}

}
