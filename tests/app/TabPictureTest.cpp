/*
 * Walks the app's pages through one state after another and calls Look with a name at each state
 * worth a picture. Other players act through their own clients against the same backend as the app
 * under test, so a page shows data that travelled through requests rather than values set in the
 * widgets. Where a test wants an empty page it looks first and only then brings in friends, clans
 * or posts. After others have changed something, the test refreshes the app's client or opens the
 * tab again before looking. Matches follow a fixed order: queue a player, open the game server,
 * then seat the player with their ticket.
 */
#include "app/PictureFixture.h"
#include "app/Village.h"
#include "engine/graphics/Texture.h"
#include "platform/core/social/HouseClient.h"
#include "platform/core/social/InboxClient.h"
#include "platform/core/social/StoreClient.h"

// The pages of the tabs, filled by the real backend and by others who play there.
namespace Zuvo::Shell
{

namespace
{

using Testing::GameServer;
using Testing::Neighbour;

class TabPictures : public Village<PictureFixture>
{
protected:
    // GetParam supplies both language and panel, so the whole sign-in is repeated for each
    // parameter case before a test body starts.
    TabPictures() { Enter(Say("ماه‌پیشونی", "MoonFox"), GetParam().Language, GetParam().Panel); }

    // This two-text overload hides the base class's Meet, hence the qualified call; the same goes
    // for Befriend below.
    Neighbour& Meet(const char* fa, const char* en, bool online = false) { return Village::Meet(Say(fa, en), online); }
    Neighbour& Befriend(const char* fa, const char* en, bool online = false) { return Village::Befriend(Say(fa, en), online); }
    // Looks the view up afresh on each call, so no reference outlives a page that was rebuilt by
    // opening another tab. The result is dereferenced unchecked: home-body must be on screen, with
    // a first child that holds a scrolling view.
    ScrollView& Page() { return *Ui().Screens().Find("home-body")->Child(0).Find<ScrollView>("grow"); }
    // Callers pass 1e9f to mean the end of the page, which relies on the view limiting the offset
    // to its content.
    void Scroll(float to) { Page().SetOffset({0, to}); }
};

}

TEST_P(TabPictures, OfFriends)
{
    Open("friends");
    Look("friends-none");
    Befriend("آرش", "Arash", true);
    Neighbour& star = Befriend("ستارهٔ دنباله‌دار شب", "SilverShootingStarOfMay", true);
    // Sara and Puya keep the default online = false, so the list mixes friends who are online with
    // friends who are not.
    Befriend("سارا", "Sara");
    Befriend("پویا", "Puya");
    star.Do(star.Clans.CreateAsync(Say("باشگاه شب‌زنده‌دارها", "Night Owls United"), Say("شبگرد", "OWLS"), "", "owl", "OPEN"));
    GameServer server(World, Backend);
    star.Do(star.Api.Post<void>("/v1/matchmaking/queue", JsonObject{{"gameId", "survival"}, {"protocolVersion", Logic::ProtocolVersions::Survival}, {"mode", "QUICK"},
                                                                    {"platform", "test"}, {"inputType", "none"}}));
    // The order matters: the player is queued above, the server opens, and only then is the ticket
    // read and used to take a seat.
    server.Open();
    server.Seat(star.Ticket());
    // Nima is met but not befriended. He sends a request with the player's friend code and nothing
    // here accepts it, so it is still waiting when the page is drawn.
    Neighbour& asks = Meet("نیما", "Nima");
    asks.Do(asks.Friends.AddByCodeAsync(TheApp().Account.Me()->Profile.FriendCode));
    Do(TheApp().Friends.RefreshAsync());
    Look("friends");
    std::vector<Button*> menus;
    Ui().Screens().Find("home-body")->Child(0).FindAll(menus, "btn--icon");
    // Stops the test before menus[0] would read from an empty vector.
    ASSERT_FALSE(menus.empty());
    Tap(*menus[0]);
    Look("friends-more");
    // The menu has to go before the next tap, which is aimed at the page beneath it.
    Ui().CloseModals();
    TapWord(TheApp().Loc.T("friends.ping"));
    Look("friends-ping");
}

TEST_P(TabPictures, OfInboxAndMessages)
{
    Open("inbox");
    Look("inbox-none");
    Open("messages");
    Look("messages-none");
    const std::string me = TheApp().Account.UserId();
    Neighbour& star = Befriend("ستارهٔ دنباله‌دار شب", "SilverShootingStarOfMay", true);
    Neighbour& arash = Befriend("آرش", "Arash", true);
    // Two different nudges from the same friend give the inbox more than one entry of this kind.
    for (const char* nudge : {"boo", "come_play"})
        star.Do(star.Friends.PingAsync(me, nudge));
    arash.Do(arash.Api.Post<void>("/v1/houses/me/invites", JsonObject{{"userId", me}}));
    star.Do(star.Clans.CreateAsync(Say("باشگاه شب‌زنده‌دارها", "Night Owls United"), Say("شبگرد", "OWLS"), "", "owl", "OPEN"));
    // Current() is dereferenced for the clan's id, so the creation above must have finished first;
    // the party below is likewise created before its invitation.
    star.Do(star.Clans.InviteAsync(star.Clans.Current()->ClanId, me));
    star.Do(star.Party.CreateAsync());
    star.Do(star.Party.InviteAsync(me));
    Neighbour& asks = Meet("نیما", "Nima");
    asks.Do(asks.Friends.AddByCodeAsync(TheApp().Account.Me()->Profile.FriendCode));
    Ui().CloseModals();
    Open("inbox");
    Look("inbox");
    Scroll(1e9f);
    Look("inbox-end");

    // Opening the conversation yields the id that, behind the prefix "dm:", addresses the
    // messages. Arash writes two and the other friend one, so the list holds two conversations,
    // and the tap on Arash's name below picks his.
    const std::string dm = arash.Do(arash.Chat.OpenDmAsync(me));
    arash.Say("dm:" + dm, Say("سلام! دیشب تا شب ۱۲ جنگل دوام آوردیم.", "Hey! We lasted till night 12 in the forest."));
    arash.Say("dm:" + dm, Say("امشب هم می‌آیی؟", "Coming tonight?"));
    star.Say("dm:" + star.Do(star.Chat.OpenDmAsync(me)), Say("کلاه تازه‌ام را دیدی؟", "Seen my new hat?"));
    Open("messages");
    Look("messages");
    TapWord(Say("آرش", "Arash"));
    Pass(0.5);
    Look("messages-open");
}

TEST_P(TabPictures, OfTheFirstClanToBe)
{
    Open("clan");
    Look("clan-first");
    const Element* create = FindText(TheApp().Loc.T("clan.create"));
    ASSERT_TRUE(create);
    // Y grows downwards, so a smaller bottom edge is higher up. A button ending at 700 on a page
    // ending at 720 passes, while one ending at 730 fails.
    EXPECT_LE(create->WorldBound().Bottom(), Page().WorldBound().Bottom()) << "in sight without scrolling";
}

TEST_P(TabPictures, OfAClan)
{
    Neighbour& owls = Befriend("ستارهٔ دنباله‌دار شب", "SilverShootingStarOfMay", true);
    // Three clans stand in different relations to the player, who belongs to none yet: this one is
    // invite-only and has invited them, the next takes requests and has one from them, and the
    // third is open.
    owls.Do(owls.Clans.CreateAsync(Say("باشگاه شب‌زنده‌دارها", "Night Owls United"), Say("شبگرد", "OWLS"),
                                   Say("تا صبح بیداریم و آتش روشن است. اگر خوابت نمی‌برد، بیا تو.", "We're up till morning and the fire is lit. Can't sleep? Come in."), "owl", "INVITE_ONLY"));
    owls.Do(owls.Clans.InviteAsync(owls.Clans.Current()->ClanId, TheApp().Account.UserId()));
    Neighbour& dune = Meet("آرش", "Arash");
    dune.Do(dune.Clans.CreateAsync(Say("کویرنوردها", "Dune Walkers"), Say("کویر", "DUNE"), "", "compass", "REQUEST"));
    Do(TheApp().Clans.JoinAsync(dune.Clans.Current()->ClanId));
    Neighbour& fox = Meet("سارا", "Sara");
    fox.Do(fox.Clans.CreateAsync(Say("روباه‌ها", "Foxes"), "FOX", Say("تند و بی‌صدا", "Quick and quiet"), "lantern", "OPEN"));
    Open("clan");
    Look("clan-none");
    Scroll(1e9f);
    Look("clan-none-end");

    Do(TheApp().Clans.CreateAsync(Say("ماه‌پیشونی‌ها", "Moon Foxes"), Say("ماه", "MOON"),
                                  Say("هر شب ساعت ۹، میدان فانوس. هر که دیر برسد، چای دم می‌کند.", "Every night at 9, Lantern Square. Whoever's late makes the tea."), "moon", "REQUEST"));
    const std::string clan = TheApp().Clans.Current()->ClanId;
    // The player's clan is created with "REQUEST", so joining only files a request, which the
    // player's client then accepts. Taking at(0) is right only while a single request is pending,
    // so each newcomer must be accepted before the next one asks; at throws if the list is empty.
    const auto join = [&](Neighbour& who)
    {
        who.Do(who.Clans.JoinAsync(clan));
        Do(TheApp().Clans.AcceptRequestAsync(Do(TheApp().Clans.RequestsAsync(clan)).at(0).RequestId));
    };
    Neighbour &puya = Befriend("پویا", "Puya", true), &mina = Meet("مینای شب‌های بی‌ستاره", "MinaOfTheStarlessNights");
    join(puya);
    join(mina);
    Do(TheApp().Clans.SetRoleAsync(clan, puya.Id(), "OFFICER"));
    Neighbour& asks = Meet("نیما", "Nima");
    // Comes after both calls of join, because this request stays pending and could otherwise be
    // the one that at(0) picks.
    asks.Do(asks.Clans.JoinAsync(clan));
    // Puya was accepted through another client, so his own must fetch the clan before Current() is
    // read for the conversation id.
    puya.Do(puya.Clans.RefreshAsync());
    puya.Say("group:" + puya.Clans.Current()->ConversationId, Say("کی می‌آید لانه‌دزد؟", "Anyone for Quillnap?"));
    Do(TheApp().Clans.RefreshAsync());
    Open("clan");
    Look("clan");
    Scroll(1e9f);
    Look("clan-end");
    // Back to the top, with a moment for the page to settle, before a tap that finds its target by
    // text.
    Scroll(0);
    Pass(0.1);
    TapWord(TheApp().Loc.T("clan.make_owner"));
    Look("clan-owner");
}

TEST_P(TabPictures, OfTheFeed)
{
    Open("feed");
    Look("feed-none");
    Neighbour& arash = Befriend("آرش", "Arash", true);
    Neighbour& star = Befriend("ستارهٔ دنباله‌دار شب", "SilverShootingStarOfMay", true);
    star.Do(star.Clans.CreateAsync(Say("باشگاه شب‌زنده‌دارها", "Night Owls United"), Say("شبگرد", "OWLS"), "", "owl", "OPEN"));
    const auto queue = [&](Neighbour& who)
    {
        who.Do(who.Api.Post<void>("/v1/matchmaking/queue", JsonObject{{"gameId", "survival"}, {"protocolVersion", Logic::ProtocolVersions::Survival},
                                                                      {"mode", "QUICK"}, {"platform", "test"}, {"inputType", "none"}}));
    };
    GameServer server(World, Backend);
    queue(arash);
    server.Open();
    server.Seat(arash.Ticket());
    // The round must finish before its result is shared, and the share reads Session() before the
    // server is opened again for the second match.
    server.Finish(arash.Id());
    arash.Do(arash.Feed.ShareResultAsync(server.Session()));
    Picture photo(960, 540, {24, 32, 70, 255});
    // Paints a hill and a moon, with y counted from the top and the row flipped on writing: y = 0
    // lands in row 539. The hill's edge swings between 320 and 440; at x = 0 it is 380, so
    // anything with y above 380 is green. The moon is a disc around (700, 140) with radius 70,
    // since 70 * 70 = 4900; it ends near y = 210 and never meets the hill.
    for (int y = 0; y < photo.Height; ++y)
        for (int x = 0; x < photo.Width; ++x)
            if (const int hill = 380 + static_cast<int>(60 * std::sin(x * 0.01)); y > hill)
                photo.At(x, photo.Height - 1 - y) = {46, 84, 60, 255};
            else if ((x - 700) * (x - 700) + (y - 140) * (y - 140) < 4900)
                photo.At(x, photo.Height - 1 - y) = {250, 236, 190, 255};
    // The upload returns the media id that the post needs, and the post returns the id that the
    // comment and both reactions need, so these calls cannot be reordered.
    const MediaUploadResponse media = star.Do(star.Feed.UploadPhotoAsync(EncodePng(photo)));
    const PostDto post = star.Do(star.Feed.PhotoAsync(media.MediaId, Say("ماه را ببینید! از بالای برج فانوس این‌قدر بزرگ است که نزدیک بود پایم سر بخورد.",
                                                                             "Look at that moon! From the top of the lantern tower it's so big I almost slipped."), true)).Post;
    star.Do(star.Feed.CommentAsync(post.PostId, Say("دفعهٔ بعد مرا هم ببر", "Take me with you next time")));
    arash.Do(arash.Feed.ReactAsync(post.PostId, "lantern"));
    Do(TheApp().Feed.ReactAsync(post.PostId, "spooky"));
    queue(star);
    server.Open();
    server.Seat(star.Ticket());
    star.Do(star.Feed.InviteAsync(Say("یکی کم داریم، بدو!", "We need one more, hurry!")));
    Do(TheApp().Feed.TextAsync(Say("اولین شبم در جنگل. هنوز زنده‌ام.", "My first night in the forest. Still alive."), true));
    // The folder must exist before the file is written, and the file before the feed is opened.
    // Its fixed name keeps runs alike.
    std::filesystem::create_directories(DataFolder() / "photos");
    WriteFile(DataFolder() / "photos/zuvo-2026-12-23-21-04-17.png", EncodePng(photo));
    Open("feed");
    Look("feed");
    Scroll(420);
    Look("feed-posts");
    // The label contains the number of comments, here the single one posted above. Adding another
    // comment to that post means changing this 1 too, or the tap finds no such text.
    TapWord(TheApp().Loc.T("feed.comments", {TheApp().Loc.Number(1)}));
    Pass(0.5);
    Scroll(900);
    Look("feed-end");
}

TEST_P(TabPictures, OfStoreProfileAndSettings)
{
    Do(TheApp().Store.PurchaseAsync("hat.witch"));
    Do(TheApp().Store.PurchaseAsync("decor.rug_moon"));
    Open("store");
    Look("store");
    Scroll(1e9f);
    Look("store-end");
    Scroll(0);
    Pass(0.1);
    TapWord(TheApp().Loc.T("store.buy"));
    Look("store-buy");
    Ui().CloseModals();

    Home().ShowSkins();
    Pass(0.5);
    Look("skins");
    TapWord(TheApp().Loc.T("avatar.costume.ninja"));
    Look("skins-ninja");
    TapText("skin.save");
    Pass(0.5);
    Open("profile");
    Look("profile");
    // The offset is also part of the picture's name, so 1000 gives "profile-1000".
    for (const int at : {500, 1000, 1500})
    {
        Scroll(static_cast<float>(at));
        Look("profile-" + std::to_string(at));
    }
    Scroll(1e9f);
    Pass(0.1);
    TapText("profile.logout");
    Look("profile-logout");
    // Closes the question without confirming it, so the player is still signed in for the settings
    // below.
    Ui().CloseModals();

    Open("settings");
    Look("settings");
    Scroll(500);
    Look("settings-middle");
    Scroll(1e9f);
    Look("settings-end");
}

TEST_P(TabPictures, OfAHouse)
{
    for (const char* item : {"decor.rug_moon", "decor.sofa", "decor.grandfather_clock"})
        Do(TheApp().Store.PurchaseAsync(item));
    const HouseDto house = Do(TheApp().Houses.MineAsync());
    // Starts from a copy of the furniture already there, so saving adds three pieces instead of
    // replacing the layout. Pieces are bought with the prefix "decor." but placed without it.
    std::vector<Logic::Placement> layout(house.Layout.begin(), house.Layout.end());
    layout.push_back({"rug_moon", 1, 3, 0});
    layout.push_back({"sofa", 1, 4, 0});
    layout.push_back({"grandfather_clock", 11, 6, 0});
    // Passes the version that came with the layout read above; the two belong together.
    Do(TheApp().Houses.SaveLayoutAsync(house.Version, layout));
    Home().VisitHome();
    ASSERT_TRUE(Shows("house.mine"));
    Look("house");
    const Element& grid = *Ui().Root().Find("house-grid");
    // Taps the middle of a cell 34 units wide, with z counted upwards from the bottom edge. For
    // (1, 4) that is 51 right of the left edge and 153 above the bottom, the cell where the sofa
    // was placed.
    const auto tap = [&](int x, int z)
    {
        const Rect box = grid.WorldBound();
        TapAt({box.X + 34 * (x + 0.5f), box.Bottom() - 34 * (z + 0.5f)});
    };
    tap(1, 4);
    Look("house-selected");
    TapText("house.rotate");
    Look("house-edited");

    Neighbour& star = Befriend("ستارهٔ دنباله‌دار شب", "SilverShootingStarOfMay");
    Home().Back();
    Home().VisitHome(star.Id());
    ASSERT_TRUE(Shows("house.hint_view"));
    Look("house-visited");
}

TEST_P(TabPictures, OfLevels)
{
    GameServer server(World, Backend);
    Neighbour& star = Befriend("ستارهٔ دنباله‌دار شب", "SilverShootingStarOfMay", true);
    star.Do(star.Clans.CreateAsync(Say("باشگاه شب‌زنده‌دارها", "Night Owls United"), Say("شبگرد", "OWLS"), "", "owl", "OPEN"));
    // Takes each level through its whole course: create, playtest, finish the run, submit,
    // approve. The run is finished before the level is submitted.
    for (const std::string& name : {Say("پرش از روی ماهِ لغزنده و برگشت", "Over the slippery moon and back"), Say("پله‌های فانوس", "Lantern steps")})
    {
        const Json made = star.Do(star.Api.Post<JsonObject>("/v1/levels", JsonObject{{"name", name}}));
        const std::string level = "/v1/levels/" + JsonView(made)["levelId"].Text();
        star.Do(star.Api.Post<void>(level + "/playtest", JsonObject{{"protocolVersion", 3}, {"platform", "test"}, {"inputType", "none"}}));
        server.Open();
        server.Seat(star.Ticket());
        server.Finish(star.Id());
        star.Do(star.Api.Post<void>(level + "/submit"));
        star.Do(star.Api.Post<void>(level + "/review", JsonObject{{"approve", true}}));
    }
    Home().ShowLevels();
    // The two levels above belong to the friend, so the player's own list is still empty.
    ASSERT_TRUE(Shows("level.mine_empty"));
    Look("levels");
    Ui().Root().Find<TextField>("")->SetValue(Say("برج باد", "Windy Tower"));
    TapText("level.create");
    ASSERT_TRUE(Shows("level.check_ok"));
    Pass(0.5);
    Look("level-new");

    // One of everything, with a start too many
    TapWord(TheApp().Loc.T("level.part.mover"));
    Look("level-placing");
    Element& plan = *Ui().Root().Find("lvl-scroll");
    // Takes fractions of the plan's size, so the same taps work on any panel. On a plan of 400 by
    // 300, (0.3, 0.4) is 120 right and 120 down from its corner.
    const auto tap = [&](float x, float y) { TapAt(plan.WorldBound().Min() + plan.Layout().Size() * Vec2(x, y)); };
    tap(0.3f, 0.4f);
    TapWord(TheApp().Loc.T("level.part.sweeper"));
    tap(0.5f, 0.3f);
    TapWord(TheApp().Loc.T("level.part.blinker"));
    tap(0.3f, 0.75f);
    TapWord(TheApp().Loc.T("level.part.blinker"));
    // The same spot where the mover was put, so this tap meets a part that is already there, and
    // the next picture shows it.
    tap(0.3f, 0.4f);
    Look("level-mover");
    // The side panel has a scrolling view of its own, which Scroll does not reach.
    Ui().Root().Find("lvl-side")->Find<ScrollView>("grow")->SetOffset({0, 1e9f});
    Look("level-mover-end");
    TapWord("‹");
    Look("level-leave");
}

// The empty first argument leaves the suite without a prefix. NameOf supplies the ending of each
// test's name, which googletest requires to be unique among the cases.
INSTANTIATE_TEST_SUITE_P(, TabPictures, testing::ValuesIn(PictureCase::All()), PictureCase::NameOf);

}
