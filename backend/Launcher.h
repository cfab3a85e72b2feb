#pragma once

#include <array>
#include <atomic>
#include <chrono>
#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "backend/Secrets.h"

namespace Zuvo::Backend
{

inline constexpr int FirstPort = 7800, PortCount = 200;    ///< For the game servers that we start.

/// What the launcher and the service tell each other, in memory that both processes see.
struct Noticeboard
{
    std::array<std::atomic<bool>, PortCount> Busy;     ///< The game server on that port hosts a match. By the service.
    std::array<std::atomic<bool>, PortCount> Ended;    ///< It is gone, and the service hasn't taken note yet. By the launcher.
    std::atomic<int> Bots;                             ///< How many standby bots are wanted now. The service sets it.
};

/// Keeps everything running: the service itself, game servers and standby bots. Game servers outlive a service that falls over,
/// and their matches go on with the next one. All of them end with this process, whose death the kernel tells them.
class Launcher
{
public:
    struct Options
    {
        std::function<void()> Serve;      ///< The service, in a process of its own. Returns when it has been asked to end.
        std::filesystem::path Program;    ///< The game's: game servers and bots are the same program in other roles.
        std::filesystem::path Folder;     ///< For the data and logs of the children.
        std::string Backend;              ///< Where the service answers.
        int Workers = 0;                  ///< That wait for a match; those that host one come on top.
        int Matches = 0;                  ///< Most game servers at once, waiting ones included.
        int Bots = 0;                     ///< Standby bots that are always there. More come while all play and a match lacks one.
    };

    Launcher(Secrets keys, Noticeboard& board, Options options);
    /// Ends the children, politely first; the service last.
    ~Launcher();

    /// Call it a few times a second. False when the service can't even start.
    bool Step();

private:
    using Clock = std::chrono::steady_clock;

    struct Child
    {
        int Port = 0;    ///< A game server's port.
        int Slot = 0;    ///< A bot's slot. The service itself has neither.
        Clock::time_point Started;
        bool IsDismissed = false;

        bool IsService() const { return Port == 0 && Slot == 0; }
        std::string Name() const;
    };

    /// How many bots to keep, by what was wanted lately.
    int BotsToKeep();
    /// In the new process, `Main` never returns.
    void Fork(Child child, const std::function<void()>& main);
    void StartGame(Child child, const std::vector<std::string>& arguments, const std::string& secret);
    void Reap();
    void End(const std::function<bool(const Child&)>& which, std::chrono::milliseconds patience);

    Secrets _keys;
    Noticeboard& _board;
    Options _options;
    std::map<int, Child> _children;    ///< By process id.
    int _bots = 0;
    Clock::time_point _botsWanted;     ///< When `Bots` were last wanted.
    Clock::time_point _pauseUntil;     ///< A program that keeps falling over is not started without end.
    int _failures = 0;
    Clock::time_point _serveAt;        ///< The service's next start.
    bool _served = false;              ///< It ran for a while.
    bool _hopeless = false;            ///< It never did.
};

}
