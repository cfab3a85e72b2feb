#pragma once

#include <set>

#include "games/scp/bot/Bot.h"

namespace Zuvo::Games::Scp
{

/// Where to look for fuses: what the team has covered, and what is left. Facilities and the store are searched cell by cell, the
/// stairwell landing by landing, other sites by the spots where things may lie.
class BotSearch
{
public:
    explicit BotSearch(Bot& bot) : _bot(bot) {}

    /// In each step.
    void Remember();
    /// Where nobody has looked yet.
    std::optional<Vec3> Unexplored();
    /// Whether the present search has nothing left to find.
    bool IsDone() const { return _covered.contains(_target); }

private:
    static constexpr double SpotsEvery = 0.25, ForgetAfter = 30.0;    ///< Seconds.

    void Visit(const Vec3& feet);
    void SeeSpots(const Vec3& feet);
    bool IsSeen(const Vec3& spot, const Vec3& feet) const;
    bool BySpots() const;
    std::span<const int> FuseSpots() const;

    std::optional<Vec3> UnexploredCell(bool rooms);
    std::optional<Vec3> UnexploredLanding();
    std::optional<Vec3> UnexploredSpot();
    bool StatueGame() const { return _bot.Game() == AnomalyKind::Sculpture || _bot.Game() == AnomalyKind::Mimic; }
    float Lean(int cell) const;
    Vec3 TeamMiddle() const;

    Bot& _bot;
    std::set<int> _covered;    ///< Cells, landings or spots.
    int _target = -1;          ///< One of them: where the present search leads.
    bool _isThorough = false;    ///< Looks behind everything, once every cell has been visited.
    double _lookAt = 0.0;      ///< The next time for spots.
    double _forgotAt = 0.0;
};

}
