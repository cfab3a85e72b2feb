#pragma once

#include "platform/logic/MapScale.h"

/// How much larger this game's islands are than their design, on top of what enlarges every map. The finale alone is played
/// on an island of the design's width.
namespace Zuvo::Games::Gloamforge::Logic::CraftScale
{

inline constexpr int K = 5;                          ///< lengths
inline constexpr int Area = K * K * Platform::Logic::MapScale::Area;    ///< counts of things spread over an island: 75
inline constexpr double Linear = K * Platform::Logic::MapScale::Linear;

inline float M(float metres) { return Platform::Logic::MapScale::M(metres) * K; }
inline int Cells(int cells) { return Platform::Logic::MapScale::Cells(cells) * K; }
constexpr int ByArea(int count) { return count * Area; }

/// The factor on lengths of one stage.
constexpr int WidthOf(int stage) { return stage == 100 ? 1 : K; }
inline float M(int stage, float metres) { return Platform::Logic::MapScale::M(metres) * static_cast<float>(WidthOf(stage)); }
inline int Cells(int stage, int cells) { return Platform::Logic::MapScale::Cells(cells) * WidthOf(stage); }
constexpr int ByArea(int stage, int count)
{
    return Platform::Logic::MapScale::ByArea(count * WidthOf(stage) * WidthOf(stage));
}

}
