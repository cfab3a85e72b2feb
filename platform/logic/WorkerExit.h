#pragma once

namespace Zuvo::Platform::Logic
{

/// Why a game server's process has ended, as its exit code tells whoever started it.
enum class WorkerExit : int
{
    Finished = 0,    ///< Also when the result could not be posted.
    Failed = 1,
    NoSecret = 2,
    UnsupportedGame = 3,
    PortTaken = 4,
    SceneLoadFailed = 5,
    RunnerMissing = 6,
    CalledOff = 7    ///< The session's content could not be loaded, or the backend has cancelled the session.
};

}
