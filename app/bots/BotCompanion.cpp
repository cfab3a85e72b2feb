#include "app/bots/BotCompanion.h"

#include <algorithm>
#include <cstdlib>

#include <fmt/format.h>

#include "app/StartTools.h"
#include "engine/device/Device.h"
#include "engine/net/NetManager.h"
#include "engine/world/Tasks.h"
#include "platform/core/App.h"
#include "platform/core/Log.h"
#include "platform/core/RealtimeClient.h"
#include "platform/core/account/AccountService.h"
#include "platform/core/social/ChatClient.h"
#include "platform/core/social/PartyClient.h"
#include "platform/logic/BackendWords.h"
#include "platform/net/NetworkBootstrap.h"
#include "platform/net/client/SessionCoordinator.h"
#include "platform/ui/Refusals.h"

namespace Zuvo::Shell
{

using Logic::FlowState;

namespace
{

using Seconds = std::chrono::duration<double>;

constexpr int FrameRate = 30;    // low, since many bots run on one machine
constexpr double PartyRefreshEvery = 15.0;
constexpr double ReadyEvery = 2.0;
constexpr double RewardsWithin = 20.0;
constexpr double StaysForResults = 12.0;    // so that winners don't stand on an empty stage
constexpr double LongestSignInPause = 30.0;

const bool Registered = StartTools::Register("-zuvo-bot-standby", [](const ToolStart& start)
{ start.Root.Add<BotCompanion>(*start.App, *start.Session, start.Slot); });

}

BotCompanion::BotCompanion(App& app, SessionCoordinator& session, int slot)
    : _app(app), _session(session), _net(NetworkBootstrap::Ensure(session.InWorld())), _play(app), _slot(slot)
{
}

void BotCompanion::Created()
{
    InWorld().FrameRate = FrameRate;
    _session.RewardsReceived.Always([this](const RewardDto& rewards) { _rewardedSession = rewards.SessionId; });
    _session.ReturnedHome.Always([this] { OnHome(); });
    _session.Flow().Changed.Always([this](FlowState from, FlowState to) { OnFlow(from, to); });
    _app.Party.Changed.Always([this] { OnParty(); });
    _app.Realtime.EventReceived.Always([this](const std::string& type, const Json&) { _isAwaited |= type == Logic::EventNames::PartyWaiting; });
    _app.Account.SignedOut.Always([this]
    {
        _signedIn = false;
        Start(SignIn());
    });
    Start(SignIn());
}

std::string BotCompanion::Line(const std::string& what) const
{
    return fmt::format("[companion] bot {} {}", _slot, what);
}

Task<> BotCompanion::SignIn()
{
    if (std::exchange(_signingIn, true))
        co_return;
    const char* key = std::getenv(KeyVariable);
    if (!key || !*key)
    {
        Log::Error("[companion] ZUVO_BOT_KEY is not set; a pool bot cannot sign in.");
        InWorld().Quit(NoKey);
        co_return;
    }
    for (int attempt = 0; !_app.Account.IsSignedIn(); ++attempt)
    {
        double pause = 0.0;
        try
        {
            co_await _app.Account.SignInAsBotAsync(key, _slot);
            break;
        }
        catch (const ApiException& refusal)
        {
            const bool refused = refusal.Code == Logic::Codes::Unauthorized || refusal.Code == Logic::Codes::NotFound;
            pause = refused ? LongestSignInPause : std::min(2.0 * attempt + 2.0, LongestSignInPause);
            Log::Warn(Line(fmt::format("sign-in failed ({}); again in {:.0f} s", refusal.Code, pause)));
        }
        co_await Delay(Seconds(pause));
    }
    _app.Realtime.Start();
    _signedIn = true;
    _signingIn = false;
    Log::Info(Line("signed in as " + _app.Account.Me()->Profile.DisplayName + " (" + Log::Short(_app.Account.UserId()) + ")"));
    co_await RefreshParty();
}

void BotCompanion::Update()
{
    if (!_signedIn)
        return;
    _app.Account.Tick();
    const double now = Clock::Real();
    _app.Chat.Tick(now);
    const FlowState state = _session.Flow().State();
    switch (state)
    {
    case FlowState::Home:
        return AtHome(now);
    case FlowState::InGame:
        _play.Tick();
        return _play.Outcome().empty() ? FollowLeader(now) : MatchOver(now);
    case FlowState::Results:
        return MatchOver(now);
    default:
        if (now - _stateSince <= StuckSeconds)
            return;
        Log::Error(Line(fmt::format("stuck in {} for {:.0f} s; restarting", NameOf(state), StuckSeconds)));
        InWorld().Quit(Stuck);
    }
}

// At home

void BotCompanion::AtHome(double now)
{
    if (now > _nextPartyRefresh)
    {
        _nextPartyRefresh = now + PartyRefreshEvery;
        Start(RefreshParty());
        _session.ResumeIfNeededAsync();
    }
    const PartyMemberDto* me = _app.Party.Member(_app.Account.UserId());
    if (me && !me->IsLeader && !me->Ready && !_readyBusy && now >= _nextReady)
    {
        _nextReady = now + ReadyEvery;
        Start(SayReady());
    }
}

Task<> BotCompanion::RefreshParty()
{
    if (const auto refusal = co_await RefusalOf(_app.Party.RefreshAsync()))
        Log::Warn(Line("party refresh failed: " + refusal->Code));
}

Task<> BotCompanion::SayReady()
{
    _readyBusy = true;
    std::string refused;
    try
    {
        co_await _app.Party.SetReadyAsync(true);
        Log::Info(Line("ready in party " + Log::Short(_partyId)));
    }
    catch (const ApiException& refusal)
    {
        refused = refusal.Code;
        Log::Warn(Line("ready failed: " + refused));
    }
    if (refused == Logic::Codes::NotInParty)
        co_await RefreshParty();
    _readyBusy = false;
}

void BotCompanion::OnHome()
{
    _play.Reset();
    _leaderGoneSince.reset();
    _overSince.reset();
    Log::Info(Line(fmt::format("home after {} session(s), {} MB", _sessions, Device::Memory().Resident >> 20)));
    Start(PickUpMissedSession());
}

Task<> BotCompanion::PickUpMissedSession()
{
    co_await Delay(Seconds(1));
    if (_session.Flow().State() == FlowState::Home)
        co_await _session.ResumeIfNeededAsync().Wait();
}

// In a session

void BotCompanion::FollowLeader(double now)
{
    if (!_app.Party.Current() || _checkingLeader || now < _nextLeaderCheck)
        return;
    _nextLeaderCheck = now + LeaderCheckSeconds;
    Start(CheckLeader());
}

Task<> BotCompanion::CheckLeader()
{
    _checkingLeader = true;
    const double now = Clock::Real();
    std::optional<PartyDto> party;
    bool answered = false;
    try
    {
        // Not the client's own copy, which would tell everybody.
        party = (co_await _app.Api.Get<PartyResponse>("/v1/parties/current")).Party;
        answered = true;
    }
    catch (const ApiException& refusal)
    {
        Log::Warn(Line("leader check failed: " + refusal.Code));
    }
    if (answered)
    {
        const Logic::SessionFlow& flow = _session.Flow();
        const std::vector<PartyMemberDto> members = party ? party->Members : std::vector<PartyMemberDto>();
        const auto leader = std::ranges::find(members, true, &PartyMemberDto::IsLeader);
        if (leader != members.end() && !leader->IsBot && leader->Activity == "IN_SESSION" && leader->SessionId == flow.SessionId())
            _leaderGoneSince.reset();
        else if (!_leaderGoneSince)
            _leaderGoneSince = now;
        else if (now - *_leaderGoneSince >= LeaderGoneGraceSeconds && flow.State() == FlowState::InGame)
            co_await Leave(party ? "the leader left" : "no party any more");
    }
    _checkingLeader = false;
}

void BotCompanion::MatchOver(double now)
{
    if (!_overSince)
        _overSince = now;
    const bool isPaid = _rewardedSession == _session.Flow().SessionId() && (_isAwaited || now - *_overSince > StaysForResults);
    if (!_net.IsConnectedClient() || isPaid || now - *_overSince > RewardsWithin)
        Start(Leave("match over"));
}

Task<> BotCompanion::Leave(std::string_view why)
{
    if (std::exchange(_leaving, true))
        co_return;
    const Logic::SessionFlow& flow = _session.Flow();
    Log::Info(Line(fmt::format("leaving {} {}: {}", flow.GameId(), Log::Short(flow.SessionId()), why)));
    const SharedTask<> home = flow.State() == FlowState::Results ? _session.BackToParty() : _session.Leave();
    try
    {
        co_await home.Wait();
    }
    catch (const std::exception& failure)
    {
        Log::Warn(Line(std::string("leave failed: ") + failure.what()));
    }
    _leaving = false;
}

// What it hears

void BotCompanion::OnFlow(FlowState from, FlowState to)
{
    _stateSince = Clock::Real();
    _leaderGoneSince.reset();
    if (to != FlowState::InGame || from == FlowState::Reconnecting)
        return;
    ++_sessions;
    _isAwaited = false;
    Log::Info(Line("playing " + _session.Flow().GameId() + " (" + Log::Short(_session.Flow().SessionId()) + ")"));
}

void BotCompanion::OnParty()
{
    const std::optional<PartyDto>& party = _app.Party.Current();
    const std::string id = party ? party->PartyId : "";
    if (std::exchange(_partyId, id) == id)
        return;
    Log::Info(Line(party ? fmt::format("joined party {} ({} members)", Log::Short(id), party->Members.size()) : "back in the pool"));
}

}
