#pragma once

#include <stdexcept>
#include <string>

#include "engine/web/Json.h"
#include "platform/logic/BackendWords.h"

namespace Zuvo::Platform
{

class Loc;

/// The one failure of every backend call. Its code decides what happens next, never its message.
class ApiException : public std::runtime_error
{
public:
    ApiException(std::string_view code, const std::string& message, int status, JsonObject details = {})
        : std::runtime_error(message), Code(code), Status(status), Details(std::move(details))
    {
    }

    /// From an answer outside 2xx: the backend's own code, or one made from the status when it sent none.
    static ApiException FromRefusal(int status, const std::string& body);

    std::string Code;       ///< The backend's, or "NETWORK", "INTERNAL", "BAD_REQUEST" made here.
    int Status;             ///< 0 when no answer came.
    JsonObject Details;
    bool IsForeign = false;    ///< Refused by somebody in between, such as a proxy, not by the backend.
    bool IsUntrusted = false;    ///< The server's certificate wasn't accepted: the internet is fine.

    bool IsNetwork() const { return Code == Logic::Codes::Network; }
    /// Nobody knows whether the backend has done what was asked.
    bool LeavesOpen() const { return IsNetwork() || Status >= 500; }
    /// Above 0 when the backend demands an update.
    int MinAppVersionCode() const;
};

namespace ErrorText
{

/// What a player reads about a failure; the general text where its code has none.
std::string For(const Loc& loc, const ApiException* failure);
inline std::string For(const Loc& loc, const ApiException& failure) { return For(loc, &failure); }

}

}
