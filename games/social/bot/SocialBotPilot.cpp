#include "games/social/bot/SocialBotPilot.h"

#include <chrono>

#include "base/Text.h"
#include "engine/world/Tasks.h"
#include "engine/world/World.h"
#include "games/social/controls/SocialLocalControls.h"
#include "games/social/session/HouseRunner.h"
#include "games/social/session/HubRunner.h"
#include "games/social/session/SocialAgent.h"
#include "games/social/session/SocialSpaceRunner.h"
#include "platform/core/ApiClient.h"
#include "platform/core/App.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Log.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/logic/Flat.h"
#include "platform/logic/GameIds.h"

namespace Zuvo::Games::Social
{

using namespace Platform;
using Logic::Flat::DirectionXZ;
using Logic::Flat::DistanceXZ;

namespace
{

constexpr float AtGate = 2.1f, AtGoal = 0.8f;
constexpr double SitSeconds = 5.0;
constexpr double UsualNextAfter = 20.0;

/// A press is seen when it begins: every other frame is one.
bool Presses()
{
    return Clock::Frame() % 2 == 0;
}

const bool Registered = BotPilots::Register<HubRunner, SocialBotPilot>() && BotPilots::Register<HouseRunner, SocialBotPilot>();

}

SocialBotPilot::SocialBotPilot(SocialSpaceRunner& runner)
    : _runner(runner), _random(static_cast<uint64_t>(std::chrono::system_clock::now().time_since_epoch().count())),
      _next(LaunchArgs::Get("-zuvo-bot-next")),
      _nextAfter(ParseNumber<double>(LaunchArgs::Get("-zuvo-bot-next-after")).value_or(UsualNextAfter)), _started(Clock::Time())
{
}

void SocialBotPilot::Steer(BotHands& hands, const Vec3& from, const Vec3& to)
{
    hands.Move = DirectionXZ(from, to);
}

void SocialBotPilot::Tick(BotHands& hands, float)
{
    SocialAgent* me = SocialAgent::Local();
    if (!me || LeaveForNextGame(hands, *me))
        return;
    const double now = Clock::Time();
    if (me->IsSeated())
    {
        hands.InteractHeld = now > _standAt && Presses();
        return;
    }
    if (now > _decideAt)
        Decide(*me);
    const SocialLocalControls* controls = me->Owner().Get<SocialLocalControls>();
    if (_wantSeat >= 0 && controls->FocusSeat() == _wantSeat)
    {
        hands.InteractHeld = Presses();
        _standAt = now + SitSeconds;
    }
    else if (_goal && DistanceXZ(me->Owner().Position(), *_goal) > AtGoal)
        Steer(hands, me->Owner().Position(), *_goal);
}

bool SocialBotPilot::LeaveForNextGame(BotHands& hands, const SocialAgent& me)
{
    if (_next.empty() || _queued || Clock::Time() - _started <= _nextAfter)
        return false;
    const Portal* gate = nullptr;
    for (const Portal& portal : _runner.Portals())
        if (portal.GameId == _next)
            gate = &portal;
    const Vec3 position = me.Owner().Position();
    if (!gate || DistanceXZ(position, gate->Position) <= AtGate)
    {
        _queued = true;
        Start(Queue(_next));
    }
    else if (me.IsSeated())
        hands.InteractHeld = Presses();
    else
        Steer(hands, position, gate->Position);
    return true;
}

void SocialBotPilot::Decide(SocialAgent& me)
{
    _decideAt = Clock::Time() + _random.Range(6.0f, 12.0f);
    _wantSeat = -1;
    _goal.reset();
    const auto& seats = _runner.Seats();
    const float mood = _random.NextFloat();
    if (mood < 0.35f && !seats.empty())
    {
        _wantSeat = _random.Below(static_cast<int>(seats.size()));
        _goal = seats[static_cast<size_t>(_wantSeat)].Position;
    }
    else if (mood < 0.55f)
        me.EmoteRpc(static_cast<Emote>(1 + _random.Below(3)));
    else
    {
        const float heading = _random.Range(0.0f, 360.0f);
        _goal = HeadingVector(heading) * _random.Range(_runner.WanderMin(), _runner.WanderMax());
    }
}

Task<> SocialBotPilot::Queue(std::string gameId)
{
    App* app = App::Instance();
    if (!app)
        co_return;
    const QueueRequest request{.GameId = gameId,
                               .ProtocolVersion = Logic::ProtocolVersions::For(gameId),
                               .Mode = std::string(Matchmaking::Quick),
                               .Platform = "test",
                               .InputType = "none"};
    try
    {
        co_await app->Api.Post("/v1/matchmaking/queue", request);
        Log::Info("[social-bot] queued for " + gameId + " from the plaza");
    }
    catch (const ApiException& refusal)
    {
        Log::Warn("[social-bot] queue for " + gameId + " failed: " + refusal.Code);
    }
}

}
