#pragma once

#include <list>

#include "engine/graphics/Renderer.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/session/SurvivorAgent.h"
#include "games/survival/views/ForestView.h"

namespace Zuvo::Games::Survival
{

/// Arrows and bolts on their way, and a ring around whoever the player's own weapon would hit now.
class ArrowsView final : public ForestView
{
public:
    static constexpr size_t Max = 16;    ///< Flights that are kept.

    ArrowsView(const SurvivalRunner& runner, Object& root) : _runner(runner), _root(root) {}

    void Shot(const Vec3& from, const Vec3& to, ItemId weapon, bool hit);
    void Show(const Moment& now) override;

private:
    /// In the air, or lying where it came down.
    struct Flight
    {
        Ref<Object> Arrow;
        Vec3 From, To;
        float Time, Stay;    ///< Seconds in the air, and on the ground.
        bool Hit;
        float Age = 0;
        bool Landed = false;
    };

    static void Place(const Flight& flight, float way);
    void ShowAim(const Moment& now);
    std::optional<Vec3> FindAim() const;

    const SurvivalRunner& _runner;
    Object& _root;
    std::list<Flight> _flights;
    Ref<Object> _ring;
    std::optional<Vec3> _aim;
    float _nextAim = 0;
};

}
