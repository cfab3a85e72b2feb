#pragma once

#include <vector>

#include "games/survival/logic/forest/ForestLayout.h"
#include "games/survival/logic/forest/ForestScatter.h"

namespace Zuvo::Games::Survival
{

using namespace Logic;

enum class PropKind : uint8_t
{
    PineTree, DeadTree, Rock, Tent, Tower, Truck, Bus, Gravestone, Fence, Lamppost, Mound, Chapel, RuinedTent, OldFireRing, Cart,
};

/// Something that stands in the forest and that nobody uses.
struct PropSpec
{
    PropKind Kind;
    Vec3 Position;
    float Yaw = 0;      ///< degrees
    float Scale = 1;

    bool operator==(const PropSpec&) const = default;
};

/// The whole map: what the rules know of it, and the props that only the built world needs. Rules and engine measure alike.
namespace SurvivalLayout
{

using namespace ForestLayout;

/// Trees, rocks, and what lies at the landmarks. Server and phones draw the same list from the seed.
std::vector<PropSpec> Props(uint64_t seed);

}

}
