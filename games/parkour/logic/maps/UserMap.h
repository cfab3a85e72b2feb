#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace Zuvo::Games::Parkour::Logic
{

namespace PartKind
{

// Boxes to stand on
inline constexpr std::string_view Platform = "platform", Mover = "mover", Blinker = "blinker";
inline constexpr std::string_view Sweeper = "sweeper";
// Markers
inline constexpr std::string_view Spawn = "spawn", Checkpoint = "checkpoint", Finish = "finish";

inline constexpr std::array All{Platform, Mover, Blinker, Sweeper, Spawn, Checkpoint, Finish};

constexpr bool IsSolid(std::string_view kind) { return kind == Platform || kind == Mover || kind == Blinker; }

}

/// One thing that a player has placed. Which numbers count depends on its kind.
struct MapPart
{
    std::string T;                               ///< Its kind: one of PartKind::All.
    float X = 0.0f, Y = 0.0f, Z = 0.0f;          ///< Centre of a box, foot of a marker, floor under a sweeper.

    // Boxes
    float W = 0.0f, H = 0.0f, D = 0.0f;
    int R = 0;                                   ///< Quarter turns. Odd ones swap width and depth.
    // Movers: from their place to the far end of their way
    float Dx = 0.0f, Dy = 0.0f, Dz = 0.0f;
    // Movers and blinkers
    float Period = 0.0f;                         ///< Seconds for there and back, or for on and off.
    float On = 0.0f;                             ///< The share of it in which a blinker carries.
    // Sweepers
    float Len = 0.0f;
    float Speed = 0.0f;                          ///< Degrees a second; negative turns the other way.

    bool operator==(const MapPart&) const = default;
};

/// A parkour level as players build and keep it. It may break any rule: ask UserMapRules::Check.
struct UserMap
{
    int V = 1;                                   ///< The format's version.
    std::string Name;
    std::vector<MapPart> Parts;                  ///< Checkpoints count in this order.

    bool operator==(const UserMap&) const = default;
};

}
