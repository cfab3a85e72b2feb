#pragma once

/// Where the movement stick of the touch controls waits for a thumb, in panel units. The HUD column ends above its ring.
namespace Zuvo::Platform::Logic::StickRest
{

inline constexpr float X = 0.13f;            ///< Share of the panel's width, plus a fixed number of units.
inline constexpr float XOffset = 40.0f;
inline constexpr float Y = 0.72f;            ///< Share of the height.
inline constexpr float RingSize = 190.0f;    ///< At scale 1.

constexpr float CenterX(float width) { return width * X + XOffset; }
constexpr float CenterY(float height) { return height * Y; }
constexpr float RingTop(float height, float scale) { return CenterY(height) - scale * (RingSize * 0.5f); }

}
