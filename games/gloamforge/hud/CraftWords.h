#pragma once

#include "games/gloamforge/logic/EnumNames.h"
#include "platform/logic/TextKey.h"
#include "platform/ui/session/HudWords.h"

namespace Zuvo::Games::Gloamforge
{

using Platform::Logic::TextKey;
class CraftAgent;

class CraftWords : public Platform::HudWords
{
public:
    using HudWords::HudWords;

    /// The text for fingers or the one for keys: both exist.
    std::string ByHand(std::string_view key) const { return std::string(key) + (Touch ? "_touch" : "_keys"); }

    std::string NameOf(Logic::Item item) const { return T(TextKey("gloamforge.item.", item)); }
    std::string NameOf(Logic::MobKind kind) const { return T(TextKey("gloamforge.mob.", kind)); }
    std::string NameOf(Logic::Block block) const;
    std::string NameOf(Logic::ToolTier tier) const { return T(TextKey("gloamforge.tier.", tier)); }
    std::string Hint(Logic::CraftHint hint) const;
    /// "Planks 4", never on two lines.
    std::string Counted(const Logic::ItemCount& items) const;
    std::string RecipeText(Logic::Recipe recipe) const;
    /// What is left of a creature; empty when that is nothing.
    std::string DropsOf(Logic::MobKind kind) const;
    /// Empty for no player.
    static std::string NameOf(const CraftAgent* player);

    /// Another part of a line. Numbers stay with their words.
    void Join(std::string& line, std::string_view part) const;
    static std::string Glued(std::string_view text) { return Replace(text, " ", "\u00a0"); }
};

}
