#pragma once

#include <memory>
#include <unordered_map>

#include "engine/net/NetCall.h"
#include "engine/net/NetList.h"
#include "engine/net/NetVar.h"
#include "games/gloamforge/blocks/IslandBlocks.h"
#include "games/gloamforge/logic/stage/CraftStartGate.h"
#include "games/gloamforge/logic/stage/shared/Bodies.h"
#include "games/gloamforge/logic/stage/shared/CraftReach.h"
#include "games/gloamforge/logic/stage/shared/EyeThrow.h"
#include "games/gloamforge/logic/stage/shared/Placing.h"
#include "games/gloamforge/logic/stage/sky/CraftWeather.h"
#include "games/gloamforge/session/CraftNet.h"
#include "games/gloamforge/session/EditGuesses.h"
#include "games/gloamforge/session/IslandTransfer.h"
#include "games/gloamforge/session/PlayerRequest.h"
#include "games/gloamforge/session/StageTally.h"
#include "platform/net/GameRunner.h"
#include "platform/net/session/FixedStep.h"
#include "platform/net/session/Roster.h"
#include "platform/net/session/WorldSlot.h"

namespace Zuvo::Games::Gloamforge::Logic
{
class CraftStage;
struct ServerStage;
}

namespace Zuvo::Games::Gloamforge
{

using namespace Platform;

class CraftAgent;

/// An island that a phone has built, and its hash.
struct BuiltWorld
{
    std::shared_ptr<Logic::StageWorld> Gen;
    uint64_t Hash = 0;
};

/// How the island looks now, for whoever draws it.
struct StageLook
{
    Logic::ClockReading Clock;
    float Darkness = 0.0f;        ///< Less than the clock's on an island that was just won.
    float Fog = 0.0f;
    int Night = 1;
    float BeaconFill = 0.0f;
    bool BeaconLit = false;
};

/// One stage as it is played together. The server runs the rules, ten steps a second, and tells what players can see of them; each
/// phone builds the same island from the stage's number, and here is what it is told.
///
/// The file of that name is the server's session, CraftRunnerRequests.cpp answers players, CraftRunnerTelling.cpp tells them, and
/// CraftRunnerClient.cpp is the phone's side.
class CraftRunner final : public GameRunner
{
public:
    static constexpr std::string_view PlayerTemplate = "Zuvo/Prefabs/Crafter";
    static constexpr float SimStep = 0.1f;
    static constexpr std::chrono::seconds BuildMostSeconds{45};

    /// The session of a world's present scene, or none. A world that runs its frame is the current one.
    static CraftRunner* In(const World& world) { return WorldSlot<CraftRunner>::In(world); }
    static CraftRunner* Instance() { return In(World::Current()); }

    // Written by the server. The order is part of the protocol
    NetVar<CraftStateNet> State{*this, "State"};
    NetList<BlockEditNet> Edits{*this, "Edits"};    ///< Each cell that ever changed, as it is now, in the order of their first changes.
    NetList<MobNet> Mobs{*this, "Mobs"};            ///< In the order of their appearance.

    // Everywhere
    /// The scene's blocks. None on a server without a scene of its own.
    IslandBlocks* Island() const { return _island.Get(); }
    /// None until it is known.
    const Logic::StageSpec* Spec() const { return _spec ? &*_spec : nullptr; }
    const std::vector<CraftAgent*>& Agents() const { return _here; }
    /// The agent of the player at this device, or none.
    CraftAgent* LocalAgent() const;
    /// Seconds since the start; they stand still once the stage is over.
    float Elapsed() const;
    Logic::ClockReading Clock() const;

    // On clients
    Event<const StageEventNet&> EventReceived;
    Event<const LaunchNet&> ArrowReceived;
    const StageLook& Look() const { return _look; }
    /// What the player here has changed and the server not yet confirmed.
    EditGuesses Guesses;
    /// A bot plays here.
    bool Piloted = false;

    // On the server, for CraftAgent
    /// None before the session begins.
    Logic::CraftStage* Sim() const { return _sim.get(); }
    void ServerAnswer(CraftAgent& agent, const PlayerRequest& request);
    void ServerJumped(const CraftAgent& agent);
    void ServerWorldReady(const CraftAgent& agent, float builtSeconds, float meshedSeconds, bool serversIsland, uint64_t islandHash);

    // Player objects come and go
    void Add(CraftAgent& agent) { _here.push_back(&agent); }
    void Remove(CraftAgent& agent) { std::erase(_here, &agent); }

    // GameRunner
    std::string GameId() const override;
    Task<> ServerLoad(const SessionAssignment& assignment) override;
    void ServerBegin(const SessionAssignment& assignment) override;
    bool ServerAcceptsNewPlayers() const override;
    void ServerPlayerJoined(const PlayerIdentity& player) override;
    void ServerPlayerDisconnected(const PlayerIdentity& player) override;
    void ServerPlayerLeft(const PlayerIdentity& player) override;
    Platform::Logic::CheatFlags SupportedCheats() const override { return Platform::Logic::CheatRules::All; }
    void ServerCheatGod(const PlayerIdentity& player, bool on) override;
    bool ServerCheatItems(const PlayerIdentity& player) override;
    bool ServerCheatFinish(const PlayerIdentity& player) override;
    bool ClientWorldReady() const override { return IsServer() || _worldReady; }
    std::unique_ptr<IBotPilot> CreateBotPilot() override;

    void Created() override;
    void Spawned() override;
    void Update() override;
    void LateUpdate() override;

private:
    // The session
    void StartWhenReady();
    void Step();
    void WritePose(const CraftAgent& agent, bool active, float seconds);
    void OnServerEdit(const Logic::Cell& cell, Logic::Block now);

    // Requests
    Logic::ActionResult Act(CraftAgent& agent, const PlayerRequest& request);
    void Debug(CraftAgent& agent, uint8_t what);
    void DebugListener(const CraftAgent& agent);
    std::optional<Vec3> RoomNear(const Vec3& feet) const;
    /// After anything out of turn: whoever asked sees what came of it together with the answer.
    void Flush();

    // Telling
    void TellEvents();
    void Tell(const Logic::CraftEvent& event);
    void TellLaunch(int projectile);
    void Affect(CraftAgent& agent, const Logic::CraftEvent& event);
    std::optional<Logic::MobKind> KindOf(int mob) const;
    void Mirror();
    void Mirror(CraftAgent& agent, const Logic::CraftPlayer& player);
    void SyncMobs();
    void ReportWhenOver();

    // The island's way to a phone
    void OnWorldRequest(uint64_t theirHash, bool plain);
    void OnWorldPart(uint16_t part, uint16_t parts, const WorldCodec::Bytes& data) { _arriving.Take(part, parts, data, InWorld().Time()); }
    static Task<> BringIsland(Ref<CraftRunner> runner);
    static Task<bool> FetchIsland(Ref<CraftRunner> runner, BuiltWorld own);
    void ApplyEdits();
    void UpdateLook(float dt);

    void OnEvent(const StageEventNet& event) { EventReceived.Raise(event); }
    void OnArrow(const LaunchNet& launch) { ArrowReceived.Raise(launch); }

    ClientCall<StageEventNet> EventRpc{*this, "EventRpc", &CraftRunner::OnEvent};
    ClientCall<LaunchNet> ArrowRpc{*this, "ArrowRpc", &CraftRunner::OnArrow};
    ServerCall<uint64_t, bool> WorldRequestRpc{*this, "WorldRequestRpc", &CraftRunner::OnWorldRequest, {.FromAnyone = true}};
    ClientCall<uint16_t, uint16_t, WorldCodec::Bytes> WorldPartRpc{*this, "WorldPartRpc", &CraftRunner::OnWorldPart, {.How = Delivery::Bulk}};

    Ref<IslandBlocks> _island;
    std::optional<Logic::StageSpec> _spec;
    std::vector<CraftAgent*> _here;

    // The server
    int _capacity = 4;
    std::optional<Logic::CraftStartGate> _start;
    std::shared_ptr<Logic::ServerStage> _made;
    std::shared_ptr<Logic::CraftStage> _sim;
    Roster<CraftAgent> _agents;
    std::unordered_map<int, int> _editIndex;            ///< A cell's place in `Edits`, by its index in the grid.
    Subscription _edited;
    FixedStep _steps{SimStep};    ///< Phones count the same seconds, so none is left out.
    double _startedAt = 0.0;
    size_t _eventsTold = 0;
    bool _reported = false;
    bool _debugged = false;    ///< Somebody has used a debug command.
    StageTally _tally;
    IslandCopies _copies;

    // The phone
    IslandParts _arriving;
    bool _worldReady = false;
    bool _hasServersIsland = false;
    uint64_t _islandHash = 0;
    std::optional<float> _endedAt;
    StageLook _look;
    float _victoryLight = 0.0f;
    Subscription _editsChanged;
};

}
