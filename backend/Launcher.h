#pragma once

#include <chrono>
#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "backend/Core.h"

namespace Zuvo::Backend
{

/// Keeps game servers and standby bots running. Each is the game's own program in another role; each gets its secret by the
/// environment and ends with the backend. Everything here happens on the main thread, whose end the kernel tells the children.
class Launcher
{
public:
    struct Options
    {
        std::filesystem::path Program;    ///< The game's.
        std::filesystem::path Folder;     ///< For the data and logs of the children.
        std::string Backend;              ///< Our own address.
        int Workers = 0;                  ///< That wait for a match; those that host one come on top.
        int Bots = 0;
    };

    Launcher(Core& core, Options options);
    /// Ends the children, politely first.
    ~Launcher();

    /// Some times a second.
    void Step();

private:
    using Clock = std::chrono::steady_clock;

    struct Child
    {
        int Port = 0;    ///< Of a worker.
        int Slot = 0;    ///< Of a bot.
        Clock::time_point Started;
    };

    void Start(Child child, const std::vector<std::string>& arguments, const std::string& secret);
    void Reap();
    void Ended(const Child& child);

    Core& _core;
    Options _options;
    std::map<int, Child> _children;    ///< By process id.
    Clock::time_point _pauseUntil;     ///< A program that keeps falling over is not started without end.
    int _failures = 0;
};

}
