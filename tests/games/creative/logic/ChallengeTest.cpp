#include <gtest/gtest.h>

#include "games/creative/logic/ChallengeRound.h"

using namespace Zuvo::Games::Creative::Logic;

TEST(ChallengeTest, ARoundFromTheFirstArrivalToTheEnd)
{
    ChallengeRound round(ChallengeRound::BuildSeconds);
    EXPECT_FALSE(round.Tick(1e9)) << "it waits for players";
    round.PlayerArrived(100, 1, 4);
    EXPECT_EQ(round.PhaseEndsAt(), 120);
    round.PlayerArrived(105, 4, 4);
    round.PlayerArrived(106, 4, 4);
    EXPECT_EQ(round.PhaseEndsAt(), 108) << "a full room doesn't wait, and nobody who comes back delays it";

    const struct
    {
        double End;
        ChallengePhase Next;
    } phases[] = {{108, ChallengePhase::Building}, {468, ChallengePhase::Showcase}, {488, ChallengePhase::Over}};
    for (const auto& phase : phases)
    {
        EXPECT_FALSE(round.Tick(phase.End - 0.001));
        EXPECT_TRUE(round.Tick(phase.End));
        EXPECT_EQ(round.Phase(), phase.Next);
        EXPECT_EQ(round.CanBuild(), phase.Next == ChallengePhase::Building);
        round.PlayerArrived(phase.End, 4, 4);
    }
    EXPECT_FALSE(round.Tick(1e9));
    EXPECT_EQ(round.BuildStartedAt(), 108);
}

TEST(ChallengeTest, EverybodySeesTheSameTheme)
{
    EXPECT_EQ(ChallengeRound::ThemeFor(""), "cozy_cabin");
    EXPECT_EQ(ChallengeRound::ThemeFor("a"), "lantern_tower");
    EXPECT_EQ(ChallengeRound::ThemeFor("2f1c7a90-5c0e-4d0e-9b1f-0a9d4f0c3b21"), "cozy_cabin") << "the sum wraps";
    EXPECT_EQ(ChallengeRound::ThemeFor("جزیره 😀"), "ghost_ship") << "it counts 16-bit units";
}
