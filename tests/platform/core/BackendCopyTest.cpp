#include <semaphore>

#include <gtest/gtest.h>

#include "platform/Await.h"
#include "platform/core/FakeBackend.h"
#include "platform/core/social/ClanClient.h"
#include "platform/core/social/FriendsClient.h"
#include "platform/core/social/PartyClient.h"
#include "platform/core/social/StoreClient.h"

namespace Zuvo::Platform
{

using namespace Testing;

namespace
{

/// Any copy would do: a clan's takes one request.
struct Clan
{
    Clan()
    {
        Backend.On("GET /v1/clans/mine", WebAnswer{200, R"({"clan":{"clanId":"c1"}})"});
    }

    size_t Loads() const { return Backend.Requests("GET /v1/clans/mine").size(); }
    bool Loaded(size_t times)
    {
        return RunUntil(World, [&] { return Loads() >= times; }, 0.05);
    }

    FakeBackend Backend;
    ApiClient Api{Backend.Url()};
    RealtimeClient Realtime{Backend.SocketUrl(), [] { return "t"; }};
    ClanClient Copy{Api, Realtime};
    Zuvo::World World;
};

}

TEST(BackendCopy, IsLoadedAfterEachGapHoweverSoonTheyFollow)
{
    Clan clan;
    clan.Realtime.Start();
    ASSERT_TRUE(clan.Loaded(1));
    for (const size_t loads : {2u, 3u})
    {
        ASSERT_TRUE(RunUntil(clan.World, [&] { return clan.Realtime.State() == RealtimeState::Online; }, 0.05));
        clan.Backend.HangUp();
        EXPECT_TRUE(clan.Loaded(loads)) << "what was pushed meanwhile is lost";
    }
}

TEST(FriendsClient, KnowsWhoCameOnlineWhileTheListWasOnItsWay)
{
    FakeBackend backend;
    backend.On("GET /v1/friends", {200, R"({"friends":[{"userId":"sara","presence":{"userId":"sara","status":"offline"}}]})"});
    backend.On("GET /v1/friends/requests", {200, "{}"});
    backend.On("GET /v1/blocks", {200, "{}"});
    ApiClient api{backend.Url()};
    RealtimeClient realtime{backend.SocketUrl(), [] { return "t"; }};
    FriendsClient friends{api, realtime};
    Zuvo::World world;
    const SharedTask<> load(friends.RefreshAsync());
    realtime.EventReceived.Raise("presence.updated", ParseJson(R"({"userId":"sara","status":"online"})"));
    ASSERT_TRUE(RunUntil(world, [&] { return load.IsDone(); }));
    ASSERT_EQ(friends.Friends().size(), 1u);
    EXPECT_EQ(friends.Friends()[0].Presence.Status, "online");
    Await(world, friends.RefreshAsync());
    EXPECT_EQ(friends.Friends()[0].Presence.Status, "offline") << "what was heard before a load is older than its answer";
}

TEST(PartyClient, KeepsInvitationsThatCameWhileTheListWasOnItsWay)
{
    FakeBackend backend;
    backend.On("GET /v1/parties/current", {200, "{}"});
    backend.On("GET /v1/parties/invites", {200, R"({"invites":[{"inviteId":"old"}]})"});
    ApiClient api{backend.Url()};
    RealtimeClient realtime{backend.SocketUrl(), [] { return "t"; }};
    PartyClient party{api, realtime};
    Zuvo::World world;
    const SharedTask<> load(party.RefreshAsync());
    realtime.EventReceived.Raise("party.invite_ended", ParseJson(R"({"inviteId":"old"})"));
    realtime.EventReceived.Raise("party.invite", ParseJson(R"({"inviteId":"new"})"));
    ASSERT_TRUE(RunUntil(world, [&] { return load.IsDone(); }));
    ASSERT_EQ(party.Invites().size(), 1u);
    EXPECT_EQ(party.Invites()[0].InviteId, "new");
}

TEST(StoreClient, AnOlderListBringsNoSpentCoinsBack)
{
    std::binary_semaphore bought{0};
    FakeBackend backend;
    backend.On("GET /v1/store", [&](const WebRequest&)
    {
        bought.try_acquire_for(std::chrono::seconds(10));
        return WebAnswer{200, R"({"balance":1000,"items":[{"id":"hat","owned":false}]})"};
    });
    backend.On("POST /v1/store/purchases", {200, R"({"itemId":"hat","balance":850})"});
    ApiClient api{backend.Url()};
    StoreClient store{api};
    Zuvo::World world;
    const SharedTask<> load(store.RefreshAsync());
    ASSERT_TRUE(RunUntil(world, [&] { return !backend.Requests("GET /v1/store").empty(); }));
    Await(world, store.PurchaseAsync("hat"));
    backend.On("GET /v1/store", {200, R"({"balance":850,"items":[{"id":"hat","owned":true}]})"});
    bought.release();
    ASSERT_TRUE(RunUntil(world, [&] { return load.IsDone(); }));
    EXPECT_EQ(store.Balance(), 850);
    EXPECT_TRUE(store.Owned().contains("hat"));
}

TEST(BackendCopy, IsLoadedAfterARefusalToo)
{
    Clan clan;
    EXPECT_THROW(Await(clan.World, clan.Copy.AcceptRequestAsync("answered-by-another")), ApiException);
    EXPECT_TRUE(clan.Loaded(1));
}

TEST(BackendCopy, ShowsNothingOfWhoHasSignedOut)
{
    Clan clan;
    const SharedTask<> late(clan.Copy.RefreshAsync());
    clan.Copy.Empty();
    ASSERT_TRUE(RunUntil(clan.World, [&] { return late.IsDone(); }));
    EXPECT_FALSE(clan.Copy.Current());
    Await(clan.World, clan.Copy.RefreshAsync());
    EXPECT_TRUE(clan.Copy.Current());
}

}
