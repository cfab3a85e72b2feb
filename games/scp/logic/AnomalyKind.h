#pragma once

#include <cstdint>

namespace Zuvo::Games::Scp::Logic
{

/// Every kind of anomaly that can walk a site. The values travel to clients.
enum class AnomalyKind : uint8_t
{
    None = 0,
    Sculpture = 1,
    ShyGuy = 2,
    OldMan = 3,
    Doctor = 4,
    Patient = 5,
    Voices = 6,
    SleepKiller = 7,
    Burning = 8,
    Plague = 9,
    Shadow = 10,
    Haunt = 11,
    Mimic = 12,
    Reptile = 13,
    Onlooker = 14,
    Jumper = 15,
    Doorman = 16,
    Ai = 17,
    Staff = 18,
    Mask = 19,
    Mannequin = 20,
    Breeder = 21,
    Egg = 22,
    Woods = 23,
    Skeleton = 24,
    Shroud = 25,
    Face = 26,
    Vase = 27,
    Potling = 28,
    Malo = 29,
    Yarn = 30,
    Bee = 31,
    Startler = 32,
    Prowler = 33,
    Volga = 34,
    Jar = 35,
    Chill = 36,
    Reflection = 37,
};

/// An anomaly's `Ref` while it refers to no door, cell or mirror.
inline constexpr uint16_t NoRef = 65535;

}
