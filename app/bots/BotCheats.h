#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/Names.h"
#include "base/Task.h"
#include "engine/world/Ref.h"
#include "platform/logic/Cheats.h"

namespace Zuvo::Platform
{
class NetPlayer;
}

namespace Zuvo::Shell
{

/// Presses cheats in a game, one after the other, and keeps the server's answers. Somebody else has to allow them to this bot's
/// user first: it says who it is and waits.
class BotCheats : public Tracked
{
public:
    static constexpr double UsualWait = 30.0;           ///< Seconds before it queues.
    static constexpr double UsualFinishAfter = 40.0;    ///< Seconds in the game before it ends it.

    /// Names with commas between: "god", "speed", "items", "finish"; others are skipped.
    BotCheats(std::string_view list, double wait, double finishAfter);

    Task<> WaitForGrant(App& app) const;
    /// Each frame.
    void Tick(App& app);
    /// What could be used, what was answered, the highest speed: "god+speed|God:Ok,Speed:Ok|speed=2.0".
    std::string Summary() const;

private:
    enum class Menu
    {
        Unwanted,
        Waiting,
        Open
    };

    void Hook();
    void TickMenu(App& app, double since);
    void Press(NetPlayer& player, double since);

    std::vector<Logic::CheatOp> _ops;
    const double _wait, _finishAfter;

    std::optional<double> _menuAt;    ///< Real time, once for the whole run.
    std::string _usable = "none";
    size_t _next = 0;                      ///< Index of the cheat to press next.
    std::vector<std::string> _answers;
    float _speed = 1.0f;
    Menu _menu;
};

}
