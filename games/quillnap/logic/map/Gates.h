#pragma once

#include "base/Math.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// Which biomes of the valley a speed stat opens. Gates open in order; the last biome opens by the wisps' trail instead.
namespace Gates
{
inline constexpr float PushBack = 0.3f;    ///< a closed gate stops a player this far before the biome

/// The last biome that opens by speed.
int LastSpeedGate();

/// The farthest open biome.
int OpenTo(double speedStat);
int OpenTo(double speedStat, bool forest);
/// By this gate alone, whatever the ones before it.
bool IsOpen(int biome, double speedStat);
bool IsOpen(int biome, double speedStat, bool forest);

/// How far north players may go when this is their farthest biome; infinite for the last.
float MaxZOf(int open);
inline float MaxZ(double speedStat) { return MaxZOf(OpenTo(speedStat)); }
inline float MaxZ(double speedStat, bool forest) { return MaxZOf(OpenTo(speedStat, forest)); }
Vec3 Clamp(const Vec3& position, double speedStat);
Vec3 Clamp(const Vec3& position, double speedStat, bool forest);
}

/// The same for the dimension's three biomes. The first is always open.
namespace DimensionGates
{
inline constexpr float PushBack = Gates::PushBack;

int OpenTo(double speedStat);
bool IsOpen(int biome, double speedStat);
float MaxZ(double speedStat);
}

}
