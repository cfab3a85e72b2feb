// Animals graze about their home while somebody is near, stare at players in the dark, and run when hurt.

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

// The leash is 1.5 metres longer than the radius, so a way to a goal near the edge can bend
// outwards around an obstacle.
constexpr float GrazeRadius = 6.0f,
                GrazeLeash = 7.5f; ///< metres from home: where it wants to go, and how far it may on the way
}

void CraftStage::SpawnAnimals()
{
    constexpr std::array AnimalTurns{MobKind::Pig, MobKind::Sheep, MobKind::Cow, MobKind::Chicken};
    // A negative count must become 0 before the cast to an unsigned type. There are never more
    // animals than spots.
    const size_t count = std::min(static_cast<size_t>(std::max(0, Spec.Animals)), Gen.AnimalSpots.size());
    // The remainder makes the kinds repeat every four spots; in EmberDeep each spot gets a boar
    // instead.
    for (size_t i = 0; i < count; ++i)
        AddAnimal(Spec.Realm == Realm::EmberDeep ? MobKind::EmberBoar : AnimalTurns[i % AnimalTurns.size()],
                  Gen.AnimalSpots[i].Feet());
}

Mob& CraftStage::AddAnimal(MobKind kind, const Vec3& feet)
{
    Mob& m = NewMob(kind, feet);
    m.Yaw = _rng.Range(-180.0f, 180.0f);
    // Animals spawned together start their first search at different times, between half a second
    // and four seconds in.
    m.RepathIn = _rng.Range(0.5f, 4.0f);
    return m;
}

void CraftStage::TickAnimals(float dt)
{
    constexpr float AnimalIdleBeyond = 64.0f;
    for (Mob& m : Mobs)
    {
        // A crumbling animal is already dead and must not be given a new state.
        if (!MobKinds::IsAnimal(m.Kind) || m.Is(MobState::Crumble))
            continue;
        Settle(m, dt);
        // The order decides: an animal in panic keeps running after dark, and staring comes before
        // grazing. With nobody within 64 metres it is only marked as wandering, which saves the
        // path search.
        if (m.RushFor > 0.0f)
            ThinkBoar(m, dt);
        else if (m.PanicFor > 0.0f)
            RunFrom(m, dt);
        else if (Now.Darkness >= DaylightBelow)
            StareAbout(m, dt);
        else if (SomeoneWithin(m.Position, AnimalIdleBeyond))
            Graze(m, dt);
        else
            m.State = MobState::Wander;
    }
}

void CraftStage::Graze(Mob& m, float dt)
{
    constexpr int Tries = 4;
    constexpr float LeastWay = 1.5f;
    m.State = MobState::Wander;
    // While the way lasts nothing else happens. Once Follow gives false, the goal is dropped and
    // the rest before the next walk begins.
    if (m.HasWander && Follow(m, dt, {}, 1.0f))
        return;
    m.HasWander = false;
    m.RepathIn -= dt;
    if (m.RepathIn > 0.0f)
        return;
    m.RepathIn = _rng.Range(2.0f, 6.0f);
    // One field serves all animals, so it must be set anew before each search; OffLeash would
    // otherwise measure from another animal's home.
    _leashHome = m.Home;
    // Beyond the leash the usual route rule would refuse the cells around the animal, so the way
    // back uses the other options.
    const VoxelPath::Options& route = Flat::DistanceXZ(m.Position, m.Home) <= GrazeLeash ? _grazePath : _grazeBackPath;
    // Starts from the lower of home and present height. The 0.05 keeps feet a hair below a floor
    // from counting as the cell underneath.
    const int level = Cell::Of({0.0f, std::min(m.Home.y, m.Position.y) + 0.05f, 0.0f}).Y;
    for (int i = 0; i < Tries; ++i)
    {
        const Cell column = Cell::Of(Around(m.Home, _rng, LeastWay, GrazeRadius));
        if (Flat::DistanceXZ(column.Center(), m.Home) > GrazeRadius)
            continue;
        const Cell goal{column.X, StandingNear(column.X, level, column.Z, 2, 3), column.Z};
        // A negative height means there is nowhere to stand in that column. Such a try is used up,
        // as is one without a way, and after four the animal waits again.
        if (goal.Y < 0 || !FindWay(m, goal, route))
            continue;
        m.WanderTo = goal.Feet();
        m.HasWander = true;
        return;
    }
}

// True for cells a grazing route must avoid: those the lava rule refuses, and those whose centre
// is over 7.5 metres from the home being searched for.
bool CraftStage::OffLeash(const Cell& c) const
{
    return KeepsOutOfLava(c) || Flat::DistanceXZ(c.Center(), _leashHome) > GrazeLeash;
}

void CraftStage::RunFrom(Mob& m, float dt)
{
    constexpr float AnimalRun = 3.0f;
    constexpr float PanicVeers[]{0.0f, 40.0f, -40.0f, 80.0f, -80.0f, 120.0f, -120.0f};
    m.State = MobState::Panic;
    m.PanicFor -= dt;
    // Forgets the old goal, since its path no longer starts where the animal ends up after
    // running.
    m.HasWander = false;
    Flee(m, m.PanicFrom, dt, _lavaRule, AnimalRun, PanicVeers);
}

void CraftStage::StareAbout(Mob& m, float dt)
{
    constexpr float StareRange = 16.0f, StareTurn = 90.0f;  ///< degrees a second
    m.Halt();
    m.State = MobState::Stare;
    const CraftPlayer* p = Nearest([&](const CraftPlayer& p) { return glm::distance(p.Position, m.Position); }, StareRange);
    if (!p || Flat::DistanceXZ(p->Position, m.Position) < 0.01f)
        return;
    // The signed shorter way round: from 170 to -170 it is 20, not -340.
    const float turn = DeltaAngle(m.Yaw, HeadingOf(p->Position - m.Position));
    m.Yaw = DeltaAngle(0.0f, m.Yaw + std::clamp(turn, -StareTurn * dt, StareTurn * dt));
}

void CraftStage::StrikeAnimal(CraftPlayer& p, Mob& m, float damage)
{
    m.Halt();
    m.Health -= damage;
    // Death is settled first, so a killing blow starts no panic or rush and sends no hurt event.
    if (m.Health <= 0.0f)
        return AnimalFalls(m, &p);
    if (m.Kind == MobKind::EmberBoar)
        BoarStruck(p, m);
    else
    {
        m.State = MobState::Panic;
        m.PanicFor = PanicSeconds;
        m.PanicFrom = p.Position;
        Knockback(m, p.Position, 0.6f);
    }
    EmitMob(CraftEventKind::AnimalHurt, m, &p, static_cast<int>(m.Kind));
}

}
