#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/web/Json.h"
#include "platform/logic/HouseLayout.h"
#include "platform/records/CatalogRecords.h"

namespace Zuvo::Backend
{

struct MapInfo
{
    std::string MapId;
    Platform::Localized Name;
};
BOOST_DESCRIBE_STRUCT(MapInfo, (), (MapId, Name))

struct Game
{
    std::string GameId;
    std::string Status = "LIVE";    ///< DEV, COMING_SOON and MAINTENANCE show a badge.
    bool Playable = true;
    std::string ContentVersion = "1";
    std::string DefaultMapId;    ///< Newcomers begin here: the easiest one.
    std::vector<MapInfo> Maps;
    std::vector<std::string> MoreMaps;    ///< May be asked for, but are not offered.
    int Stages = 0;                       ///< Played in order on the maps "<game>.stage.1" to this; 0 for none.
    int BotsTo = 0;    ///< Standby bots fill a match up to this number of players; 0 fills it to MinPlayers only.
    double GatherSeconds = 1.0;    ///< How long the first in the queue waits for others before a match is made.
    Platform::CardInfo Card;

    // From the code, not from the file
    int ProtocolVersion = 0;
    int MinPlayers = 1;
    int MaxPlayers = 1;
    std::string LateJoinPolicy;
    int ReconnectSeconds = 0;

    bool HasMap(std::string_view map) const;
    bool IsSpace() const;
    bool HasTeams() const { return LateJoinPolicy == "TeamBalanced"; }
};
BOOST_DESCRIBE_STRUCT(Game, (),
                      (GameId, Status, Playable, ContentVersion, DefaultMapId, Maps, MoreMaps, Stages, BotsTo, GatherSeconds, Card))

struct StoreItem
{
    std::string Id, Kind, Ref;
    int Price = 0;    ///< Coins.
    Platform::Localized Name;
};
BOOST_DESCRIBE_STRUCT(StoreItem, (), (Id, Kind, Ref, Price, Name))

/// A role in the forest; its two deeds, counted for ever, raise it to the second and the third level.
struct SurvivalClass
{
    int Id = 0;
    std::string Key;
    int Price = 0;    ///< Gems.
    std::array<std::string, 2> DeedKeys;
    std::array<std::array<int, 2>, 2> Needs = {};
};
BOOST_DESCRIBE_STRUCT(SurvivalClass, (), (Id, Key, Price, DeedKeys, Needs))

/// What a task during play pays, apart from the match's own reward.
struct ActivityPay
{
    int Coins = 0;
    int Xp = 0;
    double Cooldown = 0.0;    ///< Seconds between two of a kind.
    double AtLeast = 0.0;     ///< Seconds; whoever was quicker can't have done it.
};
BOOST_DESCRIBE_STRUCT(ActivityPay, (), (Coins, Xp, Cooldown, AtLeast))

struct RewardRules
{
    int CoinsPerMinute = 0, Completed = 0, FirstPlace = 0;
    int FirstOfDay = 0;    ///< For the first match of a day: a reason to look in.
    int MostCoins = 0;     ///< Per match, before the bonus of the day.
    double XpPerCoin = 0.0;
    int GemsPerDay = 0;
    std::array<int, 3> CampCoinsPercent = {};    ///< By the own camp's difficulty.
    std::array<int, 3> CampGemsPercent = {};
    int ActivityCoinsPerDay = 0;    ///< In each game.
    std::map<std::string, ActivityPay> Activities;
};
BOOST_DESCRIBE_STRUCT(RewardRules, (),
                      (CoinsPerMinute, Completed, FirstPlace, FirstOfDay, MostCoins, XpPerCoin, GemsPerDay, CampCoinsPercent,
                       CampGemsPercent, ActivityCoinsPerDay, Activities))

struct Newcomer
{
    int Coins = 0;
    Json Avatar;
    std::string HouseTheme;
    Json HouseLayout;
};
BOOST_DESCRIBE_STRUCT(Newcomer, (), (Coins, Avatar, HouseTheme, HouseLayout))

/// What can be played, bought and earned: read once from resources/backend, where people can change it.
struct Catalog
{
    std::vector<Game> Games;
    std::vector<StoreItem> Store;
    Json House;                                ///< As clients get it.
    Platform::Logic::HouseRules HouseRules;    ///< The same, for checks.
    std::vector<SurvivalClass> Classes;
    RewardRules Rewards;
    Newcomer Start;
    std::map<std::string, std::vector<std::string>> Names;    ///< For guests by language, and for "bots".

    /// Throws when a file is missing or wrong: better no start than half a shop.
    static Catalog Load();

    const Game* FindGame(std::string_view id) const;
    const StoreItem* FindItem(std::string_view id) const;
    /// What sells that part or decor; none when it is free.
    const StoreItem* ItemFor(std::string_view kind, std::string_view ref) const;
    const SurvivalClass* FindClass(std::string_view key) const;
};

}
