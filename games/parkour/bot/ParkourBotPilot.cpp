/*
 * Drives the bot frame by frame. Tick builds the bot's character and its view of the course when
 * the layout changes, then notes falls and progress, settles the goal surface and lets Run choose
 * between flying on, walking, hopping and wandering. The surface underfoot, the route and the
 * planned hop form the plan, which Forget drops together after a fall, a change of surface or a
 * standstill. A filled _outcome ends all further work.
 */
#include "games/parkour/bot/ParkourBotPilot.h"

#include <boost/describe/enum_to_string.hpp>
#include <fmt/format.h>

#include "base/Text.h"
#include "engine/physics/Physics.h"
#include "engine/world/World.h"
#include "games/parkour/session/RunnerAgent.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Log.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Parkour
{

using namespace Platform;
using namespace Platform::Logic::Flat;

namespace
{

constexpr float PutBackDistance = 4.0f;      ///< Metres in a frame: the server has put us back.
constexpr float ProgressDistance = 0.25f;
constexpr double StuckAfter = 3.5;

// Initialising this constant is what registers the pilot for the session type.
const bool Registered = BotPilots::Register<ParkourRunner, ParkourBotPilot>();

uint32_t SeedFrom(std::string_view userId)
{
    uint32_t seed = 17;
    // Unsigned arithmetic wraps, so long ids are fine. "a" gives 17 * 31 + 97 = 624, and an empty
    // id 17.
    for (const char16_t unit : ToUtf16(userId))
        seed = seed * 31 + unit;
    return seed;
}

bool FloorAhead(World& world, const Vec3& from, const Vec3& way)
{
    // Starts 0.5 m up and 1.1 m ahead, so floor counts down to 2 m below the bot.
    return Physics::In(world).Ray(from + way * 1.1f + Up * 0.5f, -Up, 2.5f, Layers::Only(ZuvoLayers::World())).has_value();
}

}

RunnerAgent* ParkourBotPilot::Me() const
{
    return _whom ? _whom.Get() : RunnerAgent::Local();
}

void ParkourBotPilot::Trace(const std::string& line) const
{
    static const bool verbose = LaunchArgs::Has("-zuvo-bot-debug");
    if (verbose)
        Log::Info("[parkour-bot] " + line);
}

std::string ParkourBotPilot::Describe(int surface) const
{
    return surface < 0 ? "-" : fmt::format("{}#{}", boost::describe::enum_to_string((*_surfaces)[surface].Kind, "?"), surface);
}

void ParkourBotPilot::Build(const std::string& userId)
{
    _built = _session.Layout();
    // Seeded before the skill is drawn, so one user id leads to the same skill and the same later
    // draws.
    _random = Random(SeedFrom(userId));
    _skill = 0.2f + 0.75f * _random.NextFloat();
    _surfaces = std::make_unique<Surfaces>(_built, JumpRules::Pilot());
    // BotLegs keeps a reference to these surfaces, so both are replaced together, surfaces first.
    // The margin runs from 0.7 m at skill 0.2 to about 0.33 at 0.95.
    _legs = std::make_unique<BotLegs>(_built, *_surfaces, 0.3f + (1.0f - _skill) * 0.5f);
    // An index that matches no goal makes ChooseGoal look up the surface again on the new course.
    _goalIndex = -1;
    Forget();
    Log::Info(fmt::format("[parkour-bot] course: {} surfaces, skill {:.2f}", _surfaces->All().size(), _skill));
}

void ParkourBotPilot::SummarizeRace(const RunnerAgent& me)
{
    const StandingNet* standing = _session.StandingOf(me.RunnerIndex);
    _outcome = fmt::format("parkour:{},checkpoints={},level={},skill={:.2f},falls={}", standing && standing->Finished ? "finished" : "dnf",
                           me.Checkpoint(), _built->UserMade ? "level" : _built->Definition.MapId, _skill, _falls);
    Log::Info("[parkour-bot] " + _outcome);
}

/// The plan, not the goal.
void ParkourBotPilot::Forget()
{
    // With no surface noted, the next grounded frame on one counts as an arrival and plans afresh.
    // _flying is left alone; a caller that needs it cleared does so itself.
    _legs->Surface = -1;
    _route.clear();
    _hopTo = -1;
    _readySince.reset();
    _waitingSince.reset();
}

void ParkourBotPilot::Tick(BotHands& hands, float)
{
    RunnerAgent* const me = Me();
    if (!me || !_outcome.empty() || !_session.Layout() || !_session.WorldReady())
        return;
    if (_built != _session.Layout())
        Build(me->UserId());
    if (_session.Phase > RacePhase::Racing)
        return SummarizeRace(*me);
    const StandingNet* standing = _session.StandingOf(me->RunnerIndex);
    if (_session.Phase != RacePhase::Racing || (standing && standing->Finished))
        return;

    const Moment m{hands, me->Owner().Position(), me->Motor()->RenderTime(), Clock::Time(), me->Motor()->IsGrounded()};
    // Drawn once: up to 0.9 s after the start at skill 0.2, and up to 0.15 at 0.95.
    if (!_startAt)
        _startAt = m.Now + (1.1 - _skill) * _random.NextDouble();
    if (m.Now < *_startAt)
        return;

    hands.Sprint = true;
    // Both flags hold for one frame; left standing, they would keep Unstick from ever acting.
    _waiting = _legs->Waiting = false;
    NoticeFallsAndProgress(m, me->Checkpoint());

    const int next = me->Checkpoint() + 1;
    const Vec3& goal = _built->GoalAfter(me->Checkpoint());
    ChooseGoal(goal, next, m.Clock);
    Run(m, goal);
}

void ParkourBotPilot::NoticeFallsAndProgress(const Moment& m, int checkpoint)
{
    if (_lastPosition && glm::distance(*_lastPosition, m.Position) > PutBackDistance)
    {
        ++_falls;
        Trace(fmt::format("fell from {} (hop to {}, in the air {}) t={:.2f}, back at checkpoint {}", Describe(_legs->Surface), Describe(_hopTo),
                          _flying, m.Clock, checkpoint));
        _flying = false;
        Forget();
    }
    // The noted position moves only after 0.25 m, so slow steps add up: at 0.1 m a frame the third
    // one counts. Jittering on the spot doesn't.
    if (!_lastPosition || glm::distance(*_lastPosition, m.Position) > ProgressDistance)
    {
        _lastPosition = m.Position;
        _progressAt = m.Now;
    }
}

void ParkourBotPilot::ChooseGoal(const Vec3& goal, int checkpoint, double t)
{
    if (std::exchange(_goalIndex, checkpoint) == checkpoint)
        return;
    _goalSurface = _surfaces->SurfaceUnder(goal, t, 2.0f, 0.8f);
    _route.clear();
}

void ParkourBotPilot::Run(const Moment& m, const Vec3& goal)
{
    if (_flying)
    {
        // Just after takeoff the motor may still report ground, so that counts only from 0.2 s
        // before the expected landing. For 30.0 this means after 29.8, and past 31.5 the flight is
        // over in any case.
        const bool isDown = (m.Grounded && m.Clock > _landTime - 0.2) || m.Clock > _landTime + 1.5;
        if (!isDown)
            return BotLegs::Steer(m.Hands, m.Position, _landAt, 0.12f);
        _flying = false;
    }
    if (m.Grounded)
        if (const int under = _surfaces->SurfaceAt(m.Position, m.Clock); under >= 0 && under != _legs->Surface)
        {
            // Has to come before the assignment, since Forget clears Surface too.
            Forget();
            _legs->Surface = under;
        }

    const int at = _legs->Surface;
    if (at < 0 || _goalSurface < 0)
        return Wander(m, goal);
    // Kept until the goal or the surface changes. Its first entry is where the bot stands, so the
    // hop goes to the second and looks ahead to the third.
    if (_route.empty())
        _route = _surfaces->Route(at, _goalSurface);
    if (at == _goalSurface)
        _legs->WalkTo(m.Hands, m.Position, goal, m.Clock, 0.3f);
    else if (_route.size() < 2)
        Wander(m, goal);
    else
        Hop(m, _route[1], _route.size() > 2 ? _route[2] : -1);
    Unstick(m);
}

/// Without a plan: straight on, and over what is in the way.
void ParkourBotPilot::Wander(const Moment& m, const Vec3& goal)
{
    if (DistanceXZ(m.Position, goal) < 0.2f)
        return;
    m.Hands.Move = DirectionXZ(m.Position, goal);
    // Jumps at a gap, below a goal more than 0.7 m higher, or after 1.2 s without progress.
    // Restarting the progress time spaces out the last kind.
    if (m.Grounded && (!FloorAhead(_session.InWorld(), m.Position, m.Hands.Move) || goal.y > m.Position.y + 0.7f || m.Now - _progressAt > 1.2))
    {
        _progressAt = m.Now;
        m.Hands.Jump = true;
    }
}

void ParkourBotPilot::Unstick(const Moment& m)
{
    // Waiting for an arm or a platform looks like being stuck, so those frames are left out.
    if (_waiting || _legs->Waiting || _flying || m.Now - _progressAt < StuckAfter)
        return;
    m.Hands.Jump = m.Grounded;
    _progressAt = m.Now;
    Forget();
}

}
