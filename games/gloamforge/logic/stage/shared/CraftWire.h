#pragma once

#include "games/gloamforge/logic/world/Cell.h"

/// Places as they travel: cells in 5 bytes, positions in centimetres.
namespace Zuvo::Games::Gloamforge::Logic::CraftWire
{

inline constexpr int OffAcross = 65535, OffUp = 255;    ///< Sent for a cell outside every grid.

constexpr uint16_t Across(int v) { return static_cast<uint16_t>(v >= 0 && v < OffAcross ? v : OffAcross); }
constexpr uint8_t Up(int v) { return static_cast<uint8_t>(v >= 0 && v < OffUp ? v : OffUp); }
constexpr Cell CellOf(uint16_t x, uint8_t y, uint16_t z) { return {x, y, z}; }

/// Rounded, and kept within what the number holds; 0 for anything that isn't a number.
inline int Cm(float metres)
{
    constexpr float MostCm = 2000000000.0f;
    const float cm = metres * 100.0f;
    return std::isnan(cm) ? 0 : RoundToInt(std::clamp(cm, -MostCm, MostCm));
}
inline int16_t CmUp(float metres)
{
    const float cm = metres * 100.0f;
    return static_cast<int16_t>(std::isnan(cm) ? 0 : RoundToInt(std::clamp(cm, -32768.0f, 32767.0f)));
}
constexpr float Meters(int cm) { return static_cast<float>(cm) / 100.0f; }

}
