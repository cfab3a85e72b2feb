#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/Names.h"
#include "base/Task.h"

namespace Zuvo::Platform
{
struct RewardDto;
}

namespace Zuvo::Shell
{

/// Posts, reacts and comments while the bot plays, and looks whether the feed shows it all. It never throws: the first thing that
/// went wrong stands in its result.
class BotFeedCheck
{
public:
    explicit BotFeedCheck(App& app) : _app(app) {}

    /// Once, some time into a session.
    Task<> InSession(std::string sessionId, std::string gameId);
    /// Before the bot leaves, with what the session brought if that is known.
    Task<> BeforeLeave(std::string sessionId, std::string gameId, std::optional<RewardDto> rewards);

    bool Started() const { return _started; }
    /// "ok:text+photo+thumb", or the step that failed and why.
    std::string Result() const;
    /// How the voice chat did meanwhile.
    const std::string& Voice() const { return _voice; }
    /// Posts of the session's other bots.
    int SeenOthers() const { return _seenOthers; }

private:
    Task<> Guarded(Task<> checks);
    Task<> Post(std::string sessionId, std::string gameId);
    Task<> Invite(std::string sessionId);
    Task<> Write(std::string text);
    Task<> ShowPhoto(std::string text);
    Task<> Answer();
    Task<> LookBack(std::string sessionId, std::string gameId, std::optional<RewardDto> rewards);
    void Passed(std::string_view check) { _passed.emplace_back(check); }

    App& _app;
    bool _started = false;
    std::string_view _step = "start";
    std::vector<std::string> _passed;
    std::string _failed;
    std::string _postId;    ///< The posted photo's id.
    std::string _voice = "-";
    int _seenOthers = 0;
};

}
