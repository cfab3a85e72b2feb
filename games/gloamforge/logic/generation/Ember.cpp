/*
 * Builds a whole ember stage in one fixed sequence, handing a single EmberSite from step to step.
 * Heights and roof come first, then the blocks, then the mask of walkable home land that crystals,
 * fungi and animal spots consult. Plateau, gate, ores and dungeons follow the caves, then the
 * features of two biomes, and the roof is finished last.
 */
#include "games/gloamforge/logic/generation/Ember.h"

#include "games/gloamforge/logic/generation/Caves.h"
#include "games/gloamforge/logic/generation/DeepLayer.h"
#include "games/gloamforge/logic/generation/Ores.h"
#include "games/gloamforge/logic/generation/Plateau.h"
#include "games/gloamforge/logic/generation/Realms.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

namespace
{

constexpr uint64_t EmberCaveStream = 0x12835B0145706FBE, EmberLandsStream = 0xC19BF174CF692694;

/// Per column: whether it or one around it is sea.
std::vector<char> EmberNearSea(const EmberSite& site)
{
    std::vector<char> near(site.Height.size());
    for (int z = 0; z < site.Spec.SizeZ; ++z)
        for (int x = 0; x < site.Spec.SizeX; ++x)
            if (!site.IsLand(x, z))
                for (int nz = std::max(0, z - 1); nz <= std::min(site.Spec.SizeZ - 1, z + 1); ++nz)
                    for (int nx = std::max(0, x - 1); nx <= std::min(site.Spec.SizeX - 1, x + 1); ++nx)
                        near[site.Column(nx, nz)] = true;
    return near;
}

// Besides the blocks, this sets Height to 17 in the 9 by 9 columns around the centre, because
// later steps find the ground through Height.
void LayEmberPlateau(EmberSite& site)
{
    ClearPlateau(site, EmberPlateau);
    FloorPlateau(site, EmberPlateau, site.EmberWoods ? Block::Grass : Block::Stone, site.EmberWoods ? Block::Dirt : Block::Stone);
    for (int z = site.CenterZ - 4; z <= site.CenterZ + 4; ++z)
        for (int x = site.CenterX - 4; x <= site.CenterX + 4; ++x)
            site.Height[site.Column(x, z)] = EmberPlateau;
    PlaceBeacon(site, EmberPlateau);
}

}

StageWorld BuildEmber(const StageSpec& spec)
{
    StageWorld world(VoxelGrid(spec.SizeX, spec.SizeY, spec.SizeZ));
    world.Realm = Realm::EmberDeep;
    EmberSite site(spec, world);
    EmberHeights(site);
    LayEmber(site);
    site.Home = EmberHome(site);

    // Caves stay in the ground, away from the beacon, and let no lava in.
    const std::vector<char> shores = EmberNearSea(site);
    SimRandom caves = site.Stream(EmberCaveStream);
    CarveCaves(site, caves, [&](int x, int y, int z) {
        // True refuses a cell: near the beacon from y 12 up, above the ground, or up to y 9 in a
        // column that is sea or touches it.
        return (site.SquaredFromCenter(x, z) <= 48 && y >= EmberPlateau - 5) || y > site.HeightAt(x, z) ||
               (y <= SeaLevel + 1 && shores[site.Column(x, z)]);
    });
    EmberCoal(site);
    EmberCrystals(site);
    EmberFungi(site);
    LayEmberPlateau(site);
    EmberGate(site);

    // A copy, so that site.Height keeps the real sea bed for later steps. A sea column of height 6
    // reads 0 here, while land of 9 and up is unchanged.
    std::vector<int> dry = site.Height;
    for (int& height : dry)
        if (height <= SeaLevel)
            height = 0;
    PlaceNewOres(site, dry);
    EmberBoarSpots(site);
    EmberFortresses(site);

    const CellSet keep = DeepKeepOut(site);
    SimRandom lands = site.Stream(EmberLandsStream);
    if (spec.Biome == Biome::BasaltDeltas)
        EmberDeltas(site, keep, lands);
    else if (spec.Biome == Biome::SoulValley)
        EmberSoulValley(site, keep, lands);
    EmberRoofDetail(site);
    return world;
}

}
