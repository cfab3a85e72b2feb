#include "games/gloamforge/hud/CraftWords.h"

#include "games/gloamforge/logic/stage/mobs/MobKinds.h"
#include "games/gloamforge/session/CraftAgent.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

std::string CraftWords::NameOf(Block block) const
{
    return T("gloamforge.block." + ToLowerAscii(Blocks::Name(block)));
}

std::string CraftWords::Hint(CraftHint hint) const
{
    const std::string key = TextKey("gloamforge.hint.", hint);
    return Touch ? L.TOr(key + "_touch", key) : T(key);
}

std::string CraftWords::Counted(const ItemCount& items) const
{
    return Glued(NameOf(items.Item) + " " + N(items.Count));
}

std::string CraftWords::RecipeText(Recipe recipe) const
{
    std::string costs;
    for (const ItemCount& cost : Recipes::Cost(recipe))
        costs.append(costs.empty() ? "" : " + ").append(Counted(cost));
    const ItemCount result = Recipes::Result(recipe);
    return T("gloamforge.recipe", {NameOf(result.Item), N(result.Count), costs});
}

std::string CraftWords::DropsOf(MobKind kind) const
{
    std::string drops;
    for (const ItemCount& drop : MobKinds::Drops(kind))
        Join(drops, N(drop.Count) + " " + NameOf(drop.Item));
    return drops;
}

std::string CraftWords::NameOf(const CraftAgent* player)
{
    return player && player->Player() ? Isolate(player->Player()->NameWithTag()) : "";
}

void CraftWords::Join(std::string& line, std::string_view part) const
{
    std::string glued;
    const std::u32string letters = ToUtf32(part);
    const auto isDigit = [&](size_t i)
    { return i < letters.size() && ((letters[i] >= U'0' && letters[i] <= U'9') || (letters[i] >= U'۰' && letters[i] <= U'۹')); };
    for (size_t i = 0; i < letters.size(); ++i)
        AppendUtf8(glued, letters[i] == U' ' && (isDigit(i - 1) || isDigit(i + 1)) ? U'\u00a0' : letters[i]);
    HudWords::Join(line, glued);
}

}
