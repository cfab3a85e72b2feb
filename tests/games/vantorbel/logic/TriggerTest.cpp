#include <gtest/gtest.h>

#include "games/vantorbel/logic/ClashTrigger.h"

using Zuvo::Games::Vantorbel::Logic::ClashTrigger;

TEST(TriggerTest, ATapGoesBeforeTheHeldButton)
{
    ClashTrigger trigger;
    trigger.Tap(10);
    EXPECT_TRUE(trigger.TapDue(10)) << "the first at once";
    trigger.Shot(10, true);
    EXPECT_FALSE(trigger.HoldDue(10.5f, true));
    EXPECT_TRUE(trigger.HoldDue(10.56f, true));
    EXPECT_FALSE(trigger.HoldDue(10.56f, false));
    trigger.Tap(10.1f);
    EXPECT_FALSE(trigger.TapDue(10.59f));
    EXPECT_TRUE(trigger.TapDue(10.61f));
    EXPECT_FALSE(trigger.HoldDue(10.61f, true));
    EXPECT_FALSE(trigger.TapDue(10.81f)) << "it has waited too long";
    EXPECT_TRUE(trigger.HoldDue(10.81f, true));
}

TEST(TriggerTest, OnlyEnemiesOnTheirFeetCanBeHurt)
{
    struct { int Target; bool IsDown, IsOut; double ProtectedUntil; bool CanHurt; } cases[] = {
        {1, false, false, 12, true}, {0, false, false, 0, false}, {1, true, false, 0, false},
        {1, true, true, 0, false},   {1, false, false, 12.1, false}};
    for (const auto& c : cases)
        EXPECT_EQ(ClashTrigger::CanHurt(0, c.Target, c.IsDown, c.IsOut, c.ProtectedUntil, 12), c.CanHurt);
}
