#include <atomic>

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <benchmark/benchmark.h>

#include "bench/StepCost.h"
#include "engine/device/Device.h"
#include "games/survival/session/NetForest.h"
#include "platform/core/ZuvoLayers.h"

using namespace Zuvo;
using namespace Zuvo::Platform;
using namespace Zuvo::Games::Survival;
using namespace Zuvo::Games::Survival::Testing;

namespace
{

constexpr int Survivors = 8, Undead = 40;

/// Passes one client's packets on to a server, and counts them.
class Meter
{
public:
    explicit Meter(uint16_t server)
    {
        _client = Open(0);
        _server = Open(server);
        sockaddr_in here{};
        socklen_t size = sizeof here;
        ::getsockname(_client, reinterpret_cast<sockaddr*>(&here), &size);
        Port = ntohs(here.sin_port);
        _thread = std::thread([this] { Run(); });
    }
    ~Meter()
    {
        _stop = true;
        _thread.join();
        ::close(_client);
        ::close(_server);
    }

    uint16_t Port = 0;
    std::atomic<long> Up = 0, Down = 0;    ///< Bytes, with the headers of UDP and IP.

private:
    static constexpr int Headers = 28;

    static int Open(uint16_t target)
    {
        const int socket = ::socket(AF_INET, SOCK_DGRAM, 0);
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        address.sin_port = htons(target);
        target == 0 ? ::bind(socket, reinterpret_cast<sockaddr*>(&address), sizeof address)
                    : ::connect(socket, reinterpret_cast<sockaddr*>(&address), sizeof address);
        return socket;
    }
    void Run()
    {
        sockaddr_in player{};
        socklen_t size = sizeof player;
        char packet[2048];
        pollfd ends[] = {{_client, POLLIN, 0}, {_server, POLLIN, 0}};
        while (!_stop)
        {
            ::poll(ends, 2, 50);
            if (ends[0].revents & POLLIN)
                if (const ssize_t got = ::recvfrom(_client, packet, sizeof packet, 0, reinterpret_cast<sockaddr*>(&player), &size); got > 0)
                    Up += ::send(_server, packet, static_cast<size_t>(got), 0) + Headers;
            if (ends[1].revents & POLLIN)
                if (const ssize_t got = ::recv(_server, packet, sizeof packet, 0); got > 0)
                    Down += ::sendto(_client, packet, static_cast<size_t>(got), 0, reinterpret_cast<sockaddr*>(&player), size) + Headers;
        }
    }

    int _client, _server;
    std::atomic<bool> _stop = false;
    std::thread _thread;
};

/// Everybody runs about in the night, with zombies behind them.
class Chase
{
public:
    explicit Chase(FastForest& forest) : _forest(forest)
    {
        while (static_cast<int>(forest.Session->Agents().size()) < Survivors)
            forest.Join("runner" + std::to_string(forest.Session->Agents().size()));
        for (SurvivorAgent* agent : forest.Session->Agents())
            agent->Survivor().Vitals.SetInvulnerable(true);
        forest.Mission().Clock.Elapsed = MissionClock::PhaseStart(forest.Mission().Config, 1, DayPhase::Night);
        forest.Pass(0.3);
        for (int i = 0; i < Undead; ++i)
            forest.AddZombie(Polar::OnCircle(i * 0.157, 38));
    }
    void Step()
    {
        if (_frames++ % 90 != 0)
            return;
        for (size_t i = 0; i < _forest.Session->Agents().size(); ++i)
        {
            SurvivorAgent& agent = _forest.Agent(i);
            if (agent.OwnerClientId() == 0)
                _forest.Walk(agent, Polar::OnCircle(static_cast<double>(i) * 0.8 + _frames / 90, 30));
        }
    }

private:
    FastForest& _forest;
    int _frames = 0;
};

/// One frame of 1/30 s.
void ServerFrame(benchmark::State& state)
{
    FastForest forest("survival.forest", Survivors);
    Chase chase(forest);
    forest.Pass(5);
    allocations = 0;
    double slowest = 0;
    for (auto _ : state)
    {
        const double start = ThreadSeconds();
        chase.Step();
        forest.Frame();
        slowest = std::max(slowest, ThreadSeconds() - start);
    }
    state.counters["zombies"] = static_cast<double>(forest.Session->Zombies().size());
    state.counters["slowest_ms"] = slowest * 1000;
    state.counters["allocations"] = benchmark::Counter(static_cast<double>(allocations), benchmark::Counter::kAvgIterations);
}
BENCHMARK(ServerFrame)->Unit(benchmark::kMillisecond)->Iterations(1800);

/// What one player's phone receives and sends.
void Traffic(benchmark::State& state)
{
    NetForest forest;
    Meter meter(forest.Net.Port);
    forest.Add({}, meter.Port);
    Chase chase(forest);
    forest.EachFrame.Always([&] { chase.Step(); });
    forest.Campers[0]->Walk({25, 0, 25}, forest.Session->WalkableGround());
    forest.Pass(3);
    for (auto _ : state)
    {
        constexpr double Seconds = 10;
        meter.Up = meter.Down = 0;
        forest.Pass(Seconds);
        state.counters["zombies"] = static_cast<double>(forest.Session->Zombies().size());
        state.counters["received_bytes_per_s"] = static_cast<double>(meter.Down) / Seconds;
        state.counters["sent_bytes_per_s"] = static_cast<double>(meter.Up) / Seconds;
    }
}
BENCHMARK(Traffic)->Unit(benchmark::kMillisecond)->Iterations(1);

const bool Ready = [] {
    ZuvoLayers::ConfigureCollisions();
    Device::SetHeadless(true);
    return true;
}();

}
