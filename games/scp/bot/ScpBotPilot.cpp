#include "games/scp/bot/ScpBotPilot.h"

#include <fmt/format.h>

#include "platform/core/Log.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;
using namespace Platform::Logic::Flat;

namespace
{

const bool Registered = BotPilots::Register<ScpRunner, ScpBotPilot>();

// Seconds
constexpr double LightEvery = 1.2, FleeFor = 5.0, AvoidDeathFor = 40.0;
constexpr double JobHold = 77.94228;    ///< Seconds that it stays at a job for no other reason than having begun it.

// Percent
constexpr int EmptyBattery = 3, LowBattery = 34;

// Metres
constexpr float BatteryWithin = 14.0f, ExtinguisherWithin = 30.0f, NearestRefuge = 6.0f, FarthestRefuge = 26.0f;
constexpr float FuseDodge = 2.6f, BesideCompanion = 3.0f, CompanionMoved = 6.0f;

std::string_view NameOf(SiteOutcome outcome)
{
    return outcome == SiteOutcome::Victory ? "victory" : outcome == SiteOutcome::Defeat ? "defeat" : "aborted";
}

}

ScpBotPilot::ScpBotPilot(ScpRunner& session) : _bot(session), _lesson(_lessons.On(session.Game().Kind))
{
    _events = session.EventReceived.Subscribe([this](const SiteEventNet& event) { Hear(event); });
}

void ScpBotPilot::Hear(const SiteEventNet& event)
{
    if (!_bot.Me)
        return;
    _bot.Brought += event.Kind == SiteEventKind::FuseIn && event.Who == _bot.Me->ObjectId();
    _lesson.Hear(_bot, event);
}

void ScpBotPilot::Tick(BotHands& hands, float dt)
{
    if (!_outcome.empty() || !_bot.Begin(hands) || FinishIfOver() || !_bot.State.Started || RestIfDown())
        return;
    UseLights();
    MeetAnomalies();
    _lesson.React(_bot);
    _search.Remember();
    Choose();
    const std::optional<Vec3> obstacle = Obstacle();
    _legs.Walk(obstacle);
    _lesson.Act(_bot);
    _legs.Steer(obstacle, dt);
}

bool ScpBotPilot::FinishIfOver()
{
    const SiteStateNet& s = _bot.State;
    if (s.Outcome == SiteOutcome::Playing)
        return false;
    _outcome = fmt::format("{}:game={},stage={},fuses={}/{},taken={},escaped={},lives={}", NameOf(s.Outcome), _bot.Session.Game().Id, s.Stage,
                           s.Delivered, s.Needed, _taken, _bot.Status.Escaped() ? 1 : 0, s.Lives);
    Platform::Log::Info("[scp-bot] " + _outcome);
    return true;
}

bool ScpBotPilot::RestIfDown()
{
    if (const bool down = _bot.Status.Down(); std::exchange(_wasDown, down) != down && down)
    {
        ++_taken;
        _bot.Log("taken");
        _bot.GiveUp(AvoidDeathFor);
    }
    return _bot.Status.Down() || _bot.Status.Escaped();
}

void ScpBotPilot::UseLights()
{
    if (_bot.Now < _nextLight)
        return;
    const SiteCell* cell = _bot.Map().CellAt(_bot.Feet);
    const bool isDark = _bot.Clock.Blackout || _bot.Clock.Light < 0.5f || (cell && cell->Dark);
    const Lesson::Lights wanted = _lesson.Wanted(_bot, isDark);
    const bool light = wanted.Flashlight && _bot.Status.Battery > EmptyBattery;
    if (wanted.NightVision != _bot.Status.Nvg())
        _bot.Me->NightVisionRpc(wanted.NightVision);
    else if (light != _bot.Status.Light())
        _bot.Me->FlashlightRpc(light);
    else
        return;
    _nextLight = _bot.Now + LightEvery;
}

void ScpBotPilot::MeetAnomalies()
{
    for (const AnomalyNet& anomaly : _bot.Session.Anomalies)
        _lessons.On(anomaly.Kind).Meet(_bot, anomaly);
}

std::optional<Vec3> ScpBotPilot::Obstacle() const
{
    std::optional<Vec3> nearest;
    float within = BotLegs::DodgeReach;
    for (const AnomalyNet& anomaly : _bot.Session.Anomalies)
        if (const float away = _bot.DistanceTo(anomaly.Position()); away < within && _lessons.On(anomaly.Kind).IsInTheWay(anomaly))
        {
            nearest = anomaly.Position();
            within = away;
        }
    if (nearest || !_bot.LeavesFuses())
        return nearest;
    // Whoever walks over a fuse takes it
    const ItemNet* fuse = _bot.Nearest(ItemKind::Fuse, FuseDodge);
    return fuse ? std::optional(fuse->Position()) : std::nullopt;
}

// What to do next

void ScpBotPilot::Choose()
{
    if (_lesson.Urgent(_bot) || Flee() || _lesson.Chance(_bot) || Refill() || LeaveSite() || DeliverFuses())
        return;
    if (IsFinished())
        _bot.Drop();
    if (_bot.Is(Job::None) || _bot.Is(Job::Wait) || _bot.Now - _bot.Since > JobHold)
        FindSomething();
}

bool ScpBotPilot::Flee()
{
    if (_bot.Is(Job::Flee) && _bot.Now - _bot.Since < FleeFor)
        return true;
    _bot.Drop(Job::Flee);
    const AnomalyNet* danger = Danger();
    if (danger)
        _bot.Begin(Job::Flee, RefugeFrom(_lessons.On(danger->Kind).DangerOf(_bot, *danger)));
    return danger != nullptr;
}

/// The last one that is after it, or none.
const AnomalyNet* ScpBotPilot::Danger() const
{
    const AnomalyNet* danger = nullptr;
    for (const AnomalyNet& anomaly : _bot.Session.Anomalies)
        if (_lessons.On(anomaly.Kind).Chases(_bot, anomaly))
            danger = &anomaly;
    return danger;
}

/// A cell far from it and not too far from here, if possible on the bot's own side.
Vec3 ScpBotPilot::RefugeFrom(const Vec3& danger) const
{
    for (const bool away : {true, false})
    {
        const SiteCell* best = nullptr;
        float highest = std::numeric_limits<float>::lowest();
        for (const SiteCell& cell : _bot.Map().Cells)
        {
            const Vec3 center = cell.Center();
            const float walk = _bot.DistanceTo(center), score = DistanceXZ(center, danger) - 0.4f * walk;
            const bool ahead = glm::dot(OnGround(_bot.Feet - danger), OnGround(center - _bot.Feet)) > 0.0f;
            if (walk < NearestRefuge || walk > FarthestRefuge || (away && !ahead) || score <= highest)
                continue;
            highest = score;
            best = &cell;
        }
        if (best)
            return _bot.Map().NearestFloor(best->Center());
    }
    return _bot.Feet;
}

/// An empty extinguisher is swapped for a full one.
bool ScpBotPilot::Refill()
{
    const bool isEmpty = _bot.Session.Game().Offers(ScpTools::Extinguisher) && _bot.Status.Charge == 0;
    const ItemNet* full = isEmpty ? _bot.Nearest(ItemKind::Extinguisher, ExtinguisherWithin) : nullptr;
    if (full)
        _bot.Take(Job::Extinguisher, full->Position(), full->Id);
    return full != nullptr;
}

bool ScpBotPilot::LeaveSite()
{
    if (_bot.State.GateOpen)
        _bot.Take(Job::Lift, _bot.Map().EscapeCenter());
    else if (_bot.State.Charging())
        _bot.Take(Job::Wait, WaitSpot());
    return _bot.State.GateOpen || _bot.State.Charging();
}

/// Two at a time, or whatever there is.
bool ScpBotPilot::DeliverFuses()
{
    const int carried = _bot.Status.Fuses, needed = _bot.State.Needed - _bot.State.Delivered;
    const bool enough = carried >= 2 || (carried == 1 && (needed <= 1 || !_bot.NearestFuse()));
    if (enough)
        _bot.Take(Job::Panel, _bot.Map().Panel);
    else
        _bot.Drop(Job::Panel);
    return enough;
}

bool ScpBotPilot::IsFinished() const
{
    const auto isGoal = [this](const ItemNet& item) { return item.Id == _bot.GoalItem; };
    if (_bot.GoalItem != 0 && std::ranges::none_of(_bot.Session.Items, isGoal))
        return true;
    return _bot.Is(Job::Search) && (_search.IsDone() || _bot.NearestFuse());
}

void ScpBotPilot::FindSomething()
{
    const auto fetch = [this](Job job, const ItemNet* item)
    {
        if (item)
            _bot.Begin(job, item->Position(), item->Id);
        return item != nullptr;
    };
    if (_bot.Status.Battery <= LowBattery && fetch(Job::Battery, _bot.Nearest(ItemKind::Battery, BatteryWithin)))
        return;
    if (fetch(Job::Fuse, _bot.NearestFuse()))
        return;
    if (const std::optional<Vec3> place = _search.Unexplored())
        _bot.Begin(Job::Search, *place);
    else if (const std::optional<Vec3> companion = _bot.Companion())
        WaitBeside(*companion);
    else
        _bot.Take(Job::Wait, WaitSpot());
}

/// On the bot's own side of a person, and along when they walk on.
void ScpBotPilot::WaitBeside(const Vec3& person)
{
    if (!_bot.Is(Job::Wait) || DistanceXZ(_bot.Goal, person) > CompanionMoved)
        _bot.Begin(Job::Wait, _bot.Map().NearestFloor(person + DirectionXZ(person, _bot.Feet) * BesideCompanion));
}

/// Beside the panel; in the cabinet maze, whose way out moves, where players came in.
Vec3 ScpBotPilot::WaitSpot() const
{
    return _bot.Map().Cabinet() ? _bot.Map().Spawns[1] : _bot.Map().Panel + Vec3(0.8f, 0.0f, 0.8f);
}

}
