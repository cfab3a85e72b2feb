#include <gtest/gtest.h>

#include "platform/core/Loc.h"
#include "platform/core/social/ProgressClient.h"

namespace Zuvo::Platform
{

TEST(RecordLines, SayWhatIsKnownAndNothingElse)
{
    const Loc loc("en");
    const std::string sep(loc.Sep());
    const auto plays = [&](const char* count, const char* wins) { return loc.T("record.plays", {count, wins}); };
    const struct
    {
        const char* Game;
        const char* Record;
        std::string Line;
    } cases[] = {
        {"parkour", R"({"plays":0,"wins":3})", loc.T("record.none")},
        {"survival", R"({})", loc.T("record.none_tutorial")},
        {"parkour", R"({"plays":3,"wins":1,"bestTimeMs":61200,"bestScore":4})", plays("3", "1") + sep + loc.T("record.best_time", {"1:02"})},
        {"gloamforge", R"({"plays":3,"wins":1,"bestTimeMs":null,"bestScore":4})", plays("3", "1") + sep + loc.T("record.best_stage", {"4"})},
        {"vantorbel", R"({"plays":1,"wins":0,"stats":{"captures":3.5,"deaths":9}})", plays("1", "0") + sep + loc.T("record.stat.captures", {"4"})},
        {"vantorbel", R"({"plays":1,"wins":0,"stats":{"captures":0.4}})", plays("1", "0")},
    };
    for (const auto& test : cases)
    {
        const auto record = FromJson<GameProgressDto>(test.Record);
        EXPECT_EQ(ProgressClient::Line(loc, test.Game, &record), test.Line) << test.Game << test.Record;
    }
    EXPECT_EQ(ProgressClient::Line(loc, "mystery", nullptr), loc.T("record.none"));
}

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
