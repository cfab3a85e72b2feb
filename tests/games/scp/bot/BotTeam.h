#pragma once

#include <deque>
#include <map>

#include "engine/net/NetManager.h"
#include "engine/world/HeldClock.h"
#include "games/parkour/BotInput.h"
#include "games/scp/bot/Newcomer.h"
#include "games/scp/bot/ScpBotPilot.h"
#include "platform/net/PlayerIdentity.h"
#include "platform/net/player/PredictedMotor.h"

namespace Zuvo::Games::Scp::Testing
{

using namespace Platform;

// Users who aren't bots, each a kind of newcomer
inline constexpr std::string_view Person = "newcomer", Rash = "rash newcomer";
inline bool IsPerson(std::string_view user) { return user == Person || user == Rash; }

/// A player's machine with a bot at its controls.
class BotPlayer
{
public:
    BotPlayer(std::string name, uint16_t port) : Name(std::move(name))
    {
        _net.Port = port;
        _net.ConnectionData = Name;
        _net.StartClient();
    }

    void Frame(double seconds)
    {
        ScpRunner* const session = ScpRunner::In(World);
        const auto isMine = [](const ScpAgent* agent) { return agent->IsOwner(); };
        if (session && session->Map() && std::ranges::any_of(session->Players(), isMine))
        {
            if (!Pilot)
            {
                Pilot.emplace(*session);
                if (IsPerson(Name))
                    _newcomer.emplace(*session, *Pilot, Name == Rash);
            }
            (*std::ranges::find_if(session->Players(), isMine))->Motor()->SetInput(_hands);
            _hands->Think(_newcomer ? static_cast<IBotPilot&>(*_newcomer) : *Pilot, static_cast<float>(seconds));
        }
        World.Frame(seconds);
    }

    const std::string Name;
    Zuvo::World World;
    std::optional<ScpBotPilot> Pilot;

private:
    std::optional<Newcomer> _newcomer;
    NetManager& _net = World.Create("Network").Add<NetManager>();
    const std::shared_ptr<Parkour::Testing::BotInput> _hands = std::make_shared<Parkour::Testing::BotInput>();
};

/// A match of bots, each on a machine of its own, so that it sees what a player's machine is told. All clocks run ahead together:
/// minutes pass in seconds. Users who are persons play as newcomers among them.
class BotTeam
{
public:
    BotTeam(const ScpGame& game, int stage, const std::vector<std::string>& users)
    {
        _net.ListenAddress = "127.0.0.1";
        _net.Port = 0;
        _net.Approve = [this](const ApprovalRequest& request, const std::shared_ptr<ApprovalResponse>& response)
        {
            _userOf[request.ClientId] = request.Payload;
            response->Approved = true;
        };
        _net.ClientConnected.Always([this](uint64_t client)
        {
            const std::string& user = _userOf[client];
            PlayerIdentity& identity = _identities.emplace_back();
            identity.UserId = identity.DisplayName = user;
            identity.IsBot = !IsPerson(user);
            identity.InputType = identity.IsBot ? "bot" : "touch";
            identity.ClientId = client;
            Session->ServerPlayerJoined(_identities.back());
        });
        if (!_net.StartServer())
            throw std::runtime_error("The server doesn't start.");
        _net.LoadScene("Scp");
        Frame();
        Frame();
        Session = ScpRunner::In(_server);
        Session->Finished.Always([this](const GameOutcome& outcome) { Outcome = outcome; });
        Session->ServerBegin({.SessionId = "bots " + game.MapIdFor(stage),
                              .GameId = std::string(game.Id),
                              .MapId = game.MapIdFor(stage),
                              .Capacity = 4,
                              .ExpectedPlayers = users});
        for (const std::string& user : users)
            Bots.push_back(std::make_unique<BotPlayer>(user, _net.Port));
        Until([&] { return Bots[0]->Pilot.has_value(); }, 30);
        ScpRunner::In(Bots[0]->World)->EventReceived.Always([this](const SiteEventNet& event) { ++Heard[event.Kind]; });
    }

    void Frame()
    {
        constexpr double Step = 1.0 / 30;
        Clock::Skip(Step);
        _server.Frame(Step);
        for (const auto& bot : Bots)
            bot->Frame(Step);
    }
    bool Until(const std::function<bool()>& condition, double seconds)
    {
        for (int i = static_cast<int>(seconds * 30); i > 0 && !condition(); --i)
            Frame();
        return condition();
    }
    /// To the match's end; true for a victory.
    bool Play()
    {
        Until([&] { return Outcome.has_value(); }, 2400);
        Until([&] { return std::ranges::none_of(Bots, [](const auto& bot) { return bot->Pilot->Outcome().empty(); }); }, 5);
        return Outcome && Outcome->Outcome == "victory";
    }

private:
    std::map<uint64_t, std::string> _userOf;
    std::deque<PlayerIdentity> _identities;
    World _server;
    NetManager& _net = _server.Create("Network").Add<NetManager>();

public:
    ScpRunner* Session = nullptr;
    std::vector<std::unique_ptr<BotPlayer>> Bots;
    std::optional<GameOutcome> Outcome;
    std::map<SiteEventKind, int> Heard;    ///< By the first bot.

private:
    HeldClock _clock;    ///< Last: networks say goodbye in real time.
};

}
