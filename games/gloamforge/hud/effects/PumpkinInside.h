#pragma once

#include <memory>

#include "engine/graphics/Texture.h"

namespace Zuvo::Games::Gloamforge
{

/// The inside of a carved pumpkin over the whole screen, with two holes to look through. Made when first asked for and then shared.
const std::shared_ptr<Texture>& PumpkinInside();

}
