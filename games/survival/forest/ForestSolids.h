#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "base/Color.h"
#include "games/survival/forest/SurvivalLayout.h"
#include "games/survival/logic/forest/ScoutPlan.h"
#include "platform/scenery/PrimitiveMeshes.h"

namespace Zuvo::Games::Survival
{

/// One solid thing of the forest: a unit shape, where it stands, how it is stretched, and its colour.
struct SolidPiece
{
    std::string_view Name;
    Platform::PrimitiveType Shape = Platform::PrimitiveType::Cube;    ///< Cylinders collide with round ends, except water.
    Vec3 Position = Zero;
    Quat Rotation = NoRotation;
    Vec3 Size = One;
    Color Tint = Clear;         ///< Clear: it can't be seen, or has a model of its own, as trees have.
    int Node = 0;               ///< The id of a tree that can be felled.
    bool IsWater = false;       ///< Nobody walks there.
};

/// All that is solid and stays, the same on server and phones. Whoever draws the forest draws these as well, so that walls are
/// seen where they are felt.
namespace ForestSolids
{

inline constexpr float NodeTreeScale = 0.85f;    ///< Size of trees that can be felled.

std::vector<SolidPiece> Find(uint64_t seed, std::span<const ScoutDen> dens);
/// A felled tree is no higher than its stump.
SolidPiece Stump(const SolidPiece& tree);

}

}
