/*
 * Brings floating mobs in at night, keeps them at a distance from their quarry and lets them spit
 * fireballs, which a player can strike back. Come counts down and places one through Spot. Think
 * then runs it: Quarry picks whom it hunts, FloatOn moves it, and the aim timers end in Spit. When
 * the night is over it rises instead, until Think returns false. Arrival and movement share the
 * geometry at the bottom, above all HasRoom and GroundUnder.
 */
#include "games/gloamforge/logic/stage/mobs/WailerRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

// Metres, metres a second, seconds.
constexpr float WailerSight = 32.0f, WailerMemory = 1.3f;
constexpr float WailerNear = 12.0f, WailerFar = 26.0f;    ///< how far from its quarry's eye it keeps
constexpr float WailerLow = 6.0f, WailerHigh = 12.0f;     ///< and above the ground
constexpr float WailerClear = 1.5f;                       ///< free room around its body
constexpr float WailerWailMin = 6.0f, WailerWailMax = 10.0f;
constexpr float WailerShotMin = 4.5f, WailerShotMax = 6.5f;
constexpr float WailerAimSeconds = 0.9f, WailerAimAgain = 1.5f;
constexpr float FireballSpeed = 9.0f, FireballReturnSpeed = 14.0f;
constexpr float FireballAim = 1.2f;                              ///< above the player's feet
constexpr float WailerFlatNear = 6.0f, WailerFlatFar = 24.0f;    ///< On the ground, where it looks for a place around its quarry.
constexpr float WailerLookAgain = 0.5f;

constexpr float WailerRadius = MobKinds::BodyRadius(MobKind::Wailer), WailerHeight = MobKinds::BodyHeight(MobKind::Wailer);

Vec3 WailerMiddle(const Vec3& feet)
{
    return feet + Up * (WailerHeight / 2.0f);
}

bool InBand(const Vec3& feet, const CraftPlayer& q, float slack)
{
    const float distance = glm::distance(WailerMiddle(feet), q.Eye());
    return distance >= WailerNear - slack && distance <= WailerFar + slack;
}

}

void WailerRules::Made(Mob& m)
{
    m.Wailer.WailIn = _rng.Range(0.5f, 2.0f);
    m.ShootIn = _rng.Range(2.5f, 4.0f);
}

void WailerRules::Come(float dt)
{
    constexpr float WailerFirstMin = 8.0f, WailerFirstMax = 16.0f, WailerNextMin = 15.0f, WailerNextMax = 30.0f, NoPlace = 1.0f;
    if (Spec.WailersPerNight <= 0 || Stage.Now.Part != DayPart::Night)
        return;
    if (_night != Stage.Now.Night)
    {
        _night = Stage.Now.Night;
        _made = 0;
        _nextIn = _rng.Range(WailerFirstMin, WailerFirstMax);
    }
    // _made counts arrivals, not survivors, so one struck down isn't replaced beyond the night's
    // number.
    if (_made >= Spec.WailersPerNight)
        return;
    _nextIn -= dt;
    if (_nextIn > 0.0f)
        return;
    const std::optional<Vec3> feet = Spot();
    if (!feet)
    {
        _nextIn = NoPlace;
        return;
    }
    Stage.Creatures.Make(MobKind::Wailer, *feet);
    ++_made;
    _nextIn = _rng.Range(WailerNextMin, WailerNextMax);
}

// Each try takes a player, a column 12 to 26 m around them and a floating height there, then
// checks the true distance to the eye (16 to 28 m), that no other player is nearer than 16 m, and
// the room. The first 16 tries also ask for a clear view; the last 8 do without.
std::optional<Vec3> WailerRules::Spot()
{
    constexpr int WailerSpotTries = 24, SeenTries = 16;
    constexpr float WailerComeNear = 16.0f, WailerComeFar = 28.0f, WailerBeaconClear = 14.0f;
    const std::vector<CraftPlayer*>& anchors = Stage.Anchors();
    for (int i = 0; i < WailerSpotTries && !anchors.empty(); ++i)
    {
        const CraftPlayer& anchor = *anchors[_rng.Range(0, static_cast<int>(anchors.size()))];
        const Vec3 column = Stage.Walking.Around(anchor.Position, _rng, WailerNear, WailerFar);
        const std::optional<Vec3> at = FloatsOver(column + Up * _rng.Range(2.0f, 14.0f));
        if (!at || Flat::DistanceXZ(*at, Gen.Beacon.Center()) < WailerBeaconClear)
            continue;
        const Vec3 middle = WailerMiddle(*at);
        const float distance = glm::distance(middle, anchor.Eye());
        const bool crowded =
            Stage.Nearest([&](const CraftPlayer& p) { return glm::distance(middle, p.Eye()); }, WailerComeNear);
        if (distance >= WailerComeNear && distance <= WailerComeFar && !crowded && !NearAnother(nullptr, *at) &&
            HasRoom(*at, WailerClear) && (i >= SeenTries || Sees(middle, anchor)))
            return at;
    }
    return std::nullopt;
}

// The order of the checks matters: a burning or rising mob skips the rest, and the end of the
// night is tested before the stun, so a stunned one leaves too.
bool WailerRules::Think(Mob& m, float dt)
{
    if (m.Is(MobState::Burn))
        return true;
    if (m.Is(MobState::Rise))
        return RiseAway(m, dt);
    if (Stage.Now.Part != DayPart::Night)
    {
        StartRising(m);
        return true;
    }
    m.Wailer.WailIn -= dt;
    if (m.Wailer.WailIn <= 0.0f)
    {
        m.Wailer.WailIn = _rng.Range(WailerWailMin, WailerWailMax);
        Stage.EmitMob(CraftEventKind::WailerWails, m);
    }
    const auto loseAim = [&] {
        m.AimFor = 0.0f;
        // ShootIn was drawn from 4.5 to 6.5 s when the aim began, so a broken aim shortens the
        // wait: with 4 s left it drops to 1.5.
        m.ShootIn = std::min(m.ShootIn, WailerAimAgain);
    };
    bool aims = m.Is(MobState::Aim);
    if (m.Stun > 0.0f)
    {
        if (aims)
            loseAim();
        m.AimFor = 0.0f;
        return Stage.Creatures.StandsStunned(m, dt);
    }
    // Past this point an aiming mob has a living target, which the dereference of quarry below
    // relies on.
    if (aims && !(m.Target && m.Target->Alive()))
    {
        loseAim();
        m.Show(MobState::Chase);
        aims = false;
    }
    // It goes on aiming at whoever it aims at already.
    bool sees = false;
    CraftPlayer* quarry = aims ? m.Target : Quarry(m, sees);
    if (aims)
        sees = Sees(WailerMiddle(m.Position), *quarry);
    FloatOn(m, quarry, sees, dt);
    if (!quarry)
    {
        m.AimFor = 0.0f;
        m.Show(MobState::Wander);
        return true;
    }
    Stage.Walking.Face(m, quarry->Position);
    // Runs while aiming too, so the 0.9 s of aim are part of the wait drawn at its start. Out of
    // sight it stands still.
    if (sees)
        m.ShootIn -= dt;
    if (aims)
    {
        m.AimFor += dt;
        if (!sees)
            loseAim();
        else if (m.AimFor + 0.001f < WailerAimSeconds)
            return true;
        else
        {
            m.AimFor = 0.0f;
            Spit(m, *quarry);
        }
        m.Show(MobState::Chase);
        return true;
    }
    m.Show(MobState::Chase);
    if (sees && m.ShootIn <= 0.0f)
    {
        m.ShootIn = _rng.Range(WailerShotMin, WailerShotMax);
        m.AimFor = 0.0f;
        m.Show(MobState::Aim);
        Stage.EmitMob(CraftEventKind::WailerAims, m, quarry);
    }
    return true;
}

// The nearest player in sight within 32 m wins, even over the present target. With nobody in sight
// the old target is kept while alive and within 41.6 m (32 * 1.3), but sees is false, so the mob
// moves after it without shooting.
CraftPlayer* WailerRules::Quarry(Mob& m, bool& sees)
{
    const Vec3 middle = WailerMiddle(m.Position);
    const auto distance = [&](const CraftPlayer& p) { return glm::distance(p.Eye(), middle); };
    CraftPlayer* seen = Stage.Nearest(distance, WailerSight, [&](const CraftPlayer& p) { return Sees(middle, p); });
    sees = seen != nullptr;
    if (seen)
        m.Target = seen;
    else if (!m.Target || !m.Target->Alive() || distance(*m.Target) > WailerSight * WailerMemory)
        m.Target = nullptr;
    return m.Target;
}

bool WailerRules::Sees(const Vec3& eye, const CraftPlayer& p) const
{
    return Gen.World.LineOfSight(eye, p.Eye()) || Gen.World.LineOfSight(eye, p.Position + Up * FireballAim);
}

void WailerRules::Spit(const Mob& m, const CraftPlayer& q)
{
    const Vec3 middle = WailerMiddle(m.Position), way = q.Position + Up * FireballAim - middle;
    if (glm::length(way) < 0.001f)
        return;
    const Vec3 direction = glm::normalize(way);
    // From its body's surface and a little on.
    const float flat = std::hypot(direction.x, direction.z), up = std::abs(direction.y);
    // Distance from the middle to the surface of an upright cylinder, wall or cap, whichever comes
    // first. With 0.6 sideways and 0.8 upward that is the smaller of radius / 0.6 and half height
    // / 0.8. A part near zero doesn't reach its surface, hence Unlimited instead of a division by
    // zero.
    const float sideways = flat < 0.0001f ? Unlimited : WailerRadius / flat,
                upward = up < 0.0001f ? Unlimited : WailerHeight / 2.0f / up;
    Stage.Shots.AddFire(ProjectileKind::Fireball, middle + direction * (std::min(sideways, upward) + 0.3f),
                        direction * FireballSpeed, m);
}

// The ball flies to where its shooter is now. If that one is gone or crumbling, it goes back the
// way it came, and if it has no speed, where the player faces. False means that no fireball was in
// front of the player and nothing was changed.
bool WailerRules::ReturnFireball(CraftPlayer& p)
{
    Projectile* ball = Stage.Strikes.InFrontOf(p, ProjectileKind::Fireball);
    if (!ball)
        return false;
    const Mob* wailer = Stage.FindMob(ball->Shooter);
    const bool lives = wailer && wailer->Kind == MobKind::Wailer && !wailer->Is(MobState::Crumble);
    Vec3 heading = lives ? Normalize(Stage.MiddleOf(*wailer) - ball->Position) : Zero;
    if (heading == Zero)
        heading = Normalize(-ball->Velocity);
    if (heading == Zero)
        heading = HeadingVector(p.Yaw);
    ball->Velocity = heading * FireballReturnSpeed;
    ball->Owner = &p;
    ball->Age = 0.0f;
    Stage.Strikes.Swing(p);
    ++p.FireballsReturned;
    Stage.EmitProjectile(CraftEventKind::FireballReturned, *ball, &p, static_cast<int>(ball->Kind));
    return true;
}

void WailerRules::StartRising(Mob& m)
{
    constexpr float WailerRiseSeconds = 2.0f;
    m.Target = nullptr;
    m.AimFor = m.Stun = 0.0f;
    m.State = MobState::Rise;
    m.StateEndsIn = WailerRiseSeconds;
    m.HasWander = false;
    Stage.EmitMob(CraftEventKind::WailerWails, m);
}

// Climbs up to 5 m in its 2 s. If blocked it stays where it is, but the time runs on, so the rise
// ends either way.
bool WailerRules::RiseAway(Mob& m, float dt)
{
    constexpr float WailerRiseSpeed = 2.5f;
    const Vec3 raised = m.Position + Up * (WailerRiseSpeed * dt);
    if (HasRoom(raised, 0.0f))
        m.Position = raised;
    m.StateEndsIn -= dt;
    return m.StateEndsIn > 0.001f;
}

// Where it floats

void WailerRules::FloatOn(Mob& m, const CraftPlayer* q, bool sees, float dt)
{
    constexpr float WailerBandSlack = 1.0f, Arrived = 0.5f;
    // A goal that the quarry has moved out of band is dropped at once. The slack of 1 m keeps
    // small moves from doing so, since PickHover asks for the band without slack.
    if (q && m.HasWander && !InBand(m.Wailer.Hover, *q, WailerBandSlack))
    {
        m.HasWander = false;
        m.RepathIn = 0.0f;
    }
    const bool roomy = HasRoom(m.Position, WailerClear);
    const bool rests = !m.HasWander || glm::distance(m.Position, m.Wailer.Hover) <= Arrived;
    // At rest in a cramped place, or without sight of its quarry, it looks again within half a
    // second instead of waiting out the 3 to 6 s.
    if (rests && !(roomy && (sees || !q)))
        m.RepathIn = std::min(m.RepathIn, WailerLookAgain);
    m.RepathIn -= dt;
    if (m.RepathIn <= 0.0f)
        PickHover(m, q, roomy, q && sees && InBand(m.Position, *q, 0.0f));
    Drift(m, q, roomy, dt);
}

void WailerRules::PickHover(Mob& m, const CraftPlayer* q, bool roomy, bool settled)
{
    constexpr int WailerTries = 8, SeenTries = 6;
    constexpr float WailerSideSpread = 1.2f;    ///< radians
    constexpr float WailerMoveMin = 3.0f, WailerMoveMax = 6.0f;
    SimRandom& rng = _rng;
    // Set first, so that if all tries fail the old goal stays and the next search comes in half a
    // second.
    m.RepathIn = WailerLookAgain;

    // On its own side of the quarry; without one, toward the players.
    const auto angleOf = [](const Vec3& from, const Vec3& to) { return std::atan2(to.z - from.z, to.x - from.x); };
    const CraftPlayer* nearest = q ? q : Stage.NearestAlive(m.Position);
    const bool apart = nearest && Flat::DistanceXZ(nearest->Position, m.Position) > 1.0f;
    const float base = !nearest ? 0.0f
                       : !apart ? rng.Range(0.0f, 2.0f * Pi)
                       : q      ? angleOf(q->Position, m.Position)
                                : angleOf(m.Position, nearest->Position);
    for (int i = 0; i < WailerTries; ++i)
    {
        Vec3 from;
        if (settled)
            from = Stage.Walking.Around(m.Position, rng, 2.0f, 6.0f);
        else
        {
            const bool aimed = q || (nearest && i % 2 == 0);
            const float angle = aimed ? base + rng.Range(-WailerSideSpread, WailerSideSpread) : rng.Range(0.0f, 2.0f * Pi);
            from = q ? Stage.Walking.Toward(q->Position, angle, rng.Range(WailerFlatNear, WailerFlatFar))
                     : Stage.Walking.Toward(m.Position, angle, rng.Range(4.0f, 12.0f));
            // FloatsOver searches for ground downward from this height. Alternating between its
            // own level and 12 m above the quarry's feet lets the tries find ground at different
            // levels.
            if (q)
                from.y = i % 2 == 0 ? m.Position.y : q->Position.y + WailerHigh;
        }
        const std::optional<Vec3> at = FloatsOver(from);
        if (!at || (q && (!InBand(*at, *q, 0.0f) || (i < SeenTries && !Sees(WailerMiddle(*at), *q)))))
            continue;
        if (NearAnother(&m, *at) || !HasRoom(*at, WailerClear) || !WayClear(m.Position, *at, roomy))
            continue;
        m.Wailer.Hover = *at;
        m.HasWander = true;
        m.RepathIn = rng.Range(WailerMoveMin, WailerMoveMax);
        return;
    }
}

void WailerRules::Drift(Mob& m, const CraftPlayer* q, bool roomy, float dt)
{
    if (!m.HasWander)
        return;
    const Vec3 way = m.Wailer.Hover - m.Position;
    const float distance = glm::length(way), step = m.Speed * dt;
    if (distance < 0.0001f)
        return;
    const Vec3 next = step >= distance ? m.Wailer.Hover : m.Position + way * (step / distance);
    // From a cramped place it may squeeze through without the margin; otherwise it could be unable
    // to leave.
    if (HasRoom(next, WailerClear) || (!roomy && HasRoom(next, 0.0f)))
    {
        m.Position = next;
        if (!q)
            Stage.Walking.Face(m, m.Wailer.Hover);
        return;
    }
    m.HasWander = false;
    m.RepathIn = 0.0f;
}

/// A height to float at above the ground that lies below the point.
std::optional<Vec3> WailerRules::FloatsOver(const Vec3& from)
{
    const Cell c = Cell::Of(from);
    if (!World().In(c.X, 0, c.Z) || World().IsSolid(c))
        return std::nullopt;
    const float ground = GroundUnder(from);
    const Vec3 at{from.x, ground + _rng.Range(WailerLow + 0.5f, WailerHigh - 0.5f), from.z};
    // The new height may lie above the starting point, with a roof in between. From y 10 over
    // ground at 4, a height of 9 gives 13; a solid cell at 11 makes the ground there 12, so the
    // place is refused. Both values come from whole cells, so an exact comparison works.
    return GroundUnder(at) == ground ? std::optional(at) : std::nullopt;
}

// The top of the first solid or lava cell at or below the point: a block in cell 4 gives 5. A
// column without one gives 0. The spirits use it too.
float WailerRules::GroundUnder(const Vec3& from) const
{
    const Cell c = Cell::Of(from);
    for (int y = std::min(c.Y, Gen.World.SizeY() - 1); y >= 0; --y)
        if (const Block b = Gen.World.Get(c.X, y, c.Z); Blocks::IsSolid(b) || Blocks::IsLava(b))
            return static_cast<float>(y + 1);
    return 0.0f;
}

// Treats the body as an upright cylinder. The world's borders are tested for the body alone,
// without the margin, and the feet have to be at 1 or higher.
bool WailerRules::HasRoom(const Vec3& feet, float margin) const
{
    const VoxelGrid& world = Gen.World;
    const float top = feet.y + WailerHeight, reach = WailerRadius + margin;
    if (feet.x < WailerRadius || feet.z < WailerRadius || feet.x + WailerRadius > static_cast<float>(world.SizeX()) ||
        feet.z + WailerRadius > static_cast<float>(world.SizeZ()) || feet.y < 1.0f || top > static_cast<float>(world.SizeY()))
        return false;
    const auto gap = [](float lo, float hi, int cell) {
        return std::max({0.0f, static_cast<float>(cell) - hi, lo - static_cast<float>(cell + 1)});
    };
    const Cell from = Cell::Of({feet.x - reach, feet.y - margin, feet.z - reach});
    const Cell to = Cell::Of({feet.x + reach, top + margin, feet.z + reach});
    for (int y = from.Y; y <= to.Y; ++y)
    {
        const float up = gap(feet.y, top, y);
        if (up > margin)
            continue;
        for (int z = from.Z; z <= to.Z; ++z)
            for (int x = from.X; x <= to.X; ++x)
            {
                const Block b = world.Get(x, y, z);
                if (!Blocks::IsSolid(b) && !Blocks::IsLava(b))
                    continue;
                const float across = std::hypot(gap(feet.x, feet.x, x), gap(feet.z, feet.z, z)) - WailerRadius;
                const float side = std::max(0.0f, across);
                // Overlap, or a diagonal gap shorter than the margin. With 1.5 m, a block 1.2 m up
                // and 1.2 m aside passes (2.88 against 2.25), while 1.2 m in one direction alone
                // doesn't. With margin 0 just overlap counts.
                if ((up <= 0.0f && across <= 0.0f) || margin * margin > up * up + side * side)
                    return false;
            }
    }
    return true;
}

/// From a roomy place it keeps its distance to everything, also to the ground, except just where it starts.
bool WailerRules::WayClear(const Vec3& from, const Vec3& to, bool roomy) const
{
    constexpr float WailerWayLoose = 2.0f, Slack = 1.0f;
    // Samples lie at most a metre apart: 4.5 m gives 5 parts. Both ends are left out, since the
    // mob is already at one and PickHover has checked the other.
    const int steps = std::max(1, static_cast<int>(std::ceil(glm::distance(from, to))));
    for (int i = 1; i < steps; ++i)
    {
        const Vec3 at = from + (to - from) * (static_cast<float>(i) / static_cast<float>(steps));
        if (!HasRoom(at, roomy ? WailerClear : 0.0f))
            return false;
        const float height = at.y - GroundUnder(at);
        if (roomy && glm::distance(from, at) > WailerWayLoose && (height < WailerLow - Slack || height > WailerHigh + Slack))
            return false;
    }
    return true;
}

// Looks at where the others are and where they are heading, so two don't choose the same place.
// Pass null for m when the mob doesn't exist yet, as Spot does.
bool WailerRules::NearAnother(const Mob* m, const Vec3& at) const
{
    constexpr float Apart = 2.0f * WailerRadius + WailerClear;
    return std::any_of(Stage.Mobs.begin(), Stage.Mobs.end(), [&](const Mob& other) {
        return other.Kind == MobKind::Wailer && &other != m && !other.Is(MobState::Crumble) &&
               (glm::distance(other.Position, at) <= Apart || (other.HasWander && glm::distance(other.Wailer.Hover, at) <= Apart));
    });
}

}
