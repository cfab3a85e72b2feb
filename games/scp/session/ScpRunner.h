#pragma once

#include <map>

#include "engine/net/NetCall.h"
#include "engine/net/NetList.h"
#include "engine/net/NetVar.h"
#include "games/scp/session/ScpMirror.h"
#include "games/scp/session/SiteNet.h"
#include "games/scp/site/SiteSolid.h"
#include "platform/net/GameRunner.h"
#include "platform/net/session/FixedStep.h"
#include "platform/net/session/Roster.h"
#include "platform/net/session/WorldSlot.h"

namespace Zuvo::Games::Scp
{

class ScpAgent;

/// One session of any of the anomaly games. On the server it plays the match and tells what happens in it. On clients it builds the
/// same site and answers what pictures, HUD and bots ask.
///
/// ScpRunner.cpp is the server, ScpRunnerClient.cpp what clients make of it.
class ScpRunner final : public Platform::GameRunner
{
public:
    static constexpr std::string_view PlayerTemplate = "Zuvo/Prefabs/ScpPlayer";
    static constexpr float SimStep = 0.1f;
    static constexpr double StartAfterFirst = 6.0;    ///< Seconds. Longer, nobody waits for those who are late.
    static constexpr double ActiveSeconds = 3.0;      ///< How long an input counts as being there.

    /// The session of a world, or none.
    static ScpRunner* In(const World& world) { return Platform::WorldSlot<ScpRunner>::In(world); }
    static ScpRunner* Instance() { return In(World::Current()); }

    // Written by the server. The order is part of the protocol
    NetVar<SiteStateNet> State{*this, "State"};
    NetList<AnomalyNet> Anomalies{*this, "Anomalies"};
    NetList<ItemNet> Items{*this, "Items"};
    NetList<DoorState> Doors{*this, "Doors"};                  ///< By id, as `Acid`, `Cameras` and `Teslas`.
    NetList<uint16_t> Fires{*this, "Fires"};                   ///< Burning tiles.
    NetList<AcidNet> Acid{*this, "Acid"};
    NetList<CameraNet> Cameras{*this, "Cameras"};
    NetList<TeslaNet> Teslas{*this, "Teslas"};
    NetList<uint16_t> Leds{*this, "Leds"};                     ///< Landings with a light on them.
    NetList<uint16_t> Smashed{*this, "Smashed"};               ///< Cells of the cabinet maze without bulbs.
    NetList<uint32_t> Chalk{*this, "Chalk"};                   ///< Read them by `ChalkNet`.
    NetList<uint8_t> Fog{*this, "Fog"};                        ///< By cell, in the jar's game only.
    NetList<FlareNet> Flares{*this, "Flares"};
    NetList<uint16_t> BrokenMirrors{*this, "BrokenMirrors"};

    ClientCall<SiteEventNet> EventRpc{*this, "EventRpc", &ScpRunner::OnEvent};

    // What clients hear
    Event<const SiteEventNet&> EventReceived;
    /// The site stands: `Map` and all the rest can be asked from now on.
    Event<> SiteBuilt;

    // What everybody may ask
    const ScpGame& Game() const { return *_game; }
    /// None before the site is built, as with the next three. Clients' maps follow the match: the maze's way out, smashed bulbs.
    const SiteMap* Map() const { return _map; }
    const SiteSpec* Spec() const { return _map ? &_map->Spec : nullptr; }
    SitePath* Paths() const { return _paths; }
    SiteSolid* Solid() const { return _solid.Get(); }
    /// Everybody in the session, in the order in which they came.
    const std::vector<ScpAgent*>& Players() const { return _players; }

    double Now() const { return ServerTime(); }
    /// Seconds of play; stands still at 0 before the start, and at the end.
    float Elapsed() const;
    /// Lights and time, as they are now.
    SiteClockReading Clock() const;
    DoorState DoorStateOf(int id) const;
    bool DoorOpen(int id) const;
    /// 0..1
    float FogAt(const Vec3& point) const;
    bool MirrorBroken(int id) const;

    // Server
    /// The match itself; none on clients.
    SiteMatch* Sim() const { return _sim.get(); }
    /// Whether a player hears back when all went well, or only of a refusal.
    enum class Answer
    {
        Always,
        Refusals
    };
    using Action = std::function<SiteResult(SiteMatch&, const std::string& userId)>;
    /// What a player asks to do. Everybody sees the outcome at once, without waiting for the next step.
    void ServerAct(ScpAgent& agent, Answer answer, const Action& action);

    // GameRunner
    std::string GameId() const override { return std::string(_game->Id); }
    bool Hosts(std::string_view gameId) const override { return ScpGames::Find(gameId) != nullptr; }
    void ServerBegin(const Platform::SessionAssignment& assignment) override;
    bool ServerAcceptsNewPlayers() const override;
    void ServerPlayerJoined(const Platform::PlayerIdentity& player) override;
    void ServerPlayerDisconnected(const Platform::PlayerIdentity&) override {}
    void ServerPlayerLeft(const Platform::PlayerIdentity& player) override;
    bool ClientWorldReady() const override { return _map != nullptr; }
    Platform::Logic::CheatFlags SupportedCheats() const override;
    void ServerCheatGod(const Platform::PlayerIdentity& player, bool on) override;
    bool ServerCheatItems(const Platform::PlayerIdentity& player) override;
    bool ServerCheatFinish(const Platform::PlayerIdentity& player) override;

    void Created() override;
    void Spawned() override;
    void Update() override;

private:
    friend class ScpAgent;    // enters itself into the players

    // Server
    void Publish();
    float FacingAt(const Vec3& spawn) const;
    void StartWhenReady();
    void Step();
    void Tell(const SiteEvent& event);
    void Act(const SiteEvent& event, ScpAgent* who);
    void Report();

    // Client
    void BuildClientSite();
    void FollowState();
    void DarkenSmashed();
    void OnEvent(const SiteEventNet& event) { EventReceived.Raise(event); }
    void UseSite(const SiteMap& map, SitePath& paths);

    const ScpGame* _game = &ScpGames::All.front();
    const SiteMap* _map = nullptr;
    SitePath* _paths = nullptr;
    Ref<SiteSolid> _solid;
    std::vector<ScpAgent*> _players;

    // Server
    std::unique_ptr<SiteMatch> _sim;
    std::optional<ScpMirror> _mirror;
    Platform::Logic::LobbyGate _gate;
    int _capacity = 4;
    Platform::Roster<ScpAgent> _agents;
    Platform::FixedStep _steps{SimStep};             ///< Clients count the same seconds, so none is left out.
    std::optional<double> _firstJoinAt;    ///< By the world's clock.
    double _startedAt = 0.0;
    bool _reported = false;
    std::map<SiteEventKind, int> _counts;

    // Client
    std::unique_ptr<SiteMap> _ownMap;
    std::unique_ptr<SitePath> _ownPaths;
    std::optional<float> _endedAt;
};

}
