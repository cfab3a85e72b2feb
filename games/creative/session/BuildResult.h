#pragma once

#include <cstdint>
#include <string_view>

namespace Zuvo::Games::Creative
{

/// The server's answer to a request of a builder.
enum class BuildResult : uint8_t
{
    Ok,
    NotAllowed,
    OutOfBounds,
    Spawn,
    Occupied,
    Limit,
    KindLimit,
    NotFound,
    TooFar,
    PlayerThere,
    TooFast,
    Changed,
    Nothing,
    NotNow,
    Loading,
    BadRequest
};

namespace BuildResults
{

/// What stands behind "creative.result." in the text for it.
std::string_view Key(BuildResult result);
/// From a result of the plot's rules or history.
BuildResult From(std::string_view code);

}

}
