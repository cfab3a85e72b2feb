#include "games/parkour/BotProcess.h"

#include <fmt/format.h>

#include "base/Text.h"
#include "games/parkour/ParkourRunner.h"
#include "games/parkour/RunnerAgent.h"
#include "platform/core/Log.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/logic/GameIds.h"
#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Games::Parkour::Testing
{

using Platform::Logic::FlowState;

namespace
{

constexpr std::string_view Tag = "[race] ";

}

double BotProcess::Report(const std::string& what) const
{
    const std::string log = ReadFile(Log).value_or("");
    const size_t line = log.rfind(Tag), at = line == std::string::npos ? line : log.find(" " + what + "=", line);
    if (at == std::string::npos)
        return -1.0;
    const size_t from = at + what.size() + 2;
    return ParseNumber<double>(std::string_view(log).substr(from, log.find_first_of(" \n", from) - from)).value_or(-1.0);
}

int BotProcess::Main()
{
    const std::vector<std::string> options = LaunchArgs::All();
    Client client(LaunchArgs::Get("-zuvo-backend"), LaunchArgs::Get(Option), options);
    const std::string mapId = LaunchArgs::Get("-zuvo-bot-map");
    if (!client.Does(client.App->Account.SignInAsGuestAsync("", "en")))
        return 2;
    client.App->Realtime.Start();
    client.Until([&] { return client.App->Realtime.State() == Platform::RealtimeState::Online; });
    const Platform::QueueRequest request{"parkour", Platform::Logic::ProtocolVersions::Parkour, "QUICK", "test", "none", {}, mapId};
    if (!client.Does(Platform::Matchmaking::Queue(*client.App, request)) || !client.Reaches(FlowState::InGame, 60.0))
        return 3;

    const auto input = std::make_shared<BotInput>();
    std::unique_ptr<Platform::IBotPilot> pilot;
    int returns = 0;
    client.Session->Flow().Changed.Always([&](FlowState from, FlowState to) { returns += from == FlowState::Reconnecting && to == FlowState::InGame; });
    while (client.Homecomings == 0 && (!pilot || pilot->Outcome().empty()))
    {
        ParkourRunner* const session = ParkourRunner::Instance();
        Platform::NetPlayer* const me = Platform::NetPlayer::Local();
        if (session && session->WorldReady() && me)
        {
            if (!pilot)
                pilot = session->CreateBotPilot();
            me->Motor()->SetInput(input);
            input->Think(*pilot, Clock::Delta());
        }
        client.Frame();
    }
    client.Until([&] { return client.Session->LastRewards() != nullptr; }, 10.0);

    const std::string outcome = pilot ? pilot->Outcome() : "";
    const auto falls = outcome.rfind("falls=");
    const Platform::MotorDiagnostics& motor = Platform::PredictedMotor::Stats();
    const bool finished = outcome.starts_with("parkour:finished");
    Platform::Log::Info(fmt::format("{}finished={} falls={} returns={} mispredictions={} snaps={} worst={:.2f} coins={}", Tag, int(finished),
                                    falls == std::string::npos ? "0" : outcome.substr(falls + 6), returns, motor.Mispredictions, motor.HardSnaps,
                                    motor.MaxCorrection, client.Session->LastRewards() ? client.Session->LastRewards()->Coins : 0));
    return finished ? 0 : 1;
}

}
