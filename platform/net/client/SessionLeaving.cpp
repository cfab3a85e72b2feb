#include "engine/net/NetManager.h"
#include "platform/core/App.h"
#include "platform/core/ApiClient.h"
#include "platform/core/Loc.h"
#include "platform/core/Log.h"
#include "platform/core/ZuvoInput.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/logic/BackendWords.h"
#include "platform/net/client/SessionCoordinator.h"
#include "platform/net/player/NetPlayer.h"

// The session coordinator's way home: leaving, results, and what remains to be put away.
namespace Zuvo::Platform
{

using Logic::FlowSignal;
using Logic::FlowState;

namespace
{

/// So the worker hears of a leave, not of a drop.
void SayLeaving()
{
    if (NetPlayer* player = NetPlayer::Local(); player && player->IsSpawned())
        player->LeaveRpc();
}

}

SharedTask<> SessionCoordinator::GoHome(std::string error, std::chrono::duration<double> after)
{
    // One way home at a time.
    if (!_goHome.IsUnderWay())
        _goHome = Begin(GoHomeCore(std::move(error), after));
    return _goHome;
}

Task<> SessionCoordinator::GoHomeCore(std::string error, std::chrono::duration<double> after)
{
    if (after.count() > 0.0)
        co_await Delay(after);
    _flow.BeginLeaving();
    co_await WaitForShutdown();
    NetPlayer::ResetStatics();
    _app.Input.DisableGameplay();
    _app.ReleaseGameplayCamera();
    if (InWorld().SceneName() != HomeScene && !InWorld().LoadScene(HomeScene))
        Log::Error("There is no home scene.");
    while (InWorld().IsLoading())
        co_await NextFrame();
    _current.reset();
    _flow.ArriveHome();
    if (!error.empty())
        _lastError = error;
    ReturnedHome.Raise();
}

/// Buttons get pressed twice.
SharedTask<> SessionCoordinator::LeaveOnce(Task<> leave)
{
    // A player who is being fetched into their next match is on the way home already: leaving once more would cancel that match.
    if (_goHome.IsUnderWay())
        return _goHome;
    if (!_leave.IsUnderWay())
        _leave = Begin(std::move(leave));
    return _leave;
}

SharedTask<> SessionCoordinator::Leave()
{
    return LeaveOnce(LeaveSession());
}

Task<> SessionCoordinator::LeaveSession()
{
    _flow.BeginLeaving();
    ++_joinSerial;
    _noResume = SessionNow();
    SayLeaving();
    co_await TellLeaving("Leave call");
    _flow.Apply(FlowSignal::LeftSession);
    co_await GoHome().Wait();
}

Task<> SessionCoordinator::TellLeaving(std::string name)
{
    // The game server frees the seat as well: nobody waits long for the backend here.
    const SharedTask<> call = Begin(LeaveCall(std::move(name), SessionNow()));
    const std::function<bool()> isSaid = [call] { return call.IsDone(); };
    co_await WaitUntil(isSaid, std::chrono::milliseconds(1500));
}

Task<> SessionCoordinator::LeaveCall(std::string name, std::string sessionId)
{
    try
    {
        const JsonObject body{{"sessionId", sessionId}};
        co_await _app.Api.Post<void>("/v1/sessions/current/leave", body);
    }
    catch (const ApiException& refusal)
    {
        Log::Info(name + ": " + refusal.Code);
    }
}

void SessionCoordinator::LeaveSpace()
{
    if (_goHome.IsUnderWay())
        return;
    SayLeaving();
    _flow.Apply(FlowSignal::LeftSession);
    GoHome({}, std::chrono::milliseconds(200));
}

void SessionCoordinator::ShowResults()
{
    _flow.Apply(FlowSignal::SessionEnded);
}

SharedTask<> SessionCoordinator::BackToParty()
{
    return LeaveOnce(LeaveResults());
}

Task<> SessionCoordinator::LeaveResults()
{
    _noResume = SessionNow();
    _flow.Apply(FlowSignal::ResultsDismissed);
    _flow.BeginLeaving();
    SayLeaving();    // No other server takes the player in before this one has let go.
    co_await TellLeaving("Leave after results");
    co_await GoHome().Wait();
}

SharedTask<> SessionCoordinator::PlayAgain(bool fresh)
{
    if (_leave.IsUnderWay())
        return _leave;
    SessionJoinDto last = _current.value_or(SessionJoinDto());
    const SharedTask<> home = BackToParty();
    return last.GameId.empty() ? home : Begin(QueueAgain(home, std::move(last), fresh));
}

Task<> SessionCoordinator::QueueAgain(SharedTask<> home, SessionJoinDto last, bool fresh)
{
    co_await home.Wait();
    std::string refused;
    try
    {
        const std::function<bool()> atHome = [this] { return _flow.State() == FlowState::Home; };
        co_await Matchmaking::PlayAgain(_app, last.GameId, last.MapId, fresh, atHome);
    }
    catch (const ApiException& refusal)
    {
        refused = refusal.Code == Logic::Codes::MembersNotReady ? _app.Loc.T("party.not_ready") : ErrorText::For(_app.Loc, refusal);
    }
    if (!refused.empty())
        PlayAgainRefused.Raise(refused);
}

Task<> SessionCoordinator::FreeSeatAsync(std::string code)
{
    // In any other state the player is using that seat or search.
    if (_flow.State() != FlowState::Home)
        co_return;
    const bool isSeat = code == Logic::Codes::InSession;
    try
    {
        if (isSeat)
            co_await _app.Api.Post<void>("/v1/sessions/current/leave");
        else
            co_await _app.Api.Delete<void>("/v1/matchmaking/queue");
        Log::Info(std::string("Gave a stale ") + (isSeat ? "seat" : "search") + " back before queueing again.");
    }
    catch (const ApiException& refusal)
    {
        Log::Info("Could not give the stale " + code + " back: " + refusal.Code);
    }
}

}
