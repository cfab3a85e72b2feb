#pragma once

#include <optional>
#include <string>
#include <string_view>

#include <boost/describe/class.hpp>

namespace Zuvo::Platform
{

/// What a client says when it knocks at a worker.
struct ConnectionPayload
{
    static constexpr size_t MaxBytes = 1024;

    std::string Ticket;            ///< Opens the session once: never log it.
    std::string GameId;
    int ProtocolVersion = 0;
    std::string BuildVersion;
    std::string Platform;
    std::string InputType;
    int Voice = 0;                 ///< 1 when it takes part in voice chat.

    std::string ToBytes() const;
    /// None for anything but a payload of decent size.
    static std::optional<ConnectionPayload> Parse(std::string_view bytes);
};
BOOST_DESCRIBE_STRUCT(ConnectionPayload, (), (Ticket, GameId, ProtocolVersion, BuildVersion, Platform, InputType, Voice))

}
