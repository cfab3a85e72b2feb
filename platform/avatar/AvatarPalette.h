#pragma once

#include <memory>

#include "engine/graphics/Texture.h"

namespace Zuvo::Platform
{

/// The flat colours of a figure's smooth shapes, in one small texture. Beyond 64 the nearest one serves.
class AvatarPalette
{
public:
    static constexpr int Side = 8;

    AvatarPalette() : _picture(Side, Side) {}

    /// Where that colour stands on the texture. Alpha doesn't count.
    Vec2 Uv(const Color& color);
    std::shared_ptr<Texture> ToTexture() const;

private:
    int Closest(Color32 color) const;

    Picture _picture;
    int _used = 0;
};

}
