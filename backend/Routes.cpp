#include "backend/Routes.h"

#include "backend/Accounts.h"
#include "backend/Chat.h"
#include "backend/Clans.h"
#include "backend/Farms.h"
#include "backend/Feed.h"
#include "backend/Homes.h"
#include "backend/Levels.h"
#include "backend/Matchmaking.h"
#include "backend/Parties.h"
#include "backend/People.h"
#include "backend/Sessions.h"
#include "backend/Shop.h"
#include "backend/Survival.h"
#include "backend/Travel.h"
#include "backend/Workers.h"
#include "base/Text.h"
#include "engine/web/Http.h"

namespace Zuvo::Backend
{

namespace
{

constexpr auto Open = Access::Open, User = Access::User, Worker = Access::Worker, Operator = Access::Operator;

const Route Routes[] = {
    // Account and application
    {"GET", "/v1/app/version", Access::Returning, Accounts::Version},
    {"POST", "/v1/auth/guest", Open, Accounts::SignUpGuest},
    {"POST", "/v1/auth/refresh", Access::Returning, Accounts::Refresh},
    {"POST", "/v1/auth/guest/login", Access::Returning, Accounts::SignInGuest},
    {"POST", "/v1/auth/bot", Open, Accounts::SignInBot},
    {"POST", "/v1/auth/register", Open, Accounts::SignUp, Accounts::HashPasswordOf},
    {"POST", "/v1/auth/login", Open, Accounts::SignIn, Accounts::CheckPasswordOf},
    {"POST", "/v1/auth/link", User, Accounts::LinkMail, Accounts::HashPasswordOf},
    {"POST", "/v1/auth/logout", Open, Accounts::SignOut},
    {"GET", "/v1/auth/name-available", Open, Accounts::IsNameFree},
    {"GET", "/v1/me", User, Accounts::Me},
    {"PATCH", "/v1/me/profile", User, Accounts::ChangeProfile},
    {"PUT", "/v1/me/avatar", User, Accounts::ChangeAvatar},
    {"GET", "/v1/me/progress", User, Accounts::Progress},

    // People
    {"GET", "/v1/friends", User, People::Friends},
    {"GET", "/v1/friends/requests", User, People::FriendRequests},
    {"POST", "/v1/friends/requests", User, People::RequestFriend},
    {"POST", "/v1/friends/requests/{}/accept", User, People::AcceptFriend},
    {"POST", "/v1/friends/requests/{}/decline", User, People::DeclineFriend},
    {"DELETE", "/v1/friends/{}", User, People::RemoveFriend},
    {"GET", "/v1/blocks", User, People::Blocks},
    {"POST", "/v1/blocks", User, People::Block},
    {"POST", "/v1/reports", User, People::Report},
    {"POST", "/v1/pings", User, People::Ping},
    {"GET", "/v1/inbox", User, People::Inbox},
    {"POST", "/v1/inbox/read", User, People::ReadInbox},
    {"DELETE", "/v1/inbox/{}", User, People::DeleteNotice},

    // Parties
    {"GET", "/v1/parties/current", User, Parties::Current},
    {"GET", "/v1/parties/invites", User, Parties::Invites},
    {"POST", "/v1/parties", User, Parties::Create},
    {"POST", "/v1/parties/current/invites", User, Parties::Invite},
    {"POST", "/v1/parties/invites/{}/accept", User, Parties::Accept},
    {"POST", "/v1/parties/invites/{}/decline", User, Parties::Decline},
    {"POST", "/v1/parties/current/leave", User, Parties::Leave},
    {"POST", "/v1/parties/current/kick", User, Parties::Kick},
    {"POST", "/v1/parties/current/leader", User, Parties::Lead},
    {"POST", "/v1/parties/current/ready", User, Parties::Ready},

    // Chat
    {"GET", "/v1/chat/conversations", User, Chat::Conversations},
    {"GET", "/v1/chat/conversations/{}/messages", User, Chat::Messages},
    {"GET", "/v1/chat/sessions/{}/messages", User, Chat::SessionMessages},
    {"POST", "/v1/chat/dm/{}", User, Chat::OpenDirect},
    {"POST", "/v1/chat/conversations/{}/ack", User, Chat::Acknowledge},

    // Clans; fixed names stand before {}
    {"GET", "/v1/clans/mine", User, Clans::Mine},
    {"POST", "/v1/clans/mine/leave", User, Clans::Leave},
    {"POST", "/v1/clans/invites/{}/accept", User, Clans::AcceptInvite},
    {"POST", "/v1/clans/invites/{}/decline", User, Clans::DeclineInvite},
    {"DELETE", "/v1/clans/requests/{}", User, Clans::TakeRequestBack},
    {"POST", "/v1/clans/requests/{}/accept", User, Clans::AcceptRequest},
    {"POST", "/v1/clans/requests/{}/decline", User, Clans::DeclineRequest},
    {"GET", "/v1/clans", User, Clans::Search},
    {"POST", "/v1/clans", User, Clans::Create},
    {"GET", "/v1/clans/{}", User, Clans::Get},
    {"PATCH", "/v1/clans/{}", User, Clans::Change},
    {"DELETE", "/v1/clans/{}", User, Clans::Disband},
    {"POST", "/v1/clans/{}/join", User, Clans::Join},
    {"GET", "/v1/clans/{}/requests", User, Clans::Requests},
    {"POST", "/v1/clans/{}/invites", User, Clans::Invite},
    {"POST", "/v1/clans/{}/owner", User, Clans::SetOwner},
    {"POST", "/v1/clans/{}/members/{}/role", User, Clans::SetRole},
    {"DELETE", "/v1/clans/{}/members/{}", User, Clans::RemoveMember},

    // Feed
    {"GET", "/v1/feed", User, Feed::List},
    {"POST", "/v1/feed/posts", User, Feed::Write},
    {"DELETE", "/v1/feed/posts/{}", User, Feed::Delete},
    {"PUT", "/v1/feed/posts/{}/reaction", User, Feed::React},
    {"GET", "/v1/feed/posts/{}/comments", User, Feed::Comments},
    {"POST", "/v1/feed/posts/{}/comments", User, Feed::WriteComment},
    {"POST", "/v1/feed/posts/{}/join", User, Travel::JoinPost},
    {"DELETE", "/v1/feed/comments/{}", User, Feed::DeleteComment},
    {"POST", "/v1/media", User, Feed::Upload, Feed::DecodePictureOf},
    {"GET", "/v1/media/{}", User, Feed::Download},

    // Store, houses, plots
    {"GET", "/v1/store", User, Shop::Page},
    {"POST", "/v1/store/purchases", User, Shop::Buy},
    {"GET", "/v1/houses/catalog", User, Homes::Catalogue},
    {"GET", "/v1/houses/me", User, Homes::MyHouse},
    {"PATCH", "/v1/houses/me", User, Homes::ChangeHouse},
    {"PUT", "/v1/houses/me/layout", User, Homes::SaveLayout},
    {"POST", "/v1/houses/me/invites", User, Homes::InviteToHouse},
    {"GET", "/v1/houses/{}", User, Homes::House},
    {"GET", "/v1/plots/me", User, Homes::MyPlot},
    {"PATCH", "/v1/plots/me", User, Homes::ChangePlot},
    {"POST", "/v1/plots/me/editors", User, Homes::AddEditor},
    {"DELETE", "/v1/plots/me/editors/{}", User, Homes::RemoveEditor},

    // Levels
    {"GET", "/v1/levels/mine", User, Levels::Mine},
    {"GET", "/v1/levels/versions/{}", User, Levels::Version},
    {"GET", "/v1/levels", User, Levels::Published},
    {"POST", "/v1/levels", User, Levels::Create},
    {"GET", "/v1/levels/{}", User, Levels::Get},
    {"PATCH", "/v1/levels/{}", User, Levels::ChangeListing},
    {"PUT", "/v1/levels/{}/draft", User, Levels::SaveDraft},
    {"POST", "/v1/levels/{}/playtest", User, Levels::Playtest},
    {"POST", "/v1/levels/{}/submit", User, Levels::Submit},
    {"POST", "/v1/levels/{}/review", User, Levels::Review},
    {"POST", "/v1/levels/{}/remove", User, Levels::Remove},
    {"POST", "/v1/levels/{}/play", User, Levels::Play},

    // Matches
    {"GET", "/v1/catalog/games", User, Matchmaking::Games},
    {"POST", "/v1/matchmaking/queue", User, Travel::Queue},
    {"DELETE", "/v1/matchmaking/queue", User, Matchmaking::Cancel},
    {"GET", "/v1/matchmaking/status", User, Matchmaking::Status},
    {"POST", "/v1/matchmaking/join-room", User, Travel::JoinRoom},
    {"GET", "/v1/sessions/current", User, Sessions::Current},
    {"POST", "/v1/sessions/current/ticket", User, Sessions::Ticket},
    {"POST", "/v1/sessions/current/leave", User, Sessions::Leave},
    {"GET", "/v1/quillnap/farm", User, Farms::Summary},
    {"GET", "/v1/survival/camp", User, Survival::CampSummary},
    {"PUT", "/v1/survival/camp/difficulty", User, Survival::SetDifficulty},
    {"GET", "/v1/survival/classes", User, Survival::Classes},
    {"POST", "/v1/survival/classes/purchases", User, Survival::BuyClass},
    {"PUT", "/v1/survival/classes/pick", User, Survival::PickClass},

    // Game servers
    {"POST", "/internal/v1/workers/register", Access::Registrar, Workers::Register},
    {"POST", "/internal/v1/workers/poll", Worker, Workers::Poll},
    {"POST", "/internal/v1/sessions/{}/ready", Worker, Workers::Ready},
    {"POST", "/internal/v1/sessions/{}/state", Worker, Workers::State},
    {"POST", "/internal/v1/sessions/{}/door", Worker, Workers::Door},
    {"POST", "/internal/v1/sessions/{}/redeem", Worker, Workers::Redeem},
    {"POST", "/internal/v1/sessions/{}/players/{}/disconnected", Worker, Workers::Disconnected},
    {"POST", "/internal/v1/sessions/{}/players/{}/left", Worker, Workers::Left},
    {"POST", "/internal/v1/sessions/{}/players/{}/cheated", Worker, Workers::Cheated},
    {"POST", "/internal/v1/sessions/{}/result", Worker, Workers::Result},
    {"POST", "/internal/v1/sessions/{}/close", Worker, Workers::Close},
    {"POST", "/internal/v1/sessions/{}/activities", Worker, Workers::Activity},
    {"GET", "/internal/v1/sessions/{}/house", Worker, Workers::House},
    {"GET", "/internal/v1/sessions/{}/level", Worker, Workers::Level},
    {"GET", "/internal/v1/sessions/{}/plot", Worker, Workers::Plot},
    {"GET", "/internal/v1/sessions/{}/plot/editors", Worker, Workers::PlotEditors},
    {"POST", "/internal/v1/sessions/{}/plot/ops", Worker, Workers::EditPlot},
    {"GET", "/internal/v1/sessions/{}/camp", Worker, Workers::Camp},
    {"PUT", "/internal/v1/sessions/{}/camp", Worker, Workers::SaveCamp},
    {"GET", "/internal/v1/sessions/{}/players/{}/farm", Worker, Workers::Farm},
    {"PUT", "/internal/v1/sessions/{}/players/{}/farm", Worker, Workers::SaveFarm},
    {"PUT", "/internal/v1/sessions/{}/farms", Worker, Workers::SaveFarms},

    // The operator
    {"POST", "/dev/v1/users/{}/grant", Operator, Accounts::Grant},
    {"GET", "/dev/v1/reports", Operator, People::Reports},
    {"DELETE", "/dev/v1/posts/{}", Operator, Feed::Delete},
    {"DELETE", "/dev/v1/comments/{}", Operator, Feed::DeleteComment},
    {"DELETE", "/dev/v1/media/{}", Operator, Feed::DeletePicture},
    {"GET", "/dev/v1/levels", Operator, Levels::Submitted},
    {"POST", "/dev/v1/levels/{}/review", Operator, Levels::Review},
    {"DELETE", "/dev/v1/levels/{}", Operator, Levels::Remove},
    {"DELETE", "/dev/v1/clans/{}", Operator, Clans::Disband},
};

bool Fits(std::string_view pattern, std::string_view path, std::vector<std::string>& ids)
{
    ids.clear();
    const auto wanted = Split(pattern, '/'), given = Split(path, '/');
    if (wanted.size() != given.size())
        return false;
    for (size_t i = 0; i < wanted.size(); ++i)
    {
        if (wanted[i] == "{}" && !given[i].empty())
            ids.push_back(UnescapeUrl(given[i]).value_or(""));
        else if (wanted[i] != given[i])
            return false;
    }
    return true;
}

}

const Route* FindRoute(std::string_view method, std::string_view path, std::vector<std::string>& ids)
{
    for (const Route& route : Routes)
        if (route.Method == method && Fits(route.Path, path, ids))
            return &route;
    return nullptr;
}

}
