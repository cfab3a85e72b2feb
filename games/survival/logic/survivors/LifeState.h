#pragma once

#include <cstdint>

namespace Zuvo::Games::Survival::Logic
{

/// Travels. Who is downed can be revived; who is out waits for dawn.
enum class LifeState : uint8_t { Alive, Downed, Out };

}
