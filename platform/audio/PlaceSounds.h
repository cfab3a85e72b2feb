#pragma once

#include <optional>
#include <string_view>

#include "platform/audio/Synth.h"

namespace Zuvo::Platform::PlaceSounds
{

/// The sound of an indoor place or of the weather, `seconds` long; none for any other place. The name comes
/// without "amb.".
std::optional<Sound> Ambience(std::string_view place, float seconds);

}
