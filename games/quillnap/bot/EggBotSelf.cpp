/*
 * Carries out what a bot's jobs decide, frame by frame. Begin has to run first: it refreshes the
 * view, clock and step length and clears stick, camera and jump, so whatever a job doesn't set
 * again lapses. Walking, standing and glancing then fill these in, while requests pass a shared
 * allowance before they reach the hands. Changing or ending a job drops the route and the errand
 * still waiting, so nothing of the old job leaks into the next.
 */
#include "games/quillnap/bot/EggBotSelf.h"

#include "platform/core/Log.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;
using namespace Platform::Logic::Flat;

namespace
{

constexpr float AsksPerSecond = 6.0f, AsksAtOnce = 6.0f;
constexpr double AnswerPause = 0.8;        ///< Seconds between an answer and the next request of an errand.
constexpr float StandsStill = 0.03f;       ///< Metres a frame.

constexpr int BossObstacle = 200'000;      ///< Its number among what bots walk around.

}

// Members are initialised in the order of their declaration: the seed needs UserId, as the
// parameter has been moved from, and _glance needs Random.
EggBotSelf::EggBotSelf(const EggRunner& room, std::string userId, const EggBotOptions& options, IEggBotHands& hands)
    : UserId(std::move(userId)), Options(options), Skill(UserId), View(room), Random(Platform::Logic::SimRandom::SeedFrom(UserId + "/eggbot")),
      Hands(hands), _glance(Random.NextFloat() * 360.0f)
{
}

void EggBotSelf::Log(const std::string& line)
{
    Platform::Log::Info("[egg-bot] " + line);
}

void EggBotSelf::Begin(const EggAgent& me, double clock, float dt)
{
    View.Look(me);
    Clock = clock;
    Move = Zero;
    Look.reset();
    Jump = false;

    _frameStep = Economy::RunSpeed(View.SpeedStat, View.Carrying(), false, me.MountFactor(), View.Now < me.NitroUntil, View.Boosting()) *
                 std::max(dt, PredictedMotor::Step);
    // A step of length s can miss a point on its line by up to s / 2. A reach of 0.55 s exceeds
    // that, so a fast bot doesn't run to and fro over it.
    Nav.SetMinReach(0.55f * _frameStep);
    const RiftNet& rift = View.Room.Rift;
    const Vec3 boss = rift.Position();
    Nav.SetObstacle(rift.BodyUp(View.Now) ? std::optional(Blocker{BossObstacle, boss.x, boss.z, BossRadius, false}) : std::nullopt);

    if (DistanceXZ(std::exchange(_lastPosition, View.Position), View.Position) > StandsStill)
        _stillSince = clock;
    if (!View.AtHome())
        _homeSince.reset();
    else if (!_homeSince)
        _homeSince = clock;
}

// The job

bool EggBotSelf::Engaged() const
{
    return Busy || _job == Job::Lock || _job == Job::Rebirth || _job == Job::Defend || _job == Job::Snatch || _job == Job::Theft;
}

void EggBotSelf::Set(Job job, std::string why)
{
    // Naming the current job again changes only the reason: its age, Busy, route and errand stay.
    if (job == _job)
    {
        _why = std::move(why);
        return;
    }
    Say("{} -> {}: {}", NameOf(_job), NameOf(job), why);
    _job = job;
    _why = std::move(why);
    _since = Clock;
    Busy = false;
    ForgetErrand();
    Nav.Clear();
    const bool isUrgent = job == Job::Defend || job == Job::Snatch || View.Carrying();
    // Skill 0 pauses in 40% of changes, skill 0.5 in 20%, skill 1 in none.
    if (!isUrgent && Random.Chance((1.0f - Skill.Skill) * 0.4f))
        _pauseUntil = Clock + 0.3 + 0.9 * Random.NextFloat();
}

void EggBotSelf::Finish(Job job, std::string_view why)
{
    // A job that has already been replaced can't end its successor.
    if (job != _job)
        return;
    Say("{} over: {}", NameOf(job), why);
    _job = Job::Wait;
    _why = why;
    _since = Clock;
    Busy = false;
    _askedAt.reset();
    Nav.Clear();
    PlanNow();
}

// On foot

bool EggBotSelf::Walk(const Vec3& goal, float arrive, const BotWay& way)
{
    arrive = std::max(arrive, _frameStep * 0.55f);
    Nav.GoTo(View.Position, goal, arrive, Clock, way);
    Move = Nav.Steer(View.Position, Clock, Jump);
    return Move == Zero && Nav.Near(View.Position, arrive + 0.05f);
}

void EggBotSelf::Stand()
{
    Move = Zero;
    Nav.Hold(View.Position, Clock);
}

/// Without a route.
void EggBotSelf::Head(const Vec3& way)
{
    Nav.Hold(View.Position, Clock);
    Move = way;
}

// Turns by at most 80 degrees either way every 2 to 5 seconds, and repeats the heading in between
// because Begin clears Look.
void EggBotSelf::Glance()
{
    if (Clock >= _nextGlance)
    {
        _nextGlance = Clock + 2.0 + 3.0 * Random.NextFloat();
        _glance = Wrap(_glance + (Random.NextFloat() - 0.5f) * 160.0f, 360.0f);
    }
    Look = _glance;
}

void EggBotSelf::MaybeHesitate()
{
    if (Move == Zero || View.Carrying() || Clock < _nextPause)
        return;
    // One draw a second at most, so the chance doesn't grow with the frame rate. Call it once Move
    // is set for this frame.
    _nextPause = Clock + 1.0;
    if (Random.Chance((1.0f - Skill.Skill) * 0.04f))
        _pauseUntil = Clock + 0.4 + 0.6 * Random.NextFloat();
}

float EggBotSelf::DistanceTo(const Vec3& p) const
{
    return DistanceXZ(View.Position, p);
}

float EggBotSelf::PlannedRideFactor() const
{
    if (View.Riding())
        return View.Me->MountFactor();
    float best = 1.0f;
    if (_job != Job::Rift)
        for (const PetNet& mount : View.Me->Mounts)
            if (const Species* species = SpeciesCatalog::At(mount.Species))
                best = std::max(best, MountRules::SpeedFactor(species->Rarity));
    return best;
}

float EggBotSelf::TripSpeed() const
{
    // The floor of 1 keeps length divided by speed finite.
    return std::max(1.0f, Economy::RunSpeed(View.SpeedStat, false, false, PlannedRideFactor(), false));
}

// Asking

bool EggBotSelf::Spend()
{
    // Refills by the time since the last call, even when it then refuses, so no time counts twice.
    // With 2 tokens left, 0.25 s later there are 3.5, and 2.5 after paying.
    _tokens = std::min(AsksAtOnce, _tokens + static_cast<float>(Clock - std::exchange(_tokensAt, Clock)) * AsksPerSecond);
    if (_tokens < 1.0f)
        return false;
    _tokens -= 1.0f;
    return true;
}

bool EggBotSelf::Ask(EggRequest request, int arg)
{
    if (!Spend())
        return false;
    Hands.Ask(request, arg);
    return true;
}

bool EggBotSelf::MayAskErrand(double answerWithin) const
{
    // Asked at 10.0 and answered at 10.4, the next may go at 11.2. Without an answer it may go at
    // 12.5, given the default wait.
    return StoodStill() && Clock - _answeredAt >= AnswerPause && !(_askedAt && Clock - *_askedAt < answerWithin);
}

bool EggBotSelf::AskErrand(EggRequest request, int arg, double answerWithin)
{
    // The order matters: an errand that may not ask yet costs no token, and only a request that
    // was sent starts the wait.
    if (!MayAskErrand(answerWithin) || !Ask(request, arg))
        return false;
    ErrandAsked(request);
    return true;
}

void EggBotSelf::ErrandAsked(EggRequest request)
{
    _askedAt = Clock;
    _asked = request;
}

void EggBotSelf::ErrandAnswered(EggRequest request)
{
    // Answers to other requests, or to an errand since forgotten, mustn't end the present wait.
    if (!_askedAt || request != _asked)
        return;
    _askedAt.reset();
    _answeredAt = Clock;
}

void EggBotSelf::ForgetErrand()
{
    // _answeredAt stays, so the pause after an answer holds across a change of job too.
    _askedAt.reset();
    _tries = 0;
}

}
