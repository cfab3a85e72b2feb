/*
 * Runs the pumpkin heads of the dimension as small state machines. Tick decides how many heads may
 * be active and moves each of those one step: a head ambles, telegraphs when Quarry finds a
 * player, lunges, lands, recovers and ambles again. The landing spot is fixed when the telegraph
 * begins, which gives the player time to step away. ShotDown takes a head out of this cycle from
 * outside Tick, and Move spawns it again once RespawnAt has passed. Times are points on the
 * Room.Now clock, not countdowns.
 */
#include "games/quillnap/logic/room/features/HeadFeature.h"

#include "games/quillnap/logic/map/Plots.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

namespace
{

// Turns the head towards a point but keeps the old yaw when the two are within 0.001 of each
// other, where a direction would mean nothing.
void Face(PumpkinHead& head, const Vec3& p)
{
    const float x = p.x - head.Position.x, z = p.z - head.Position.z;
    if (x * x + z * z > 0.000001f)
        head.Yaw = HeadingOf({x, 0.0f, z});
}

}

HeadFeature::HeadFeature(EggSim& room) : RoomFeature(room), _sight(room.Dimension)
{
    // Index equals the place in All. Tick compares it with the wanted count, and events use it to
    // name the head.
    for (int i = 0; i < static_cast<int>(All.size()); ++i)
        All[i].Index = i;
    _bodies.reserve(ValleyLayout::PlotCount);
}

int HeadFeature::Alive() const { return static_cast<int>(std::ranges::count_if(All, &PumpkinHead::Alive)); }

void HeadFeature::Tick(float dt)
{
    const int count = HeadRules::CountFor(Room.Portals.PeopleBeyond, Room.Portals.PlayersBeyond > 0, Room.Moon.Up);
    const int open = Room.Portals.OpenFor();
    _bodies.clear();
    for (const SimPlayer& p : Room.Players)
        if (!p.Away && p.Space() == EggSpace::Dimension)
            _bodies.push_back(p.Position);

    // Heads with a low index are the active ones: when the count drops from 5 to 3, heads 3 and 4
    // go. A head that was shot down stays Down until its respawn time, even beyond the count.
    // RespawnAt is not touched here, so a head that is Gone can return as soon as the count allows
    // and that time has passed.
    for (PumpkinHead& head : All)
        if (head.Index < count)
            Move(head, open, dt);
        else if (head.Alive() || (head.State == HeadState::Down && Room.Now >= head.RespawnAt))
        {
            head.Target.clear();
            head.State = HeadState::Gone;
        }
}

void HeadFeature::Move(PumpkinHead& head, int open, float dt)
{
    switch (head.State)
    {
    case HeadState::Gone:
    case HeadState::Down:
        if (Room.Now >= head.RespawnAt)
            Spawn(head, open);
        break;
    case HeadState::Amble: Amble(head, dt); break;
    case HeadState::Telegraph:
        if (Room.Now >= head.Until)
        {
            // The jump starts here, at the end of the warning. Position stays at this point until
            // Land, and PositionAt gives the place in between.
            head.LungeFrom = head.Position;
            head.State = HeadState::Lunge;
            head.Until = Room.Now + HeadRules::LungeSeconds;
        }
        break;
    case HeadState::Lunge:
        if (Room.Now >= head.Until)
            Land(head);
        break;
    case HeadState::Recover:
        if (Room.Now >= head.Until)
        {
            head.State = HeadState::Amble;
            // An expired wander time makes the next Amble choose a new goal at once instead of
            // walking to the one from before the jump.
            head.WanderUntil = Room.Now;
        }
        break;
    }
}

void HeadFeature::Spawn(PumpkinHead& head, int open)
{
    const auto spawn = HeadRules::SpawnAt(Room.Dimension, _rng, open, _bodies);
    // With no spot to be had, the head waits RetrySeconds, so the search does not run again on
    // every tick.
    if (!spawn)
    {
        head.State = HeadState::Gone;
        head.RespawnAt = Room.Now + HeadRules::RetrySeconds;
        return;
    }
    head.Target.clear();
    head.DownedBy.clear();
    head.Biome = spawn->Biome;
    // Home stays at the spawn point and is passed to each later choice of a wander goal.
    head.Position = head.Home = head.Wander = spawn->At;
    head.State = HeadState::Amble;
    head.WanderUntil = Room.Now;
    head.Hp = head.MaxHp = HeadRules::Hp;
    ++Room.Totals.HeadsSpawned;
}

void HeadFeature::Amble(PumpkinHead& head, float dt)
{
    // Looking for a player comes before walking, so a head that notices someone does not take
    // another step in that tick.
    if (const SimPlayer* quarry = Quarry(head))
    {
        head.State = HeadState::Telegraph;
        head.Target = quarry->UserId;
        head.Until = Room.Now + HeadRules::TelegraphSeconds;
        head.LungeTo = LandingFor(head, quarry->Position);
        Face(head, quarry->Position);
        ++Room.Totals.HeadLunges;
        return Room.Emit<SimEventKind::HeadLunge>(quarry->UserId, {.Head = head.Index, .At = head.Biome, .Spot = head.LungeTo});
    }
    if (Room.Now >= head.WanderUntil)
    {
        head.Wander = HeadRules::WanderFrom(Room.Dimension, _rng, head.Position, head.Home, head.Biome);
        head.WanderUntil = Room.Now + HeadRules::WanderSeconds;
    }
    const float distance = Flat::DistanceXZ(head.Position, head.Wander);
    if (dt <= 0.0f || distance < 0.05f)
        return;
    const Vec3 way = Flat::DirectionXZ(head.Position, head.Wander);
    // The step is cut to the distance left, so the head cannot overshoot: with 0.2 to go and a
    // possible step of 0.3 it moves 0.2.
    head.Position = Flat::OnGround(head.Position + way * std::min(distance, HeadRules::AmbleSpeed * dt));
    Face(head, head.Wander);
}

/// In the dimension and free to move: can collect pumpkins and be hit by heads.
bool HeadFeature::RoamsDimension(const SimPlayer& p) const
{
    return !p.Away && !p.OnTrain() && !p.Held(Room.Now) && p.Space() == EggSpace::Dimension;
}

// Finds the nearest player the head may jump at, or null. The range shrinks to each match, so a
// later player must be as near or nearer; at equal distance the later one wins. The sight check
// stands last and runs only for players who pass all the others.
SimPlayer* HeadFeature::Quarry(const PumpkinHead& head)
{
    SimPlayer* nearest = nullptr;
    float nearestAt = HeadRules::NoticeRange;
    for (SimPlayer& p : Room.Players)
    {
        const float distance = Flat::DistanceXZ(head.Position, p.Position);
        if (distance > nearestAt || !RoamsDimension(p) || p.Stunned(Room.Now) || Room.Now < p.LungeImmuneUntil ||
            !_sight.Clear(head.Position, p.Position))
            continue;
        nearest = &p;
        nearestAt = distance;
    }
    return nearest;
}

/// The jump's end, drawn back until the head fits between what stands there.
Vec3 HeadFeature::LandingFor(const PumpkinHead& head, const Vec3& target) const
{
    // Tries points from the wanted end back towards the head, half a unit apart. With 3.2 between
    // them there are 6 strides, so 7 points are tried, the last 3.0 back. The cap of 15 strides
    // ends the search after 7.5. If all are blocked, the head jumps on the spot.
    constexpr float Stride = 0.5f;
    const Vec3 end = HeadRules::LungeEnd(head.Position, target, head.Biome);
    const Vec3 back = Flat::DirectionXZ(end, head.Position) * Stride;
    const int strides = static_cast<int>(Flat::DistanceXZ(head.Position, end) / Stride);
    for (int i = 0; i <= std::min(strides, 15); ++i)
        if (const Vec3 at = Flat::OnGround(end + back * static_cast<float>(i)); !Room.Dimension.InBlocker(at, HeadRules::Body))
            return at;
    return head.Position;
}

/// Whoever is under it gets hurt, aimed at or not.
void HeadFeature::Land(PumpkinHead& head)
{
    head.Target.clear();
    head.Position = head.LungeTo;
    head.State = HeadState::Recover;
    head.Until = Room.Now + HeadRules::RecoverSeconds;
    // Being immune keeps a player from being chosen in Quarry, but it does not protect one who
    // stands where a head lands.
    for (SimPlayer& p : Room.Players)
    {
        if (!RoamsDimension(p) || Flat::DistanceXZ(p.Position, head.LungeTo) > HeadRules::HitRadius)
            continue;
        // Read before Unseat, since the event must tell whether the player was riding when hit.
        const bool riding = p.Riding();
        p.Stun(Room.Now + HeadRules::StunSeconds);
        // Immunity runs on after the stun, so the player has time to get away. The maximum keeps a
        // longer immunity from being cut short.
        p.LungeImmuneUntil = std::max(p.LungeImmuneUntil, Room.Now + HeadRules::StunSeconds + HeadRules::ImmuneSeconds);
        Room.Riding.Unseat(p, UnseatCause::Lunge, true);
        ++Room.Totals.HeadStuns;
        Room.Emit<SimEventKind::HeadStunned>(p.UserId, {.Head = head.Index, .WasRiding = riding, .Spot = head.LungeTo});
    }
}

/// Shot down, it falls where it is, even in the middle of a jump.
void HeadFeature::ShotDown(SimPlayer& p, PumpkinHead& head)
{
    // Worked out before State changes, while the head still counts as jumping. The event below
    // then reports the place where it fell.
    head.Position = head.PositionAt(Room.Now);
    head.State = HeadState::Down;
    head.DownedBy = p.UserId;
    head.Target.clear();
    head.RespawnAt = Room.Now + HeadRules::RespawnSeconds;
    // The upper bound of Range is treated as exclusive, so the added 1 lets CandyMax come up too.
    const int candy = HeadRules::Candy(_rng.Range(HeadRules::CandyMin, HeadRules::CandyMax + 1), Room.Moon.Up);
    ++Room.Totals.HeadsDowned;
    Room.Candy.Give(p, candy, CandySource::Head, head.Biome);
    Room.Emit<SimEventKind::HeadDown>(p.UserId, {.Head = head.Index, .Won = RoomEvent::PackHeadCandy(candy, Room.Moon.Up), .Spot = head.Position});
}

// Counts only players marked IsPerson, and someone at exactly the range is near. Unlike
// RoamsDimension, it includes those who are held or on the train.
bool HeadFeature::PersonNear(const Vec3& at, float range) const
{
    return std::any_of(Room.Players.begin(), Room.Players.end(), [&](const SimPlayer& p) {
        return p.IsPerson && !p.Away && p.Space() == EggSpace::Dimension && Flat::DistanceXZ(at, p.Position) <= range;
    });
}

}
