#pragma once

#include <string>
#include <vector>

#include <boost/describe/class.hpp>

#include "platform/logic/LobbyGate.h"

namespace Zuvo::Platform
{

/// The one session that a worker hosts, as the backend hands it over.
struct SessionAssignment
{
    std::string SessionId;
    std::string GameId;
    std::string MapId;             ///< Which map, stage or level; each game reads it in its own way.
    std::string ContentVersion;
    int ProtocolVersion = 0;
    int Capacity = 0;              ///< Seats.
    std::string Privacy;
    std::vector<std::string> ExpectedPlayers;    ///< User ids; the bots may be among them.
    std::vector<std::string> ExpectedBots;
    int ReconnectSeconds = 0;      ///< Seconds for which the seat of a dropped player stays theirs.
    std::string LateJoinPolicy;

    Logic::LobbyGate Gate() const { return {ExpectedPlayers, ExpectedBots}; }
};
BOOST_DESCRIBE_STRUCT(SessionAssignment, (),
                      (SessionId, GameId, MapId, ContentVersion, ProtocolVersion, Capacity, Privacy, ExpectedPlayers, ExpectedBots,
                       ReconnectSeconds, LateJoinPolicy))

}
