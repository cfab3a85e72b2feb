#pragma once

#include <memory>
#include <optional>

#include "engine/net/NetCall.h"
#include "engine/net/NetList.h"
#include "engine/net/NetVar.h"
#include "games/scp/logic/site/SiteClock.h"
#include "games/scp/logic/site/SiteMap.h"
#include "games/scp/session/ScpRequest.h"
#include "games/scp/session/SiteNet.h"
#include "platform/net/GameRunner.h"

namespace Zuvo::Games::Scp::Logic
{
class SiteMatch;
class SitePath;
}

namespace Zuvo::Games::Scp
{

class ScpAgent;
class ScpRoom;
class SiteSolid;

/// One session of any of the anomaly games. The server plays the match in a `ScpRoom` and writes what players can know of it into the
/// values below. Clients build the same site, and answer what pictures, HUD and bots ask.
///
/// ScpRunner.cpp is the server's side, ScpRunnerClient.cpp the client's.
class ScpRunner final : public Platform::GameRunner
{
public:
    static constexpr std::string_view Scene = "Scp";
    static constexpr std::string_view PlayerTemplate = "Zuvo/Prefabs/ScpPlayer";

    /// The session of a world, or none.
    static ScpRunner* In(const World& world);
    static ScpRunner* Instance();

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
    /// `Map`, `Spec`, `Paths` and `Solid` are none before the site is built. Clients' maps follow the match: the maze's way out, smashed
    /// bulbs.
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
    /// Whether a way may lead through: doors open by themselves, unless they are locked or held. The anomaly's own does when it
    /// breaks out.
    bool LeadsThrough(int door) const;
    /// Whether that player's open eyes rest on a place, as far as this device can tell: statues stay where somebody looks.
    bool IsWatching(const ScpAgent& player, const Vec3& place) const;
    /// The same, even if their eyes are closed for a moment.
    bool IsFacing(const ScpAgent& player, const Vec3& place) const;
    /// 0..1
    float FogAt(const Vec3& point) const;
    bool MirrorBroken(int id) const;

    // On the server
    /// The match at work; none on clients, and none before the session begins.
    SiteMatch* Sim() const;
    /// A player asks for something; `on` is for what can be switched.
    void ServerAnswer(ScpAgent& agent, ScpRequest request, bool on);

    ScpRunner();
    ~ScpRunner() override;

    // GameRunner
    std::string GameId() const override { return std::string(_game->Id); }
    bool Hosts(std::string_view gameId) const override { return ScpGames::Find(gameId) != nullptr; }
    void ServerBegin(const Platform::SessionAssignment& assignment) override;
    Platform::GameRoom* ServerRoom() const override;
    bool ClientWorldReady() const override { return _map != nullptr; }
    Platform::Logic::CheatFlags SupportedCheats() const override;

    void Created() override;
    void Spawned() override;

private:
    friend class ScpAgent;    // enters itself into the players
    friend class ScpRoom;

    void UseSite(const SiteMap& map, SitePath& paths);
    void BuildClientSite();
    void FollowState();
    void DarkenSmashed();
    void OnEvent(const SiteEventNet& event);

    const ScpGame* _game = &ScpGames::All.front();
    const SiteMap* _map = nullptr;
    SitePath* _paths = nullptr;
    Ref<SiteSolid> _solid;
    std::vector<ScpAgent*> _players;

    // The server
    std::unique_ptr<ScpRoom> _room;

    // The client
    std::unique_ptr<SiteMap> _ownMap;
    std::unique_ptr<SitePath> _ownPaths;
    std::optional<float> _endedAt;
};

}
