/*
 * Reports on a running raid and builds its swarm. Opens turns the players' open biomes into one
 * limit per drone, and Place draws one drone for each limit, up to Max. DriftPoint derives a
 * position from the spot and the angle, while InZap measures from the stored Position, so a
 * changed angle has no effect there until a new point is stored.
 */
#include "games/quillnap/logic/events/DroneRaid.h"

#include <algorithm>
#include <cmath>

#include "games/quillnap/logic/events/GreatBloom.h"
#include "games/quillnap/logic/events/WireHealth.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap::Logic
{

int DroneRaid::Left() const
{
    return static_cast<int>(std::ranges::count_if(Drones, [](const Drone& drone) { return !drone.Down(); }));
}

double DroneRaid::SecondsLeft(double now) const
{
    return Stage == RaidStage::None ? 0.0 : std::max(0.0, (Stage == RaidStage::Warning ? StartsAt : EndsAt) - now);
}

uint8_t DroneRaid::HpByte(int drone) const
{
    const Drone* d = At(drone);
    // At gives null for a bad index, which also ends up as 0 here.
    return d && !d->Down() ? WireHealth(d->Hp, d->MaxHp) : 0;
}

// Number and the three times keep their old values; SecondsLeft ignores the times while the stage
// is None.
void DroneRaid::Reset()
{
    Stage = RaidStage::None;
    Drones.clear();
    Downed = 0;
}

// Nobody gives 6 drones, three people 12, and five or more 16.
int DroneRules::CountFor(int people) { return std::min(Max, Base + PerPerson * std::max(0, people)); }

std::vector<int> DroneRules::Opens(std::span<const int> people, std::span<const int> others)
{
    const auto lowest = [](std::span<const int> opens) {
        int low = -1;
        for (int open : opens)
            if (open >= 0 && (low < 0 || open < low))
                low = open;
        return low;
    };
    // Farms that still load are skipped here. If no person has a loaded one, the lowest of the
    // others decides, and failing that biome 0.
    int low = lowest(people);
    if (low < 0)
        low = std::max(0, lowest(others));

    const auto count = static_cast<size_t>(CountFor(static_cast<int>(people.size())));
    std::vector<int> limits(Base, low);
    // Going round by round gives each person a first drone before anyone's second when the cap
    // cuts the list. People with 2 and 5 open get six limits of 2, then 2, 5, 2, 5.
    for (int round = 0; round < PerPerson; ++round)
        for (int open : people)
            if (limits.size() < count)
                limits.push_back(open < 0 ? low : open);
    return limits;
}

std::vector<Drone> DroneRules::Place(Platform::Logic::SimRandom& rng, int open, int count, double startsAt)
{
    return Place(rng, std::vector<int>(static_cast<size_t>(std::clamp(count, 0, Max)), open), startsAt);
}

std::vector<Drone> DroneRules::Place(Platform::Logic::SimRandom& rng, std::span<const int> opens, double startsAt)
{
    std::vector<Drone> drones;
    for (int open : opens.first(std::min(opens.size(), static_cast<size_t>(Max))))
    {
        Drone drone;
        drone.Index = static_cast<int>(drones.size());
        drone.Biome = GreatBloom::BiomeFor(rng.NextFloat(), std::clamp(open, 0, ValleyLayout::BiomeCount - 1));
        // High enough to hang over anything. Where the others leave no room, two may meet.
        drone.Spot = DrawSpot(rng, ValleyLayout::Biomes[drone.Biome], {0, 15200, BandInset},
                              [&](const Vec3& p) { return KeepsApart(p, drones, &Drone::Spot, Spacing); }).Position;
        drone.Height = MinHeight + (MaxHeight - MinHeight) * rng.NextFloat();
        drone.Samples = rng.Range(MinSamples, MaxSamples + 1);
        drone.CarriesPart = rng.NextFloat() < PartChance;
        // One draw sets both the first zap and the place on the circle, which spreads the zaps
        // over one interval: 0.5 gives a zap 5 seconds after the start and an angle of Pi.
        const float phase = rng.NextFloat();
        drone.NextZapAt = startsAt + FirstZap + ZapEvery * phase;
        drone.DriftAngle = 2.0f * Pi * phase;
        drone.DriftWay = rng.Range(0, 2) == 1 ? -1 : 1;
        drone.Hp = drone.MaxHp = Hp;
        // Needs Spot, Height and DriftAngle, so it comes after them.
        drone.Position = DriftPoint(drone);
        drones.push_back(drone);
    }
    return drones;
}

Vec3 DroneRules::DriftPoint(const Drone& drone)
{
    return {drone.Spot.x + DriftRadius * static_cast<float>(std::cos(double(drone.DriftAngle))), drone.Height,
            drone.Spot.z + DriftRadius * static_cast<float>(std::sin(double(drone.DriftAngle)))};
}

bool DroneRules::InZap(const Drone& drone, const Vec3& body)
{
    return Platform::Logic::Flat::DistanceXZ(drone.Position, body) <= ZapRadius;
}

}
