#pragma once

#include <chrono>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/Task.h"

namespace Zuvo
{

struct HttpRequest
{
    std::string Method = "GET";
    std::string Url;                                               ///< http or https.
    std::vector<std::pair<std::string, std::string>> Headers;      ///< Sent as they stand; only Host and the length are added.
    std::string Body;
    /// For everything, from the name look-up to the last byte.
    std::chrono::milliseconds TimeLimit = std::chrono::seconds(15);
};

struct HttpAnswer
{
    int Status = 0;         ///< 0 when no whole answer came: then `Error` says why.
    std::string Body;       ///< Whatever the status.
    std::string Error;
    bool IsUntrusted = false;    ///< The server's certificate wasn't accepted, so nothing was sent.

    bool Arrived() const { return Status != 0; }
    bool Ok() const { return Status >= 200 && Status < 300; }
};

/// Sends once, never again by itself, and goes on where it was awaited. A failure is an answer, not an exception. Any number
/// may be under way; connections are kept and used again.
Task<HttpAnswer> SendHttp(HttpRequest request);

/// The host's first IPv4 address as text. None when it has none.
Task<std::optional<std::string>> ResolveIpv4(std::string host);

/// A text as part of a path or query: everything but letters, digits and -_.~ becomes %XX.
std::string EscapeUrl(std::string_view text);
/// None for a broken escape. In a query + is a blank.
std::optional<std::string> UnescapeUrl(std::string_view text, bool query = false);

}
