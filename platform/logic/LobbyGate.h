#pragma once

#include <algorithm>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace Zuvo::Platform::Logic
{

/// Whom a match still waits for before it starts: every person that is expected, and bots a little longer.
class LobbyGate
{
public:
    static constexpr double BotGraceSeconds = 4.0;    ///< After the people are complete.

    LobbyGate() = default;
    /// The expected players may include the bots.
    LobbyGate(const std::vector<std::string>& expected, const std::vector<std::string>& expectedBots)
    {
        for (const std::string& bot : expectedBots)
            if (!bot.empty())
                _bots.insert(bot);
        for (const std::string& user : expected)
            if (!user.empty() && !_bots.contains(user))
                _people.insert(user);
    }

    /// How many are still to come; 0 lets the match start. `isPresent` is asked for user ids, `now` is any clock in seconds. Ask
    /// once a frame at most: it remembers when the people were complete.
    template <typename IsPresent>
    int Missing(const IsPresent& isPresent, double now)
    {
        const auto absent = [&](const std::set<std::string, std::less<>>& users)
        { return static_cast<int>(std::count_if(users.begin(), users.end(), [&](const std::string& user) { return !isPresent(user); })); };

        const int people = absent(_people);
        if (people > 0)
        {
            _completeSince.reset();
            return people + absent(_bots);
        }
        if (!_completeSince)
            _completeSince = now;
        return now - *_completeSince < BotGraceSeconds ? absent(_bots) : 0;
    }

private:
    std::set<std::string, std::less<>> _people;
    std::set<std::string, std::less<>> _bots;
    std::optional<double> _completeSince;
};

}
