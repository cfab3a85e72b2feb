#pragma once

#include <string_view>
#include <vector>

#include "platform/audio/Music.h"

namespace Zuvo::Platform::MusicStyles
{

// Seeds of the style "quillnap" that have music of their own. Add the zone to the first, or to the last for its shadow side.
inline constexpr int QuillnapSeed = 930000;
inline constexpr int QuillnapHollowSeed = 930101;
inline constexpr int QuillnapShadowSeed = 930200;

/// The song that a seed picks within a style: the same one every time. An unknown style throws.
Platform::Song Song(std::string_view style, int seed);
bool Has(std::string_view style);
const std::vector<std::string_view>& Names();

}
