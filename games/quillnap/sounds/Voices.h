#pragma once

#include <optional>
#include <string_view>

#include "games/quillnap/session/EggRunner.h"

/// The creatures' voices. The ids last as long as the program.
namespace Zuvo::Games::Quillnap::Voices
{

/// A guardian's cry when it wakes. The hill's guardian has two: it speaks as the side it is on.
std::string_view AlertOf(int biome, const EggRunner& room);
std::string_view IdleOf(int biome, const EggRunner& room);
/// A little above the ground under a guardian; none for a number that no guardian has.
std::optional<Vec3> MouthOf(int biome, const EggRunner& room);

/// One of Dr Whisk's lines.
std::string_view WhiskBabble();

}
