#pragma once

#include <optional>
#include <string_view>

#include "engine/net/NetManager.h"

/// Sets up the process's one network manager, the same for workers and clients.
namespace Zuvo::Platform::NetworkBootstrap
{

/// What clients and workers call this build.
inline constexpr std::string_view BuildVersion = "1.0.0";

/// The world's manager, made when it has none yet.
NetManager& Ensure(World& world);

/// "DELAY,JITTER,LOSS": milliseconds, milliseconds, percent, each way. None for anything else.
std::optional<NetConditions> ParseConditions(std::string_view value);

}
