#pragma once

#include "games/survival/session/ZombieAgent.h"
#include "games/survival/views/FigureModels.h"

namespace Zuvo::Games::Survival
{

/// How a zombie walks, strikes, groans and falls to dust. On the zombie's object.
class ZombieView final : public Component
{
public:
    /// It strikes.
    void Swing();
    /// It is dead, and shrinks into a puff of dust.
    void Crumble();

    void Started() override;
    void Update() override;

private:
    void Animate(float dt);

    Ref<ZombieAgent> _zombie;
    FigureModels::Figure _figure;
    Subscription _struck, _changed, _hurt;
    Vec3 _last = Zero;
    float _size = 1;
    float _swing = 0;         ///< Seconds left.
    float _jolt = 0;          ///< Seconds left of a blow that it took.
    float _crumble = -1;      ///< Seconds since it began; below 0 the zombie stands.
    double _nextGroan = 0;    ///< On the world's clock.
};

}
