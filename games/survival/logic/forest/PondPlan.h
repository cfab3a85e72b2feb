#pragma once

#include <optional>
#include <span>
#include <vector>

#include "games/survival/logic/forest/ForestScatter.h"

namespace Zuvo::Games::Survival::Logic
{

enum class PondKind : uint8_t { Lake, Pond, Ice };

/// Water: an ellipse on the ground. Distances are flat.
struct PondSpec
{
    int Id;
    PondKind Kind;
    Vec3 Center;
    float RadiusX, RadiusZ;

    /// Metres from the shore, negative in the water.
    float EdgeDistance(const Vec3& p) const;
    /// The shore on a point's side.
    Vec3 EdgeToward(const Vec3& from) const;
    /// Where a line lands that is cast from there.
    Vec3 CastPoint(const Vec3& from, float inward) const;
};

/// The waters of a map: the lake, a pond and an ice hole. The last two are missing where the seed leaves no room; then ask by
/// kind or shore, never by place in the list.
namespace PondPlan
{

inline constexpr int Candidates = 80;
inline constexpr float LakeRadiusX = 11, LakeRadiusZ = 9, PondRadius = 4.2f, IceRadius = 5, IceRadiusZ = 4;
inline constexpr float PondClear = 3;    ///< Metres of shore that stay free.
inline constexpr float PondMin = ForestLayout::S(21), PondMax = ForestLayout::S(33);
inline constexpr float IceMin = ForestLayout::S(86), IceMax = ForestLayout::S(104);

std::vector<PondSpec> For(uint64_t seed);
bool Near(std::span<const PondSpec> ponds, const Vec3& p, float margin);
/// The water at whose shore somebody stands.
std::optional<PondSpec> ShoreOf(std::span<const PondSpec> ponds, const Vec3& p, float reach);
/// Whether water of that radius would lie free.
bool Clear(const Vec3& p, std::span<const NodeSpec> nodes, std::span<const GroundSpot> keepClear, float radius);

}

}
