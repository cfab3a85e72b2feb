#include "games/mystery/BotProcess.h"

#include "games/mystery/session/MysteryAgent.h"
#include "games/mystery/session/MysteryRunner.h"
#include "platform/core/Loc.h"
#include "platform/core/Log.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Games::Mystery::Testing
{

using namespace Platform;
using Platform::Logic::FlowState;

void PilotHands::Play(Platform::App& app)
{
    MysteryRunner* runner = MysteryRunner::Instance();
    if (!runner || !MysteryAgent::Local())
        return;
    if (!_pilot)
        _pilot = runner->CreateBotPilot();
    _hands.Clear();
    _pilot->Tick(_hands, Clock::Delta());
    app.Input.TouchInteract(_hands.InteractHeld);
    if (_hands.UsePressed)
        app.Input.TouchUse();
}

bool EnterMatch(Client& client, const std::string& name, const std::string& mapId)
{
    Platform::App& app = *client.App;
    if (!client.Does(app.Account.SignInAsGuestAsync(name, app.Loc.Language())))
        return false;
    app.Realtime.Start();
    client.Until([&] { return app.Realtime.State() == Platform::RealtimeState::Online; });
    const Platform::QueueRequest request{"mystery", Platform::Logic::ProtocolVersions::Mystery, "QUICK", "test", "none", {}, mapId};
    return client.Does(Platform::Matchmaking::Queue(app, request)) && client.Reaches(FlowState::InGame, 40.0);
}

int BotProcess::Main()
{
    const std::vector<std::string> options = LaunchArgs::All();
    Client client(LaunchArgs::Get("-zuvo-backend"), LaunchArgs::Get(Option), options);
    if (!EnterMatch(client, LaunchArgs::Get("-zuvo-bot-name"), LaunchArgs::Get("-zuvo-bot-map")))
        return 2;
    const auto hands = std::make_shared<PilotHands>();
    while (client.Homecomings == 0 && hands->Outcome().empty())
    {
        hands->Play(*client.App);
        if (MysteryAgent* me = MysteryAgent::Local())
            me->Motor()->SetInput(hands);
        client.Frame();
    }
    Platform::Log::Info("[match] " + hands->Outcome());
    return hands->Outcome().empty() ? 1 : 0;
}

}
