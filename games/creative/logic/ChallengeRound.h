#pragma once

#include <array>
#include <string_view>

#include "games/creative/logic/ChallengePhase.h"

namespace Zuvo::Games::Creative::Logic
{

/// The clock of a building challenge. It waits for the first player for ever; times are seconds of whichever clock its caller uses.
class ChallengeRound
{
public:
    static constexpr double LobbySeconds = 20.0;           ///< From the first arrival on.
    static constexpr double FullRoomLobbySeconds = 3.0;    ///< At most this once nobody else can come.
    static constexpr double BuildSeconds = 360.0;
    static constexpr double FastBuildSeconds = 120.0;      ///< For tests.
    static constexpr double ShowcaseSeconds = 20.0;
    static constexpr int MinBlocksToCount = 5;

    static constexpr std::array<std::string_view, 6> Themes = {"lantern_tower", "haunted_gate", "pumpkin_patch",
                                                               "lighthouse",    "ghost_ship",   "cozy_cabin"};
    /// The same on every machine.
    static std::string_view ThemeFor(std::string_view sessionId);
    /// Somebody who placed that many has taken part.
    static bool Counts(int blocksPlaced) { return blocksPlaced >= MinBlocksToCount; }

    explicit ChallengeRound(double buildSeconds) : _buildSeconds(buildSeconds) {}

    ChallengePhase Phase() const { return _phase; }
    /// 0 while nobody has come.
    double PhaseEndsAt() const { return _phaseEndsAt; }
    double BuildStartedAt() const { return _buildStartedAt; }
    bool CanBuild() const { return _phase == ChallengePhase::Building; }

    /// `players` are there now, this one included.
    void PlayerArrived(double now, int players, int capacity);
    /// True when a phase has ended: one at a time.
    bool Tick(double now);

private:
    double _buildSeconds;
    ChallengePhase _phase = ChallengePhase::Lobby;
    double _phaseEndsAt = 0.0;
    double _buildStartedAt = 0.0;
};

}
