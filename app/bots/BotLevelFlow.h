#pragma once

#include <string>
#include <string_view>

#include "app/Names.h"
#include "base/Task.h"
#include "engine/web/Json.h"
#include "games/parkour/logic/maps/UserMap.h"

namespace Zuvo::Shell
{

/// The life of a level that players make: built, beaten by its maker, submitted, published, played by others. The sessions between
/// its steps are played by whoever drives the bot.
class BotLevelFlow
{
public:
    explicit BotLevelFlow(App& app) : _app(app) {}

    /// Builds the level and asks for the session in which its maker has to beat it.
    Task<> Start();
    /// After each session. True when it has asked for another one.
    Task<bool> Next();

    /// How far it has got: the name of the last step that went well.
    const std::string& Stage() const { return _stage; }
    /// "played(plays=1):lvl_8c…:v9": stage, level and version.
    std::string Result() const;

    static Games::Parkour::Logic::UserMap Course(std::string name);

private:
    Task<bool> Publish();
    Task<> AskToPlay();
    Task<bool> CountPlays();

    std::string Path(std::string_view what = {}) const { return "/v1/levels/" + _levelId + std::string(what); }

    App& _app;
    std::string _stage = "none";
    std::string _levelId;
    std::string _versionPlayed;    ///< Of the latest match on the level.
};

}
