/*
 * Answers questions about places in the valley, in metres. The static ones read fixed tables,
 * while lava and arena tests need a built layout such as the one Current shares.
 */
#include "games/quillnap/logic/map/ValleyLayout.h"

#include <algorithm>

#include "games/quillnap/logic/map/Cm.h"
#include "games/quillnap/logic/map/DimensionLayout.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap::Logic
{

const ValleyLayout& ValleyLayout::Current()
{
    // Built once, at the first call, even if threads race for it. Build must not call Current, as
    // that would re-enter this initialisation.
    static const ValleyLayout layout = Build(MapId);
    return layout;
}

double ValleyLayout::GateOf(int biome)
{
    // Covers the first biome and negative indices alike.
    if (biome < 1)
        return 0.0;
    // No finite speed reaches infinity, so a place past the last biome stays shut.
    return biome < BiomeCount ? Biomes[biome].Gate : std::numeric_limits<double>::infinity();
}

const PlotSpec& ValleyLayout::Plot(int plot)
{
    static const std::array<PlotSpec, PlotCount> plots{PlotSpec(0), PlotSpec(1), PlotSpec(2), PlotSpec(3),
                                                       PlotSpec(4), PlotSpec(5), PlotSpec(6), PlotSpec(7)};
    // Throws for an index outside 0 to 7.
    return plots.at(plot);
}

int ValleyLayout::PlotAt(const Vec3& p)
{
    if (p.z <= -92.0f || p.z >= 16.0f)
        return -1;
    // Plots 0 to 3 are searched for negative x and 4 to 7 otherwise, so a point at x = 0 is sought
    // among the latter.
    const int first = p.x < 0.0f ? 0 : 4;
    for (int plot = first; plot < first + 4; ++plot)
        if (Plot(plot).Contains(p))
            return plot;
    return -1;
}

bool ValleyLayout::InPlaza(const Vec3& p)
{
    return p.x >= PlazaMinX && p.x <= PlazaMaxX && p.z >= PlazaMinZ && p.z <= PlazaMaxZ;
}

bool ValleyLayout::OnRoad(const Vec3& p) { return p.z >= RoadStartZ && std::abs(p.x) <= RoadHalfWidth; }

bool ValleyLayout::InBounds(const Vec3& p) { return std::abs(p.x) <= WorldBoundX && p.z >= BoundMinZ && p.z <= BoundMaxZ; }

Vec3 ValleyLayout::ClampToBounds(const Vec3& p)
{
    return {std::clamp(p.x, -WorldBoundX, WorldBoundX), p.y, std::clamp(p.z, BoundMinZ, BoundMaxZ)};
}

bool ValleyLayout::AtStall(const Vec3& p, StallKind kind, float slack)
{
    // Height is ignored, so a player above or below the stall counts too.
    return Platform::Logic::Flat::DistanceXZ(p, StallOf(kind).Position) <= slack + StallReach;
}

std::vector<PropKind> ValleyLayout::PropKindsOf(int biome)
{
    // Must come first, because a dimension's biome has its own list and the valley's table isn't
    // asked for it.
    if (DimensionLayout::IsDimensionBiome(biome))
        return DimensionLayout::PropKindsOf(biome);
    std::vector<PropKind> kinds;
    for (const PropShare& share : PropTable(biome))
        kinds.push_back(share.Of);
    using enum PropKind;
    // These kinds are added by hand to those of the prop table. A new one placed outside that
    // table has to be added here as well.
    if (biome == ForestBiome)
        kinds.insert(kinds.end(), {EnchantedTree, EnchantShrine, RingMushroom, LuteRoot});
    if (biome == HillBiome)
        kinds.push_back(ShrineRock);
    if (biome == TempleBiome)
        kinds.push_back(GiantStatue);
    return kinds;
}

const Pool* ValleyLayout::PondOf(int biome)
{
    return biome == PondBiome ? &Pond : biome == BlossomBiome ? &KoiPond : nullptr;
}

bool ValleyLayout::InBrook(const Vec3& p, float margin)
{
    // Each point pairs with the one before it, hence the start at 1.
    for (size_t i = 1; i < Brook.size(); ++i)
        if (SegmentDistance(Brook[i - 1], Brook[i], p) < margin + BrookHalfWidth)
            return true;
    return false;
}

bool ValleyLayout::InLava(const Vec3& p, float margin) const
{
    return std::any_of(LavaPools.begin(), LavaPools.end(), [&](const Pool& pool) { return pool.Contains(p, margin); });
}

bool ValleyLayout::InArena(const Vec3& p, float margin) const
{
    return std::any_of(Arenas.begin(), Arenas.end(), [&](const RiftArena& arena) { return arena.Contains(p, margin); });
}

std::vector<Prop> ValleyLayout::ShrineRocks() const
{
    // Copies, so the result stays valid apart from the layout.
    std::vector<Prop> rocks;
    std::copy_if(Props.begin(), Props.end(), std::back_inserter(rocks),
                 [](const Prop& p) { return p.Kind == PropKind::ShrineRock; });
    return rocks;
}

}
