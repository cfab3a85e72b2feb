#pragma once

#include "games/gloamforge/logic/EnumNames.h"
#include "platform/core/Loc.h"
#include "platform/logic/TextKey.h"

namespace Zuvo::Games::Gloamforge
{

using Platform::Logic::TextKey;
class CraftAgent;

/// How the HUD speaks: the player's language, and shorter texts on phones.
class CraftWords
{
public:
    CraftWords(const Platform::Loc& loc, bool touch) : L(loc), Touch(touch) {}

    const Platform::Loc& L;
    const bool Touch;

    std::string T(std::string_view key) const { return L.T(key); }
    std::string T(std::string_view key, std::initializer_list<FormatValue> values) const { return L.T(key, values); }
    std::string N(int64_t number) const { return L.Number(number); }

    /// The key of the short text where a phone has one.
    std::string Short(std::string_view key) const;
    std::string Brief(std::string_view key) const { return T(Short(key)); }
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
    /// Nothing for nobody.
    static std::string NameOf(const CraftAgent* player);

    /// Another part of a line. Numbers stay with their words.
    void Join(std::string& line, std::string_view part) const;
    static std::string Glued(std::string_view text) { return Replace(text, " ", "\u00a0"); }
};

}
