/*
 * Plays a builder without a human, to exercise a session and report how it went. Each Tick walks
 * towards one standing place and hands over to one script, chosen by session mode, launch argument
 * and what this process built before. The scripts are small state machines: _phase names the step,
 * Enter restarts its clock, and _next spaces the requests out. Answers arrive later through
 * ResultReceived or as replicated values, so a script moves on by what it sees, not by what it
 * sent. Setting _outcome ends everything, since Tick then returns at once.
 */
#include "games/creative/bot/CreativeBotPilot.h"

#include <algorithm>

#include <boost/describe/enum_to_string.hpp>
#include <fmt/format.h>

#include "engine/world/Tasks.h"
#include "engine/world/World.h"
#include "games/creative/logic/PlotRules.h"
#include "games/creative/session/CreativeAgent.h"
#include "games/creative/session/CreativeRunner.h"
#include "games/creative/session/PlotSpace.h"
#include "games/creative/world/CreativeWorld.h"
#include "platform/core/ApiClient.h"
#include "platform/core/App.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Log.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Creative
{

using namespace Platform;

namespace
{

constexpr Int3 Stand{10, 0, 5};    // everything the scripts build is in reach from here
constexpr double PhaseTimeout = 90.0;

/// The last plot that this process built and saw saved.
struct
{
    int Blocks = -1;
    std::string OwnerId;
} LastBuild;

// The value doesn't matter; initialising it registers the pilot for this runner at program start.
const bool Registered = BotPilots::Register<CreativeRunner, CreativeBotPilot>();

void Report(const std::string& text)
{
    Log::Info("[creative-bot] " + text);
}

uint8_t Kind(std::string_view name)
{
    // A negative index is raised to 0, so that it can't wrap around in the cast to a byte.
    return static_cast<uint8_t>(std::max(0, Logic::PlotRules::KindIndex(name)));
}

void Place(CreativeAgent& me, const Int3& cell, std::string_view kind)
{
    // Coordinates travel as bytes, so cells must lie within 0 to 255. The rotation is always 0;
    // turning takes a request of its own.
    me.PlaceRpc(static_cast<uint8_t>(cell.x), static_cast<uint8_t>(cell.y), static_cast<uint8_t>(cell.z), Kind(kind), 0);
}

/// As this client sees it; 0 for none.
int BlockAt(const CreativeAgent& me, const Int3& cell)
{
    const CreativeWorld* world = me.InWorld().FindFirst<CreativeWorld>();
    return world ? world->At(cell) : 0;
}

void TurnBlockAt(CreativeAgent& me, const Int3& cell, uint8_t rot)
{
    // If the block has not reached this client yet, nothing is sent and no answer will come. The
    // pause between script steps gives it time to arrive.
    if (const int block = BlockAt(me, cell))
        me.RotateRpc(block, rot);
}

void RemoveBlockAt(CreativeAgent& me, const Int3& cell)
{
    if (const int block = BlockAt(me, cell))
        me.RemoveRpc(block);
}

CreativeAgent* Other(const CreativeAgent& me)
{
    const auto found = std::ranges::find_if(CreativeAgent::All(), [&](const CreativeAgent* agent) { return agent != &me; });
    return found == CreativeAgent::All().end() ? nullptr : *found;
}

std::string_view YesNo(bool is)
{
    return is ? "True" : "False";
}

}

CreativeBotPilot::CreativeBotPilot(CreativeRunner& runner) : _runner(runner), _pairRole(LaunchArgs::Get("-zuvo-bot-pair-role")) {}

// Changes the step and restarts its clock together, so InPhase and the timeouts always measure the
// current step.
void CreativeBotPilot::Enter(std::string phase)
{
    _phase = std::move(phase);
    _phaseAt = Clock::Real();
}

double CreativeBotPilot::InPhase() const
{
    return Clock::Real() - _phaseAt;
}

void CreativeBotPilot::End(std::string outcome)
{
    _outcome = std::move(outcome);
}

void CreativeBotPilot::Tick(BotHands& hands, float)
{
    CreativeAgent* me = CreativeAgent::Local();
    if (!me || !_outcome.empty() || _runner.Mode == CreativeMode::Loading)
        return;
    // The clock starts at the first tick with a local agent and a loaded session, so loading time
    // doesn't count towards the first phase.
    if (_phaseAt < 0.0)
        _phaseAt = Clock::Real();
    const Vec3 position = me->Owner().Position(), goal = PlotSpace::CellCenter(Stand);
    // Within 0.8 of the goal the hands are left alone, which keeps the bot from stepping to and
    // fro across it.
    if (Platform::Logic::Flat::DistanceXZ(position, goal) > 0.8f)
        hands.Move = Platform::Logic::Flat::DirectionXZ(position, goal);

    if (_runner.IsChallenge())
        Challenge(*me);
    else if (_pairRole == "host")
        Host(*me);
    else if (_pairRole == "guest")
        Guest(*me);
    else if (LastBuild.Blocks >= 0 && LastBuild.OwnerId == _runner.OwnerId->View())
        Rejoin();
    else
        Builder(*me);
}

// Its own island

void CreativeBotPilot::WriteScript()
{
    // The cell is copied into the step, but the kind is kept as a bare pointer, so only string
    // literals may be passed.
    const auto place = [this](const Int3& cell, const char* kind) { _script.push([=](CreativeAgent& me) { Place(me, cell, kind); }); };
    for (int x = 8; x <= 10; ++x)
        for (int z = 7; z <= 9; ++z)
            place({x, 0, z}, "plank");
    for (const Int3& corner : {Int3(8, 1, 7), Int3(10, 1, 7), Int3(8, 1, 9), Int3(10, 1, 9)})
        place(corner, "stone");
    place({9, 1, 8}, "lantern");
    place({9, 1, 10}, "roof");
    _script.push([](CreativeAgent& me) { TurnBlockAt(me, {9, 1, 10}, 2); });
    place({12, 0, 8}, "crate");
    _script.push([](CreativeAgent& me) { me.UndoRpc(); });
    _script.push([](CreativeAgent& me) { me.RedoRpc(); });
    _script.push([](CreativeAgent& me) { me.UndoRpc(); });
    _script.push([](CreativeAgent& me) { RemoveBlockAt(me, {10, 0, 9}); });
    place({9, 0, 1}, "plank");    // where guests arrive: refused
}

void CreativeBotPilot::Builder(CreativeAgent& me)
{
    const double now = Clock::Real();
    if (_phase == "start" && InPhase() >= 2.0)
    {
        WriteScript();
        Enter("build");
        // Subscribed before the first request leaves, so no answer is missed. _placedOk counts
        // every Ok, those for turning, undoing and removing included.
        _answers = me.ResultReceived.Subscribe([this](BuildResult result)
        {
            ++_resultsSeen;
            _placedOk += result == BuildResult::Ok;
        });
    }
    if (_phase == "build" && now >= _next)
    {
        if (_script.empty())
        {
            Enter("saving");
            return Report(fmt::format("script done: {} answers, {} ok, {} blocks", _resultsSeen, _placedOk, _runner.BlockCount()));
        }
        // With 0.35 seconds between them, the 22 requests take about 7.4 seconds from first to
        // last.
        _next = now + 0.35;
        _script.front()(me);
        _script.pop();
    }
    // Save may still read Saved from before the last edits, as their effect takes a moment to
    // reach this client. The pause keeps that old value from passing for success.
    if (_phase != "saving" || InPhase() <= 1.5)
        return;
    if (_runner.Save == SaveState::Saved)
    {
        LastBuild = {_runner.BlockCount(), _runner.OwnerId->ToString()};
        End(fmt::format("built:{}", LastBuild.Blocks));
        Report(fmt::format("plot saved with {} blocks (undo/redo: {} ok, {} changed, {} nothing)", LastBuild.Blocks, me.CountOf(BuildResult::Ok),
                           me.CountOf(BuildResult::Changed), me.CountOf(BuildResult::Nothing)));
    }
    else if (InPhase() > 40.0)
        End(fmt::format("not_saved:{}", boost::describe::enum_to_string(_runner.Save.Value(), "?")));
}

void CreativeBotPilot::Rejoin()
{
    // Leaves the blocks time to arrive before they are counted.
    if (InPhase() < 3.0)
        return;
    const int blocks = _runner.BlockCount();
    // Any difference counts as lost, a surplus too: 12 found where 14 were left gives
    // "lost:12/14".
    End(blocks == LastBuild.Blocks ? fmt::format("persisted:{}", blocks) : fmt::format("lost:{}/{}", blocks, LastBuild.Blocks));
    Report(fmt::format("came back to the plot: {} blocks (left {})", blocks, LastBuild.Blocks));
}

// A challenge

void CreativeBotPilot::Challenge(CreativeAgent& me)
{
    const int placed = me.Placed;
    if (_runner.Phase >= ChallengePhase::Showcase)
    {
        // Showcase lasts many ticks, so the phase name makes sure that the report is written once.
        // The outcome waits for Over.
        if (_phase != "done")
            Report(fmt::format("challenge over: I placed {}, {} blocks in all", placed, _runner.BlockCount()));
        _phase = "done";
        if (_runner.Phase == ChallengePhase::Over)
            End(fmt::format("challenge:{}", placed));
        return;
    }
    // Stops after eight blocks. The count comes from the server, so a refused block doesn't raise
    // it and the same cell is tried again half a second later.
    if (_runner.Phase != ChallengePhase::Building || Clock::Real() < _next || placed > 7)
        return;
    _next = Clock::Real() + 0.5;
    // Every client ranks the user ids alike, so bots find separate lanes without talking to each
    // other; from the seventh on, lanes are shared.
    const auto rank = std::ranges::count_if(CreativeAgent::All(), [&](const CreativeAgent* agent) { return agent->UserId() < me.UserId(); });
    // Two columns grow side by side. With rank 2 and 5 blocks placed, the next goes to x 11, y 2,
    // z 7; the eighth, at y 3, is the lantern.
    Place(me, {7 + 2 * (static_cast<int>(rank) % 6), placed / 2, 6 + placed % 2}, placed == 7 ? "lantern" : "brick");
}

// Two at one island

void CreativeBotPilot::Host(CreativeAgent& me)
{
    const CreativeAgent* other = Other(me);
    if (!other)
        return;
    if (_phase == "start")
    {
        Enter("wait_guest_try");
        Place(me, {6, 0, 6}, "brick");
    }
    else if (_phase == "wait_guest_try" && InPhase() > 5.0 && !_apiBusy)
    {
        _hostBlocksAtGrant = _runner.BlockCount();
        Start(Grant(*this, me, other->UserId(), true));
    }
    else if (_phase == "granted" && _runner.BlockCount() >= _hostBlocksAtGrant + 3 && !_apiBusy)
        Start(Grant(*this, me, other->UserId(), false));
    else if (_phase == "revoked" && InPhase() > 8.0)
    {
        End(fmt::format("host:granted={},revoked={},blocks={}", YesNo(_granted), YesNo(_revoked), _runner.BlockCount()));
        Report(_outcome);
    }
    // The limit holds for each phase, not for the whole run, and never replaces an outcome already
    // set.
    if (InPhase() > PhaseTimeout && _outcome.empty())
        End("host_timeout:" + _phase);
}

Task<> CreativeBotPilot::Grant(Ref<CreativeBotPilot> pilot, Ref<CreativeAgent> me, std::string userId, bool allow)
{
    App* app = App::Instance();
    if (!app)
        co_return;
    pilot->_apiBusy = true;
    const JsonObject whom{{"userId", userId}};
    std::string refusal;
    try
    {
        if (allow)
            co_await app->Api.Post("/v1/plots/me/editors", whom);
        else
            co_await app->Api.Delete("/v1/plots/me/editors/" + userId);
    }
    catch (const ApiException& failure)
    {
        refusal = failure.Code;
    }
    // Pilot or agent may have gone while the backend was answering, so neither may be touched
    // before this check.
    if (!pilot || !me)
        co_return;
    pilot->_apiBusy = false;
    if (!refusal.empty())
    {
        pilot->End("host_api:" + refusal);
        co_return;
    }
    // The right was changed at the backend, not through the session, so the server has to be told
    // that the editors are different now.
    me->EditorsChangedRpc();
    (allow ? pilot->_granted : pilot->_revoked) = true;
    pilot->Enter(allow ? "granted" : "revoked");
    Report(allow ? "guest may build now" : "guest may no longer build");
}

void CreativeBotPilot::Guest(CreativeAgent& me)
{
    if (_phase == "start")
    {
        // An answer counts only in the phase in which it arrives. That shows whether the guest was
        // refused before the grant, allowed during it and refused after it.
        _answers = me.ResultReceived.Subscribe([this](BuildResult result)
        {
            _deniedBefore += result == BuildResult::NotAllowed && _phase == "visitor";
            _builtAsEditor += result == BuildResult::Ok && _phase == "editor";
            _deniedAfter += result == BuildResult::NotAllowed && _phase == "visitor_again";
        });
        Enter("visitor");
    }
    if (Clock::Real() < _next)
        return;
    _next = Clock::Real() + 0.6;

    // Comes from the replicated editors, so the guest learns of the grant and its end from the
    // session alone.
    const CreativeRole role = _runner.RoleOf(me.UserId());
    if (_phase == "visitor" && role == CreativeRole::Editor)
        Enter("editor");
    else if (_phase == "visitor" && _deniedBefore <= 1)
        Place(me, {12 + _deniedBefore, 0, 4}, "sand");
    else if (_phase == "editor" && role == CreativeRole::Visitor)
        Enter("visitor_again");
    else if (_phase == "editor" && _builtAsEditor <= 2)
        Place(me, {12 + _builtAsEditor, 0, 6}, "glass");
    else if (_phase == "visitor_again" && _deniedAfter < 2)
        Place(me, {12 + _deniedAfter, 0, 8}, "sand");
    else if (_phase == "visitor_again" && InPhase() > 3.0)
    {
        End(fmt::format("guest:denied={},built={},denied_after={},blocks={}", _deniedBefore, _builtAsEditor, _deniedAfter, _runner.BlockCount()));
        Report(_outcome);
    }
    if (InPhase() > PhaseTimeout && _outcome.empty())
        End("guest_timeout:" + _phase);
}

}
