#pragma once

#include "engine/graphics/Material.h"

/// The surfaces that worlds built in code are painted with. `Lit` and `Glow` are shared by everything of that colour, which
/// keeps draw calls few: never change one, colour a single renderer instead. Those made by `New...` belong to the caller.
namespace Zuvo::Platform::ZuvoMaterials
{

/// Takes light and shadow.
const std::shared_ptr<Material>& Lit(const Color& color, float smoothness = 0.15f);
/// Shines in its own colour, also at night.
const std::shared_ptr<Material>& Glow(const Color& color);

std::shared_ptr<Material> NewLitTextured(std::shared_ptr<Texture> texture, float smoothness = 0.15f);
std::shared_ptr<Material> NewUnlitTextured(std::shared_ptr<Texture> texture);
/// Lies over what is behind it, by the colour's alpha.
std::shared_ptr<Material> NewFade(std::shared_ptr<Texture> texture, const Color& color = White);

}
