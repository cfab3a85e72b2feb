#pragma once

#include <string_view>

#include "app/Names.h"
#include "engine/graphics/Picture.h"

namespace Zuvo::Shell
{

/// A hill in the night with the game's sign before the moon, 16:9. The upper corners stay calm, for badges.
Picture PaintGameSign(std::string_view gameId, const Color& accent);

}
