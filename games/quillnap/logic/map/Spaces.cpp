/*
 * Joins the valley and the dimension's map into one set of questions: bounds, gate limits, biomes
 * and nests. Questions about a point first find its space from x and then go to that space's
 * layout. Biomes and nests are numbered across both maps.
 */
#include "games/quillnap/logic/map/Spaces.h"

#include <limits>

#include "games/quillnap/logic/map/DimensionLayout.h"
#include "games/quillnap/logic/map/Gates.h"
#include "games/quillnap/logic/map/ValleyLayout.h"

namespace Zuvo::Games::Quillnap::Logic::Spaces
{

SpaceBounds Bounds(EggSpace space)
{
    using Valley = ValleyLayout;
    using Dimension = DimensionLayout;
    if (space == EggSpace::Dimension)
        return {Dimension::BoundMinX, Dimension::BoundMaxX, Dimension::BoundMinZ, Dimension::BoundMaxZ};
    if (space == EggSpace::Hollow)
        return {Dimension::HollowBoundMinX, Dimension::HollowBoundMaxX, Dimension::HollowBoundMinZ, Dimension::HollowBoundMaxZ};
    return {-Valley::WorldBoundX, Valley::WorldBoundX, Valley::BoundMinZ, Valley::BoundMaxZ};
}

float MaxZ(EggSpace space, double speedStat, bool forest)
{
    // An infinite limit drops out of the minimum in Clamp, so in the hollow the bounds alone hold
    // a player.
    if (space == EggSpace::Hollow)
        return std::numeric_limits<float>::infinity();
    return space == EggSpace::Dimension ? DimensionGates::MaxZ(speedStat) : Gates::MaxZ(speedStat, forest);
}

Vec3 Clamp(const Vec3& p, double speedStat, bool forest)
{
    Vec3 inside = BoundsAt(p).Clamp(p);
    // The gate can only lower z, so it comes after the bounds. Its space is taken from the
    // original point, as the bounds were.
    inside.z = std::min(inside.z, MaxZAt(p, speedStat, forest));
    return inside;
}

int BiomeAt(const Vec3& p)
{
    const EggSpace space = Of(p);
    if (space == EggSpace::Hollow)
        return -1;
    return space == EggSpace::Dimension ? DimensionLayout::BiomeAt(p.z) : ValleyLayout::BiomeAt(p.z);
}

const BiomeSpec* Spec(int biome)
{
    if (biome >= 0 && biome < ValleyLayout::BiomeCount)
        return &ValleyLayout::Biomes[biome];
    return DimensionLayout::IsDimensionBiome(biome) ? &DimensionLayout::Spec(biome) : nullptr;
}

// Numbers that are no biome at all, such as -1, also give Main.
EggSpace SpaceOf(int biome) { return DimensionLayout::IsDimensionBiome(biome) ? EggSpace::Dimension : EggSpace::Main; }

int NestCount()
{
    return static_cast<int>(ValleyLayout::Current().Nests.size() + DimensionLayout::Current().Nests.size());
}

const Nest& NestAt(int index)
{
    const std::vector<Nest>& valley = ValleyLayout::Current().Nests;
    const int count = static_cast<int>(valley.size());
    // With 40 nests in the valley, index 39 is its last and 40 is the dimension's first. An index
    // outside both lists makes at() throw.
    return index < count ? valley.at(index) : DimensionLayout::Current().Nests.at(index - count);
}

}
