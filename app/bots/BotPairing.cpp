#include "app/bots/BotPairing.h"

#include "base/Text.h"
#include "engine/world/Files.h"
#include "engine/world/Tasks.h"
#include "engine/world/World.h"
#include "platform/core/App.h"
#include "platform/core/Log.h"
#include "platform/core/account/AccountService.h"
#include "platform/core/social/FriendsClient.h"
#include "platform/core/social/PartyClient.h"

namespace Zuvo::Shell
{

namespace
{

/// The host's friend code, and its user id in a second line.
constexpr const char* FileName = "host.txt";
constexpr std::chrono::duration<double> LookAgain(1.0);

void StillInTime(double deadline, const char* what)
{
    if (Clock::Real() > deadline)
        throw BotPairing::TimedOut(what);
}

Task<std::string> AcceptFriend(App& app, double deadline)
{
    for (;; co_await Delay(LookAgain))
    {
        StillInTime(deadline, "no friend request from the guest");
        co_await app.Friends.RefreshAsync();
        if (!app.Friends.Requests().Incoming.empty())
            break;
    }
    const FriendRequestDto request = app.Friends.Requests().Incoming.front();
    co_await app.Friends.AcceptAsync(request.RequestId);
    co_return request.From.UserId;
}

}

Task<> BotPairing::Host(App& app, std::filesystem::path folder, double deadline)
{
    co_await app.Account.LoadMeAsync();
    const std::string code = app.Account.Me()->Profile.FriendCode;
    if (code.empty())
        throw std::runtime_error("no friend code");
    WriteFile(folder / FileName, code + "\n" + app.Account.UserId());
    Log::Info("[bot-pair] host published friend code " + code);

    const std::string guest = co_await AcceptFriend(app, deadline);
    Log::Info("[bot-pair] host accepted the guest's friend request");

    co_await app.Party.RefreshAsync();
    if (!app.Party.Current())
        co_await app.Party.CreateAsync();
    co_await app.Party.InviteAsync(guest);
    for (;; co_await Delay(LookAgain))
    {
        StillInTime(deadline, "the guest did not join the party");
        co_await app.Party.RefreshAsync();
        if (const PartyMemberDto* member = app.Party.Member(guest); member && member->Ready)
            break;
    }
    Log::Info("[bot-pair] guest is in the party and ready");
}

Task<> BotPairing::Guest(App& app, std::filesystem::path folder, double deadline)
{
    std::optional<std::string> published;
    while (!(published = ReadFile(folder / FileName)))
    {
        StillInTime(deadline, "the host never published its friend code");
        co_await Delay(std::chrono::milliseconds(500));
    }
    const std::string code(Trim(Split(*published, '\n').front()));
    co_await app.Friends.AddByCodeAsync(code);
    Log::Info("[bot-pair] guest sent a friend request");

    for (;; co_await Delay(LookAgain))
    {
        StillInTime(deadline, "no party invite from the host");
        co_await app.Party.RefreshAsync();
        if (!app.Party.Invites().empty())
            break;
    }
    const std::string invite = app.Party.Invites().front().InviteId;
    co_await app.Party.AcceptAsync(invite);
    co_await app.Party.SetReadyAsync(true);
    Log::Info("[bot-pair] guest joined the host's party and is ready");
}

}
