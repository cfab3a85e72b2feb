#include <gtest/gtest.h>

#include "platform/core/SingleFlight.h"

namespace Zuvo::Platform
{

TEST(SingleFlight, NewsIsAskedForOnceWhatIsUnderWayIsOver)
{
    World world;
    int asked = 0, answered = 0;
    const auto load = [&]() -> Task<>
    {
        const int mine = ++asked;
        co_await WaitUntil([&, mine] { return answered >= mine; });
    };
    const auto pass = [&]
    {
        for (int i = 0; i < 5; ++i)
            world.Frame(0.1);
    };

    SingleFlight flight;
    const SharedTask<> first(flight.Run(load)), sharing(flight.Run(load));
    const SharedTask<> afterNews(flight.RunAfresh(load)), afterMoreNews(flight.RunAfresh(load));
    pass();
    EXPECT_EQ(asked, 1);
    answered = 1;
    pass();
    EXPECT_TRUE(first.IsDone() && sharing.IsDone());
    EXPECT_FALSE(afterNews.IsDone() || afterMoreNews.IsDone()) << "the answer may be older than the news";
    EXPECT_EQ(asked, 2) << "one request for both";
    answered = 2;
    pass();
    EXPECT_TRUE(afterNews.IsDone() && afterMoreNews.IsDone());
}

}
