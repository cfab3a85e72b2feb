#include "games/parkour/BotProcess.h"

#include <fmt/format.h>

#include "base/Text.h"
#include "games/parkour/logic/maps/UserMapJson.h"
#include "games/parkour/logic/maps/UserMapRules.h"
#include "games/parkour/session/ParkourRunner.h"
#include "games/parkour/session/RunnerAgent.h"
#include "platform/core/ApiClient.h"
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

/// A gap that only a moving platform closes, behind an arm.
UserMap Level()
{
    UserMap map = UserMapRules::Starter("پل لرزان");
    for (MapPart& part : map.Parts)
        if (part.Z >= 30)
            part.Z += 12;
    map.Parts.push_back({.T = "mover", .X = -2, .Y = 10, .Z = 31, .W = 3, .H = 0.5f, .D = 6, .Dx = 4, .Period = 4});
    map.Parts.push_back({.T = "sweeper", .Y = 10.5f, .Z = 9, .Len = 2, .Speed = 90});
    return map;
}

/// Its path in the backend.
Task<std::string> TryOwnLevel(Platform::App& app)
{
    JsonObject request;
    request["name"] = "Bot course";
    const JsonObject made = co_await app.Api.Post("/v1/levels", request);
    const std::string level = "/v1/levels/" + std::string(made.at("levelId").as_string());
    request["baseRevision"] = made.at("draftRevision");
    request["map"] = UserMapJson::ToJson(Level());
    co_await app.Api.Put(level + "/draft", request);
    request["protocolVersion"] = Platform::Logic::ProtocolVersions::Parkour;
    request["platform"] = "test";
    request["inputType"] = "none";
    co_await app.Api.Post(level + "/playtest", request);
    co_return level;
}

}

double BotProcess::Told(const std::string& what) const
{
    const std::string log = ReadFile(Log).value_or("");
    const size_t line = log.rfind(Tag), at = line == std::string::npos ? line : log.find(" " + what + "=", line);
    if (at == std::string::npos)
        return -1.0;
    const size_t from = at + what.size() + 2;
    return ParseNumber<double>(std::string_view(log).substr(from, log.find_first_of(" \n", from) - from)).value_or(-1.0);
}

bool BotProcess::HasLogged(std::string_view text) const
{
    return ReadFile(Log).value_or("").find(text) != std::string::npos;
}

int BotProcess::Main()
{
    const std::vector<std::string> options = Platform::LaunchArgs::All();
    Client client(Platform::LaunchArgs::Get("-zuvo-backend"), Platform::LaunchArgs::Get(Option), options);
    Platform::App& app = *client.App;
    if (!client.Does(app.Account.SignInAsGuestAsync("", "en")))
        return 2;
    app.Realtime.Start();
    client.Until([&] { return app.Realtime.State() == Platform::RealtimeState::Online; });

    const std::string mapId = Platform::LaunchArgs::Get("-zuvo-bot-map");
    std::string level;
    const auto tryOwn = [](Platform::App& app, std::string& level) -> Task<> { level = co_await TryOwnLevel(app); };
    const bool queued = mapId == OwnLevel ? client.Does(tryOwn(app, level))
                                          : client.Does(Platform::Matchmaking::Queue(
                                                app, {"parkour", Platform::Logic::ProtocolVersions::Parkour, "QUICK", "test", "none", {}, mapId}));
    if (!queued || !client.Reaches(FlowState::InGame, 60.0))
        return 3;

    int returns = 0;
    client.Session->Flow().Changed.Always([&](FlowState from, FlowState to)
    { returns += from == FlowState::Reconnecting && to == FlowState::InGame; });
    const auto input = std::make_shared<BotInput>();
    std::unique_ptr<Platform::IBotPilot> pilot;
    while (client.Homecomings == 0 && (!pilot || pilot->Outcome().empty()))
    {
        ParkourRunner* const session = ParkourRunner::Instance();
        if (RunnerAgent* const me = RunnerAgent::Local(); me && session && session->WorldReady())
        {
            if (!pilot)
                pilot = session->CreateBotPilot();
            me->Motor()->SetInput(input);
            input->Think(*pilot, Clock::Delta());
        }
        client.Frame();
    }
    const std::string outcome = pilot ? pilot->Outcome() : "";
    bool mayPublish = false;
    if (!outcome.empty())
        client.Until([&] { return client.Session->LastRewards() != nullptr; }, 10.0);
    if (!level.empty())
        client.Does([](Platform::App& app, std::string level, bool& mayPublish) -> Task<>
        {
            const JsonObject now = co_await app.Api.Get(level);
            mayPublish = now.at("canSubmit").as_bool();
        }(app, level, mayPublish));

    Platform::Log::Info(fmt::format("{}finished={} returns={} coins={} publish={}", Tag, int(outcome.starts_with("parkour:finished")), returns,
                                    client.Session->LastRewards() ? client.Session->LastRewards()->Coins : 0, int(mayPublish)));
    return 0;
}

}
