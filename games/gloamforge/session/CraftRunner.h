#pragma once

#include <memory>

#include "engine/net/NetCall.h"
#include "engine/net/NetList.h"
#include "engine/net/NetVar.h"
#include "games/gloamforge/blocks/IslandBlocks.h"
#include "games/gloamforge/logic/stage/shared/Bodies.h"
#include "games/gloamforge/logic/stage/shared/CraftReach.h"
#include "games/gloamforge/logic/stage/shared/EyeThrow.h"
#include "games/gloamforge/logic/stage/shared/Placing.h"
#include "games/gloamforge/logic/stage/sky/CraftWeather.h"
#include "games/gloamforge/session/CraftNet.h"
#include "games/gloamforge/session/EditGuesses.h"
#include "games/gloamforge/session/IslandTransfer.h"
#include "games/gloamforge/session/PlayerRequest.h"
#include "platform/net/GameRunner.h"

namespace Zuvo::Games::Gloamforge::Logic
{
class CraftStage;
struct ServerStage;
}

namespace Zuvo::Games::Gloamforge
{

class CraftAgent;
class CraftRoom;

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

/// One stage as it is played together. The server runs it in a `CraftRoom` and writes what players can see of it into the values
/// below; each phone builds the same island from the stage's number, and here is what it is told.
///
/// CraftRunner.cpp is the server's side, CraftRunnerClient.cpp the phone's.
class CraftRunner final : public Platform::GameRunner
{
public:
    static constexpr std::string_view Scene = "Gloamforge";
    static constexpr std::string_view PlayerTemplate = "Zuvo/Prefabs/Crafter";

    /// The session of a world's present scene, or none. A world that runs its frame is the current one.
    static CraftRunner* In(const World& world) { return dynamic_cast<CraftRunner*>(Platform::WorldSlot<GameRunner>::In(world)); }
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
    /// Somebody has put a torch there.
    bool IsLit(const Vec3& place) const;

    // On clients
    Event<const StageEventNet&> EventReceived;
    Event<const LaunchNet&> ArrowReceived;
    const StageLook& Look() const { return _look; }
    /// What the player here has changed and the server not yet confirmed.
    EditGuesses Guesses;
    /// A bot plays here.
    bool Piloted = false;

    // On the server, for CraftAgent
    void ServerAnswer(CraftAgent& agent, const PlayerRequest& request);
    void ServerJumped(const CraftAgent& agent);
    void ServerWorldReady(const CraftAgent& agent, float builtSeconds, float meshedSeconds, bool serversIsland, uint64_t islandHash);
    /// The rules at work; none on clients, and none before the session begins.
    Logic::CraftStage* Sim() const;

    CraftRunner();
    ~CraftRunner() override;

    // Player objects come and go
    void Add(CraftAgent& agent) { _here.push_back(&agent); }
    void Remove(CraftAgent& agent) { std::erase(_here, &agent); }

    // GameRunner
    std::string GameId() const override;
    Task<> ServerLoad(const Platform::SessionAssignment& assignment) override;
    void ServerBegin(const Platform::SessionAssignment& assignment) override;
    Platform::GameRoom* ServerRoom() const override;
    Platform::Logic::CheatFlags SupportedCheats() const override { return Platform::Logic::CheatRules::All; }
    bool ClientWorldReady() const override { return IsServer() || _worldReady; }
    std::unique_ptr<Platform::IBotPilot> CreateBotPilot() override;

    void Spawned() override;
    void LateUpdate() override;

private:
    friend class CraftRoom;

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
    std::shared_ptr<Logic::ServerStage> _made;    ///< Until the session begins.
    std::unique_ptr<CraftRoom> _room;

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
