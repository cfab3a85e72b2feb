/*
 * Holds the fixed table of games and the ways into it: by id, by place, and from a game to its map
 * ids and back. The table is built at compile time and never changes, so the lookups hand out
 * plain pointers into it that stay valid for the whole run, and null for a miss. A game's place
 * doubles as its index, which `Numbered` writes and clients use, so the order of the rows matters
 * beyond this code. Map ids are built and read by one shared helper, to which each game lends its
 * id.
 */
#include "games/scp/logic/ScpGames.h"

#include <algorithm>

#include "platform/logic/MapIds.h"

namespace Zuvo::Games::Scp::Logic
{

namespace
{

using Kind = AnomalyKind;
using Class = ObjectClass;
using Tools = ScpTools;
using ScpGames::Contributors;

// Gives each row its place as `Index`, so that no row states it and the two can't drift apart:
// scp173 gets 0, scp096 gets 1 and scp125, the last, gets 30. It must stay constexpr, since
// `constinit` on the table rejects an initialiser that runs at start-up. The size 31 here, at the
// table and in its declaration has to grow together: more rows than that don't compile, and fewer
// leave blank games at the end.
constexpr std::array<ScpGame, 31> Numbered(std::array<ScpGame, 31> games)
{
    for (size_t i = 0; i < games.size(); ++i)
        games[i].Index = static_cast<int>(i);
    return games;
}

}

// clang-format off
constinit const std::array<ScpGame, 31> ScpGames::All = Numbered({{
    {"scp173", "173", Kind::Sculpture, Class::Euclid, Tools::Blink, "SCP-173", Contributors, "https://scp-wiki.wikidot.com/scp-173"},
    {"scp096", "096", Kind::ShyGuy, Class::Euclid, Tools::None, "SCP-096", Contributors, "https://scp-wiki.wikidot.com/scp-096"},
    {"scp106", "106", Kind::OldMan, Class::Keter, Tools::None, "SCP-106", Contributors, "https://scp-wiki.wikidot.com/scp-106"},
    {"scp049", "049", Kind::Doctor, Class::Euclid, Tools::None, "SCP-049", Contributors, "https://scp-wiki.wikidot.com/scp-049"},
    {"scp939", "939", Kind::Voices, Class::Keter, Tools::None, "SCP-939", Contributors, "https://scp-wiki.wikidot.com/scp-939"},
    {"scp966", "966", Kind::SleepKiller, Class::Euclid, Tools::NightVision, "SCP-966", Contributors, "https://scp-wiki.wikidot.com/scp-966"},
    {"scp457", "457", Kind::Burning, Class::Euclid, Tools::Extinguisher, "SCP-457", Contributors, "https://scp-wiki.wikidot.com/scp-457"},
    {"scp008", "008", Kind::Plague, Class::Euclid, Tools::Cure, "SCP-008", Contributors, "https://scp-wiki.wikidot.com/scp-008"},
    {"scp280", "280", Kind::Shadow, Class::Keter, Tools::None, "SCP-280", Contributors, "https://scp-wiki.wikidot.com/scp-280"},
    {"scp513", "513", Kind::Haunt, Class::Euclid, Tools::None, "SCP-513", Contributors, "https://scp-wiki.wikidot.com/scp-513"},
    {"scp2006", "2006", Kind::Mimic, Class::Keter, Tools::Scream, "SCP-2006", Contributors, "https://scp-wiki.wikidot.com/scp-2006"},
    {"scp682", "682", Kind::Reptile, Class::Keter, Tools::Acid, "SCP-682", Contributors, "https://scp-wiki.wikidot.com/scp-682"},
    {"scp178", "178", Kind::Onlooker, Class::Euclid, Tools::Specs, "SCP-178", Contributors, "https://scp-wiki.wikidot.com/scp-178"},
    {"scp372", "372", Kind::Jumper, Class::Euclid, Tools::Tracker, "SCP-372", Contributors, "https://scp-wiki.wikidot.com/scp-372"},
    {"scp303", "303", Kind::Doorman, Class::Euclid, Tools::None, "SCP-303", Contributors, "https://scp-wiki.wikidot.com/scp-303"},
    {"scp079", "079", Kind::Ai, Class::Euclid, Tools::Smash, "SCP-079", Contributors, "https://scp-wiki.wikidot.com/scp-079"},
    {"scp3008", "3008", Kind::Staff, Class::Euclid, Tools::Hide, "SCP-3008", Contributors, "https://scp-wiki.wikidot.com/scp-3008"},
    {"scp035", "035", Kind::Mask, Class::Keter, Tools::Case, "SCP-035", Contributors, "https://scp-wiki.wikidot.com/scp-035"},
    {"scp3199", "3199", Kind::Breeder, Class::Keter, Tools::Extinguisher | Tools::Smash, "SCP-3199", Contributors, "https://scp-wiki.wikidot.com/scp-3199"},
    {"scp860", "860", Kind::Woods, Class::Safe, Tools::None, "SCP-860, Documents 860-I to 860-IV", Contributors, "https://scp-wiki.wikidot.com/scp-860"},
    {"scp250", "250", Kind::Skeleton, Class::Euclid, Tools::None, "SCP-250", Contributors, "https://scp-wiki.wikidot.com/scp-250"},
    {"scp017", "017", Kind::Shroud, Class::Keter, Tools::None, "SCP-017", Contributors, "https://scp-wiki.wikidot.com/scp-017"},
    {"scp087", "087", Kind::Face, Class::Euclid, Tools::Leds, "SCP-087 and Documents #087-I to #087-III", "Zaeyde", "https://scp-wiki.wikidot.com/scp-087"},
    {"scp019", "019", Kind::Vase, Class::Keter, Tools::Smash, "SCP-019", Contributors, "https://scp-wiki.wikidot.com/scp-019"},
    {"scp1471", "1471", Kind::Malo, Class::Euclid, Tools::Phone, "SCP-1471", Contributors, "https://scp-wiki.wikidot.com/scp-1471"},
    {"scp066", "066", Kind::Yarn, Class::Euclid, Tools::Answer, "SCP-066", Contributors, "https://scp-wiki.wikidot.com/scp-066"},
    {"scp650", "650", Kind::Startler, Class::Euclid, Tools::None, "SCP-650", Contributors, "https://scp-wiki.wikidot.com/scp-650"},
    {"scp432", "432", Kind::Prowler, Class::Safe, Tools::Chalk, "SCP-432 and SCP-432 Expeditions 1, 2, 4 and 5", Contributors, "https://scp-wiki.wikidot.com/scp-432"},
    {"scp265", "265", Kind::Volga, Class::Euclid, Tools::None, "SCP-265", Contributors, "https://scp-wiki.wikidot.com/scp-265"},
    {"scp244", "244", Kind::Jar, Class::Euclid, Tools::Flare, "SCP-244", Contributors, "https://scp-wiki.wikidot.com/scp-244"},
    {"scp125", "125", Kind::Reflection, Class::Euclid, Tools::Smash | Tools::Scream, "SCP-125", Contributors, "https://scp-wiki.wikidot.com/scp-125"},
}});
// clang-format on

std::string ScpGame::MapPrefix() const
{
    return Platform::Logic::MapIds::StagePrefix(Id);
}

std::string ScpGame::MapIdFor(int stage) const
{
    // With the default of 30 stages, 0 gives stage 1 and 45 gives stage 30. `std::clamp` needs
    // `Stages` to be at least 1.
    return Platform::Logic::MapIds::Stage(Id, std::clamp(stage, 1, Stages));
}

int ScpGame::StageOfMap(std::string_view mapId) const
{
    return Platform::Logic::MapIds::StageOf(Id, mapId, Stages);
}

const ScpGame* ScpGames::Find(std::string_view gameId)
{
    // A linear search that looks at the `Id` of each row, so only an exact match in the same case
    // counts: "scp173" finds the first row, while its number "173" finds nothing.
    const auto game = std::ranges::find(All, gameId, &ScpGame::Id);
    return game == All.end() ? nullptr : &*game;
}

const ScpGame* ScpGames::At(int index)
{
    // The sign is tested before the cast, which would turn -1 into a huge place. With 31 games, 30
    // gives the last one and 31 gives null.
    return index >= 0 && index < static_cast<int>(All.size()) ? &All[static_cast<size_t>(index)] : nullptr;
}

}
