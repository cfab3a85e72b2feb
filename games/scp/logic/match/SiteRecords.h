#pragma once

#include <cstdint>
#include <string_view>

#include "base/Math.h"

namespace Zuvo::Games::Scp::Logic
{

/// What can lie in a site. The values travel to clients.
enum class ItemKind : uint8_t
{
    Fuse = 1,
    Battery = 2,
    Extinguisher = 3,
    Cure = 4,
    Case = 5,
    Cupcake = 6,
};

struct SiteItem
{
    int Id = 0;
    ItemKind Kind = ItemKind::Fuse;
    Vec3 Position{};
    bool Seen = false;    ///< some player has spotted it
};

enum class DoorState : uint8_t
{
    Closed,
    Open,
    Broken,
    Locked,
};

/// What a camera of the site is doing. The values travel to clients.
enum class CameraState : uint8_t
{
    Dead,
    Idle,    ///< sweeps
    Watching,
    Off,
};

enum class SiteOutcome : uint8_t
{
    Playing,
    Victory,
    Defeat,
    Aborted,
};

/// The answer to a player's action.
enum class SiteResult : uint8_t
{
    Ok,
    NotNow,
    NoBattery,    ///< or nothing left of what the tool uses up
    TooSoon,
};

/// Something to hear within `Radius` metres, for one step.
struct Noise
{
    Vec3 At{};
    float Radius = 0.0f;
    std::string_view Player;    ///< the `Id` of the player who made it; empty for nobody
    bool Steps = false;         ///< a footstep
};

struct ChalkMark
{
    int Tile = 0;
    uint8_t Dir = 0;    ///< 0: +z, 1: +x, 2: -z, 3: -x
    int Player = 0;     ///< number of the player who drew it
};

struct BurningFlare
{
    Vec3 At{};
    float Until = 0.0f;
    int Player = 0;    ///< number of the player who lit it
};

}
