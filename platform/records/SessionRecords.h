#pragma once

#include <optional>
#include <string>

#include "engine/web/Json.h"

namespace Zuvo::Platform
{

/// Asks for a game.
struct QueueRequest
{
    std::string GameId;
    int ProtocolVersion = 0;
    std::string Mode;                     ///< Matchmaking::Quick or Private.
    std::string Platform;                 ///< AccountService::PlatformId.
    std::string InputType;                ///< ZuvoInput::BackendInputType.
    std::optional<std::string> Target;    ///< Joins that player, or visits their house or plot.
    std::optional<std::string> MapId;
};
BOOST_DESCRIBE_STRUCT(QueueRequest, (), (GameId, ProtocolVersion, Mode, Platform, InputType, Target, MapId))

struct CurrentSessionDto
{
    std::string SessionId;
    std::string GameId;
    std::string MapId;
    std::string Status;    ///< "LOBBY" before it starts.
    std::string Privacy;
    OptionalText RoomCode;
    std::string ParticipantStatus;
    std::optional<UtcTime> ReconnectDeadline;
};
BOOST_DESCRIBE_STRUCT(CurrentSessionDto, (), (SessionId, GameId, MapId, Status, Privacy, RoomCode, ParticipantStatus, ReconnectDeadline))

struct CurrentSessionResponse
{
    std::optional<CurrentSessionDto> Session;
};
BOOST_DESCRIBE_STRUCT(CurrentSessionResponse, (), (Session))

struct QueueStatusDto
{
    std::string State;    ///< "IDLE" outside the queue.
    OptionalText EntryId;
    OptionalText GameId;
    OptionalText Mode;
    std::optional<UtcTime> ExpiresAt;
    std::optional<CurrentSessionDto> Session;
};
BOOST_DESCRIBE_STRUCT(QueueStatusDto, (), (State, EntryId, GameId, Mode, ExpiresAt, Session))

/// Where a session is played, and the ticket that opens it once.
struct SessionJoinDto
{
    std::string SessionId;
    std::string GameId;
    std::string MapId;
    std::string ContentVersion;
    int ProtocolVersion = 0;
    std::string Address;
    int Port = 0;
    std::string Ticket;
    UtcTime ExpiresAt;
    bool Rejoin = false;
};
BOOST_DESCRIBE_STRUCT(SessionJoinDto, (),
                      (SessionId, GameId, MapId, ContentVersion, ProtocolVersion, Address, Port, Ticket, ExpiresAt, Rejoin))

/// What happens to a search and to a session's players; each event fills in what it tells of.
struct MatchNews
{
    OptionalText SessionId;
    OptionalText GameId;
    std::optional<std::string> Reason;    ///< The end of a text's key.
};
BOOST_DESCRIBE_STRUCT(MatchNews, (), (SessionId, GameId, Reason))

/// The match that somebody has asked to join.
struct SessionFound
{
    std::string SessionId;
};
BOOST_DESCRIBE_STRUCT(SessionFound, (), (SessionId))

struct TicketRequest
{
    std::string Platform;
    std::string InputType;
};
BOOST_DESCRIBE_STRUCT(TicketRequest, (), (Platform, InputType))

}
