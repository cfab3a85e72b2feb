#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <stdexcept>
#include <thread>

#include "base/ThreadSeconds.h"
#include "engine/net/NetManager.h"
#include "engine/world/HeldClock.h"
#include "engine/world/World.h"
#include "games/gloamforge/logic/stage/CraftStage.h"
#include "games/gloamforge/session/CraftAgent.h"
#include "games/gloamforge/session/CraftRunner.h"
#include "platform/Await.h"

// A stage's server and its players in one process, in real time, over any network.
namespace Zuvo::Games::Gloamforge::Testing
{

/// One machine.
struct Machine
{
    World Here;
    NetManager& Net = Here.Create("Network").Add<NetManager>();

    CraftRunner& Runner() const { return *CraftRunner::In(Here); }
    CraftAgent* Agent() const { return Runner().LocalAgent(); }
    Logic::VoxelGrid& Grid() const { return Runner().Island()->World(); }
};

class CraftParty
{
public:
    explicit CraftParty(const Platform::SessionAssignment& assignment)
    {
        Server.Net.ListenAddress = "127.0.0.1";
        Server.Net.Port = 0;
        if (!Server.Net.StartServer())
            throw std::runtime_error("The server doesn't start.");
        Server.Net.LoadScene("Gloamforge");
        Server.Here.Frame(0.01);
        Server.Here.Frame(0.01);
        Runner().Finished.Always([this](const Platform::GameOutcome& outcome) { Outcomes.push_back(outcome); });
        Platform::Testing::Await(Server.Here, Runner().ServerLoad(assignment), 0.001);    // It is built on another thread, which has 45 s.
        Runner().ServerBegin(assignment);
    }

    /// Connects somebody and waits until their island stands. Another port leads to the server by a detour.
    Machine& Join(const std::string& userId, std::optional<NetConditions> conditions = {}, uint16_t port = 0)
    {
        Machine& client = Connect(userId, conditions, port);
        AwaitIsland(client);
        return client;
    }
    Machine& Connect(const std::string& userId, std::optional<NetConditions> conditions = {}, uint16_t port = 0)
    {
        Machine& client = Clients.emplace_back();
        if (Prepare)
            Prepare(client);
        client.Net.Port = port != 0 ? port : Server.Net.Port;
        client.Net.Conditions = conditions;
        client.Net.StartClient();
        if (!Until([&] { return client.Net.IsConnectedClient(); }))
            throw std::runtime_error("A player doesn't get in.");
        Platform::PlayerIdentity& player = Players.emplace_back(Platform::PlayerIdentity{.UserId = userId, .DisplayName = userId});
        player.ClientId = client.Net.LocalClientId();
        // The server hears of a client's arrival a little later.
        Until([&] { return std::ranges::count(Server.Net.ConnectedClients(), player.ClientId) > 0; });
        Runner().ServerPlayerJoined(player);
        return client;
    }
    void AwaitIsland(const Machine& client)
    {
        const bool hurries = std::exchange(Hurries, false);    // It is built on another thread.
        if (!Until([&] { return client.Runner().ClientWorldReady() && client.Agent(); }, 60.0 * Patience))
            throw std::runtime_error("A player's island never stands.");
        Hurries = hurries;
    }

    void Frame(double seconds = 0.008)
    {
        const auto begun = std::chrono::steady_clock::now();
        const double before = ThreadSeconds();
        Server.Here.Frame(seconds);
        ServerSeconds += ThreadSeconds() - before;
        for (Machine& client : Clients)
            client.Here.Frame(seconds);
        Clock::Skip(seconds);
        if (!Hurries)
            std::this_thread::sleep_until(begun + std::chrono::duration<double>(seconds));
    }
    bool Until(const std::function<bool()>& condition, double seconds = 20.0)
    {
        for (const double end = Clock::Real() + seconds; Clock::Real() < end && !condition();)
            Frame();
        return condition();
    }
    void For(double seconds)
    {
        Until([] { return false; }, seconds);
    }

    CraftRunner& Runner() const { return Server.Runner(); }
    Logic::CraftStage& Sim() const { return *Runner().Sim(); }
    Logic::CraftPlayer& Player(const std::string& userId) const { return *Sim().Find(userId); }

    Machine Server;
    std::deque<Machine> Clients;
    std::deque<Platform::PlayerIdentity> Players;
    std::vector<Platform::GameOutcome> Outcomes;
    std::function<void(Machine&)> Prepare;    ///< For machines with a screen, before they connect.
    bool Hurries = false;          ///< Frames needn't take as long as they last.
    double ServerSeconds = 0.0;    ///< What the server's frames have taken of this thread.

private:
    HeldClock _clock;    ///< Last: networks say goodbye in real time.
};

}
