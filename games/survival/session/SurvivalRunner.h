#pragma once

#include <memory>
#include <vector>

#include "engine/net/NetList.h"
#include "engine/net/NetVar.h"
#include "games/survival/logic/mission/SurvivalConfig.h"
#include "games/survival/session/Feedback.h"
#include "games/survival/session/Notice.h"
#include "games/survival/session/SurvivalNetState.h"
#include "platform/net/GameRunner.h"

namespace Zuvo
{
class NavigationMesh;
}

namespace Zuvo::Games::Survival::Logic
{
struct CampSave;
}

namespace Zuvo::Games::Survival
{

class CampKeeper;
class SurvivalRoom;
class SurvivalWorldBuilder;
class SurvivorAgent;
class ZombieAgent;

/// One session in the forest, as everybody in it sees it. The server runs the mission in a `SurvivalRoom` and writes what players
/// can see of it into the values below; all build the same forest.
///
/// SurvivalRunnerWorld.cpp is the forest on both sides.
class SurvivalRunner final : public Platform::GameRunner
{
public:
    static constexpr std::string_view Scene = "SurvivalMap";
    static constexpr std::string_view PlayerTemplate = "Zuvo/Prefabs/SurvivorPlayer", ZombieTemplate = "Zuvo/Prefabs/Zombie";

    static constexpr float LobbyWait = 20;    ///< Seconds from the first player on, for those who are late.
    static constexpr uint8_t NoTutorial = 255;

    SurvivalRunner();
    ~SurvivalRunner() override;

    /// The session of a world, or none.
    static SurvivalRunner* In(const World& world);
    /// The one in the world whose frame is running.
    static SurvivalRunner* Instance();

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
    const SurvivalConfig& Config() const;
    /// Those that a mission begins with. `camp` is the one that it goes on with, or null.
    static SurvivalConfig RulesFor(bool tutorial, const Logic::CampSave* camp, bool fast);
    SurvivalWorldBuilder* Forest() const { return _forest.Get(); }
    NavigationMesh& WalkableGround() const;
    /// In the order in which they came.
    const std::vector<SurvivorAgent*>& Agents() const { return _agents; }
    const std::vector<ZombieAgent*>& Zombies() const { return _zombies; }
    SurvivorAgent* AgentBySurvivor(int survivorId) const;
    static bool IsIndoors(const Vec3& place);
    /// Until when a warning stands, on the world's clock, and where.
    double LightningUntil() const { return _lightningUntil; }
    const Vec3& LightningAt() const { return _lightningAt; }

    /// The mission itself, on its server; none on clients.
    SurvivalRoom* Room() const { return _room.get(); }

    // For its own objects, as they come and go
    void Enrol(SurvivorAgent& agent) { _agents.push_back(&agent); }
    void Enrol(ZombieAgent& zombie) { _zombies.push_back(&zombie); }
    void Forget(SurvivorAgent& agent) { std::erase(_agents, &agent); }
    void Forget(ZombieAgent& zombie) { std::erase(_zombies, &zombie); }

    // GameRunner
    std::string GameId() const override;
    Task<> ServerLoad(const Platform::SessionAssignment& assignment) override;
    void ServerBegin(const Platform::SessionAssignment& assignment) override;
    Platform::GameRoom* ServerRoom() const override;
    Platform::Logic::CheatFlags SupportedCheats() const override;
    bool ClientWorldReady() const override;

    void Created() override;
    void Spawned() override;

private:
    friend class SurvivalRoom;

    // The forest
    void FollowServer();
    void BuildForest();
    void ShowSolids();
    void Show(const NodeNetState& node);
    void Show(const BarricadeNetState& barricade);
    void Show(const ScoutNetState& scout);

    SurvivalConfig _config;
    Ref<SurvivalWorldBuilder> _forest;
    std::vector<SurvivorAgent*> _agents;
    std::vector<ZombieAgent*> _zombies;
    double _lightningUntil = -1;
    Vec3 _lightningAt = Zero;

    // The server
    std::unique_ptr<CampKeeper> _camp;    ///< Until the session begins.
    std::unique_ptr<SurvivalRoom> _room;
};

}
