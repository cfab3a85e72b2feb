#include <gtest/gtest.h>

#include <algorithm>
#include <map>

#include "games/vantorbel/logic/ClashMatch.h"

using namespace Zuvo::Games::Vantorbel::Logic;

namespace
{

/// Ada and Ali against Bo and Bea, once they are no longer protected.
class MatchTest : public testing::Test
{
protected:
    MatchTest()
    {
        for (const char* id : {"ada", "bo", "ali", "bea"})
            Match.AddPlayer(id, "", 8);
        Match.Start(0);
        Pass(3);
    }

    void Pass(double seconds)
    {
        for (const double end = Now + seconds - 0.01; Now < end && Match.Phase() == ClashPhase::Playing;)
        {
            Now = ++_steps * 0.1;
            for (const ClashEvent& event : Match.Tick(Now, 0.1f, [this](const std::string& id) { return Zones[id]; }))
                Events.push_back(std::string(event.Kind) + " " + (event.Player.empty() ? std::to_string(event.Team) : event.Player));
        }
    }
    ClashPlayer& Player(const char* id) { return *Match.Get(id); }
    void Buy(const char* id, Upgrade u)
    {
        Player(id).Energy = 100;
        ASSERT_TRUE(Match.Buy(id, u));
    }
    /// The bolts it took.
    int Down(const char* by, const char* target)
    {
        int bolts = 1;
        while (Match.HitPlayer(by, target, Now) == HitResult::Hit)
            ++bolts;
        EXPECT_TRUE(Player(target).Down);
        return bolts;
    }
    int Destroy(const char* by, int team)
    {
        int bolts = 1;
        while (Match.HitCore(by, team, Now) == HitResult::CoreHit)
            ++bolts;
        EXPECT_FALSE(Match.CoreStanding(team));
        return bolts;
    }
    bool EndsWith(ClashOutcome outcome, ClashEnd reason) const
    {
        return Match.Phase() == ClashPhase::Over && Match.Outcome() == outcome && Match.EndReason() == reason;
    }

    ClashMatch Match{false};
    double Now = 0;
    std::map<std::string, Zone> Zones;
    std::vector<std::string> Events;

private:
    int _steps = 0;
};

/// Teams of a lobby, as "0110…".
std::string Teams(const ClashMatch& match)
{
    std::string teams;
    for (const ClashPlayer& p : match.Players())
        teams += std::to_string(p.Team);
    return teams;
}

}

// Teams

TEST(LobbyTest, PartiesStayTogetherWhileThereIsRoom)
{
    struct { const char* Parties; int Capacity; const char* Teams; } cases[] = {
        {"----", 8, "0101"}, {"xx--", 8, "0011"}, {"xyzxyz", 8, "010010"}, {"xxxxx", 8, "00001"}, {"xx", 2, "01"}, {"xx", 0, "01"},
        {"-x-x--xx", 8, "01010110"}};
    for (const auto& c : cases)
    {
        ClashMatch match(false);
        for (int i = 0; c.Parties[i]; ++i)
            match.AddPlayer(std::to_string(i), c.Parties[i] == '-' ? "" : std::string(1, c.Parties[i]), c.Capacity);
        EXPECT_EQ(Teams(match), c.Teams) << c.Parties << " of " << c.Capacity;
    }
    ClashMatch match(false);
    match.AddPlayer("first", "x", 8);
    match.AddPlayer("second", "x", 8);
    EXPECT_EQ(match.EvenTeams(), std::vector<std::string>{"second"});
    EXPECT_EQ(match.AddPlayer("third", "x", 8), 1) << "with the friend who came last";
}

TEST(LobbyTest, WhoHasLeftTakesNobodysPlace)
{
    ClashMatch match(false);
    for (const char* id : {"a", "b", "c"})
        match.AddPlayer(id, "", 8);
    ASSERT_EQ(Teams(match), "010");
    match.SetPresent("a", false);
    match.SetPresent("c", false);
    EXPECT_EQ(match.AddPlayer("d", "", 8), 0);
}

TEST(LobbyTest, WhoReturnsMakesNoCrowd)
{
    ClashMatch match(false);
    for (const char* id : {"a", "b", "c", "d"})
        match.AddPlayer(id, "", 4);
    ASSERT_EQ(Teams(match), "0101");
    match.Start(0);
    const auto leave = [&](std::initializer_list<const char*> ids) { for (const char* id : ids) match.SetPresent(id, false); };
    leave({"a", "c"});
    for (const char* newcomer : {"e", "f"})
        EXPECT_EQ(match.AddPlayer(newcomer, "", 4), 0);
    leave({"b", "d"});
    EXPECT_EQ(match.AddPlayer("a", "", 4), 1) << "their own team is full";
    leave({"e"});
    EXPECT_EQ(match.AddPlayer("c", "", 4), 0) << "and has a seat again";
    EXPECT_EQ(match.AddPlayer("c", "", 4), 0) << "who only lost the line stays";
}

TEST(LobbyTest, TeamsAreEvenedWithoutPartingFriends)
{
    ClashMatch match(false);
    for (const char* id : {"solo", "other", "friend 1", "another", "friend 2"})
        match.AddPlayer(id, id[0] == 'f' ? "x" : "", 8);
    ASSERT_EQ(Teams(match), "01010");
    match.SetPresent("another", false);
    match.SetPresent("other", false);
    EXPECT_EQ(match.EvenTeams(), std::vector<std::string>{"solo"});
}

TEST(LobbyTest, TheLastToArriveEvenTheTeams)
{
    ClashMatch match(false);
    for (int i = 0; i < 8; ++i)
        match.AddPlayer(std::to_string(i), i % 2 ? "" : "friends", 8);
    ASSERT_EQ(Teams(match), "01010101");
    EXPECT_TRUE(match.EvenTeams().empty());
    match.SetPresent("3", false);
    EXPECT_TRUE(match.EvenTeams().empty()) << "4 to 3";
    match.SetPresent("5", false);
    match.SetPresent("7", false);
    match.SetPresent("6", false);
    EXPECT_EQ(match.EvenTeams(), (std::vector<std::string>{"4"})) << "3 to 1; who has left doesn't count";
    match.Start(0);
    match.SetPresent("1", false);
    EXPECT_TRUE(match.EvenTeams().empty()) << "too late";
    EXPECT_EQ(match.AddPlayer("4", "", 8), 1) << "and keeps the team";
}

// Bolts

TEST(BoltTest, NobodyIsHurtInTheFirstMoments)
{
    ClashMatch match(false);
    match.AddPlayer("ada", "", 8);
    match.AddPlayer("bo", "", 8);
    EXPECT_EQ(match.HitPlayer("ada", "bo", 99), HitResult::Missed);
    match.Start(100);
    EXPECT_EQ(match.HitPlayer("ada", "bo", 102.4), HitResult::NoEffect);
    EXPECT_EQ(match.HitPlayer("ada", "bo", 102.5), HitResult::Hit);
}

TEST_F(MatchTest, SparksSaveBolts)
{
    for (const int bolts : {9, 8, 7})
    {
        EXPECT_EQ(Down("ada", "bo"), bolts);
        EXPECT_EQ(Match.HitPlayer("ada", "bo", Now), HitResult::NoEffect) << "down";
        Pass(5);
        EXPECT_EQ(Events.back(), "respawn bo");
        EXPECT_EQ(Match.HitPlayer("ada", "bo", Now + 2.4), HitResult::NoEffect) << "protected";
        Pass(2.5);
        if (bolts > 7)
            Buy("ali", Upgrade::Sparks);
    }
    EXPECT_FALSE(Match.Buy("ali", Upgrade::Sparks));
    EXPECT_EQ(Match.HitPlayer("ada", "ali", Now), HitResult::NoEffect);
    EXPECT_EQ(Match.HitPlayer("ada", "nobody", Now), HitResult::Missed);
    EXPECT_EQ(Player("ada").Kills, 3);
    EXPECT_EQ(Player("bo").Downs, 3);
}

TEST_F(MatchTest, NobodyFiresFasterThanAllowed)
{
    EXPECT_TRUE(Match.TryShoot("ada", 10));
    EXPECT_FALSE(Match.TryShoot("ada", 10.5));
    EXPECT_TRUE(Match.TryShoot("bo", 10.5));
    EXPECT_TRUE(Match.TryShoot("ada", 10.56));
    Down("bo", "ada");
    EXPECT_FALSE(Match.TryShoot("ada", 20));
    Match.SetPresent("bo", false);
    EXPECT_FALSE(Match.TryShoot("bo", 20));
    EXPECT_FALSE(Match.TryShoot("nobody", 20));
}

TEST_F(MatchTest, BoltsOnCores)
{
    EXPECT_EQ(Match.HitCore("ada", 0, Now), HitResult::NoEffect) << "their own";
    EXPECT_EQ(Match.HitCore("ada", -1, Now), HitResult::Missed);
    struct { int Sparks; bool IsOvercharged; float Damage; int Booked; } cases[] = {
        {0, false, 8, 8}, {0, true, 10, 10}, {1, false, 9.2f, 9}, {1, true, 11.5f, 12}, {2, false, 10.4f, 10}, {2, true, 13, 13}};
    for (const auto& c : cases)
    {
        if (Match.Level(0, Upgrade::Sparks) < c.Sparks)
            Buy("ada", Upgrade::Sparks);
        if (c.IsOvercharged)
        {
            Zones["ali"] = Zone::InWell;
            while (Now >= Match.Team(0).OverchargeUntil && Match.Phase() == ClashPhase::Playing)
                Pass(0.1);
        }
        else
            Pass(ClashRules::Overcharge);
        const float hp = Match.Team(1).CoreHpNow;
        const int booked = Player("ada").CoreDamage;
        EXPECT_EQ(Match.HitCore("ada", 1, Now), HitResult::CoreHit);
        EXPECT_NEAR(hp - Match.Team(1).CoreHpNow, c.Damage, 0.001f);
        EXPECT_EQ(Player("ada").CoreDamage - booked, c.Booked);
        EXPECT_NEAR(Match.BarrierDamage("ada", 1), 8 * (1 + 0.15f * static_cast<float>(c.Sparks)), 0.001f) << "never overcharged";
    }
    EXPECT_EQ(Match.BarrierDamage("ada", 0), 0);
}

// Energy

TEST_F(MatchTest, AWardIsWorthItsHealthOnce)
{
    for (int i = 0; i < 75; ++i)
        Match.HitCore("bo", 0, Now);
    Buy("ada", Upgrade::Ward);
    EXPECT_EQ(Match.Team(0).CoreHpNow, 650);
    EXPECT_EQ(Match.Team(0).CoreMax, 1250);
    EXPECT_EQ(Player("ada").Energy, 40);
    EXPECT_FALSE(Match.Buy("ada", static_cast<Upgrade>(3))) << "of no such kind";
    EXPECT_FALSE(Match.Buy("ada", Upgrade::Ward));
    EXPECT_TRUE(Match.Buy("ada", Upgrade::Boots));
    EXPECT_FLOAT_EQ(Match.SpeedMultiplier(0), 1.1f);

    EXPECT_EQ(Destroy("ada", 1), 125);
    Buy("bo", Upgrade::Ward);
    EXPECT_EQ(Match.Team(1).CoreHpNow, 0) << "no ward raises a fallen core";
    EXPECT_EQ(ClashRules::Cost(Upgrade::Sparks, 1), 60);
    EXPECT_EQ(ClashRules::Cost(Upgrade::Sparks, 2), -1);
}

TEST_F(MatchTest, TheFirstReasonAgainstABarrierIsTold)
{
    using enum BuildResult;
    for (int i = 0; i < 8; ++i)
        Match.Built("ali");
    struct { float Energy; int More; float ToCore; bool InSpawn, Blocked; BuildResult Result; } cases[] = {
        {20, 0, 6, false, false, Ok},       {20, 0, 6, false, true, Blocked},   {20, 0, 6, true, true, InSpawn},
        {20, 0, 5.9f, true, true, NearEnemyCore}, {20, 1, 5.9f, true, true, TeamLimit}, {19.9f, 0, 5.9f, true, true, NoEnergy}};
    for (const auto& c : cases)
    {
        if (c.More > 0)
            Match.Built("ali");
        Player("ada").Energy = c.Energy;
        EXPECT_EQ(Match.CanBuild("ada", c.ToCore, c.InSpawn, c.Blocked), c.Result);
    }
    Player("ada").Energy = 100;
    EXPECT_EQ(Match.CanBuild("ada", 30, false, false), TeamLimit);
    Match.BarrierGone(0);
    EXPECT_EQ(Match.CanBuild("ada", 30, false, false), Ok);
    Match.Built("ada");
    EXPECT_EQ(Player("ada").Energy, 80);
    Down("bo", "ada");
    EXPECT_EQ(Match.CanBuild("ada", 30, false, false), NotNow);
    EXPECT_TRUE(Match.Buy("ada", Upgrade::Boots)) << "there is time to shop while down";
}

TEST_F(MatchTest, WhoWaitsInTheEnemysSpawnGoesDown)
{
    Player("ali").Invulnerable = true;
    Zones = {{"ada", Zone::InEnemySpawn}, {"ali", Zone::InEnemySpawn}, {"bo", Zone::NearShard}};
    Pass(3.3);
    EXPECT_TRUE(Events.empty());
    Pass(0.1);
    EXPECT_EQ(Events, std::vector<std::string>{"down ada"});
    EXPECT_EQ(Player("bo").Kills + Player("bea").Kills, 0);
    EXPECT_NEAR(Player("bo").Energy, 3.4f * 6, 0.01f);
    Pass(5 + 2.5 + 3.2);
    EXPECT_FALSE(Player("ada").Down) << "protected at first";
}

// The well

TEST(WellTest, OpensOnSchedule)
{
    for (const bool isFast : {false, true})
    {
        ClashMatch match(isFast);
        match.AddPlayer("ada", "", 8);
        match.AddPlayer("bo", "", 8);
        match.Start(100);
        std::vector<int> changes;
        for (int t = 100; t < 340; ++t)
            for (const ClashEvent& event : match.Tick(t, 1, [](const std::string&) { return Zone::None; }))
                changes.push_back(event.Kind == ClashEvent::WellOpen ? t - 100 : 100 - t);
        EXPECT_EQ(changes, isFast ? (std::vector{40, -80, 95, -135, 150, -190, 205}) : (std::vector{75, -115, 165, -205}));
    }
}

TEST_F(MatchTest, TheWellIsWonAlone)
{
    Zones = {{"ada", Zone::InWell}};
    Pass(72);
    ASSERT_EQ(Events.back(), "well_open 0");
    ASSERT_EQ(Match.Team(0).Capture, 0) << "she waited for it, which doesn't count";
    Match.AddPlayer("abe", "", 8);
    Match.AddPlayer("ben", "", 8);
    Down("bo", "ali");
    Match.SetPresent("abe", false);
    Pass(5);
    Zones["bo"] = Zone::InWell;
    Pass(10);
    EXPECT_NEAR(Match.Team(0).Capture, 5, 0.01) << "kept while both are in";
    Zones["ada"] = Zone::None;
    Pass(4);
    Zones = {{"ada", Zone::InWell}};
    Player("ada").Energy = 90;
    Down("bo", "ali");
    Pass(3.1);
    EXPECT_EQ(Events.back(), "captured 0");
    EXPECT_FALSE(Match.WellOpen());
    EXPECT_NEAR(Match.WellChangesAt(), Now + 50, 0.11);
    EXPECT_EQ(Match.Team(1).Capture, 0);
    struct { const char* Id; float Energy; int Captures; } after[] = {{"ada", 100, 1}, {"ali", 40, 0}, {"abe", 0, 0}, {"bo", 0, 0}};
    for (const auto& a : after)
    {
        EXPECT_EQ(Player(a.Id).Energy, a.Energy) << a.Id;
        EXPECT_EQ(Player(a.Id).Captures, a.Captures) << a.Id;
    }
}

// Ends

TEST_F(MatchTest, ATeamWithoutACoreFightsToTheLast)
{
    Down("bo", "ada");
    Destroy("bo", 0);
    EXPECT_TRUE(Player("ada").Out) << "she was down when it fell";
    Pass(20);
    EXPECT_EQ(Match.Phase(), ClashPhase::Playing);
    Player("ada").Energy = 100;
    EXPECT_FALSE(Match.Buy("ada", Upgrade::Boots));
    Destroy("ali", 1);
    Down("ali", "bo");
    Down("ali", "bea");
    Match.SetPresent("ali", false);
    Pass(0.1);
    EXPECT_TRUE(EndsWith(ClashOutcome::TeamBWins, ClashEnd::CoreFell)) << "both in one step: the first team is asked first";
}

TEST(EndTest, TimeIsUp)
{
    for (const int bolts : {1, 2})
    {
        ClashMatch match(true);
        match.AddPlayer("ada", "", 8);
        match.AddPlayer("bo", "", 8);
        match.Start(0);
        for (int i = 0; i < bolts; ++i)
            match.HitCore("bo", 0, 3);
        const auto nowhere = [](const std::string&) { return Zone::None; };
        match.Tick(239.9, 0.1f, nowhere);
        EXPECT_EQ(match.Phase(), ClashPhase::Playing);
        match.Tick(240, 0.1f, nowhere);
        EXPECT_EQ(match.EndReason(), ClashEnd::Timeout);
        EXPECT_EQ(match.Outcome(), bolts == 1 ? ClashOutcome::Draw : ClashOutcome::TeamBWins) << "within a hundredth nobody has won";
    }
}

TEST_F(MatchTest, WhoLeavesMayComeBack)
{
    Down("bo", "ada");
    Match.SetPresent("ada", false);
    Pass(10);
    EXPECT_TRUE(Player("ada").Down);
    EXPECT_EQ(Match.AddPlayer("ada", "", 8), 0);
    Pass(0.1);
    EXPECT_EQ(Events.back(), "respawn ada");
    EXPECT_NEAR(Player("ada").ActiveSeconds, 3.1f, 0.01f);

    Match.SetPresent("bo", false);
    Pass(1);
    EXPECT_EQ(Match.Phase(), ClashPhase::Playing);
    Match.SetPresent("bea", false);
    Pass(0.1);
    EXPECT_TRUE(EndsWith(ClashOutcome::TeamAWins, ClashEnd::Forfeit));
    EXPECT_EQ(Events.back(), "over 0");

    // And nothing happens any more
    EXPECT_TRUE(Match.Tick(Now + 1, 1, [](const std::string&) { return Zone::None; }).empty());
    EXPECT_FALSE(Match.TryShoot("ada", Now + 1));
    EXPECT_EQ(Match.HitCore("ada", 1, Now + 1), HitResult::Missed);
    EXPECT_EQ(Match.CanBuild("ada", 30, false, false), BuildResult::NotNow);
}

TEST_F(MatchTest, NobodyIsLeft)
{
    for (const char* id : {"ada", "bo", "ali", "bea"})
        Match.SetPresent(id, false);
    Pass(0.1);
    EXPECT_TRUE(EndsWith(ClashOutcome::Aborted, ClashEnd::Empty));
    EXPECT_EQ(Events.back(), "over -1");
}
