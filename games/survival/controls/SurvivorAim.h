#pragma once

#include "games/survival/session/SurvivorAgent.h"
#include "platform/core/TurnInput.h"

namespace Zuvo::Games::Survival
{

/// Turns the player towards what was tapped, and strikes or shoots as soon as the server sees it facing there too.
class SurvivorAim
{
public:
    void Begin(SurvivorAgent& me, std::shared_ptr<Platform::TurnInput> turn);

    // Each is asked with the way over the ground. Too soon after the last, nothing happens
    bool MayStrike() const { return Now() >= _strikeAt; }
    bool MayShoot() const { return Now() >= _shootAt; }
    void Strike(const Vec3& way) { Aim({Deed::Strike, ItemId::None}, way); }
    void Shoot(ItemId weapon, const Vec3& way) { Aim({Deed::Shoot, weapon}, way); }
    /// Only looks there.
    void Face(const Vec3& way) { Aim({Deed::Face, ItemId::None}, way); }
    /// The server says that there are none.
    void ShootWithoutArrows(ItemId weapon);

    /// Each frame.
    void Update();
    void Stop();

private:
    enum class Deed : uint8_t { Strike, Shoot, Face };
    struct Plan
    {
        Deed What;
        ItemId Weapon;
        bool IsClose = false;               ///< So near that the direction doesn't matter.
        double Since = 0;
        std::optional<double> DoneAt = {};    ///< Once it has happened.
    };

    double Now() const;
    void Aim(Plan plan, const Vec3& way);
    bool IsFacing(float facing) const;
    bool IsLinedUp() const;
    void Fire();

    Ref<SurvivorAgent> _me;
    std::shared_ptr<Platform::TurnInput> _turn;
    std::optional<Plan> _plan;
    double _strikeAt = 0, _shootAt = 0;     ///< The earliest next one.
};

}
