#pragma once

#include <cstdint>

namespace Zuvo::Games::Survival::Logic
{

/// Travels. Downed survivors can be revived; those who are out wait for dawn.
enum class LifeState : uint8_t { Alive, Downed, Out };

}
