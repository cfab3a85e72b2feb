/*
 * Makes the list of props from the seed. Scatter draws trees and stones band by band and drops
 * those too close to landmarks, dens, the shrine or ponds; fixed props follow, with the
 * gravestones drawn from the same random stream. Server and phones must get the same list, so the
 * number and order of draws matter as much as the values: one draw more shifts everything drawn
 * after it.
 */
#include "games/survival/forest/SurvivalLayout.h"

#include "games/survival/logic/forest/ForestPlacement.h"
#include "games/survival/logic/forest/PondPlan.h"
#include "games/survival/logic/forest/ScoutPlan.h"
#include "games/survival/logic/forest/ShrinePlan.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

/// Things scattered between two distances from the camp, in numbers of the map's design.
struct Band
{
    float Min, Max;
    int Count;

    // How many are tried, not how many will stand: a candidate that is refused isn't replaced.
    int Candidates() const { return Platform::Logic::MapScale::ByArea(Count); }
};

constexpr Band BorderTrees{ForestLayout::S(104), ForestLayout::S(119), 170};
constexpr Band ForestTrees[] = {
    {ForestLayout::S(20), ForestLayout::S(39), 34}, {ForestLayout::S(41), ForestLayout::S(55), 46}, {ForestLayout::S(56), ForestLayout::S(70), 52},
    {ForestLayout::S(71), ForestLayout::S(85), 56}, {ForestLayout::S(86), ForestLayout::S(103), 62},
};
constexpr Band Rocks{ForestLayout::S(16), ForestLayout::S(102), 40};

/// What grows and lies about. A candidate takes all its draws before it is judged, so that those behind it stay the same.
class Scatter
{
public:
    explicit Scatter(uint64_t seed)
        : Random(seed ^ 0xD3C0), _dens(ForestLayout::DenCenters(seed)), _shrine(ShrinePlan::For(seed)), _ponds(PondPlan::For(seed))
    {
    }

    SimRandom Random;
    std::vector<PropSpec> Props;

    void Trees(const Band& band, float fromLandmarks, float minScale, float maxScale)
    {
        for (int i = 0; i < band.Candidates(); ++i)
        {
            // Place and kind are drawn in statements of their own. As arguments of one call their
            // order would be up to the compiler, and machines could disagree.
            const Vec3 place = ForestLayout::Ring(Random, band.Min, band.Max);
            const PropKind kind = Random.Chance(0.3f) ? PropKind::DeadTree : PropKind::PineTree;
            Try(kind, place, fromLandmarks, minScale, maxScale);
        }
    }
    void Stones(const Band& band)
    {
        for (int i = 0; i < band.Candidates(); ++i)
            Try(PropKind::Rock, ForestLayout::Ring(Random, band.Min, band.Max), 6, 0.6f, 1.8f);
    }

private:
    void Try(PropKind kind, const Vec3& place, float fromLandmarks, float minScale, float maxScale)
    {
        // Both draws come before the test, so a refused candidate uses up as many as one that
        // stays. Moving a pond or landmark then changes only the props near it.
        const float yaw = Random.Range(0.0f, 360.0f);
        const float scale = Random.Range(minScale, maxScale);
        // A distance of 0 turns off the landmark test, as for the border trees. Dens, shrine and
        // ponds are kept clear in any case.
        if ((fromLandmarks > 0 && ForestLayout::NearLandmark(place, fromLandmarks)) || ForestLayout::NearDen(place, _dens, 1.5f) ||
            ShrinePlan::Near(_shrine, place, 1.5f) || PondPlan::Near(_ponds, place, 2))
            return;
        Props.push_back({kind, place, yaw, scale});
    }

    const std::array<Vec3, ScoutPlan::Count> _dens;
    const ShrineSpec _shrine;
    const std::vector<PondSpec> _ponds;
};

void AddGraveyard(SimRandom& random, std::vector<PropSpec>& props)
{
    const Vec3& graves = ForestLayout::Graveyard;
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 5; ++column)
        {
            const float yaw = random.Range(-12.0f, 12.0f);
            const float scale = random.Range(0.8f, 1.1f);
            // Five columns at -6, -3, 0, 3 and 6, in three rows at -3, 0 and 3 around the middle.
            props.push_back({PropKind::Gravestone, graves + Vec3(3.0f * column - 6, 0, 3.0f * row - 3), yaw, scale});
        }
    for (int i = 0; i < 10; ++i)
        props.push_back({PropKind::Fence, graves + Vec3(2.0f * i - 9, 0, 5.5f), 90});
}

}

std::vector<PropSpec> SurvivalLayout::Props(uint64_t seed)
{
    Scatter scatter(seed);
    scatter.Trees(BorderTrees, 0, 0.9f, 1.6f);
    for (const Band& band : ForestTrees)
        scatter.Trees(band, 9, 0.75f, 1.35f);
    scatter.Stones(Rocks);

    // Takes the list out of the scatter, whose Random is still used below.
    std::vector<PropSpec> props = std::move(scatter.Props);
    // These take no draws, so one can be added or moved without changing what is scattered.
    props.insert(props.end(), {{PropKind::Tent, CampCenter + Vec3(-7.5f, 0, 4), 30},
                               {PropKind::Tent, CampCenter + Vec3(7.5f, 0, 4), -30},
                               {PropKind::Lamppost, CampCenter + Vec3(0, 0, -9)},
                               {PropKind::Tower, RangerTower},
                               {PropKind::Truck, OldTruck, 65},
                               {PropKind::Bus, AbandonedBus, -15},
                               {PropKind::Mound, RadioTower + Vec3(0, -1.5f, 0), 0, 3},
                               {PropKind::Chapel, Graveyard + Vec3(0, 0, -9), 180}});
    // Goes on where the stones stopped: another count in any band also changes how the gravestones
    // lean.
    AddGraveyard(scatter.Random, props);
    for (const Vec3& camp : {AbandonedCamp, RangerCamp})
        props.insert(props.end(), {{PropKind::OldFireRing, camp},
                                   {PropKind::RuinedTent, camp + Vec3(-3.5f, 0, 2.5f), 140},
                                   {PropKind::RuinedTent, camp + Vec3(3.2f, 0, 3), 220}});
    props.push_back({PropKind::Cart, CoalPit + Vec3(4.5f, 0, 2), 30});
    return props;
}

}
