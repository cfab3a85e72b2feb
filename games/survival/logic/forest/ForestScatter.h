#pragma once

#include <vector>

#include "games/survival/logic/forest/ForestLayout.h"
#include "games/survival/logic/items/ItemId.h"

namespace Zuvo::Games::Survival::Logic
{

/// Travels.
enum class NodeKind : uint8_t { Tree, ScrapPile, Crate, BerryBush, FuelBarrel, ClothPile, RadioCache, Chest, CoalPile };
BOOST_DESCRIBE_ENUM(NodeKind, Tree, ScrapPile, Crate, BerryBush, FuelBarrel, ClothPile, RadioCache, Chest, CoalPile)
inline std::string_view NameOf(NodeKind kind) { return boost::describe::enum_to_string(kind, "?"); }

/// Something to chop, pick or open, as the map places it.
struct NodeSpec
{
    int Id = 0;
    NodeKind Kind = NodeKind::Tree;
    Vec3 Position = Zero;
    float Yaw = 0;                      ///< degrees that a chest or cache faces
    ItemId RadioPart = ItemId::None;    ///< that a cache may hide
    bool Fixed = false;                 ///< A chest that is always there.
    bool Shrine = false;                ///< The chest of the Mist Shrine.
};

/// An item that lies there when a mission starts.
struct GroundSpot
{
    ItemId Item = ItemId::None;
    Vec3 Position = Zero;
};

/// What the seed scatters over the forest, alike on server and phones.
namespace ForestLayout
{

std::vector<NodeSpec> Nodes(uint64_t seed);
std::vector<GroundSpot> GroundStart(uint64_t seed);

}

}
