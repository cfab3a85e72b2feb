#include <gtest/gtest.h>

#include "games/quillnap/session/Valley.h"

// Players as they are: on phones, far away, all at once. What they do must be what they see.
using namespace Zuvo;
using namespace Zuvo::Platform;
using namespace Zuvo::Games::Quillnap;
using namespace Zuvo::Games::Quillnap::Testing;

namespace
{

constexpr NetConditions FarAway{.DelayMs = 150, .JitterMs = 30, .LossPercent = 5};
constexpr std::chrono::seconds Soon(3);

void ExpectOk(ActionResult answer, const char* what)
{
    EXPECT_EQ(static_cast<int>(answer), 0) << what;
}

/// Nests of the first biome that one can walk to straight from the road, the nearest first.
const Nest& EasyNest(size_t number)
{
    const ValleyLayout& valley = ValleyLayout::Current();
    std::vector<const Nest*> easy;
    for (const Nest& nest : valley.NestsOf(0))
        if (valley.Grid.ClearWay({0, 0, nest.Position.z}, nest.Position, 0.6f))
            easy.push_back(&nest);
    std::ranges::sort(easy, {}, [](const Nest* nest) { return nest->Position.z + std::abs(nest->Position.x); });
    return *easy.at(number % easy.size());
}

/// The egg is at home, and hatches there.
Task<> HatchAndSell(Thief& me)
{
    const int slot = me.Me().PlotIndex() * 8;
    const std::function<bool()> ready = [&me, slot] { return me.Room().Incubators[slot].ReadyBy(me.Room().ServerNow()); };
    EXPECT_TRUE(co_await WaitUntil(ready, std::chrono::seconds(60))) << me.UserId;
    const int pets = me.Me().Pets.Count();
    ActionResult answer = co_await me.Interact(EggInteract::Hatch, 0);
    ExpectOk(answer, "hatch");
    const std::function<bool()> hatched = [&me, pets] { return me.Me().Pets.Count() == pets + 1; };
    EXPECT_TRUE(co_await WaitUntil(hatched, Soon));

    const double money = me.Me().Farm->Money;
    const int petId = me.Me().Pets[0].Id;
    const auto sell = [petId](EggAgent& a) { a.SellRpc(petId); };
    answer = co_await me.Ask(sell);
    ExpectOk(answer, "sell");
    const std::function<bool()> sold = [&me, pets] { return me.Me().Pets.Count() == pets; };
    EXPECT_TRUE(co_await WaitUntil(sold, Soon));
    EXPECT_GT(me.Me().Farm->Money, money);
}

/// False for a thief who was robbed on the way home.
Task<bool> Steal(Thief& me, const Nest& nest)
{
    std::deque<Vec3> out = me.WayOut(nest.Position.z);
    out.push_back(nest.Position);
    co_await me.Walk(out);
    const ActionResult answer = co_await me.Interact(EggInteract::Grab, nest.Index);
    ExpectOk(answer, "grab");
    std::deque<Vec3> home = me.WayHome();
    home.push_front({0, 0, nest.Position.z});
    co_await me.Walk(home);
    const std::function<bool()> laidDown = [&me] { return me.Room().Incubators[me.Me().PlotIndex() * 8].HasEgg(); };
    co_return co_await WaitUntil(laidDown, Soon);
}

Task<> PlayDay(Thief& me, size_t number)
{
    co_await me.Arrive();
    const auto boost = [](EggAgent& a) { EXPECT_TRUE(a.RequestBoost()); };
    const ActionResult answer = co_await me.Ask(boost);
    ExpectOk(answer, "boost");
    const bool hasEgg = co_await Steal(me, EasyNest(number));
    if (hasEgg)
        co_await HatchAndSell(me);

    // The phone loses its network, and finds it again.
    const uint64_t body = me.Me().ObjectId();
    const int plot = me.Me().PlotIndex();
    const double money = me.Me().Farm->Money;
    me.Net.Shutdown(true);
    co_await Delay(std::chrono::seconds(2));
    me.Net.StartClient();
    co_await me.Arrive();
    EXPECT_EQ(me.Me().ObjectId(), body);
    EXPECT_EQ(me.Me().PlotIndex(), plot);
    EXPECT_GE(me.Me().Farm->Money, money);
    co_await me.Walk(me.WayOut(0));
}

/// Lies in wait where guardians don't come, and takes an egg out of somebody's hands at a run.
Task<> Rob(Thief& me)
{
    co_await me.Arrive();
    co_await me.Walk(me.WayOut(30));
    const auto victim = []() -> EggAgent*
    {
        const auto found =
            std::ranges::find_if(EggAgent::All(), [](const EggAgent* a) { return !a->IsOwner() && a->Carrying() && a->Feet().z < 70; });
        return found == EggAgent::All().end() ? nullptr : *found;
    };
    const std::function<bool()> comes = [victim] { return victim() != nullptr; };
    EXPECT_TRUE(co_await WaitUntil(comes, std::chrono::seconds(90)));
    const auto boost = [](EggAgent& a) { EXPECT_TRUE(a.RequestBoost()); };
    ActionResult answer = co_await me.Ask(boost);
    ExpectOk(answer, "boost");
    while (const EggAgent* v = victim())
    {
        const Vec3 ahead = v->Feet();
        me.Feet->Way = {ahead};
        if (glm::distance(ahead, me.Me().Feet()) < 1.5f)
        {
            answer = co_await me.Interact(EggInteract::Snatch, static_cast<int>(v->OwnerClientId()));
            break;
        }
        co_await NextFrame();
    }
    ExpectOk(answer, "snatch");
    co_await me.Walk(me.WayHome());
    co_await HatchAndSell(me);
}

}

TEST(DayTest, ThievesLiveThroughADayFarAway)
{
    Valley valley;
    valley.Prepare = [](SimPlayer& p)
    {
        p.Farm.Speed = 500'000;
        p.Invulnerable = true;    // a guardian's blow is no fault of the network
    };
    for (const char* name : {"ada", "bo", "cy", "robber"})
        valley.Enter(name, FarAway);
    for (size_t i = 0; i < 3; ++i)
        valley.Thieves[i]->Play(PlayDay(*valley.Thieves[i], i));
    valley.Thieves[3]->Play(Rob(*valley.Thieves[3]));
    const auto isThrough = [](const auto& thief) { return thief->IsThrough(); };
    EXPECT_TRUE(valley.Until([&] { return std::ranges::all_of(valley.Thieves, isThrough); }, 200));
    for (const auto& thief : valley.Thieves)
    {
        EXPECT_FALSE(thief->HasFailed()) << thief->UserId;
        EXPECT_EQ(thief->Asked, thief->Answered) << thief->UserId;
    }
    EXPECT_EQ(valley.Sim().Totals.Grabs, 3);
    EXPECT_EQ(valley.Sim().Totals.Snatches, 1);
    EXPECT_EQ(valley.Sim().Totals.Hatches, 3);

    // A few are fair: nobody can foresee that they are robbed.
    const MotorDiagnostics& moves = PredictedMotor::Stats();
    printf("%d corrections of four players, the largest %.2f m\n", moves.Mispredictions, moves.MaxCorrection);
    EXPECT_EQ(moves.HardSnaps, 0);
    EXPECT_LE(moves.Mispredictions, 30);
    EXPECT_LT(moves.MaxCorrection, 1.0f);
}
