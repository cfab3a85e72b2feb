#include "games/quillnap/logic/room/Chase.h"

#include "games/quillnap/logic/room/GuardianBrain.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap::Logic::Chase
{

namespace Flat = Platform::Logic::Flat;

float SafeZ(int biome) { return Spaces::Spec(biome)->Near - GuardianBrain::EscapeMargin; }

bool Escapes(const Run& run)
{
    constexpr float Tick = 0.05f;
    const Vec3 way = Flat::DirectionXZ(run.From, run.Toward);
    const Vec3 stride = (way == Zero ? -Forward : way) * run.CarrierSpeed * Tick;
    const float reach = run.Margin + GuardianBrain::CatchRadius;

    Vec3 carrier = run.From, guardian = run.Guardian;
    if (carrier.z < run.SafeZ)
        return true;
    for (float t = 0.0f; t < GuardianBrain::ChaseSeconds; t += Tick)
    {
        carrier += stride;
        const float distance = Flat::DistanceXZ(carrier, guardian);
        if (distance <= reach)
            return false;
        if (t >= GuardianBrain::AlertSeconds)
            guardian += Flat::DirectionXZ(guardian, carrier) * std::min(run.GuardianSpeed * Tick, distance);
        if (carrier.z < run.SafeZ)
            return true;
    }
    return true;
}

}
