/*
 * Scatters pumpkins over the open biomes of the dimension. Place draws a biome for each try, then
 * lets DrawSpot look for a point there that passes Open and keeps its distance from the pumpkins
 * already placed.
 */
#include "games/quillnap/logic/events/PumpkinCollection.h"

#include "games/quillnap/logic/events/GreatBloom.h"

namespace Zuvo::Games::Quillnap::Logic
{

int PumpkinCollection::BiomeFor(double u, int open)
{
    // GreatBloom counts from zero, so the first biome comes off the capped limit and goes back
    // onto the result.
    return DimensionLayout::FirstBiome +
           GreatBloom::BiomeFor(u, std::min(open, DimensionLayout::LastBiome) - DimensionLayout::FirstBiome);
}

bool PumpkinCollection::Open(const DimensionLayout& dimension, int biome, const Vec3& p, float roadClearance,
                             float nestClearance, float inset)
{
    const BiomeSpec& spec = DimensionLayout::Spec(biome);
    return p.z >= spec.Near + inset && p.z <= spec.Far - inset && p.x >= MinX && p.x <= MaxX &&
           OffRoadAndGate(spec, p, roadClearance) && !dimension.InBlocker(p, 1.2f) &&
           KeepsApart(p, dimension.NestsOf(biome), &Nest::Position, nestClearance);
}

std::vector<Pumpkin> PumpkinCollection::Place(const DimensionLayout& dimension, Platform::Logic::SimRandom& rng, int open)
{
    constexpr float Inset = 2.0f;
    std::vector<Pumpkin> pumpkins;
    for (int i = 0; i < Count; ++i)
    {
        const int biome = BiomeFor(rng.NextFloat(), open);
        const SpotDraw spot = DrawSpot(rng, DimensionLayout::Spec(biome), {1000, 14200, Inset}, [&](const Vec3& p) {
            return Open(dimension, biome, p, RoadClearance, NestClearance, Inset) &&
                   KeepsApart(p, pumpkins, &Pumpkin::Position, Spacing);
        });
        // A try without a fitting spot is dropped, so there may be fewer than Count. Taking Index
        // from the size keeps it equal to the position in the vector.
        if (spot.Fits)
            pumpkins.push_back({static_cast<int>(pumpkins.size()), biome, spot.Position});
    }
    return pumpkins;
}

}
