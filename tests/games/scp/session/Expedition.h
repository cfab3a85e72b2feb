#pragma once

#include <deque>

#include "engine/device/Device.h"
#include "engine/net/NetManager.h"
#include "engine/world/HeldClock.h"
#include "games/scp/logic/match/SiteMatch.h"
#include "games/scp/session/Explorer.h"
#include "platform/net/PlayerIdentity.h"

namespace Zuvo::Games::Scp::Testing
{

using namespace Platform;

/// A game server and its players in one process, on a network that may be bad. Time passes with their frames, however busy the machine is.
class Expedition
{
public:
    static constexpr double FrameSeconds = 1.0 / 60;
    static constexpr NetConditions Good{}, Bad{150, 30, 5};

    /// Somebody's device.
    struct Player
    {
        explicit Player(std::string name) : Name(std::move(name)) {}

        std::string Name;
        World Here;
        NetManager& Net = Here.Create("Network").Add<NetManager>();
        Explorer Brain{Here};
        std::map<SiteEventKind, int> Heard;    ///< Once the test listens.
    };

    Expedition(std::string_view gameId, int stage, const std::vector<std::string>& users, const NetConditions& network = Good)
        : _network(network)
    {
        Net.ListenAddress = "127.0.0.1";
        Net.Port = 0;
        Net.Approve = [this](const ApprovalRequest& request, const std::shared_ptr<ApprovalResponse>& response)
        {
            _userOf[request.ClientId] = request.Payload;
            response->Approved = true;
        };
        Net.ClientConnected.Always([this](uint64_t client)
        {
            Identities.push_back({.UserId = _userOf[client], .DisplayName = _userOf[client], .ClientId = client});
            Session->ServerPlayerJoined(Identities.back());
        });
        if (!Net.StartServer())
            throw std::runtime_error("The server doesn't start.");
        Net.LoadScene("Scp");
        Frame();
        Frame();
        Session = ScpRunner::In(Server);
        Session->Finished.Always([this](const GameOutcome& outcome) { Outcomes.push_back(outcome); });
        Session->ServerBegin({.SessionId = "a session",
                              .GameId = std::string(gameId),
                              .MapId = ScpGames::Find(gameId)->MapIdFor(stage),
                              .Capacity = 4,
                              .ExpectedPlayers = users});
    }

    Player& Join(const std::string& user)
    {
        Player& player = Players.emplace_back(user);
        Connect(player);
        return player;
    }
    /// From now on.
    void Listen(Player& player)
    {
        player.Brain.Session().EventReceived.Always([&player](const SiteEventNet& event) { ++player.Heard[event.Kind]; });
    }
    /// All who are expected; true once the match runs and everybody is in it.
    bool Start(const std::vector<std::string>& users)
    {
        for (const std::string& user : users)
            Join(user);
        const auto isIn = [](const Player& player) { return player.Brain.Agent() != nullptr; };
        return Until([&] { return Session->State->Running() && std::ranges::all_of(Players, isIn); }, 60);
    }
    void Connect(Player& player)
    {
        player.Net.Port = Net.Port;
        player.Net.ConnectionData = player.Name;
        if (_network.DelayMs > 0)
            player.Net.Conditions = _network;
        player.Net.StartClient();
    }

    void Frame()
    {
        for (Player& player : Players)
        {
            player.Brain.Play();
            player.Here.Frame(FrameSeconds);
        }
        ServerFrame(FrameSeconds);
        Clock::Skip(FrameSeconds);
    }
    bool Until(const std::function<bool()>& condition, double seconds)
    {
        for (const double end = Server.Time() + seconds; Server.Time() < end && !condition();)
            Frame();
        return condition();
    }
    void Pass(double seconds)
    {
        Until([] { return false; }, seconds);
    }

    /// As the match knows them.
    SitePlayer& Of(std::string_view user) { return *Session->Sim()->Player(user); }

    /// What the server does in a frame.
    std::function<void(double)> ServerFrame = [this](double seconds) { Server.Frame(seconds); };

private:
    NetConditions _network;
    std::map<uint64_t, std::string> _userOf;

public:
    World Server;
    NetManager& Net = Server.Create("Network").Add<NetManager>();
    ScpRunner* Session = nullptr;
    std::deque<PlayerIdentity> Identities;
    std::deque<Player> Players;
    std::vector<GameOutcome> Outcomes;

private:
    HeldClock _clock;    ///< Last: networks say goodbye in real time.
};

}
