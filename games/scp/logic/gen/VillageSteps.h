#pragma once

#include "games/scp/logic/gen/GenTools.h"

// The steps of the village's builder.
namespace Zuvo::Games::Scp::Logic::SiteGen
{

/// Lays the roads; the main road's row.
int VillageRoads(VillagePlan& plan, SimRandom& rng);
void VillagePlots(VillagePlan& plan, SimRandom& rng, const SiteSpec& spec);

/// Writes a tile and what it is made of.
void SetGround(SiteMap& map, int x, int z, Tile tile, Ground ground);
inline void PlantTree(SiteMap& map, int x, int z) { SetGround(map, x, z, Tile::Wall, Ground::Tree); }
inline bool FreeFloor(const SiteMap& map, int x, int z) { return map.At(x, z) == Tile::Floor && !map.Road[map.Index(x, z)]; }

void RoadTiles(SiteMap& map, int cell);
void Building(SiteMap& map, int cell);
void Field(SiteMap& map, int cell, SimRandom& rng);
void Copse(SiteMap& map, int cell, SimRandom& rng);
void Lake(SiteMap& map, int cell);
/// The players came in it, and leave in it.
void Truck(SiteMap& map);
void VillageLamps(SiteMap& map);
void VillageSpots(SiteMap& map, SimRandom& rng);

}
