#include "engine/net/link/LinkClock.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <mutex>
#include <utility>

#include <enet/enet.h>
#include <enet/time.h>

#include "engine/world/HeldClock.h"
#include "engine/world/SharedClock.h"
#include "engine/world/World.h"

namespace Zuvo
{

namespace
{

constexpr double LongestLeap = 0.1;

std::atomic<double> Behind = 0.0;    ///< Seconds that have not passed here while the clock was held.
std::atomic<bool> WasHeld = false;

// While it is held
std::mutex Guard;
double HeldAt = 0.0;
double LastReal = 0.0;

}

/// Takes the place of ENet's own, which asks the clock on the wall: its links would end when somebody sets that.
extern "C" enet_uint32 enet_time_get()
{
    return static_cast<enet_uint32>(static_cast<uint64_t>(LinkClock::Now() * 1000.0));
}

double LinkClock::Steady()
{
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

double LinkClock::Now()
{
    if (!HeldClock::IsHeld() && !WasHeld)
        return SharedClock::Now() - Behind;
    const std::lock_guard lock(Guard);
    const bool isHeld = HeldClock::IsHeld(), wasHeld = WasHeld.exchange(isHeld);
    if (!isHeld)
    {
        if (wasHeld)
            Behind = SharedClock::Now() - HeldAt;
        return SharedClock::Now() - Behind;
    }
    const double real = Clock::Real();
    HeldAt = wasHeld ? HeldAt + std::clamp(real - LastReal, 0.0, LongestLeap) : std::ceil(SharedClock::Now() - Behind);
    LastReal = real;
    return HeldAt;
}

}
