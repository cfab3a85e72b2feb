#include <gtest/gtest.h>

#include "platform/core/Loc.h"
#include "platform/core/social/ProgressClient.h"

namespace Zuvo::Platform
{

TEST(RecordLines, RewardsOfASession)
{
    const Loc loc("en");
    const std::string none = loc.T("rewards.none");
    const struct
    {
        const char* Reward;
        std::string Text;
    } cases[] = {
        {R"({"coins":50,"cheated":true})", loc.T("rewards.cheated")},
        {R"({"coins":48,"xp":96,"breakdown":{"played":8,"completed":0,"placement":0,"firstOfDay":40}})",
         loc.T("rewards.summary", {"48", "96"}) + "\n" + loc.T("rewards.for.played", {"8"}) + std::string(loc.Sep()) + loc.T("rewards.for.firstOfDay", {"40"})},
        {R"({"gems":2,"breakdown":{"gemsCapReached":true}})", none + "\n" + loc.T("rewards.gems", {"2"})},
        {R"({"breakdown":{"gemsCapReached":true}})", none + "\n" + loc.T("rewards.gems_cap")},
        {R"({"breakdown":{"gemsCapReached":"true"}})", none},
        {R"({"coins":5,"xp":20,"progress":{"plays":1,"newBestTime":true,"bestTimeMs":59000,"firstWin":true}})",
         loc.T("rewards.summary", {"5", "20"}) + "\n" + loc.T("rewards.first_finish", {"0:59"}) + "\n" + loc.T("rewards.first_win")},
        {R"({"progress":{"plays":2,"newBestTime":true,"bestTimeMs":59000}})", none + "\n" + loc.T("rewards.new_best", {"0:59"})},
        {R"({"progress":{"plays":2,"newBestTime":true}})", none},
    };
    for (const auto& test : cases)
        EXPECT_EQ(RewardText::For(loc, FromJson<RewardDto>(test.Reward)), test.Text) << test.Reward;
}

}
