/*
 * Plans the stars of a night and tells from the clock what has become of each. Plan draws a
 * landing time, a biome and a spot per star, and Fits holds a spot to its clearances and to the
 * distance from stars already placed. Apart from being taken, a star's state is never stored but
 * follows from LandsAt.
 */
#include "games/quillnap/logic/events/ShootingStars.h"

#include <algorithm>

#include "games/quillnap/logic/events/EggClock.h"
#include "games/quillnap/logic/events/GreatBloom.h"

namespace Zuvo::Games::Quillnap::Logic
{

double ShootingStar::FallsAt() const { return LandsAt - ShootingStars::FallSeconds; }
double ShootingStar::GoneAt() const { return LandsAt + ShootingStars::LieSeconds; }

StarState ShootingStar::StateAt(double now) const
{
    // Taken outranks the clock, so a picked star never turns into Gone.
    if (Taken)
        return StarState::Taken;
    if (now < FallsAt())
        return StarState::Coming;
    return now < LandsAt ? StarState::Falling : now < GoneAt() ? StarState::Lying : StarState::Gone;
}

bool ShootingStar::LeftForPeople(double now) const { return now < LandsAt + ShootingStars::PoolBotWait; }

double ShootingStars::NightStart(int cycle) { return EggClock::DaySeconds + EggClock::CycleSeconds * std::max(0, cycle); }

int ShootingStars::NextNight(double elapsed)
{
    const int cycle = EggClock::Cycle(elapsed);
    // A night that starts at exactly `elapsed` still counts as the next one.
    return elapsed > NightStart(cycle) ? cycle + 1 : cycle;
}

double ShootingStars::LandingAt(double nightStart, double u)
{
    return nightStart + FirstAfter + (EggClock::NightSeconds - FirstAfter - LastBefore) * std::clamp(u, 0.0, 1.0);
}

bool ShootingStars::Fits(const ValleyLayout& layout, int biome, const Vec3& p, const std::vector<ShootingStar>& placed)
{
    return ForestSpots::Open(layout, biome, p, RoadClearance, NestClearance) &&
           KeepsApart(p, placed, &ShootingStar::Position, Spacing);
}

std::vector<ShootingStar> ShootingStars::Plan(const ValleyLayout& layout, Platform::Logic::SimRandom& rng, int open,
                                              double nightStart)
{
    open = std::clamp(open, 0, ValleyLayout::BiomeCount - 1);
    std::vector<ShootingStar> stars;
    for (int i = 0; i < PerNight; ++i)
    {
        ShootingStar star;
        // The order of the draws decides what a given random sequence yields, so swapping them
        // changes the stars.
        star.LandsAt = LandingAt(nightStart, rng.NextFloat());
        star.Biome = GreatBloom::BiomeFor(rng.NextFloat(), open);
        const SpotDraw spot = DrawSpot(rng, ValleyLayout::Biomes[star.Biome], ValleySpots,
                                       [&](const Vec3& p) { return Fits(layout, star.Biome, p, stars); });
        star.Position = spot.Position;
        // A star without a fitting spot is dropped, so a night can have fewer than PerNight.
        if (spot.Fits)
            stars.push_back(star);
    }
    std::ranges::stable_sort(stars, {}, &ShootingStar::LandsAt);
    // Indexes come after sorting, since they stand for the order of landing; the address within
    // the vector gives the place.
    for (ShootingStar& star : stars)
        star.Index = static_cast<int>(&star - stars.data());
    return stars;
}

}
