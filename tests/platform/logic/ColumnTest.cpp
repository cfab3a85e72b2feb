#include <gtest/gtest.h>

#include "base/Text.h"
#include "platform/logic/ColumnFeed.h"
#include "platform/logic/ColumnGeometry.h"

using namespace Zuvo;
using namespace Zuvo::Platform::Logic;

TEST(ColumnGeometry, KeepsOffNotchAndStick)
{
    struct Case
    {
        ColumnDevice Device;
        float Width, Height, SafeLeft, StickScale;
        float Left, ColumnWidth, End, InfoCap;
        int MessageCap;
    };
    for (const Case& c : {Case{ColumnDevice::Phone, 1280, 720, 0, 1, 12, 268.8f, 415.4f, 244.8f, 3},
                          Case{ColumnDevice::Tablet, 1280, 720, 0, 1, 12, 268.8f, 415.4f, 259.2f, 4},
                          Case{ColumnDevice::Pc, 1600, 900, 0, 1, 12, 336, 765, 450, 4},
                          Case{ColumnDevice::Phone, 1280, 720, 60, 1.5f, 72, 268.8f, 367.9f, 244.8f, 3},
                          Case{ColumnDevice::Tablet, 1000, 720, 0, 1, 12, 250, 415.4f, 259.2f, 4},
                          Case{ColumnDevice::Phone, 900, 400, 0, 1.5f, 12, 250, 137.5f, 125.5f, 3},
                          Case{ColumnDevice::Phone, 100, 60, 0, 1.5f, 12, 76, -107.3f, 0, 3}})
    {
        const ColumnGeometry made = ColumnGeometry::For(c.Device, c.Width, c.Height, c.SafeLeft, 0, c.StickScale);
        SCOPED_TRACE(c.Width);
        EXPECT_FLOAT_EQ(made.Left, c.Left);
        EXPECT_NEAR(made.Width, c.ColumnWidth, 0.01f);
        EXPECT_NEAR(made.End, c.End, 0.01f);
        EXPECT_NEAR(made.InfoCap, c.InfoCap, 0.01f);
        EXPECT_EQ(made.MessageCap, c.MessageCap);
        EXPECT_GE(made.Height(), 0);
    }
}

TEST(ColumnYield, PinsMakeWayOnceTheBannersTextWasNotEnough)
{
    struct Case
    {
        ColumnYield Before;
        float Missing;
        bool HasBanner;
        size_t PinsAway;
        bool All = false;
    };
    constexpr int Message = 7;
    constexpr float Pins[] = {20, 20, 40};
    for (const Case& c : {Case{{}, 30, true, 0}, Case{{Message, 0}, 30, true, 2}, Case{{}, 30, false, 2}, Case{{Message, 1}, 20.4f, false, 2},
                          Case{{Message - 1, 2}, 30, true, 0}, Case{{Message, 2}, 500, true, 3, true}, Case{{Message, 3, true}, 0, true, 3, true},
                          Case{{Message - 1, 3, true}, 30, true, 0}})
    {
        const ColumnYield now = c.Before.For(Message, c.Missing, c.HasBanner, Pins);
        EXPECT_EQ(now.Message, Message);
        EXPECT_EQ(now.Pins, c.PinsAway) << c.Missing << " missing, " << c.Before.Pins << " away for " << c.Before.Message;
        EXPECT_EQ(now.All, c.All);
    }
}

TEST(ColumnFeed, ShortensAtWords)
{
    struct Case
    {
        const char *Text, *Short;
        size_t Max;
    };
    for (const Case& c : {Case{"abcdefghij", "abcd…", 5}, Case{"abc def ghi", "abc def…", 8}, Case{"ab cdefghij", "ab cdef…", 8},
                          Case{"hello, world", "hello…", 7}, Case{"exactly", "exactly", 7}, Case{"long", "long", 1},
                          Case{"تخم‌مرغ، طلایی", "تخم‌مرغ…", 9}, Case{"🥚🥚🥚🥚", "🥚🥚…", 3}})
    {
        const std::string made = ColumnFeed::Brief(c.Text, c.Max);
        EXPECT_EQ(made, c.Short);
        EXPECT_LE(CodePointCount(made), std::max<size_t>(c.Max, 4));
    }
}

TEST(ColumnFeed, DropsWhatMattersLeast)
{
    ColumnFeed feed;
    std::vector<int> gone;
    const int note = feed.Post("old note", false, 10, 2)->Id;
    const int newer = feed.Post("note", false, 10, 4)->Id;
    const int alarm = feed.Post("alarm", true, 10, 3)->Id;
    const int question = feed.Ask("question?", 10, 5).Id;
    while (feed.DropOne(gone))
        continue;
    EXPECT_EQ(gone, (std::vector{note, newer, alarm}));
    EXPECT_TRUE(feed.Find(question)) << "the latest stays";
    EXPECT_EQ(feed.Trim(0, gone), 0);

    // Room for three, of which pins and a banner take theirs.
    EXPECT_EQ(ColumnFeed::MessageCap(3, 0, false), 3);
    EXPECT_EQ(ColumnFeed::MessageCap(3, 1, false), 2);
    EXPECT_EQ(ColumnFeed::MessageCap(3, 2, true), 1);
    EXPECT_EQ(ColumnFeed::MessageCap(4, 5, false), 1);
}

TEST(ColumnFeed, NoNoteTakesAnUnansweredQuestionsPlace)
{
    ColumnFeed feed;
    std::vector<int> gone;
    const int question = feed.Ask("Join Kian's party?", 20, 1).Id;
    feed.Post("alarm", true, 10, 2);
    feed.Post("the latest", false, 10, 3);
    EXPECT_EQ(feed.Trim(1, gone), 2);
    EXPECT_TRUE(feed.Find(question));
    const int next = feed.Ask("Another?", 20, 4).Id;
    feed.Trim(1, gone);
    EXPECT_TRUE(feed.Find(next)) << "but for the next question";
}

TEST(ColumnFeed, RepeatsBringANoteBackAndQuestionsNeverMerge)
{
    ColumnFeed feed;
    std::vector<int> gone;
    const int question = feed.Ask("Join?", 20, 0).Id;
    const int note = feed.Post("Join?", false, 3, 0)->Id;
    EXPECT_NE(note, question);
    EXPECT_EQ(feed.TakeFading(2.6, gone), 0);
    EXPECT_EQ(feed.TakeFading(2.7, gone), 1);
    EXPECT_EQ(feed.TakeFading(2.8, gone), 0) << "told once";
    const ColumnFeed::Item& again = *feed.Post("Join?", true, 3, 2.9);
    EXPECT_EQ(again.Id, note);
    EXPECT_EQ(again.Count, 2);
    EXPECT_TRUE(again.Danger && !again.Fading);
    gone.clear();
    EXPECT_EQ(feed.TakeExpired(5.8, gone), 0);
    EXPECT_EQ(feed.TakeExpired(5.9, gone), 1);
    EXPECT_EQ(feed.Post("", false, 3, 6), nullptr);
    feed.Post("Last", false, -1, 6);
    gone.clear();
    feed.ClearNotes(gone);
    EXPECT_EQ(gone.size(), 1u);
    EXPECT_EQ(feed.Count(), 1u);
}
