/*
 * Scatters the butterflies of one bloom over the open biomes and computes where each one flutters
 * at a given time. Place draws a biome by weight, then a spot that Fits accepts, then a phase and
 * a way. PositionAt works from those stored values alone, so equal inputs give equal positions.
 * BiomeFor and Chance both build on Weights, which ties the stated odds to the draw.
 */
#include "games/quillnap/logic/events/ButterflyBloom.h"

#include "games/quillnap/logic/economy/WeightedPick.h"

namespace Zuvo::Games::Quillnap::Logic
{

namespace
{

// The index is the biome. A negative count would give an empty list, so both callers rule it out
// first.
std::vector<double> Weights(int open)
{
    std::vector<double> weights;
    for (int biome = 0; biome <= open; ++biome)
        weights.push_back(ButterflyBloom::Weight(biome));
    return weights;
}

}

Vec3 Butterfly::PositionAt(double since) const
{
    using Bloom = ButterflyBloom;
    const double angle = Phase + Way * double(Bloom::FlutterSpeed) * std::max(0.0, since);
    // The height swings 2.3 times per turn, so the path does not close after one circle.
    return {Spot.x + Bloom::FlutterRadius * static_cast<float>(std::cos(angle)),
            Bloom::Height + Bloom::Bob * static_cast<float>(std::sin(2.3 * angle + Phase)),
            Spot.z + Bloom::FlutterRadius * static_cast<float>(std::sin(angle))};
}

double ButterflyBloom::Weight(int biome) { return (biome + 1) * (biome == ValleyLayout::ForestBiome ? ForestWeight : 1); }

int ButterflyBloom::BiomeFor(double u, int open) { return open < 1 ? 0 : PickWeighted(u, Weights(open)); }
double ButterflyBloom::Chance(int biome, int open) { return ShareOf(biome, Weights(std::max(0, open))); }

bool ButterflyBloom::Fits(const ValleyLayout& layout, int biome, const Vec3& p, const std::vector<Butterfly>& placed)
{
    return ForestSpots::Open(layout, biome, p, RoadClearance, NestClearance) &&
           KeepsApart(p, placed, &Butterfly::Spot, Spacing);
}

std::vector<Butterfly> ButterflyBloom::Place(const ValleyLayout& layout, Platform::Logic::SimRandom& rng, int open)
{
    open = std::clamp(open, 0, ValleyLayout::BiomeCount - 1);
    std::vector<Butterfly> butterflies;
    for (int i = 0; i < Count; ++i)
    {
        const int biome = BiomeFor(rng.NextFloat(), open);
        const SpotDraw spot = DrawSpot(rng, ValleyLayout::Biomes[biome], ValleySpots,
                                       [&](const Vec3& p) { return Fits(layout, biome, p, butterflies); });
        const float phase = rng.NextFloat() * 2.0f * Pi;
        const int way = rng.Range(0, 2) == 1 ? -1 : 1;
        // Index comes from the list size, so it still matches the list position after a butterfly
        // without a spot was dropped.
        if (spot.Fits)
            butterflies.push_back({static_cast<int>(butterflies.size()), biome, spot.Position, phase, way});
    }
    return butterflies;
}

}
