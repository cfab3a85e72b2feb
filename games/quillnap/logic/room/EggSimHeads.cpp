// Pumpkin heads: they roam the dimension, crouch when a player comes near, and jump at where the player stood.

#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

namespace
{

void Face(PumpkinHead& head, const Vec3& p)
{
    // Closer than 0.001 there is no usable direction, so the head keeps the way it was facing.
    const float x = p.x - head.Position.x, z = p.z - head.Position.z;
    if (x * x + z * z > 0.000001f)
        head.Yaw = HeadingOf({x, 0.0f, z});
}

}

int EggSim::HeadsAlive() const { return static_cast<int>(std::ranges::count_if(Heads, &PumpkinHead::Alive)); }

void EggSim::StepHeads(float dt)
{
    const int count = HeadRules::CountFor(PeopleInDimension, PlayersInDimension > 0, BloodMoonOn);
    const int open = DimensionOpenFor();
    // Gathered anew on each step and before the heads move, because SpawnHead passes these
    // positions on when it looks for a place.
    _dimBodies.clear();
    for (const SimPlayer& p : Players)
        if (!p.Away && p.Space() == EggSpace::Dimension)
            _dimBodies.push_back(p.Position);

    // Heads numbered from count upwards are surplus. A live one vanishes at once, while one that
    // was shot stays down until its respawn time and then goes. RespawnAt is not touched, so a
    // head removed alive can return on the first step that wants it again.
    for (PumpkinHead& head : Heads)
        if (head.Index < count)
            StepHead(head, open, dt);
        else if (head.Alive() || (head.State == HeadState::Down && Now >= head.RespawnAt))
        {
            head.Target.clear();
            head.State = HeadState::Gone;
        }
}

// A head goes from Amble through Telegraph, Lunge and Recover back to Amble, at most one change
// per call. Down and Gone both wait for RespawnAt and lead to a new spawn.
void EggSim::StepHead(PumpkinHead& head, int open, float dt)
{
    switch (head.State)
    {
    case HeadState::Gone:
    case HeadState::Down:
        if (Now >= head.RespawnAt)
            SpawnHead(head, open);
        break;
    case HeadState::Amble: StepAmble(head, dt); break;
    case HeadState::Telegraph:
        if (Now >= head.Until)
        {
            // Position stays at the takeoff point for the whole jump, and only LandHead moves it.
            head.LungeFrom = head.Position;
            head.State = HeadState::Lunge;
            head.Until = Now + HeadRules::LungeSeconds;
        }
        break;
    case HeadState::Lunge:
        if (Now >= head.Until)
            LandHead(head);
        break;
    case HeadState::Recover:
        if (Now >= head.Until)
        {
            head.State = HeadState::Amble;
            // Letting the walk run out now makes StepAmble pick a new goal at once, instead of
            // walking to one chosen before the jump.
            head.WanderUntil = Now;
        }
        break;
    }
}

void EggSim::SpawnHead(PumpkinHead& head, int open)
{
    // The search can find no place. The head then stays Gone and tries again after RetrySeconds,
    // not on each step.
    const auto spawn = HeadRules::SpawnAt(Dimension, _headRng, open, _dimBodies);
    if (!spawn)
    {
        head.State = HeadState::Gone;
        head.RespawnAt = Now + HeadRules::RetrySeconds;
        return;
    }
    head.Target.clear();
    head.DownedBy.clear();
    head.Biome = spawn->Biome;
    // Home remains the anchor for later walks. Wander equals the position, and with WanderUntil
    // set to Now the first amble chooses a real goal.
    head.Position = head.Home = head.Wander = spawn->At;
    head.State = HeadState::Amble;
    head.WanderUntil = Now;
    head.Hp = head.MaxHp = HeadRules::Hp;
    ++Totals.HeadsSpawned;
}

void EggSim::StepAmble(PumpkinHead& head, float dt)
{
    // A player in sight comes before walking: the head stops and does not move in this step.
    if (const SimPlayer* quarry = HeadQuarry(head))
    {
        head.State = HeadState::Telegraph;
        head.Target = quarry->UserId;
        head.Until = Now + HeadRules::TelegraphSeconds;
        // The landing point is fixed here and not corrected later, so a player who moves off
        // during the warning can escape the jump.
        head.LungeTo = LandingFor(head, quarry->Position);
        Face(head, quarry->Position);
        ++Totals.HeadLunges;
        // Amount is the expected landing time. With a warning of 1 second and a jump of 0.5, a
        // start at 10 announces 11.5.
        return Emit(SimEventKind::HeadLunge, {.UserId = quarry->UserId,
                                              .Biome = head.Biome,
                                              .Level = head.Index,
                                              .Amount = head.Until + HeadRules::LungeSeconds,
                                              .Point = head.LungeTo});
    }
    if (Now >= head.WanderUntil)
    {
        head.Wander = HeadRules::WanderFrom(Dimension, _headRng, head.Position, head.Home, head.Biome);
        head.WanderUntil = Now + HeadRules::WanderSeconds;
    }
    const float distance = Flat::DistanceXZ(head.Position, head.Wander);
    // A head that has reached its goal stands there until WanderUntil passes.
    if (dt <= 0.0f || distance < 0.05f)
        return;
    const Vec3 way = Flat::DirectionXZ(head.Position, head.Wander);
    // The step is cut to the distance left, so the head does not overshoot: with 0.1 to go and a
    // step of 0.3 it moves 0.1.
    head.Position = Flat::OnGround(head.Position + way * std::min(distance, HeadRules::AmbleSpeed * dt));
    Face(head, head.Wander);
}

/// In the dimension and free to move: can collect pumpkins and be hit by heads.
bool EggSim::RoamsDimension(const SimPlayer& p) const
{
    return !p.Away && !p.OnTrain() && !p.Held(Now) && p.Space() == EggSpace::Dimension;
}

// The range starts at NoticeRange and shrinks to each player accepted, so the last one accepted is
// the nearest. The line of sight is tested last, only for players who pass the rest. Stunned
// players and those still immune from an earlier hit are not aimed at.
SimPlayer* EggSim::HeadQuarry(const PumpkinHead& head)
{
    SimPlayer* nearest = nullptr;
    float nearestAt = HeadRules::NoticeRange;
    for (SimPlayer& p : Players)
    {
        const float distance = Flat::DistanceXZ(head.Position, p.Position);
        if (distance > nearestAt || !RoamsDimension(p) || p.Stunned(Now) || Now < p.LungeImmuneUntil ||
            !_dimensionSight.Clear(head.Position, p.Position))
            continue;
        nearest = &p;
        nearestAt = distance;
    }
    return nearest;
}

/// The jump's end, drawn back until the head fits between what stands there.
Vec3 EggSim::LandingFor(const PumpkinHead& head, const Vec3& target) const
{
    constexpr float Stride = 0.5f;
    const Vec3 end = HeadRules::LungeEnd(head.Position, target, head.Biome);
    const Vec3 back = Flat::DirectionXZ(end, head.Position) * Stride;
    const int strides = static_cast<int>(Flat::DistanceXZ(head.Position, end) / Stride);
    // Tries the full jump first and then points half a unit closer to the head, 15 steps back at
    // most. A jump of 3.2 gives 6 steps, so the last point tried is 3.0 short of the end. If all
    // are blocked, the head comes down where it stands.
    for (int i = 0; i <= std::min(strides, 15); ++i)
        if (const Vec3 at = Flat::OnGround(end + back * static_cast<float>(i)); !Dimension.InBlocker(at, HeadRules::Body))
            return at;
    return head.Position;
}

/// Whoever is under it gets hurt, aimed at or not.
void EggSim::LandHead(PumpkinHead& head)
{
    head.Target.clear();
    head.Position = head.LungeTo;
    head.State = HeadState::Recover;
    head.Until = Now + HeadRules::RecoverSeconds;
    for (SimPlayer& p : Players)
    {
        if (!RoamsDimension(p) || Flat::DistanceXZ(p.Position, head.LungeTo) > HeadRules::HitRadius)
            continue;
        // Read before Unseat takes the player off, as the event tells whether they were riding.
        const bool riding = p.Riding();
        p.Stun(Now + HeadRules::StunSeconds);
        // The immunity outlasts the stun by ImmuneSeconds, and the maximum keeps a longer one from
        // being cut short. With a stun of 2 and 3 more seconds, a hit at 100 protects until 105.
        // It only stops heads from aiming at the player.
        p.LungeImmuneUntil = std::max(p.LungeImmuneUntil, Now + HeadRules::StunSeconds + HeadRules::ImmuneSeconds);
        Unseat(p, UnseatCause::Lunge, true);
        ++Totals.HeadStuns;
        Emit(SimEventKind::HeadStunned, {.UserId = p.UserId,
                                         .Biome = head.Biome,
                                         .Level = head.Index,
                                         .Amount = HeadRules::StunSeconds,
                                         .First = riding,
                                         .Point = head.LungeTo});
    }
}

/// Shot down, it falls where it is, even in the middle of a jump.
void EggSim::HeadDown(SimPlayer& p, PumpkinHead& head)
{
    // Taken before the state changes, because in a jump Position still holds the takeoff point.
    // The candy and the event use this spot.
    head.Position = head.PositionAt(Now);
    head.State = HeadState::Down;
    head.DownedBy = p.UserId;
    head.Target.clear();
    head.RespawnAt = Now + HeadRules::RespawnSeconds;
    const int candy = HeadRules::Candy(_headRng.Range(HeadRules::CandyMin, HeadRules::CandyMax + 1), BloodMoonOn);
    ++Totals.HeadsDowned;
    // The candy is given before the event is built, so Item reads the stock after the gift while
    // Amount is this drop alone.
    GiveCandy(p, candy, CandySource::Head, -1, head.Position, head.Biome);
    Emit(SimEventKind::HeadDown, {.UserId = p.UserId,
                                  .Biome = head.Biome,
                                  .Level = head.Index,
                                  .Item = p.Farm.Items.Candy,
                                  .Amount = static_cast<double>(candy),
                                  .First = BloodMoonOn,
                                  .Seconds = head.RespawnAt,
                                  .Point = head.Position});
}

}
