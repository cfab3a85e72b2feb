#pragma once

#include <cstdint>

// What creatures are doing, as everybody sees it. All of it travels.
namespace Zuvo::Games::Survival::Logic
{

enum class AnimalState : uint8_t { Idle, Wander, Flee, Chase, Attack, Return, Stunned, Dead };
enum class CultState : uint8_t { Idle, Wander, March, Chase, Attack, Cast, Return, Stunned, Dead };
enum class NightwalkerState : uint8_t { Gone, Watching, Leaving, Hunting, Frozen };
enum class ZombieState : uint8_t { Idle, Wander, Investigate, Chase, Attack, Lurk, Return, Stunned, Retreat, Dead };

}
