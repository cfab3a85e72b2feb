/*
 * Splits a typed http or https address into scheme, host, port and path, and joins host and port
 * again for the realtime address. Parse cuts the view from the left and returns nothing at the
 * first part that does not fit, so callers get a whole address or none.
 */
#include "platform/logic/BackendAddress.h"

#include <algorithm>

#include "base/Text.h"

namespace Zuvo::Platform::Logic
{

std::optional<BackendAddress> BackendAddress::Parse(std::string_view url)
{
    url = Trim(url);
    const size_t scheme = url.find("://");
    if (scheme == std::string_view::npos)
        return std::nullopt;
    BackendAddress address;
    address.Secure = EqualsIgnoreCase(url.substr(0, scheme), "https");
    if (!address.Secure && !EqualsIgnoreCase(url.substr(0, scheme), "http"))
        return std::nullopt;
    address.Port = address.Secure ? 443 : 80;
    url.remove_prefix(scheme + 3);

    // Without a path, query or fragment the search gives npos; taking the size instead leaves Path
    // empty and keeps substr within range.
    const size_t end = std::min(url.find_first_of("/?#"), url.size());
    address.Path = url.substr(end);
    std::string_view host = url.substr(0, end);
    const size_t colon = host.rfind(':');
    const bool bracketed = host.starts_with('[');
    // In brackets, colons belong to the host: "[::1]" stays whole, while "[::1]:8080" is split at
    // the colon after the bracket.
    if (colon != std::string_view::npos && (!bracketed || host.find(']') < colon))
    {
        const auto port = ParseNumber<int>(host.substr(colon + 1));
        if (!port || *port < 1 || *port > 65535)
            return std::nullopt;
        address.Port = *port;
        host = host.substr(0, colon);
    }
    // The cast keeps bytes of UTF-8 letters, negative where char is signed, from counting as
    // control characters.
    const auto unfit = [](char c) { return static_cast<unsigned char>(c) <= ' ' || c == '@' || c == '\\' || c == '"' || c == '<' || c == '>'; };
    if (host.empty() || std::any_of(host.begin(), host.end(), unfit))
        return std::nullopt;
    address.Host = host;
    return address;
}

std::string BackendAddress::Authority() const
{
    return Port == (Secure ? 443 : 80) ? Host : Host + ":" + std::to_string(Port);
}

}
