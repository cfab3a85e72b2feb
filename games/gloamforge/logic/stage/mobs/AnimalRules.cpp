/*
 * Places the stage's animals, picks one behaviour for each of them every tick, and handles blows,
 * blasts and deaths. Tick's chain of conditions is a ranking: a rush comes before panic, panic
 * before staring in the dark, and grazing last. Strike and Blasted only start a panic; later ticks
 * play it out through RunFrom until its time is up. Falls leaves the animal crumbling, and Tick
 * passes over it from then on.
 */
#include "games/gloamforge/logic/stage/mobs/AnimalRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

constexpr float PanicSeconds = 3.0f;
constexpr float GrazeRadius = 6.0f,
                GrazeLeash = 7.5f;    ///< metres from home: where it wants to go, and how far it may on the way
}

void AnimalRules::Come()
{
    constexpr std::array AnimalTurns{MobKind::Pig, MobKind::Sheep, MobKind::Cow, MobKind::Chicken};
    // The max comes before the cast, because a negative number would turn into a huge size_t and
    // every spot would be filled.
    const size_t count = std::min(static_cast<size_t>(std::max(0, Spec.Animals)), Gen.AnimalSpots.size());
    // Outside EmberDeep the kinds take turns: five spots give a pig, a sheep, a cow, a chicken and
    // a pig again.
    for (size_t i = 0; i < count; ++i)
        Add(Spec.Realm == Realm::EmberDeep ? MobKind::EmberBoar : AnimalTurns[i % AnimalTurns.size()],
            Gen.AnimalSpots[i].Feet());
}

Mob& AnimalRules::Add(MobKind kind, const Vec3& feet)
{
    Mob& m = Stage.Creatures.New(kind, feet);
    m.Yaw = Stage.Rng.Range(-180.0f, 180.0f);
    // A random first wait spreads the path searches of animals that were added together.
    m.RepathIn = Stage.Rng.Range(0.5f, 4.0f);
    return m;
}

void AnimalRules::Tick(float dt)
{
    constexpr float AnimalIdleBeyond = 64.0f;
    for (Mob& m : Stage.Mobs)
    {
        if (!MobKinds::IsAnimal(m.Kind) || m.Is(MobState::Crumble))
            continue;
        Stage.Walking.Settle(m, dt);
        if (m.Boar.RushFor > 0.0f)
            Stage.Boars.Think(m, dt);
        else if (m.Animal.PanicFor > 0.0f)
            RunFrom(m, dt);
        else if (Stage.Now.Darkness >= DaylightBelow)
            StareAbout(m, dt);
        else if (Stage.SomeoneWithin(m.Position, AnimalIdleBeyond))
            Graze(m, dt);
        else
            m.State = MobState::Wander;
    }
}

void AnimalRules::Graze(Mob& m, float dt)
{
    constexpr int Tries = 4;
    constexpr float LeastWay = 1.5f;
    m.State = MobState::Wander;
    // RepathIn runs down only while there is no way to follow, so it is the rest between two
    // walks.
    if (m.HasWander && Stage.Walking.Follow(m, dt, {}, 1.0f))
        return;
    m.HasWander = false;
    m.RepathIn -= dt;
    if (m.RepathIn > 0.0f)
        return;
    // Set before the search, so an animal whose tries all fail also waits 2 to 6 seconds and
    // doesn't search again every tick.
    m.RepathIn = Stage.Rng.Range(2.0f, 6.0f);
    // Has to be set before FindWay: the rule in _graze calls OffLeash, which measures from here.
    _leashHome = m.Home;
    // An animal that fled beyond the leash stands where OffLeash refuses the cells around it. Its
    // way home therefore drops the leash and keeps only the lava rule.
    const VoxelPath::Options& route = Flat::DistanceXZ(m.Position, m.Home) <= GrazeLeash ? _graze : _grazeBack;
    const int level = Cell::Of({0.0f, std::min(m.Home.y, m.Position.y) + 0.05f, 0.0f}).Y;
    for (int i = 0; i < Tries; ++i)
    {
        const Cell column = Cell::Of(Stage.Walking.Around(m.Home, Stage.Rng, LeastWay, GrazeRadius));
        // The point was picked within the radius, but the centre of its cell can lie farther out.
        if (Flat::DistanceXZ(column.Center(), m.Home) > GrazeRadius)
            continue;
        const Cell goal{column.X, Stage.Walking.StandingNear(column.X, level, column.Z, 2, 3), column.Z};
        if (goal.Y < 0 || !Stage.Walking.FindWay(m, goal, route))
            continue;
        m.WanderTo = goal.Feet();
        m.HasWander = true;
        return;
    }
}

bool AnimalRules::OffLeash(const Cell& c) const
{
    return Stage.Walking.KeepsOutOfLava(c) || Flat::DistanceXZ(c.Center(), _leashHome) > GrazeLeash;
}

void AnimalRules::RunFrom(Mob& m, float dt)
{
    constexpr float AnimalRun = 3.0f;
    constexpr float PanicVeers[]{0.0f, 40.0f, -40.0f, 80.0f, -80.0f, 120.0f, -120.0f};
    m.State = MobState::Panic;
    m.Animal.PanicFor -= dt;
    m.HasWander = false;
    Stage.Walking.Flee(m, m.Animal.PanicFrom, dt, Stage.Walking.KeepsOffLava, AnimalRun, PanicVeers);
}

void AnimalRules::StareAbout(Mob& m, float dt)
{
    constexpr float StareRange = 16.0f, StareTurn = 90.0f;    ///< degrees a second
    m.Halt();
    m.State = MobState::Stare;
    const CraftPlayer* p =
        Stage.Nearest([&](const CraftPlayer& p) { return glm::distance(p.Position, m.Position); }, StareRange);
    // Someone straight above or below gives no direction to turn to.
    if (!p || Flat::DistanceXZ(p->Position, m.Position) < 0.01f)
        return;
    const float turn = DeltaAngle(m.Yaw, HeadingOf(p->Position - m.Position));
    // Turns at most 90 degrees a second the shorter way round, then wraps the angle. From 178
    // towards -170 the turn is 12; with a dt of 0.05 the step is 4.5, and 182.5 becomes -177.5.
    m.Yaw = DeltaAngle(0.0f, m.Yaw + std::clamp(turn, -StareTurn * dt, StareTurn * dt));
}

void AnimalRules::Strike(CraftPlayer& p, Mob& m, float damage)
{
    m.Halt();
    m.Health -= damage;
    if (m.Health <= 0.0f)
        return Falls(m, &p);
    // A struck boar is left to the boars' own rules and gets neither the panic nor the knockback
    // given here.
    if (m.Kind == MobKind::EmberBoar)
        Stage.Boars.Struck(p, m);
    else
    {
        m.State = MobState::Panic;
        m.Animal.PanicFor = PanicSeconds;
        m.Animal.PanicFrom = p.Position;
        Stage.Harm.Knockback(m, p.Position, 0.6f);
    }
    Stage.EmitMob(CraftEventKind::AnimalHurt, m, &p, static_cast<int>(m.Kind));
}

// Makes no exception for boars: whatever survives a blast panics away from its centre. `by` may be
// null, when nobody is to be credited.
void AnimalRules::Blasted(Mob& m, float damage, const Vec3& centre, CraftPlayer* by)
{
    m.Halt();
    m.Health -= damage;
    if (m.Health <= 0.0f)
        return Falls(m, by);
    m.Animal.PanicFrom = centre;
    m.State = MobState::Panic;
    m.Animal.PanicFor = PanicSeconds;
    Stage.EmitMob(CraftEventKind::AnimalHurt, m, by, static_cast<int>(m.Kind));
}

// Without a player nothing is dropped or counted, but the event still goes out.
void AnimalRules::Falls(Mob& m, CraftPlayer* by)
{
    m.Health = 0.0f;
    m.State = MobState::Crumble;
    m.StateEndsIn = 1.0f;
    if (by)
    {
        Stage.Harm.GiveDrops(*by, m.Kind);
        ++by->AnimalsKilled;
    }
    Stage.EmitMob(CraftEventKind::AnimalDies, m, by, static_cast<int>(m.Kind));
}

}
