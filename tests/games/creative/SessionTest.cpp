#include <gtest/gtest.h>

#include "games/creative/BotProcess.h"

using namespace Zuvo;
using namespace Zuvo::Games::Creative::Testing;

namespace
{

/// Or what there was after so many seconds.
std::string OutcomeOf(const BotProcess& bot, double seconds)
{
    for (const double end = Clock::Real() + seconds; Clock::Real() < end && bot.Outcome().empty();)
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    return bot.Outcome();
}

}

TEST(SessionTest, FriendsBuildOnAnIslandThatIsStillThereLater)
{
    LocalBackend backend;
    {
        WorkerProcess worker(backend);
        const BotProcess host(backend, "Sara", {BotProcess::Visits, "Sara", "-zuvo-bot-pair-role", "host"});
        const BotProcess guest(backend, "Nima", {BotProcess::Visits, "Sara", "-zuvo-bot-pair-role", "guest"});
        EXPECT_EQ(OutcomeOf(host, 40), "host:granted=True,revoked=True,blocks=4") << ReadFile(host.Log).value_or("") << ReadFile(worker.Log).value_or("");
        EXPECT_EQ(OutcomeOf(guest, 5), "guest:denied=2,built=3,denied_after=2,blocks=4") << ReadFile(guest.Log).value_or("");
    }

    // Another day, another server
    WorkerProcess worker(backend);
    const BotProcess back(backend, "Sara", {BotProcess::Visits, "Sara"});
    EXPECT_EQ(OutcomeOf(back, 40), "built:18") << ReadFile(back.Log).value_or("") << ReadFile(worker.Log).value_or("");
}
