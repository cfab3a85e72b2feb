/*
 * Walks the bot to a goal, through planning, following and recovery. Walk is called frame by
 * frame: it begins a plan, lets the search go on in slices, then has Follow clear and take one
 * step after another, and returns true only on arrival. A goal on another isle becomes a way to a
 * gateway, kept in _gateLeg, and a far one may be reached in several legs, with _pathWhole telling
 * whether the path gets all the way. Failures set _walkRetryAt, which holds back the next plan.
 * The single steps at the end test the ground ahead and also serve moves without a route.
 */
#include "games/gloamforge/bot/body/BotLegs.h"

#include "games/gloamforge/bot/BotMind.h"

namespace Zuvo::Games::Gloamforge
{

Cell BotLegs::StandCell(const VoxelGrid& world, const Vec3& feet)
{
    const Cell c = Bodies::StandCellOf(feet);
    if (world.CanStand(c, 2))
        return c;
    // In the air, or over a hole, the place to stand is looked for straight down; when there is
    // none, the cell of the feet is returned, though nobody can stand there.
    const int below = world.StandAtOrBelow(c.X, c.Y, c.Z, 2);
    return below < 0 ? c : Cell{c.X, below, c.Z};
}

void BotLegs::Moved(const Vec3& feet, double now)
{
    StartOver();
    _inGateSince.reset();
    _gateLeg.reset();
    _walkRetryAt = 0.0;
    Progress(feet, now);
}

bool BotLegs::IsHome(const Cell& goal, Errand errand) const
{
    return errand == Errand::Job && (_bot.Task.Is(Job::Beacon) || _bot.Task.Is(Job::Rest)) && goal == _bot.Beacon();
}

bool BotLegs::Walk(const Moment& m, const Cell& goal, float near, Errand errand)
{
    constexpr double StraightSeconds = 1.5;
    constexpr int PlacesAFrame = 400;
    // Only a plan still being searched is dropped for a new goal or errand; a path already found
    // is followed on.
    if (_plan && (_plan->Goal != goal || _plan->For != errand))
        _plan.reset();
    if (!_path && !_plan)
    {
        if (m.Now < _walkRetryAt)
        {
            // On a failed way home it keeps walking straight for 1.5 s after the failure; for
            // other goals it just waits for the retry.
            if (IsHome(goal, errand) && _straightOn && m.Now - _walkFailedAt < StraightSeconds)
                StraightOn(m, goal);
            return false;
        }
        BeginPlan(m, goal, near, errand);
    }
    if (_plan)
    {
        // At most 400 places are searched in a frame, so a long search takes several calls, each
        // returning false. A plan known to be impossible goes straight to FinishPlan.
        if (_plan->Possible && !_routes.Continue(PlacesAFrame))
            return false;
        FinishPlan(m);
    }
    if (!_path)
        return false;
    // An empty path means that the search had nothing to walk. With a gateway it isn't the end, as
    // the bot still has to wait in it.
    if (_path->empty() && !_gateLeg)
    {
        Forget();
        if (FallIn(m))
            return false;
        _walkRetryAt = m.Now + 0.5;
        _routeEnded |= errand == Errand::Job;
        return true;
    }
    const bool arrived = Follow(m, errand);
    _routeEnded |= arrived && errand == Errand::Job;
    return arrived;
}

// Planning

void BotLegs::BeginPlan(const Moment& m, const Cell& goal, float near, Errand errand)
{
    constexpr float EyeWorth = 12.0f;
    _gateLeg.reset();
    _inGateSince.reset();
    if (errand == Errand::Job && _bot.Options.Eye && _bot.Isles.Known() && m.Has(Item::WatcherEye) > 0 &&
        Flat::DistanceXZ(m.Feet, goal.Center()) > EyeWorth && _bot.Eyes.ThrowNear(m, goal))
        return;
    _plan = {goal, goal, errand};
    if (_bot.Isles.OnOther(goal))
    {
        _gateLeg = _bot.Isles.GateToward(goal, m);
        _plan->Possible = _gateLeg.has_value();
        _plan->Leg = _gateLeg.value_or(goal);
        // The gateway has to be entered itself; being near it is not enough.
        near = 0.0f;
    }
    if (_plan->Possible)
        BeginSearch(m, _plan->Leg, near, errand);
}

void BotLegs::BeginSearch(const Moment& m, const Cell& goal, float near, Errand errand)
{
    const Cell start = StandCell(m.World, m.Feet);
    // The places to avoid are prepared for this start before the search asks about them.
    _bot.KeepOut.Prepare(m, start);
    const BotRoutes::Terms terms{
        .World = &m.World,
        .Spec = &m.Spec,
        .Clock = m.Clock,
        .Tier = m.Pack.Pickaxe(),
        .Dig = errand == Errand::Job && !_bot.Listener.Hushed(),
        .Lava = _bot.Index.HasLava(),
        .Gates = _bot.Isles.HasGates(),
        .Also = _bot.KeepOut.IsAnywhere() ? [this](const Cell& c) { return _bot.KeepOut.AlsoAvoid(c); } : std::function<bool(const Cell&)>(),
        .Ears = _bot.Index.All(),
        .EarKind = _bot.Index.Ear,
    };
    // For these three jobs the whole way is searched at once, because IsLongWay counts its steps
    // and a mere leg would look short enough.
    const bool isNearby = errand == Errand::Job && (_bot.Task.Is(Job::Heart) || _bot.Task.Is(Job::Spawner) || _bot.Task.Is(Job::Chest));
    _routes.Begin(terms, start, goal, near, !isNearby && BotRoutes::Flat(start, goal) >= BotRoutes::LegsFrom);
}

void BotLegs::FinishPlan(const Moment& m)
{
    // The plan is taken out first, so that nothing called from here finds it still pending.
    const Plan plan = *std::exchange(_plan, std::nullopt);
    _path = plan.Possible ? _routes.Take() : std::nullopt;
    _pathWhole = _routes.Whole();
    _step = 0;
    Progress(m.Feet, m.Now);
    if (!_path)
        return NoWay(m, plan);
    if (plan.For == Errand::Job && IsLongWay())
        return RefuseLongWay(m);
    if (_path->empty())
        return;
    if (_gateLeg)
        _bot.Say("route to the far gate at {} (for {}): {} steps", plan.Leg, plan.Goal, _path->size());
    else
        _bot.Say("route to {}: {} steps", plan.Goal, _path->size());
    if (!_pathWhole)
        _bot.Say("  a leg: {:.0f} m short", BotRoutes::Flat(_path->back().To, plan.Leg));
}

/// What is only worth a short way.
bool BotLegs::IsLongWay() const
{
    constexpr size_t ShortWay = 30, HeartWay = 26, ShortDig = 12;
    const bool isHeart = _bot.Task.Is(Job::Heart);
    if (!isHeart && !_bot.Task.Is(Job::Spawner) && !_bot.Task.Is(Job::Chest))
        return false;
    size_t breaks = 0;
    for (const PathStep& step : *_path)
        breaks += step.Break.size();
    // Steps and blocks to break are limited apart: for a chest, 30 steps with 12 breaks still
    // pass, while 31 steps or 13 breaks are too much.
    return _path->size() > (isHeart ? HeartWay : ShortWay) || breaks > ShortDig;
}

void BotLegs::RefuseLongWay(const Moment& m)
{
    _bot.Say("{} at {}: too far by the way ({} steps)", _bot.Task.What(), *_bot.Task.Target(), _path->size());
    _bot.Skip(m.World);
    _walkRetryAt = m.Now + 0.5;
}

void BotLegs::NoWay(const Moment& m, const Plan& plan)
{
    constexpr double Retry = 1.5, HushRetry = 4.0;
    _bot.Say("no route to {}{}", plan.Goal, _bot.Listener.Hushed() ? " (walking only)" : "");
    _walkFailedAt = m.Now;
    // While hushed the search may not dig, and the same ground would soon fail again, so the wait
    // is longer.
    _walkRetryAt = m.Now + (_bot.Listener.Hushed() ? HushRetry : Retry);
    const bool isOnOtherIsle = !plan.Possible || _gateLeg;
    // Straight on makes sense only on the same isle; toward another one it would lead to the void.
    _straightOn = IsHome(plan.Goal, plan.For) && !isOnOtherIsle;
    if (_straightOn)
        StraightOn(m, plan.Goal);
    if (plan.For != Errand::Job)
        return;
    if (const std::optional<Cell>& target = _bot.Task.Target())
        _bot.KeepOut.Blame(m.World.Index(*target));
    GiveUp(m, plan.For);
}

/// A job without a goal of its own, such as going home, has to go on.
void BotLegs::GiveUp(const Moment& m, Errand errand)
{
    if (errand == Errand::Job && (_bot.Task.Target() || _bot.Task.ChasesMob()))
        _bot.Skip(m.World);
}

// Following

/// On the rim of a hole, ways begin at its bottom: the bot has to get there first. False when it is there.
bool BotLegs::FallIn(const Moment& m) const
{
    constexpr float Rim = 0.7f;
    const Cell bottom = StandCell(m.World, m.Feet);
    // With feet at 64 and the bottom at 63 the drop of 1 m is over the limit, so it steps to the
    // middle of the hole and falls in. A bottom with lava is never entered.
    if (m.Feet.y - static_cast<float>(bottom.Y) < Rim || BotRoutes::LavaCell(m.World, bottom))
        return false;
    m.StepTo(bottom.Center());
    return true;
}

bool BotLegs::Follow(const Moment& m, Errand errand)
{
    if (_step < _path->size())
    {
        const PathStep& step = (*_path)[_step];
        // All blocks that the step has to break must be gone before it is taken; the first one
        // still solid is dug, and the others follow in later frames.
        const auto inTheWay = std::ranges::find_if(step.Break, [&](const Cell& c) { return m.World.IsSolid(c); });
        if (inTheWay != step.Break.end())
            _bot.Digging.StartDig(m, *inTheWay);
        else
            TakeStep(m, step, errand);
        return false;
    }
    if (_gateLeg && _pathWhole)
    {
        InGate(m, errand);
        return false;
    }
    // The end of a leg is no arrival: false makes Walk plan the next leg from here.
    Forget();
    return !_gateLeg && _pathWhole;
}

void BotLegs::TakeStep(const Moment& m, const PathStep& step, Errand errand)
{
    constexpr float Above = 0.97f, Below = 0.7f, There = 0.3f, JumpFrom = 1.4f, JumpMost = 1.5f;
    constexpr size_t WalkTheLast = 4;
    constexpr double StuckAfter = 5.0;
    const Vec3 to = step.To.Feet();
    // A positive rise means that the feet are above the step, a negative one that they are still
    // below it.
    const float rise = m.Feet.y - to.y, distance = Flat::DistanceXZ(m.Feet, to);
    const bool isGrounded = m.Me.Motor()->IsGrounded();
    if (isGrounded && rise < -JumpMost)    // It has slipped off the way.
        return Forget();
    // Whoever is still jumping up to it may fall back.
    if (rise > (isGrounded ? -Below : 0.0f) && rise < Above && distance < There)
    {
        Progress(m.Feet, m.Now);
        ++_step;
        return;
    }
    m.StepTo(to);
    // Covers the last four steps of a whole path: of 10 steps, those from index 6 on. There it
    // stops sprinting, even at risk.
    const bool arrivesSoon = _pathWhole && _step + WalkTheLast >= _path->size();
    m.Hands.Sprint = _bot.Senses.IsRisky(m) && !arrivesSoon;
    m.Hands.Jump = rise < -0.4f && distance < JumpFrom;
    if (m.Now - _progressAt > StuckAfter)
        GetUnstuck(m, step, errand);
}

void BotLegs::GetUnstuck(const Moment& m, const PathStep& step, Errand errand)
{
    constexpr float LeastProgress = 0.5f;
    // Measured before Progress moves the mark. Whoever got at least 0.5 m from it in these 5 s is
    // only slow and gets a new period.
    const bool isStuck = glm::distance(m.Feet, _progressFrom) < LeastProgress;
    Progress(m.Feet, m.Now);
    if (!isStuck)
        return;
    const Cell at = StandCell(m.World, m.Feet);
    _bot.Say("stuck at step {}/{}: at {} ({:.2f}, {:.2f}, {:.2f}) to {} (feet {}, head {}, under {}, over me {}), down {}, held until {:.1f}", _step,
             _path->size(), at, m.Feet.x, m.Feet.y, m.Feet.z, step.To, Blocks::Name(m.World.Get(step.To)),
             Blocks::Name(m.World.Get(step.To.Offset(0, 1, 0))), Blocks::Name(m.World.Get(step.To.Offset(0, -1, 0))),
             Blocks::Name(m.World.Get(at.Offset(0, 2, 0))), m.Me.Down.Value(), m.Me.HoldUntil.Value());
    ++_bot.Tally.Stuck;
    m.Hands.Jump |= !_bot.Senses.Quiet();
    // Replanning is limited for jobs only; when no more is allowed, the job is given up. The path
    // is forgotten in either case.
    if (errand == Errand::Job && !MayReplan())
        GiveUp(m, errand);
    Forget();
}

/// When there is no way home: the bot has to get nearer all the same.
void BotLegs::StraightOn(const Moment& m, const Cell& goal) const
{
    constexpr float LookAhead = 1.2f;
    const Vec3 straight = Flat::DirectionXZ(m.Feet, goal.Center());
    const std::optional<Vec3> way = straight != Zero ? SafeWay(m, straight) : std::nullopt;
    // Looks 1.2 m ahead, farther than SafeWay does, for places to keep out of. The small lift
    // keeps the point in the cell of the feet and out of the floor.
    if (!way || _bot.KeepOut.AlsoAvoid(Cell::Of(m.Feet + *way * LookAhead + Up * 0.1f)))
        return;
    m.Step(*way);
    m.Hands.Sprint = _bot.Senses.IsRisky(m);
}

// Gateways

/// Stands in it until it takes the bot. In case it has missed it, steps out once and comes back.
void BotLegs::InGate(const Moment& m, Errand errand)
{
    constexpr double GateWait = 4.0, OutFrom = 1.2, OutTo = 2.2;
    const Cell gate = *_gateLeg;
    if (!_inGateSince)
    {
        _inGateSince = m.Now;
        _bot.Say("into the far gate at {}", gate);
    }
    // Waiting in the gateway must not count as being stuck.
    Progress(m.Feet, m.Now);
    const double inside = m.Now - *_inGateSince;
    if (inside > GateWait)
    {
        _bot.Say("the far gate at {} did not take me: let be a while", gate);
        _bot.Isles.Doubt(gate, m.Now);
        Forget();
        _gateLeg.reset();
        _inGateSince.reset();
        _walkRetryAt = m.Now + 0.5;
        return GiveUp(m, errand);
    }
    // Stays inside for 1.2 s, steps out until 2.2 s, then comes back until the wait ends at 4 s
    // and the gateway is doubted.
    const Vec3 to = (inside > OutFrom && inside < OutTo ? GateFront(m.World, gate) : gate).Center();
    if (Flat::DistanceXZ(m.Feet, to) > 0.05f)
        m.StepTo(to);
}

Cell BotLegs::GateFront(const VoxelGrid& world, const Cell& gate) const
{
    // The first free side wins, but not one that lies in a gateway as well. Without any, the
    // gateway itself is returned and the bot just stays in it.
    for (const Cell& side : {Cell{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}})
        if (const Cell c = gate + side; world.CanStand(c, 2) && !Bodies::GateIn(world, c, 2))
            return c;
    return gate;
}

// Single steps

bool BotLegs::StepAhead(const Moment& m, const Vec3& way) const
{
    // Judges the place 0.7 m ahead. Beyond a yes or no it has an effect: it presses jump when the
    // way leads up a block.
    constexpr float StepLength = 0.7f;
    const Vec3 ahead = m.Feet + way * StepLength;
    if (BotFooting::LavaAt(m.World, ahead, 0.05f, true))
        return false;
    const Cell c = Bodies::StandCellOf(ahead);
    if (m.World.VoidBelow && !_bot.Footing.OffVoid(m.Feet, c.X, c.Z))
        return false;
    // Level ground or a drop of one block will do. For a stand cell at 10, block 9 or 8 has to be
    // solid; a deeper drop is refused.
    if (!m.World.IsSolid(c))
        return m.World.IsSolid(c.Offset(0, -1, 0)) || m.World.IsSolid(c.Offset(0, -2, 0));
    // One block up needs two free cells above it for the body.
    if (m.World.IsSolid(c.Offset(0, 1, 0)) || m.World.IsSolid(c.Offset(0, 2, 0)))
        return false;
    m.Hands.Jump = true;
    return true;
}

bool BotLegs::StepToward(const Moment& m, const Cell& c) const
{
    const Vec3 way = Flat::DirectionXZ(m.Feet, c.Center());
    // On the spot there is no direction to step in, so this counts as no step.
    if (Flat::DistanceXZ(m.Feet, c.Center()) < 0.01f || !StepAhead(m, way))
        return false;
    m.Step(way);
    return true;
}

void BotLegs::GetOffEdge(const Moment& m) const
{
    constexpr double Hangs = 0.5;
    // A jump or fall passes by itself. Only a bot that hasn't moved for half a second without
    // ground under it hangs on an edge, and is drawn to the middle of its cell.
    if (_bot.StillFor(m.Now) > Hangs)
        m.StepTo(StandCell(m.World, m.Feet).Center());
}

std::optional<Vec3> BotLegs::SafeWay(const Moment& m, const Vec3& away) const
{
    constexpr float FleeTurns[]{0.0f, 45.0f, -45.0f, 90.0f, -90.0f};
    // Tries the wanted direction first, then wider turns to either side, but none back. A refused
    // turn leaves no jump behind, because StepAhead presses it only when it agrees.
    for (const float turn : FleeTurns)
        if (const Vec3 way = Turned(away, turn); StepAhead(m, way))
            return way;
    return std::nullopt;
}

Vec3 BotLegs::Turned(const Vec3& way, float degrees)
{
    const float cos = std::cos(degrees * DegToRad), sin = std::sin(degrees * DegToRad);
    // Turns about the vertical axis and drops any height: (1, 0, 0) turned by 90 degrees becomes
    // (0, 0, −1).
    return {way.x * cos + way.z * sin, 0.0f, way.z * cos - way.x * sin};
}

}
