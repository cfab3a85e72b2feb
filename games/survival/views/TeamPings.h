#pragma once

#include <vector>

#include "base/Event.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/views/ForestView.h"

namespace Zuvo::Games::Survival
{

/// What somebody of the team points at, for a moment.
class TeamPings final : public ForestView
{
public:
    TeamPings(SurvivalRunner& runner, Object& root);

    void Show(const Moment& now) override;

private:
    void Add(const Vec3& place, PingKind kind);

    struct Ping
    {
        Ref<Object> Shown;
        float Left;    ///< Seconds.
    };

    Object& _root;
    Subscription _pinged;
    std::vector<Ping> _pings;
};

}
