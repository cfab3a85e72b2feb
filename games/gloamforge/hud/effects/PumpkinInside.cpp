#include "games/gloamforge/hud/effects/PumpkinInside.h"

#include <algorithm>

namespace Zuvo::Games::Gloamforge
{

namespace
{

constexpr float Wide = 16.0f / 9.0f, Middle = Wide / 2;
constexpr float RoundCorners = 0.03f, RimWidth = 0.014f;

float ToSegment(const Vec2& p, const Vec2& a, const Vec2& b)
{
    const Vec2 way = b - a;
    return glm::distance(p, a + way * Clamp01(glm::dot(p - a, way) / glm::dot(way, way)));
}

/// Negative inside.
float ToTriangle(const Vec2& p, const Vec2& a, const Vec2& b, const Vec2& c)
{
    const auto side = [&p](const Vec2& from, const Vec2& to) { return (to.x - from.x) * (p.y - from.y) - (to.y - from.y) * (p.x - from.x); };
    const float sides[] = {side(a, b), side(b, c), side(c, a)};
    const bool isInside = std::ranges::all_of(sides, [](float s) { return s >= 0; }) || std::ranges::all_of(sides, [](float s) { return s <= 0; });
    const float distance = std::min({ToSegment(p, a, b), ToSegment(p, b, c), ToSegment(p, c, a)});
    return isInside ? -distance : distance;
}

/// x runs to 16/9, y from the top down to 1.
Color PumpkinAt(float x, float y)
{
    const float mirrored = x <= Middle ? x : Wide - x;
    const float hole = ToTriangle({mirrored, y}, {0.58f, 0.14f}, {0.22f, 0.66f}, {0.86f, 0.64f}) - RoundCorners;
    if (hole < 0.0f)
    {
        const float rim = Clamp01(hole / RimWidth + 1.0f);
        return {1.0f, 0.66f, 0.24f, 0.6f * rim * rim};
    }
    const float aside = (x - Middle) / Middle, up = y - 0.5f;
    const float shade = 0.78f + 0.22f * std::cos(12.0f * std::atan(1.3f * aside));
    const float corner = SmoothStep(0.0f, 1.0f, (std::sqrt(4.0f * up * up + aside * aside) / 1.41421f - 0.25f) / 0.75f);
    const float thin = std::exp(-0.5f * (up * up / 0.04f + (x - Middle) * (x - Middle) / 0.01f));
    const Color wall{(0.3f - 0.25f * corner) * shade, (0.11f - 0.09f * corner) * shade, (0.02f - 0.015f * corner) * shade,
                     (1.0f - 0.55f * thin) * (0.86f + 0.12f * corner)};
    return Lerp(wall, {0.95f, 0.47f, 0.09f, 0.92f}, std::exp(-hole / 0.03f));
}

std::shared_ptr<Texture> Make()
{
    constexpr int Width = 320, Height = 180;
    Picture picture(Width, Height);
    for (int y = 0; y < Height; ++y)
        for (int x = 0; x < Width; ++x)
            picture.At(x, y) = PumpkinAt((static_cast<float>(x) + 0.5f) / Width * Wide, 1.0f - (static_cast<float>(y) + 0.5f) / Height);
    return MakeTexture("zuvo-pumpkin-inside", std::move(picture), {.Wrap = TextureWrap::Clamp});
}

}

const std::shared_ptr<Texture>& PumpkinInside()
{
    static const auto texture = Make();
    return texture;
}

}
