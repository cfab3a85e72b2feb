#pragma once

#include <array>
#include <string_view>

namespace Zuvo::Games::Creative
{

/// What players can do in the building game.
inline constexpr std::array<std::string_view, 13> InputActions = {"Move",   "Look", "Jump", "Sprint", "Interact", "UseItem",   "AltUse",
                                                                  "Rotate", "Undo", "Redo", "Cycle",  "Chat",     "PushToTalk"};

}
