#include "platform/avatar/PixelSkin.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace Zuvo::Platform
{

namespace
{

/// Halves go to the even neighbour.
uint8_t ToChannel(float v)
{
    return static_cast<uint8_t>(std::clamp<long>(std::lrint(v), 0, 255));
}

}

void SkinFace::Texels(int x, int y, int w, int h, Color32 color) const
{
    color.A = 255;
    const int left = std::max(x, 0), right = std::min(x + w, W);
    for (int row = std::max(y, 0); row < std::min(y + h, H) && left < right; ++row)
        std::fill_n(&Skin->At(X + left, Y + row), right - left, color);
}

void SkinFace::Rect(float x, float y, float w, float h, Color32 color) const
{
    const auto texels = [](float units) { return RoundToInt(units * PixelSkin::Px); };
    Texels(texels(x), texels(y), texels(w), texels(h), color);
}

void SkinFace::Shade(float bottom, float noise, int seed) const
{
    for (int row = 0; row < H; ++row)
    {
        const float light = H < 2 ? 1.0f : 1.0f - bottom * static_cast<float>(row) / static_cast<float>(H - 1);
        Color32* texel = &Skin->At(X, Y + row);
        for (int column = 0; column < W; ++column, ++texel)
        {
            const float k = light * (1.0f + noise * PixelSkin::Hash(X + column, Y + row, seed));
            *texel = {ToChannel(k * texel->R), ToChannel(k * texel->G), ToChannel(k * texel->B)};
        }
    }
}

void BoxUv::Fill(Color32 color) const
{
    for (const SkinFace& face : {Front, Back, Left, Right, Top, Bottom})
        face.Fill(color);
}

void BoxUv::Shade(float bottom, float noise, int seed) const
{
    for (const SkinFace& face : {Front, Back, Left, Right, Bottom})
        face.Shade(bottom, noise, seed);
    Top.Shade(bottom * 0.5f, noise, seed);
}

SkinFace PixelSkin::Alloc(int w, int h)
{
    if (_shelfX + w > Size)
    {
        _shelfY += _shelfH + Gutter;
        _shelfX = 0;
        _shelfH = 0;
    }
    if (_shelfY + h > Size)
        throw std::runtime_error("The skin texture is full.");
    const SkinFace face{this, _shelfX, _shelfY, w, h};
    _shelfX += w + Gutter;
    _shelfH = std::max(_shelfH, h);
    return face;
}

BoxUv PixelSkin::Box(float width, float height, float depth)
{
    const auto texels = [](float units) { return std::max(1, static_cast<int>(std::ceil(units * Px))); };
    const int w = texels(width), h = texels(height), d = texels(depth);
    const SkinFace all = Alloc(2 * (w + d), h + d);
    const auto face = [&](int x, int y, int faceWidth, int faceHeight)
    { return SkinFace{this, all.X + x, all.Y + y, faceWidth, faceHeight}; };
    return {.Front = face(d, d, w, h),
            .Back = face(2 * d + w, d, w, h),
            .Left = face(d + w, d, d, h),
            .Right = face(0, d, d, h),
            .Top = face(d, 0, w, d),
            .Bottom = face(d + w, 0, w, d)};
}

BoxUv PixelSkin::Solid()
{
    const SkinFace face = Alloc(2, 2);
    return {face, face, face, face, face, face};
}

std::shared_ptr<Texture> PixelSkin::ToTexture()
{
    // Not released: that would upload it now, though many a figure is built before anybody sees it.
    return MakeTexture("AvatarSkin", std::move(_picture), {.Filter = TextureFilter::Point, .Wrap = TextureWrap::Clamp, .Mips = true});
}

float PixelSkin::Hash(int x, int y, int seed)
{
    uint32_t h = static_cast<uint32_t>(x) * 374761393u + static_cast<uint32_t>(y) * 668265263u + static_cast<uint32_t>(seed) * 1274126177u;
    h ^= h >> 13;
    h *= 1274126177u;
    return static_cast<float>((h & 0xFFFF) ^ (h >> 16)) / 32767.5f - 1.0f;
}

}
