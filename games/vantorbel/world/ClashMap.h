#pragma once

#include <array>
#include <string_view>

#include "games/vantorbel/logic/ClashArenas.h"

namespace Zuvo::Games::Vantorbel
{

using namespace Logic;

/// What worlds add to the rules' arenas.
namespace ClashMap
{

inline constexpr std::array<Color, 2> TeamColor{Color(0.91f, 0.64f, 0.24f), Color(0.31f, 0.7f, 0.79f)};
inline constexpr Vec3 BarrierSize{2.4f, 1.6f, 0.5f};    ///< Length, height and thickness in metres.

/// The graveyard for an unknown id, which the log tells.
const ClashArena& Select(std::string_view mapId);

}

}
