#pragma once

#include "games/gloamforge/logic/world/Cell.h"

namespace Zuvo::Games::Gloamforge::Logic::CellHash
{

/// A number that belongs to a cell of a stage. Not mixed yet: whoever uses it multiplies and folds it.
constexpr uint64_t Of(const Cell& c, uint64_t seed)
{
    return static_cast<uint32_t>(c.X) * 0x9E3779B97F4A7C15u ^ static_cast<uint32_t>(c.Z) * 0x165667B19E3779F9u ^
           static_cast<uint32_t>(c.Y) * 0xC2B2AE3D27D4EB4Fu ^ seed;
}

constexpr uint64_t Fold(uint64_t h) { return h ^ h >> 33; }
constexpr uint64_t MixOnce(uint64_t h) { return Fold(h) * 0xFF51AFD7ED558CCDu; }
constexpr uint64_t MixTwice(uint64_t h) { return Fold(MixOnce(h)) * 0xC4CEB9FE1A85EC53u; }

/// 0 up to but not including 1, from the top bits.
constexpr float Share(uint64_t h) { return static_cast<float>(h >> 40) * 0x1p-24f; }

}
