/*
 * Paints a cratered grey disc pixel by pixel into a square picture, transparent outside the disc,
 * and turns it into a texture.
 */
#include "games/quillnap/art/dimension/DimensionParts.h"

namespace Zuvo::Games::Quillnap::DimensionModels
{

std::shared_ptr<Texture> MoonTexture(int side)
{
    constexpr struct
    {
        Vec2 At;
        float Radius;
    } Craters[] = {{{0.35f, 0.6f}, 0.16f}, {{0.62f, 0.42f}, 0.12f}, {{0.45f, 0.3f}, 0.08f}, {{0.7f, 0.68f}, 0.07f}, {{0.28f, 0.36f}, 0.06f}};
    Picture picture(side, side);
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x)
        {
            const Vec2 uv = (Vec2(x, y) + 0.5f) / static_cast<float>(side), p = uv * 2.0f - 1.0f;
            const float out = glm::length(p);
            // Peaks at 0.88 + 0.12 = 1, so 255 times it still fits a byte.
            const float light = 0.88f + 0.12f * Clamp01(0.1f * (p.y - p.x) + 1 - out * out);
            float crater = 1;
            for (const auto& [at, radius] : Craters)
                crater = std::min(crater, Lerp(0.8f, 1, glm::distance(uv, at) / radius));
            const auto grey = static_cast<uint8_t>(255 * light * crater);
            // The edge fades over 4 / side in p, which spans 2 across the picture: two pixels at
            // whatever size.
            picture.At(x, y) = {grey, grey, grey, static_cast<uint8_t>(255 * Clamp01((1 - out) * side / 4))};
        }
    return MakeTexture("DimensionMoon", std::move(picture), {.Wrap = TextureWrap::Clamp});
}

}
