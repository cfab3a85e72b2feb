/*
 * Runs a bot client through one or more matches with nobody at the controls and ends the process
 * with a summary. Begin signs in, prepares and queues; from there the session's flow and reward
 * events and the per-frame Update decide when to queue again, leave or stop. Both ways out of a
 * session, LeaveAndFinish and FinishFromHome, go through MoreGames, which either prepares a
 * further session or lets the run come to Finish. _finishing ties them together: while it is set,
 * Update does no more than smooth the frame time and OnFlow ignores coming home, until NextSession
 * clears it.
 */
#include "app/bots/BotDriver.h"

#include <algorithm>

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "app/StartTools.h"
#include "app/bots/BotPairing.h"
#include "app/bots/BotPreparation.h"
#include "app/bots/BotSummary.h"
#include "app/flow/GuestSignIn.h"
#include "engine/device/Device.h"
#include "engine/net/NetManager.h"
#include "engine/world/Tasks.h"
#include "platform/audio/voice/VoiceService.h"
#include "platform/core/App.h"
#include "platform/core/Log.h"
#include "platform/core/RealtimeClient.h"
#include "platform/core/account/AccountService.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/core/social/PartyClient.h"
#include "platform/logic/BackendWords.h"
#include "platform/logic/GameIds.h"
#include "platform/net/NetworkBootstrap.h"
#include "platform/net/client/SessionCoordinator.h"
#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Shell
{

using Logic::FlowState;
namespace GameIds = Logic::GameIds;

namespace
{

using Seconds = std::chrono::duration<double>;

/// On top of its play time, for everything around a session.
constexpr double RoomForTheWay = 180.0;
constexpr double PairingTime = 120.0;
// Seconds, counted from the first request of a QueueOnce call, during which a locked stage is
// asked for again.
constexpr double StageOpensWithin = 120.0;
constexpr int SeatTries = 15;
constexpr int MostRetries = 3;
// Added to the linger time, this caps the wait for rewards that may not come.
constexpr double RewardsWithin = 25.0;
constexpr double FeedCheckAfter = 8.0;

// Exists for its initialiser, which registers the bot at program start; the lambda adds the
// component once the tool is started.
const bool Registered = StartTools::Register("-zuvo-bot", [](const ToolStart& start) { start.Root.Add<BotDriver>(*start.App, *start.Session); });

}

// The header declares _options ahead of _game and _deadline, so it is built before they read it;
// reordering those members would break this. Games must hold at least one entry for front().
BotDriver::BotDriver(App& app, SessionCoordinator& session)
    : _app(app), _session(session), _net(NetworkBootstrap::Ensure(session.InWorld())), _play(app), _game(_options.Games.front()),
      _deadline(Clock::Real() + _options.Seconds + RoomForTheWay)
{
    if (_options.Feed)
        _feed.emplace(app);
    if (_options.Cheats)
        _cheats.emplace(_options.Cheats->List, _options.Cheats->Wait, _options.Cheats->FinishAfter);
}

void BotDriver::Created()
{
    // Both handlers are in place before Begin starts, so no flow change or reward that the bot's
    // own queueing leads to is missed.
    _session.RewardsReceived.Always([this](const RewardDto& rewards) { OnRewards(rewards); });
    _session.Flow().Changed.Always([this](FlowState from, FlowState to) { OnFlow(from, to); });
    Start(Begin());
}

// On the way into a session

Task<> BotDriver::Begin()
{
    // Nobody awaits this task for its result, so refusals and a late partner are turned into a
    // finish reason here.
    try
    {
        co_await SetUp();
    }
    catch (const ApiException& refusal)
    {
        Log::Error("[bot] setup failed: " + refusal.Code + " " + refusal.what());
        Finish("setup_failed:" + refusal.Code);
    }
    catch (const BotPairing::TimedOut& late)
    {
        Log::Error(std::string("[bot] pairing failed: ") + late.what());
        Finish("pairing_failed");
    }
}

Task<> BotDriver::SetUp()
{
    co_await GuestSignIn::WithName(_app, _options.Name, "en");
    _app.Realtime.Start();
    // Gives up at the deadline too, so a connection that does not come cannot hold this task for
    // good.
    co_await WaitUntil([this] { return _app.Realtime.State() == RealtimeState::Online || Clock::Real() > _deadline; });

    if (!_options.PairFolder.empty())
    {
        // A guest leaves the queueing to its host and skips all the preparation below; OnFlow
        // takes over when the session comes.
        if (_options.IsGuest())
        {
            co_await BotPairing::Guest(_app, _options.PairFolder, Clock::Real() + PairingTime);
            Log::Info("[bot] waiting for the host to start");
            co_return;
        }
        if (_options.PairRole == "host")
            co_await BotPairing::Host(_app, _options.PairFolder, Clock::Real() + PairingTime);
    }
    if (!_options.ClassKey.empty())
    {
        // An empty answer keeps the present _classResult. Rewards with class progress overwrite it
        // later.
        const std::string picked = co_await BotPreparation::BuyAndPickClass(_app, _options.ClassKey);
        if (!picked.empty())
            _classResult = picked;
    }
    if (_options.CampDifficulty)
        co_await BotPreparation::SetCampDifficulty(_app, *_options.CampDifficulty);
    // The level flow takes the place of QueueOnce. From here on _level is set, so QueuesItself is
    // false and MoreGames asks it for further sessions.
    if (_options.Level)
    {
        _level.emplace(_app);
        co_await _level->Start();
        co_return;
    }
    if (_cheats)
        co_await _cheats->WaitForGrant(_app);
    co_await QueueOnce();
}

Task<> BotDriver::QueueOnce()
{
    // These games are played at a place that belongs to a user, so the request names the bot
    // itself as target. Survival without OwnCamp, or Creative with a challenge, goes out without
    // one.
    const bool ownPlace =
        _game == GameIds::House || (_game == GameIds::Creative && !_options.Challenge) || (_game == GameIds::Survival && _options.OwnCamp);
    const QueueRequest request{.GameId = _game,
                               .ProtocolVersion = Logic::ProtocolVersions::For(_game),
                               .Mode = std::string(Matchmaking::Quick),
                               .Platform = "test",
                               .InputType = "none",
                               .Target = ownPlace ? std::optional(_app.Account.UserId()) : std::nullopt,
                               .MapId = _options.MapId};
    const double opensUntil = Clock::Real() + StageOpensWithin;
    bool toldLocked = false;
    for (int tries = 0;; ++tries)
    {
        // Set in the handler but waited for after it, because C++ does not allow co_await inside a
        // catch block.
        Seconds pause;
        try
        {
            co_await _app.Api.Post<void>("/v1/matchmaking/queue", request);
            Log::Info("[bot] queued for " + _game + (request.MapId ? " (" + *request.MapId + ")" : ""));
            co_return;
        }
        catch (const ApiException& refusal)
        {
            // Tries 0 to 14 wait 2 s each, so the sixteenth request to be refused this way throws
            // after about 30 s. Waits for a locked stage raise the same counter.
            if (refusal.Code == Logic::Codes::InSession && tries < SeatTries)
                pause = Seconds(2);
            else if (refusal.Code == Logic::Codes::StageLocked && request.MapId && Clock::Real() < opensUntil)
            {
                pause = Seconds(3);
                // The exchange lets this be logged once, not every 3 s.
                if (!std::exchange(toldLocked, true))
                    Log::Info("[bot] " + *request.MapId + " is locked: waiting for it to open (user " + _app.Account.UserId() + ")");
            }
            else
                throw;
        }
        co_await Delay(pause);
    }
}

Task<> BotDriver::QueueAgain()
{
    // Counts over the whole run, as NextSession does not reset it. Calls one to three see 0, 1 and
    // 2 and go on; the fourth sees 3 and ends the run.
    if (_retries++ >= MostRetries)
    {
        Finish(_connected ? "entry_failed" : "never_connected");
        co_return;
    }
    const std::string& why = _session.LastError();
    Log::Warn("[bot] did not get into " + _game + " (" + (why.empty() ? "no reason" : why) + "); queueing again");
    co_await Delay(Seconds(3));
    // Much can happen in those 3 s: the run may have ended, or a session may have begun after all.
    // Queueing then would ask for a second one.
    if (_finishing || _session.Flow().State() != FlowState::Home)
        co_return;
    try
    {
        co_await QueueOnce();
    }
    catch (const ApiException& refusal)
    {
        Log::Error("[bot] queue for " + _game + " failed: " + refusal.Code);
        Finish("queue_failed:" + refusal.Code);
    }
}

Task<> BotDriver::StayReady()
{
    const double until = Clock::Real() + 120.0;
    // Starts only make sense once NextSession has cleared _finishing, else the loop ends at once.
    while (!_finishing && _session.Flow().State() != FlowState::InGame && Clock::Real() < until)
    {
        try
        {
            // Refreshed first, so that the test below sees the party as it is now. The ready call
            // is then made only by a member who is not the leader and not yet ready.
            co_await _app.Party.RefreshAsync();
            if (const PartyMemberDto* me = _app.Party.Member(_app.Account.UserId()); me && !me->IsLeader && !me->Ready)
                co_await _app.Party.SetReadyAsync(true);
        }
        catch (const ApiException& refusal)
        {
            Log::Warn("[bot] ready failed: " + refusal.Code);
        }
        co_await Delay(Seconds(1.5));
    }
}

// In the session

void BotDriver::OnFlow(FlowState from, FlowState to)
{
    const double now = Clock::Real();
    if (to == FlowState::InGame)
    {
        const SessionJoinDto* join = _session.Current();
        const std::string sessionId = join ? join->SessionId : "", gameId = join ? join->GameId : "";
        // The same id again means that the connection was lost and regained. NextSession keeps
        // _sessionId, so a Rejoin that lands in the same session counts as well.
        if (_connected && sessionId == _sessionId)
            ++_reconnects;
        _connected = _inGame = true;
        _sessionId = sessionId;
        // A reconnect does not list the game twice. After a session with an outcome the last entry
        // is that outcome in brackets, so the same game is listed again: "A,(results),A".
        if (!gameId.empty() && (_played.empty() || _played.back() != gameId))
            _played.push_back(gameId);
        // Kept through a reconnect, so play time runs from the first entry.
        if (!_startedPlaying)
            _startedPlaying = now;
    }
    // Coming home from a space is left to MoveOnAfterSpace, which first waits to see whether the
    // bot stays there.
    if (to != FlowState::Home || _finishing || (!_played.empty() && GameIds::IsSpace(_played.back())))
        return;
    // Still _inGame without _finishing means the session ended by itself. Otherwise the bot never
    // got in, and it queues again unless a host or the level flow does that.
    if (_inGame)
        Start(FinishFromHome());
    else if (from != FlowState::Results && QueuesItself())
        Start(QueueAgain());
}

void BotDriver::OnRewards(const RewardDto& rewards)
{
    _rewards = rewards;
    // LeaveAfterMatch counts the linger time from here.
    _rewardsAt = Clock::Real();
    const auto& progress = rewards.ClassProgress;
    if (!progress || progress->Deeds.size() < 2)
        return;
    // With level 2 before, 3 after and deeds 4 and 1 this gives "key:2>3:4/1". Both deeds are
    // read, hence the size test above.
    _classResult = fmt::format("{}:{}>{}:{}/{}", progress->Key, progress->LevelBefore, progress->Level, progress->Deeds[0], progress->Deeds[1]);
    Log::Info(fmt::format("[bot] class progress: {} level {} -> {}, deeds {}/{}", progress->Key, progress->LevelBefore, progress->Level,
                          progress->Deeds[0], progress->Deeds[1]));
}

void BotDriver::Update()
{
    // Comes before the early return so that smoothing goes on while the bot leaves.
    _frameSeconds = Approach(_frameSeconds, Clock::Delta(), 5.0f, Clock::Delta());
    const double now = Clock::Real();
    if (_finishing)
        return;
    if (now > _deadline)
        return Finish(_connected ? "time_up" : "never_connected");
    if (_cheats)
        _cheats->Tick(_app);
    // The order matters: the play is ticked only if neither check has begun to leave, and nothing
    // below runs until the tick returns true.
    if (LeaveAfterMatch(now) || MoveOnAfterSpace(now) || !_play.Tick())
        return;
    if (_feed && !_feed->Started() && _startedPlaying && now - *_startedPlaying > FeedCheckAfter && !_sessionId.empty())
        Start(_feed->InSession(_sessionId, _session.Current() ? _session.Current()->GameId : ""));
    Measure(now);
    if (_startedPlaying && now - *_startedPlaying > _options.Seconds)
    {
        // May be empty when time runs out in the middle of a match; NextSession then lists no
        // outcome.
        _outcome = _play.Outcome();
        Start(LeaveAndFinish());
    }
}

bool BotDriver::LeaveAfterMatch(double now)
{
    // The play's own outcome wins; the results screen counts only when it has none.
    std::string outcome = _play.Outcome();
    if (outcome.empty() && _inGame && _session.Flow().State() == FlowState::Results)
        outcome = "results";
    if (outcome.empty())
        return false;
    // Stamped once, since the outcome is seen again in each frame of the wait.
    if (!_matchOverAt)
        _matchOverAt = now;
    // Stays while connected until the rewards have lingered, or the cap is reached. With Linger 5,
    // rewards 3 s after the end let it go at 8 s; without them it goes after 30 s. A lost
    // connection ends the wait at once.
    if (_net.IsConnectedClient() && !(_rewards && now - _rewardsAt >= _options.Linger) && now - *_matchOverAt <= _options.Linger + RewardsWithin)
        return false;
    _outcome = std::move(outcome);
    Start(LeaveAndFinish());
    return true;
}

bool BotDriver::MoveOnAfterSpace(double now)
{
    // Any frame in which this is not so restarts the count, so the 20 s must be unbroken.
    if (!_connected || _session.Flow().State() != FlowState::Home || _played.empty() || !GameIds::IsSpace(_played.back()))
        _homeSince.reset();
    else if (!_homeSince)
        _homeSince = now;
    else if (now - *_homeSince > 20.0)
    {
        _homeSince.reset();
        Log::Warn("[bot] the space ended without us leaving; moving on");
        Start(FinishFromHome());
        return true;
    }
    return false;
}

void BotDriver::Measure(double now)
{
    if (now <= _nextRttSample || !_net.IsConnectedClient())
        return;
    // At most one sample a second, which keeps the average in Finish independent of the frame
    // rate.
    _nextRttSample = now + 1.0;
    const int rtt = _net.RoundTripMs();
    ++_rttCount;
    _rttSum += rtt;
    _rttMax = std::max(_rttMax, rtt);
    _maxPlayers = std::max(_maxPlayers, static_cast<int>(NetPlayer::All().size()));
}

// Leaving it

Task<> BotDriver::LeaveAndFinish()
{
    // A second start does nothing. Set before Leave, so that OnFlow does not take the way home for
    // a session that ended by itself.
    if (std::exchange(_finishing, true))
        co_return;
    // Needs this session's id and rewards, and NextSession drops the rewards.
    if (_feed && _feed->Started())
        co_await _feed->BeforeLeave(_sessionId, LastGame(), _rewards);
    co_await Leave();
    const bool more = co_await MoreGames();
    if (more)
        co_return;
    // The exchange runs only when a rejoin was asked for, and allows one in the whole run.
    if (_options.RejoinAfter && !std::exchange(_rejoined, true))
        co_await Rejoin();
    else
        Finish("completed");
}

Task<> BotDriver::Leave()
{
    try
    {
        // The results screen has its own way home. A failure in either is only logged, so the run
        // still goes on to its next game or summary.
        const SharedTask<> home = _session.Flow().State() == FlowState::Results ? _session.BackToParty() : _session.Leave();
        co_await home.Wait();
    }
    catch (const std::exception& failure)
    {
        Log::Warn(std::string("[bot] leave failed: ") + failure.what());
    }
}

Task<> BotDriver::FinishFromHome()
{
    _finishing = true;
    if (_feed && _feed->Started())
    {
        // Rewards can arrive after the bot is home. The id test keeps those of an earlier session
        // from ending the wait.
        co_await WaitUntil([this] { return _rewards && _rewards->SessionId == _sessionId; }, Seconds(20));
        co_await _feed->BeforeLeave(_sessionId, LastGame(), _rewards);
    }
    const bool more = co_await MoreGames();
    if (!more)
        Finish("returned_home");
}

Task<bool> BotDriver::MoreGames()
{
    ++_sessionsDone;
    // Bytes to megabytes: 314572800 >> 20 is 300.
    _rssAfter.push_back(std::to_string(Device::Memory().Resident >> 20));
    // Also the index of the next game: SetUp queued for Games[0], so one finished session leads to
    // Games[1].
    const auto done = static_cast<size_t>(_sessionsDone);
    if (done >= _options.Games.size() && !_level)
    {
        // The list is used up, but more sessions may be wanted. With two games and Sessions 3, the
        // bot waits in its party after the second and stops after the third.
        if (_sessionsDone >= _options.Sessions)
            co_return false;
        Log::Info("[bot] waiting for the next game");
        NextSession();
        Start(StayReady());
        co_return true;
    }

    const bool listed = done < _options.Games.size();
    try
    {
        if (listed)
        {
            _game = _options.Games[done];
            co_await Delay(Seconds(_options.PauseBetween));
            Log::Info("[bot] next game: " + _game);
            // Must come before queueing: Update stands still while _finishing is set, and OnFlow
            // would keep the old _startedPlaying.
            NextSession();
            co_await QueueOnce();
            co_return true;
        }
        const bool another = co_await _level->Next();
        if (another)
            NextSession();
        co_return another;
    }
    catch (const ApiException& refusal)
    {
        Log::Error(listed ? "[bot] queue for " + _game + " failed: " + refusal.Code
                          : "[bot-level] " + _level->Stage() + " failed: " + refusal.Code + " " + refusal.what());
        co_return false;
    }
}

Task<> BotDriver::Rejoin()
{
    Log::Info(fmt::format("[bot] left; coming back in {:.0f} s", *_options.RejoinAfter));
    co_await Delay(Seconds(*_options.RejoinAfter));
    // NextSession clears the rewards, yet the summary should still show them if the second visit
    // brings none.
    const std::optional<RewardDto> rewards = _rewards;
    NextSession();
    _rewards = rewards;
    try
    {
        co_await QueueOnce();
    }
    catch (const ApiException& refusal)
    {
        Finish("rejoin_failed:" + refusal.Code);
    }
}

void BotDriver::NextSession()
{
    // Moves the outcome into the list and empties it, so it cannot be taken for the next
    // session's.
    if (!_outcome.empty())
        _played.push_back("(" + std::exchange(_outcome, {}) + ")");
    _play.Reset();
    _rewards.reset();
    _matchOverAt.reset();
    _startedPlaying.reset();
    _inGame = _finishing = false;
    _deadline = Clock::Real() + _options.Seconds + RoomForTheWay;
}

void BotDriver::Finish(std::string_view reason)
{
    _finishing = true;
    const MotorDiagnostics& motor = PredictedMotor::Stats();
    const Device::MemoryFacts memory = Device::Memory();
    // The round trip is an average, with the divisor held at 1 or more for a run without samples.
    // The frame time is held at 0.001 or more, so Fps cannot exceed 1000. MaxCorrection keeps two
    // decimals: 0.1234 becomes 0.12.
    BotSummary{
        .Game = _game,
        .Connected = _connected,
        .Session = _sessionId,
        .Reconnects = _reconnects,
        .RttMs = _rttSum / std::max(_rttCount, 1),
        .RttMaxMs = _rttMax,
        .RttSamples = _rttCount,
        .Reason = std::string(reason),
        .Outcome = _outcome,
        .Played = fmt::format("{}", fmt::join(_played, ",")),
        .Coins = _rewards ? _rewards->Coins : 0,
        .Xp = _rewards ? _rewards->Xp : 0,
        .Feed = _feed ? _feed->Result() : "-",
        .Class = _classResult,
        .Voice = _app.Voice ? _app.Voice->Summary() : "-",
        .Cheats = _cheats ? _cheats->Summary() : "-",
        .FeedVoice = _feed ? _feed->Voice() : "-",
        .FeedSeen = _feed ? _feed->SeenOthers() : 0,
        .Level = _level ? _level->Result() : "-",
        .Players = _maxPlayers,
        .Mispredict = motor.Mispredictions,
        .Snaps = motor.HardSnaps,
        .LateFrames = motor.LateSnapshotFrames,
        .InterpMs = static_cast<int>(std::nearbyint(motor.WidestInterpDelay * 1000.0f)),
        .MaxCorrection = std::nearbyint(motor.MaxCorrection * 100.0) / 100.0,
        .EngineMb = memory.Resident >> 20,
        .RssAfterGames = fmt::format("{}", fmt::join(_rssAfter, ",")),
        .GcMb = memory.HeapInUse >> 20,
        .Fps = static_cast<int>(std::nearbyint(1.0f / std::max(_frameSeconds, 0.001f))),
    }.Write();
    // The exit code tells whether the bot was ever in a session, not how the run ended; that is in
    // the reason.
    InWorld().Quit(_connected ? 0 : 1);
}

}
