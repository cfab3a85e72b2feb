#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "games/scp/logic/AnomalyKind.h"

namespace Zuvo::Games::Scp::Logic
{

enum class ObjectClass : uint8_t
{
    Safe,
    Euclid,
    Keter,
};

/// What players can do in a game besides walking and the flashlight. The values travel to clients.
enum class ScpTools : uint16_t
{
    None = 0,
    Blink = 1,
    NightVision = 2,
    Extinguisher = 4,
    Cure = 8,
    Specs = 16,
    Scream = 32,
    Acid = 64,
    Tracker = 128,
    Smash = 256,
    Hide = 512,
    Case = 1024,
    Leds = 2048,
    Phone = 4096,
    Answer = 8192,
    Chalk = 16384,
    Flare = 32768,
};
constexpr ScpTools operator|(ScpTools a, ScpTools b) { return ScpTools(uint16_t(a) | uint16_t(b)); }
constexpr ScpTools operator&(ScpTools a, ScpTools b) { return ScpTools(uint16_t(a) & uint16_t(b)); }

/// One small game: an anomaly, the tools against it and its stages.
struct ScpGame
{
    std::string_view Id;        ///< "scp173"
    std::string_view Number;    ///< "173", with its leading zeros
    AnomalyKind Kind = AnomalyKind::None;
    ObjectClass Class = ObjectClass::Safe;
    ScpTools Tools = ScpTools::None;
    std::string_view ArticleTitle;    ///< of the story that the game adapts
    std::string_view Author;
    std::string_view Source;
    int Stages = 30;
    int Index = 0;    ///< its place in `ScpGames::All`; travels to clients

    /// Whether the game has any of these tools.
    constexpr bool Offers(ScpTools tools) const { return (Tools & tools) != ScpTools::None; }
    /// "scp173.stage."
    std::string MapPrefix() const;
    /// "scp173.stage.7"; stages beyond the first or last give that one.
    std::string MapIdFor(int stage) const;
    /// The stage that a map id names, 0 when it isn't one of this game's. Only the exact form of `MapIdFor` counts.
    int StageOfMap(std::string_view mapId) const;
};

namespace ScpGames
{

/// Credits an article whose authors are told only on its own page.
inline constexpr std::string_view Contributors = "its contributors";

inline constexpr int StageCount = 30;
inline constexpr int Protocol = 20;

/// Clients rebuild sites from a game's place in this table: new games go to the end.
extern const std::array<ScpGame, 31> All;

/// Null when there is none.
const ScpGame* Find(std::string_view gameId);
const ScpGame* At(int index);

}

}
