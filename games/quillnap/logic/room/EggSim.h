#pragma once

#include <cstdint>
#include <limits>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "games/quillnap/logic/economy/Economy.h"
#include "games/quillnap/logic/economy/EggRolls.h"
#include "games/quillnap/logic/economy/Shops.h"
#include "games/quillnap/logic/events/RiftRules.h"
#include "games/quillnap/logic/events/Sling.h"
#include "games/quillnap/logic/map/DimensionLayout.h"
#include "games/quillnap/logic/map/Sight.h"
#include "games/quillnap/logic/map/ValleyLayout.h"
#include "games/quillnap/logic/room/RoomState.h"
#include "platform/logic/Flat.h"
#include "platform/logic/SimRandom.h"

namespace Zuvo::Games::Quillnap::Logic
{

namespace Flat = Platform::Logic::Flat;
using Platform::Logic::SimRandom;

/// One room of the egg game: eight farms, the valley, the dimension, and every rule of both. The room server adds players,
/// writes where they stand, steps the room ten times a second, passes their requests to the actions below, and reads
/// `Events`. No clock, no I/O: the same seed and the same calls give the same room, bit for bit.
///
/// Each section is a feature with a source file of its own, `EggSim<Feature>.cpp`; its state stands in `RoomState.h`. An
/// action answers the first of its conditions that fails, in the order of its source, and then has changed nothing.
class EggSim : public RoomState
{
public:
    // Metres on the ground. Requests travel while people walk, so each reach is tested with slack.
    static constexpr float ReachSlack = 0.5f;
    static constexpr float GrabReach = 2.2f;
    static constexpr float SnatchReach = 1.8f;
    static constexpr float TheftReach = 1.8f;
    static constexpr float LockReach = 2.5f;
    static constexpr float RebirthReach = 6.0f;
    static constexpr float CrystalSweepMax = 8.0f;  ///< a longer step picks nothing up on its way
    static constexpr float FastSweepMax = 20.0f;    ///< the same for a boosted one

    // Seconds
    static constexpr double RefillMinSeconds = 20.0, RefillMaxSeconds = 40.0;  ///< of a nest that was robbed
    static constexpr double RareFirstSeconds = 150.0, RareEverySeconds = 300.0;
    static constexpr double FarmCarrySeconds = 90.0;    ///< then a stolen egg flies home
    static constexpr double LagWindow = 0.6;            ///< a thief may reach where the victim was this long ago
    static constexpr double SnatchWaitMax = 0.5;        ///< and longer by what the request waited, up to this
    static constexpr double SnatchImmuneSeconds = 3.0;  ///< or an egg would change hands all the time
    static constexpr double SnatchBlockSeconds = 1.0;   ///< for the robbed
    static constexpr double PortalSnatchGrace = 1.5;    ///< out of a portal, until the player can see who waits there
    static constexpr double BoostLead = 0.2;            ///< how far a request may be ahead of the room's last step

    explicit EggSim(uint64_t seed, const ValleyLayout& layout = ValleyLayout::Current());
    EggSim(const EggSim&) = delete;  // plots point at players
    EggSim& operator=(const EggSim&) = delete;

    const uint64_t Seed;
    const ValleyLayout& Layout;
    const DimensionLayout& Dimension;
    const PropSight Sight;

    /// On by dt seconds, to the server's time. The first step starts the room's clock and may have a dt of 0. After a pause the
    /// room catches up: each event that was due meanwhile takes place, and ends if its time has passed.
    void Step(double now, float dt, double utcNow);

    // Roster: players come, get their farms, leave
    /// The player with this id if already here. Plot -1 takes the first free one; null when there is none or it is taken.
    /// Without a farm the player waits on a fresh one until `AttachFarm`.
    SimPlayer* AddPlayer(const std::string& userId, int plot, std::optional<FarmState> farm, bool isBot, bool isPerson,
                         double utcNow);
    void AttachFarm(SimPlayer& p, FarmState farm);
    void BeginReload(SimPlayer& p) { p.Loading = true; }
    bool RemovePlayer(std::string_view userId);
    SimPlayer* Find(std::string_view userId);
    const SimPlayer* Find(std::string_view userId) const { return const_cast<EggSim*>(this)->Find(userId); }
    /// Whether eggs may change hands between this player's farm and others: both sides of a theft must be saved.
    static bool Tradable(const SimPlayer* p) { return p && !p->Unsaved && !p->Away; }
    /// Brought to the current version and mended where a save and its upgrades disagree.
    static FarmState Normalized(FarmState farm);
    int KeptWaitsCount() const { return static_cast<int>(_keptWaits.size()); }

    // Players
    /// A move that the room orders: the client holds still until it knows.
    void MoveBody(SimPlayer& p, const Vec3& to, float yaw, double hold);
    /// The highest biome of the valley that any player has opened.
    int BestOpen() const;
    /// Whether a bot has to leave something to people.
    bool GivesWay(const SimPlayer& p) const { return p.IsBot && PeopleHere > 0; }

    // Nests
    ActionResult Grab(SimPlayer& p, int nest);

    // Carry: eggs on their way home, and who takes them from whom
    /// `extraLag`: seconds that the request waited; its target has moved on meanwhile.
    ActionResult Snatch(SimPlayer& thief, SimPlayer& victim, double extraLag = 0.0);
    ActionResult TakeEgg(SimPlayer& thief, int plot, int slot);
    void DropCarry(SimPlayer& p);
    /// The lowest incubator that can take an egg, or -1.
    int FreeSlot(const SimPlayer& p) const;

    // Guards: locks, traps, and what the guardians ask of the room
    ActionResult Lock(SimPlayer& p);
    ActionResult PlaceTrap(SimPlayer& p);
    bool LockedAgainst(int plot, const SimPlayer& p) const;
    SimPlayer* QuarryOf(const GuardianBrain& guardian);
    int TrapUnder(const Vec3& p) const;
    void SpringTrap(GuardianBrain& guardian, int trap);
    void Catch(GuardianBrain& guardian, SimPlayer& p);
    void ChaseOver(const GuardianBrain& guardian);

    // Hatching
    ActionResult Hatch(SimPlayer& p, int slot);
    ActionResult FeedFrog(SimPlayer& p);
    ActionResult OpenChest(SimPlayer& p);
    /// Whom the frog watches.
    const SimPlayer* FrogLooksAt() const;
    /// The UTC second at which an incubation ends that starts now.
    int64_t ReadyAt(double seconds) const;
    double RoomTimeOf(int64_t readyUtc) const { return Now + (static_cast<double>(readyUtc) - UtcNow); }

    // Farm: pets and upgrades
    ActionResult Equip(SimPlayer& p, int petId, bool on);
    ActionResult EquipBest(SimPlayer& p);
    ActionResult Sell(SimPlayer& p, int petId);
    ActionResult Fuse(SimPlayer& p, int petId);
    ActionResult Buy(SimPlayer& p, BuyItem item);
    ActionResult Rebirth(SimPlayer& p);

    // Mounts, and the short sprint that everybody has
    /// Pet id 0 rides the first mount.
    ActionResult Mount(SimPlayer& p, bool up, int petId = 0);
    /// Asked for at a time, which reaches the room later: a boost starts when it was asked for, within a quarter second.
    ActionResult Boost(SimPlayer& p, double requestTime, double now);
    ActionResult Boost(SimPlayer& p, double requestTime) { return Boost(p, requestTime, Now); }

    // Race
    ActionResult StartRace(SimPlayer& p);
    ActionResult JoinRace(SimPlayer& p);
    bool CanFinishRace(const SimPlayer& p) const;

    // Rift and Mech: the two bosses
    RiftBoss NextBoss() const { return _nextBoss.value_or(BossRules::Of(Rift.Number + 1)); }
    /// The open arena in this biome with the room that guardians leave around it.
    std::optional<RiftArena> ArenaKeepOut(int biome) const;
    bool InRiftArena(const SimPlayer& p) const;
    /// Rewards that wait for a player whose farm is loading.
    struct HeldSum
    {
        int Amount = 0;
        int Count = 0;
    };
    HeldSum HeldRiftPay(std::string_view userId) const;  ///< tokens
    HeldSum HeldMechPay(std::string_view userId) const;  ///< samples

    // Sling
    /// Hint: the target that the phone aimed at, or negative. `now`: its estimate of the server's time.
    ActionResult Fire(SimPlayer& p, int hint, double now);
    ActionResult Fire(SimPlayer& p, int hint) { return Fire(p, hint, Now); }

    // Raid, and the vault with the blaster
    ActionResult OpenVault(SimPlayer& p);

    // BossShop, with altar and shrine
    ActionResult Offer(SimPlayer& p, int petA, int petB, int petC);
    ActionResult BossBuy(SimPlayer& p, BossItem item);
    ActionResult UseLuminous(SimPlayer& p, int slot);
    ActionResult UseCharm(SimPlayer& p);
    ActionResult FuseShrine(SimPlayer& p);

    // Lab, with the experiment shop and boosters
    ActionResult LabOffer(SimPlayer& p, int slotA, int slotB, int slotC);
    ActionResult ExperimentBuy(SimPlayer& p, ExperimentItem item);
    ActionResult UseBooster(SimPlayer& p, BoosterKind kind);
    /// One an hour.
    bool Experiment001InStock() const { return ExperimentShop::StockHour(UtcNow) != _soldHour; }

    // Blooms: crystals and butterflies
    ActionResult CatchButterfly(SimPlayer& p, int hint);
    ActionResult ShrineTrade(SimPlayer& p);
    ActionResult UseEssence(SimPlayer& p, int petId);
    int CrystalsLeft() const;
    bool BloomOn() const { return BloomUntil > 0.0 && Now < BloomUntil; }
    bool ButterfliesOn() const { return ButterfliesUntil > 0.0 && Now < ButterfliesUntil; }
    int ButterfliesLeft() const;
    Vec3 ButterflyAt(const Butterfly& b) const { return b.PositionAt(Now - ButterfliesFrom); }

    // Stars
    ActionResult UseStar(SimPlayer& p, int petId);

    // Forest, with its lute
    ActionResult PlayLute(SimPlayer& p);

    // Train
    ActionResult Board(SimPlayer& p, bool on);
    double TrainOrigin() const { return RoomStart + TrainShift; }
    double TrainElapsed() const { return Started ? Now - TrainOrigin() : 0.0; }

    // Heads and Pumpkins: the dimension's dangers and its candy
    ActionResult BuyTicket(SimPlayer& p);
    ActionResult PumpkinBuy(SimPlayer& p);
    int HeadsAlive() const;
    bool PumpkinsOn() const { return PumpkinsUntil > 0.0 && Now < PumpkinsUntil; }
    int PumpkinsLeft() const;
    int PumpkinsOf(std::string_view userId) const;

    // Debug: tests and trials force an event now. No request of a player gets here.
    bool DebugRiftNow(std::optional<RiftBoss> boss = {});
    void DebugNextBoss(RiftBoss boss) { _nextBoss = boss; }
    void DebugHillForm(Logic::HillForm form);
    /// With its warning, or at once.
    bool DebugRaidNow(bool warn);
    bool DebugButterfliesNow();
    bool DebugStarsNow();
    bool DebugPumpkinsNow();
    void DebugBloodMoon(bool on);
    /// Brings the train and the asker together; not while others would miss it.
    ActionResult DebugTrainNow(SimPlayer& asker);
    ActionResult DebugToSides(SimPlayer& asker);

private:
    void Emit(SimEventKind kind, SimEvent event = {});

    // One stream for each feature: a new draw in one never shifts another. The number belongs to the stream for ever; 4 and 22
    // place the guardians, 16 is not used.
    static uint64_t Mix(uint64_t seed, uint64_t stream);
    SimRandom Stream(uint64_t number) const { return SimRandom(Mix(Seed, number)); }
    SimRandom _nestRng = Stream(1);    ///< nest eggs and refills of biomes 0 to 7
    SimRandom _rareRng = Stream(2);    ///< the rare egg
    SimRandom _hatchRng = Stream(3);   ///< size and ordinary mutation
    SimRandom _infestRng = Stream(5);  ///< parasites of biomes 0 to 7
    SimRandom _bloomRng = Stream(6);
    SimRandom _specialRng = Stream(7);  ///< special mutations
    SimRandom _monsterRng = Stream(8);  ///< the frog's chests
    SimRandom _hillRng = Stream(9);     ///< nests of the hill
    SimRandom _riftRng = Stream(10);    ///< rift eggs
    SimRandom _labRng = Stream(11);     ///< lab eggs
    SimRandom _raidRng = Stream(12);
    SimRandom _mechRng = Stream(13);
    SimRandom _extinctRng = Stream(14);  ///< skeletal hatches
    SimRandom _shopRng = Stream(15);     ///< extinction eggs
    SimRandom _forestRng = Stream(17);   ///< nests of the forest
    SimRandom _butterflyRng = Stream(18);
    SimRandom _starRng = Stream(19);
    SimRandom _mushroomRng = Stream(20);
    SimRandom _dimensionRng = Stream(21);  ///< nests of the dimension
    SimRandom _headRng = Stream(23);
    SimRandom _pumpkinRng = Stream(24);
    SimRandom _spectralRng = Stream(25);  ///< spectral hatches
    SimRandom _zombieRng = Stream(26);    ///< zombified hatches
    SimRandom _giantRng = Stream(27);     ///< the giant pumpkin's eggs

    void StartClock(double now);
    void StepHill();

    // Roster
    struct HeldPay
    {
        int Tokens = 0;
        double Share = 0.0;  ///< of all damage
        int Biome = -1;
        bool Mech = false;
        int Samples = 0;
        bool Divine = false;
    };
    void CancelCarriesFrom(const SimPlayer& owner);
    void KeepWaits(const SimPlayer& p);
    void GiveBackWaits(SimPlayer& p);
    void PayHeld(SimPlayer& p);
    void CountPeople();
    std::map<std::string, std::vector<HeldPay>, std::less<>> _heldPay;
    std::map<std::string, KeptWaits, std::less<>> _keptWaits;

    // Players
    void StepPlayer(SimPlayer& p, double seconds);
    void StepTraining(SimPlayer& p, double seconds);
    void RunDown(SimPlayer& p, double seconds);
    void PassGates(SimPlayer& p);
    void BloomTree(SimPlayer& p);
    void PlaceDueEggs(SimPlayer& p);
    static bool InReach(const Vec3& a, const Vec3& b, float reach) { return Flat::DistanceXZ(a, b) <= reach + ReachSlack; }
    static bool AtHome(const SimPlayer& p) { return ValleyLayout::PlotAt(p.Position) == p.Plot; }
    bool PersonNear(const Vec3& at, float range) const;
    /// Where a player's last step began, unless it was a jump of more than max metres.
    Vec3 SweptFrom(const SimPlayer& p, float max) const;
    /// How long a step may be to pick things up on its way: a boosted player makes longer ones.
    float SweepFor(const SimPlayer& p, float normal) const;

    // Nests
    SimRandom& NestRng(int biome);
    SimRandom& InfestRng(int biome);
    void LayEgg(NestState& nest, bool night);
    void RefillNests();
    void PlaceRareEgg();
    void PutIn(NestState& nest, const CarriedEgg& egg);
    NestState* NearestEmptyNest(const NestState& nest);
    void ReturnToNest(CarriedEgg egg);

    // Carry
    void TakeInHand(SimPlayer& p, CarriedEgg egg);
    void Deposit(SimPlayer& p);
    bool ReachedLately(const Vec3& from, const SimPlayer& victim, int nearFarmOf, double extraLag) const;
    void FlyHomeOverdue();
    void HomeAgain(SimPlayer& carrier, SimEventKind kind);
    void ReturnToSlot(SimPlayer& owner, const CarriedEgg& egg);

    // Hatching
    struct LabEgg
    {
        const Logic::Species& Species;
        bool ByPity;  ///< the counter was full
        bool Topped;  ///< this egg filled it
    };
    static int FarthestBiome(const FarmState& farm);
    static int Poorer(int biomeA, int biomeB);
    void MakeEgg(SimPlayer& p, int slot, const Species& species, EggKind kind, int biome);
    const Species& MakeRiftEgg(SimPlayer& p, int slot, int biome);
    LabEgg MakeLabEgg(SimPlayer& p, int slot, int biome);
    void TellPityTop(const SimPlayer& p);
    void PlaceChompy(SimPlayer& p, int slot);
    void PlaceOwed(SimPlayer& p, int slot);
    std::optional<int> GiveSpecies(SimPlayer& p, const Species& species);
    std::optional<double> Discover(FarmState& farm, const PetRecord& pet);
    HatchRoll RollHatch(const EggRecord& egg, bool sakura, double luck);

    // Farm
    static void FillPen(FarmState& farm);
    static void RemovePet(FarmState& farm, int id);
    ActionResult BuySakura(SimPlayer& p);

    // Mounts
    struct BoostAnswer
    {
        ActionResult Result;
        double Start = 0.0;
    };
    ActionResult MountUp(SimPlayer& p, int petId);
    ActionResult Dismount(SimPlayer& p);
    void Unseat(SimPlayer& p, UnseatCause cause, bool lockout);
    static SimEvent RideEvent(const SimPlayer& p);
    void UnseatInArena();
    BoostAnswer BoostRefusal(const SimPlayer& p, double requestTime, double now) const;
    bool EndBoost(SimPlayer& p);

    // Race
    struct FinishCrossing
    {
        Logic::Racer* Racer;
        float Fraction;  ///< of the step at which the line was crossed
        double At;
    };
    ActionResult MayRace(const SimPlayer& p) const;
    void EnterRace(SimPlayer& p);
    void RacerOut(Racer& racer, RaceOut why);
    SimPlayer* StillRacing(Racer& racer);
    void StepRace();
    void BeginRace();
    void RunRace();
    void JudgeRacer(SimPlayer& p, Racer& racer);
    void TakePads(SimPlayer& p, const Vec3& from);
    void FinishInOrder();
    void Finish(SimPlayer& p, Racer& racer, double crossedAt);
    void EndRace();
    std::vector<FinishCrossing> _crossings;

    // Rift
    void StepRift();
    int RiftBiome() const;
    bool StartRift();
    void EmitRift(SimEventKind kind, int level, double amount = 0.0);
    void Rise();
    void BeginFight();
    void StepFight();
    bool FightsInArena(const SimPlayer& p) const;
    SimPlayer* NearestInArena();
    SimPlayer* Quarry();
    void Strike(const Telegraph& telegraph);
    void StrikeDown(SimPlayer& p, const Telegraph& telegraph, double stunSeconds, float knockMetres);
    void FailRift();
    void CloseRift(RiftStage stage);
    void TellRiftOver(SimEventKind kind, int paid);
    void WinRift();
    void PayOrHold(SimPlayer& p, const HeldPay& pay);
    void PayRift(SimPlayer& p, const HeldPay& pay);
    void GiveRiftEgg(SimPlayer& p);
    void PlaceRiftEgg(SimPlayer& p, int slot);
    HeldSum HeldPayOf(std::string_view userId, bool mech) const;
    std::optional<RiftBoss> _nextBoss;  ///< chosen by a test

    // Mech
    void StepMech(const SimPlayer* quarry);
    void Barrage(const SimPlayer* quarry);
    void RocketStrike(const Telegraph& rocket);
    void Beam(const SimPlayer* quarry);
    void BeamStrike(const Telegraph& beam, double from, double to);
    void PayMech(SimPlayer& p, const HeldPay& pay);
    void GiveMilestone(SimPlayer& p, int milestone);
    void GiveDivine(SimPlayer& p);
    void GiveGift(SimPlayer& p, const Species& species, SimEvent event, SimEventKind kind);
    void GiveLabEgg(SimPlayer& p);
    void PlaceLabEgg(SimPlayer& p, int slot);
    std::vector<const SimPlayer*> _barrage;

    // Sling
    struct SlingHit
    {
        int Target;  ///< its place in `_targets`
        double Damage;
    };
    void BuildTargets(const SimPlayer& p, bool arena);
    void AimAt(int main, double damage, bool splash);
    void WelcomeFighter(const SimPlayer& p);
    double Dealt(const SlingTarget& target, double damage) const;
    bool Hit(SimPlayer& p, const SlingTarget& target, double damage);
    void AdvancePhase();
    std::vector<SlingTarget> _targets;
    std::vector<SlingHit> _hits;  ///< of one shot, the aimed one first

    // Raid
    void StepRaid(float dt);
    void WarnRaid(double at);
    void LaunchDrones();
    void EndRaid();
    void StepDrone(Drone& drone, float dt);
    void Zap(const Drone& drone);
    void DroneDown(SimPlayer& p, Drone& drone);
    std::vector<int> _peopleOpen, _othersOpen;

    // Vault
    void PickUpLostParts();
    void OpenCrate(SimPlayer& p, int crate);

    // BossShop and Lab
    static bool TakeOne(int& counter);
    int64_t _soldHour = std::numeric_limits<int64_t>::min();

    // Blooms
    void StepBloom();
    void StartBloom(double at);
    void EndBloom();
    void PickUpCrystals();
    void StepButterflies();
    void StartButterflies(double at, int dawn);
    void EndButterflies();
    Butterfly* ButterflyFor(const SimPlayer& p, int hint);

    // Stars
    void StepStars();
    void PlanStars(double nightStart);
    void TellStars(double nightStart);
    void PickUpStars();
    int PeopleOpen() const;

    // Forest
    void StepWisps();
    void FollowWisp(SimPlayer& p);
    void PickUpLute();

    // Mushrooms
    void StepMushrooms();
    bool MayStartMushrooms(const SimPlayer& p) const;
    void StartMushrooms(SimPlayer& p);
    void ShowRound(double lead);
    void MushroomStep(SimPlayer& p, const Vec3& at);
    void LoseMushrooms(SimPlayer& p, int wrong);
    void WinMushrooms(SimPlayer& p);

    // Portals
    struct ForcedMoon
    {
        bool On;
        int Cycle;  ///< it lapses with this day
    };
    void StepDimension(float dt);
    void CountDimension();
    void StepPortals();
    void PassPortal(SimPlayer& p);
    void StepBloodMoon();
    int DimensionOpenFor() const;
    bool OtherPeopleHere(std::string_view userId) const;
    std::optional<ForcedMoon> _forcedMoon;

    // Train
    void StepTrain();
    void TrainBoundary(int i);
    void FreeSeat(int seat);
    void LeaveTrain(SimPlayer& p);
    void SetDown(SimPlayer& p, int station, bool refund);
    int SetDownAll(int station);

    // Heads
    void StepHeads(float dt);
    void StepHead(PumpkinHead& head, int open, float dt);
    void SpawnHead(PumpkinHead& head, int open);
    void StepAmble(PumpkinHead& head, float dt);
    bool RoamsDimension(const SimPlayer& p) const;
    SimPlayer* HeadQuarry(const PumpkinHead& head);
    Vec3 LandingFor(const PumpkinHead& head, const Vec3& target) const;
    void LandHead(PumpkinHead& head);
    void HeadDown(SimPlayer& p, PumpkinHead& head);
    const DimensionSight _dimensionSight;
    std::vector<Vec3> _dimBodies;  ///< where players stand in the dimension

    // Pumpkins
    void GiveCandy(SimPlayer& p, int amount, CandySource source, int species, const Vec3& point, int biome);
    bool HasCandy(const SimPlayer& p, int price, int item);
    void StepPumpkins();
    void StartPumpkins(double at, int number);
    void EndPumpkins();
    void PickUpPumpkins();
    void PickUpMemories();
    void GiveEchoEgg(SimPlayer& p);
    int _pumpkinRound = -1;
};

}
