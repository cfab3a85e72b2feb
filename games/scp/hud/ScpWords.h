#pragma once

#include "games/scp/logic/site/SiteSpec.h"
#include "platform/ui/session/HudWords.h"

namespace Zuvo::Games::Scp
{

using namespace Logic;

class ScpAgent;

/// Adds a game's own variants of what all games say.
class ScpWords : public Platform::HudWords
{
public:
    ScpWords(const Platform::Loc& loc, const ScpGame& game, bool touch) : HudWords(loc, touch), Game(game) {}

    const ScpGame& Game;
    bool Alone = false;    ///< Nobody else plays here: texts that end in ".alone" replace those that speak of friends.

    std::string T(std::string_view key) const { return L.T(ForOne(key)); }
    std::string T(std::string_view key, std::initializer_list<FormatValue> values) const { return L.T(ForOne(key), values); }

    // Keys
    /// "scp.carry" is "scp265.carry" where the game has that.
    std::string Own(std::string_view key) const;
    /// The text for fingers or the one for keys: both exist.
    std::string ByHand(std::string_view key) const { return std::string(key) + (Touch ? "_touch" : ""); }

    // Names
    std::string PlaceName(const SiteSpec& spec) const;
    /// Empty for an ordinary stage.
    std::string FlavorName(const SiteSpec& spec) const;
    /// The game whose anomaly that is.
    std::string ShapeName(AnomalyKind kind) const;
    /// Nothing for nobody.
    static std::string NameOf(const ScpAgent* player);

    /// A line of several parts wraps between its parts and nowhere else.
    std::string KeepParts(std::string_view line) const;

private:
    std::string ForOne(std::string_view key) const;
};

}
