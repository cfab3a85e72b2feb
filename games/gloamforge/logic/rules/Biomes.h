#pragma once

#include <cstdint>

namespace Zuvo::Games::Gloamforge::Logic
{

enum class Realm : uint8_t { Overworld, EmberDeep, FarIsles };

enum class Biome : uint8_t
{
    Meadow, Birch, Autumn, Taiga, Desert, Swamp, Mesa, Mushroom, Ashlands, PaleGarden,    //  0: the overworld
    EmberWastes, CrimsonWood, WarpedWood, SoulValley, BasaltDeltas,                       // 10: the ember realm
    PaleIsles, EchoGrove, Spires, Shards, Hollows, LastIsle,                              // 15: the far isles
};

enum class TreeShape : uint8_t { Oak, Birch, Spruce, Cactus, Willow, Dead, Mushroom, PaleOak, HugeFungus, Echo };

/// Which land each stage shows, and what a land is like.
namespace Biomes
{

inline constexpr int PaleGardenFrom = 35;    ///< Silent stages of the overworld play in the pale garden from here.

Biome For(int stage);
/// How many earlier stages showed the same land.
int VisitOf(int stage);
Realm RealmOf(Biome biome);
TreeShape Trees(Biome biome);
/// Factors on the height of hills and the number of trees.
float HillScale(Biome biome);
float TreeScale(Biome biome);

}

}
