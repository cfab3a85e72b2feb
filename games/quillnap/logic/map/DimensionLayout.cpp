/*
 * Keeps built dimensions and answers questions about their fixed regions. `Current` and `For`
 * build on first use and then hand out the same object, while the region tests use constants and
 * need no built layout.
 */
#include "games/quillnap/logic/map/DimensionLayout.h"

#include <functional>
#include <map>
#include <stdexcept>

#include "games/quillnap/logic/map/ValleyLayout.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap::Logic
{

const DimensionLayout& DimensionLayout::Current()
{
    static const DimensionLayout layout = Build(ValleyLayout::MapId);
    return layout;
}

const DimensionLayout& DimensionLayout::For(std::string_view mapId)
{
    // The valley's own id goes to `Current`, so that map is never built twice under two addresses.
    if (mapId == ValleyLayout::MapId)
        return Current();
    // A map's nodes do not move when others are added, which keeps earlier references valid; a
    // vector would break them.
    static std::map<std::string, DimensionLayout, std::less<>> others;
    const auto known = others.find(mapId);
    return known != others.end() ? known->second : others.emplace(mapId, Build(mapId)).first->second;
}

const BiomeSpec& DimensionLayout::Spec(int biome)
{
    if (!IsDimensionBiome(biome))
        throw std::out_of_range("biome");
    return Biomes[biome - FirstBiome];
}

bool DimensionLayout::InPlaza(const Vec3& p)
{
    return p.x >= PlazaMinX && p.x <= PlazaMaxX && p.z >= PlazaMinZ && p.z <= PlazaMaxZ;
}

// There is no northern limit: the road runs on from the plaza's south edge.
bool DimensionLayout::OnRoad(const Vec3& p) { return p.z >= PlazaMinZ && std::abs(p.x - RoadX) <= RoadHalfWidth; }

bool DimensionLayout::OnHollow(const Vec3& p)
{
    return p.x >= HollowMinX && p.x <= HollowMaxX && p.z >= HollowMinZ && p.z <= HollowMaxZ;
}

bool DimensionLayout::AtStall(const Vec3& p, StallKind kind, float slack)
{
    return Platform::Logic::Flat::DistanceXZ(p, StallOf(kind).Position) <= StallReach + slack;
}

std::vector<PropKind> DimensionLayout::PropKindsOf(int biome)
{
    std::vector<PropKind> kinds;
    for (const PropShare& share : PropTable(biome))
        kinds.push_back(share.Of);
    // The manor house is placed directly and not rolled, so it has to be added to the table's
    // kinds.
    if (biome == LastBiome)
        kinds.push_back(PropKind::ManorHouse);
    return kinds;
}

}
