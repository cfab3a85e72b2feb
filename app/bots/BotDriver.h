#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/bots/BotCheats.h"
#include "app/bots/BotFeedCheck.h"
#include "app/bots/BotLevelFlow.h"
#include "app/bots/BotOptions.h"
#include "app/bots/BotPlay.h"
#include "engine/world/Component.h"
#include "platform/logic/SessionFlow.h"
#include "platform/records/ProgressRecords.h"

namespace Zuvo
{
class NetManager;
}

namespace Zuvo::Platform
{
class SessionCoordinator;
}

namespace Zuvo::Shell
{

/// The test bot: signs in as a new guest, queues, plays, leaves, and does so again as often as it was asked to. It ends the process
/// with one line about all of it, "[bot-summary] {…}", and with 0 when it has been in a game, else 1.
class BotDriver final : public Component
{
public:
    BotDriver(App& app, SessionCoordinator& session);

    void Created() override;
    void Update() override;

private:
    // On the way into a session
    Task<> Begin();
    Task<> SetUp();
    Task<> QueueOnce();
    /// Tries once more when the way into a session has failed.
    Task<> QueueAgain();
    /// Keeps saying that it is ready, for a session that somebody else starts.
    Task<> StayReady();
    bool QueuesItself() const { return !_level && !_options.IsGuest(); }

    // In the session
    void OnFlow(Logic::FlowState from, Logic::FlowState to);
    void OnRewards(const RewardDto& rewards);
    /// Leaves once the match has an outcome and there is nothing left to wait for. True when it does.
    bool LeaveAfterMatch(double now);
    /// Goes on once the hub or a house has sent it home: these have no results, they only end. True when it does.
    bool MoveOnAfterSpace(double now);
    void Measure(double now);

    // Leaving it
    Task<> LeaveAndFinish();
    Task<> Leave();
    Task<> FinishFromHome();
    /// True when another session follows.
    Task<bool> MoreGames();
    Task<> Rejoin();
    void NextSession();
    void Finish(std::string_view reason);

    const std::string& LastGame() const { return _played.empty() ? _game : _played.back(); }

    App& _app;
    SessionCoordinator& _session;
    NetManager& _net;
    const BotOptions _options;
    BotPlay _play;
    std::optional<BotFeedCheck> _feed;
    std::optional<BotCheats> _cheats;
    std::optional<BotLevelFlow> _level;

    // The run
    std::string _game;                       ///< The last one it queued for.
    double _deadline;                        ///< Real time, as all times here.
    bool _finishing = false;                 ///< It is leaving, or done: coming home now is no accident.
    bool _rejoined = false;
    int _sessionsDone = 0;
    int _retries = 0;
    std::optional<double> _homeSince;        ///< When it came home from the hub or a house.

    // The session
    std::string _sessionId;
    bool _inGame = false;
    std::optional<double> _startedPlaying;
    std::optional<double> _matchOverAt;
    std::string _outcome;
    std::optional<RewardDto> _rewards;
    double _rewardsAt = 0.0;

    // For the summary
    bool _connected = false;                 ///< Has been in a session.
    int _reconnects = 0;
    std::vector<std::string> _played;        ///< Games, each followed by its outcome in brackets.
    std::string _classResult = "-";
    std::vector<std::string> _rssAfter;    ///< Megabytes, after each session.
    double _nextRttSample = 0.0;
    int _rttSum = 0, _rttMax = 0, _rttCount = 0;
    int _maxPlayers = 0;
    float _frameSeconds = 0.0f;              ///< Smoothed.
};

}
