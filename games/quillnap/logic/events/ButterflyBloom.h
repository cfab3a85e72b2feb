#pragma once

#include <string>
#include <vector>

#include "games/quillnap/logic/events/OpenSpots.h"
#include "games/quillnap/logic/events/Timetable.h"

namespace Zuvo::Games::Quillnap::Logic
{

struct Butterfly
{
    int Index;
    int Biome;
    Vec3 Spot;      ///< the middle of the circle it flutters on
    float Phase;    ///< radians
    int Way;        ///< +1 or -1
    bool Caught = false;
    std::string CaughtBy;

    /// `since`: seconds after the bloom began. A phone draws it where the server catches it.
    Vec3 PositionAt(double since) const;
};

/// Every fourth dawn, for players with a net.
struct ButterflyBloom : Timetable<1335, 1800, 90>
{
    static constexpr int FirstDawn = 3, EveryDawns = 4;
    static constexpr int Count = 30;
    static constexpr float CatchReach = 2.0f;
    static constexpr double HoldSeconds = 0.4;
    static constexpr int PoolBotBudget = 6;    ///< that bots may catch while people are in the room
    static constexpr int ForestWeight = 3;
    static constexpr float FlutterRadius = 1.2f, FlutterSpeed = 0.8f, Height = 1.3f, Bob = 0.35f;
    static constexpr float RoadClearance = 10.0f, NestClearance = 3.0f, Spacing = 5.0f;

    /// The day whose morning follows.
    static constexpr int DawnOf(int k) { return FirstDawn + EveryDawns * std::max(0, k); }
    static double Weight(int biome);
    static int BiomeFor(double u, int open);
    static double Chance(int biome, int open);
    static bool Fits(const ValleyLayout& layout, int biome, const Vec3& p, const std::vector<Butterfly>& placed);
    static std::vector<Butterfly> Place(const ValleyLayout& layout, Platform::Logic::SimRandom& rng, int open);
};

}
