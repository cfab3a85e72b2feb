// How creatures come to be, whose turn it is, and what all hunters share. What is special about a kind stands in mobs/.

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

/// A value and what it grows by over the stages. Nightly ones also grow with each night of a stage.
struct Grows
{
    float First = 0.0f, More = 0.0f;
    bool Nightly = false;

    float At(float progress, float nightly) const { return (First + More * progress) * (Nightly ? nightly : 1.0f); }
};

enum class Over : bool { FirstHalf, SecondHalf };  ///< of the hundred stages

struct Birth
{
    MobKind Kind;
    Over Growth;
    Grows Health, Speed, Damage;
};

constexpr bool Nightly = true;
constexpr Birth Births[] = {
    {MobKind::Hisser,      Over::FirstHalf,  {70, 30},  {2.6f, 0, Nightly},    {65}},
    {MobKind::BoneArcher,  Over::FirstHalf,  {80, 30},  {2.2f, 0, Nightly},    {7, 4, Nightly}},
    {MobKind::Weaver,      Over::FirstHalf,  {70, 30},  {3.6f, 0, Nightly},    {6, 4, Nightly}},
    {MobKind::Watcher,     Over::FirstHalf,  {160, 40}, {1.6f},                {12, 6}},
    {MobKind::NightFlyer,  Over::FirstHalf,  {40},      {7},                   {9, 4}},
    {MobKind::Wailer,      Over::SecondHalf, {40},      {1.4f},                {14, 6}},
    {MobKind::FlameSpirit, Over::SecondHalf, {40},      {1.2f},                {5, 2, Nightly}},
    {MobKind::BlackBone,   Over::SecondHalf, {90},      {3.2f, 0.4f, Nightly}, {9, 4, Nightly}},
    {MobKind::EmberBoar,   Over::SecondHalf, {60},      {CraftStage::AnimalWalk},          {8, 4}},
    {MobKind::Shell,       Over::SecondHalf, {30},      {},                    {3, 2}},
    {MobKind::Listener,    Over::FirstHalf,  {500},     {2.6f},                {30, 10}},
    {MobKind::ElderSilent, Over::SecondHalf, {1000},    {},                    {}},
};

}

Mob& CraftStage::NewMob(MobKind kind, const Vec3& feet)
{
    Mob& m = Mobs.emplace_back();
    m.Id = _nextMob++;
    m.Kind = kind;
    m.Position = m.Home = feet;

    const float nights = static_cast<float>(std::max(1, Now.Night) - 1);
    const float faster = 1.0f + 0.06f * nights, harder = 1.0f + 0.1f * nights;
    const auto* birth = std::find_if(std::begin(Births), std::end(Births), [&](const Birth& b) { return b.Kind == kind; });
    if (birth != std::end(Births))
    {
        const float progress =
            birth->Growth == Over::FirstHalf ? StageSpec::FirstHalf(Spec.Stage) : StageSpec::SecondHalf(Spec.Stage);
        m.Health = birth->Health.At(progress, 1.0f);
        m.Speed = birth->Speed.At(progress, faster);
        m.Damage = birth->Damage.At(progress, harder);
    }
    else if (MobKinds::IsAnimal(kind))
    {
        m.Health = MobKinds::AnimalHealth(kind);
        m.Speed = AnimalWalk;
    }
    else
    {
        m.Health = Spec.ZombieHealth;
        m.Speed = Spec.ZombieSpeed * faster;
        m.Damage = Spec.ZombieDamage * harder;
    }
    m.MaxHealth = m.Health;
    return m;
}

Mob& CraftStage::MakeCreature(MobKind kind, const Vec3& feet, std::optional<Cell> spawner)
{
    Mob& m = NewMob(kind, feet);
    switch (kind)
    {
    case MobKind::Hisser: break;
    case MobKind::BoneArcher: m.ShootIn = 1.2f; break;
    case MobKind::Watcher: WatcherMade(m); break;
    case MobKind::NightFlyer: FlyerMade(m); break;
    case MobKind::Wailer: WailerMade(m); break;
    case MobKind::FlameSpirit: SpiritMade(m); break;
    case MobKind::Shell: ShellMade(m); break;
    case MobKind::ElderSilent: ElderMade(m); break;
    default: m.AttackIn = 0.6f;
    }
    m.Yaw = _rng.Range(0.0f, 360.0f);
    if (spawner)
    {
        m.FromSpawner = true;
        m.Spawner = *spawner;
    }
    return m;
}

Mob& CraftStage::SpawnForTest(MobKind kind, const Vec3& feet, CraftPlayer* target)
{
    Mob& m = MobKinds::IsAnimal(kind)      ? AddAnimal(kind, feet)
             : kind == MobKind::SilentHead ? AddSilent(feet)
                                           : MakeCreature(kind, feet);
    m.Target = target;
    return m;
}

Mob* CraftStage::FindMob(int id)
{
    const auto found = std::find_if(Mobs.begin(), Mobs.end(), [&](const Mob& m) { return m.Id == id; });
    return found == Mobs.end() ? nullptr : &*found;
}

void CraftStage::TickCreatures(float dt)
{
    SpawnDayWatchers();
    SpawnWatchers();
    SpawnFlyers(dt);
    for (auto m = Mobs.begin(); m != Mobs.end();)
    {
        if (m->Leaving())
        {
            ++m;
            continue;
        }
        if (Now.Darkness < DaylightBelow && !m->Is(MobState::Burn) && MobKinds::IsNightThing(m->Kind) &&
            Bodies::OpenSky(World(), m->Position))
            StartBurning(*m);
        m = Think(*m, dt) ? std::next(m) : Mobs.erase(m);
    }
}

/// A creature's turn. False when it is gone for good.
bool CraftStage::Think(Mob& m, float dt)
{
    switch (m.Kind)
    {
    case MobKind::Hisser: return ThinkHisser(m, dt);
    case MobKind::BoneArcher: ThinkArcher(m, dt); break;
    case MobKind::Weaver: ThinkWeaver(m, dt); break;
    case MobKind::Watcher: ThinkWatcher(m, dt); break;
    case MobKind::NightFlyer: ThinkFlyer(m, dt); break;
    case MobKind::Wailer: return ThinkWailer(m, dt);
    case MobKind::FlameSpirit: ThinkSpirit(m, dt); break;
    case MobKind::BlackBone: ThinkBlackBone(m, dt); break;
    case MobKind::Shell: ThinkShell(m, dt); break;
    case MobKind::ElderSilent: ThinkElder(m, dt); break;
    // These have a turn of their own in the stage's step.
    case MobKind::Zombie:
    case MobKind::SilentHead:
    case MobKind::Listener:
    case MobKind::Pig:
    case MobKind::Cow:
    case MobKind::Sheep:
    case MobKind::Chicken:
    case MobKind::EmberBoar: break;
    }
    return true;
}

bool CraftStage::StandsStunned(Mob& m, float dt)
{
    if (m.Stun <= 0.0f)
        return false;
    m.Stun -= dt;
    m.Show(MobState::Stunned);
    return true;
}

float CraftStage::InFog(float sight) const
{
    return sight * (1.0f - 0.4f * CraftWeather::FogNow(Spec, Now));
}

CraftPlayer* CraftStage::Seek(Mob& m, float sight, float eye)
{
    constexpr float Noticed = 4.5f, Remembered = 1.3f;
    const auto distance = [&](const CraftPlayer& p) { return glm::distance(p.Position, m.Position); };
    const Vec3 from = m.Position + Up * eye;
    CraftPlayer* prey = Nearest(distance, Unlimited, [&](const CraftPlayer& p) {
        const float d = distance(p);
        return d <= Noticed || (d <= sight && World().LineOfSight(from, p.Eye()));
    });
    if (prey)
        m.Target = prey;
    else if (!m.Target || !m.Target->Alive() || distance(*m.Target) >= Remembered * sight)
        m.Target = nullptr;
    return m.Target;
}

bool CraftStage::WalkUpAndStrike(Mob& m, CraftPlayer& prey, const Blow& blow, const VoxelPath::Options& route, float dt)
{
    if (!InReachOf(m, prey, blow))
    {
        m.AttackIn = std::max(m.AttackIn, 0.5f);
        m.Show(MobState::Chase);
        ChaseAfter(m, prey.Position, dt, route);
        return false;
    }
    m.DropPath();
    Face(m, prey.Position);
    m.Show(MobState::Attack);
    m.AttackIn -= dt;
    if (m.AttackIn > TimerSlack)
        return false;
    m.AttackIn = blow.Seconds;
    Strike(m, prey);
    return true;
}

}
