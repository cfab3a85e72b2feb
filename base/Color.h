#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "base/Math.h"

namespace Zuvo
{

/// A colour as it is stored and drawn: gamma values in 0..1, #RRGGBB ÷ 255.
struct Color
{
    float R = 0.0f, G = 0.0f, B = 0.0f, A = 1.0f;

    constexpr Color() = default;
    constexpr Color(float r, float g, float b, float a = 1.0f) : R(r), G(g), B(b), A(a) {}
    constexpr bool operator==(const Color&) const = default;

    /// From 0xRRGGBB, for tables: Color::Hex(0xFFC857).
    static constexpr Color Hex(uint32_t rgb, float a = 1.0f)
    {
        return {((rgb >> 16) & 255) / 255.0f, ((rgb >> 8) & 255) / 255.0f, (rgb & 255) / 255.0f, a};
    }
    /// From "#RGB", "#RRGGBB" or "#RRGGBBAA"; none for anything else.
    static std::optional<Color> Parse(std::string_view text);
    /// Hue, saturation and value in 0..1.
    static Color Hsv(float hue, float saturation, float value);
    /// Hue, saturation and value of this colour in x, y and z.
    Vec3 ToHsv() const;

    constexpr Color WithAlpha(float a) const { return {R, G, B, a}; }
    Vec4 ToVec4() const { return {R, G, B, A}; }
};

inline constexpr Color White{1.0f, 1.0f, 1.0f};
inline constexpr Color Black{0.0f, 0.0f, 0.0f};
inline constexpr Color Clear{0.0f, 0.0f, 0.0f, 0.0f};

/// All four channels, alpha too.
constexpr Color operator*(const Color& c, float f) { return {c.R * f, c.G * f, c.B * f, c.A * f}; }
constexpr Color operator*(const Color& a, const Color& b) { return {a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A}; }
constexpr Color operator+(const Color& a, const Color& b) { return {a.R + b.R, a.G + b.G, a.B + b.B, a.A + b.A}; }
constexpr Color Lerp(const Color& a, const Color& b, float t)
{
    t = Clamp01(t);
    return {a.R + (b.R - a.R) * t, a.G + (b.G - a.G) * t, a.B + (b.B - a.B) * t, a.A + (b.A - a.A) * t};
}

/// A texel: red in the lowest byte of the packed value, 0xAABBGGRR.
struct Color32
{
    uint8_t R = 0, G = 0, B = 0, A = 255;

    constexpr Color32() = default;
    constexpr Color32(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) : R(r), G(g), B(b), A(a) {}
    /// Clamped, times 255, halves to the even byte.
    Color32(const Color& c);
    constexpr bool operator==(const Color32&) const = default;

    constexpr uint32_t Packed() const { return uint32_t(R) | uint32_t(G) << 8 | uint32_t(B) << 16 | uint32_t(A) << 24; }
    constexpr Color ToColor() const { return {R / 255.0f, G / 255.0f, B / 255.0f, A / 255.0f}; }
};

}
