#pragma once

#include "engine/world/Tasks.h"
#include "platform/net/server/SessionPlayers.h"

namespace Zuvo::Platform
{

/// Carries out the cheats that the backend allows some players, and tells it who used them: they are paid nothing.
class SessionCheats
{
public:
    SessionCheats(HostedSession& session, SessionPlayers& players);

    /// Once every use has been told, or could not be.
    Task<> CheatReportsDone() const;
    /// Into the results of those who are still here; of the others the backend knows from the reports.
    void AttachCheats(GameOutcome& outcome) const;

private:
    void OnCheat(NetPlayer& player, Logic::CheatOp op);
    /// The game does something once. False when it can't now.
    bool Act(const PlayerIdentity& identity, Logic::CheatOp op) const;
    void ApplyCheats(const PlayerIdentity& identity, NetPlayer& player) const;
    void ReportCheats(PlayerIdentity& identity);
    static Task<> SendReport(SharedTask<> before, BackendWorkerClient& backend, std::string sessionId, PlayerIdentity& identity);

    HostedSession& _session;
    SessionPlayers& _players;
    SharedTask<> _reports;    ///< The last of a chain: each waits for the one before.
    Subscription _requested;
};

}
