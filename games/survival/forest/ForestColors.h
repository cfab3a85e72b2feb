/*
 * Holds the forest's colours as compile-time constants and packs a colour into one 24-bit number,
 * for model pieces that store their tint that way.
 */
#pragma once

#include "base/Color.h"

/// What the forest is painted with. Pieces of one colour share a material, which keeps draw calls few: take one of these first.
namespace Zuvo::Games::Survival::ForestColors
{

/// As pieces of models have it.
constexpr uint32_t Rgb(const Color& color)
{
    // Adding a half rounds to the nearest step, as the cast cuts off: a part that comes out as
    // 137.9999 still gives 138. Parts must lie between 0 and 1, since 1.01 would give 258 and run
    // over into the bits of its neighbour.
    const auto byte = [](float part) { return static_cast<uint32_t>(part * 255 + 0.5f); };
    // Red ends up on top and blue at the bottom, so Rust comes back as 0x8A4B2E. Alpha is dropped.
    return byte(color.R) << 16 | byte(color.G) << 8 | byte(color.B);
}

inline constexpr Color Ground = Color::Hex(0x2E3B2F), Path = Color::Hex(0x4A4234);
inline constexpr Color Pine = Color::Hex(0x1F3A33), PineDark = Color::Hex(0x16292A), Bark = Color::Hex(0x3B2C24), DeadBark = Color::Hex(0x5A5048);
inline constexpr Color Stone = Color::Hex(0x5C6266), StoneDark = Color::Hex(0x454A4E);
inline constexpr Color Wood = Color::Hex(0x6B4A31), WoodDark = Color::Hex(0x4E3524), Roof = Color::Hex(0x3D2B2A);
inline constexpr Color Rust = Color::Hex(0x8A4B2E), Metal = Color::Hex(0x7D8288), Canvas = Color::Hex(0xB8A98A), Gold = Color::Hex(0xD9A93A);
inline constexpr Color LogBark = Color::Hex(0x7A5636), LogEnd = Color::Hex(0xC9A77C), Coal = Color::Hex(0x1E1E22);
inline constexpr Color Lantern = Color::Hex(0xFFC857), Flame = Color::Hex(0xFF8A3D), FlameCore = Color::Hex(0xFFD36B), Ember = Color::Hex(0xC2452B);
inline constexpr Color Water = Color::Hex(0x1E3446), Reed = Color::Hex(0x6B7A3A), ReedTop = Color::Hex(0x8A6A3A);
inline constexpr Color Soil = Color::Hex(0x4A3424), SoilWet = Color::Hex(0x2E2018), Leaf = Color::Hex(0x4F8A3A), CarrotTop = Color::Hex(0xE8782A);
inline constexpr Color PumpkinRipe = Color::Hex(0xE07A1F), PumpkinYoung = Color::Hex(0x9AA43A);
inline constexpr Color SnowWhite = Color::Hex(0xEEF3F6), SnowPine = Color::Hex(0xC9D8D2), SnowPineDark = Color::Hex(0x9FB3AE),
                       Ice = Color::Hex(0xBFDCE8);
}
