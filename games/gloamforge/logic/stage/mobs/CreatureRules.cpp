/*
 * Creates mobs with numbers fit for the stage and night, gives them their turns, and holds the
 * hunting steps that several kinds share. New fills in the plain numbers and Make adds what a kind
 * needs at its start. Tick first lets watchers and flyers come, then walks the mob list and passes
 * each mob that isn't leaving to its kind's rules. Those rules call back into StandsStunned, Seek
 * and WalkUpAndStrike.
 */
#include "games/gloamforge/logic/stage/mobs/CreatureRules.h"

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

    // An archer's damage of {7, 4, Nightly} at progress 0.5 is 9, and with a nightly factor of 1.2
    // it becomes 10.8.
    float At(float progress, float nightly) const { return (First + More * progress) * (Nightly ? nightly : 1.0f); }
};

enum class Over : bool
{
    FirstHalf,
    SecondHalf
};    ///< of the hundred stages

struct Birth
{
    MobKind Kind;
    Over Growth;
    Grows Health, Speed, Damage;
};

constexpr bool Nightly = true;
// Numbers left out are zero, so Shell has no speed, and ElderSilent neither speed nor damage. A
// kind without a row gets its numbers from the branches in New.
constexpr Birth Births[] = {
    {MobKind::Hisser, Over::FirstHalf, {70, 30}, {2.6f, 0, Nightly}, {65}},
    {MobKind::BoneArcher, Over::FirstHalf, {80, 30}, {2.2f, 0, Nightly}, {7, 4, Nightly}},
    {MobKind::Weaver, Over::FirstHalf, {70, 30}, {3.6f, 0, Nightly}, {6, 4, Nightly}},
    {MobKind::Watcher, Over::FirstHalf, {160, 40}, {1.6f}, {12, 6}},
    {MobKind::NightFlyer, Over::FirstHalf, {40}, {7}, {9, 4}},
    {MobKind::Wailer, Over::SecondHalf, {40}, {1.4f}, {14, 6}},
    {MobKind::FlameSpirit, Over::SecondHalf, {40}, {1.2f}, {5, 2, Nightly}},
    {MobKind::BlackBone, Over::SecondHalf, {90}, {3.2f, 0.4f, Nightly}, {9, 4, Nightly}},
    {MobKind::EmberBoar, Over::SecondHalf, {60}, {MobKinds::AnimalWalk}, {8, 4}},
    {MobKind::Shell, Over::SecondHalf, {30}, {}, {3, 2}},
    {MobKind::Listener, Over::FirstHalf, {500}, {2.6f}, {30, 10}},
    {MobKind::ElderSilent, Over::SecondHalf, {1000}, {}, {}},
};

}

Mob& CreatureRules::New(MobKind kind, const Vec3& feet)
{
    Mob& m = Stage.Mobs.emplace_back();
    // Ids start at 1 and only count up, which leaves 0 free to mean no mob, as the Elder's rules
    // use it.
    m.Id = _nextMob++;
    m.Kind = kind;
    m.Position = m.Home = feet;

    // Nights 0 and 1 both count as no extra night. On night 3 speed is multiplied by 1.12 and
    // damage by 1.2.
    const float nights = static_cast<float>(std::max(1, Stage.Now.Night) - 1);
    const float faster = 1.0f + 0.06f * nights, harder = 1.0f + 0.1f * nights;
    const auto* birth = std::find_if(std::begin(Births), std::end(Births), [&](const Birth& b) { return b.Kind == kind; });
    // A row in the table wins over the branches below. What is neither in the table nor an animal
    // gets the zombie's numbers.
    if (birth != std::end(Births))
    {
        const float progress =
            birth->Growth == Over::FirstHalf ? StageSpec::FirstHalf(Spec.Stage) : StageSpec::SecondHalf(Spec.Stage);
        // The factor 1 keeps health from growing with the nights, even if a row were marked
        // Nightly.
        m.Health = birth->Health.At(progress, 1.0f);
        m.Speed = birth->Speed.At(progress, faster);
        m.Damage = birth->Damage.At(progress, harder);
    }
    else if (MobKinds::IsAnimal(kind))
    {
        m.Health = MobKinds::AnimalHealth(kind);
        m.Speed = MobKinds::AnimalWalk;
    }
    else
    {
        m.Health = Spec.ZombieHealth;
        m.Speed = Spec.ZombieSpeed * faster;
        m.Damage = Spec.ZombieDamage * harder;
    }
    // This has to come after the branches, as each of them sets Health.
    m.MaxHealth = m.Health;
    return m;
}

Mob& CreatureRules::Make(MobKind kind, const Vec3& feet, std::optional<Cell> spawner)
{
    // The kind's own Made runs on a mob that already has its id, place and numbers; the Elder's,
    // for one, stores the id.
    Mob& m = New(kind, feet);
    switch (kind)
    {
    case MobKind::Hisser: break;
    case MobKind::BoneArcher: m.ShootIn = 1.2f; break;
    case MobKind::Watcher: Stage.Watchers.Made(m); break;
    case MobKind::NightFlyer: Stage.Flyers.Made(m); break;
    case MobKind::Wailer: Stage.Wailers.Made(m); break;
    case MobKind::FlameSpirit: Stage.Spirits.Made(m); break;
    case MobKind::Shell: Stage.Shells.Made(m); break;
    case MobKind::ElderSilent: Stage.Elder.Made(m); break;
    default: m.AttackIn = 0.6f;
    }
    m.Yaw = Stage.Rng.Range(0.0f, 360.0f);
    if (spawner)
    {
        m.FromSpawner = true;
        m.Spawner = *spawner;
    }
    return m;
}

Mob& CreatureRules::SpawnForTest(MobKind kind, const Vec3& feet, CraftPlayer* target)
{
    // Animals and SilentHead are added by their own features, the rest by Make. The target is set
    // last, so it replaces one chosen on the way, even with null.
    Mob& m = MobKinds::IsAnimal(kind)      ? Stage.Animals.Add(kind, feet)
             : kind == MobKind::SilentHead ? Stage.Silent.Add(feet)
                                           : Make(kind, feet);
    m.Target = target;
    return m;
}

void CreatureRules::Tick(float dt)
{
    Stage.Watchers.ComeByDay();
    Stage.Watchers.ComeByNight();
    Stage.Flyers.Come(dt);
    for (auto m = Stage.Mobs.begin(); m != Stage.Mobs.end();)
    {
        // One that is leaving stays in the list but gets no turn and isn't set on fire here.
        if (m->Leaving())
        {
            ++m;
            continue;
        }
        // By daylight, night things under open sky catch fire before their turn. One already
        // burning isn't lit again.
        if (Stage.Now.Darkness < DaylightBelow && !m->Is(MobState::Burn) && MobKinds::IsNightThing(m->Kind) &&
            Bodies::OpenSky(World(), m->Position))
            Stage.Harm.StartBurning(*m);
        // Erasing returns the next mob, so the loop must not step on by itself in that case.
        m = Think(*m, dt) ? std::next(m) : Stage.Mobs.erase(m);
    }
}

/// A creature's turn. False when it is gone for good.
bool CreatureRules::Think(Mob& m, float dt)
{
    switch (m.Kind)
    {
    case MobKind::Hisser: return Stage.Hissers.Think(m, dt);
    case MobKind::BoneArcher: Stage.Archers.Think(m, dt); break;
    case MobKind::Weaver: Stage.Weavers.Think(m, dt); break;
    case MobKind::Watcher: Stage.Watchers.Think(m, dt); break;
    case MobKind::NightFlyer: Stage.Flyers.Think(m, dt); break;
    case MobKind::Wailer: return Stage.Wailers.Think(m, dt);
    case MobKind::FlameSpirit: Stage.Spirits.Think(m, dt); break;
    case MobKind::BlackBone: Stage.BlackBones.Think(m, dt); break;
    case MobKind::Shell: Stage.Shells.Think(m, dt); break;
    case MobKind::ElderSilent: Stage.Elder.Think(m, dt); break;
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
    // Only Hisser and Wailer can answer false above, so no other kind is erased through its turn.
    return true;
}

bool CreatureRules::StandsStunned(Mob& m, float dt)
{
    if (m.Stun <= 0.0f)
        return false;
    // The step in which the stun runs out still counts as stunned.
    m.Stun -= dt;
    m.Show(MobState::Stunned);
    return true;
}

float CreatureRules::InFog(float sight) const
{
    // A fog value of 0.5 turns a sight of 16 metres into 12.8.
    return sight * (1.0f - 0.4f * CraftWeather::FogNow(Spec, Stage.Now));
}

CraftPlayer* CreatureRules::Seek(Mob& m, float sight, float eye)
{
    constexpr float Noticed = 4.5f, Remembered = 1.3f;
    const auto distance = [&](const CraftPlayer& p) { return glm::distance(p.Position, m.Position); };
    const Vec3 from = m.Position + Up * eye;
    // Within 4.5 metres a player is noticed even without a line of sight. Farther off, both the
    // distance and the line count.
    CraftPlayer* prey = Stage.Nearest(distance, Unlimited, [&](const CraftPlayer& p) {
        const float d = distance(p);
        return d <= Noticed || (d <= sight && World().LineOfSight(from, p.Eye()));
    });
    // Prey out of sight is kept up to 1.3 times the sight, 20.8 metres for 16, and dropped once
    // dead. Sight lines don't matter for this.
    if (prey)
        m.Target = prey;
    else if (!m.Target || !m.Target->Alive() || distance(*m.Target) >= Remembered * sight)
        m.Target = nullptr;
    return m.Target;
}

bool CreatureRules::WalkUpAndStrike(Mob& m, CraftPlayer& prey, const Blow& blow, const VoxelPath::Options& route, float dt)
{
    if (!Stage.Harm.InReachOf(m, prey, blow))
    {
        // The timer doesn't run down during the chase and is held at half a second or more, so
        // there is a short wait between arriving and the blow.
        m.AttackIn = std::max(m.AttackIn, 0.5f);
        m.Show(MobState::Chase);
        Stage.Walking.ChaseAfter(m, prey.Position, dt, route);
        return false;
    }
    m.DropPath();
    Stage.Walking.Face(m, prey.Position);
    m.Show(MobState::Attack);
    m.AttackIn -= dt;
    if (m.AttackIn > TimerSlack)
        return false;
    // The wait is set anew whatever Strike does, and the caller is told of a blow so that it can
    // add its own effect.
    m.AttackIn = blow.Seconds;
    Stage.Harm.Strike(m, prey);
    return true;
}

}
