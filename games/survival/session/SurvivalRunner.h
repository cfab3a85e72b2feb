#pragma once

#include <memory>
#include <vector>

#include "engine/net/NetList.h"
#include "engine/net/NetVar.h"
#include "games/survival/forest/SurvivalWorldBuilder.h"
#include "games/survival/logic/mission/SurvivalMission.h"
#include "games/survival/logic/mission/SurvivalTutorial.h"
#include "games/survival/session/Notice.h"
#include "games/survival/session/SurvivalNetState.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/net/GameRunner.h"
#include "platform/net/session/FixedStep.h"
#include "platform/net/session/Roster.h"
#include "platform/net/session/WorldSlot.h"

namespace Zuvo::Games::Survival
{

class CampKeeper;
class CultLife;
class Dangers;
class ForestLife;
class Horde;
class SurvivorAgent;
class ZombieAgent;

/// Something that zombies hear, for one step.
struct Noise
{
    Vec3 Position;
    float Radius;
};

/// One session in the forest. On the server it runs the mission: lobby, ten steps a second, and everything that lives there. On
/// clients it holds what all players see of it, and builds the same forest.
///
/// The file of that name is players and steps. SurvivalRunnerWorld.cpp is the forest on both sides, SurvivalRunnerPublication.cpp
/// what everybody sees, SurvivalRunnerEvents.cpp what players are told of, SurvivalRunnerEnd.cpp how it ends.
class SurvivalRunner final : public Platform::GameRunner
{
public:
    static constexpr std::string_view Scene = "SurvivalMap";
    static constexpr std::string_view PlayerTemplate = "Zuvo/Prefabs/SurvivorPlayer", ZombieTemplate = "Zuvo/Prefabs/Zombie";

    static constexpr float TickSeconds = 0.1f;
    static constexpr double MaxCatchUp = 1;    ///< Seconds. Nobody is torn to pieces while the server stood still.
    static constexpr float LobbyWait = 20;    ///< Seconds from the first player on, for those who are late.
    static constexpr uint8_t NoTutorial = 255;

    SurvivalRunner();
    ~SurvivalRunner() override;

    /// The session of a world, or none.
    static SurvivalRunner* In(const World& world) { return Platform::WorldSlot<SurvivalRunner>::In(world); }
    /// The one in the world whose frame is running.
    static SurvivalRunner* Instance() { return In(World::Current()); }

    // Written by the server. The order is part of the protocol
    NetVar<MissionNetState> Mission{*this, "Mission"};
    NetList<NodeNetState> Nodes{*this, "Nodes"};
    NetList<BarricadeNetState> Barricades{*this, "Barricades"};
    NetList<TrapNetState> Traps{*this, "Traps"};    ///< Those that are sprung stay.
    NetList<GroundNetState> Ground{*this, "Ground"};
    NetList<AnimalNetState> Animals{*this, "Animals"};
    NetList<ScoutNetState> ScoutStates{*this, "ScoutStates"};
    NetList<CultNetState> Cultists{*this, "Cultists"};
    NetList<OrbNetState> Orbs{*this, "Orbs"};
    NetList<PlotNetState> Plots{*this, "Plots"};
    NetVar<float> LobbyRemaining{*this, "LobbyRemaining", LobbyWait};    ///< Seconds; below 0 once the mission runs.
    NetVar<uint64_t> Seed{*this, "Seed"};
    NetVar<bool> FastMission{*this, "FastMission"};                      ///< Short days, for trying things out.
    NetVar<uint8_t> TutorialStep{*this, "TutorialStep", NoTutorial};
    NetVar<uint8_t> CampStart{*this, "CampStart"};                       ///< The first night of this evening; 0 outside of camps.
    NetVar<uint8_t> FireLevel{*this, "FireLevel", uint8_t(1)};
    NetVar<uint8_t> CampNights{*this, "CampNights"};
    NetVar<int16_t> CampCompletions{*this, "CampCompletions"};
    NetVar<FixedText<64>> CampOwnerName{*this, "CampOwnerName"};
    NetVar<uint8_t> PeopleHere{*this, "PeopleHere"};
    NetVar<WalkerNetState> Walker{*this, "Walker"};

    // What clients hear of it
    Notice<FeedbackKind, int> FeedbackRpc{*this, "FeedbackRpc"};
    Notice<Vec3, PingKind, int> PingRpc{*this, "PingRpc"};               ///< And who pings.
    Notice<Vec3, bool> LightningRpc{*this, "LightningRpc"};              ///< A warning first, then the strike.

    // Everywhere
    bool IsTutorial() const { return TutorialStep != NoTutorial; }
    bool IsCamp() const { return CampStart != 0; }
    /// The mission's rules; clients know all that they need of them.
    const SurvivalConfig& Config() const { return _sim ? _sim->Config : _config; }
    SurvivalWorldBuilder* Forest() const { return _forest.Get(); }
    /// In the order in which they came.
    const std::vector<SurvivorAgent*>& Agents() const { return _agents; }
    const std::vector<ZombieAgent*>& Zombies() const { return _zombies; }
    static bool IsIndoors(const Vec3& place);
    /// Until when a warning stands, on the world's clock, and where.
    double LightningUntil() const { return _lightningUntil; }
    const Vec3& LightningAt() const { return _lightningAt; }

    // On the server, once it has begun
    SurvivalMission& Sim() const { return *_sim; }
    NavigationMesh& WalkableGround() const { return *_forest->EnsureNavMesh(); }
    ForestLife* Life() const { return _life.get(); }
    CultLife* Cult() const { return _cult.get(); }
    Horde& Spawner() const { return *_horde; }
    SurvivorAgent* AgentBySurvivor(int survivorId) const;
    ZombieAgent* ZombieInReach(const Vec3& from, const Vec3& forward, float range, float& distance) const;
    /// Where something to work on is; none when there is no such thing now.
    std::optional<Vec3> TargetPosition(const InteractTarget& target) const;
    /// A creature's blow. False when its victim has fallen or got away.
    bool HurtSurvivor(int survivorId, const Vec3& from, float reach, float damage);
    /// Heard by the next zombies that think.
    void AddNoise(const Vec3& position, float radius) { _noises.push_back({position, radius}); }
    const std::vector<Noise>& CurrentNoises() const { return _noises; }
    void Tell(FeedbackKind kind, int value = 0) { FeedbackRpc.ToAll(kind, value); }
    void CountFreezing(float seconds) { _frozenSeconds += seconds; }

    // For its own objects, as they come and go
    void Enrol(SurvivorAgent& agent) { _agents.push_back(&agent); }
    void Enrol(ZombieAgent& zombie) { _zombies.push_back(&zombie); }
    void Forget(SurvivorAgent& agent) { std::erase(_agents, &agent); }
    void Forget(ZombieAgent& zombie) { std::erase(_zombies, &zombie); }

    // GameRunner
    std::string GameId() const override;
    Task<> ServerLoad(const Platform::SessionAssignment& assignment) override;
    void ServerBegin(const Platform::SessionAssignment& assignment) override;
    bool ServerAcceptsNewPlayers() const override;
    void ServerPlayerJoined(const Platform::PlayerIdentity& player) override;
    void ServerPlayerDisconnected(const Platform::PlayerIdentity& player) override;
    void ServerPlayerLeft(const Platform::PlayerIdentity& player) override;
    Task<> ServerBeforeClose() override;
    Platform::Logic::CheatFlags SupportedCheats() const override;
    void ServerCheatGod(const Platform::PlayerIdentity& player, bool on) override;
    bool ServerCheatItems(const Platform::PlayerIdentity& player) override;
    void ServerCheatUsed(const Platform::PlayerIdentity& player, Platform::Logic::CheatFlags kinds) override;
    bool ClientWorldReady() const override { return !_forest || _forest->IsBuilt(); }

    void Created() override;
    void Spawned() override;
    void Update() override;

private:
    // Players and steps
    /// The same on clients, from what the server has told them.
    static SurvivalConfig RulesFor(bool tutorial, const CampSave* camp, bool fast);
    uint64_t ChooseSeed(const std::string& sessionId);
    void CountPeople();
    void WaitInLobby();
    void Tick();

    // The forest, on both sides
    void FollowServer();
    void BuildForest();
    void ShowSolids();
    void Show(const NodeNetState& node);
    void Show(const BarricadeNetState& barricade);
    void Show(const ScoutNetState& scout);

    // What everybody sees
    void Publish();
    void PublishMission();
    void PublishNodes();
    void PublishBuildings();
    void PublishGround();
    void PublishPlots();

    void OnEvent(const MissionEvent& event);
    void SaveCamp(std::string why);

    // The end
    void FinishMission();
    void LogTotals() const;
    Platform::GameOutcome Results() const;

    SurvivalConfig _config;
    Ref<SurvivalWorldBuilder> _forest;
    std::vector<SurvivorAgent*> _agents;
    std::vector<ZombieAgent*> _zombies;
    double _lightningUntil = -1;
    Vec3 _lightningAt = Zero;

    // Server
    std::unique_ptr<CampKeeper> _camp;
    std::unique_ptr<SurvivalMission> _sim;
    std::unique_ptr<SurvivalTutorial> _tutorial;
    std::unique_ptr<ForestLife> _life;
    std::unique_ptr<CultLife> _cult;
    std::unique_ptr<Dangers> _dangers;
    std::unique_ptr<Horde> _horde;
    std::vector<Noise> _noises;
    Platform::Roster<SurvivorAgent> _players;
    Platform::Logic::LobbyGate _gate;
    int _capacity = 4;
    int _spawned = 0;                       ///< Survivors so far: the next one's place.
    std::optional<double> _firstJoin;       ///< By the world's clock, as the next.
    std::optional<double> _startedAt;
    Platform::FixedStep _steps{TickSeconds, MaxCatchUp};
    bool _finished = false;

    // As they were published last
    FogState _fogBefore = FogState::Clear;
    bool _peddlerWasHere = false;
    int _groundVersion = -1, _plotsVersion = -1;

    // For the log
    float _frozenSeconds = 0;
    int _weatherChanges = 0;
};

}
