#pragma once

#include "games/scp/logic/site/SiteSpec.h"
#include "platform/core/Loc.h"

namespace Zuvo::Games::Scp
{

using namespace Logic;

class ScpAgent;

/// How the HUD speaks: the player's language, a game's own variants of what all games say, and shorter texts on phones.
class ScpWords
{
public:
    ScpWords(const Platform::Loc& loc, const ScpGame& game, bool touch) : L(loc), Game(game), Touch(touch) {}

    const Platform::Loc& L;
    const ScpGame& Game;
    const bool Touch;
    bool Alone = false;    ///< Nobody else plays here: texts that end in ".alone" replace those that speak of friends.

    std::string T(std::string_view key) const { return L.T(ForOne(key)); }
    std::string T(std::string_view key, std::initializer_list<FormatValue> values) const { return L.T(ForOne(key), values); }
    std::string N(int64_t number) const { return L.Number(number); }

    // Keys
    /// "scp.carry" is "scp265.carry" where the game has that.
    std::string Own(std::string_view key) const;
    std::string Short(std::string_view key) const;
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

    // Lines of several parts
    void Join(std::string& line, std::string_view part) const;
    /// It wraps between its parts and nowhere else.
    std::string KeepParts(std::string_view line) const;

private:
    std::string ForOne(std::string_view key) const;
};

}
