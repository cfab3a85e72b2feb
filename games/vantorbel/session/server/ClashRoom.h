#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "engine/physics/Collider.h"
#include "games/vantorbel/logic/ClashMatch.h"
#include "games/vantorbel/world/BarrierNet.h"
#include "platform/net/GameRoom.h"
#include "platform/net/session/Roster.h"
#include "platform/records/SessionAssignment.h"

namespace Zuvo::Games::Vantorbel
{

class ClashAgent;
class ClashRunner;

/// The match as its server runs it: lobby, teams, bolts, barriers, the end. Each frame it tells the rules who stands where, and shows
/// the players through the runner what has become of it.
///
/// `ClashRoom.cpp` is that loop and who comes and goes, `ClashRoomWishes.cpp` judges what fighters ask for.
class ClashRoom final : public Platform::GameRoom
{
public:
    static constexpr double LobbySeconds = 45.0, LobbySecondsFast = 12.0;    ///< From the first arrival on.

    ClashRoom(ClashRunner& runner, const Platform::SessionAssignment& assignment);

    ClashRunner& Runner;
    ClashMatch Match;

    /// Each frame.
    void Tick() override;

    // Players
    bool HasSeat() const override;
    void PlayerJoined(const Platform::PlayerIdentity& player) override;
    void PlayerLeft(const Platform::PlayerIdentity& player) override;
    bool CanHear(std::string_view speaker, std::string_view listener) const override;
    void CheatGod(const Platform::PlayerIdentity& player, bool on) override;

    // Wishes of fighters. Builders and buyers hear what came of it
    void Fire(ClashAgent& shooter, const Vec3& direction);
    void Build(ClashAgent& builder);
    void Buy(ClashAgent& buyer, Upgrade u);

private:
    // The match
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
    bool LocksIn(const BarrierNet& spot) const;

    const ClashArena& _arena;
    Platform::Logic::LobbyGate _gate;
    int _capacity;
    Platform::Roster<ClashAgent> _fighters;
    double _lobbyEndsAt = 0.0;                  ///< 0 before anybody has come.
    bool _isOver = false;
    int _nextBarrier = 1;
    std::map<int, float> _barrierHp;            ///< By barrier.
    std::vector<RayHit> _hits;                  ///< What the bolt in flight has met.
};

}
