#pragma once

#include "games/vantorbel/logic/ArenaWays.h"
#include "games/vantorbel/session/ClashRunner.h"
#include "platform/net/BotPilot.h"

namespace Zuvo::Games::Vantorbel
{

/// Plays a match by one plan: gather energy, put up a barrier, buy sparks for the team, and then fight: for the well while it is
/// open, else for the enemy's core. It shoots whoever it sees nearby, and hunts whoever is left when the core has fallen. People get company
/// at a core: team mates who come along, and rivals who defend it.
class ClashBotPilot final : public Platform::IBotPilot
{
public:
    explicit ClashBotPilot(ClashRunner& session);

    void Tick(Platform::BotHands& hands, float dt) override;
    std::string Outcome() const override { return _outcome; }

private:
    ClashAgent* Me() const;
    /// A step of the plan. True when it takes this moment, and nothing after it may happen.
    bool Gather(const ClashAgent& me, Platform::BotHands& hands);
    bool Build(ClashAgent& me, Platform::BotHands& hands);
    Vec3 BarrierSpot(const ClashAgent& me) const;
    void Shop(ClashAgent& me);
    bool ShootSomebody(ClashAgent& me);
    /// Where to aim at them, and whether it's time to. People get a moment to see who comes, and a chance not to be hit.
    std::optional<Vec3> AimAt(const ClashAgent& me, const ClashAgent& target);
    bool Defend(ClashAgent& me, Platform::BotHands& hands);
    /// Somebody who attacks that team's core, and isn't a bot.
    const ClashAgent* PersonAtCore(int team) const;
    void Advance(ClashAgent& me, Platform::BotHands& hands);
    void Hunt(ClashAgent& me, Platform::BotHands& hands);
    void Chase(ClashAgent& me, const ClashAgent& prey, Platform::BotHands& hands);

    /// Nobody stays inside somebody else: people couldn't tell friend from foe.
    void StepAside(const ClashAgent& me, Platform::BotHands& hands) const;
    /// The direction to walk in. A bot that gets no further for a while tries it sideways: barriers are on no map.
    Vec3 Steer(const Vec3& from, const Vec3& to);
    /// Neither cover nor a barrier of its own team would stop the bolt.
    bool IsSeen(const ClashAgent& me, const Vec3& place) const;
    void FireAt(ClashAgent& me, const Vec3& point);
    void Conclude(const ClashAgent& me);

    ClashRunner& _session;
    const bool _isPassive;    ///< Only watches.
    std::string _outcome;
    double _now = 0.0;        ///< Seconds since the process began, as are all moments here.

    // The plan
    std::optional<double> _gatherUntil;
    std::optional<double> _buildAt;
    bool _built = false, _bought = false;
    double _nextShot = 0.0, _nextSiege = 0.0;    ///< At anything, and at a core.
    const ClashAgent* _target = nullptr;         ///< Only to be compared.
    Vec3 _targetWas{0.0f};
    double _seenAt = 0.0, _noticedAt = 0.0;      ///< The target, last and first.
    int _hp = 0;
    double _alertUntil = 0.0;
    float _coreLeft = 1.0f;                      ///< Of its own, when last seen.
    double _defendsUntil = 0.0;
    int _shots = 0;

    // On foot
    std::optional<ArenaWays> _ways;
    Vec3 _goal{0.0f}, _turn{0.0f};    ///< Where it wants to go, and where to walk first.
    double _planAt = 0.0;
    Vec3 _lastPosition{0.0f};
    double _progressAt = 0.0;
    double _sidestepUntil = 0.0;
    float _side = 1.0f;
};

}
