#pragma once

#include "platform/logic/WorkerExit.h"
#include "platform/net/server/RoundTrips.h"
#include "platform/net/server/SessionCheats.h"

namespace Zuvo::Platform
{

/// The dedicated game server: this program started with "-zuvo-worker". It waits for a session from the backend, hosts that one,
/// and ends the process; the exit code says why (`WorkerExit`).
class WorkerAgent final : public Component
{
public:
    static constexpr double HeartbeatEvery = 5.0;
    static constexpr double HeartbeatAtResults = 1.0;    ///< Players may be waited for in their next match.

    /// What the launch options ask for.
    static bool IsWorkerProcess();

    void Started() override;
    void Update() override;

private:
    /// From the launch options to the session that the process hosts.
    Task<> Run();
    /// False when another process has it.
    bool TakePort();
    Task<> Register(const char* secret);
    BackendWorkerClient::Stats Stats();
    Task<> Heartbeat();
    /// So that nobody is sent to a match that takes no newcomers.
    void TellDoor();

    // The session
    /// Ends with the session open for players, or with the process.
    Task<> Host(SessionAssignment assignment);
    /// False when there is no such scene.
    Task<bool> LoadScene();
    Task<> GiveUp(std::string sessionId, const char* reason, Logic::WorkerExit code);
    /// The first call counts.
    Task<> Finish(std::optional<GameOutcome> outcome, std::string reason);
    Task<> PostResult(GameOutcome outcome);
    /// Seconds until the session ends because nobody is there. None while somebody is.
    std::optional<double> EmptySecondsLeft() const;
    void EndWhenEmpty();
    /// What the backend keeps of the session.
    Task<> Save();
    /// The host ends its servers.
    Task<> SaveAndQuit();

    /// The backend has cancelled the session.
    void CallOff();
    void Shutdown(Logic::WorkerExit code);
    void Quit(Logic::WorkerExit code);
    double Now() const { return InWorld().Time(); }

    std::unique_ptr<BackendWorkerClient> _backend;
    NetManager* _net = nullptr;
    uint16_t _port = 0;
    float _frameSeconds = 0.0f;    ///< Smoothed.

    std::unique_ptr<HostedSession> _session;
    std::unique_ptr<SessionPlayers> _players;
    std::unique_ptr<SessionCheats> _cheats;
    std::unique_ptr<RoundTrips> _roundTrips;
    std::vector<Subscription> _listening;
    std::optional<GameOutcome> _outcome;    ///< Handed over by the runner, not yet taken.
    double _lastHeartbeat = 0.0;
    Vec3 _stances{0.0f};                    ///< Where all people stood and looked at the last heartbeat, in one sum.
    double _movedAt = 0.0;                  ///< When that last changed, or somebody ran.
    bool _isOpen = true;                    ///< As the backend knows it.
    bool _isAborted = false;                ///< Nobody is left to play, or the backend has cancelled the session.
    bool _finishing = false;
    bool _isCalledHome = false;             ///< By the host.
};

}
