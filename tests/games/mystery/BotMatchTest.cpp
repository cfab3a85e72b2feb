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
        EXPECT_GE(caught, matches / 4) << players;
        EXPECT_LT(caught, matches) << players;
    }
}

/// How somebody fares who plays for the first time, beside the usual company; for whoever changes the bots. It takes a while.
TEST(BotMatchTest, DISABLED_BesideANewcomer)
{
    constexpr int matches = 20, players = 6;
    int caught = 0, innocent = 0, crewWins = 0;
    fmt::print("match minutes meetings votes out: crew saboteur newcomer ending\n");
    for (int i = 0; i < matches; ++i)
    {
        FastMatch match(players, "newcomer" + std::to_string(i), true);
        match.Play();
        const MysteryPlayer& newcomer = match.Match().Players()[0];
        const int crew = match.Ejected(MysteryRole::Crew), saboteurs = match.Ejected(MysteryRole::Saboteur);
        caught += saboteurs;
        innocent += crew;
        crewWins += match.Match().Outcome() == MysteryOutcome::CrewWin;
        fmt::print("{:5} {:7.1f} {:8} {:5} {:9} {:8} {:>8} {}\n", i + 1, match.Match().Elapsed() / 60, match.Meetings, match.Votes, crew, saboteurs,
                   newcomer.Role == MysteryRole::Saboteur ? "saboteur" : "crew", boost::describe::enum_to_string(match.Match().Reason(), "?"));
    }
    fmt::print("{} of {} saboteurs and {} of the crew voted out, {} matches won by the crew\n", caught, matches, innocent, crewWins);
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

TEST(BotMatchTest, TypedNamesAreUnderstoodInBothScripts)
{
    const struct
    {
        const char *Line, *Name;
        bool IsNamed;
    } cases[] = {
        {"it was MOMO!", "Momo", true},
        {"مومو بود", "Momo", true},
        {"کار کیکی‌ه", "Kiki", true},
        {"روباه خواب‌آلود رو دیدم", "روباه خواب‌آلود", true},
        {"I saw sara 12", "سارا ۱۲", true},
        {"alive and well", "Ali", false},
        {"who was it?", "?", false},
        {"", "Momo", false},
    };
    for (const auto& each : cases)
        EXPECT_EQ(SpeaksOf(each.Line, each.Name), each.IsNamed) << each.Line << " / " << each.Name;
}
