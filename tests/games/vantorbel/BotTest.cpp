#include <gtest/gtest.h>

#include "games/vantorbel/FastArena.h"

using namespace Zuvo;
using namespace Zuvo::Platform;
using namespace Zuvo::Games::Vantorbel;
using namespace Zuvo::Games::Vantorbel::Testing;

TEST(ArenaBotTest, EightFightItOutInEveryArena)
{
    for (const ClashArena& map : ClashArenas::All())
    {
        SCOPED_TRACE(map.Id);
        BotArena arena(map.Id, 8);
        ASSERT_TRUE(arena.Until([&] { return !arena.Outcomes.empty(); }, 300));
        const auto isDone = [](const auto& bot) { return !bot->Pilot->Outcome().empty(); };
        EXPECT_TRUE(arena.Until([&] { return std::ranges::all_of(arena.Bots, isDone); }, 20));
        double damage = 0, kills = 0, built = 0;
        for (const PlayerOutcome& player : arena.Outcomes[0].Players)
        {
            damage += player.Stats.at("coreDamage");
            kills += player.Stats.at("kills");
            built += player.Stats.at("built");
        }
        printf("%-24s %3.0f s: %4.0f damage to cores, %3.0f knocked down, %.0f barriers; %s\n", std::string(map.Id).c_str(),
               arena.Outcomes[0].DurationSeconds, damage, kills, built, arena.Bots[0]->Pilot->Outcome().c_str());
        EXPECT_GT(damage, 0);
        EXPECT_GT(kills, 3);
        EXPECT_GE(built, 6);
    }
}
