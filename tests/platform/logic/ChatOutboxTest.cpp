#include <gtest/gtest.h>

#include "platform/logic/ChatOutbox.h"

namespace Zuvo::Platform::Logic
{

TEST(ChatOutbox, MessagesAreGivenUpAtTheFifthRefusalOrAHopelessOne)
{
    int ids = 0;
    ChatOutbox outbox([&] { return "m" + std::to_string(++ids); });
    const auto busy = outbox.Enqueue("party:1", "TEXT", "hello", 10.0), rude = outbox.Enqueue("party:1", "TEXT", "www", 10.0);
    EXPECT_TRUE(outbox.Due(9.9).empty());

    double now = 10.0;
    const double waits[] = {2, 4, 8, 16, 20};
    for (int attempt = 1; attempt <= 5; ++attempt)
    {
        ASSERT_EQ(outbox.Due(now).front(), busy);
        outbox.MarkAttempt(*busy, now, 0.5f);
        EXPECT_DOUBLE_EQ(busy->NextAttemptAt, now + waits[attempt - 1]);
        now = busy->NextAttemptAt;
        outbox.Rejected("m1", "RATE_LIMITED", ChatOutbox::IsPermanent("RATE_LIMITED"));
        EXPECT_EQ(busy->Status, attempt < 5 ? OutboxStatus::Pending : OutboxStatus::Failed);
    }
    outbox.Rejected("m2", "LINKS_NOT_ALLOWED", ChatOutbox::IsPermanent("LINKS_NOT_ALLOWED"));
    EXPECT_EQ(rude->Status, OutboxStatus::Failed);
    EXPECT_TRUE(outbox.Due(1e9).empty());

    outbox.Retry(*busy, now);
    EXPECT_EQ(busy->Attempts, 0);
    EXPECT_TRUE(busy->Error.empty());
    outbox.Acked("m1", "server-1");
    outbox.Acked("nobody", "server-2");
    outbox.Prune();
    EXPECT_EQ(outbox.Items(), std::vector{rude});
}

TEST(ChatOutbox, RemembersWhatItHasSeenForAWhile)
{
    ChatOutbox outbox([] { return "m"; });
    EXPECT_FALSE(outbox.MarkSeen(""));
    for (size_t i = 0; i < ChatOutbox::SeenCapacity; ++i)
        EXPECT_TRUE(outbox.MarkSeen(std::to_string(i)));
    EXPECT_FALSE(outbox.MarkSeen("0"));
    EXPECT_TRUE(outbox.MarkSeen("one more"));
    EXPECT_TRUE(outbox.MarkSeen("0"));
    EXPECT_FALSE(outbox.MarkSeen("2"));
}

}
