/*
 * Makes the level square around the beacon in three calls that belong in this order: clear the
 * cells above, close the ground below, then set beacon, torches and spawn cells. Clearing last
 * would remove the beacon, which stands at `base`.
 */
#include "games/gloamforge/logic/generation/Plateau.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

namespace
{

constexpr int Reach = 4, Headroom = 6;

template <typename Visit>
void EachColumn(const Site& site, Visit&& visit)
{
    for (int z = site.CenterZ - Reach; z <= site.CenterZ + Reach; ++z)
        for (int x = site.CenterX - Reach; x <= site.CenterX + Reach; ++x)
            visit(x, z);
}

}

void ClearPlateau(Site& site, int base)
{
    EachColumn(site, [&](int x, int z) {
        for (int y = base; y < base + Headroom; ++y)
            site.Grid.SetQuiet(x, y, z, Block::Air);
    });
}

void FloorPlateau(Site& site, int base, Block top, Block below)
{
    EachColumn(site, [&](int x, int z) {
        // Starts above the bedrock and fills only air, so stone and ore already there stay.
        for (int y = std::max(1, base - 4); y <= base - 2; ++y)
            if (site.Grid.Get(x, y, z) == Block::Air)
                site.Grid.SetQuiet(x, y, z, below);
        site.Grid.SetQuiet(x, base - 1, z, top);
    });
}

void PlaceBeacon(Site& site, int base)
{
    const Cell beacon{site.CenterX, base, site.CenterZ};
    site.Grid.SetQuiet(beacon, Block::Beacon);
    for (const Side& corner : {Side{-3, -3}, Side{3, -3}, Side{-3, 3}, Side{3, 3}})
        site.Grid.SetQuiet(beacon.Offset(corner.X, 0, corner.Z), Block::Torch);
    site.World.Beacon = beacon;
    site.World.Plateau = base;
    // Two columns from the beacon, inside the torches at three.
    for (size_t i = 0; i < EastFirst.size(); ++i)
        site.World.Spawns[i] = beacon.Offset(2 * EastFirst[i].X, 0, 2 * EastFirst[i].Z);
}

}
