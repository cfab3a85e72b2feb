#pragma once

#include <array>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/Event.h"
#include "games/survival/logic/camp/Campfire.h"
#include "games/survival/logic/camp/Farming.h"
#include "games/survival/logic/creatures/ZombieStrength.h"
#include "games/survival/logic/forest/PondPlan.h"
#include "games/survival/logic/forest/ResourceField.h"
#include "games/survival/logic/items/Crafting.h"
#include "games/survival/logic/items/GroundField.h"
#include "games/survival/logic/items/Peddler.h"
#include "games/survival/logic/items/Ranged.h"
#include "games/survival/logic/mission/MissionState.h"
#include "games/survival/logic/mission/Outcomes.h"
#include "games/survival/logic/mission/Survivor.h"
#include "games/survival/logic/sky/FogController.h"
#include "games/survival/logic/sky/MissionClock.h"

namespace Zuvo::Games::Survival::Logic
{

/// One session in the forest: the rescue, a camp's nights or the tutorial, as `Config` has it. The server adds survivors, steps
/// the mission ten times a second, turns requests into actions, moves the creatures, and tells its players of `Events`. No
/// clock and no I/O: the same seed and calls give the same mission.
///
/// Each section is a feature with a source file of its own. An action answers the first of its conditions that fails, in the
/// order of its source, and then has changed nothing: it asks first whether the survivor can act, then for its target, then for
/// the fog wall, last for materials. How near a survivor has to be is the server's question.
class SurvivalMission : public CampProgress, public MissionTotals
{
public:
    static constexpr float MedkitHeal = 60, BandageHeal = 30;
    static constexpr float BarricadeRepair = 50;    ///< of one log
    static constexpr float CoatFactor = 0.75f;      ///< of damage in a fur coat
    static constexpr int GemsPerSession = 15;       ///< for each survivor at most
    static constexpr int ShrineChestGems = 5, RaidGems = 2, ScoutGems = 3;
    static constexpr float WipeSeconds = 5;        ///< with everybody down until all is lost
    static constexpr float OutagePatience = 25;    ///< seconds that a gust waits for a crisis to end

    /// The seed is the map's: it places waters and dens, as it placed `nodes` and `ground`. A camp goes on from its save.
    SurvivalMission(SurvivalConfig config, std::span<const NodeSpec> nodes, std::span<const Vec3> barricadeSockets,
                    uint64_t seed, const CampSave* camp = nullptr, std::vector<GroundSpot> ground = {});
    SurvivalMission(const SurvivalMission&) = delete;    // its parts read its configuration
    SurvivalMission& operator=(const SurvivalMission&) = delete;

    /// Raised while an action or a step runs, in the order in which things happen.
    Event<MissionEvent> Events;

    SurvivalConfig Config;
    SimRandom Random;    ///< The server draws from it too.
    MissionClock Clock;
    FogController Fog;
    Campfire Fire;
    CampStock Stock;
    RadioObjective Radio;
    ResourceField Resources;
    GroundField Ground;
    std::vector<BarricadeSocket> Sockets;
    std::vector<Trap> Traps;
    std::map<int, Survivor> Survivors;    ///< by id; one stays where it is until it leaves
    std::vector<ScoutDen> Dens;
    std::array<Scout, ScoutPlan::Count> Scouts;
    std::vector<PondSpec> Ponds;
    std::array<FarmPlot, Farming::Plots> Plots = Farming::NewPlots();
    int PlotsVersion = 0;    ///< rises when players would see a change
    WeatherKind Weather = WeatherKind::Clear;

    MissionOutcome Outcome = MissionOutcome::Running;
    DefeatReason Defeat = DefeatReason::None;
    bool Started = false;
    std::optional<MissionCheckpoint> LastCheckpoint;

    // Roster
    /// The survivor with that user id if there is one: it reconnects, or comes back as it left.
    Survivor& AddSurvivor(const std::string& userId, ClassKit kit, bool bot);
    void RemoveSurvivor(int id);
    Survivor* FindByUser(std::string_view userId);
    int TeamSize() const { return static_cast<int>(Survivors.size()); }
    static void CountDeed(Survivor& s, Deed deed, int n);
    /// Whoever is idle earns nothing.
    void MarkActive(Survivor& s, float dt);
    std::vector<SurvivorResult> Results() const;

    // Step and end
    void Tick(float dt, int zombiesAlive);
    void Finish(MissionOutcome outcome, DefeatReason reason);
    /// The last player left.
    void Abandon() { Finish(MissionOutcome::Defeat, DefeatReason::Abandoned); }
    void CompleteTutorial() { Finish(MissionOutcome::Victory, DefeatReason::None); }
    /// The next step sees dusk.
    void EndDayNow();

    // What is true now
    const ClockReading& Now() const { return _lastReading; }
    float Darkness() const { return MissionClock::Darkness(_lastReading, Config); }
    int FireLevel() const { return Fire.Level; }
    bool PeddlerHere() const { return Config.Peddler && Peddler::IsHere(_lastReading); }
    bool RaidTonight() const;
    /// Strength of zombies that come now.
    ZombieStrength ZombieStrengthNow() const;
    /// Zombies that make a night's crisis.
    int HordePeak() const;
    int RescuedCount() const;
    bool HasDen(int scout) const { return DenOf(scout) != nullptr; }
    bool DenBeyondWall(int scout) const;
    bool BeyondWall(const Vec3& p) const;
    const PondSpec* PondById(int id) const;

    // Gathering
    ActionResult Harvest(Survivor& s, int nodeId);
    ActionResult PickUp(Survivor& s, int groundId);
    ActionResult Drop(Survivor& s, ItemId item, const Vec3& position);

    // The fire and the store
    /// Burns all fuel and cooks all raw food that the survivor has.
    ActionResult FeedFire(Survivor& s);
    /// Logs up to the count; for any other item all coal and fuel there is.
    ActionResult BurnFromStock(Survivor& s, ItemId item, int count);
    void HealByFire(Survivor& s, float distance, float dt);
    /// Scrap made of all junk that the survivor has.
    int Grind(Survivor& s);
    /// Items stored. A hungry survivor then eats.
    int Deposit(Survivor& s);

    // The workbench and the peddler
    CraftResult Craft(Survivor& s, RecipeId recipe);
    ActionResult UpgradeBench(Survivor& s);
    ActionResult Trade(Survivor& s, int offerId, const Vec3& feet);

    // Building
    CraftResult BuildBarricade(Survivor& s, int socketId);
    ActionResult RepairBarricade(Survivor& s, int socketId);
    void DamageBarricade(int socketId, float amount);
    CraftResult BuildBed(Survivor& s, int bed);
    ActionResult PlaceTrap(Survivor& s, const Vec3& position);

    // The garden
    CraftResult BuildPlot(Survivor& s, int plot);
    /// Harvests, waters or plants, whichever the plot needs.
    TendResult Tend(Survivor& s, int plot, const Vec3& feet, ItemStack& harvest);

    // Fishing
    /// Casts, or pulls. `edge`: metres from the shore; `lag`: seconds that the request was under way.
    FishOutcome Fish(Survivor& s, int pond, float edge, float lag, const Vec3& feet, ItemStack& caught);
    void StopFishing(Survivor& s) { s.Line.reset(); }

    // Bodies
    ActionResult Eat(Survivor& s, ItemId item);
    ActionResult UseMedkit(Survivor& s) { return UseMeds(s, ItemId::Medkit, MedkitHeal); }
    ActionResult UseBandage(Survivor& s) { return UseMeds(s, ItemId::Bandage, BandageHeal); }
    ActionResult Revive(Survivor& reviver, Survivor& target, float dt);
    void DamageSurvivor(Survivor& s, float amount);

    // The radio
    ActionResult InstallRadioPart(Survivor& s, float dt);
    ActionResult Transmit(Survivor& s, float dt);

    // The lost scouts
    ActionResult UnlockDen(Survivor& s, int scout);
    /// A second call lets go.
    ActionResult Escort(Survivor& s, int scout);
    void StopEscort(int scout);
    void ScoutReachedCamp(int scout);

    // Hunting and fighting
    ShotResult Shoot(Survivor& s, ItemId weapon, float keepChance);
    void ArrowLanded(Survivor& s, bool hit, bool killed);
    /// `guards` and `carriesKey` as the animal's spawn has them.
    void AnimalKilled(AnimalKind kind, const Vec3& at, int guards, bool carriesKey, int byId);
    void RarezirureKilled(const Vec3& at, int byId);
    void RaidRepelled();

    /// From now on, whatever the plan says.
    void ForceWeather(WeatherKind weather);

    // The camp's save
    CampSave ExportCamp();
    MissionCheckpoint CreateCheckpoint() const;

private:
    // Steps
    void OnPhaseChanged(const ClockReading& now);
    void SetWeather(WeatherKind weather);
    void WaterAll();
    void OnDawn(int cycle);
    void OnNewDay(int cycle);
    void BurnFire(const ClockReading& now, float dt);
    void RunOutages();
    void CapFogDuringCrisis();
    void TickLine(Survivor& s);
    void GrowPlots(float dt);
    void CheckEnd(float dt, const ClockReading& now);

    // Things on the ground
    void LitterGround(bool all, std::span<const int> skip, bool start);
    bool StillLying(size_t spot) const;
    void LayKeepsakes();
    ActionResult OpenChest(Survivor& s, ResourceNode& node);
    ActionResult FellTree(Survivor& s, ResourceNode& node);
    ActionResult PickUpSack(Survivor& s, const GroundItem& sack);
    /// Into the inventory, and what doesn't fit at the survivor's feet.
    void Give(Survivor& s, const ItemStack& stack, const Vec3& feet);

    /// Items burned: the largest fire takes no more than fits.
    int Burn(Survivor& s, const ItemStack& fuel, float& fed, int& levelUps);
    void AfterFeeding(Survivor& s, float fed, int levelUps);
    ActionResult UseMeds(Survivor& s, ItemId item, float heal);
    void AwardGems(int amount, GemReason why);
    void PutToBed(Scout& scout, int by);
    const ScoutDen* DenOf(int scout) const;
    BarricadeSocket* SocketById(int id);

    // The camp's save
    void RestoreCamp(const CampSave& save);
    void KeepKit(const Survivor& s);

    int _nextSurvivorId = 1;
    int _nextTrapId = 1;
    ClockReading _lastReading;    ///< of the last step
    int _hordeAlive = 0;          ///< as the last step was told
    float _wipeTimer = 0;         ///< seconds with everybody down
    bool _fireWasOut = false;     ///< and nobody has lit it since
    uint64_t _weatherSeed;
    std::optional<WeatherKind> _forcedWeather;
    std::vector<bool> _firedOutages;         ///< by place in the schedule
    std::vector<GroundSpot> _groundSpots;    ///< where things lie at the start ...
    std::vector<int> _spotIds;               ///< ... and the ground item last laid there, or 0
    std::array<bool, ScoutPlan::Count> _keyDropped{};
    std::map<int, Survivor> _departed;    ///< those who left, as they were then
    std::vector<CampKit> _kits;           ///< of a camp, least recently kept first
};

}
