#pragma once

#include <map>
#include <memory>

#include "engine/net/NetCall.h"
#include "engine/net/NetList.h"
#include "engine/net/NetVar.h"
#include "engine/physics/Collider.h"
#include "games/vantorbel/logic/ClashMatch.h"
#include "games/vantorbel/session/ClashAgent.h"
#include "games/vantorbel/world/BarrierNet.h"
#include "platform/net/GameRunner.h"
#include "platform/net/session/Roster.h"
#include "platform/net/session/WorldSlot.h"

namespace Zuvo::Games::Vantorbel
{

class ClashWorld;

/// One arena session. On the server it runs the match: lobby, teams, bolts, barriers, the end. On clients it holds what everybody
/// sees of it, and builds the same arena.
///
/// The file of that name is the match; ClashWishes.cpp judges what fighters ask for.
class ClashRunner final : public Platform::GameRunner
{
public:
    static constexpr std::string_view Scene = "CoreArena";
    static constexpr std::string_view PlayerTemplate = "Zuvo/Prefabs/Fighter";
    static constexpr double LobbySeconds = 45.0, LobbySecondsFast = 12.0;    ///< From the first arrival on.

    /// The session of the scene now loaded, or none.
    static ClashRunner* Instance() { return Platform::WorldSlot<ClashRunner>::Current(); }
    static ClashRunner* In(const World& world) { return Platform::WorldSlot<ClashRunner>::In(world); }

    // Written by the server. The order is part of the protocol
    NetList<BarrierNet> Barriers{*this, "Barriers"};
    NetVar<FixedText<64>> MapId{*this, "MapId"};
    NetVar<ClashPhase> Phase{*this, "Phase"};
    NetVar<double> PhaseEndsAt{*this, "PhaseEndsAt"};
    NetVar<float> CoreA{*this, "CoreA", ClashRules::CoreHp};
    NetVar<float> CoreB{*this, "CoreB", ClashRules::CoreHp};
    NetVar<float> CoreMaxA{*this, "CoreMaxA", ClashRules::CoreHp};
    NetVar<float> CoreMaxB{*this, "CoreMaxB", ClashRules::CoreHp};
    NetVar<bool> WellOpen{*this, "WellOpen"};
    NetVar<double> WellChangesAt{*this, "WellChangesAt"};
    NetVar<float> CaptureA{*this, "CaptureA"};            ///< Seconds alone in the well.
    NetVar<float> CaptureB{*this, "CaptureB"};
    NetVar<double> OverchargeA{*this, "OverchargeA"};     ///< Until then.
    NetVar<double> OverchargeB{*this, "OverchargeB"};
    NetVar<uint8_t> LevelsA{*this, "LevelsA"};            ///< The upgrades' levels: two bits, one and one.
    NetVar<uint8_t> LevelsB{*this, "LevelsB"};
    NetVar<ClashOutcome> Outcome{*this, "Outcome"};
    NetVar<ClashEnd> EndReason{*this, "EndReason"};

    ClientCall<Vec3, Vec3, uint8_t> BoltRpc{*this, "BoltRpc", &ClashRunner::OnBolt};

    // Everywhere
    /// Everybody in the arena, in the order of their spawn. They come and go by themselves.
    const std::vector<ClashAgent*>& Fighters() const { return _present; }
    void Enter(ClashAgent& fighter);
    void Exit(ClashAgent& fighter) { std::erase(_present, &fighter); }
    /// The graveyard while none is known.
    const ClashArena& Arena() const { return *_arena; }
    /// The arena as it stands in the scene; none before it is built.
    const ClashWorld* ArenaWorld() const { return _world.Get(); }
    /// What is left of the core, 0..1.
    float CoreFraction(int team) const;
    int LevelOf(int team, Upgrade u) const;
    /// How much faster the team is on foot.
    float SpeedFor(int team) const { return 1.0f + ClashRules::BootsBonus * static_cast<float>(LevelOf(team, Upgrade::Boots)); }
    bool IsOvercharged(int team) const { return ServerTime() < (team == 0 ? OverchargeA : OverchargeB); }

    // Wishes of fighters, on the server. Builders and buyers hear what came of it
    void ServerFire(ClashAgent& shooter, const Vec3& direction);
    void ServerBuild(ClashAgent& builder);
    void ServerBuy(ClashAgent& buyer, Upgrade u);
    /// The rules; none before the session has begun, and on clients.
    ClashMatch* Match() const { return _match.get(); }

    // GameRunner
    std::string GameId() const override;
    Task<> ServerLoad(const Platform::SessionAssignment& assignment) override;
    void ServerBegin(const Platform::SessionAssignment& assignment) override;
    bool ServerAcceptsNewPlayers() const override;
    void ServerPlayerJoined(const Platform::PlayerIdentity& player) override;
    void ServerPlayerDisconnected(const Platform::PlayerIdentity&) override {}
    void ServerPlayerLeft(const Platform::PlayerIdentity& player) override;
    Platform::Logic::CheatFlags SupportedCheats() const override;
    void ServerCheatGod(const Platform::PlayerIdentity& player, bool on) override;
    bool VoiceCanHear(const std::string& speaker, const std::string& listener) const override;
    bool ClientWorldReady() const override;

    void Created() override;
    void Spawned() override;
    void Update() override;
    void LateUpdate() override;

private:
    // The match, on the server
    void StepLobby(double now);
    bool IsLobbyReady(double now);
    void EvenTeams();
    void StepMatch(double now);
    void OnEvent(const ClashEvent& event);
    void ToSpawn(const ClashAgent& fighter) const;
    void Mirror();
    void FinishMatch(double now);

    // Wishes
    /// What the bolt does there. False when it flies on.
    bool Strike(const ClashAgent& shooter, const RayHit& hit, double now);
    void DamageBarrier(int id, int team, float damage);
    bool IsBlocked(const BarrierNet& spot) const;

    // Everywhere
    void UseArena(std::string_view mapId);
    void OnBolt(Vec3 from, Vec3 to, uint8_t team);
    void OnBarriers(const ListChange<BarrierNet>& change);

    const ClashArena* _arena = &ClashArenas::All().front();
    Ref<ClashWorld> _world;
    std::vector<ClashAgent*> _present;
    bool _barriersChanged = true;
    Subscription _listening;

    // Server
    std::unique_ptr<ClashMatch> _match;
    Platform::Logic::LobbyGate _gate;
    int _capacity = 8;
    Platform::Roster<ClashAgent> _fighters;
    double _lobbyEndsAt = 0.0;                  ///< 0 before anybody has come.
    bool _isOver = false;
    int _nextBarrier = 1;
    std::map<int, float> _barrierHp;            ///< By barrier.
    std::vector<RayHit> _hits;                  ///< What the bolt in flight has met.
};

}
