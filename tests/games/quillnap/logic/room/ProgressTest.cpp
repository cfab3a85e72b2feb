/*
 * Runs whole simulated careers through ProgressSim and checks the reports: for three seeds, when
 * each gate opened and how much was earned and hatched, then the egg, candy and trip counts of an
 * hour with the graveyard.
 */
#include <gtest/gtest.h>

#include "games/quillnap/logic/room/ProgressSim.h"

using namespace Zuvo::Games::Quillnap::Logic;

/// Prints the way of a new player. Every gate opens, none at once and none after days.
TEST(Progress, TheEconomyHasNoDeadEndAndDoesNotRunAway)
{
    const struct
    {
        int Biome;
        double AtLeast, AtMost;    // minutes
    } gates[] = {{1, 2, 10},    {2, 8, 40},    {3, 25, 90},    {4, 60, 240},
                 {5, 120, 480}, {6, 240, 900}, {7, 360, 1500}, {8, 600, 2400}};
    for (const uint64_t seed : {1, 2, 3})
    {
        const ProgressSim::Report report = ProgressSim::Run({.Seed = seed, .TiersByGate = true});
        printf("seed %d: %s\n", static_cast<int>(seed), report.ToString().c_str());
        // The bands overlap, gate 2 at 8 to 40 minutes and gate 3 at 25 to 90, so only this
        // running value catches two gates that open together or in the wrong order.
        double before = 0.0;
        for (const auto& [biome, atLeast, atMost] : gates)
        {
            const double minutes = report.GateSeconds[biome] / 60.0;
            EXPECT_TRUE(minutes > before && minutes >= atLeast && minutes <= atMost)
                << biome << " after " << minutes << " minutes";
            before = minutes;
        }
        EXPECT_LT(report.Farm.Money, 1e15);
        EXPECT_GT(report.Hatched, 100);
    }
}

TEST(Progress, TheGraveyardIsFarmedThroughThePortal)
{
    const ProgressSim::Report report = ProgressSim::Run({.MaxSeconds = 3600.0, .Graveyard = true});
    EXPECT_GT(report.GraveyardEggs, 10);
    EXPECT_EQ(report.Candy, report.GraveyardEggs * 10);
    EXPECT_GE(report.PortalTrips, report.GraveyardEggs);
    EXPECT_EQ(ProgressSim::Run({.MaxSeconds = 600.0}).PortalTrips, 0);
}
