#pragma once

#include <optional>

#include "games/parkour/logic/maps/UserMap.h"

/// What a player's level may be. Editor, backend, server and clients all ask here. Lengths are metres.
namespace Zuvo::Games::Parkour::Logic::UserMapRules
{

inline constexpr int Version = 1;
inline constexpr int MaxParts = 120;
inline constexpr int MaxCheckpoints = 8;
inline constexpr int MinNameLength = 3, MaxNameLength = 32;    ///< UTF-16 units.
inline constexpr size_t MaxJsonBytes = 32768;

inline constexpr float MinX = -40.0f, MaxX = 40.0f;
inline constexpr float MinY = 0.0f, MaxY = 60.0f;
inline constexpr float MinZ = -10.0f, MaxZ = 220.0f;
inline constexpr float Grid = 0.5f;
inline constexpr float MinSize = 1.0f, MaxSize = 20.0f;
inline constexpr float MinHeight = 0.5f, MaxHeight = 2.0f;

inline constexpr float MaxMoverDistance = 12.0f;
inline constexpr float MinPeriod = 2.0f, MaxPeriod = 10.0f;
inline constexpr float MaxMoverSpeed = 9.0f;                   ///< At its fastest, in the middle of the way.
inline constexpr float MinBlinkPeriod = 1.5f, MaxBlinkPeriod = 8.0f;
inline constexpr float MinOn = 0.3f, MaxOn = 0.9f;
inline constexpr float MinArm = 2.0f, MaxArm = 6.0f;
inline constexpr float MinTurn = 10.0f, MaxTurn = 150.0f;      ///< Degrees a second.

/// What is wrong with a map. The code is the second half of the text "level.invalid.…".
struct Problem
{
    std::string_view Code;
    int Part = -1;    ///< Its place in the list; −1 for a fault of the whole map.

    bool operator==(const Problem&) const = default;
};

/// The first fault; none for a map that can be played.
std::optional<Problem> Check(const UserMap& map);
/// The small course that a new level begins as.
UserMap Starter(std::string name);

bool OnGrid(float v);
/// Never true for NaN.
constexpr bool InRange(float v, float lo, float hi) { return lo <= v && v <= hi; }

}
