/*
 * Finds places on the ground for things that events put down. DrawSpot proposes points beside a
 * biome's road and leaves the judgement to the caller's predicate, for which OffRoadAndGate,
 * KeepsApart and ForestSpots::Open are the building blocks. Nothing is stored here; the one thing
 * that changes is the caller's random generator.
 */
#include "games/quillnap/logic/events/OpenSpots.h"

#include "games/quillnap/logic/events/MushroomGame.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap::Logic
{

using Platform::Logic::Flat::DistanceXZ;

SpotDraw DrawSpot(Platform::Logic::SimRandom& rng, const BiomeSpec& biome, const SpotArea& area,
                  const std::function<bool(const Vec3&)>& fits)
{
    constexpr int Candidates = 8;
    // Whole metres first, then centimetres: the cast drops any fraction of a metre from the
    // bounds.
    const int south = static_cast<int>(biome.Near + area.Inset) * 100, north = static_cast<int>(biome.Far - area.Inset) * 100;
    const int road = static_cast<int>(biome.RoadX) * 100;
    SpotDraw draw{Zero, false};
    for (int i = 0; i < Candidates; ++i)
    {
        const int side = rng.Range(0, 2) == 0 ? -1 : 1;
        const int offset = rng.Range(area.MinOffsetCm, area.MaxOffsetCm + 1);
        const int z = rng.Range(south, north + 1);
        // Skipping only after the three Range calls keeps their number at 24 per DrawSpot; leaving
        // the loop early would shift every later draw from rng.
        if (draw.Fits)
            continue;
        draw.Position = Cm{road + side * offset, z}.ToMetres();
        draw.Fits = fits(draw.Position);
    }
    return draw;
}

bool OffRoadAndGate(const BiomeSpec& biome, const Vec3& p, float roadClearance)
{
    const float fromRoad = std::abs(p.x - biome.RoadX);
    // With a clearance of 10, a point 20 metres from the road fails 3 metres behind the near edge
    // but passes 5 metres behind it.
    return fromRoad >= roadClearance && !(std::abs(p.z - biome.Near) < 4.0f && fromRoad < 24.0f);
}

bool ForestSpots::Open(const ValleyLayout& layout, int biome, const Vec3& p, float roadClearance, float nestClearance)
{
    const BiomeSpec& spec = ValleyLayout::Biomes[biome];
    if (p.z < spec.Near + 2.0f || p.z > spec.Far - 2.0f || std::abs(p.x) > 157.0f || !OffRoadAndGate(spec, p, roadClearance))
        return false;
    if (ValleyLayout::Pond.Contains(p, 1.0f) || ValleyLayout::KoiPond.Contains(p, 1.0f))
        return false;
    if (layout.InLava(p, 1.5f) || layout.InArena(p, 3.0f) || NearFeature(layout, p, FeatureClearance) ||
        layout.Grid.AnyNear(p, 1.2f))
        return false;
    // Only this biome's nests are compared, and a biome without nests passes.
    return KeepsApart(p, layout.NestsOf(biome), &Nest::Position, nestClearance);
}

bool ForestSpots::NearFeature(const ValleyLayout& layout, const Vec3& p, float margin)
{
    const BiomeSpec& forest = ValleyLayout::Biomes[ValleyLayout::ForestBiome];
    // A cheap way out for points far from the forest. The 10 metres must cover each feature's own
    // radius and how far it may stick out of the forest's band.
    if (p.z < forest.Near - margin - 10.0f || p.z > forest.Far + margin + 10.0f)
        return false;
    const auto near = [&](const Vec3& feature, float radius) { return DistanceXZ(p, feature) < margin + radius; };
    // The brook keeps its fixed 1 metre, whatever margin is asked for.
    return near(ValleyLayout::TreeSpot, 3.0f) || near(ValleyLayout::EnchantShrineSpot, 1.0f) ||
           near(layout.MushroomRingSpot, MushroomRing::Radius + 1.2f) || near(layout.LuteSpot, 3.25f) ||
           ValleyLayout::InBrook(p, 1.0f);
}

}
