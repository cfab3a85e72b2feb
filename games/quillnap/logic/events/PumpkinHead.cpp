/*
 * Holds the rules for the pumpkin heads: how many there are, what they pay, where they come up,
 * walk and jump. The functions return values and leave storing them to the caller; SpawnAt and
 * WanderFrom also advance the caller's random generator. PositionAt reads a lunge from its two
 * ends and its end time.
 */
#include "games/quillnap/logic/events/PumpkinHead.h"

#include <algorithm>

#include "games/quillnap/logic/events/BloodMoon.h"
#include "games/quillnap/logic/events/PumpkinCollection.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap::Logic
{

Vec3 PumpkinHead::PositionAt(double now) const
{
    if (State != HeadState::Lunge)
        return Position;
    // Counts back from the end: with 0.175 of the 0.35 seconds left, the head is halfway. The
    // clamp holds it at either end outside the lunge.
    const double left = std::clamp((Until - now) / HeadRules::LungeSeconds, 0.0, 1.0);
    return Lerp(LungeFrom, LungeTo, static_cast<float>(1.0 - left));
}

int HeadRules::CountFor(int people, bool anyone, bool bloodMoon)
{
    if (!anyone)
        return 0;
    // Three people give 4 + 2 * 3 = 10; from four on it stays at 12 unless the blood moon raises
    // it.
    const int count = std::min(Max, Base + PerPerson * std::max(0, people));
    return bloodMoon ? std::min(BloodMoonMax, static_cast<int>(std::round(BloodMoon::HeadFactor * count))) : count;
}

int HeadRules::Candy(int roll, bool bloodMoon)
{
    // The factor comes after the clamp, so a blood moon can pay more than CandyMax.
    return std::clamp(roll, CandyMin, CandyMax) * (bloodMoon ? BloodMoon::CandyFactor : 1);
}

std::optional<HeadRules::Spawn> HeadRules::SpawnAt(const DimensionLayout& dimension, Platform::Logic::SimRandom& rng, int open,
                                                   std::span<const Vec3> players)
{
    const int biome = PumpkinCollection::BiomeFor(rng.NextFloat(), open);
    const SpotDraw spot = DrawSpot(rng, DimensionLayout::Spec(biome), {1000, 13900, BandInset}, [&](const Vec3& p) {
        return PumpkinCollection::Open(dimension, biome, p, RoadClearance, NestClearance, BandInset) &&
               KeepsApart(p, players, std::identity(), SpawnClearance);
    });
    return spot.Fits ? std::optional<Spawn>({biome, spot.Position}) : std::nullopt;
}

Vec3 HeadRules::LungeEnd(const Vec3& from, const Vec3& target, int biome)
{
    const float way = Platform::Logic::Flat::DistanceXZ(from, target);
    // A target 10 metres off gives 0.7, so the jump ends after 7. A target at the same point takes
    // the other branch and avoids dividing by zero.
    const float reach = way > LungeMax ? LungeMax / way : 1.0f;
    const BiomeSpec& spec = DimensionLayout::Spec(biome);
    return {std::clamp(from.x + (target.x - from.x) * reach, 2006.0f, 2294.0f), 0.0f,
            std::clamp(from.z + (target.z - from.z) * reach, spec.Near + 2.0f, spec.Far - 2.0f)};
}

Vec3 HeadRules::WanderFrom(const DimensionLayout& dimension, Platform::Logic::SimRandom& rng, const Vec3& from,
                           const Vec3& home, int biome)
{
    const BiomeSpec& spec = DimensionLayout::Spec(biome);
    Vec3 goal = from;
    bool found = false;
    for (int i = 0; i < WanderTries; ++i)
    {
        const Vec3 p = rng.InsideCircleXZ({home.x, 0.0f, home.z}, WanderRadius);
        // Later tries still draw their point after one was found, so each call makes the same
        // number of draws. Points lie around home, which keeps the head from drifting off, but the
        // way is checked from where it stands.
        if (found || p.z < spec.Near + BandInset || p.z > spec.Far - BandInset || p.x < PumpkinCollection::MinX ||
            p.x > PumpkinCollection::MaxX || !dimension.ClearWay(from, p, Body))
            continue;
        goal = p;
        found = true;
    }
    return goal;
}

}
