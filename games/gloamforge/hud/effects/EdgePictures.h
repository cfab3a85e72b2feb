#pragma once

#include <memory>

#include "engine/graphics/Texture.h"

/// What lies over the whole screen. Made when first asked for and then shared.
namespace Zuvo::Games::Gloamforge::EdgePictures
{

/// Clear in the middle, white toward the corners: to be tinted.
const std::shared_ptr<Texture>& Vignette();
/// The inside of a carved pumpkin, with two holes to look through.
const std::shared_ptr<Texture>& PumpkinInside();

}
