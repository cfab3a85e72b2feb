/*
 * Turns a key, nest number or agent id into a point in the valley, and gives no point when the
 * number is out of range or no such agent is found, so callers must test the result.
 */
#pragma once

#include <optional>

#include "games/quillnap/session/EggAgent.h"

/// Where events take place.
namespace Zuvo::Games::Quillnap::Places
{

/// Incubators go by plot × 8 + their place in it.
constexpr bool IsIncubator(int key) { return key >= 0 && key < ValleyLayout::PlotCount * PlotSpec::IncubatorSpots; }
inline std::optional<Vec3> IncubatorAt(int key)
{
    if (!IsIncubator(key))
        return std::nullopt;
    // With eight spots to a plot, key 19 is spot 3 of plot 2.
    return ValleyLayout::Plot(key / PlotSpec::IncubatorSpots).Incubators[key % PlotSpec::IncubatorSpots] + Up * 0.8f;
}
inline std::optional<Vec3> NestTop(int nest)
{
    return nest >= 0 && nest < Spaces::NestCount() ? std::optional(Spaces::NestAt(nest).Position + Up * 0.6f) : std::nullopt;
}
inline std::optional<Vec3> FeetOf(uint64_t agent)
{
    const EggAgent* a = EggAgent::ById(agent);
    return a ? std::optional(a->Feet()) : std::nullopt;
}
inline std::optional<Vec3> OverHeadOf(uint64_t agent)
{
    const std::optional<Vec3> feet = FeetOf(agent);
    return feet ? std::optional(*feet + Up * 1.9f) : std::nullopt;
}

}
