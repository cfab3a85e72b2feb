#pragma once

#include "engine/graphics/Texture.h"
#include "platform/ui/Ui.h"

/// What lies over the player's whole view: darkness, frost, pain. Presses go through it.
namespace Zuvo::Platform::Veil
{

/// Hidden until it gets some strength. Without a picture only the background shows.
Element& Add(Element& hud, const std::shared_ptr<Texture>& picture, const Color& tint, const Color& background = Clear);
/// 0 to 1.
void SetStrength(Element& veil, float strength);

/// Clear in the middle, white toward the corners: to be tinted. Every game shares one.
const std::shared_ptr<Texture>& Edge();

}
