#include "games/gloamforge/controls/FlyingThreats.h"

#include <algorithm>

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

void FlyingThreats::Follow(CraftRunner& runner)
{
    _threats = {};
    _listening = {runner.ArrowReceived.Subscribe([this, &runner](const LaunchNet& launch) { OnLaunch(launch, runner.InWorld().Time()); }),
                  runner.EventReceived.Subscribe([this](const StageEventNet& event)
    {
        if (event.Kind == CraftEventKind::FireballReturned || event.Kind == CraftEventKind::FireballBurst || event.Kind == CraftEventKind::OrbBroken)
            Forget(event.Mob);
    })};
}

void FlyingThreats::OnLaunch(const LaunchNet& launch, double now)
{
    if (launch.Kind != ProjectileKind::Fireball && launch.Kind != ProjectileKind::Orb)
        return;
    Forget(launch.Id);    // it turns, or somebody has struck it back
    if (!launch.ByPlayer)
        *std::ranges::min_element(_threats, {}, &Threat::Since) = {launch, now};
}

void FlyingThreats::Forget(uint16_t id)
{
    for (Threat& threat : _threats)
        if (threat.Launch.Id == id)
            threat = {};
}

FlyingThreats::InReach FlyingThreats::Before(const PlayerView& view)
{
    InReach reach;
    const double now = view.Runner.InWorld().Time();
    for (const auto& [launch, since] : _threats)
    {
        bool& seen = launch.Kind == ProjectileKind::Orb ? reach.Orb : reach.Fireball;
        const auto age = static_cast<float>(now - since);
        if (!seen && now - since < ForgottenAfter)
            seen = CraftReach::FireballInReach(view.World, view.Eye, view.Yaw, launch.From + launch.Velocity * age, CraftReach::PhoneStrike);
    }
    return reach;
}

}
