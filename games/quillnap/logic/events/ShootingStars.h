#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "games/quillnap/logic/events/OpenSpots.h"

namespace Zuvo::Games::Quillnap::Logic
{

enum class StarState : uint8_t { Coming, Falling, Lying, Taken, Gone };

/// Falls at night and makes a mount of a pet. Times are room times.
struct ShootingStar
{
    int Index = 0;    ///< in the order of landing
    int Biome = 0;
    Vec3 Position{};
    double LandsAt = 0.0;
    bool Taken = false;
    std::string TakenBy;
    bool Landed = false;    ///< its landing was announced

    double FallsAt() const;
    double GoneAt() const;
    StarState StateAt(double now) const;
    bool Lying(double now) const { return StateAt(now) == StarState::Lying; }
    /// Bots keep away from it this long while people are in the room.
    bool LeftForPeople(double now) const;
};

namespace ShootingStars
{
inline constexpr int PerNight = 4;
inline constexpr double FallSeconds = 2.5, LieSeconds = 60;
inline constexpr float PickupReach = 1.5f;
inline constexpr double PoolBotWait = 45;
inline constexpr double FirstAfter = 8, LastBefore = 12;    ///< landings, after nightfall and before morning
inline constexpr float Spacing = 8.0f, RoadClearance = 10.0f, NestClearance = 3.0f;

// Elapsed room time
double NightStart(int cycle);
int NextNight(double elapsed);

double LandingAt(double nightStart, double u);
bool Fits(const ValleyLayout& layout, int biome, const Vec3& p, const std::vector<ShootingStar>& placed);
/// A night's stars in the order of landing. `nightStart` in room time.
std::vector<ShootingStar> Plan(const ValleyLayout& layout, Platform::Logic::SimRandom& rng, int open, double nightStart);
}

}
