#include <gtest/gtest.h>

#include "base/LogOutput.h"
#include "base/Text.h"
#include "engine/graphics/Texture.h"
#include "engine/world/Files.h"
#include "platform/Await.h"
#include "platform/LocalBackend.h"
#include "platform/core/App.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/account/AccountService.h"
#include "platform/core/social/CatalogClient.h"
#include "platform/core/social/ChatClient.h"
#include "platform/core/social/ClanClient.h"
#include "platform/core/social/FeedClient.h"
#include "platform/core/social/FriendsClient.h"
#include "platform/core/social/HouseClient.h"
#include "platform/core/social/InboxClient.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/core/social/PartyClient.h"
#include "platform/core/social/ProgressClient.h"
#include "platform/core/social/StoreClient.h"

// Whole clients against the real backend.
namespace Zuvo::Platform
{

using namespace Testing;

namespace
{

LocalBackend& Backend()
{
    static LocalBackend backend;
    return backend;
}

/// All services of one client. Several live in one process here, each with a data folder of its own.
struct Client
{
    explicit Client(const std::string& name)
    {
        ::setenv("ZUVO_DATA", (Backend().Folder() / name).c_str(), 1);
        LaunchArgs::Set({"-zuvo-backend", Backend().Url()});
        App = std::make_unique<Platform::App>(World.Create("App"));
        LaunchArgs::Set({});
    }
    ~Client() { App->Shutdown(); }

    void SignIn(const std::string& name)
    {
        Wait(App->Account.SignInAsGuestAsync(name, "en"));
        App->Realtime.Start();
        ASSERT_TRUE(Until([this] { return App->Realtime.State() == RealtimeState::Online; }));
    }
    const std::string& FriendCode() const { return App->Account.Me()->Profile.FriendCode; }

    template <typename T>
    T Wait(Task<T> task)
    {
        return Await(World, std::move(task));
    }
    bool Until(const std::function<bool()>& done) { return RunUntil(World, done); }

    std::unique_ptr<Platform::App> App;
    Zuvo::World World;    ///< Ends before the services do.
};

std::string CodeOf(const std::function<void()>& call)
{
    try
    {
        call();
        return "fine";
    }
    catch (const ApiException& failure)
    {
        return failure.Code;
    }
}

}

TEST(LocalBackend, GuestComesBackAndLeavesNoSecretsAbout)
{
    std::string log;
    std::mutex guard;
    SetLogListener([&](LogLevel, std::string_view line)
    {
        const std::lock_guard lock(guard);
        log.append(line).push_back('\n');
    });

    std::vector<std::string> secrets;
    std::string userId;
    {
        Client client("guest");
        EXPECT_EQ(client.Wait(client.App->Account.TryResumeAsync()), ResumeResult::NoAccount);
        client.SignIn("Sara");
        userId = client.App->Account.UserId();
        secrets.push_back(client.App->Account.AccessToken());
    }
    const auto file = Backend().Folder() / "guest/secrets/zuvo.credentials.v1";
    const Json saved = ParseJson(ReadFile(file).value());
    for (const char* name : {"RefreshToken", "GuestSecret"})
        secrets.push_back(JsonView(saved)[name].Text());
    EXPECT_EQ(std::filesystem::status(file).permissions(), std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);

    {
        Client client("guest");
        Backend().Stop();
        EXPECT_EQ(client.Wait(client.App->Account.TryResumeAsync()), ResumeResult::Offline);
        Backend().Start();
        EXPECT_EQ(client.Wait(client.App->Account.TryResumeAsync()), ResumeResult::Resumed);
        EXPECT_EQ(client.App->Account.UserId(), userId);
        EXPECT_EQ(client.App->Account.Me()->Profile.DisplayName, "Sara");
        secrets.push_back(client.App->Account.AccessToken());
    }
    SetLogListener(nullptr);
    for (const std::string& secret : secrets)
    {
        ASSERT_GT(secret.size(), 16u);
        EXPECT_EQ(log.find(secret), std::string::npos);
        for (const auto& entry : std::filesystem::recursive_directory_iterator(Backend().Folder() / "guest"))
        {
            const bool holds = entry.is_regular_file() && ReadFile(entry.path()).value().find(secret) != std::string::npos;
            EXPECT_TRUE(!holds || entry.path() == file) << entry.path();
        }
    }
}

TEST(LocalBackend, TwoFriendsMeetChatAndKeepTheirPartyOverARestart)
{
    Client sara("sara"), omid("omid");
    sara.SignIn("Sara");
    omid.SignIn("Omid");
    const std::string omidId = omid.App->Account.UserId();

    // Friends, and each sees it without asking
    sara.Wait(sara.App->Friends.AddByCodeAsync(" " + ToLowerAscii(omid.FriendCode()) + " "));
    ASSERT_TRUE(omid.Until([&] { return omid.App->Friends.Requests().Incoming.size() == 1; }));
    omid.Wait(omid.App->Friends.AcceptAsync(omid.App->Friends.Requests().Incoming[0].RequestId));
    ASSERT_TRUE(sara.Until([&] { return sara.App->Friends.Friends().size() == 1; }));
    EXPECT_EQ(sara.App->Friends.Friends()[0].DisplayName, "Omid");

    // A party
    sara.Wait(sara.App->Party.CreateAsync());
    sara.Wait(sara.App->Party.InviteAsync(omidId));
    ASSERT_TRUE(omid.Until([&] { return omid.App->Party.Invites().size() == 1; }));
    omid.Wait(omid.App->Party.AcceptAsync(omid.App->Party.Invites()[0].InviteId));
    EXPECT_TRUE(omid.App->Party.Invites().empty());
    ASSERT_TRUE(sara.Until([&] { return sara.App->Party.PeopleCount() == 2; }));
    EXPECT_FALSE(omid.App->Party.IsLeader(omidId));
    omid.Wait(Matchmaking::PlayAgain(*omid.App, "survival", "", false));
    EXPECT_TRUE(sara.Until([&] { return sara.App->Party.Current()->Members[1].Ready; }));

    // What is written while the backend is away arrives once it is back
    std::vector<std::string> heard;
    omid.App->Chat.MessageReceived.Always([&](const ChatMessageDto& message) { heard.push_back(message.SenderName + ": " + message.Body); });
    const auto say = [&](const char* text, double now)
    { return sara.App->Chat.Send("party:" + sara.App->Party.Current()->ConversationId, "TEXT", text, now); };
    Backend().Stop();
    ASSERT_TRUE(sara.Until([&] { return sara.App->Realtime.State() != RealtimeState::Online; }));
    say("salam", 0.0);
    const auto link = say("look at www.example.com", 0.0);
    Backend().Start();
    for (Client* client : {&omid, &sara})
        ASSERT_TRUE(client->Until([&] { return client->App->Realtime.State() == RealtimeState::Online; }));
    double now = 0.0;
    EXPECT_TRUE(sara.Until([&]
    {
        sara.App->Chat.Tick(now += 0.01);
        return sara.App->Chat.Pending().size() == 1 && link->Status == Logic::OutboxStatus::Failed;
    }));
    EXPECT_EQ(link->Error, "LINKS_NOT_ALLOWED");
    EXPECT_TRUE(omid.Until([&] { return !heard.empty(); }));
    EXPECT_EQ(heard, std::vector<std::string>{"Sara: salam"});
    EXPECT_EQ(omid.Wait(omid.App->Chat.HistoryAsync(omid.App->Party.Current()->ConversationId)).Messages.size(), 1u);

    // A nudge ends up in the inbox
    sara.Wait(sara.App->Friends.PingAsync(omidId, "boo"));
    ASSERT_TRUE(omid.Until([&] { return omid.App->Inbox.Unread() > 0; }));
    EXPECT_EQ(omid.App->Inbox.Items()[0].Actor.DisplayName, "Sara");
    omid.Wait(omid.App->Inbox.RefreshAsync());
    omid.Wait(omid.App->Inbox.MarkShownReadAsync());
    EXPECT_EQ(omid.App->Inbox.Unread(), 0);

    sara.Wait(sara.App->Friends.BlockAsync(omidId));
    EXPECT_TRUE(sara.App->Friends.IsBlocked(omidId));
    EXPECT_TRUE(sara.App->Friends.Friends().empty());
}

TEST(LocalBackend, WhatAPlayerOwnsBuildsAndPosts)
{
    Client client("owner");
    client.SignIn("Mina");
    Platform::App& app = *client.App;

    client.Wait(app.Catalog.RefreshAsync());
    const GameCardDto* mystery = app.Catalog.Find("mystery");
    ASSERT_TRUE(mystery);
    EXPECT_TRUE(CatalogClient::BuildSupports(*mystery));
    EXPECT_FALSE(app.Catalog.MapName("mystery", mystery->DefaultMapId, "fa").empty());
    client.Wait(app.Progress.RefreshAsync());
    EXPECT_TRUE(app.Progress.Loaded());

    client.Wait(app.Store.RefreshAsync());
    ASSERT_FALSE(app.Store.Items().empty());
    const StoreItemDto* dearest = nullptr;
    for (const StoreItemDto& item : app.Store.Items())
        if (!dearest || item.Price > dearest->Price)
            dearest = &item;
    EXPECT_TRUE(app.Store.IsLocked(dearest->Kind, dearest->Ref));
    EXPECT_FALSE(app.Store.IsLocked("avatar_hat", "of nobody"));
    EXPECT_NE(CodeOf([&] { client.Wait(app.Store.PurchaseAsync(dearest->Id)); }), "fine");

    const Logic::HouseRules rules = client.Wait(app.Houses.RulesAsync());
    const HouseDto house = client.Wait(app.Houses.MineAsync());
    std::vector<Logic::Placement> layout;
    for (const auto& [id, shape] : rules.Items)
        if (!shape.StoreItem && layout.empty() && shape.Layer == Logic::HouseLayer::Floor)
            layout.push_back({id, 2, 3, 1});
    ASSERT_FALSE(layout.empty());
    EXPECT_EQ(client.Wait(app.Houses.SaveLayoutAsync(house.Version, layout)).Version, house.Version + 1);
    EXPECT_EQ(CodeOf([&] { client.Wait(app.Houses.SaveLayoutAsync(house.Version, layout)); }), "VERSION_CONFLICT");
    EXPECT_EQ(Logic::Placement(client.Wait(app.Houses.MineAsync()).Layout.at(0)), layout[0]);

    client.Wait(app.Clans.CreateAsync("Lanterns", "LAN", "", "lantern", "OPEN"));
    ASSERT_TRUE(app.Clans.Current());
    EXPECT_EQ(client.Wait(app.Clans.SearchAsync("  lantern ")).at(0).Tag, "LAN");
    client.Wait(app.Clans.DisbandAsync(app.Clans.Current()->ClanId));
    EXPECT_FALSE(app.Clans.Current());

    // A photo goes up smaller, and comes down as a texture that is kept
    const Picture photo(2600, 1300, {200, 40, 40, 255});
    const MediaUploadResponse media = client.Wait(app.Feed.UploadPhotoAsync(EncodePng(photo)));
    EXPECT_EQ(media.Width, 1280);
    EXPECT_EQ(media.Height, 640);
    const PostDto post = client.Wait(app.Feed.PhotoAsync(media.MediaId, " ", true)).Post;
    client.Wait(app.Feed.ReactAsync(post.PostId, "spooky"));
    client.Wait(app.Feed.CommentAsync(post.PostId, "boo"));
    FeedPage page = client.Wait(app.Feed.ListAsync("mine"));
    EXPECT_EQ(page.Posts.at(0).Reactions.at("spooky"), 1);
    EXPECT_EQ(page.Posts.at(0).Comments, 1);
    client.Wait(app.Feed.ReactAsync(post.PostId, ""));
    page = client.Wait(app.Feed.ListAsync("mine"));
    EXPECT_EQ(page.Posts.at(0).MyReaction, "");
    const auto thumb = client.Wait(app.Feed.ImageAsync(media.MediaId, true));
    ASSERT_TRUE(thumb);
    EXPECT_NEAR(thumb->Pixels().At(5, 5).R, 200, 4);
    EXPECT_EQ(client.Wait(app.Feed.ImageAsync(media.MediaId, true)), thumb);
}

TEST(LocalBackend, OldSeatIsFreedAndTheQueueJoined)
{
    Client client("player");
    client.SignIn("Reza");
    Platform::App& app = *client.App;
    const QueueRequest request{"parkour", 3, "QUICK", AccountService::PlatformId, "touch", {}, {}};
    client.Wait(Matchmaking::Queue(app, request));
    EXPECT_EQ(CodeOf([&] { client.Wait(Matchmaking::Queue(app, request)); }), "ALREADY_QUEUED");

    std::string freed;
    Matchmaking::SeatRecovery = [&](std::string code) -> Task<>
    {
        freed = code;
        co_await app.Api.Delete<void>("/v1/matchmaking/queue");
    };
    client.Wait(Matchmaking::Queue(app, request));
    EXPECT_EQ(freed, "ALREADY_QUEUED");
    Matchmaking::SeatRecovery = nullptr;
    EXPECT_TRUE(Matchmaking::CanPlayAgain("parkour", "parkour.tower"));
    EXPECT_FALSE(Matchmaking::CanPlayAgain("parkour", "level.17"));
}

}
