#include "games/vantorbel/BotProcess.h"

#include <fmt/format.h>

#include "games/parkour/BotInput.h"
#include "games/vantorbel/session/ClashRunner.h"
#include "platform/core/Log.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/logic/GameIds.h"

namespace Zuvo::Games::Vantorbel::Testing
{

using namespace Platform;
using Platform::Logic::FlowState;

std::string BotProcess::Line(std::string_view with) const
{
    const std::string log = ReadFile(Log).value_or("");
    const size_t at = log.find(with);
    return at == std::string::npos ? "" : log.substr(at, log.find('\n', at) - at);
}

int BotProcess::Main()
{
    Client client(LaunchArgs::Get("-zuvo-backend"), LaunchArgs::Get(Option), LaunchArgs::All());
    Platform::App& app = *client.App;
    if (!client.Does(app.Account.SignInAsGuestAsync("", "en")))
        return 2;
    app.Realtime.Start();
    client.Until([&] { return app.Realtime.State() == Platform::RealtimeState::Online; });
    const Platform::QueueRequest request{"vantorbel", Platform::Logic::ProtocolVersions::Vantorbel, "QUICK", "test", "none", {},
                                         LaunchArgs::Get("-zuvo-bot-map")};
    if (!client.Does(Platform::Matchmaking::Queue(app, request)) || !client.Reaches(FlowState::InGame, 60.0))
        return 3;

    const auto input = std::make_shared<Parkour::Testing::BotInput>();
    std::unique_ptr<Platform::IBotPilot> pilot;
    while (client.Homecomings == 0 && (!pilot || pilot->Outcome().empty()))
    {
        ClashRunner* const session = ClashRunner::Instance();
        if (ClashAgent* const me = ClashAgent::Local(); me && session && session->ClientWorldReady())
        {
            if (!pilot)
                pilot = session->CreateBotPilot();
            me->Motor()->SetInput(input);
            input->Think(*pilot, Clock::Delta());
        }
        client.Frame();
    }
    client.Until([&] { return client.Session->LastRewards() != nullptr; }, 10.0);
    const Platform::MotorDiagnostics& motor = Platform::PredictedMotor::Stats();
    Platform::Log::Info(fmt::format("[match] coins={} corrections={} furthest={:.2f}",
                                    client.Session->LastRewards() ? client.Session->LastRewards()->Coins : 0,
                                    motor.Mispredictions + motor.HardSnaps, motor.MaxCorrection));
    return pilot && !pilot->Outcome().empty() ? 0 : 1;
}

}
