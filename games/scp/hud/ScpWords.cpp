#include "games/scp/hud/ScpWords.h"

#include "games/scp/session/ScpAgent.h"
#include "games/scp/session/ScpPlay.h"
#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// By `ZoneKind`: the last word of a zone's key.
constexpr std::string_view ZoneWords[] = {
    "containment", "cellblock", "isolation", "medical", "biolab", "research", "servercore", "offices", "archive", "warehouse",
    "boiler", "powerplant", "acidworks", "corroded", "caves", "sewers", "barracks", "manor", "attic", "theater",
    "studio", "museum", "gallery", "tomb", "school", "nursery", "hotel", "apartments", "coldstorage", "hive",
    "dressing", "chapel", "kitchen", "garage",
    "storeshowroom", "storekitchens", "storebaths", "storekids", "storelighting", "storedepot",
    "forestpine", "forestbirch", "forestautumn", "forestdead", "forestswamp",
    "stairsconcrete", "stairsbrick", "stairstile", "stairsiron", "stairswood",
    "mazerust", "mazesteel", "mazemoss", "mazesoot", "mazepaint",
    "villagesummer", "villageautumn", "villagewinter", "villagerain", "villagefog",
};
static_assert(std::size(ZoneWords) == ZoneKindCount);

constexpr std::string_view Common = "scp", NoBreak = "\u00a0";

}

std::string ScpWords::Own(std::string_view key) const
{
    std::string own = std::string(Game.Id).append(key.substr(Common.size()));
    return L.Has(own) ? own : std::string(key);
}

std::string ScpWords::ForOne(std::string_view key) const
{
    std::string alone = std::string(key) + ".alone";
    return Alone && L.Has(alone) ? alone : std::string(key);
}

std::string ScpWords::PlaceName(const SiteSpec& spec) const
{
    return T(std::string("scp.zone.").append(ZoneWords[static_cast<size_t>(spec.Zone)]));
}

std::string ScpWords::FlavorName(const SiteSpec& spec) const
{
    if (spec.Flavor == StageFlavor::Normal)
        return {};
    return T(Own(spec.Flavor == StageFlavor::Emergency ? "scp.flavor.emergency" : "scp.flavor.long"));
}

std::string ScpWords::ShapeName(AnomalyKind kind) const
{
    const auto found = std::ranges::find(ScpGames::All, kind, &ScpGame::Kind);
    return "SCP-" + ScpPlay::NumberOf(L, found == ScpGames::All.end() ? *ScpGames::Find("scp2006") : *found);
}

std::string ScpWords::NameOf(const ScpAgent* player)
{
    return player && player->Player() ? Isolate(player->Player()->NameWithTag()) : "";
}

std::string ScpWords::KeepParts(std::string_view line) const
{
    std::string kept;
    for (size_t at = 0; at < line.size();)
        if (line.substr(at).starts_with(L.Sep()))
        {
            kept += L.Sep();
            at += L.Sep().size();
        }
        else if (const char letter = line[at++]; letter == ' ')
            kept += NoBreak;
        else
            kept += letter;
    return kept;
}

}
