#pragma once

#include <variant>

#include "engine/physics/Physics.h"
#include "games/survival/controls/Surroundings.h"
#include "platform/core/TapScreen.h"

namespace Zuvo::Games::Survival
{

class BarricadeView;
class SurvivalClient;

/// A creature that was tapped.
struct TappedFoe
{
    Vec3 Place = Zero;
    float StrikeReach = 0;
    bool IsWalker = false;    ///< The nightwalker: it only fears light.
};

/// One tap, held against everything that it may have meant. Creatures win over things, as missing one hurts more.
class TapScan
{
public:
    TapScan(const Camera& camera, const Vec2& at, const SurvivalRunner& session, const SurvivorAgent& me, const SurvivalClient* views);

    void OfferThings(const std::vector<Interaction>& things);
    void OfferWater(const Bag& bag);
    void OfferFoes();
    /// The way to the nearest creature that a blow would reach, however the player stands.
    static std::optional<Vec3> WayToStrike(const SurvivalRunner& session, const SurvivorAgent& me, const SurvivalClient* views);

    // What it meant: one of these, or neither
    const Interaction* Thing() const { return std::get_if<Interaction>(&_meant); }
    const TappedFoe* Foe() const { return std::get_if<TappedFoe>(&_meant); }

private:
    struct Shape
    {
        float Height, HalfWidth;
        float Slack = 0.3f;       ///< Metres of itself that may hide its middle.
    };
    Shape ShapeOf(const Interaction& thing) const;
    bool IsHit(const Interaction& thing) const;
    void OfferThing(const Interaction& thing);
    void OfferBarricade(const Interaction& thing);
    void OfferFoe(const TappedFoe& foe, const Shape& shape);
    /// Calls it for all that can be struck: (foe, shape).
    template <typename Visit>
    static void EachFoe(const SurvivalRunner& session, const SurvivalClient* views, const Visit& visit);

    const Camera& _camera;
    const Vec2 _at;
    const SurvivalRunner& _session;
    const SurvivorAgent& _me;
    const SurvivalClient* const _views;
    Platform::TapScreen::Tap _tap;
    const std::optional<RayHit> _hit;                   ///< What is solid under the finger.
    const BarricadeView* _hitBarricade = nullptr;

    std::variant<std::monostate, Interaction, TappedFoe> _meant;
};

}
