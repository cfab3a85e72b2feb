#include "base/Color.h"

#include <charconv>

namespace Zuvo
{

std::optional<Color> Color::Parse(std::string_view text)
{
    if (text.empty() || text[0] != '#')
        return std::nullopt;
    text.remove_prefix(1);
    uint32_t value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
    if (error != std::errc() || end != text.data() + text.size())
        return std::nullopt;
    switch (text.size())
    {
    case 3: return Color(((value >> 8) & 15) / 15.0f, ((value >> 4) & 15) / 15.0f, (value & 15) / 15.0f);
    case 6: return Hex(value);
    case 8: return Hex(value >> 8, (value & 255) / 255.0f);
    default: return std::nullopt;
    }
}

Color Color::Hsv(float hue, float saturation, float value)
{
    const auto channel = [&](float shift)
    {
        const float k = Wrap(shift + hue * 6.0f, 6.0f);
        return value - value * saturation * Clamp01(std::min(k, 4.0f - k));
    };
    return {channel(5.0f), channel(3.0f), channel(1.0f)};
}

Vec3 Color::ToHsv() const
{
    const float high = std::max({R, G, B}), range = high - std::min({R, G, B});
    if (range <= 0.0f)
        return {0.0f, 0.0f, high};
    float hue = high == R ? (G - B) / range : high == G ? 2.0f + (B - R) / range : 4.0f + (R - G) / range;
    return {Wrap(hue / 6.0f, 1.0f), range / high, high};
}

Color32::Color32(const Color& c)
    : R(static_cast<uint8_t>(RoundToInt(Clamp01(c.R) * 255.0f))), G(static_cast<uint8_t>(RoundToInt(Clamp01(c.G) * 255.0f))),
      B(static_cast<uint8_t>(RoundToInt(Clamp01(c.B) * 255.0f))), A(static_cast<uint8_t>(RoundToInt(Clamp01(c.A) * 255.0f)))
{
}

}
