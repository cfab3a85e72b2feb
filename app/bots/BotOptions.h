#pragma once

#include <optional>
#include <string>
#include <vector>

namespace Zuvo::Shell
{

/// What the launch options ask of a test bot. README.md lists them.
struct BotOptions
{
    BotOptions();

    // What it plays
    std::vector<std::string> Games;          ///< One after the other; at least one.
    std::optional<std::string> MapId;
    bool OwnCamp = false;                    ///< Survival: its own camp, not the next best one.
    bool Challenge = false;                  ///< Creative: a challenge, not its own plot.
    bool Level = false;                      ///< A level of its own making instead of all that.

    // For how long. Seconds
    double Seconds = 90.0;                   ///< A session.
    double Linger = 0.0;                     ///< In a finished one, once its rewards are there.
    int Sessions = 1;                        ///< Those after `Games` are up to its party's leader.
    double PauseBetween = 0.0;               ///< Before each further game of `Games`.
    std::optional<double> RejoinAfter;       ///< After the last session it leaves, waits this long, and comes back once.

    // Its name, and the friend it plays with
    std::string Name;
    std::string PairFolder;                  ///< See BotPairing.
    std::string PairRole;                    ///< "host" or "guest".
    std::string ClassKey;                    ///< Bought and picked first.
    std::optional<int> CampDifficulty;

    // What it checks besides
    bool Feed = false;
    struct CheatOptions
    {
        std::string List;
        double Wait, FinishAfter;
    };
    std::optional<CheatOptions> Cheats;

    bool IsGuest() const { return PairRole == "guest"; }
};

}
