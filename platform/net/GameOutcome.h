#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace Zuvo::Platform
{

/// Progress of a player's character class; the class says what the two deeds are.
struct ClassDeedsOutcome
{
    int ClassId = 0;
    int A = 0;
    int B = 0;
};

struct PlayerOutcome
{
    std::string UserId;
    bool Completed = false;              ///< Finished or won, in the game's own sense.
    float ActiveSeconds = 0.0f;          ///< Really played.
    std::optional<int> Placement;        ///< 1 is first.
    std::optional<int> Score;
    std::map<std::string, double> Stats;    ///< The game's own counters, such as "blocksPlaced".
    std::optional<ClassDeedsOutcome> ClassDeeds;
    std::vector<std::string> Cheats;     ///< The worker fills it in.
};

/// How a match ended. The game hands it to `GameRunner::Finish`, the worker posts it, and the backend pays.
struct GameOutcome
{
    std::string Outcome;                 ///< The game's own word; "aborted" when nothing came of it.
    float DurationSeconds = 0.0f;
    std::vector<PlayerOutcome> Players;
};

}
