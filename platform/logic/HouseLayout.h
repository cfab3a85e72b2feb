#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Zuvo::Platform::Logic
{

/// Decor of different layers may share cells: a chair on a rug.
enum class HouseLayer
{
    Floor,
    Object
};

struct DecorShape
{
    std::string Id;
    int W = 0;    ///< Cells along x, unturned.
    int D = 0;    ///< Cells along z, unturned.
    HouseLayer Layer = HouseLayer::Floor;
    int MaxCount = 0;
    std::optional<std::string> StoreItem;    ///< Must be owned. None: it is free.
};

/// One piece of decor: the corner of least x and z, and quarter turns.
struct Placement
{
    std::string Item;
    int X = 0, Z = 0, Rot = 0;

    bool operator==(const Placement&) const = default;
};

/// What the backend's catalogue allows in a house.
struct HouseRules
{
    int Width = 12;    ///< Cells.
    int Depth = 12;
    int MaxItems = 60;
    std::vector<std::pair<int, int>> Entrance;    ///< Objects may not stand here: visitors arrive on these cells.
    std::map<std::string, DecorShape, std::less<>> Items;
};

struct LayoutFault
{
    std::string_view Code;
    int Item = -1;    ///< The first one at fault; −1 for the whole layout.

    bool operator==(const LayoutFault&) const = default;
};

/// Client and backend both ask this, so an edit that the editor takes is one that can be saved.
namespace HouseLayout
{

inline constexpr std::string_view TooManyItems = "too_many_items";
inline constexpr std::string_view UnknownItem = "unknown_item";
inline constexpr std::string_view NotOwned = "not_owned";
inline constexpr std::string_view BadValue = "bad_value";
inline constexpr std::string_view ItemLimit = "item_limit";
inline constexpr std::string_view OutOfBounds = "out_of_bounds";
inline constexpr std::string_view Overlap = "overlap";
inline constexpr std::string_view BlocksEntrance = "blocks_entrance";

/// Cells along x and z after the turn.
std::pair<int, int> Footprint(const DecorShape& shape, int rot);
/// `owned` are ids of store items. None: the layout is fine.
std::optional<LayoutFault> Check(const HouseRules& rules, const std::vector<Placement>& items,
                                 const std::set<std::string>& owned);
/// What is seen at a cell: the object before the rug below it; −1 for nothing.
int ItemAt(const HouseRules& rules, const std::vector<Placement>& items, int x, int z);
int CountOf(const std::vector<Placement>& items, std::string_view id);

}

}
