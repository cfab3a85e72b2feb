#include "platform/net/NetworkBootstrap.h"

#include <fmt/format.h>

#include "base/Text.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Log.h"

namespace Zuvo::Platform::NetworkBootstrap
{

namespace
{

std::optional<NetConditions> ConditionsFromLaunchArgs()
{
    const std::string value = LaunchArgs::Get("-zuvo-net-sim");
    if (value.empty())
        return std::nullopt;
    const auto conditions = ParseConditions(value);
    if (conditions)
        Log::Info(fmt::format("Network simulator on: {} ms delay, {} ms jitter, {}% loss each way.", conditions->DelayMs,
                              conditions->JitterMs, conditions->LossPercent));
    else
        Log::Warn("-zuvo-net-sim '" + value + "' ignored: expected DELAY,JITTER,LOSS (ms, ms, %)");
    return conditions;
}

}

NetManager& Ensure(World& world)
{
    if (NetManager* existing = NetManager::In(world))
        return *existing;
    auto& manager = world.Create("Network").Add<NetManager>();
    manager.Conditions = ConditionsFromLaunchArgs();
    return manager;
}

std::optional<NetConditions> ParseConditions(std::string_view value)
{
    const auto parts = Split(value, ',');
    if (parts.size() != 3)
        return std::nullopt;
    const auto number = [&](size_t index, int most)
    {
        std::string_view text = Trim(parts[index]);
        if (text.starts_with('+'))
            text.remove_prefix(1);
        const auto read = ParseNumber<int>(text);
        return read && *read >= 0 && *read <= most ? read : std::nullopt;
    };
    const auto delay = number(0, 1000), jitter = number(1, 1000), loss = number(2, 50);
    return delay && jitter && loss ? std::optional(NetConditions{*delay, *jitter, *loss}) : std::nullopt;
}

}
