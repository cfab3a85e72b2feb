#pragma once

#include <array>

#include "games/gloamforge/controls/PlayerView.h"
#include "games/gloamforge/session/CraftNet.h"

namespace Zuvo::Games::Gloamforge
{

/// Fireballs and orbs on their way, so that the hand knows when one can be struck. They fly straight on until news comes.
class FlyingThreats
{
public:
    void Follow(CraftRunner& runner);

    struct InReach
    {
        bool Fireball = false, Orb = false;
    };
    InReach Before(const PlayerView& view);

private:
    static constexpr double ForgottenAfter = 8.0;

    struct Threat
    {
        LaunchNet Launch;
        double Since = -ForgottenAfter;
    };
    void OnLaunch(const LaunchNet& launch, double now);
    void Forget(uint16_t id);

    std::array<Threat, 8> _threats;
    std::array<Subscription, 2> _listening;
};

}
