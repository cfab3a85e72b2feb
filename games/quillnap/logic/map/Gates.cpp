/*
 * Works out how far north a speed stat lets a player go. `OpenTo` climbs from the first biome and
 * stops at the first closed gate; the z limit is then taken from the gate after the farthest open
 * biome, and `Clamp` applies it.
 */
#include "games/quillnap/logic/map/Gates.h"

#include <limits>

#include "games/quillnap/logic/map/DimensionLayout.h"
#include "games/quillnap/logic/map/ValleyLayout.h"

namespace Zuvo::Games::Quillnap::Logic
{

int Gates::LastSpeedGate()
{
    int biome = ValleyLayout::BiomeCount - 1;
    while (biome > 0 && ValleyLayout::Biomes[biome].OpensByTrail())
        --biome;
    return biome;
}

// Without the trail, a biome that opens by it stays closed whatever the speed.
int Gates::OpenTo(double speedStat) { return OpenTo(speedStat, false); }

int Gates::OpenTo(double speedStat, bool forest)
{
    int open = 0;
    while (open + 1 < ValleyLayout::BiomeCount)
    {
        const BiomeSpec& next = ValleyLayout::Biomes[open + 1];
        if (!(next.OpensByTrail() ? forest : speedStat >= next.Gate))
            break;
        ++open;
    }
    return open;
}

// Looks at one gate, so it can say yes while an earlier gate still stops the player; the overload
// with `forest` follows the whole chain.
bool Gates::IsOpen(int biome, double speedStat) { return biome < 1 || speedStat >= ValleyLayout::GateOf(biome); }

bool Gates::IsOpen(int biome, double speedStat, bool forest) { return biome < 1 || OpenTo(speedStat, forest) >= biome; }

float Gates::MaxZOf(int open)
{
    return open + 1 < ValleyLayout::BiomeCount ? ValleyLayout::Biomes[open + 1].Near - PushBack
                                               : std::numeric_limits<float>::infinity();
}

Vec3 Gates::Clamp(const Vec3& position, double speedStat) { return Clamp(position, speedStat, false); }

Vec3 Gates::Clamp(const Vec3& position, double speedStat, bool forest)
{
    // Only z is held back, and an infinite limit leaves it unchanged.
    return {position.x, position.y, std::min(position.z, MaxZ(speedStat, forest))};
}

int DimensionGates::OpenTo(double speedStat)
{
    int open = DimensionLayout::FirstBiome;
    while (open < DimensionLayout::LastBiome && speedStat >= DimensionLayout::Spec(open + 1).Gate)
        ++open;
    return open;
}

bool DimensionGates::IsOpen(int biome, double speedStat)
{
    // The range check matters: `OpenTo` is at least 10, so a valley biome such as 3 would
    // otherwise count as open.
    return DimensionLayout::IsDimensionBiome(biome) && OpenTo(speedStat) >= biome;
}

float DimensionGates::MaxZ(double speedStat)
{
    const int next = OpenTo(speedStat) + 1;
    // At 5,000,000 the farthest biome is 11, the next begins at 490 and the limit is 489.7. Past
    // the last biome `next` is 13, for which `Spec` would throw, so it is checked first.
    return DimensionLayout::IsDimensionBiome(next) ? DimensionLayout::Spec(next).Near - PushBack
                                                   : std::numeric_limits<float>::infinity();
}

}
