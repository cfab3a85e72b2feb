#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Zuvo::Platform::Logic
{

/// The address of the backend as a person may type it: http or https, a host, perhaps a port and a path.
struct BackendAddress
{
    bool Secure = false;
    std::string Host;
    int Port = 80;
    std::string Path;

    /// None for anything but a full http(s) address; blanks around it do not count.
    static std::optional<BackendAddress> Parse(std::string_view url);
    static bool IsValid(std::string_view url) { return Parse(url).has_value(); }

    /// Host and port, without the port where it is the usual one.
    std::string Authority() const;
    /// Address of the realtime channel: the same host, whatever the path.
    std::string RealtimeUrl() const { return (Secure ? "wss://" : "ws://") + Authority() + "/v1/realtime"; }
};

}
