#pragma once

#include "app/Names.h"
#include "base/Task.h"
#include "platform/core/social/Matchmaking.h"

namespace Zuvo::App
{

using Matchmaking::RequestFor;

/// Into the queue. What follows comes over the realtime channel.
Task<> QueueFor(App& app, QueueRequest request);

}
