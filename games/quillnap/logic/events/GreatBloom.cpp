/*
 * Places the crystals of one bloom, drawing for each a biome and then a spot that keeps clear of
 * the crystals before it. DroneRules::Place uses the same biome draw.
 */
#include "games/quillnap/logic/events/GreatBloom.h"

namespace Zuvo::Games::Quillnap::Logic
{

int GreatBloom::BiomeFor(double u, int open)
{
    if (open < 1)
        return 0;
    // Biome b weighs b + 1, and this scales u to their sum. With 2 open the sum is 6: u = 0.4
    // gives 2.4, less 1 is 1.4, less 2 is below 0, so biome 1.
    double left = u * ((open + 1) * (open + 2) / 2);
    for (int biome = 0; biome < open; ++biome)
        if ((left -= biome + 1) < 0.0)
            return biome;
    return open;
}

double GreatBloom::Chance(int biome, int open)
{
    open = std::max(0, open);
    // Dividing by 2.0 keeps the fraction; with 2 open the chances are 1/6, 2/6 and 3/6.
    return biome < 0 || biome > open ? 0.0 : (biome + 1) / ((open + 1) * (open + 2) / 2.0);
}

bool GreatBloom::Fits(const ValleyLayout& layout, int biome, const Vec3& p, const std::vector<Crystal>& placed)
{
    return ForestSpots::Open(layout, biome, p, RoadClearance, NestClearance) &&
           KeepsApart(p, placed, &Crystal::Position, Spacing);
}

std::vector<Crystal> GreatBloom::Place(const ValleyLayout& layout, Platform::Logic::SimRandom& rng, int open)
{
    open = std::clamp(open, 0, ValleyLayout::BiomeCount - 1);
    std::vector<Crystal> crystals;
    for (int i = 0; i < CrystalCount; ++i)
    {
        const int biome = BiomeFor(rng.NextFloat(), open);
        const SpotDraw spot = DrawSpot(rng, ValleyLayout::Biomes[biome], ValleySpots,
                                       [&](const Vec3& p) { return Fits(layout, biome, p, crystals); });
        if (spot.Fits)
            crystals.push_back({static_cast<int>(crystals.size()), spot.Position, biome});
    }
    return crystals;
}

}
