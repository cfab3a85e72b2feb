#include "platform/core/LaunchArgs.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "engine/device/Device.h"

namespace Zuvo::Platform::LaunchArgs
{

namespace
{

std::optional<std::vector<std::string>> Options;

}

const std::vector<std::string>& All()
{
    if (!Options)
        Options = Device::IsDebugBuild() ? Split(Device::LaunchLine()) : std::vector<std::string>();
    return *Options;
}

bool Has(std::string_view name)
{
    return std::find(All().begin(), All().end(), name) != All().end();
}

std::string Get(std::string_view name, std::string_view fallback)
{
    const auto found = std::find(All().begin(), All().end(), name);
    return found == All().end() || found + 1 == All().end() ? std::string(fallback) : *(found + 1);
}

std::vector<std::string> Split(std::string_view line)
{
    std::vector<std::string> tokens;
    std::string token;
    bool quoted = false, started = false;
    for (char c : line)
    {
        if (c == ' ' && !quoted)
        {
            if (started)
                tokens.push_back(std::exchange(token, {}));
            started = false;
            continue;
        }
        started = true;
        if (c == '"')
            quoted = !quoted;
        else
            token.push_back(c);
    }
    if (started)
        tokens.push_back(std::move(token));
    return tokens;
}

void Set(std::vector<std::string> options)
{
    Options = std::move(options);
}

}
