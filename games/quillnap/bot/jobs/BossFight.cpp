/*
 * Takes a bot into a rift's boss fight and plays it there. RiftNow takes the job while enough of
 * the fight is left and remembers the rift's number; RiftAct then drives each step and ends the
 * job once that number no longer fits. Dodging comes before shooting and walking, so a strike
 * interrupts both. Otherwise a part is picked, a spot is chosen for that part, and Fight either
 * shoots from where it stands or walks to the spot. The part, the spot and whether it moves are
 * kept between calls, so that choices hold until they turn bad.
 */
#include "games/quillnap/bot/jobs/BossFight.h"

#include "games/quillnap/bot/EggBotBrain.h"
#include "games/quillnap/logic/events/MechRules.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform::Logic::Flat;

namespace
{

constexpr double TooLate = 25.0;           ///< Seconds of a fight that aren't worth a long way.

// Metres. From the part that is shot at
constexpr float FightNear = 12.0f, FightFar = 20.0f;
constexpr float ShootNear = 10.0f, ShootFar = 22.0f;    ///< Wider, so that it doesn't move for a metre.
// From other things
constexpr float BossKeep = 8.0f, EdgeKeep = 1.5f, SweepKeep = 9.5f;
constexpr float RingMargin = 0.7f, BeamMargin = 0.6f;
constexpr float BossRadius = EggBotSelf::BossRadius;

// Measured on the ground, so height doesn't count, and a point exactly on the widened edge is
// covered.
bool Covers(const TelegraphNet& strike, const Vec3& p, float margin)
{
    return strike.Active() && DistanceXZ(strike.Middle(), p) <= strike.Radius() + margin;
}

/// How far a distance lies outside a band.
float Outside(float distance, float near, float far)
{
    // For the band 12 to 20, a distance of 9 gives 3, 23 gives 3, and 15 gives 0.
    return std::max({0.0f, near - distance, distance - far});
}

// How near the straight way comes to p. The nearest point is clamped to the two ends: from (0, 0,
// 0) to (10, 0, 0) with p at (4, 0, 3) the share is 40 / 100 = 0.4, and the result 3 m. A way of
// no length is measured from its start, which avoids a division by zero.
float PassesAt(const Vec3& from, const Vec3& to, const Vec3& p)
{
    const Vec3 way = to - from;
    const float square = glm::dot(way, way);
    return DistanceXZ(p, square > 0.0f ? from + way * Clamp01(glm::dot(p - from, way) / square) : from);
}

}

bool BossFight::RiftNow()
{
    const RiftNet& rift = Rift();
    const bool isOver = rift.Won() || rift.Failed();
    // A rift that was given up stays refused by its number, until one with another number opens.
    if (!rift.Open() || isOver || _view.Carrying() || rift.Number == _gaveUp || _self.Engaged() || !_view.BiomeOpen(rift.Arena) ||
        (_self.Options.AimRebirth && _brain.Shopping.RebirthStill()))
        return false;
    // The time is weighed only on joining. Once the bot has this rift as its job, a fight that
    // nears its end doesn't send it away.
    if (!_self.Is(Job::Rift) || _rift != rift.Number)
    {
        // The way counts as far as the arena's edge, not to its centre.
        const float walk = std::max(0.0f, _self.TripTo(rift.ArenaCentre()) - rift.ArenaRadius());
        // During the warning the whole fight still lies ahead, after the wait for the boss.
        const double left =
            rift.Warning() ? std::max(0.0, rift.RisesAt - _view.Now) + RiftSchedule::FightSeconds : std::max(0.0, rift.EndsBy - _view.Now);
        // With 60 s left, a walk of up to 35 s is accepted. The speed counts as at least 1 m/s, so
        // the division holds for a speed of zero.
        if (left - TooLate < walk / std::max(1.0f, SpeedCurve::MetresPerSecond(_view.SpeedStat)))
            return false;
        _rift = rift.Number;
        _part.reset();
        _spot.reset();
        _moving = false;
        _brain.Slingshot.Unaim();
        _self.Say("rift {} in the {}'s arena: {:.0f} m off, {:.0f} s left", rift.Number, ValleyLayout::Biomes[rift.Arena].Id, walk, left);
    }
    _self.Set(Job::Rift, !rift.Fighting() ? "a rift is coming" : rift.Mech() ? "the Giant Mech's fight" : "a rift's fight");
    return true;
}

void BossFight::GiveUp(std::string_view why)
{
    _gaveUp = _rift;
    _self.Finish(Job::Rift, why);
}

void BossFight::RiftAct()
{
    const RiftNet& rift = Rift();
    if (!rift.Open() || rift.Number != _rift)
        return _self.Finish(Job::Rift, "the rift is over");
    if (rift.Won() || rift.Failed())
        return _self.Finish(Job::Rift, rift.Won() ? "the rift is won" : "the rift sank");
    // First of all, since a step aside must not be overruled by a walk to the spot or a stop to
    // aim.
    if (DodgeStrikes())
        return;
    if (rift.Fighting())
    {
        if (const auto part = PickPart())
            return Fight(*part);
        // No part is open: it stays where it is and watches the boss.
        _self.Stand();
    }
    else
    {
        // Before the fight there is no part to measure from, so only the arena and the strikes
        // decide whether the spot will do.
        if (!SpotGood({}))
            PickSpot({});
        if (_spot && !_self.Walk(*_spot, 0.8f))
        {
            if (_self.Nav.Blocked())
                GiveUp("no way into the arena");
            return;
        }
    }
    _self.LookAt(rift.Position());
}

void BossFight::Fight(int part)
{
    const RiftNet& rift = Rift();
    const Vec3 aim = rift.PartPoint(part, _view.Now + 0.1);
    const float distance = _self.DistanceTo(aim);
    // Standing and moving have different limits. A standing bot stays while the part is 10 to 22 m
    // off, but a new spot is sought at 12.5 to 19.5 m. While it moves, a threatened spot is
    // replaced at once, and one that no longer suits the part only after a second, so that it
    // doesn't swerve all the time.
    if (!_moving)
    {
        if (rift.InArena(_view.Position, -0.5f) && distance >= ShootNear && distance <= ShootFar && _self.DistanceTo(rift.Position()) >= BossKeep &&
            !MustMakeRoom())
            return _brain.Slingshot.AimAndFire(part, aim);
        PickSpot(part);
        _moving = true;
    }
    else if (!_spot || Threatened(*_spot, 1.0f) || (_self.Clock - _spotAt > 1.0 && !SpotGood(part)))
        PickSpot(part);

    // Without a spot it shoots from where it is. On arrival, the next call judges the place again
    // as a standing bot's.
    if (!_spot || _self.Walk(*_spot, 0.6f))
    {
        _moving = false;
        return _brain.Slingshot.AimAndFire(part, aim);
    }
    if (_self.Nav.Blocked())
        return GiveUp("no way to a spot in the arena");
    if (rift.InArena(_view.Position, 0.3f))
        _brain.Slingshot.FireOnTheWay(part, aim, 0.0f, ShootFar);
}

std::optional<int> BossFight::PickPart()
{
    const RiftNet& rift = Rift();
    // The last part is kept as long as it is open and roughly in range, even if another has become
    // cheaper; changing would cost the aim.
    if (_part && rift.PartOpen(*_part) && Outside(_self.DistanceTo(rift.PartPoint(*_part, _view.Now)), 10.5f, 21.5f) == 0.0f)
        return _part;
    std::optional<int> best;
    float cost = std::numeric_limits<float>::infinity();
    for (int part = 0; part < RiftNet::PartCount; ++part)
    {
        if (!rift.PartOpen(part))
            continue;
        const Vec3 at = rift.PartPoint(part, _view.Now + 0.5);
        const float turn = std::abs(DeltaAngle(_view.Me->Motor()->Facing(), HeadingOf(at - _view.Position)));
        // Distance outside the band weighs most. A part 24 m off, 90 degrees aside and with a
        // share of 0.5 costs 8 + 2 + 0.75 = 10.75; one 15 m off, straight ahead and with a share
        // of 1 costs 1.5.
        const float costs = 2.0f * Outside(_self.DistanceTo(at), FightNear, FightFar) + turn / 45.0f + 1.5f * rift.HpShare(part);
        if (costs < cost)
        {
            cost = costs;
            best = part;
        }
    }
    // The aim belongs to the former part, so it is dropped on a change, also when no part is left.
    if (best != _part)
        _brain.Slingshot.Unaim();
    return _part = best;
}

// Where to stand

void BossFight::PickSpot(const std::optional<int>& part)
{
    const RiftNet& rift = Rift();
    // The part is taken where it will be in a second, as the bot needs time to get to the spot.
    const Vec3 shootsAt = part ? rift.PartPoint(*part, _view.Now + 1.0) : rift.Position();
    const float widest = std::max(10.0f, rift.ArenaRadius() - EdgeKeep);
    float cost = std::numeric_limits<float>::infinity();
    _spotAt = _self.Clock;
    // Tries 96 points: 24 directions on four circles from 10 m out to the widest. With an arena of
    // 25 m those lie at 10, 14.5, 19 and 23.5 m. If none passes, the former spot stays.
    for (int ring = 0; ring < 4; ++ring)
        for (int turn = 0; turn < 360; turn += 15)
        {
            const Vec3 p = OnGround(rift.Position() + HeadingVector(turn) * (10.0f + (widest - 10.0f) * ring / 3.0f));
            if (Threatened(p, 1.3f) || !rift.InArena(p, -1.2f))
                continue;
            // A metre out of range costs as much as eight metres of walking, and each neighbour
            // within 3 m as much as five. The bot's own lean adds up to 6, which spreads bots over
            // different sides.
            const float costs = 8.0f * Outside(DistanceXZ(p, shootsAt), FightNear + 0.5f, FightFar - 0.5f) + _self.DistanceTo(p) + 5.0f * Crowd(p) +
                                6.0f * std::abs(DeltaAngle(turn, _self.Skill.Lean)) / 180.0f;
            if (costs < cost)
            {
                cost = costs;
                _spot = p;
            }
        }
}

bool BossFight::SpotGood(const std::optional<int>& part) const
{
    // The limits are a little looser than in PickSpot (a margin of 1.0 against 1.3, a band wider
    // by half a metre at each end), so a fresh spot isn't rejected at once.
    const RiftNet& rift = Rift();
    return _spot && rift.InArena(*_spot, -1.2f) && !Threatened(*_spot, 1.0f) &&
           (!part || Outside(DistanceXZ(*_spot, rift.PartPoint(*part, _view.Now + 0.5)), FightNear, FightFar) == 0.0f);
}

int BossFight::Crowd(const Vec3& p) const
{
    return static_cast<int>(std::ranges::count_if(_view.Others, [&](const EggAgent* other) { return DistanceXZ(other->Feet(), p) < 3.0f; }));
}

bool BossFight::MustMakeRoom() const
{
    // Only the one with the higher UserId yields; if both did, they could go on meeting.
    return std::ranges::any_of(_view.Others,
                               [&](const EggAgent* other) { return _self.DistanceTo(other->Feet()) < 1.5f && other->UserId() < _self.UserId; });
}

// Strikes

bool BossFight::Threatened(const Vec3& p, float margin) const
{
    const RiftNet& rift = Rift();
    // A strike still counts for 0.05 s after it lands.
    for (int i = 0; i < 3; ++i)
        if (const TelegraphNet strike = rift.Telegraph(i); Covers(strike, p, margin) && strike.HitAt > _view.Now - 0.05)
            return true;
    return rift.Beam.Threatens(p, _view.Now, margin);
}

double BossFight::BeamReaches(const Vec3& p, float margin) const
{
    const BeamNet& beam = Rift().Beam;
    const auto at = beam.Threatens(p, _view.Now, margin) ? MechRules::BeamCoord(beam.AsTelegraph(), p, margin) : std::nullopt;
    if (!at)
        return std::numeric_limits<double>::infinity();
    // The beam gets to a point when its near edge does. If it turns 90 in 3 s and the point lies
    // 40 along with a half width of 10, that is 3 * 30 / 90 = 1 s after the start. A beam that
    // doesn't turn hits at its start.
    const double sweep = beam.Turn != 0 ? (beam.Until - beam.HitAt) * std::max(0.0f, at->Along - at->Half) / std::abs(beam.Turn) : 0.0;
    // Never in the past: where the beam already is, the answer is now.
    return std::max(_view.Now, beam.HitAt + sweep);
}

bool BossFight::DodgeStrikes()
{
    const RiftNet& rift = Rift();
    double hit = std::numeric_limits<double>::infinity();
    for (int i = 0; i < 3; ++i)
        if (const TelegraphNet strike = rift.Telegraph(i); Covers(strike, _view.Position, RingMargin) && strike.HitAt > _view.Now - 0.05)
            hit = std::min(hit, strike.HitAt);
    std::optional<double> threat = std::isfinite(hit) ? std::optional(hit) : std::nullopt;
    if (const double beam = BeamReaches(_view.Position, BeamMargin); beam < hit)
    {
        hit = beam;
        // Dodge takes a changed moment for a new threat and waits to react again, so the threat
        // must not follow the bot's position. The added 1000 keeps it apart from a ring that lands
        // as the beam starts.
        threat = rift.Beam.HitAt + 1000.0;    // by its start, since it reaches each place at another time
    }
    const auto isSafe = [this](const Vec3& p) { return !Threatened(p, 1.0f); };
    // The search runs only when Dodge wants a new point, and uses the real moment of the hit, not
    // the number that stands for the threat.
    if (!_dodge.Step(_self, threat, isSafe, [&] { return SafePoint(_view.Position, hit - _view.Now); }))
        return false;
    _self.LookAt(rift.Position());
    return true;
}

Vec3 BossFight::SafePoint(const Vec3& from, double timeLeft) const
{
    const RiftNet& rift = Rift();
    const Vec3 boss = rift.Position();
    const bool isUp = rift.BodyUp(_view.Now);
    // How far it gets before the hit: at 16 m/s with 0.5 s left, 16 * 0.4 + 0.5 = 6.9 m. At least
    // 0.3 s is assumed.
    const float reach = SpeedCurve::MetresPerSecond(_view.SpeedStat) * static_cast<float>(std::max(0.3, timeLeft - 0.1)) + 0.5f;
    std::optional<Vec3> best;
    float cost = std::numeric_limits<float>::infinity();
    for (const float radius : {2.8f, 4.1f, 5.4f, 6.7f, 8.5f, 10.5f})
    {
        // Circles out of reach are searched only while nothing nearer was found.
        if (radius > reach && best)
            break;
        for (int i = 0; i < 16; ++i)
        {
            const Vec3 p = from + HeadingVector(22.5f * i + _self.Skill.Lean) * radius;
            // While the boss is up, neither the point nor the way to it may touch its body; the
            // way may pass closer than the end.
            const bool hitsBoss = isUp && (DistanceXZ(p, boss) < BossRadius + 1.5f || PassesAt(from, p, boss) < BossRadius + 0.65f);
            if (hitsBoss || Threatened(p, 1.2f) || !BotGround::InStripBounds(p) || ValleyLayout::PlotAt(p) >= 0)
                continue;
            const float toBoss = DistanceXZ(p, boss), edge = rift.ArenaRadius() - 0.8f;
            // Short ways are best. Being closer to the boss than 9.5 m costs extra, and 20 more
            // makes a point out of reach a poor choice, though still a possible one.
            float costs = radius + 1.2f * std::max(0.0f, SweepKeep - toBoss) + (radius > reach ? 20.0f : 0.0f);
            // Leaving the arena is allowed for a dodge, at a price: 2 m past the edge costs 10.
            if (toBoss > edge)
                costs += 2.0f * (toBoss - edge) + 6.0f;
            if (_part && rift.PartOpen(*_part))
                costs += 0.5f * Outside(DistanceXZ(p, rift.PartPoint(*_part, _view.Now + 1.0)), FightNear, FightFar);
            if (costs < cost)
            {
                cost = costs;
                best = p;
            }
        }
    }
    return best.value_or(LastResort(from));
}

/// Nowhere is safe: out of the nearest ring, or aside from the beam.
Vec3 BossFight::LastResort(const Vec3& from) const
{
    const RiftNet& rift = Rift();
    for (int i = 0; i < 3; ++i)
        if (const TelegraphNet strike = rift.Telegraph(i); Covers(strike, from, RingMargin))
        {
            // In the exact middle of a ring there is no direction out, so a fixed one is taken.
            const Vec3 out = DirectionXZ(strike.Middle(), from);
            return strike.Middle() + (out != Zero ? out : -Forward) * (strike.Radius() + 2.2f);
        }
    // Square to the beam, on the side that it turns away from: with a yaw of 30 and a positive
    // turn it heads for -60, with a negative one for 120.
    return rift.Beam.Active() ? from + HeadingVector(rift.Beam.Yaw() - std::copysign(90.0f, rift.Beam.Turn)) * 6.0f : from;
}

}
