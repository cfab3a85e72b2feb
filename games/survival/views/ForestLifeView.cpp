#include "games/survival/views/ForestLifeView.h"

#include "games/survival/forest/SurvivalWorldBuilder.h"
#include "games/survival/logic/camp/Campfire.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

constexpr float HomeFrom = 0.35f;       // darkness at which the fire begins to show the way home
constexpr float HomeBeyond = 8;         // metres outside of its light

bool Hunts(const AnimalNetState& animal)
{
    return animal.Kind != AnimalKind::Bunny && (animal.State == AnimalState::Chase || animal.State == AnimalState::Attack);
}

bool Hunts(const CultNetState& keeper)
{
    const bool attacks = keeper.State == CultState::Chase || keeper.State == CultState::Attack || keeper.State == CultState::Cast;
    return keeper.State != CultState::Dead && (keeper.Raider || attacks);
}

int ShrineChest(uint64_t seed)
{
    const auto nodes = SurvivalLayout::Nodes(seed);
    const auto chest = std::ranges::find(nodes, true, &NodeSpec::Shrine);
    return chest == nodes.end() ? 0 : chest->Id;
}

}

ForestLifeView::ForestLifeView(const SurvivalRunner& runner, Object& root)
    : _runner(runner), _root(root), _beacons(root), _animals(runner, root), _scouts(runner, root, _beacons), _cult(runner, root),
      _shrine(ShrinePlan::For(runner.Forest()->Seed())), _shrineChest(ShrineChest(runner.Forest()->Seed())),
      _shrineBeacon(_beacons.Add(_shrine.Center, Color::Hex(0x7CFFB0), 1.3f)),
      _homeBeacon(_beacons.Add(SurvivalLayout::Fire, Color::Hex(0xFF9A4A), 2.4f))
{
}

void ForestLifeView::Show(const Moment& now)
{
    _animals.Show(now);
    _scouts.Show(now);
    ShowPeddler(now.Mission->PeddlerHere);
    _cult.Show(now);
    _beacons.Light(_shrineBeacon, IsShrineCalling());
    const float light = Campfire::Spec(_runner.FireLevel).LightRadius;
    _beacons.Light(_homeBeacon, now.Mission->FireFill > 0 && now.Darkness > HomeFrom && now.Me &&
                                    DistanceXZ(*now.Me, SurvivalLayout::Fire) > light + HomeBeyond);
    _beacons.Show(now.Eye, now.Delta);
}

void ForestLifeView::ShowPeddler(bool isHere)
{
    if (isHere && !_peddler)
        _peddler = FigureModels::MakePeddler(_root).Root;
    if (_peddler)
        _peddler->SetActive(isHere);
}

/// Once the fog has left it, until its chest is empty.
bool ForestLifeView::IsShrineCalling() const
{
    const bool isOpen = SurvivalLayout::WallDown(_runner.FireLevel) ||
                        SurvivalLayout::FogWall(_runner.FireLevel) >= DistanceXZ(_shrine.Center, SurvivalLayout::CampCenter) + ShrinePlan::Edge;
    return isOpen && std::ranges::any_of(_runner.Nodes, [this](const NodeNetState& node)
    { return node.NodeId == _shrineChest && node.Remaining > 0 && !node.Absent; });
}

std::optional<Vec3> ForestLifeView::NearestHunter(const Vec3& from) const
{
    std::optional<Vec3> nearest;
    const auto offer = [&](const auto& creatures)
    {
        for (const auto& creature : creatures)
            if (const Vec3 place(creature.X, 0, creature.Z);
                !creature.Gone && Hunts(creature) && (!nearest || DistanceXZ(from, place) < DistanceXZ(from, *nearest)))
                nearest = place;
    };
    offer(_runner.Animals);
    offer(_runner.Cultists);
    return nearest;
}

}
