#pragma once

#include "engine/net/NetManager.h"
#include "platform/net/GameModule.h"
#include "platform/net/GameRunner.h"
#include "platform/net/server/BackendWorkerClient.h"

namespace Zuvo::Platform
{

/// The session of a worker, as its parts share it: who plays, their cheats, their round trips.
struct HostedSession
{
    const SessionAssignment Assignment;
    const GameModule& Module;
    BackendWorkerClient& Backend;
    NetManager& Net;
    GameRunner* Runner = nullptr;          ///< Once its scene is loaded; then for as long as the process lives.
    std::optional<double> StartedAt;       ///< World time when the match began.

    double Now() const { return Net.InWorld().Time(); }
    bool HasStarted() const { return StartedAt.has_value(); }
};

/// Sends a report that the session can do without: a failure is logged and nothing more.
void Report(Task<> call, std::string what);

}
