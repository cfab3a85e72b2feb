#include "games/parkour/FastRace.h"

#include "games/parkour/logic/course/BuiltinCourses.h"

using namespace Zuvo;
using namespace Zuvo::Games::Parkour;
using namespace Zuvo::Games::Parkour::Testing;

TEST(BotTest, EverybodyFinishesEveryCourse)
{
    for (const std::string_view id : BuiltinCourses::Ids)
    {
        FastRace race(std::string(id), {"a", "b", "c", "d", "e", "f", "g", "h"});
        race.UseBots();
        ASSERT_TRUE(race.Until([&] { return !race.Outcomes.empty(); }, 650)) << id;
        EXPECT_EQ(race.Outcomes[0].Outcome, "completed");
        for (const PlayerOutcome& player : race.Outcomes[0].Players)
            EXPECT_TRUE(player.Completed) << id << ": " << player.UserId << " got stuck behind checkpoint " << player.Stats.at("checkpoints");
    }
}
