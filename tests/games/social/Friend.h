#pragma once

#include <algorithm>

#include <gtest/gtest.h>

#include "games/social/session/SocialAgent.h"
#include "games/social/session/SocialSpaceRunner.h"
#include "platform/core/Loc.h"
#include "platform/core/ZuvoInput.h"
#include "platform/core/social/CatalogClient.h"
#include "platform/core/social/ChatClient.h"
#include "platform/core/social/FriendsClient.h"
#include "platform/core/social/HouseClient.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/core/social/PartyClient.h"
#include "platform/logic/GameIds.h"
#include "platform/net/GameRunner.h"
#include "platform/net/Play.h"

namespace Zuvo::Games::Social::Testing
{

using namespace Platform;
using namespace Platform::Testing;
using Platform::Logic::FlowState;

/// Plays a space with its own pilot, as a bot's client does.
class PilotHands final : public IMotorInput
{
public:
    /// Once a frame. Does nothing until there is somebody to play.
    void Play(App& app)
    {
        GameRunner* runner = GameRunner::Active();
        NetPlayer* me = NetPlayer::Local();
        if (_runner != runner)
        {
            _runner = runner;
            _pilot = runner ? runner->CreateBotPilot() : nullptr;
        }
        if (!_pilot || !me)
            return;
        _hands.Clear();
        _pilot->Tick(_hands, Clock::Delta());
        app.Input.TouchInteract(_hands.InteractHeld);
    }
    void Rest() { _hands.Clear(); }
    std::string Outcome() const { return _pilot ? _pilot->Outcome() : ""; }

    Vec2 Move() override { return {0.0f, glm::length(_hands.Move)}; }
    bool SprintHeld() override { return _hands.Sprint; }
    bool ConsumeJump() override { return false; }
    float CameraYaw() override { return HeadingOf(_hands.Move); }

private:
    BotHands _hands;
    Ref<GameRunner> _runner;
    std::unique_ptr<IBotPilot> _pilot;
};

/// This program once more, as a friend who comes along wherever the party goes. She plays with the spaces' own pilots, waves back,
/// answers in the chat, and has furnished her house.
class FriendProcess : public ChildProcess
{
public:
    static constexpr const char* Option = "-zuvo-test-friend";
    static constexpr const char* Greeting = "Hi! Over here!";

    FriendProcess(const LocalBackend& backend, const std::string& name)
        : ChildProcess({"friend", Option, (backend.Folder() / name).string(), "-zuvo-backend", backend.Url()},
                       backend.Folder() / (name + ".log")),
          _card(backend.Folder() / name / "code")
    {
    }
    /// Empty until she is there.
    std::string Code() const { return ReadFile(_card).value_or(""); }

    static int Main();

private:
    static std::vector<Platform::Logic::Placement> Layout()
    {
        return {{"rug_round", 5, 5, 0}, {"armchair", 3, 5, 1}, {"bed_quilt", 9, 8, 0}, {"lantern", 8, 9, 0}};
    }
    static Task<> Furnish(HouseClient& houses)
    {
        const HouseDto house = co_await houses.SetThemeAsync("attic");
        const std::vector<Platform::Logic::Placement> layout = Layout();
        co_await houses.SaveLayoutAsync(house.Version, layout);
    }

    const std::filesystem::path _card;
};

inline int FriendProcess::Main()
{
    const std::filesystem::path folder = LaunchArgs::Get(Option);
    Client client(LaunchArgs::Get("-zuvo-backend"), folder, LaunchArgs::All());
    App& app = *client.App;
    if (!client.Does(app.Account.SignInAsGuestAsync("Sara", "en")))
        return 2;
    app.Realtime.Start();
    client.Until([&] { return app.Realtime.State() == RealtimeState::Online; });
    if (!client.Does(Furnish(app.Houses)))
        return 3;

    const std::string me = app.Account.Me()->UserId;
    app.Party.InviteReceived.Always([&](const InviteDto& invite) { Zuvo::Start(app.Party.AcceptAsync(invite.InviteId)); });
    app.Party.Changed.Always([&]
    {
        const auto& party = app.Party.Current();
        if (party && std::ranges::any_of(party->Members,
                                         [&](const PartyMemberDto& m) { return m.UserId == me && !m.Ready && !m.IsLeader; }))
            Zuvo::Start(app.Party.SetReadyAsync(true));
    });
    app.Friends.Changed.Always([&]
    {
        for (const FriendRequestDto& request : app.Friends.Requests().Incoming)
            Zuvo::Start(app.Friends.AcceptAsync(request.RequestId));
    });
    app.Chat.MessageReceived.Always([&](const ChatMessageDto& message)
    {
        if (message.SenderId != me && client.Session->Current())
            app.Chat.Send("session:" + client.Session->Current()->SessionId, "TEXT", Greeting, Clock::Real());
    });
    WriteFile(folder / "code", app.Account.Me()->Profile.FriendCode);

    const auto hands = std::make_shared<PilotHands>();
    for (;; client.Frame())
    {
        app.Chat.Tick(Clock::Real());
        SocialAgent* agent = SocialAgent::Local();
        const auto waves = [&](const SocialAgent* other) { return other != agent && other->EmoteNow == Emote::Wave; };
        if (!agent || std::ranges::none_of(SocialAgent::All(), waves))
            hands->Play(app);
        else
        {
            hands->Rest();
            if (agent->IsSeated())
                agent->StandRpc();
            else if (agent->EmoteNow != Emote::Wave)
                agent->EmoteRpc(Emote::Wave);
        }
        if (agent)
            agent->Motor()->SetInput(hands);
    }
}

/// The player at this device: signed in, with a friend in the party.
class Host : public Client
{
public:
    Host(const LocalBackend& backend, const std::string& name, std::vector<std::string> options = {})
        : Client(backend, name, std::move(options))
    {
    }

    ::testing::AssertionResult Enter()
    {
        if (!Does(App->Account.SignInAsGuestAsync(App->Loc.IsRtl() ? "آرش" : "Arash", App->Loc.Language())))
            return ::testing::AssertionFailure() << "not signed in";
        App->Realtime.Start();
        if (!Until([&] { return App->Realtime.State() == RealtimeState::Online; }))
            return ::testing::AssertionFailure() << "not online";
        return Does(App->Catalog.RefreshAsync()) ? ::testing::AssertionSuccess() : ::testing::AssertionFailure() << "no games";
    }
    ::testing::AssertionResult Invite(const FriendProcess& other)
    {
        if (!Until([&] { return !other.Code().empty(); }, 30))
            return ::testing::AssertionFailure() << "she never came: " << ReadFile(other.Log).value_or("");
        if (!Does(App->Friends.AddByCodeAsync(other.Code())) || !Until([&] { return !App->Friends.Friends().empty(); }))
            return ::testing::AssertionFailure() << "no friends";
        FriendId = App->Friends.Friends()[0].UserId;
        if (!Does(App->Party.CreateAsync()) || !Does(App->Party.InviteAsync(FriendId)))
            return ::testing::AssertionFailure() << "not invited";
        const auto isReady = [&]
        {
            return App->Party.PeopleCount() == 2 &&
                   std::ranges::all_of(App->Party.Current()->Members, [](const auto& m) { return m.Ready || m.IsLeader; });
        };
        return Until(isReady) ? ::testing::AssertionSuccess() : ::testing::AssertionFailure() << "no party";
    }
    /// With the whole party.
    ::testing::AssertionResult Travel(std::string_view gameId, std::optional<std::string> target = {})
    {
        const QueueRequest request{std::string(gameId), Platform::Logic::ProtocolVersions::For(gameId), "QUICK", "test", "none",
                                   std::move(target)};
        if (!Does(Matchmaking::Queue(*App, request)))
            return ::testing::AssertionFailure() << "not queued";
        if (!Until(
                [&]
                {
            return Session->Current() && Session->Current()->GameId == gameId && Session->Flow().State() == FlowState::InGame;
                },
                30))
            return ::testing::AssertionFailure() << "never got there: " << (Errors.empty() ? "" : Errors.back());
        return Until([&]
                     { return SocialAgent::Local() && SocialAgent::All().size() == (App->Party.PeopleCount() == 2 ? 2u : 1u); },
                     20)
                   ? ::testing::AssertionSuccess()
                   : ::testing::AssertionFailure() << SocialAgent::All().size() << " there";
    }

    std::string FriendId;
};

}
