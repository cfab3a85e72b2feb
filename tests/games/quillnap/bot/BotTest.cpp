/*
 * Lets bots play the game in a simulated room and judges them by what they did. Invite fills a
 * BotValley with prepared farms, and the condition given to Until runs before each frame, so it
 * also drives the Director, which looks players up by name and therefore needs them to have
 * joined. Missing then lists the jobs without a success, and ExpectGoodPlay looks at standstills,
 * thinking time and the bots' own counts. Another test sets up a contest for a single egg, and a
 * long one compares incomes over two hours.
 */
#include <gtest/gtest.h>

#include "games/quillnap/bot/Cast.h"
#include "games/quillnap/bot/Director.h"

using namespace Zuvo;
using namespace Zuvo::Games::Quillnap;
using namespace Zuvo::Games::Quillnap::Testing;

namespace
{

/// How often each job has ended as it should.
const std::array<int EggBotTally::*, JobCount> Successes{
    nullptr,                               // waits
    nullptr,                               // trains, which ends when it likes
    &EggBotTally::Grabs,
    &EggBotTally::Eggs,
    &EggBotTally::Locks,
    &EggBotTally::Reborn,
    &EggBotTally::Fused,
    &EggBotTally::Snatched,
    &EggBotTally::Snatched,
    &EggBotTally::Stolen,
    nullptr,                               // scouts, and then is reborn
    &EggBotTally::CrystalsTaken,
    &EggBotTally::Fed,
    &EggBotTally::Rifts,
    &EggBotTally::Offered,
    &EggBotTally::BossBought,
    &EggBotTally::ShrineFused,
    &EggBotTally::DronesDowned,
    &EggBotTally::ShopBought,
    &EggBotTally::LabOffered,
    &EggBotTally::VaultOpened,
    &EggBotTally::LostPartsFound,
    &EggBotTally::CratesOpened,
    &EggBotTally::WispReached,
    &EggBotTally::TreeBloomed,
    &EggBotTally::ButterfliesCaught,
    &EggBotTally::EssencesMade,
    &EggBotTally::StarsTaken,
    &EggBotTally::BestPlace,
    &EggBotTally::LuteFound,
    &EggBotTally::MushroomWins,
    &EggBotTally::HeadsDowned,
    &EggBotTally::PumpkinsTaken,
    &EggBotTally::PumpkinEggs,
    &EggBotTally::MemoriesFound,
};

/// Whether it takes somebody else's egg at the right time, or three eggs that nobody steals before.
bool NeedsLuck(Job job)
{
    return job == Job::Defend || job == Job::Snatch || job == Job::Lab;
}

/// Jobs that nobody has chosen, or nobody has done well.
std::string Missing(const BotValley& valley, bool lucky)
{
    // Gathers names with a space before each, so an empty result means that every job asked for
    // was done.
    std::string missing;
    for (int job = 0; job < JobCount; ++job)
    {
        // Without lucky, jobs that depend on what others happen to do are left out, so that the
        // shorter test doesn't hang on chance.
        if (!lucky && NeedsLuck(static_cast<Job>(job)))
            continue;
        const auto did = [job](const BotPlayer* bot)
        {
            const bool isThief = bot->IsHere() && bot->Self().Options.Thief;    // snatches not only its own eggs back
            // IsHere has to come first, because Self reads through the pilot's brain. Successes is
            // indexed by job number, so its entries must keep the order of Job. Where it holds
            // null, having spent time on the job is enough.
            return bot->IsHere() && bot->Spent[job] > 0.0 && (!Successes[job] || bot->Self().Tally.*Successes[job] > 0) &&
                   (job != static_cast<int>(Job::Defend) || !isThief);
        };
        // One bot that managed the job is enough, and different jobs may be done by different
        // bots.
        if (std::ranges::none_of(valley.Bots, did))
            missing += " " + std::string(NameOf(static_cast<Job>(job)));
    }
    return missing;
}

/// What bots say that they did, by what the room has counted. Answers may still be on their way.
struct Claim
{
    std::string_view What;
    int EggBotTally::*Claimed;
    int RoomTotals::*Counted;
};
using Tally = EggBotTally;
using Totals = RoomTotals;
// Each row pairs a bot's own count with the room's count of the same thing. A new row is checked
// without further code.
constexpr Claim Claims[] = {
    {"grabs", &Tally::Grabs, &Totals::Grabs},
    {"eggs brought home", &Tally::Eggs, &Totals::Deposits},
    {"eggs taken from hands", &Tally::Snatched, &Totals::Snatches},
    {"hatches", &Tally::Hatched, &Totals::Hatches},
    {"caught", &Tally::Caught, &Totals::Catches},
    {"frogs fed", &Tally::Fed, &Totals::FrogFeeds},
    {"chests", &Tally::ChestsOpened, &Totals::ChestsOpened},
    {"crystals", &Tally::CrystalsTaken, &Totals::CrystalsTaken},
    {"stars", &Tally::StarsTaken, &Totals::StarsTaken},
    {"butterflies", &Tally::ButterfliesCaught, &Totals::ButterfliesCaught},
    {"essences", &Tally::EssencesMade, &Totals::EssencesMade},
    {"enchanted pets", &Tally::PetsEnchanted, &Totals::PetsEnchanted},
    {"pumpkins", &Tally::PumpkinsTaken, &Totals::PumpkinsTaken},
    {"lost parts", &Tally::LostPartsFound, &Totals::LostPartsFound},
    {"vaults", &Tally::VaultOpened, &Totals::VaultsOpened},
    {"crates", &Tally::CratesOpened, &Totals::CratesOpened},
    {"memories", &Tally::MemoriesFound, &Totals::MemoriesFound},
    {"lutes", &Tally::LuteFound, &Totals::LutesFound},
    {"lute plays", &Tally::LutePlays, &Totals::LutesPlayed},
    {"fused Divines", &Tally::ShrineFused, &Totals::ShrineFusions},
    {"altar offers", &Tally::Offered, &Totals::AltarOffers},
    {"laboratory offers", &Tally::LabOffered, &Totals::LabOffers},
    {"Boss Shop", &Tally::BossBought, &Totals::BossBuys},
    {"Experiment Shop", &Tally::ShopBought, &Totals::ExperimentBuys},
    {"boosters", &Tally::BoostersUsed, &Totals::BoostersUsed},
    {"shots", &Tally::Shots, &Totals::SlingShots},
    {"tokens", &Tally::TokensWon, &Totals::TokensGiven},
    {"struck", &Tally::Struck, &Totals::Stuns},
    {"drones", &Tally::DronesDowned, &Totals::DronesDowned},
    {"zapped", &Tally::Zapped, &Totals::Zaps},
    {"forest eggs", &Tally::TreeEggs, &Totals::TreeEggs},
    {"mushroom games", &Tally::MushroomGames, &Totals::MushroomGames},
    {"mushroom wins", &Tally::MushroomWins, &Totals::MushroomWins},
    {"mounts", &Tally::MountsMade, &Totals::MountsMade},
    {"rides", &Tally::Rides, &Totals::MountRides},
    {"falls", &Tally::Unseated, &Totals::Unseats},
    {"boosts", &Tally::Boosts, &Totals::Boosts},
    {"Mechs", &Tally::MechWon, &Totals::MechPointsGiven},
    {"dimension trips", &Tally::DimensionTrips, &Totals::PortalsIn},
    {"tickets", &Tally::TicketsBought, &Totals::TicketsSold},
    {"train rides", &Tally::TrainRides, &Totals::Boardings},
    {"walks from the Hollow", &Tally::HollowWalks, &Totals::PortalsStation},
    {"pumpkin eggs", &Tally::PumpkinEggs, &Totals::PumpkinEggs},
    {"heads", &Tally::HeadsDowned, &Totals::HeadsDowned},
    {"lunged at", &Tally::Lunged, &Totals::HeadStuns},
    {"candy", &Tally::CandyWon, &Totals::CandyGiven},
};

void ExpectTrueTallies(BotValley& valley)
{
    // This has to be a copy, taken before time passes, because the room goes on counting. Answers
    // that were on their way then have three seconds to arrive.
    const RoomTotals before = valley.Sim().Totals;
    valley.Pass(3.0);
    for (const Claim& claim : Claims)
    {
        int claimed = 0;
        for (const BotPlayer* bot : valley.Bots)
            claimed += bot->Self().Tally.*claim.Claimed;
        // The bots' sum must lie between the two counts. If the room had 10 grabs before and 12
        // after, 11 is fine, as one answer may still be travelling. 9 would mean that a bot missed
        // one, and 13 that it counted one that never happened.
        EXPECT_GE(claimed, before.*claim.Counted) << claim.What;
        EXPECT_LE(claimed, valley.Sim().Totals.*claim.Counted) << claim.What;
    }
}

/// Nobody was stuck, each bot told the truth, and thinking was cheap.
void ExpectGoodPlay(BotValley& valley)
{
    for (const BotPlayer* bot : valley.Bots)
    {
        EXPECT_LT(bot->Longest.Seconds, 60.0) << bot->Self().UserId << ": " << bot->Longest.Where;
        // An average of one millisecond per frame, so single slow frames are allowed.
        EXPECT_LT(bot->ThoughtFor / bot->Frames, 0.001) << bot->Self().UserId;
    }
    // Comes last because it lets the valley run on for three seconds.
    ExpectTrueTallies(valley);
}

}

TEST(EggBot, DoesEveryJob)
{
    BotValley valley;
    Invite(valley);
    Director director(valley.Sim());
    const auto isDone = [&]
    {
        // Until calls this before each frame, which is what keeps the Director going.
        director.Direct();
        return Missing(valley, false).empty();
    };
    // The result can be ignored, since the next line checks the same thing and names the missing
    // jobs. 1800 seconds are about 54,000 frames.
    valley.Until(isDone, 1800);
    EXPECT_EQ(Missing(valley, false), "");
    ExpectGoodPlay(valley);
}

TEST(EggBot, LeavesPeopleTheEggThatTheyAreOnTheirWayTo)
{
    BotValley valley;
    valley.AddPerson("Nika");
    const BotPlayer& bot = valley.AddBot("company", Runner(200), {"-zuvo-bot-standby"});
    EggSim& sim = valley.Sim();
    for (NestState& nest : sim.Nests)
        if (nest.Index() != 0)
        {
            // Empties all nests but the first for far longer than the test lasts. Together with
            // the postponed rare egg this leaves one egg to compete for.
            nest.Species = -1;
            nest.RefillAt = sim.Now + 1e5;
        }
    sim.Nesting.NextRareAt = sim.Now + 1e5;
    const auto grabs = [&] { return bot.IsHere() && bot.Self().Tally.Grabs > 0; };
    EXPECT_FALSE(valley.Until(grabs, 90)) << "it was the only one";
    // 200 seconds outlast the 90 that follow, so she can't come back into the contest while the
    // bot has its chance.
    sim.Find("Nika")->Stun(sim.Now + 200);
    EXPECT_TRUE(valley.Until(grabs, 90)) << "she can't take it now";
}

/// Two hours over a good network and a bad one, which takes minutes.
class DISABLED_EggBotEvening : public testing::TestWithParam<std::optional<NetConditions>>
{
};

// GoogleTest skips suites whose names begin with DISABLED_ unless it is told to run them too.
TEST_P(DISABLED_EggBotEvening, FarmsGrow)
{
    BotValley valley;
    Invite(valley, GetParam());
    Director director(valley.Sim());
    const auto goesOn = [&]
    {
        director.Direct();
        // Never satisfied, so Until runs for the full hour.
        return false;
    };
    valley.Until(goesOn, 3600);
    std::map<const BotPlayer*, double> halfway;
    for (const BotPlayer* bot : valley.Bots)
        halfway[bot] = bot->Self().View.Farm.IncomePerSec;
    valley.Until(goesOn, 3600);
    // Each farm must earn more after the second hour than after the first, so growth that stops
    // halfway fails.
    for (const BotPlayer* bot : valley.Bots)
        EXPECT_GT(bot->Self().View.Farm.IncomePerSec, halfway[bot]) << bot->Pilot->Line();
    EXPECT_EQ(Missing(valley, true), "");
    ExpectGoodPlay(valley);
}

// The empty value stands for no special network conditions.
INSTANTIATE_TEST_SUITE_P(Networks, DISABLED_EggBotEvening, testing::Values(std::optional<NetConditions>(), std::optional(BotValley::FarAway)));
