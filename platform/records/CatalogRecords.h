#pragma once

#include <vector>

#include "engine/web/Json.h"
#include "platform/records/Localized.h"

namespace Zuvo::Platform
{

struct MapDto
{
    std::string MapId;
    std::string ContentVersion;
    Localized Name;
};
BOOST_DESCRIBE_STRUCT(MapDto, (), (MapId, ContentVersion, Name))

/// How the home screen presents a game.
struct CardInfo
{
    Localized Title;
    Localized Tagline;
    Localized Description;
    Localized Mood;
    std::string Style;
    std::vector<int> DurationMinutes;    ///< Two values are a range.
    std::vector<std::string> Tags;
    std::string Accent;                  ///< "#444".
    bool Space = false;                  ///< A social space, which isn't listed among the games.
};
BOOST_DESCRIBE_STRUCT(CardInfo, (), (Title, Tagline, Description, Mood, Style, DurationMinutes, Tags, Accent, Space))

struct GameCardDto
{
    std::string GameId;
    std::string Status;    ///< "DEV", "COMING_SOON", "MAINTENANCE" are marked as such.
    bool Playable = false;
    int ProtocolVersion = 0;
    std::string ContentVersion;
    std::string DefaultMapId;
    std::vector<MapDto> Maps;
    int MinPlayers = 0;
    int MaxPlayers = 0;
    int PartyLimit = 0;
    std::vector<std::string> SupportedPlatforms;
    std::string InputProfile;
    std::string LateJoinPolicy;
    CardInfo Card;
    int PlayersOnline = 0;
    std::vector<std::string> FriendsPlaying;    ///< User ids.
};
BOOST_DESCRIBE_STRUCT(GameCardDto, (),
                      (GameId, Status, Playable, ProtocolVersion, ContentVersion, DefaultMapId, Maps, MinPlayers, MaxPlayers, PartyLimit,
                       SupportedPlatforms, InputProfile, LateJoinPolicy, Card, PlayersOnline, FriendsPlaying))

struct GamesResponse
{
    std::vector<GameCardDto> Games;
};
BOOST_DESCRIBE_STRUCT(GamesResponse, (), (Games))

}
