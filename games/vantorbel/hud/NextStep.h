#pragma once

#include <string>

#include "games/vantorbel/session/ClashRunner.h"

namespace Zuvo::Platform
{
class App;
}

namespace Zuvo::Games::Vantorbel
{

/// The one thing that helps most right now, in a line with an arrow: energy first, then what it buys, the well while it's open,
/// otherwise the enemy's core, and once that fell the enemies themselves. Players nearer home hear of raiders, and where they stand. Those
/// who are nearly down, or turned from the enemy's core to see who hits them, hear who to fire back at; those who are down, when they're
/// back. Nobody has to guess.
class NextStep
{
public:
    static constexpr int NearlyDown = 3 * static_cast<int>(ClashRules::BoltDamage);    ///< Health.

    struct Line
    {
        std::string Text;    ///< Empty when there is nothing to say.
        bool IsDanger = false;
    };

    NextStep(const ClashRunner& session, const Platform::App& app, bool isTouch) : _session(session), _app(app), _isTouch(isTouch) {}

    /// A few times a second.
    Line Now(const ClashAgent& me);
    /// What the player did needs no more words.
    void Learn(ClashNote note);
    /// Somebody fires at the core of the player's team.
    bool IsCoreStruck() const;

private:
    void WatchCore(int team);
    bool IsToldOf(const ClashAgent& raider, const Vec3& at, const Vec3& ours, const Vec3& theirs) const;
    /// Has just been hit.
    bool IsHurt(const ClashAgent& me);
    std::string ToEnergy(const ClashAgent& me) const;
    Vec3 OwnShard(const ClashAgent& me) const;
    /// To get there and hold it for long enough.
    bool IsInTimeForWell(const ClashAgent& me) const;
    std::string ToWell(const ClashAgent& me) const;
    /// Nobody is told for long what they don't care for.
    std::string ToSpend(const ClashAgent& me, float passed);
    std::string ToRival(const ClashAgent& me) const;
    /// Of those who stand, the one nearest to that place; given a fighter, only of those who could hit them from where they are.
    const ClashAgent* RivalNear(const Vec3& place, int team, const ClashAgent* inSightOf = nullptr) const;
    /// Where the camera shows the place. Close to it, the way from the fighter's feet leads elsewhere.
    int SectorInView(const Vec3& at, const Vec3& place) const;
    std::string Lead(const char* key, const ClashAgent& me, const Vec3& to) const;

    const ClashRunner& _session;
    const Platform::App& _app;
    const bool _isTouch;

    bool _isCharged = false;    ///< Has had the energy for the first things once.
    float _buildFor = 12.0f, _buyFor = 12.0f;    ///< Seconds left for these lines.
    float _buyAgainFor = 0.0f;                   ///< The same, when the energy for a further upgrade is there.
    double _refreshedAt = 0.0;

    // The clock's seconds
    float _core = 1.0f;
    double _struckAt = -100.0, _raidSince = -100.0;
    int _hp = 0;
    double _hurtAt = -100.0;
};

}
