#pragma once

#include <functional>
#include <string_view>

#include "games/quillnap/logic/map/Cm.h"
#include "games/quillnap/logic/map/ValleyLayout.h"
#include "platform/logic/SimRandom.h"

// What the valley's builders share, all in centimetres: its fixed ground, and how they look for a free place.
namespace Zuvo::Games::Quillnap::Logic
{

/// The forest's brook, from south to north.
inline constexpr std::array<Cm, 7> BrookCm{{
    {-9000, 153300}, {-10400, 155600}, {-8800, 158000}, {-10600, 160400}, {-9000, 162800}, {-10500, 165200}, {-9200, 167600},
}};

inline int NearCm(int biome) { return static_cast<int>(ValleyLayout::Biomes[biome].Near) * 100; }
inline int FarCm(int biome) { return static_cast<int>(ValleyLayout::Biomes[biome].Far) * 100; }

bool InPondCm(const Pool& pond, int x, int z, int margin);
/// Whether the biome has a pond and the point lies in it.
bool InPondCm(int biome, int x, int z, int margin);
bool InBrookCm(int x, int z, int margin);

/// The temple's two giants.
std::array<Cm, 2> StatuesCm();
/// The enchanted tree and its shrine.
std::array<Cm, 2> ForestFixedCm();

/// What stands in one biome so far.
struct BiomeGround
{
    std::vector<Cm> Nests;
    Cm Home;    ///< of its guardian
    std::vector<Cm> Lava;
    std::vector<Cm> Props;
    Cm Arena;

    /// Props that bodies and things must keep off.
    std::vector<Cm> BlockingProps() const;
};
using ValleyGround = std::array<BiomeGround, ValleyLayout::BiomeCount>;

/// A stretch on both sides of the road, edges included.
struct RoadSides
{
    int MinX, MaxX, MinZ, MaxZ;

    /// Side, distance and z, in this order.
    Cm Draw(Platform::Logic::SimRandom& rng) const;
};

using FitsAt = std::function<bool(int x, int z)>;

/// The first point that fits: of the drawn ones, else of a grid with this step, else the area's inner edge.
Cm FindSpot(Platform::Logic::SimRandom rng, int draws, const RoadSides& area, const FitsAt& fits);

/// Visits a grid over both sides, south to north and outward, until `visit` answers true.
bool ScanSides(const RoadSides& area, int step, const FitsAt& visit);

}
