#pragma once

#include <cmath>
#include <cstdint>
#include <functional>
#include <limits>
#include <string>

#include "base/Math.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"

namespace Zuvo::Games::Quillnap::Logic
{
struct SimPlayer;
}

/// What all records of this folder share: numbers travel in small whole units, rounded with halves to the even one and cut to
/// what their field holds. So a value changes, and is sent, only when players could see it.
namespace Zuvo::Games::Quillnap::Wire
{

inline constexpr uint16_t NoSpecies = Logic::SpeciesCatalog::None;

/// The network id of a user's player; 0 for nobody.
using AgentOf = std::function<uint64_t(const std::string& userId)>;
/// Null for players who are not in the room.
using PlayerOf = std::function<const Logic::SimPlayer*(const std::string& userId)>;

template <typename Field>
constexpr Field Fit(int64_t value)
{
    using Limits = std::numeric_limits<Field>;
    return static_cast<Field>(std::clamp<int64_t>(value, Limits::min(), Limits::max()));
}
template <typename Field>
Field Round(double value)
{
    using Limits = std::numeric_limits<Field>;
    return std::isnan(value) ? Field{} : static_cast<Field>(std::clamp<double>(std::nearbyint(value), Limits::min(), Limits::max()));
}

inline int16_t Dm(float metres) { return Round<int16_t>(metres * 10.0f); }
inline int32_t Cm(float metres) { return Round<int32_t>(double(metres) * 100.0); }
inline Vec3 FromDm(int x, int z) { return {static_cast<float>(x) / 10.0f, 0.0f, static_cast<float>(z) / 10.0f}; }
inline Vec3 FromCm(int x, int z) { return {static_cast<float>(x) / 100.0f, 0.0f, static_cast<float>(z) / 100.0f}; }

/// 0 to 360, both included.
inline int16_t Degrees(float yaw) { return Round<int16_t>(std::clamp(Wrap(yaw, 360.0f), 0.0f, 360.0f)); }
/// 0 to 359.
inline int16_t Heading(float yaw) { return static_cast<int16_t>(Degrees(yaw) % 360); }

/// A pet's size factor in percent.
inline uint8_t Percent(double factor) { return Round<uint8_t>(factor * 100.0); }

/// Players' ids in records that have 32 bits for them.
constexpr uint32_t TargetOf(uint64_t agent) { return agent <= std::numeric_limits<uint32_t>::max() ? static_cast<uint32_t>(agent) : 0; }

constexpr double SecondsUntil(double at, double now) { return at > now ? at - now : 0.0; }

/// A number as one of an enumeration's first `count` values; its first for anything else.
template <typename Enum>
constexpr Enum KindOf(int value, int count)
{
    return static_cast<Enum>(value >= 0 && value < count ? value : 0);
}

}
