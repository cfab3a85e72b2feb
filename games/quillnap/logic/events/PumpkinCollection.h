#pragma once

#include <string>
#include <vector>

#include "games/quillnap/logic/events/OpenSpots.h"
#include "games/quillnap/logic/events/Timetable.h"
#include "games/quillnap/logic/map/DimensionLayout.h"

namespace Zuvo::Games::Quillnap::Logic
{

struct Pumpkin
{
    int Index;
    int Biome;
    Vec3 Position;
    bool Taken = false;
    std::string TakenBy;
};

/// Every ten minutes pumpkins lie about in the dimension.
struct PumpkinCollection : Timetable<45, 600, 90>
{
    static constexpr int Count = 30;
    static constexpr float PickupReach = 1.5f;
    static constexpr int Candy = 3;
    static constexpr int PoolBotBudget = 6;    ///< that bots may take while people are in the room
    static constexpr float RoadClearance = 10.0f, NestClearance = 3.0f, Spacing = 4.0f;
    static constexpr float MinX = 2008.0f, MaxX = 2292.0f;

    /// A biome up to the open one; the farther, the likelier.
    static int BiomeFor(double u, int open);
    /// Whether a point of a dimension biome is free ground.
    static bool Open(const DimensionLayout& dimension, int biome, const Vec3& p, float roadClearance, float nestClearance,
                     float inset);
    static std::vector<Pumpkin> Place(const DimensionLayout& dimension, Platform::Logic::SimRandom& rng, int open);
};

}
