#pragma once

#include <ctime>
#include <deque>
#include <functional>
#include <optional>
#include <stdexcept>
#include <thread>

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
    explicit CraftParty(const SessionAssignment& assignment)
    {
        Server.Net.ListenAddress = "127.0.0.1";
        Server.Net.Port = 0;
        if (!Server.Net.StartServer())
            throw std::runtime_error("The server doesn't start.");
        Server.Net.LoadScene("Gloamforge");
        Server.Here.Frame(0.01);
        Server.Here.Frame(0.01);
        Runner().Finished.Always([this](const GameOutcome& outcome) { Outcomes.push_back(outcome); });
        Platform::Testing::Await(Server.Here, Runner().ServerLoad(assignment));
        Runner().ServerBegin(assignment);
        _last = Clock::Real();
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
        PlayerIdentity& player = Players.emplace_back(PlayerIdentity{.UserId = userId, .DisplayName = userId});
        player.ClientId = client.Net.LocalClientId();
        // The server hears of a client's arrival a little later.
        Until([&] { return std::ranges::count(Server.Net.ConnectedClients(), player.ClientId) > 0; });
        Runner().ServerPlayerJoined(player);
        return client;
    }
    void AwaitIsland(const Machine& client)
    {
        if (!Until([&] { return client.Runner().ClientWorldReady() && client.Agent(); }, 60.0))
            throw std::runtime_error("A player's island never stands.");
    }

    void Frame()
    {
        // When the machine is busy with others, time stands still for everybody here.
        constexpr double Longest = 0.05;
        const double now = Clock::Real(), frame = std::min(now - std::exchange(_last, now), Longest), before = ThreadSeconds();
        Server.Here.Frame(frame);
        ServerSeconds += ThreadSeconds() - before;
        for (Machine& client : Clients)
            client.Here.Frame(frame);
        std::this_thread::sleep_for(Pause);
        if (Held)
            Clock::Skip(std::chrono::duration<double>(Pause).count());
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
    std::deque<PlayerIdentity> Players;
    std::vector<GameOutcome> Outcomes;
    std::function<void(Machine&)> Prepare;    ///< For machines with a screen, before they connect.
    std::chrono::microseconds Pause{8000};    ///< After each frame.
    double ServerSeconds = 0.0;    ///< What the server's frames have taken of this thread.

    /// What this thread has worked: other programs on the machine must not count.
    static double ThreadSeconds()
    {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return static_cast<double>(time.tv_sec) + 1e-9 * static_cast<double>(time.tv_nsec);
    }

private:
    double _last = 0.0;

public:
    /// Once it is there, frames are of one length however busy the machine is. Last: networks say goodbye in real time.
    std::optional<HeldClock> Held;
};

}
