#pragma once

#include <list>
#include <vector>

#include "games/survival/logic/creatures/AnimalBrain.h"
#include "games/survival/logic/creatures/CultBrain.h"
#include "games/survival/logic/creatures/CultRaids.h"
#include "games/survival/logic/creatures/Nightwalker.h"
#include "games/survival/logic/creatures/SpawnDirector.h"
#include "games/survival/logic/creatures/ZombieBrain.h"
#include "games/survival/logic/creatures/ZombieSenses.h"
#include "games/survival/logic/forest/FaunaPlan.h"
#include "games/survival/logic/forest/SnowPlan.h"
#include "games/survival/logic/mission/SurvivalMission.h"
#include "games/survival/logic/sky/Lightning.h"

namespace Zuvo::Games::Survival::Logic
{

/// A mission with everything that lives in it, moved in straight lines: what the server does, without walls and ways. Players
/// are moved and act from outside.
class HeadlessForest
{
public:
    static constexpr float StepSeconds = 0.1f;

    struct Player
    {
        Survivor& Body;
        Vec3 Position = Zero;
        float Yaw = 0;
    };
    template <typename Mind>
    struct Creature
    {
        template <typename... Args>
        Creature(const Vec3& at, Args&&... args) : Brain(std::forward<Args>(args)...), Position(at)
        {
        }

        Mind Brain;
        Vec3 Position;
        Vec3 Destination = Zero;
        float Speed = 0;
        float SinceThought = 0;
    };
    struct Beast : Creature<AnimalBrain>
    {
        explicit Beast(const AnimalSpawn& spawn, uint64_t seed)
            : Creature(spawn.Home, spawn.Kind, spawn.Home, SimRandom(seed)), Spawn(spawn)
        {
        }
        AnimalSpawn Spawn;
    };

    HeadlessForest(SurvivalConfig config, uint64_t seed, const CampSave* save = nullptr)
        : Mission(std::move(config), ForestLayout::Nodes(seed), ForestLayout::BarricadeSockets(), seed, save,
                  ForestLayout::GroundStart(seed)),
          Walker(seed), Storm(seed), Director(Mission.Config)
    {
        for (const AnimalSpawn& spawn : FaunaPlan::For(seed, Mission.Dens))
            Animals.emplace_back(spawn, seed + Animals.size());
    }

    SurvivalMission Mission;
    std::vector<Player> Players;
    std::list<Creature<ZombieBrain>> Zombies;
    std::list<Creature<CultBrain>> Cultists;
    std::list<Beast> Animals;
    Nightwalker Walker;
    Lightning Storm;
    SpawnDirector Director;
    int RaidNight = 0;    ///< the last one

    void Join(const std::string& userId, ClassKit kit)
    {
        Players.push_back({Mission.AddSurvivor(userId, kit, false), ForestLayout::PlayerSpawns[Players.size() % 4]});
    }

    void Step()
    {
        Mission.Tick(StepSeconds, static_cast<int>(Zombies.size()));
        for (Player& p : Players)
        {
            Warm(p);
            if (p.Body.Line && Mission.PondById(p.Body.Line->Pond)->EdgeDistance(p.Position) > Fishing::StayReach)
                Mission.StopFishing(p.Body);
        }
        SpawnZombies();
        SpawnRaid();
        StepZombies();
        StepCultists();
        StepAnimals();
        StepSky();
    }

    void AddZombie(const Vec3& at)
    {
        Zombies.emplace_back(at, Mission.Config, SimRandom(Mission.Random.NextULong()),
                             ForestLayout::NightHome(at, Mission.Fire.LightRadius()), 6.0f, Mission.ZombieStrengthNow(), at,
                             true);
    }

    Player* PlayerOf(int id)
    {
        const auto found = std::find_if(Players.begin(), Players.end(), [&](const Player& p) { return p.Body.Id == id; });
        return found == Players.end() ? nullptr : &*found;
    }

private:
    static constexpr float ThinkSeconds = 0.2f;

    bool Dark() const { return Mission.Now().Phase == DayPhase::Dusk || Mission.Now().Phase == DayPhase::Night; }

    /// The nearest survivor that stands, at most `within` metres away.
    const Player* Nearest(const Vec3& from, float within) const
    {
        const Player* nearest = nullptr;
        for (const Player& p : Players)
            if (const float distance = DistanceXZ(p.Position, from);
                distance <= within && p.Body.Vitals.State == LifeState::Alive)
            {
                nearest = &p;
                within = distance;
            }
        return nearest;
    }

    template <typename Mind>
    void Move(Creature<Mind>& creature)
    {
        if (creature.Speed > 0)
            creature.Position = MoveTowards(creature.Position, creature.Destination, creature.Speed * StepSeconds);
    }
    template <typename Mind>
    bool Thinks(Creature<Mind>& creature)
    {
        creature.SinceThought += StepSeconds;
        return creature.SinceThought >= ThinkSeconds - 0.001f;
    }
    template <typename Mind, typename Command>
    void Obey(Creature<Mind>& creature, const Command& command)
    {
        creature.SinceThought = 0;
        creature.Destination = command.Destination;
        creature.Speed = command.Move == AnimalMove::MoveTo ? command.Speed : 0.0f;
    }
    void Hit(int id, float damage)
    {
        if (Player* victim = PlayerOf(id))
            Mission.DamageSurvivor(victim->Body, damage);
    }
    const BarricadeSocket* BarricadeBy(const Vec3& p) const
    {
        for (const BarricadeSocket& socket : Mission.Sockets)
            if (socket.Built && DistanceXZ(socket.Position, p) < 2.0f)
                return &socket;
        return nullptr;
    }

    void Warm(Player& p)
    {
        const float toFire = DistanceXZ(p.Position, ForestLayout::Fire);
        Mission.HealByFire(p.Body, toFire, StepSeconds);
        const bool lit = Mission.Fire.Lit();
        p.Body.Vitals.TickWarmth(StepSeconds, Cold::Rate({.SnowDepth = SnowPlan::Depth(p.Position),
                                                          .Night = Mission.Darkness() > 0,
                                                          .InLight = lit && toFire <= Mission.Fire.LightRadius(),
                                                          .NearFire = lit && toFire <= Cold::NearFire,
                                                          .Weather = Mission.Weather,
                                                          .Coat = p.Body.Inventory.Count(ItemId::FurCoat) > 0}));
    }

    void SpawnZombies()
    {
        if (Director.ShouldSpawn(Mission.Clock.Elapsed, Mission.Now(), static_cast<int>(Zombies.size()), Mission.TeamSize()))
        {
            const auto spawns = ForestLayout::ZombieSpawns(Mission.FireLevel(), Dark());
            AddZombie(spawns[Mission.Random.Range(0, static_cast<int>(spawns.size()))]);
        }
    }

    void SpawnRaid()
    {
        const ClockReading& now = Mission.Now();
        if (!Mission.RaidTonight() || RaidNight == now.Cycle || now.Phase != DayPhase::Night ||
            now.PhaseElapsed < CultRaids::StartAfter)
            return;
        RaidNight = now.Cycle;
        const int size = CultRaids::Size(now.Cycle, Mission.Config.Difficulty);
        for (int i = 0; i < size; ++i)
        {
            const Vec3 at = Polar::OnCircle(i * 0.1, CultRaids::SpawnRadius(ForestLayout::FogWall(Mission.FireLevel())));
            Cultists.emplace_back(at, i < CultRaids::Casters(size) ? CultKind::Caster : CultKind::Brute, at, true,
                                  Mission.Random);
        }
    }

    void StepZombies()
    {
        for (auto& zombie : Zombies)
        {
            if (Thinks(zombie))
            {
                const ClockReading& now = Mission.Now();
                ZombiePerception p{.Position = zombie.Position,
                                   .CampLightOn = Mission.Fire.Lit(),
                                   .CampCenter = ForestLayout::Fire,
                                   .CampLightRadius = Mission.Fire.LightRadius(),
                                   .IsDawnOrDay = now.Phase == DayPhase::Day || now.Phase == DayPhase::Dawn};
                const float sight =
                    ZombieSenses::SightRange(Mission.Config, Mission.Fog.Density, Mission.Darkness(), false, true);
                if (const Player* target = Nearest(zombie.Position, sight))
                {
                    p.HasTarget = true;
                    p.TargetId = target->Body.Id;
                    p.TargetPosition = target->Position;
                }
                if (const BarricadeSocket* socket = BarricadeBy(zombie.Position))
                    p.BlockingBarricadeId = socket->Id;
                const ZombieCommand command = zombie.Brain.Think(p, zombie.SinceThought);
                Obey(zombie, command);
                Hit(command.AttackPlayerId, Mission.Config.ZombieAttackDamage * zombie.Brain.DamageScale());
                Mission.DamageBarricade(command.AttackBarricadeId,
                                        Mission.Config.ZombieBarricadeDamage * zombie.Brain.DamageScale());
            }
            Move(zombie);
        }
        Zombies.remove_if([](const auto& zombie) {
            return zombie.Brain.IsDead() ||
                   (zombie.Brain.State == ZombieState::Retreat && zombie.Brain.ArrivedHome(zombie.Position));
        });
    }

    void StepCultists()
    {
        for (auto& cultist : Cultists)
        {
            if (Thinks(cultist))
            {
                CultSenses s{.Position = cultist.Position, .Retreat = !Dark()};
                if (const Player* target = Nearest(cultist.Position, cultist.Brain.Spec.Sight))
                {
                    s.HasTarget = true;
                    s.TargetId = target->Body.Id;
                    s.TargetPosition = target->Position;
                }
                if (const BarricadeSocket* socket = BarricadeBy(cultist.Position))
                {
                    s.BarricadeId = socket->Id;
                    s.BarricadePosition = socket->Position;
                }
                const CultCommand command = cultist.Brain.Think(s, cultist.SinceThought);
                Obey(cultist, command);
                Hit(command.AttackId, cultist.Brain.Spec.Damage);
                Hit(command.Cast ? command.CastTarget : 0, cultist.Brain.Spec.OrbDamage);
                Mission.DamageBarricade(command.AttackBarricade, cultist.Brain.Spec.Damage);
                if (command.Vanish)
                    cultist.Brain.State = CultState::Dead;
            }
            Move(cultist);
        }
        const bool raided = !Cultists.empty();
        int fallen = 0;
        Cultists.remove_if([&](const auto& cultist) {
            fallen += cultist.Brain.Health <= 0;
            if (cultist.Brain.Health <= 0)
                Mission.RarezirureKilled(cultist.Position, cultist.Brain.LastHitBy);
            return cultist.Brain.IsDead();
        });
        if (raided && Cultists.empty() && fallen > 0)
            Mission.RaidRepelled();
    }

    void StepAnimals()
    {
        for (Beast& beast : Animals)
        {
            if (Thinks(beast))
            {
                AnimalSenses s{.Position = beast.Position,
                               .Dark = Mission.Darkness() > 0.45f,
                               .FireLit = Mission.Fire.Lit(),
                               .FireCenter = ForestLayout::Fire,
                               .FireLight = Mission.Fire.LightRadius()};
                const AnimalSpec& spec = beast.Brain.Spec;
                if (const Player* target = Nearest(beast.Position, (s.Dark ? spec.NightSight : spec.Sight) + 1))
                {
                    s.HasTarget = true;
                    s.TargetId = target->Body.Id;
                    s.TargetPosition = target->Position;
                }
                const AnimalCommand command = beast.Brain.Think(s, beast.SinceThought);
                Obey(beast, command);
                Hit(command.AttackId, spec.Damage);
            }
            Move(beast);
        }
        Animals.remove_if([&](const Beast& beast) {
            if (beast.Brain.IsDead())
                Mission.AnimalKilled(beast.Spawn.Kind, beast.Position, beast.Spawn.Guards, beast.Spawn.CarriesKey,
                                     beast.Brain.LastHitBy);
            return beast.Brain.IsDead();
        });
    }

    void StepSky()
    {
        _sights.clear();
        for (const Player& p : Players)
            _sights.push_back({p.Body.Id, p.Position, p.Body.Vitals.CanAct(), p.Body.HasLitLantern, p.Yaw});
        const int night = Mission.Config.Raids ? Mission.Now().Cycle : 0;
        if (Walker.Tick(StepSeconds, Dark(), ForestLayout::FogWall(Mission.FireLevel()), Mission.Fire.Lit(), _sights, night,
                        Mission.Fire.LightRadius()) == WalkerEvent::Took)
            _taken = Walker.LastTake;
        if (Walker.State == NightwalkerState::Hunting)
            _quarry = Walker.Quarry;
        if (_taken > 0)
            Hit(_quarry, std::exchange(_taken, 0.0f));

        const auto target = [&]() -> std::optional<Vec3> {
            return Players.empty() ? std::nullopt : std::optional(Players.front().Position);
        };
        if (Storm.Tick(StepSeconds, Mission.Weather == WeatherKind::Storm, target) == LightningEvent::Struck)
            for (const Player& p : Players)
                if (DistanceXZ(p.Position, Storm.At) <= Lightning::Radius)
                    Mission.DamageSurvivor(p.Body, Lightning::Damage);
    }

    std::vector<WalkerSight> _sights;
    int _quarry = 0;
    float _taken = 0;
};

}
