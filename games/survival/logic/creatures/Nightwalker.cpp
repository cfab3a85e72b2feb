/*
 * Runs the one creature that circles the camp at night, watches, hunts a lone survivor and is
 * driven off by light. Tick moves it from Gone through Watching and Hunting to Leaving and back to
 * Gone, with Frozen as a pause in the hunt; daylight ends any of these at once. Each phase sets up
 * the timers of the next, so the changes of state must go through Appear, Watch, Flee and Leave.
 * Tick's result tells the caller of the moments that matter: a hunt begun, a freeze, a repulse, a
 * take.
 */
#include "games/survival/logic/creatures/Nightwalker.h"

#include <algorithm>
#include <limits>

#include "games/survival/logic/forest/Polar.h"

namespace Zuvo::Games::Survival::Logic
{

namespace
{

constexpr float FullTurn = 6.2831855f;

float AngleOf(const Vec3& p) { return static_cast<float>(std::atan2(double(p.z), double(p.x))); }
float FromCamp(const Vec3& p) { return DistanceXZ(p, Zero); }

}

Nightwalker::Nightwalker(uint64_t seed)
    : _rng(seed ^ 0x5A1E7), _angle(_rng.Range(0.0f, FullTurn)), _goneFor(_rng.Range(4.0f, 10.0f))
{
}

float Nightwalker::HuntDelay(int night)
{
    // Later nights wait less: 25 to 45 seconds before night 8, 10 to 20 from night 20, then scaled
    // by the factor.
    const float delay = night < 8 ? _rng.Range(25.0f, 45.0f) : night < 20 ? _rng.Range(15.0f, 30.0f) : _rng.Range(10.0f, 20.0f);
    return delay * HuntDelayFactor;
}

bool Nightwalker::Disturbed(Survivors survivors) const
{
    // One living survivor near enough will do; a lit one counts from LightRange, an unlit one from
    // ShyRange.
    return std::any_of(survivors.begin(), survivors.end(), [&](const WalkerSight& s) {
        return s.Alive && DistanceXZ(s.Position, Position) < (s.Lit ? LightRange : ShyRange);
    });
}

bool Nightwalker::HeldByLight(Survivors survivors) const
{
    // Anyone's light holds it, not just the quarry's, if it is in reach and points at it. Closer
    // than half a metre the direction says little, so facing doesn't count.
    return std::any_of(survivors.begin(), survivors.end(), [&](const WalkerSight& s) {
        const float distance = DistanceXZ(s.Position, Position);
        return s.Alive && s.Lit && distance <= LanternReach &&
               (distance < 0.5f || std::abs(DeltaAngle(s.Facing, Polar::YawOf(Position - s.Position))) <= HoldAngle);
    });
}

int Nightwalker::Loneliest(Survivors survivors, bool fireLit, float light)
{
    const auto alone = [&](const WalkerSight& s) {
        return std::none_of(survivors.begin(), survivors.end(), [&](const WalkerSight& other) {
            return other.Alive && other.Id != s.Id && DistanceXZ(other.Position, s.Position) < AloneRange;
        });
    };
    int loneliest = 0;
    float best = 0;
    for (const WalkerSight& s : survivors)
    {
        const float distance = FromCamp(s.Position);
        // Whoever is within a metre of the fire's light is spared, the same edge at which Run
        // stops. The first candidate needs no distance to beat, so one at the very centre can be
        // chosen when no fire burns. The search for company comes last, as it goes through the
        // survivors again.
        if (!s.Alive || (fireLit && distance < light + 1) || (loneliest != 0 && distance <= best) || !alone(s))
            continue;
        loneliest = s.Id;
        best = distance;
    }
    return loneliest;
}

std::optional<Vec3> Nightwalker::Farthest(Survivors survivors)
{
    std::optional<Vec3> farthest;
    for (const WalkerSight& s : survivors)
        if (s.Alive && (!farthest || FromCamp(s.Position) > FromCamp(*farthest)))
            farthest = Platform::Logic::Flat::OnGround(s.Position);
    return farthest;
}

void Nightwalker::Face(const Vec3& target)
{
    if (DistanceXZ(Position, target) >= 0.01f)
        Yaw = Polar::YawOf(target - Position);
}

void Nightwalker::Flee(bool scared)
{
    Quarry = 0;
    State = NightwalkerState::Leaving;
    _leaveLeft = LeaveDistance;
    // Adds one for a scare and nothing for a hunt that just ends.
    Scared += scared;
}

WalkerEvent Nightwalker::Tick(float dt, bool dark, float wall, bool fireLit, Survivors survivors, int night, float light)
{
    if (dt <= 0)
        return WalkerEvent::None;
    if (!dark)
    {
        State = NightwalkerState::Gone;
        Quarry = 0;
        _restAfterTake = 0;
        // By day the wait isn't counted down, so at nightfall at least 2 seconds remain before it
        // appears.
        _goneFor = std::max(_goneFor, 2.0f);
        return WalkerEvent::None;
    }

    // Without a fire it dares to come close.
    const float ring = fireLit ? wall + WallOffset : std::min(wall + WallOffset, 9.0f);
    switch (State)
    {
        case NightwalkerState::Gone:
            _goneFor -= dt;
            if (_goneFor <= 0)
                Appear(ring, survivors, night);
            return WalkerEvent::None;
        case NightwalkerState::Watching:
            return Watch(dt, ring, fireLit, survivors, night, light);
        case NightwalkerState::Leaving:
            Leave(dt);
            return WalkerEvent::None;
        // Hunting and Frozen share this path, as Hunt decides anew on each tick which of the two
        // it is.
        default:
            return Hunt(dt, fireLit, survivors, night, light);
    }
}

void Nightwalker::Appear(float ring, Survivors survivors, int night)
{
    const std::optional<Vec3> farthest = Farthest(survivors);
    // Within 0.6 radians of the direction of the survivor farthest out, or anywhere if nobody is
    // alive.
    _angle = farthest ? AngleOf(*farthest) + _rng.Range(-0.6f, 0.6f) : _rng.Range(0.0f, FullTurn);
    Position = Polar::OnCircle(_angle, ring);
    State = NightwalkerState::Watching;
    _watched = 0;
    // Infinity keeps the hunt from coming due on early nights.
    _huntAt = night >= FirstHuntNight ? HuntDelay(night) : std::numeric_limits<float>::infinity();
    Face(Zero);
}

WalkerEvent Nightwalker::Watch(float dt, float ring, bool fireLit, Survivors survivors, int night, float light)
{
    if (Disturbed(survivors))
    {
        Flee(true);
        return WalkerEvent::None;
    }
    _watched += dt;
    // If nobody is alone when the time comes, the hunt stays due and starts on the first tick that
    // finds someone.
    if (night >= FirstHuntNight && _watched >= _huntAt)
        if (const int quarry = Loneliest(survivors, fireLit, light))
        {
            State = NightwalkerState::Hunting;
            Quarry = quarry;
            ++Hunts;
            _hunted = _waited = _held = 0;
            return WalkerEvent::HuntStarted;
        }

    // Along the wall, toward whoever is farthest out.
    const std::optional<Vec3> farthest = Farthest(survivors);
    if (farthest)
    {
        // Turns a speed along the wall into an angle: on a ring of 20 m it turns half as fast as
        // on one of 10 m. The lower bound keeps a tiny ring from giving a huge turn.
        const float most = dt * DriftSpeed / std::max(1.0f, ring);
        // The remainder takes the short way round: from 3.0 to -3.0 radians it turns by about
        // 0.28, not by -6.
        _angle += std::clamp(std::remainder(AngleOf(*farthest) - _angle, FullTurn), -most, most);
    }
    Face(farthest.value_or(Zero));
    const Vec3 goal = Polar::OnCircle(_angle, ring);
    const float distance = DistanceXZ(Position, goal);
    // When the ring jumps, as when the fire goes out, it catches up faster the farther it is: 30 m
    // off, at 15 m a second or DriftSpeed if that is more.
    if (distance > 0.001f)
        Position = MoveTowards(Position, goal, std::max(DriftSpeed, 0.5f * distance) * dt);
    return WalkerEvent::None;
}

void Nightwalker::Leave(float dt)
{
    const float step = std::min(_leaveLeft, dt * LeaveSpeed);
    Position += DirectionOr(Zero, Position, Right, 0.00001f) * step;
    _leaveLeft -= step;
    if (_leaveLeft > 0)
        return;
    State = NightwalkerState::Gone;
    // After a take the longer rest of 40 to 60 seconds wins over the usual 15 to 25.
    _goneFor = std::max(_rng.Range(15.0f, 25.0f), _restAfterTake);
    _restAfterTake = 0;
}

WalkerEvent Nightwalker::Hunt(float dt, bool fireLit, Survivors survivors, int night, float light)
{
    _hunted += dt;
    const auto quarry =
        std::find_if(survivors.begin(), survivors.end(), [&](const WalkerSight& s) { return s.Alive && s.Id == Quarry; });
    // Frozen time counts toward the limit too. The quarry may also have died or left the list
    // since the last tick.
    if (quarry == survivors.end() || _hunted > HuntLimit)
    {
        Flee(false);
        return WalkerEvent::None;
    }

    // Checked before the take, so a light on it saves the quarry even within its reach.
    if (HeldByLight(survivors))
    {
        const bool wasFrozen = State == NightwalkerState::Frozen;
        State = NightwalkerState::Frozen;
        // Adds up over the whole hunt: letting the light slip doesn't undo the time held so far,
        // and Watch clears it for the next hunt.
        _held += dt;
        // The event is sent on the first tick of a freeze, not on those that follow.
        if (_held < HoldToFlee)
            return wasFrozen ? WalkerEvent::None : WalkerEvent::Frozen;
        Flee(true);
        return WalkerEvent::Repelled;
    }

    State = NightwalkerState::Hunting;
    Face(quarry->Position);
    if (DistanceXZ(Position, quarry->Position) <= TakeRange)
    {
        ++Takes;
        LastTake = TakeDamage(night);
        Flee(false);
        // Kept apart from _goneFor, which Leave sets once the walk away is over.
        _restAfterTake = _rng.Range(40.0f, 60.0f);
        return WalkerEvent::Took;
    }
    Run(dt, quarry->Position, fireLit, night, light);
    return WalkerEvent::None;
}

/// As far as the fire's light, where it waits a little.
void Nightwalker::Run(float dt, const Vec3& to, bool fireLit, int night, float light)
{
    const Vec3 next = MoveTowards(Position, Platform::Logic::Flat::OnGround(to), HuntSpeed(night) * dt);
    const float edge = light + 1;
    if (!fireLit || FromCamp(next) >= edge)
    {
        Position = next;
        _waited = 0;
        return;
    }
    // Put back on the edge in the direction of its step, so it slides around the light after its
    // quarry: with a light of 10 m, a step to 9.5 m ends at 11 m. At the very centre there is no
    // direction to use.
    if (FromCamp(next) > 0.00001f)
        Position = Platform::Logic::Flat::DirectionXZ(Zero, next) * edge;
    _waited += dt;
    // A step that stays outside the edge resets the wait, so it gives up after an unbroken stay at
    // the light.
    if (_waited >= LightWait)
        Flee(false);
}

}
