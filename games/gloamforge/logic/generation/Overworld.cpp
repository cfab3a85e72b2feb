/*
 * Builds a whole island from its spec: heights, solid ground, caves, ores, trees, the plateau with
 * its beacon, and then the parts that the flags switch on. The steps share one Site, and later
 * ones read what earlier ones left in the grid, so their order is part of the result. One
 * generator runs from the heights to the trees, and a draw added to one of these steps shifts
 * those after it.
 */
#include "games/gloamforge/logic/generation/AirPieces.h"
#include "games/gloamforge/logic/generation/Caves.h"
#include "games/gloamforge/logic/generation/DeepDark.h"
#include "games/gloamforge/logic/generation/DeepLayer.h"
#include "games/gloamforge/logic/generation/Dungeons.h"
#include "games/gloamforge/logic/generation/Noise.h"
#include "games/gloamforge/logic/generation/Ores.h"
#include "games/gloamforge/logic/generation/PaleGarden.h"
#include "games/gloamforge/logic/generation/Plateau.h"
#include "games/gloamforge/logic/generation/SurfaceLife.h"
#include "games/gloamforge/logic/generation/Trees.h"
#include "games/gloamforge/logic/generation/WorldGen.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

namespace
{

void ShapeHeights(Site& site, int base, SimRandom& rng)
{
    const StageSpec& s = site.Spec;
    const HillNoise noise = HillNoise::Draw(rng);
    const float hills = s.Hills * Biomes::HillScale(s.Biome), ground = static_cast<float>(base);
    for (int z = 0; z < s.SizeZ; ++z)
        for (int x = 0; x < s.SizeX; ++x)
        {
            float h = hills * noise.At(x, z) * 1.6f + ground;
            if (s.Biome == Biome::Ashlands)
                h += (Noise(x, z, 2.0f, noise.Fine ^ 0x5A5A5A5A) - 0.5f) * 1.6f;
            else if (s.Biome == Biome::Mesa)
                h = std::min(h, ground + 2.6f);
            // Level around the beacon.
            const float away = std::sqrt(static_cast<float>(site.SquaredFromCenter(x, z)));
            // Smooth gets 0 at 5 columns from the beacon and 1 at 10, so the hills fade in over
            // that ring.
            h = Lerp(ground, h, Smooth((away - 5.0f) / 5.0f));
            // At height 5 a column still has bedrock, one stone, two dirt and grass. std::clamp
            // needs its lower bound not above the upper one, so SizeY must be at least 14.
            site.Height[site.Column(x, z)] = std::clamp(RoundToInt(h), 5, s.SizeY - 9);
        }
}

void LayGround(Site& site)
{
    const StageSpec& s = site.Spec;
    for (int y = 0; y < s.SizeY; ++y)
        for (int z = 0; z < s.SizeZ; ++z)
            for (int x = 0; x < s.SizeX; ++x)
            {
                const int h = site.HeightAt(x, z);
                if (y < h)
                    site.Grid.SetQuiet(x, y, z,
                                       y == 0       ? Block::Bedrock
                                       : y == h - 1 ? Block::Grass
                                       : y >= h - 3 ? Block::Dirt
                                                    : Block::Stone);
            }
}

}

StageWorld Build(const StageSpec& spec, bool newOres, bool dungeons, bool deep)
{
    StageWorld world(VoxelGrid(spec.SizeX, spec.SizeY, spec.SizeZ));
    Site site(spec, world);
    SimRandom rng(spec.Seed);
    const int base = spec.SizeY / 2 - 1;
    ShapeHeights(site, base, rng);
    LayGround(site);
    CarveCaves(site, rng, [&](int x, int y, int z) { return site.SquaredFromCenter(x, z) < 49 && y >= base - 5; });
    PlaceCoal(site, rng);
    PlaceCrystals(site, rng);
    PlaceTrees(site, rng);
    // Clearing comes after the trees, whose crowns can reach over the square, and before the
    // beacon, which it would take away.
    ClearPlateau(site, base);
    FloorPlateau(site, base, Block::Grass, Block::Dirt);
    PlaceBeacon(site, base);

    if (newOres)
        PlaceNewOres(site, site.Height);
    // Pumpkins and the pale garden's flowers keep off these spots, so they must be found first.
    FindAnimalSpots(site);
    AirPieces air;
    if (dungeons)
    {
        PlaceDungeons(site, air);
        PlacePumpkins(site);
    }
    if (deep)
    {
        PlaceDeep(site, air);
        PlaceDeepDark(site);
        PlacePaleGarden(site);
    }
    return world;
}

}
