#pragma once

#include <vector>

#include "games/quillnap/logic/events/OpenSpots.h"
#include "games/quillnap/logic/events/Timetable.h"

namespace Zuvo::Games::Quillnap::Logic
{

struct Crystal
{
    int Index;
    Vec3 Position;
    int Biome;
    bool Taken = false;
};

/// The valley blooms, and crystals lie about for whoever comes first.
struct GreatBloom : Timetable<360, 600, 90>
{
    static constexpr int CrystalCount = 24;
    static constexpr float PickupReach = 1.5f;
    static constexpr float RoadClearance = 10.0f, NestClearance = 3.0f, Spacing = 4.0f;

    /// A biome up to the open one; the farther, the likelier.
    static int BiomeFor(double u, int open);
    static double Chance(int biome, int open);
    static bool Fits(const ValleyLayout& layout, int biome, const Vec3& p, const std::vector<Crystal>& placed);
    /// At most 24; a crystal that finds no free spot is left out.
    static std::vector<Crystal> Place(const ValleyLayout& layout, Platform::Logic::SimRandom& rng, int open);
};

}
