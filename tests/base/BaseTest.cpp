/*
 * Pins down the exact conventions that callers of the base helpers depend on: rotation order and
 * signs, rounding, text lengths and formatting, event lifetime and rate limits. Each test builds
 * its own objects, so they share no state and can run in any order. The limiter tests pass the
 * time in as plain numbers, so no real clock is involved, but their calls build on one another and
 * must keep their sequence.
 */
#include <gtest/gtest.h>

#include "base/Allowance.h"
#include "base/Color.h"
#include "base/Event.h"
#include "base/Math.h"
#include "base/Pace.h"
#include "base/Text.h"

using namespace Zuvo;

namespace
{

// Measures the distance between the points, so the tolerance covers the whole vector rather than
// each axis. A NaN fails too.
void ExpectNear(const Vec3& a, const Vec3& b)
{
    EXPECT_NEAR(glm::length(a - b), 0.0f, 1e-4f) << a.x << " " << a.y << " " << a.z << " is not " << b.x << " " << b.y << " " << b.z;
}

}

TEST(Rotation, AnglesMeanWhatEveryRigReliesOn)
{
    ExpectNear(Euler(30, 0, 0) * Forward, {0, -0.5f, std::sqrt(0.75f)});    // positive pitch looks down
    ExpectNear(Euler(0, 90, 0) * Forward, Right);                           // heading 90 is +x
    ExpectNear(Euler(0, 0, 90) * Right, Up);                                // roll turns +x toward +y
    // Pitch leaves +x alone, then heading takes it to -z. The reverse order would end at +y.
    ExpectNear(Euler(90, 90, 0) * Right, {0, 0, -1});                       // x before y
    EXPECT_FLOAT_EQ(HeadingOf({1, 0, 0}), 90.0f);

    // Compares rotations, not angles: at pitch 90 or 270 many angle triples describe the same
    // rotation.
    for (const Vec3 angles : {Vec3(10, 200, 330), Vec3(350, 5, 90), Vec3(90, 40, 0), Vec3(270, 300, 0)})
        EXPECT_NEAR(AngleBetween(Euler(angles), Euler(EulerAngles(Euler(angles)))), 0.0f, 0.1f);
}

TEST(Rotation, LookRotationStaysFinite)
{
    EXPECT_EQ(LookRotation(Zero), NoRotation);
    for (const Vec3 direction : {Vec3(0, 1, 0), Vec3(0, -1, 0), Vec3(1, 0, 0), Vec3(-2, 3, 0.5f)})
        ExpectNear(LookRotation(direction) * Forward, Normalize(direction));
    // Opposite vectors have a zero cross product, so the turning axis must come from elsewhere.
    ExpectNear(FromToRotation(Up, {0, -1, 0}) * Up, {0, -1, 0});
}

TEST(Angles, TakeTheShortWay)
{
    EXPECT_FLOAT_EQ(DeltaAngle(350, 10), 20);
    EXPECT_FLOAT_EQ(DeltaAngle(10, 350), -20);
    EXPECT_FLOAT_EQ(DeltaAngle(0, 180), 180);
    // Both half turns give +180, never -180.
    EXPECT_FLOAT_EQ(DeltaAngle(0, -180), 180);
}

TEST(Color, BytesRoundHalvesToEvenAndHuesAreExact)
{
    EXPECT_EQ(Color32(Color(0.5f, 2.0f, -1.0f)), Color32(128, 255, 0));
    EXPECT_EQ(Color::Parse("#FFC857"), Color::Hex(0xFFC857));
    EXPECT_FALSE(Color::Parse("#FFC85").has_value());
    EXPECT_EQ(Color32(Color::Hsv(1 / 3.0f, 1, 1)), Color32(0, 255, 0));
    EXPECT_EQ(Color32(Color::Hsv(0.9f, 0.5f, 0.8f)), Color32(Color::Hsv(Color::Hsv(0.9f, 0.5f, 0.8f).ToHsv().x, 0.5f, 0.8f)));
}

TEST(Text, CountsWhatTheRulesCount)
{
    // Four letters, a space and a surrogate pair: 4 + 1 + 2 units.
    EXPECT_EQ(Utf16Length("سلام 🏮"), 7u);
    EXPECT_EQ(CodePointCount("سلام 🏮"), 6u);
    EXPECT_EQ(FromUtf16(ToUtf16("سلام 🏮")), "سلام 🏮");
    // Letters take two bytes here, so a limit of 5 falls back to 4 instead of splitting the third.
    EXPECT_EQ(CutUtf8("سلام", 5), "سل");
    EXPECT_EQ(Trim(" \u00A0\tسلام \n"), "سلام");
    EXPECT_FALSE(IsValidUtf8("ab\xC3"));
    EXPECT_FALSE(IsValidUtf8("\xED\xA0\x80"));
    EXPECT_EQ(ToUtf32("a\xFF" "b"), U"a\uFFFDb");
    EXPECT_FALSE(ParseNumber<int>("12 ").has_value());
}

TEST(Text, ComposesLikeTheLanguageTablesExpect)
{
    EXPECT_EQ(ComposeText("{0} از {1} {{نفر}}", {"3", 8}), "3 از 8 {نفر}");
    // 2.25 is a tie and goes to the even 2.2; a negative width pads on the right.
    EXPECT_EQ(ComposeText("{0:00}:{1:00} {2:0.0} {3,4}|{3,-3}|", {7, 65, 2.25, 9}), "07:65 2.2    9|9  |");
    for (const char* broken : {"{1}", "{", "}", "{x}", "{0"})
        EXPECT_FALSE(ComposeText(broken, {1}).has_value()) << broken;
}

TEST(Event, HandlersMayLeaveWhileItIsRaised)
{
    auto event = std::make_unique<Event<int>>();
    std::vector<int> calls;
    Subscription second;
    const Subscription first = event->Subscribe(
        [&](int value)
        {
            calls.push_back(value);
            // Runs during the first raise, before the second handler's turn, so -1 must never be
            // recorded.
            second.Reset();
        });
    second = event->Subscribe([&](int) { calls.push_back(-1); });
    event->Raise(1);
    event->Raise(2);
    EXPECT_EQ(calls, (std::vector<int>{1, 2}));

    // Destroys the event inside its own raise; the subscriptions outlive it.
    event->Always([&](int) { event.reset(); });
    event->Raise(3);
    EXPECT_EQ(calls.back(), 3);
}

TEST(Allowance, LetsABurstThroughAndThenARate)
{
    Allowance budget(3, 2);
    const double start = 1000.0;
    for (const bool allowed : {true, true, true, false, false})
        EXPECT_EQ(budget.Take(start), allowed);
    EXPECT_FALSE(budget.Take(start + 0.25)) << "half a request has come back";
    // Half a second at 2 per second restores exactly one.
    EXPECT_TRUE(budget.Take(start + 0.5));
    EXPECT_EQ(budget.Left(start + 3600), 3.0) << "an idle hour saves up no more than a burst";

    EXPECT_FALSE(budget.Take(start + 3600, 3.5));
    EXPECT_TRUE(budget.Take(start + 3600, 3.0)) << "what was refused has cost nothing";
}

TEST(Pace, LetsTheNextThroughOnlyAWhileLater)
{
    Pace pace(2);
    EXPECT_TRUE(pace.Take(0)) << "the first at once, even as the clock begins";
    EXPECT_FALSE(pace.Take(1.5));
    EXPECT_TRUE(pace.Take(2)) << "a refusal doesn't begin the time anew";
    pace.Restart(3.5);
    EXPECT_FALSE(pace.Ready(5));
    // Counted from the restart: 3.5 + 2. Asking leaves the last time unchanged.
    EXPECT_TRUE(pace.Ready(5.5));
    EXPECT_EQ(pace.Last(), 3.5);
}
