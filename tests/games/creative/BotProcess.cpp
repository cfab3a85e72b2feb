#include "games/creative/BotProcess.h"

#include "games/creative/session/CreativeRunner.h"
#include "platform/core/Log.h"
#include "platform/core/social/FriendsClient.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/logic/GameIds.h"
#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Games::Creative::Testing
{

using namespace Platform;
using Platform::Logic::FlowState;

namespace
{

constexpr std::string_view Tag = "[outcome] ";

class BotInput final : public IMotorInput
{
public:
    BotHands Hands;

    Vec2 Move() override { return {0.0f, glm::length(Hands.Move)}; }
    bool SprintHeld() override { return Hands.Sprint; }
    bool ConsumeJump() override { return std::exchange(Hands.Jump, false); }
    float CameraYaw() override { return HeadingOf(Hands.Move); }
};

/// Only friends may visit, and build.
void Befriend(Client& client, const std::filesystem::path& code)
{
    if (client.Until([&] { return !ReadFile(code).value_or("").empty(); }))
        client.Does(client.App->Friends.AddByCodeAsync(ReadFile(code).value()));
    client.Until([&] { return !client.App->Friends.Friends().empty(); });
}

}

std::string BotProcess::Outcome() const
{
    const std::string log = ReadFile(Log).value_or("");
    const size_t at = log.rfind(Tag);
    return at == std::string::npos ? "" : log.substr(at + Tag.size(), log.find('\n', at) - at - Tag.size());
}

int BotProcess::Main()
{
    const std::filesystem::path folder = LaunchArgs::Get(Option);
    const std::string host = LaunchArgs::Get(Visits);
    Client client(LaunchArgs::Get("-zuvo-backend"), folder, LaunchArgs::All());
    App& app = *client.App;
    if (!client.Does(app.Account.SignInAsGuestAsync(folder.filename().string(), "en")))
        return 2;
    app.Friends.Changed.Always([&]
    {
        for (const FriendRequestDto& request : app.Friends.Requests().Incoming)
            Zuvo::Start(app.Friends.AcceptAsync(request.RequestId));
    });
    app.Realtime.Start();
    client.Until([&] { return app.Realtime.State() == RealtimeState::Online; });

    QueueRequest request{"creative", Platform::Logic::ProtocolVersions::Creative, "QUICK", "test", "none"};
    if (host == folder.filename())
    {
        request.Target = app.Account.Me()->UserId;
        WriteFile(folder / "code", app.Account.Me()->Profile.FriendCode);
    }
    else if (!host.empty())
    {
        Befriend(client, folder.parent_path() / host / "code");
        request.Target = app.Friends.Friends().at(0).UserId;
    }
    if (!client.Does(Matchmaking::Queue(app, request)) || !client.Reaches(FlowState::InGame, 60.0))
        return 3;

    const auto input = std::make_shared<BotInput>();
    std::unique_ptr<IBotPilot> pilot;
    for (bool told = false; client.Homecomings == 0; client.Frame())
    {
        if (CreativeRunner* session = CreativeRunner::Instance(); session && NetPlayer::Local())
        {
            if (!pilot)
                pilot = session->CreateBotPilot();
            NetPlayer::Local()->Motor()->SetInput(input);
            input->Hands.Clear();
            pilot->Tick(input->Hands, Clock::Delta());
            if (!told && !pilot->Outcome().empty())
                Log::Info(std::string(Tag) + pilot->Outcome());
            told = !pilot->Outcome().empty();
        }
    }
    return 0;
}

}
