#pragma once

#include "app/FakeHome.h"
#include "platform/records/ClanRecords.h"
#include "platform/records/FeedRecords.h"
#include "platform/records/HouseRecords.h"
#include "platform/records/InboxRecords.h"
#include "platform/records/LevelRecords.h"
#include "platform/records/StoreRecords.h"

namespace Zuvo::Shell
{

/// Home with somebody or something behind all that its pages can show. Names are in capitals, and ids the same in small letters.
class FullHome : public FakeHome<>
{
protected:
    static UserCard Card(const std::string& name) { return {.UserId = ToLowerAscii(name), .DisplayName = name}; }
    static ClanCardDto Clan(const std::string& name, const std::string& policy, const std::string& emblem)
    {
        return {.ClanId = ToLowerAscii(name), .Name = name, .Tag = "T", .Emblem = emblem, .JoinPolicy = policy, .MaxMembers = 30};
    }

    /// For a newcomer.
    void Welcome()
    {
        Answer("GET /v1/clans/mine", MyClanDto{.Invites = {{.InviteId = "sara", .Clan = Clan("SARA", "OPEN", "moon")}},
                                               .Requests = {{.RequestId = "nima", .Clan = Clan("NIMA", "REQUEST", "moon")}}});
        Answer("GET /v1/clans",
               ClanSearchPage{{Clan("KIAN", "OPEN", "compass"), Clan("DARA", "REQUEST", "raven"), Clan("TARA", "INVITE_ONLY", "moon")}});
        Answer("GET /v1/levels/mine", MyLevelsPage());
        Answer("GET /v1/levels", PublishedLevelsPage());
    }
    /// For somebody who has been here for long.
    void Furnish()
    {
        MeDto me{.UserId = "me", .Kind = "GUEST"};
        me.Profile.DisplayName = "ME";
        me.Profile.PresenceVisibility = me.Profile.DmPolicy = "FRIENDS";
        Answer("GET /v1/me", me);
        Answer("POST /v1/auth/link", GuestCreated{{"me", "token", 3600, "refresh"}, "secret"});
        GamesResponse games = Catalogue();
        games.Games[0].FriendsPlaying = {"nima"};
        Answer("GET /v1/catalog/games", games);
        FurnishFriends();
        FurnishClan();
        FurnishFeed();
        const StoreItemDto offer{.Id = "pari", .Kind = "avatar_hat", .Ref = "witch", .Price = 150, .Name = {"PARI", "PARI"}};
        const StoreItemDto hat{.Id = "hat", .Kind = "avatar_hat", .Ref = "beanie", .Owned = true};
        const StoreItemDto rug{.Id = "rug", .Kind = "decor", .Ref = "rug_moon", .Owned = true};
        Answer("GET /v1/store", StorePage{1000, {offer, hat, rug}});
        Answer("GET /v1/houses/catalog", HouseCatalogDto{.Grid = HouseGridDto{12, 12}});
        Answer("GET /v1/levels/mine", MyLevelsPage{{{.LevelId = "nima", .Name = "NIMA", .Status = "PUBLISHED", .Published = true}}});
        Answer("GET /v1/levels", PublishedLevelsPage{{{.LevelId = "tara", .Name = "TARA"}}});
        for (const char* course : {"POST /v1/levels", "GET /v1/levels/nima"})    // The editor would need a whole one.
            Backend.On(course, Testing::FakeBackend::Refusal(404, "NOT_FOUND"));
    }

private:
    void FurnishFriends()
    {
        Answer("GET /v1/friends", FriendsResponse{{{Card("SARA"), {"sara", "online"}}, {Card("PARI"), {"pari", "in_game", "house"}},
                                                   {Card("NIMA"), {"nima", "in_game", "parkour"}}}});
        Answer("GET /v1/friends/requests", FriendRequestsResponse{{{.RequestId = "kian", .From = Card("KIAN")}}, {}});
        PartyDto party{.PartyId = "p", .LeaderId = "me", .Version = 1, .MaxSize = 8};
        for (const char* name : {"ME", "DARA"})
            party.Members.push_back({Card(name)});
        Answer("GET /v1/parties/current", PartyResponse{party});

        InboxPage inbox{.NextBefore = "more"};
        for (const auto& [kind, name] : {std::pair("PING", "ARASH"), {"FRIEND_ADDED", "DARA"}, {"FRIEND_REQUEST", "KIAN"},
                                         {"PARTY_INVITE", "MINA"}, {"HOUSE_INVITE", "PARI"}, {"PLOT_INVITE", "ROYA"},
                                         {"CLAN_INVITE", "TARA"}, {"CLAN_REQUEST", "YALDA"}})
            inbox.Items.push_back({.Id = ToLowerAscii(name), .Kind = kind, .Actor = Card(name), .RefId = ToLowerAscii(name)});
        for (const char* ping : {"boo", "join_party"})
            inbox.Items.push_back({.Id = ping, .Kind = "PING", .Data = {.Ping = ping}});
        inbox.Items.push_back({.Id = "joined", .Kind = "CLAN_JOINED"});
        inbox.Items.push_back({.Id = "news", .Kind = "NEWS", .Expired = true});
        Answer("GET /v1/inbox", inbox);
    }
    void FurnishFeed()
    {
        FeedPage feed;
        for (const auto& [kind, name] : {std::pair("TEXT", "ARASH"), {"INVITE", "KIAN"}, {"RESULT", "ROYA"}})
            feed.Posts.push_back({.PostId = ToLowerAscii(name), .Kind = kind, .Author = Card(name), .Text = "Hi", .GameId = "parkour"});
        feed.Posts[1].Invite = PostInviteDto{"s", true};
        feed.Posts[2].Result.emplace();
        feed.Posts[2].Mine = true;
        Answer("GET /v1/feed", feed);
    }
    void FurnishClan()
    {
        ClanDto clan{Clan("OWLS", "OPEN", "owl")};
        clan.MyRole = "OWNER";
        clan.PendingRequests = 1;
        for (const auto& [name, role] : {std::pair("ME", "OWNER"), {"PUYA", "OFFICER"}, {"MINA", "MEMBER"}})
            clan.Members.push_back({.UserId = ToLowerAscii(name), .DisplayName = name, .Role = role});
        Answer("GET /v1/clans/mine", MyClanDto{.Clan = clan});
        Answer("GET /v1/clans/owls/requests", ClanRequestsPage{{{.RequestId = "dara", .User = Card("DARA")}}});
    }
};

}
