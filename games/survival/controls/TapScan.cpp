#include "games/survival/controls/TapScan.h"

#include "games/survival/forest/SurvivalWorldBuilder.h"
#include "games/survival/logic/creatures/AnimalSpec.h"
#include "games/survival/session/ZombieAgent.h"
#include "games/survival/views/ForestLifeView.h"
#include "games/survival/views/SurvivalClient.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;
using Platform::Logic::Flat::LengthXZ;

namespace
{

constexpr float Farthest = 150;                            // metres
constexpr float FoeFingerMm = 8;
constexpr float DenHit = 2.55f, DenOf = 3.4f;              // metres around a den's middle, and from there to its scout
constexpr float WaterEdge = 0.2f, TrunkHit = 0.5f, AboveGround = 0.15f;
constexpr float FarReach = 0.4f, BearReach = 0.8f;         // beyond the arm's, at bodies of some size
enum Rank { OfThings, OfBodies };

}

TapScan::TapScan(const Camera& camera, const Vec2& at, const SurvivalRunner& session, const SurvivorAgent& me, const SurvivalClient* views)
    : _camera(camera), _at(at), _session(session), _me(me), _views(views), _tap(camera, at), _hit([&]
      {
          const auto ray = TapScreen::RayThrough(camera, at);
          return Physics::In(camera.InWorld()).Ray(ray.Origin, ray.Direction, Farthest, ZuvoLayers::SolidMask());
      }())
{
    if (_hit)
        _hitBarricade = _hit->Target->Owner().GetInParents<BarricadeView>();
}

// Things

TapScan::Shape TapScan::ShapeOf(const Interaction& thing) const
{
    if (thing.Target.Kind == InteractKind::Node)
    {
        const auto node = std::ranges::find(_session.Nodes, thing.Target.Id, &NodeNetState::NodeId);
        switch (node == _session.Nodes.end() ? NodeKind::Crate : node->Kind)
        {
        case NodeKind::Tree: return {5, 1, 0.6f};
        case NodeKind::BerryBush: return {0.9f, 0.65f};
        case NodeKind::FuelBarrel: return {1, 0.35f};
        case NodeKind::Chest: return node->Tier == ChestTier::Shrine ? Shape{1, 0.7f} : Shape{0.7f, 0.5f};
        default: return {0.6f, 0.45f};
        }
    }
    switch (thing.Target.Kind)
    {
    case InteractKind::Workbench: return {1.1f, 1.1f, 1.2f};
    case InteractKind::Fire: return {1.5f, 1, 1.2f};
    case InteractKind::Radio: return {10, 1.5f, 1};
    case InteractKind::Survivor: return {0.9f, 0.6f};
    case InteractKind::Stash: return {1.1f, 0.7f, 0.9f};
    case InteractKind::Ground: return {0.3f, 0.35f, 0.2f};
    case InteractKind::Grinder: return {1.8f, 0.6f, 0.6f};
    case InteractKind::Peddler: return {1.8f, 0.8f};
    case InteractKind::Scout: return {1.3f, 0.4f};
    case InteractKind::Bed: return {0.4f, 1};
    default: return {0.4f, 0.8f};
    }
}

/// The finger is on its trunk, or on the walls around it.
bool TapScan::IsHit(const Interaction& thing) const
{
    if (!_hit)
        return false;
    if (thing.Target.Kind == InteractKind::Node)
        return _hit->Point.y > AboveGround && DistanceXZ(_hit->Point, thing.Place) < TrunkHit;
    if (thing.Target.Kind != InteractKind::Scout || _session.ScoutStates.Count() == 0)
        return false;
    const ScoutDen& den = ForestMap::Of(_session.Seed).Dens[static_cast<size_t>(thing.Target.Id) % ScoutPlan::Count];
    return DistanceXZ(den.Center, _hit->Point) <= DenHit && DistanceXZ(den.Center, thing.Place) <= DenOf;
}

void TapScan::OfferThings(const std::vector<Interaction>& things)
{
    for (const Interaction& thing : things)
        thing.Target.Kind == InteractKind::Barricade ? OfferBarricade(thing) : OfferThing(thing);
}

void TapScan::OfferThing(const Interaction& thing)
{
    const Shape shape = ShapeOf(thing);
    const int rank = thing.Target.Kind == InteractKind::Survivor ? OfBodies : OfThings;
    const TapScreen::Candidate upright{0, 0, rank, thing.Place, shape.Height, shape.HalfWidth, TapScreen::Finger(), shape.Slack};
    if (IsHit(thing) ? _tap.Touch(0, 0, rank) : _tap.Offer(upright))
        _meant = thing;
}

void TapScan::OfferBarricade(const Interaction& thing)
{
    const BarricadeView* barricade = _session.Forest() ? _session.Forest()->Barricade(thing.Target.Id) : nullptr;
    if (!barricade)
        return;
    const float finger = TapScreen::Finger();
    float pixels = 0;
    if (barricade != _hitBarricade)
    {
        const bool isBuilt = barricade->IsBuilt();
        const Vec3 middle = thing.Place + Up * (isBuilt ? 0.9f : 0.05f);
        const Vec3 half = barricade->Owner().Rotation() * Right * (BarricadeView::Size.x / 2);
        const Vec3 a = _camera.WorldToScreen(middle - half), b = _camera.WorldToScreen(middle + half);
        if (a.z <= 0.05f || b.z <= 0.05f)
            return;
        pixels = Platform::Logic::TapRule::DistanceToSegment(_at.x, _at.y, a.x, a.y, b.x, b.y);
        if (pixels > finger || TapScreen::Blocked(_camera, middle, ZuvoLayers::SolidMask(), isBuilt ? 2.1f : 0.3f))
            return;
    }
    if (_tap.Best.Offer(0, 0, pixels, finger, OfThings))
        _meant = thing;
}

void TapScan::OfferWater(const Bag& bag)
{
    if (!_hit || !bag.Carries(ItemRules::IsRod))
        return;
    const auto& ponds = ForestMap::Of(_session.Seed).Ponds;
    const auto pond = std::ranges::find_if(ponds, [&](const PondSpec& water) { return water.EdgeDistance(_hit->Point) <= WaterEdge; });
    if (pond == ponds.end() || !_tap.Touch(0, 0, OfThings))
        return;
    const float shore = pond->EdgeDistance(_me.Position());
    const bool isNear = shore >= -Fishing::WadeReach && shore <= 3;
    _meant = Interaction{{InteractKind::Pond, pond->Id}, isNear ? _me.Position() : _hit->Point, 0, {}};
}

// Creatures

void TapScan::OfferFoe(const TappedFoe& foe, const Shape& shape)
{
    const float finger = TapScreen::Finger(FoeFingerMm);
    const LayerMask walls = ZuvoLayers::SolidMask() & ~Layers::Only(ZuvoLayers::Barricade());
    if (_tap.Offer({0, 0, OfBodies, foe.Place, shape.Height, shape.HalfWidth, finger, shape.Slack, walls}))
        _meant = foe;
}

template <typename Visit>
void TapScan::EachFoe(const SurvivalRunner& session, const SurvivalClient* views, const Visit& visit)
{
    constexpr Shape Person{1.8f, 0.35f};
    const float arm = session.Config().StrikeRange;
    for (const ZombieAgent* zombie : session.Zombies())
        if (zombie->State != ZombieState::Dead)
            visit(TappedFoe{zombie->Place(), arm + FarReach}, Person);
    if (!views || !views->IsDrawn())
        return;

    constexpr Shape AnimalShapes[] = {{1, 0.6f}, {0.6f, 0.25f}, {1, 0.6f}, {1.2f, 0.7f}, {1.7f, 0.85f}, {0.8f, 0.45f}, {1.7f, 0.85f}};    // by kind
    for (const AnimalNetState& animal : session.Animals)
        if (const auto place = animal.Gone || animal.State == AnimalState::Dead ? std::nullopt : views->Life().AnimalAt(animal.Id))
            visit(TappedFoe{*place, arm + (animal.Kind == AnimalKind::Bear ? BearReach : FarReach)},
                  AnimalShapes[static_cast<size_t>(animal.Kind) % std::size(AnimalShapes)]);
    for (const CultNetState& keeper : session.Cultists)
        if (const auto place = keeper.Gone || keeper.State == CultState::Dead ? std::nullopt : views->Life().KeeperAt(keeper.Id))
            visit(TappedFoe{*place, arm + FarReach}, Person);
}

void TapScan::OfferFoes()
{
    EachFoe(_session, _views, [this](const TappedFoe& foe, const Shape& shape) { OfferFoe(foe, shape); });
    if (!_views || !_views->IsDrawn())
        return;
    if (const auto walker = _session.Walker->State == NightwalkerState::Gone ? std::nullopt : _views->WalkerAt())
        OfferFoe({*walker, 0, true}, {3.6f, 0.4f});
}

std::optional<Vec3> TapScan::WayToStrike(const SurvivalRunner& session, const SurvivorAgent& me, const SurvivalClient* views)
{
    std::optional<Vec3> nearest;
    EachFoe(session, views, [&](const TappedFoe& foe, const Shape&)
    {
        const Vec3 way = foe.Place - me.Position();
        if (LengthXZ(way) <= foe.StrikeReach && (!nearest || LengthXZ(way) < LengthXZ(*nearest)))
            nearest = way;
    });
    return nearest;
}

}
