#include <boost/describe/enum_to_string.hpp>
#include <fmt/format.h>

#include "games/mystery/FastMatch.h"
#include "games/mystery/logic/Station.h"

using namespace Zuvo;
using namespace Zuvo::Games::Mystery;
using namespace Zuvo::Games::Mystery::Testing;

/// They meet, accuse, and sometimes find who did it; and there is time for all of that.
TEST(BotMatchTest, BotsPlayAWholeEvening)
{
    for (const int players : {6, 8})
    {
        float minutes = 0;
        int caught = 0;
        constexpr int matches = 12;
        for (int i = 0; i < matches; ++i)
        {
            FastMatch match(players, "evening" + std::to_string(i));
            match.Play();
            minutes += match.Match().Elapsed() / 60;
            caught += match.Ejected(MysteryRole::Saboteur);
            EXPECT_TRUE(match.Outcome);
            EXPECT_GE(match.Meetings, 1);
            fmt::print("{} bots: {:.1f} min, {} meetings, {} votes for somebody, voted out: crew {}, saboteur {}; {}\n", players,
                       match.Match().Elapsed() / 60, match.Meetings, match.Votes, match.Ejected(MysteryRole::Crew),
                       match.Ejected(MysteryRole::Saboteur), boost::describe::enum_to_string(match.Match().Reason(), "?"));
        }
        EXPECT_GE(minutes / matches, 8.0f) << players;
        EXPECT_GE(caught, 1) << players;
        EXPECT_LT(caught, matches) << players;
    }
}

TEST(BotMatchTest, ABotAccusesWhoStoodBesideAFreshStatue)
{
    constexpr int me = 1, victim = 2, culprit = 3, friendly = 4;
    MysteryViewNet view{.You = me, .Phase = MysteryPhase::Roam};
    for (const uint8_t seat : {1, 2, 3, 4})
        view.Seats.push_back({.Seat = seat});
    const Vec3 here = StationMap::Current().Rooms[0].Area.Center(), elsewhere = StationMap::Current().Rooms[3].Area.Center();
    const std::vector<Figure> before{{victim, here}, {culprit, here + Vec3(2, 0, 0)}, {friendly, here + Vec3(-5, 0, 0)}};
    const std::vector<Figure> after{before[1], before[2]}, statue{{victim, here}};

    for (const Vec3& eyes : {here, elsewhere})
    {
        BotMemory memory;
        memory.Watch({.Dt = 0, .Now = 10, .View = view, .Position = eyes, .InReach = {}, .Working = false, .People = before, .Statues = {}});
        memory.Watch({.Dt = 0, .Now = 10.1, .View = view, .Position = eyes, .InReach = {}, .Working = false, .People = after, .Statues = statue});
        EXPECT_EQ(memory.Suspect(view, BotMemory::Sure), eyes == here ? std::optional(culprit) : std::nullopt) << "nobody sees through walls";
    }
}

TEST(BotMatchTest, PhrasesTravelAsTextThatNobodyTypes)
{
    const Phrase saw{PhraseKind::Saw, 3, Station::Lab};
    EXPECT_EQ(saw.Pack(), "@saw 3 1");
    EXPECT_EQ(Phrase::Unpack(saw.Pack()), saw);
    for (const char* typed : {"", "it was bo", "@saw 3", "@saw 3 99", "@what 3 1", "@saw x 1"})
        EXPECT_EQ(Phrase::Unpack(typed), std::nullopt) << typed;
}
