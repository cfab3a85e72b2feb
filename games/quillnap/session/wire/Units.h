#pragma once

#include <functional>
#include <string>

#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/room/WireNumbers.h"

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

inline int16_t Dm(float metres) { return Round<int16_t>(metres * 10.0f); }
inline int32_t Cm(float metres) { return Round<int32_t>(double(metres) * 100.0); }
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

}
