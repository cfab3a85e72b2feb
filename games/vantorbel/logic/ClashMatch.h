#pragma once

#include <algorithm>
#include <array>
#include <deque>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "games/vantorbel/logic/ClashArena.h"
#include "games/vantorbel/logic/ClashRules.h"

namespace Zuvo::Games::Vantorbel::Logic
{

enum class HitResult : uint8_t
{
    Missed,
    Hit,
    Down,
    NoEffect,
    CoreHit,
    CoreDestroyed
};

struct ClashPlayer
{
    std::string Id;
    std::string PartyId;              ///< Empty for players who came alone.
    int Team = 0;
    int Order = 0;                    ///< Order of arrival, from 0 on.
    float Hp = ClashRules::PlayerHp;
    float Energy = 0.0f;
    bool Down = false;
    bool Invulnerable = false;        ///< A cheat.
    double RespawnAt = 0.0;
    double ProtectedUntil = 0.0;
    bool Out = false;                 ///< Down for good: their core has fallen.
    bool Present = true;              ///< Until they leave. Losing the connection is not leaving.
    double NextShotAt = 0.0;

    // For the results
    int Kills = 0;
    int Downs = 0;
    int CoreDamage = 0;
    int Captures = 0;
    int Built = 0;
    float ActiveSeconds = 0.0f;
};

struct ClashTeam
{
    float CoreHpNow = ClashRules::CoreHp;
    float CoreMax = ClashRules::CoreHp;
    int Barriers = 0;                 ///< Standing.
    double Capture = 0.0;             ///< Seconds alone in the well since it opened.
    double OverchargeUntil = 0.0;
    std::array<int, 3> Levels{};      ///< By upgrade.
};

/// What a step brought about. Downs by bolts are not among them: `HitPlayer` tells of those.
struct ClashEvent
{
    static constexpr std::string_view Down = "down";            ///< In the enemy's spawn.
    static constexpr std::string_view Respawn = "respawn";
    static constexpr std::string_view WellOpen = "well_open";
    static constexpr std::string_view WellClosed = "well_closed";
    static constexpr std::string_view Captured = "captured";
    static constexpr std::string_view Over = "over";

    std::string_view Kind;
    std::string Player;    ///< Empty when it is about a team or the well.
    int Team = 0;          ///< The player's, the one that captured or the winner; −1 without a winner.
};

/// One match of two teams, 0 and 1, each with a core to defend.
///
/// It knows rules, not places: the server finds out what a bolt hits and who stands where. Every call brings the session's time,
/// in seconds. Requests that can't be granted change nothing, and neither do unknown users.
class ClashMatch
{
public:
    /// The zone of a user who is present and on their feet.
    using ZoneOf = std::function<Zone(const std::string& userId)>;

    /// Fast matches are short, for tests.
    explicit ClashMatch(bool fast);

    ClashPhase Phase() const { return _phase; }
    double StartedAt() const { return _startedAt; }
    double EndsAt() const { return _endsAt; }
    bool WellOpen() const { return _wellOpen; }
    double WellChangesAt() const { return _wellChangesAt; }
    ClashOutcome Outcome() const { return _outcome; }
    ClashEnd EndReason() const { return _endReason; }
    /// −1 for none.
    int Winner() const;

    const ClashTeam& Team(int team) const { return _teams[team]; }
    bool CoreStanding(int team) const { return _teams[team].CoreHpNow > 0.0f; }
    int Level(int team, Upgrade u) const { return _teams[team].Levels[static_cast<int>(u)]; }
    float SpeedMultiplier(int team) const { return ClashRules::SpeedWith(Level(team, Upgrade::Boots)); }

    /// In the order of arrival, with those who left. They stay where they are in memory.
    const std::deque<ClashPlayer>& Players() const { return _players; }
    ClashPlayer* Get(std::string_view id);
    const ClashPlayer* Get(std::string_view id) const { return const_cast<ClashMatch*>(this)->Get(id); }
    int CountOn(int team, bool presentOnly) const;

    // Coming and going
    /// The player's team: the one they had or that of their party, while it has room, or else the other or the smaller one.
    int AddPlayer(const std::string& id, const std::string& partyId, int capacity);
    void SetPresent(std::string_view id, bool present);
    /// Before the start: the last to arrive change sides until the teams differ by one at most. Parties are only parted when
    /// nobody else is left to move. Returns who moved.
    std::vector<std::string> EvenTeams();
    void Start(double now);

    // Bolts: ask for the shot, then say what it hit
    bool TryShoot(std::string_view shooter, double now);
    HitResult HitPlayer(std::string_view shooter, std::string_view target, double now);
    HitResult HitCore(std::string_view shooter, int coreTeam, double now);
    /// What it does to a barrier of that team. Barriers themselves are the server's.
    float BarrierDamage(std::string_view shooter, int barrierTeam) const;

    // Barriers: `Built` books one that `CanBuild` allowed
    BuildResult CanBuild(std::string_view builder, float distanceToEnemyCore, bool inSpawn, bool blocked) const;
    void Built(std::string_view builder);
    void BarrierGone(int team);

    /// For the buyer's whole team. Also while down. Clients name the upgrade: an unknown one is refused.
    bool Buy(std::string_view buyer, Upgrade u);

    /// The `dt` seconds that end now.
    std::vector<ClashEvent> Tick(double now, float dt, const ZoneOf& zoneOf);

private:
    using Events = std::vector<ClashEvent>;

    static bool IsTeam(int team) { return team == 0 || team == 1; }
    static int SeatsPerTeam(int capacity) { return std::max(1, capacity / 2); }
    float DamageBonus(int team) const { return 1.0f + ClashRules::SparksBonus * static_cast<float>(Level(team, Upgrade::Sparks)); }
    int TeamFor(const std::string& partyId, int capacity) const;
    /// Somebody of the player's party is on the same team.
    bool HasFriendsBeside(const ClashPlayer& player) const;
    void KnockDown(ClashPlayer& player, double now);

    void StandIn(Zone zone, ClashPlayer& player, double now, float dt, Events& events);
    void TickWell(double now, float dt, const std::array<int, 2>& inWell, Events& events);
    void ChangeWell(bool open, double now);
    void Capture(int team, double now);
    void CheckEnd(double now, Events& events);
    bool IsBeaten(int team) const;
    void End(ClashOutcome outcome, ClashEnd reason, Events& events);

    const double _matchSeconds, _wellFirstOpen, _wellInterval;
    std::deque<ClashPlayer> _players;
    std::array<ClashTeam, 2> _teams;

    ClashPhase _phase = ClashPhase::Lobby;
    double _startedAt = 0.0, _endsAt = 0.0;
    bool _wellOpen = false;
    double _wellChangesAt = 0.0;
    ClashOutcome _outcome = ClashOutcome::None;
    ClashEnd _endReason = ClashEnd::None;
};

}
