#pragma once

#include <optional>
#include <string_view>

#include "platform/audio/Synth.h"

namespace Zuvo::Platform::PlaceSounds
{

/// What an indoor place or the weather sounds like, for that long; none for a place that isn't one of these. The name comes
/// without "amb.".
std::optional<Sound> Ambience(std::string_view place, float seconds);

}
