#pragma once

#include <span>

#include "base/Color.h"
#include "games/gloamforge/logic/rules/MobKind.h"
#include "games/gloamforge/logic/stage/CraftEvent.h"

// How players hear of what happens on a stage: one row for each thing to say, to hear or to feel.
namespace Zuvo::Games::Gloamforge
{

/// Which players an event is told to, by whom it is about.
enum class Audience : uint8_t
{
    All,
    Mine,      ///< Events about the player at this device.
    Others     ///< Events about other players.
};

struct Notice
{
    Logic::CraftEventKind Kind;
    Audience For;
    /// {0} is the event's number; for others the player's name, and {1} the number.
    const char* Key;
    bool IsBad = false;
    float Seconds = 3.5f;
    double Every = 0.0;                       ///< Not again for this many seconds.
    std::optional<Logic::MobKind> Names{};    ///< {0} is this creature.
    bool (Logic::EventDetail::*Only)() const = nullptr;    ///< Only of events that answer yes.
};

/// A sound for others is heard of events that nobody caused, too.
struct Cue
{
    Logic::CraftEventKind Kind;
    Audience For;
    const char* Sound;
    enum Way : uint8_t { There, Flat, Stinger } How;
    float Volume;
    float From = 1.0f, To = 1.0f;            ///< Pitch.
};

struct Jolt
{
    Logic::CraftEventKind Kind;
    float Pain = 0.0f, MostPain = 0.0f;      ///< Red at the edges: how much is added, and the most it may reach.
    std::optional<Color> Flash{};
    float Strength = 0.0f;
    float ShakeSeconds = 0.0f, ShakeMeters = 0.0f;
    bool Buzzes = false;
    double Every = 0.0;                      ///< Not again for this many seconds.
};

namespace CraftReactions
{

std::span<const Notice> Notices();
std::span<const Cue> Cues();
/// On the player at this device.
std::span<const Jolt> Jolts();

}

}
