/*
 * Brings night flyers in one by one and steers them between circling and diving. Come puts a new
 * one high beside a random anchor; Think then runs it tick by tick. While Flyer.SwoopFor is above
 * zero SwoopAt leads it at its prey, otherwise it follows a moving point on a circle until
 * Flyer.DiveIn runs out. Both ways move it through FlyToward, which refuses a step into a place
 * that doesn't fit or has no clear line to it.
 */
#include "games/gloamforge/logic/stage/mobs/FlyerRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

constexpr float FlyerCircleRadius = 6.0f, FlyerAltitude = 12.0f, FlyerClimb = 3.5f;    // metres, metres a second
constexpr float FlyerDiveSeconds = 3.0f, FlyerDiveSpeed = 11.0f;
constexpr float FlyerDiveEveryMin = 8.0f, FlyerDiveEveryMax = 12.0f;
constexpr float FlyerMiddle = MobKinds::BodyHeight(MobKind::NightFlyer) / 2.0f;

Vec3 OnCircle(float angle, float radius)
{
    return {radius * std::cos(angle), 0.0f, radius * std::sin(angle)};
}

}

void FlyerRules::Made(Mob& f)
{
    f.State = MobState::Circle;
    f.Flyer.Altitude = FlyerAltitude;
    f.Flyer.CircleAngle = Stage.Rng.Range(0.0f, 2.0f * Pi);
    f.Flyer.DiveIn = Stage.Rng.Range(FlyerDiveEveryMin, FlyerDiveEveryMax);
}

void FlyerRules::Come(float dt)
{
    constexpr float FlyerEvery = 6.0f;
    // _made counts arrivals, not survivors, so a flyer that dies makes no room for another under
    // the same limit.
    if (Stage.Now.Part != DayPart::Night || _made >= Spec.FlyersOn(Stage.Now.Night))
        return;
    _nextIn -= dt;
    if (_nextIn > 0.0f)
        return;
    // Wound up before the anchors are looked at: with nobody there the next try comes in 6 s, not
    // in the next tick.
    _nextIn = FlyerEvery;
    const std::vector<CraftPlayer*>& anchors = Stage.Anchors();
    if (anchors.empty())
        return;
    CraftPlayer& prey = *anchors[Stage.Rng.Range(0, static_cast<int>(anchors.size()))];
    const float angle = Stage.Rng.Range(0.0f, 2.0f * Pi);
    Vec3 at = prey.Position + OnCircle(angle, 2.0f * FlyerCircleRadius) + Up * (FlyerAltitude + Stage.Rng.Range(0.0f, 3.0f));
    for (int raised = 0; raised < 16 && !Fits(at); ++raised)
        at.y += 1.0f;
    Mob& f = Stage.Creatures.Make(MobKind::NightFlyer, at);
    f.Target = &prey;
    f.Flyer.CircleAngle = angle;
    ++_made;
}

void FlyerRules::Think(Mob& f, float dt)
{
    constexpr float NobodyToDiveAt = 1.5f;
    if (!f.Target || !f.Target->Alive())
        f.Target = Stage.NearestAlive(f.Position);
    if (!f.Target)
        return f.Show(MobState::Circle);
    const CraftPlayer& prey = *f.Target;
    // A dive that ends here, by a hit, a roof, a blocked way or lack of time, falls through to
    // circling in the same tick.
    if (f.Flyer.SwoopFor > 0.0f && SwoopAt(f, *f.Target, dt))
        return;
    f.Flyer.SwoopFor = 0.0f;
    // Speed over radius gives radians a second, so the point runs along the circle as fast as the
    // flyer flies: at 3 m/s, 0.5 rad/s.
    f.Flyer.CircleAngle += dt * f.Speed / FlyerCircleRadius;
    FlyToward(f, prey.Position + OnCircle(f.Flyer.CircleAngle, FlyerCircleRadius) + Up * f.Flyer.Altitude, f.Speed * dt, FlyerClimb * dt);
    f.Show(MobState::Circle);

    f.Flyer.DiveIn -= dt;
    if (f.Flyer.DiveIn > 0.0f)
        return;
    CraftPlayer* diveAt = DivePrey(*f.Target);
    f.Flyer.DiveIn = diveAt ? Stage.Rng.Range(FlyerDiveEveryMin, FlyerDiveEveryMax) : NobodyToDiveAt;
    if (!diveAt)
        return;
    f.Target = diveAt;
    f.Flyer.SwoopFor = FlyerDiveSeconds;
    f.Show(MobState::Swoop);
    Stage.EmitMob(CraftEventKind::Swoop, f, diveAt);
}

bool FlyerRules::SwoopAt(Mob& f, CraftPlayer& prey, float dt)
{
    constexpr float FlyerHitReach = 1.2f, Overhead = 0.7f, Aside = 3.0f;
    f.Flyer.SwoopFor -= dt;
    if (f.Flyer.SwoopFor <= 0.0f || !Bodies::OpenSky(World(), prey.Position))
        return false;
    f.Show(MobState::Swoop);
    Vec3 target = prey.Position + Up * 1.1f;
    const Vec3 middle = f.Position + Up * FlyerMiddle;
    if (glm::distance(middle, target) <= FlyerHitReach && Stage.Harm.BlowLands(f, prey))
    {
        Stage.Harm.Strike(f, prey);
        return false;
    }
    // It comes in from the side rather than straight down.
    if (middle.y > target.y + Overhead)
    {
        // Straight above the prey there is no side to take and normalize would divide by zero, so
        // Right stands in. The aim stays 3 m aside until the flyer is at most 0.7 m above the
        // target.
        const Vec3 side = Flat::OnGround(middle - target);
        target += glm::length(side) > 0.001f ? glm::normalize(side) * Aside : Right * Aside;
    }
    return FlyToward(f, target - Up * FlyerMiddle, dt * FlyerDiveSpeed, Unlimited);
}

CraftPlayer* FlyerRules::DivePrey(CraftPlayer& q)
{
    constexpr float FlyerDiveReach = 20.0f;
    const auto inTheOpen = [&](const CraftPlayer& p) { return Bodies::OpenSky(World(), p.Position); };
    if (inTheOpen(q))
        return &q;
    // Measured from the old prey, not from the flyer.
    return Stage.Nearest([&](const CraftPlayer& p) { return glm::distance(p.Position, q.Position); }, FlyerDiveReach,
                         inTheOpen);
}

bool FlyerRules::Fits(const Vec3& at) const
{
    return !Gen.World.IsSolid(Cell::Of(at)) && !Gen.World.IsSolid(Cell::Of(at + Up * (2.0f * FlyerMiddle)));
}

bool FlyerRules::FlyToward(Mob& f, const Vec3& goal, float step, float maxRise)
{
    const auto fliesTo = [&](const Vec3& at) {
        return Fits(at) && World().LineOfSight(f.Position + Up * FlyerMiddle, at + Up * FlyerMiddle);
    };
    const Vec3 way = goal - f.Position, across = Flat::OnGround(way);
    const float distance = glm::length(way), flat = glm::length(across);
    if (distance < 1e-4f)
        return true;
    Vec3 move = step >= distance ? way : way * (step / distance);
    if (move.y > maxRise)
    {
        // What the capped rise leaves of the step goes sideways: a step of 0.5 m with 0.3 m of
        // rise leaves 0.4 m across.
        const float rest = std::sqrt(std::max(0.0f, step * step - maxRise * maxRise));
        move = Normalize(across) * std::min(flat, rest) + Up * maxRise;
    }
    if (fliesTo(f.Position + move))
    {
        f.Position += move;
        if (flat > 0.01f)
            f.Yaw = HeadingOf(way);
        return true;
    }
    // Blocked, it climbs to get over the obstacle, yet still reports false, which ends a dive.
    if (fliesTo(f.Position + Up * step))
        f.Position.y += step;
    return false;
}

}
