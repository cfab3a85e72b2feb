#include <boost/describe/enum_to_string.hpp>
#include <fmt/format.h>

#include "games/mystery/FastMatch.h"
#include "games/mystery/logic/Station.h"

using namespace Zuvo;
using namespace Zuvo::Games::Mystery;
using namespace Zuvo::Games::Mystery::Testing;

namespace
{

struct Ears final : IBotRequests
{
    std::optional<Phrase> Heard;
    int Voted = SkipVote;
    void Say(ChatChannel, const Phrase& phrase) override { Heard = phrase; }
    void Vote(int target) override { Voted = target; }
    void Sabotage(SabotageKind) override {}
};

}

/// They meet, accuse, and sometimes find who did it; there is time for all of that, and no side always wins.
TEST(BotMatchTest, BotsPlayAWholeEvening)
{
    for (const int players : {6, 8})
    {
        float minutes = 0;
        int caught = 0, crewWins = 0;
        constexpr int Matches = 12;
        for (int i = 0; i < Matches; ++i)
        {
            FastMatch match(players, "evening" + std::to_string(i));
            match.Play();
            minutes += match.Match().Elapsed() / 60;
            caught += match.Ejected(MysteryRole::Saboteur);
            crewWins += match.Match().Outcome() == MysteryOutcome::CrewWin;
            EXPECT_TRUE(match.Outcome);
            EXPECT_GE(match.Meetings, 1);
            fmt::print("{} bots: {:.1f} min, {} meetings, {} votes for somebody, voted out: crew {}, saboteur {}; {}\n", players,
                       match.Match().Elapsed() / 60, match.Meetings, match.Votes, match.Ejected(MysteryRole::Crew),
                       match.Ejected(MysteryRole::Saboteur), boost::describe::enum_to_string(match.Match().Reason(), "?"));
        }
        EXPECT_GE(minutes / Matches, 6.0f) << players;
        EXPECT_GE(caught, Matches / 4) << players;
        EXPECT_LT(crewWins, Matches) << players;
    }
}

/// Who wins, how long it takes and whom the table throws out, for whoever changes the bots: alone, and beside somebody who plays for the
/// first time. It takes minutes. Another --gtest_random_seed plays other matches.
TEST(BotMatchTest, DISABLED_HowMatchesGo)
{
    constexpr int Matches = 40;
    fmt::print("players newcomer | minutes meetings votes | first table throws out | out: crew saboteur | won by the crew, the newcomer\n");
    for (const int players : {4, 6, 8})
        for (const bool withNewcomer : {false, true})
        {
            float minutes = 0;
            int meetings = 0, votes = 0, early = 0, crew = 0, saboteurs = 0, crewWins = 0, newcomerWins = 0;
            for (int i = 0; i < Matches; ++i)
            {
                FastMatch match(players, fmt::format("match {} {}", testing::UnitTest::GetInstance()->random_seed(), i), withNewcomer);
                match.Play();
                minutes += match.Match().Elapsed() / 60;
                meetings += match.Meetings;
                votes += match.Votes;
                early += match.FirstThrowsOut;
                crew += match.Ejected(MysteryRole::Crew);
                saboteurs += match.Ejected(MysteryRole::Saboteur);
                crewWins += match.Match().Outcome() == MysteryOutcome::CrewWin;
                newcomerWins += match.Match().Results()[0].Won;
            }
            const auto each = [](auto sum) { return static_cast<float>(sum) / Matches; };
            fmt::print("{:7} {:>8} | {:7.1f} {:8.1f} {:5.1f} | {:21.0f}% | {:9.2f} {:8.2f} | {:14.0f}% {:12.0f}%\n", players,
                       withNewcomer ? "yes" : "no", each(minutes), each(meetings), each(votes), 100 * each(early), each(crew), each(saboteurs),
                       100 * each(crewWins), 100 * each(newcomerWins));
        }
}

TEST(BotMatchTest, ABotAccusesWhoStoodBesideAFreshStatue)
{
    constexpr int Me = 1, Victim = 2, Culprit = 3, Friendly = 4;
    MysteryViewNet view{.You = Me, .Phase = MysteryPhase::Roam};
    for (const uint8_t seat : {1, 2, 3, 4})
        view.Seats.push_back({.Seat = seat});
    const Vec3 here = StationMap::Current().Rooms[0].Area.Center(), elsewhere = StationMap::Current().Rooms[3].Area.Center();
    const std::vector<Figure> before{{Victim, here}, {Culprit, here + Vec3(2, 0, 0)}, {Friendly, here + Vec3(-5, 0, 0)}};
    const std::vector<Figure> after{before[1], before[2]}, statue{{Victim, here}};

    for (const Vec3& eyes : {here, elsewhere})
    {
        BotMemory memory;
        memory.Watch({.Dt = 0, .Now = 10, .View = view, .Position = eyes, .InReach = {}, .Working = false, .People = before, .Statues = {}});
        memory.Watch({.Dt = 0, .Now = 10.1, .View = view, .Position = eyes, .InReach = {}, .Working = false, .People = after, .Statues = statue});
        EXPECT_EQ(memory.Suspect(view, BotMemory::Sure), eyes == here ? std::optional(Culprit) : std::nullopt) << "nobody sees through walls";
    }
}

/// So that they can be weighed against the clues: the crew tells where it was when it happened, a saboteur never that place.
TEST(BotMatchTest, AlibisSpeakOfTheMomentOfTheClue)
{
    for (const MysteryRole role : {MysteryRole::Crew, MysteryRole::Saboteur})
        for (const uint8_t seat : {2, 3})    // one says "at work", the other "saw nothing"
            for (int scene = Station::Dock; scene < Station::ZoneCount; ++scene)
            {
                Ears ears;
                BotMind bot(ears, 1);
                BotHands hands;
                MysteryViewNet view{.You = seat, .Role = role, .Phase = MysteryPhase::Roam, .Seats = {{.Seat = seat}}};
                for (uint8_t task = 0; task < 4; ++task)
                    view.Tasks.push_back({task});
                const auto stand = [&](int zone, float at)
                {
                    view.MatchTimeLeft = 800 - at;
                    bot.Think({0.1f, at, view, StationMap::Current().RoomOf(zone).Area.Center(), {}, false, {}, {}}, hands);
                };
                stand(Station::Quarters, 0);
                view.Clues = {{.Kind = ClueKind::BreakerThrown, .Zone = static_cast<uint8_t>(scene), .At = 10}};
                stand(Station::Lab, 10);
                stand(Station::Quarters, 20);
                view.Phase = MysteryPhase::Discuss;
                stand(Station::Quarters, 30);
                ASSERT_TRUE(ears.Heard);
                if (role == MysteryRole::Crew)
                    EXPECT_EQ(ears.Heard->Zone, Station::Lab);
                else
                    EXPECT_NE(ears.Heard->Zone, scene);
            }
}

/// Its own room may be the next one, and it sits at the table before it is told of the meeting.
TEST(BotMatchTest, WhoReportsAStatueNamesTheRoomOfTheStatue)
{
    constexpr int Victim = 3;
    Ears ears;
    BotMind bot(ears, 1);
    BotHands hands;
    MysteryViewNet view{.You = 2, .Phase = MysteryPhase::Roam, .Seats = {{.Seat = 2}, {.Seat = Victim, .State = PlayerState::Frozen}}};
    const StationPlan& plan = StationMap::Current();
    const std::vector<Figure> statues{{Victim, plan.RoomOf(Station::Lab).Area.Center()}};
    bot.Think({0.1f, 0.0, view, statues[0].Position, {.Statue = Victim}, false, {}, statues}, hands);
    bot.Think({0.1f, 0.1, view, plan.Table, {}, false, {}, {}}, hands);
    view.Phase = MysteryPhase::Discuss;
    view.CalledBy = view.You;
    view.ReportedVictim = Victim;
    bot.Think({0.1f, 0.2, view, plan.Table, {}, false, {}, {}}, hands);
    ASSERT_TRUE(ears.Heard);
    EXPECT_EQ(ears.Heard->Kind, PhraseKind::Called);
    EXPECT_EQ(ears.Heard->Zone, Station::Lab);

    // Whoever froze them is gone by then, even from the place of its own next task.
    view.Role = MysteryRole::Saboteur;
    view.Phase = MysteryPhase::Roam;
    view.Tasks = {{0}};
    const std::vector<Figure> frozen{{Victim, plan.Find(SpotKind::Console, view.Tasks[0].What().Id)->Position}};
    BotMind culprit(ears, 1);
    hands = {};
    for (double now = 0; now < 10 && hands.Move == Zero; now += 0.1)
        culprit.Think({0.1f, now, view, frozen[0].Position, {.Statue = Victim}, false, {}, frozen}, hands);
    EXPECT_NE(hands.Move, Zero);
}

/// Three are left, and nothing speaks against anybody: each bot says whom it votes for, and it isn't always the last seat, where people sit
/// who join bots.
TEST(BotMatchTest, WithoutProofEverySeatIsSuspectedAlike)
{
    std::map<int, int> votes;
    for (const uint8_t me : {1, 2, 3})
    {
        Ears ears;
        BotMind bot(ears, 1);
        BotHands hands;
        MysteryViewNet view{.You = me, .Phase = MysteryPhase::Roam, .Seats = {{.Seat = 1}, {.Seat = 2}, {.Seat = 3}}};
        std::vector<Figure> others;
        for (const int seat : {1, 2, 3})
            if (seat != me)
                others.push_back({seat, Zero});
        double now = 0;
        for (const MysteryPhase phase : {MysteryPhase::Roam, MysteryPhase::Discuss, MysteryPhase::Vote, MysteryPhase::Vote})
        {
            view.Phase = phase;
            bot.Think({0.1f, now += 10, view, Zero, {}, false, others, {}}, hands);
        }
        ASSERT_TRUE(ears.Heard);
        EXPECT_EQ(ears.Heard->Kind, PhraseKind::Feeling);
        EXPECT_EQ(ears.Heard->Seat, ears.Voted);
        ++votes[ears.Voted];
    }
    EXPECT_EQ(votes, (std::map<int, int>{{1, 1}, {2, 1}, {3, 1}}));
}

TEST(BotMatchTest, WhoHadAnInnocentThrownOutIsDoubted)
{
    constexpr int Me = 1, Liar = 2, Honest = 3, First = 4, Second = 5;
    MysteryViewNet view{.You = Me};
    for (const uint8_t seat : {1, 2, 3, 4, 5})
        view.Seats.push_back({.Seat = seat});
    BotMemory memory;
    memory.Hear(Liar, {PhraseKind::Saw, First}, Me, false);
    EXPECT_EQ(memory.Suspect(view, BotMemory::Guess), First);
    view.Seats[First - 1].State = PlayerState::Ejected;
    memory.Resume(view);
    memory.Hear(Liar, {PhraseKind::Saw, Second}, Me, true);
    EXPECT_EQ(memory.Suspect(view, BotMemory::Guess), std::nullopt);
    memory.Hear(Honest, {PhraseKind::Saw, Second}, Me, false);
    EXPECT_EQ(memory.Suspect(view, BotMemory::Guess), Second);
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
