#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "app/Names.h"
#include "base/Task.h"
#include "platform/core/records/SessionRecords.h"

namespace Zuvo::App
{

/// Asks for a game from this device, as far as every such request is the same: "QUICK" with whoever is there, "PRIVATE" for the
/// party alone.
QueueRequest RequestFor(const App& app, std::string_view gameId, std::string_view mode, std::optional<std::string> mapId = {});

/// Into the queue. What follows comes over the realtime channel.
Task<> QueueFor(App& app, QueueRequest request);

}
