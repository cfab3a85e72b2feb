#pragma once

#include <cstdint>

namespace Zuvo::Games::Scp
{

/// What a player can ask the match for. None names a target: the match knows what is in reach.
enum class ScpRequest : uint8_t
{
    // On or off
    Flashlight,
    NightVision,
    Phone,
    Spray,
    // Once
    Blink,
    Scream,
    Acid,
    Hide,
    Seal,
    Smash,
    PlaceLed,
    Answer,
    Chalk,
    Flare
};

}
