#pragma once

#include <deque>
#include <limits>
#include <list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "games/gloamforge/logic/stage/CraftEvent.h"
#include "games/gloamforge/logic/stage/CraftPlayer.h"
#include "games/gloamforge/logic/stage/Projectile.h"
#include "games/gloamforge/logic/stage/mobs/Mob.h"
#include "games/gloamforge/logic/stage/mobs/MobKinds.h"
#include "games/gloamforge/logic/stage/shared/Bodies.h"
#include "games/gloamforge/logic/stage/shared/CraftReach.h"
#include "games/gloamforge/logic/stage/shared/EyeThrow.h"
#include "games/gloamforge/logic/stage/shared/Placing.h"
#include "games/gloamforge/logic/stage/sky/CraftWeather.h"
#include "games/gloamforge/logic/world/StageWorld.h"
#include "games/gloamforge/logic/world/VoxelPath.h"
#include "platform/logic/Flat.h"
#include "platform/logic/SimRandom.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace Flat = Platform::Logic::Flat;
using Platform::Logic::SimRandom;

/// How near a creature must be to strike, and how often it does. Metres on the ground and in height, seconds.
struct Blow
{
    float Reach = 0.0f, Rise = 0.0f, Seconds = 0.0f;
};

struct Blast
{
    float Radius = 0.0f;
    float Damage = 0.0f;  ///< in the middle; none at one and a half radii
};

/// A block of TNT that burns.
struct TntFuse
{
    Logic::Cell Cell;
    float Fuse = 0.0f;          ///< seconds left
    CraftPlayer* By = nullptr;  ///< who lit the first of the chain
};

/// One stage as it plays: an island, its days and nights, up to four players and everything that is after them. The server adds
/// players, writes where they stand, steps the stage ten times a second, passes their requests to the actions below, and reads
/// `Events`. No clock, no I/O: the same seed and the same calls give the same stage, bit for bit.
///
/// Each section is a feature with a source file of its own, `CraftStage<Feature>.cpp`; what a kind of creature does stands in
/// `mobs/<Kind>.cpp`. An action answers the first of its conditions that fails, in the order of its source, and then has
/// changed nothing.
class CraftStage
{
public:
    static constexpr float BeaconReach = 3.4f;  ///< Metres on the ground.
    static constexpr float AttackCooldown = 0.45f;
    static constexpr float DaylightBelow = 0.5f;  ///< Darkness; less, and night things burn.
    static constexpr float AnimalWalk = 1.1f;

    /// Makes the stage's island: takes up to 2 s, on any thread.
    CraftStage(const StageSpec& spec, int expectedPlayers, uint64_t rngSeed);
    CraftStage(const StageSpec& spec, StageWorld world, int expectedPlayers, uint64_t rngSeed);
    CraftStage(const CraftStage&) = delete;  // players, creatures and rules point at each other
    CraftStage& operator=(const CraftStage&) = delete;

    const StageSpec Spec;
    StageWorld Gen;
    VoxelGrid& World() { return Gen.World; }
    const VoxelGrid& World() const { return Gen.World; }

    // What anybody may read; the stage alone writes it.
    float Time = 0.0f;     ///< Seconds since the stage was made. Cooldowns are moments of it.
    float Elapsed = 0.0f;  ///< Seconds since its start, as the day clock reads them.
    ClockReading Now;
    int Needed = 0, Delivered = 0;  ///< crystals
    StageOutcome Outcome = StageOutcome::Playing;
    bool Started = false;
    std::deque<CraftPlayer> Players;  ///< in order of arrival; nobody is ever removed
    std::list<Mob> Mobs;              ///< in order of appearance
    std::vector<Projectile> Projectiles;
    std::vector<TntFuse> LitTnt;
    std::vector<CraftEvent> Events;   ///< since the last `ClearEvents`
    int ShriekCount = 0;              ///< since the Listener last left
    bool HeartBroken = false;         ///< of the pale garden

    void Start() { Started = true; }
    bool Running() const { return Started && Outcome == StageOutcome::Playing; }
    /// One step. Before the start and after the end creatures only finish crumbling.
    void Tick(float dt);
    void ClearEvents();
    void Win();
    void Abort();
    void SetExpectedPlayers(int players);

    // Players
    /// The player with this id if they have been here before, with all they had.
    CraftPlayer& AddPlayer(const std::string& id);
    CraftPlayer* Find(std::string_view id);
    Cell SpawnOf(const CraftPlayer& p) const;
    /// When the last one leaves a stage that has started, it is aborted.
    void SetPresent(std::string_view id, bool present);
    /// Before every step. `active`: their phone has sent input lately.
    void SetPose(std::string_view id, const Vec3& feet, float yaw, bool active, float dt, bool sprinting);
    void SetPitch(std::string_view id, float pitch);
    bool CheatKit(std::string_view id);
    bool CheatWin();

    // Blocks
    ActionResult StartMine(std::string_view id, const Cell& c);
    ActionResult Break(std::string_view id, const Cell& c);
    ActionResult Place(std::string_view id, const Cell& c, Item item);
    ActionResult Interact(std::string_view id, const Cell& c);
    ActionResult Wear(std::string_view id, bool on);

    // Crafting
    ActionResult Craft(std::string_view id, Recipe r);
    /// Starts a furnace job, adds to it, or with a count below 1 ends it.
    ActionResult Smelt(std::string_view id, Recipe r, int count);
    ActionResult Eat(std::string_view id, Item food);

    // Crystals
    ActionResult Deposit(std::string_view id);

    // Strikes
    ActionResult Attack(std::string_view id);

    // Isles
    ActionResult Throw(std::string_view id, const Cell& c);

    // Finale
    int HeartsLeft() const;
    bool BeaconMayLight() const { return HeartsLeft() == 0; }
    Mob* Elder();
    bool ElderFallen() const { return _elderFell; }

    // Creatures
    Mob* FindMob(int id);
    bool Withering(const CraftPlayer& p) const { return p.Alive() && Time < p.WitherUntil; }
    bool Floating(const CraftPlayer& p) const { return Time < p.FloatUntil; }
    static Vec3 MiddleOf(const Mob& m) { return m.Position + Up * (MobKinds::BodyHeight(m.Kind) / 2.0f); }
    static MobKind NightKindFor(const StageSpec& spec, float roll);
    /// The nearest height to stand at in a column, or −1.
    int StandingNear(int x, int aroundY, int z, int height, int range) const;
    /// The deep dark: a sound that a player made.
    void Heard(const Vec3& at, std::string_view who);
    Mob* Listener();
    /// Comes up here at once unless it is out already.
    Mob& CallListener(const Vec3& feet);
    Mob& SpawnForTest(MobKind kind, const Vec3& feet, CraftPlayer* target = nullptr);

    // Debug
    void SkipTo(float elapsed);
    std::string DebugNextDusk();
    std::string DebugHeartsLeft(int left);
    std::string DebugElder();
    std::string DebugCrystalsIn();
    std::string DebugIslesKit(std::string_view id);

private:
    using CellRule = std::function<bool(const Cell&)>;  ///< cells that a creature won't enter

    static constexpr float Unlimited = std::numeric_limits<float>::max();
    // Steps of 0.1 s don't add up exactly, and requests travel.
    static constexpr float TimerSlack = 0.01f, RequestSlack = 0.05f;

    static constexpr float RespawnSeconds = 5.0f, TakenSeconds = 4.0f;
    static constexpr float WellFed = 12.0f, StarveSeconds = 2.0f;
    static constexpr float FirstRiseSeconds = 3.0f, FlyerFirstSeconds = 8.0f;  ///< into the night
    static constexpr float PanicSeconds = 3.0f;
    static constexpr float HuntSight = 14.0f;    ///< metres, in clear air
    static constexpr float StrollSpeed = 0.45f;  ///< of a hunter's speed
    static constexpr float WatcherEyeChance = 0.5f;
    static constexpr float TntFuseSeconds = 4.0f;
    static constexpr Blast TntBlast{3.5f, 80.0f};
    static constexpr float SpawnerEveryMin = 6.0f, SpawnerEveryMax = 9.0f;
    static constexpr float LavaBurnDamage = 6.0f, SoulFlameBurnDamage = 3.0f;
    static constexpr float SpiritChest = 1.1f;   ///< where spirits aim, above a player's feet
    static constexpr float ElderStepSeconds = 2.0f;
    static constexpr int StalkerCells = 3;       ///< What the Silent and the Elder fit into, tall as they are.
    static constexpr int ListenerCells = 3;

    static constexpr std::array<Cell, 6> Neighbors{{{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}}};
    static constexpr std::array<Int2, 4> Sides{{{1, 0}, {-1, 0}, {0, 1}, {0, -1}}};  ///< x and z

    // One stream for each feature: a new draw in one never shifts another.
    SimRandom Stream(uint64_t number) const { return SimRandom(Spec.Seed ^ number); }
    SimRandom _rng;
    SimRandom _wailerRng = Stream(0x47B5481DBEFA4FA4u);
    SimRandom _weatherRng = Stream(0x629A292A367CD507u);
    SimRandom _islesRng = Stream(0x22312194FC2BF72Cu);
    SimRandom _eyeRng = Stream(0x9F555FA3C84C64C2u);
    SimRandom _shellRng = Stream(0xA2BFE8A14CF10364u);
    SimRandom _cageRng = Stream(0x9B05688C2B3E6C1Fu);
    SimRandom _darkRng = Stream(0xE9B5DBA58189DBBCu);

    // The step
    void OnPartChanged();
    bool End(StageOutcome outcome);
    DayPart _lastPart = DayPart::Day;
    int _lastNight;
    float _nightElapsed = 0.0f;

    void Emit(CraftEventKind kind, CraftEvent event);
    void EmitMob(CraftEventKind kind, const Mob& m, const CraftPlayer* player = nullptr, int value = 0);
    void EmitPlayer(CraftEventKind kind, const CraftPlayer& p, int value = 0, int mob = 0);
    void EmitCell(CraftEventKind kind, const Cell& c, const CraftPlayer* player = nullptr, int value = 0, int mob = 0);
    void EmitProjectile(CraftEventKind kind, const Projectile& a, const CraftPlayer* player, int value);

    // Players
    CraftPlayer* Acting(std::string_view id);
    void TickPlayers(float dt);
    void ComeBack(CraftPlayer& p);
    Cell ComeBackAt(const CraftPlayer& p) const;
    void Regenerate(CraftPlayer& p, float dt);
    void MovePlayer(CraftPlayer& p, const Cell& to);
    CraftPlayer* NearestAlive(const Vec3& from);
    bool SomeoneWithin(const Vec3& at, float metres) const;
    /// All who are alive, until the next call.
    const std::vector<CraftPlayer*>& Anchors();
    std::vector<CraftPlayer*> _anchors;
    /// The living player at the least distance, within reach. What is costly to ask is asked only of those who are nearer than
    /// the best so far.
    template <typename Distance, typename Fits>
    CraftPlayer* Nearest(const Distance& distance, float reach, const Fits& fits)
    {
        CraftPlayer* nearest = nullptr;
        for (CraftPlayer& p : Players)
        {
            if (!p.Alive())
                continue;
            const float d = distance(p);
            if (d >= reach || !fits(p))
                continue;
            reach = d;
            nearest = &p;
        }
        return nearest;
    }
    template <typename Distance>
    CraftPlayer* Nearest(const Distance& distance, float reach = Unlimited)
    {
        return Nearest(distance, reach, [](const CraftPlayer&) { return true; });
    }

    // Blocks
    ActionResult CanReachBlock(const CraftPlayer& p, const Cell& c) const;
    Item FruitOfLeaves();
    void DropLooseTorches(const Cell& broken, CraftPlayer& p);
    void OnBlockBroken(CraftPlayer& p, const Cell& c, Block b);
    bool SomeoneIn(const Cell& c) const;
    void OpenChest(CraftPlayer& p, const Cell& chest);
    void LightTnt(const Cell& c, CraftPlayer* by, float fuse);
    void TickLitTnt(float dt);
    void PutOutTnt();
    std::vector<ItemCount> _chestLoot;

    // Crafting
    struct LitFurnace
    {
        Logic::Cell Cell;
        float LastWorked;
    };
    void TickFood(CraftPlayer& p, float dt);
    void TickSmelting(CraftPlayer& p, float dt);
    bool StokeFurnace(CraftPlayer& p);
    void KeepLit(const Cell& furnace);
    void TickFurnaces();
    void PutOutFurnaces();
    std::vector<LitFurnace> _litFurnaces;

    // Crystals
    bool NearBeacon(const Vec3& feet) const;
    void LightBeacon(const CraftPlayer* by);
    void LoseCrystals(CraftPlayer& p, int count);
    void HideCrystal();
    bool TryHide(const Cell& c);
    void HideOnTheIsles();
    bool IslesHideOk(const Cell& c);
    int FromBeaconSquared(int x, int z) const;
    bool InHidingRing(int x, int z) const;
    int LandTop(int x, int z) const;
    /// Land that was joined to the beacon's when the island was made.
    bool OnHomeLand(int x, int z) const;
    void FindHomeLand();
    std::vector<bool> _homeLand;  ///< by column; none where all is one land

    // Strikes
    void Swing(CraftPlayer& p);
    void StrikeCreature(CraftPlayer& p, Mob& m, float damage);
    void ArrowHits(const Projectile& a, Mob& m);
    Mob* BowTarget(const CraftPlayer& p);
    ActionResult Shoot(CraftPlayer& p);
    Projectile* InFrontOf(const CraftPlayer& p, ProjectileKind kind);

    // Harm
    void Hurt(CraftPlayer& p, float amount, int mob);
    void HurtPastArmor(CraftPlayer& p, float amount);
    void GoDown(CraftPlayer& p, float seconds);
    static float HurtScale(const Mob& m);
    void Fell(Mob& m, CraftPlayer* by);
    void AnimalFalls(Mob& m, CraftPlayer* by);
    void GiveDrops(CraftPlayer& p, MobKind kind);
    void Knockback(Mob& m, const Vec3& from, float metres);
    bool BlowLands(const Mob& m, const CraftPlayer& p) const;
    bool InReachOf(const Mob& m, const CraftPlayer& p, const Blow& blow) const;
    void Strike(const Mob& m, CraftPlayer& p);
    void StartBurning(Mob& m);
    void TickCrumbling(float dt);

    // Blasts
    void BlastFrom(const Vec3& centre, const Blast& blast, CraftPlayer* by, int mob);
    bool Blasts(Block b) const;
    void BlastAway(const Cell& c, CraftPlayer* by);
    bool BlastKeeps(const Cell& c) const;
    bool IslesKeeps(const Cell& c, const Vec3& centre);
    bool IsSpawnCell(const Cell& c) const { return Placing::IsSpawnCell(Gen, c); }
    bool InClearing(const Cell& c) const;
    void HurtAround(const Vec3& centre, float reach, float damage, CraftPlayer* by, int mob);
    void BlastAnimal(Mob& m, float damage, const Vec3& centre, CraftPlayer* by);
    void LoseBed(const Cell& bed);
    bool Loose(const Cell& c, Block b) const;
    void DropLoose(const Cell& around, int reach);

    // Projectiles
    Projectile& AddProjectile(ProjectileKind kind, const Vec3& from, const Vec3& velocity, float damage, CraftPlayer* owner,
                              int shooter = 0);
    Projectile& AddFire(ProjectileKind kind, const Vec3& from, const Vec3& velocity, const Mob& shooter);
    void TickProjectiles(float dt);
    bool FlyOn(Projectile& a, float dt);
    bool IntoLava(const Vec3& from, Vec3& to) const;
    bool Meets(Projectile& a, const Vec3& to);
    void ArrowMeets(Projectile& a, const Vec3& at, CraftPlayer* player, Mob* creature);
    void FireMeets(Projectile& a, const Vec3& at, CraftPlayer* player, Mob* creature);
    bool EyeMeets(Projectile& a, const VoxelHit& hit);
    void ProjectileGone(Projectile& a, const Vec3& at);
    int _nextArrow = 1;

    // Movement
    void Settle(Mob& m, float dt);
    bool SolidIn(int x, int z, int lo, int hi) const;
    bool Cornered(int fromX, int fromZ, int x, int z, int lo, int hi) const;
    /// The height at which a body steps from its cell into the next column, or −1.
    int StepInto(const Cell& from, int x, int z, int tall, bool hop) const;
    static void Face(Mob& m, const Vec3& at);
    static float LandOn(const Mob& m, int y);
    float GroundSpeed(const Vec3& feet) const { return Bodies::GroundSpeedAt(Gen.World, feet, false); }
    bool Steer(Mob& m, const Vec3& target, float dt, const CellRule& avoid, float speed);
    bool Follow(Mob& m, float dt, const CellRule& avoid, float speedScale);
    bool FindWay(Mob& m, const Cell& goal, const VoxelPath::Options& route);
    /// Whether it moved along a way that was found. Else it goes straight on as far as it can.
    bool ChaseAfter(Mob& m, const Vec3& goalFeet, float dt, const VoxelPath::Options& route);
    void WanderAbout(Mob& m, float dt, const VoxelPath::Options& route, float speedScale, SimRandom& rng);
    bool Climb(Mob& m, const Vec3& target, float dt, const CellRule& avoid, float speed, int maxUp);
    bool Flee(Mob& m, const Vec3& from, float dt, const CellRule& avoid, float speed, std::span<const float> veers);
    static Vec3 Toward(const Vec3& center, float angle, float distance)
    {
        return {center.x + std::cos(angle) * distance, center.y, center.z + std::sin(angle) * distance};
    }
    /// A random point beside another: draws an angle, then a distance.
    static Vec3 Around(const Vec3& center, SimRandom& rng, float min, float max);
    bool KeepsOutOfLava(const Cell& feet) const;
    bool ZombieAvoids(const Cell& c) const;
    bool OffLeash(const Cell& c) const;
    bool ListenerAvoids(const Cell& c) const;
    /// Whether torches and lamps light a body's middle; a margin makes them reach farther.
    bool LitAt(const Vec3& feet, float margin = 0.0f) const { return Gen.World.InLight(feet + Up, margin); }

    int _edits = 0;  ///< changes of the island and its light

    const CellRule _zombieAvoids = [this](const Cell& c) { return ZombieAvoids(c); };
    const CellRule _lavaRule = [this](const Cell& c) { return KeepsOutOfLava(c); };
    const CellRule _offLeash = [this](const Cell& c) { return OffLeash(c); };
    const CellRule _listenerAvoids = [this](const Cell& c) { return ListenerAvoids(c); };

    static constexpr int WatcherBody = MobKinds::BodyCells(MobKind::Watcher),
                         BoneBody = MobKinds::BodyCells(MobKind::BlackBone);
    const VoxelPath::Options _grazePath{.Avoid = _offLeash, .MaxNodes = 300, .MaxDrop = 1};
    const VoxelPath::Options _grazeBackPath{.Avoid = _lavaRule, .MaxNodes = 300, .MaxDrop = 1};
    const VoxelPath::Options _huntPath{.Avoid = _zombieAvoids, .MaxNodes = 1500, .Near = 1.0f};
    const VoxelPath::Options _strollPath{.Avoid = _zombieAvoids, .MaxNodes = 400};
    const VoxelPath::Options _weaverPath{.Avoid = _zombieAvoids, .MaxNodes = 1500, .Near = 1.0f, .MaxDrop = 24};
    const VoxelPath::Options _watcherPath{.Avoid = _lavaRule, .MaxNodes = 1500, .Near = 1.5f, .BodyHeight = WatcherBody};
    const VoxelPath::Options _watcherStroll{.Avoid = _lavaRule, .MaxNodes = 400, .BodyHeight = WatcherBody};
    const VoxelPath::Options _listenerRoute{
        .Avoid = _listenerAvoids, .MaxNodes = 1500, .Near = 1.0f, .BodyHeight = ListenerCells};
    const VoxelPath::Options _listenerStroll{.Avoid = _listenerAvoids, .MaxNodes = 300, .BodyHeight = ListenerCells};
    const VoxelPath::Options _boneHunt{.Avoid = _lavaRule, .MaxNodes = 1500, .Near = 1.0f, .BodyHeight = BoneBody};
    const VoxelPath::Options _boneStroll{.Avoid = _lavaRule, .MaxNodes = 400, .BodyHeight = BoneBody};
    const VoxelPath::Options _boarRush{.Avoid = _lavaRule, .MaxNodes = 1000, .Near = 1.0f};

    // Creatures: what all hunters share
    Mob& NewMob(MobKind kind, const Vec3& feet);
    Mob& MakeCreature(MobKind kind, const Vec3& feet, std::optional<Cell> spawner = {});
    void TickCreatures(float dt);
    bool Think(Mob& m, float dt);
    bool StandsStunned(Mob& m, float dt);
    float InFog(float sight) const;
    /// The nearest player whom it sees or who is close, else the one it was after if they aren't far.
    CraftPlayer* Seek(Mob& m, float sight, float eye);
    /// Whether a blow fell now.
    bool WalkUpAndStrike(Mob& m, CraftPlayer& prey, const Blow& blow, const VoxelPath::Options& route, float dt);
    int _nextMob = 1;

    // Night
    struct Walkers
    {
        int Count;
        float Seconds;  ///< over which they come
    };
    std::optional<Walkers> WalkersNow() const;
    void TickZombies(float dt);
    MobKind RollNightKind();
    static bool InNightBudget(const Mob& m);
    void SpawnNightThing();
    void ClearTheNight(bool end);
    void SendAway(Mob& m, bool end);
    float _spawnIn = 0.0f;

    // The kinds, each in its file
    void ThinkZombie(Mob& z, float dt);
    void ThinkArcher(Mob& a, float dt);
    void LooseArrow(const Mob& a, const Vec3& from, const Vec3& at);
    bool ThinkHisser(Mob& h, float dt);
    void Burst(Mob& h);
    void ThinkBlackBone(Mob& m, float dt);
    void Wither(CraftPlayer& p, int mob);
    void TickWither(CraftPlayer& p, float dt);
    void ThinkWeaver(Mob& w, float dt);
    bool WeaverHunts(const Mob& w) const;
    void LeapOn(Mob& w, float dt);

    // Animals, EmberBoar
    void SpawnAnimals();
    Mob& AddAnimal(MobKind kind, const Vec3& feet);
    void TickAnimals(float dt);
    void Graze(Mob& m, float dt);
    void RunFrom(Mob& m, float dt);
    void StareAbout(Mob& m, float dt);
    void StrikeAnimal(CraftPlayer& p, Mob& m, float damage);
    void BoarStruck(CraftPlayer& p, Mob& m);
    void ThinkBoar(Mob& m, float dt);
    void BoarCalms(Mob& m);
    Vec3 _leashHome{};  ///< of the animal whose way is being searched

    // Watcher
    void WatcherMade(Mob& w);
    void ThinkWatcher(Mob& w, float dt);
    bool HeldByElder(Mob& w);
    CraftPlayer* StaredAt(Mob& w, float dt);
    void Anger(Mob& w, CraftPlayer& p, bool blinkClose);
    void Hunt(Mob& w, CraftPlayer& prey, float dt);
    void Provoked(Mob& w, CraftPlayer* by);
    bool BlinkTo(Mob& w, const Vec3& around, float min, float max, bool dark);
    void BlinkOnto(Mob& w, const Vec3& feet);
    bool MoveABlock(Mob& w);
    bool MayPut(const Cell& c);
    bool MayTake(const Cell& c);
    void SpawnWatchers();
    std::optional<Vec3> WatcherSpot();
    void SpawnDayWatchers();
    int WatchersAbout(bool byDayToo) const;
    void DayWatcherStands(Mob& w);
    std::optional<Vec3> DayWatcherSpot(const Mob* w);
    void JoinTheNight();
    int _watcherNight = 0, _watchersMade = 0;
    int _dayWatcherDay = 0, _dayWatchersMade = 0;
    bool _dayWatchersOut = false;

    // NightFlyer
    void FlyerMade(Mob& f);
    void SpawnFlyers(float dt);
    void ThinkFlyer(Mob& f, float dt);
    bool SwoopAt(Mob& f, CraftPlayer& prey, float dt);
    CraftPlayer* DivePrey(CraftPlayer& q);
    bool FlyerFits(const Vec3& at) const;
    bool FlyToward(Mob& f, const Vec3& goal, float step, float maxRise);
    int _flyersMade = 0;
    float _flyerIn = 0.0f;

    // Wailer
    void WailerMade(Mob& m);
    void TickWailers(float dt);
    std::optional<Vec3> WailerSpot();
    bool ThinkWailer(Mob& m, float dt);
    CraftPlayer* WailerQuarry(Mob& m, bool& sees);
    bool WailerSees(const Vec3& eye, const CraftPlayer& p) const;
    void Spit(const Mob& m, const CraftPlayer& q);
    bool ReturnFireball(CraftPlayer& p);
    void StartRising(Mob& m);
    bool RiseAway(Mob& m, float dt);
    void FloatOn(Mob& m, const CraftPlayer* q, bool sees, float dt);
    void PickHover(Mob& m, const CraftPlayer* q, bool roomy, bool settled);
    void Drift(Mob& m, const CraftPlayer* q, bool roomy, float dt);
    std::optional<Vec3> FloatsOver(const Vec3& from);
    float GroundUnder(const Vec3& from) const;
    bool WailerRoom(const Vec3& feet, float margin) const;
    bool WayClear(const Vec3& from, const Vec3& to, bool roomy) const;
    bool NearOtherWailer(const Mob* m, const Vec3& at) const;
    int _wailerNight = 0, _wailersMade = 0;
    float _wailerIn = 0.0f;

    // FlameSpirit
    void SpiritMade(Mob& m);
    void ThinkSpirit(Mob& m, float dt);
    void SpiritVolley(Mob& m, const CraftPlayer* quarry, float dt);
    CraftPlayer* SpiritQuarry(Mob& m);
    bool SpiritFits(const Vec3& feet) const;
    std::optional<Vec3> SpiritHoverAt(const Cell& c, float height) const;
    void SpiritHoverTo(Mob& m, const Vec3& feet);
    void SpiritNewHover(Mob& m);
    void SpiritDrifts(Mob& m, float dt);
    void SpiritLifts(Mob& m, float dt);

    // Shell, and its orbs
    void ShellMade(Mob& m);
    void TickShells();
    const Tower* ShellTowerOf(const Cell& c) const;
    void ThinkShell(Mob& m, float dt);
    CraftPlayer* ShellQuarry(const Mob& m);
    bool ShellAimsAt(const Mob& m, const CraftPlayer& p) const;
    void StartShellAim(Mob& m, CraftPlayer& q);
    void SendOrb(const Mob& m, CraftPlayer& q);
    void SteerOrb(Projectile& a, float seconds);
    void TellOrbSteer(Projectile& a, float dt);
    bool BreakOrb(CraftPlayer& p);
    static float FloatOnHit(float left);
    void FloatByOrb(CraftPlayer& p, int shell);
    bool _shellsMade = false;

    // Silent, and what it shares with the Elder
    struct SnuffRules
    {
        float Reach, Seconds;
        bool Rods;  ///< also puts out light rods
    };
    Mob* Silent();
    Mob& AddSilent(const Vec3& feet);
    void TickSilent(float dt);
    void ThinkSilent(Mob& sh, float dt);
    void Vanish(Mob& sh);
    std::optional<Vec3> SilentSpot(const CraftPlayer& t, float min, float max);
    bool IsWatched(const Mob& sh) const;
    void Take(CraftPlayer& t, Mob& sh);
    void StepToward(Mob& sh, const CraftPlayer& t);
    std::optional<Vec3> StalkerSpot(const Vec3& at, int level, const Cell* butNot = nullptr, bool homeLandOnly = false);
    CraftPlayer* PickSilentTarget(const CraftPlayer* except);
    void LeaveLitTarget(Mob& m, float dt);
    void SnuffLight(Mob& m, const Vec3& from, const SnuffRules& rules, float dt);
    void TakePlayer(CraftPlayer& t, const Mob& by);
    float _silentCooldown = 0.0f;

    // Elder
    enum class Seen { Not, Far, Held };
    struct RoundWalk
    {
        int Side = 0;  ///< 0: it goes round nothing
        int Elder = 0;
        const CraftPlayer* Quarry = nullptr;
    };
    void ElderMade(Mob& m);
    void ThinkElder(Mob& e, float dt);
    float ElderStepEvery() const;
    Seen ElderGaze(const Mob& e) const;
    bool ElderTakes(Mob& e);
    void ElderStep(Mob& e, const CraftPlayer& t);
    void ElderGoesRound(Mob& e, const CraftPlayer& t, const Vec3& direction, float step);
    std::optional<Vec3> ElderStepTo(const Mob& e, const Vec3& direction, float step, bool* whole = nullptr);
    void ElderMoves(Mob& e, const Vec3& feet);
    bool RiseElder();
    std::optional<Vec3> ElderRimSpot(const CraftPlayer* quarry);
    void FindElderRim();
    bool DarkWay(const Vec3& from, const Vec3& to);
    void ElderEnds(Mob& e, MobState how);
    int _elder = 0;  ///< its id
    float _elderRoseAt = 0.0f, _elderRetryAt = 0.0f;
    std::vector<Int2> _elderRim;
    RoundWalk _elderRound;

    // Finale
    bool FinaleQuiet() const;
    void TickFinale(float dt);
    void TickHearts();
    void FinaleHeartBroken(CraftPlayer* by, const Cell& c);
    CraftPlayer* BlastedBy(const Cell& c);
    void HeartBreaks(size_t i, CraftPlayer* by);
    void ElderFalls(CraftPlayer* by, const Cell& lastHeart);
    void ElderLeaves(Mob& e);
    void EndFinale();
    std::vector<bool> _heartBeats;
    int _heartsBroken = 0;
    bool _elderFell = false;
    int _quietNight = 0;

    // Listener
    struct HeardSound
    {
        Vec3 At;
        const CraftPlayer* Who;
    };
    struct ListenerCall
    {
        Cell Screamer;
        Vec3 At;
        const CraftPlayer* Who;
        float RetryAt = 0.0f;
    };
    /// What the Listener that is out remembers.
    struct ListenerMind
    {
        int Id = 0;
        float StateFor = 0.0f;  ///< left of emerging, sniffing, charging or sinking
        float Quiet = 0.0f;     ///< since it last heard something
        std::optional<HeardSound> Heard;
        struct
        {
            float StuckFor = 0.0f;
            float Best = Unlimited;
        } Progress;
        Vec3 BoomFrom{}, BoomTo{};
        const CraftPlayer* BoomFor = nullptr;
        Vec3 Stood{};
        float HealthThen = 0.0f;
    };
    void TickDark(float dt);
    void Vibration(const Vec3& at, const CraftPlayer* who);
    void ScreamerShrieks(const Cell& ear, const Vec3& at, const CraftPlayer* who);
    Mob* ListenerDue();
    Mob& ListenerComesUp(const Vec3& feet);
    std::optional<Vec3> ListenerSpot(const Cell& screamer);
    void ListenerLeft(Mob* sank);
    void EndListener();
    void ThinkListener(Mob& l, float dt);
    bool ListenerAct(Mob& l, float dt);
    void Sniffs(Mob& l);
    void ListenerGoesTo(const Vec3& at, const CraftPlayer* who);
    void ListenerHunts(Mob& l, float dt);
    void ListenerIdles(Mob& l, float dt);
    void ListenerStrikes(Mob& l, CraftPlayer& p, float dt);
    void ListenerRoars(Mob& l, const CraftPlayer& p, const Vec3& at);
    void SonicBoom(Mob& l);
    bool OnBoomLine(const CraftPlayer& p) const;
    size_t _eventsFelt = 0;
    std::vector<float> _earRest, _screamerRest;
    std::optional<ListenerCall> _call;
    ListenerMind _listener;

    // Deep
    struct CrackedIcicle
    {
        Logic::Cell Cell;
        float FallsAt;
    };
    struct Cage
    {
        Logic::Cell Cell;
        MobKind Kind;
        float SpawnIn;
        bool Broken;
    };
    void TickDeep();
    void TickEmber();
    void Burn(CraftPlayer& p, float& burnsAt, float damage);
    void LavaTakesCreatures();
    void TickIcicles();
    const CraftPlayer* Beneath(const Cell& icicle) const;
    void IcicleFalls(const Cell& c);
    void TickDungeons(float dt);
    void TickCage(Cage& cage, float dt);
    void BreakCage(const CraftPlayer* by, const Cell& c);
    bool CageAwake(const Cage& cage) const;
    std::optional<Cell> CageSpot(const Cage& cage);
    std::vector<CrackedIcicle> _cracked;
    std::vector<Cage> _cages;

    // Isles
    void TickIsles(float dt);
    void VoidTakesPlayers();
    void VoidTakesCreatures();
    bool NearTheVoid(int x, int z, int reach) const;
    int SolidInColumn(int x, int z) const;
    int FloorUnder(const Cell& c) const;
    void FarGates(float dt);
    std::optional<Cell> GateArrival(Cell gate) const;
    bool IsGateArrival(const Cell& c) const { return Placing::IsGateArrival(Gen, c); }
    bool UnderGateway(const Cell& c) const;
    void EchoBlink(CraftPlayer& p);
    std::optional<Cell> EchoBlinkSpot(const CraftPlayer& p);

    // Weather
    void TickWeather(float dt);
    void StrikeLightning();
    void LightningAt(const Vec3& at);
    void BreakHeart(CraftPlayer* by, const Cell& c);
    int _lightningNight = 0, _stormDay = 0;
    float _lightningIn = 0.0f;
};

}
