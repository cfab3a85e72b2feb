#pragma once

#include <array>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace Zuvo::Platform::Logic
{

/// What avatars can wear, by id. Running games and saved keys hold places in these lists: add at the end only.
namespace AvatarIds
{

using List = std::span<const std::string_view>;

inline constexpr std::string_view Hair[] = {"none", "short", "messy", "long", "bun", "mohawk"};
inline constexpr std::string_view Top[] = {"hoodie", "jacket", "sweater", "raincoat"};
inline constexpr std::string_view Bottom[] = {"jeans", "shorts", "cargo", "skirt"};
inline constexpr std::string_view Hat[] = {"beanie", "cap", "witch", "pumpkin", "headlamp", "raven", "candle_crown"};
inline constexpr std::string_view Accessory[] = {"scarf", "glasses", "backpack", "lantern", "ghost_buddy", "cape"};
inline constexpr std::string_view Eyes[] = {"round", "sleepy", "happy", "brave"};
inline constexpr std::string_view Costume[] = {"knight", "astronaut", "ninja", "pirate", "wizard", "pumpkin_knight", "ghost", "skeleton",
                                               "robot", "explorer", "chef", "chicken", "fox", "bear", "bee", "lantern_keeper"};

// How many colours there are to choose from; the colours themselves stand in AvatarCatalog.
inline constexpr int SkinTones = 8;
inline constexpr int HairColors = 10;
inline constexpr int ClothColors = 12;

}

/// A look as it travels in games: eleven whole numbers with commas between them, "2,1,1,0,4,0,2,-1,0,0,-1".
namespace AvatarPack
{

/// What stands where.
enum Field : int
{
    Skin,
    Hair,
    HairColor,
    Top,
    TopColor,
    Bottom,
    BottomColor,
    Hat,
    Accessory,
    Eyes,
    Costume,
    Fields
};

inline constexpr int PartFields = 10;    ///< The fewest a reader takes: looks from before there were costumes.
inline constexpr int MaxBytes = 61;      ///< What the networked player has room for.

using Values = std::array<int, Fields>;

/// How many values a field has. Throws std::out_of_range for one that doesn't exist.
int Size(int field);
/// A place in a list, where −1 is none; the others are colours.
bool IsList(int field);
/// The value a field may hold: colours go to the nearest end of their table, unknown places in a list become −1.
int Keep(int field, int value);

std::string Write(const Values& values);
/// None for a text that isn't a look at all. Parts that are not numbers count as 0, a costume as none.
std::optional<Values> Read(std::string_view packed);

}

}
