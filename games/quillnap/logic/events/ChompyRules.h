#pragma once

#include "base/Math.h"

/// Three crates, open to slingshots, hide a pet's egg. A farm holds them as bits of a mask.
namespace Zuvo::Games::Quillnap::Logic::ChompyRules
{

inline constexpr int CrateCount = 3, CratesMask = 7, EggBit = 8;
inline constexpr int CrateBiomes[] = {4, 5, 7};
inline constexpr float SoundRange = 10.0f, CrateHeight = 0.5f;

constexpr bool Opened(int mask, int crate) { return crate >= 0 && crate < CrateCount && (mask >> crate & 1) != 0; }
int OpenedCount(int mask);
constexpr bool Given(int mask) { return (mask & EggBit) != 0; }
/// All open and the egg not yet given.
constexpr bool Owed(int mask) { return (mask & (CratesMask | EggBit)) == CratesMask; }
constexpr Vec3 AimPoint(const Vec3& spot) { return {spot.x, CrateHeight, spot.z}; }

}
