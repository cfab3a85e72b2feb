/*
 * Maps a stage to its land by taking turns along one route per realm, and a land to its trees and
 * factors through a table. The realm and kind of a stage come from StageSpec, which in turn calls
 * For and VisitOf while it fills a spec, so nothing here may need a finished spec.
 */
#include "games/gloamforge/logic/rules/Biomes.h"

#include <algorithm>
#include <array>
#include <iterator>

#include "games/gloamforge/logic/rules/StageSpec.h"

namespace Zuvo::Games::Gloamforge::Logic::Biomes
{

namespace
{

// Stages walk these in turn.
constexpr std::array Route{Biome::Meadow, Biome::Birch, Biome::Autumn,   Biome::Taiga,   Biome::Desert,
                           Biome::Swamp,  Biome::Mesa,  Biome::Mushroom, Biome::Ashlands};
constexpr std::array EmberRoute{Biome::EmberWastes, Biome::CrimsonWood, Biome::SoulValley, Biome::WarpedWood,
                                Biome::BasaltDeltas};
constexpr std::array IslesRoute{Biome::PaleIsles, Biome::EchoGrove, Biome::Spires, Biome::Shards, Biome::Hollows};

struct Land
{
    TreeShape Trees;
    float HillScale, TreeScale;
};
// Indexed by the number of a Biome, so the rows must keep the enum's order, not that of the
// routes: WarpedWood stands before SoulValley here but comes after it in EmberRoute.
constexpr Land Lands[] = {
    {TreeShape::Oak, 1.0f, 1.0f},           // Meadow
    {TreeShape::Birch, 1.0f, 1.0f},         // Birch
    {TreeShape::Oak, 1.0f, 1.0f},           // Autumn
    {TreeShape::Spruce, 1.1f, 1.0f},        // Taiga
    {TreeShape::Cactus, 1.2f, 1.4f},        // Desert
    {TreeShape::Willow, 0.45f, 0.8f},       // Swamp
    {TreeShape::Dead, 1.0f, 1.3f},          // Mesa
    {TreeShape::Mushroom, 0.8f, 1.0f},      // Mushroom
    {TreeShape::Dead, 1.1f, 1.3f},          // Ashlands
    {TreeShape::PaleOak, 1.0f, 1.0f},       // PaleGarden
    {TreeShape::HugeFungus, 1.1f, 0.5f},    // EmberWastes
    {TreeShape::HugeFungus, 1.0f, 1.2f},    // CrimsonWood
    {TreeShape::HugeFungus, 1.0f, 1.2f},    // WarpedWood
    {TreeShape::HugeFungus, 0.6f, 0.4f},    // SoulValley
    {TreeShape::HugeFungus, 1.3f, 0.4f},    // BasaltDeltas
    {TreeShape::Echo, 0.5f, 0.5f},          // PaleIsles
    {TreeShape::Echo, 0.5f, 1.6f},          // EchoGrove
    {TreeShape::Echo, 0.5f, 0.6f},          // Spires
    {TreeShape::Echo, 0.5f, 0.5f},          // Shards
    {TreeShape::Echo, 0.6f, 0.5f},          // Hollows
    {TreeShape::Echo, 0.3f, 0.4f},          // LastIsle
};

const Land& Of(Biome biome)
{
    // A number past the table gets plain oak land instead of a read out of bounds.
    static constexpr Land Elsewhere{TreeShape::Oak, 1.0f, 1.0f};
    return static_cast<size_t>(biome) < std::size(Lands) ? Lands[static_cast<size_t>(biome)] : Elsewhere;
}

}

Biome For(int stage)
{
    stage = std::clamp(stage, 1, StageSpec::MaxStage);
    // Tested before the realm: stage 100 counts as FarIsles too and would otherwise land on
    // Hollows, as (100 - 76) % 5 is 4.
    if (stage == StageSpec::FinaleStage)
        return Biome::LastIsle;
    switch (StageSpec::RealmOf(stage))
    {
    // Turns go by stage number, so a silent stage, which plays in the overworld, uses one up: 55
    // and 65 are skipped and BasaltDeltas shows at 60 and 70 only.
    case Realm::EmberDeep: return EmberRoute[(stage - StageSpec::EmberFrom) % EmberRoute.size()];
    case Realm::FarIsles: return IslesRoute[(stage - StageSpec::IslesFrom) % IslesRoute.size()];
    case Realm::Overworld: break;
    }
    if (stage >= PaleGardenFrom && StageSpec::KindOf(stage) == StageKind::Silent)
        return Biome::PaleGarden;
    return Route[(stage - 1) % Route.size()];
}

// Recounts from stage 1 on each call, so it follows the routes without a table of its own. Stage
// 55 gives 2, for the pale gardens of 35 and 45.
int VisitOf(int stage)
{
    stage = std::clamp(stage, 1, StageSpec::MaxStage);
    const Biome here = For(stage);
    int visits = 0;
    for (int earlier = 1; earlier < stage; ++earlier)
        visits += For(earlier) == here;
    return visits;
}

Realm RealmOf(Biome biome)
{
    // Compares positions in the enum: a new land must be added inside its realm's range.
    if (biome >= Biome::EmberWastes && biome <= Biome::BasaltDeltas)
        return Realm::EmberDeep;
    return biome >= Biome::PaleIsles && biome <= Biome::LastIsle ? Realm::FarIsles : Realm::Overworld;
}

TreeShape Trees(Biome biome)
{
    return Of(biome).Trees;
}

float HillScale(Biome biome)
{
    return Of(biome).HillScale;
}

float TreeScale(Biome biome)
{
    return Of(biome).TreeScale;
}

}
