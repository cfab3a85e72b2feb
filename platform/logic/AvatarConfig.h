#pragma once

#include <optional>
#include <string>
#include <string_view>

#include <boost/describe/class.hpp>

#include "platform/logic/AvatarPack.h"

namespace Zuvo::Platform::Logic
{

/// How a player looks: what the wardrobe edits and the backend keeps. Ids come from AvatarIds, colours are places in the
/// tables of AvatarCatalog. Whatever a look says, a figure can be built from it.
struct AvatarConfig
{
    int V = 1;                                        ///< Version of this description.
    int Skin = 2;
    std::string Hair = "short";                       ///< "none" is a bald head.
    int HairColor = 1;
    std::string Top = "hoodie";
    int TopColor = 4;
    std::string Bottom = "jeans";
    int BottomColor = 2;
    std::optional<std::string> Hat;
    std::optional<std::string> Accessory = "scarf";
    std::string Eyes = "round";
    std::optional<std::string> Costume;               ///< Worn in place of hair, clothes, hat and accessory.

    bool operator==(const AvatarConfig&) const = default;

    /// The look as it travels in games. What it can't say becomes the nearest colour, or nothing.
    std::string Pack() const;
    /// Any text at all gives a look that can be worn.
    static AvatarConfig Unpack(std::string_view packed);

    /// Where the id stands in its list; −1 for an unknown one.
    static int Index(AvatarIds::List items, std::string_view id);
    static std::optional<std::string> Item(AvatarIds::List items, int index);
};
BOOST_DESCRIBE_STRUCT(AvatarConfig, (),
                      (V, Skin, Hair, HairColor, Top, TopColor, Bottom, BottomColor, Hat, Accessory, Eyes, Costume))

}
