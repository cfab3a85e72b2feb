/*
 * Hands out a texel for each distinct colour in order of first use and answers with its place, so
 * that shapes can share one texture. Once the picture is full, a new colour borrows the texel
 * nearest to it in RGB.
 */
#include "platform/avatar/AvatarPalette.h"

#include <algorithm>
#include <limits>

namespace Zuvo::Platform
{

Vec2 AvatarPalette::Uv(const Color& color)
{
    const Color32 wanted = color.WithAlpha(1.0f);
    const auto used = _picture.Pixels.begin() + _used;
    auto index = static_cast<int>(std::find(_picture.Pixels.begin(), used, wanted) - _picture.Pixels.begin());
    // A full palette must be tested first: `_used` is then 64 as well, and the other branch would
    // write past the last pixel.
    if (index == Side * Side)
        index = Closest(wanted);
    else if (index == _used)
        _picture.Pixels[static_cast<size_t>(_used++)] = wanted;
    // Half a texel more hits the middle: index 10 gives (2.5, 1.5) / 8.
    return (Vec2(index % Side, index / Side) + 0.5f) / static_cast<float>(Side);
}

int AvatarPalette::Closest(Color32 color) const
{
    int closest = 0, least = std::numeric_limits<int>::max();
    for (int i = 0; i < _used; ++i)
    {
        const Color32 other = _picture.Pixels[static_cast<size_t>(i)];
        const int r = other.R - color.R, g = other.G - color.G, b = other.B - color.B, apart = r * r + g * g + b * b;
        if (apart < least)
        {
            least = apart;
            closest = i;
        }
    }
    return closest;
}

std::shared_ptr<Texture> AvatarPalette::ToTexture() const
{
    auto texture = MakeTexture("AvatarPalette", _picture, {.Filter = TextureFilter::Point, .Wrap = TextureWrap::Clamp});
    texture->Release();
    return texture;
}

}
