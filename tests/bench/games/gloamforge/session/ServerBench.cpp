/*
 * Runs a server and four clients over local sockets and works out what the server spends on a step
 * and what one client's traffic amounts to. The first client connects through Meter, a small UDP
 * relay on its own thread that adds up the bytes each way; the others connect directly. Roamer
 * feeds every client's motor, so the players keep moving. After the stage has started and settled,
 * ten seconds of play are measured as a single sample.
 */
#include <atomic>

#include <arpa/inet.h>
#include <benchmark/benchmark.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include "base/Random.h"
#include "engine/device/Device.h"
#include "games/gloamforge/session/CraftParty.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/MotorInput.h"
#include "platform/core/ZuvoLayers.h"

using namespace Zuvo;
using namespace Zuvo::Games::Gloamforge;
using namespace Zuvo::Games::Gloamforge::Logic;
using namespace Zuvo::Games::Gloamforge::Testing;

namespace
{

/// Passes on what one client and the server tell each other, and counts it.
class Meter
{
public:
    explicit Meter(uint16_t server) : _front(Open(0)), _back(Open(server)), _thread([this] { Run(); }) {}
    // The thread has to end before the sockets close, as Run still uses them. It looks at the flag
    // at least every 50 ms or so, because poll waits no longer than that.
    ~Meter()
    {
        _ends = true;
        _thread.join();
        close(_front);
        close(_back);
    }

    // The front socket was bound to port 0, which lets the system choose a free port; this asks
    // which one it got and turns it from network byte order.
    uint16_t Port() const
    {
        sockaddr_in address{};
        socklen_t size = sizeof address;
        getsockname(_front, reinterpret_cast<sockaddr*>(&address), &size);
        return ntohs(address.sin_port);
    }

    std::atomic<uint64_t> Down = 0, Up = 0;    ///< Bytes to the client and from it.

private:
    // With 0 it makes the side clients talk to, bound to the loopback address. With a port it
    // connects to the server there, so that plain send and recv do without an address.
    static int Open(uint16_t to)
    {
        const int made = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
        sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(to), .sin_addr = {htonl(INADDR_LOOPBACK)}};
        const auto* at = reinterpret_cast<const sockaddr*>(&address);
        if ((to == 0 ? bind(made, at, sizeof address) : connect(made, at, sizeof address)) < 0)
            throw std::runtime_error("No socket for the meter.");
        return made;
    }
    void Run()
    {
        sockaddr_in client{};
        socklen_t size = sizeof client;
        // Larger than any UDP datagram, so none is cut short and the byte counts are whole.
        char data[65536];
        while (!_ends)
        {
            pollfd waits[]{{_front, POLLIN, 0}, {_back, POLLIN, 0}};
            poll(waits, 2, 50);
            if (waits[0].revents & POLLIN)
            {
                // Notes the sender's address, to which the answers below are sent. This suits one
                // client only: a second would take over the answers of the first.
                const ssize_t got = recvfrom(_front, data, sizeof data, 0, reinterpret_cast<sockaddr*>(&client), &size);
                // A failed read gives -1 and counts as 0; cast as it is, it would become a huge
                // number.
                Up += static_cast<uint64_t>(std::max<ssize_t>(got, 0));
                if (got > 0 && send(_back, data, static_cast<size_t>(got), 0) < 0)
                    return;
            }
            if (waits[1].revents & POLLIN)
            {
                const ssize_t got = recv(_back, data, sizeof data, 0);
                Down += static_cast<uint64_t>(std::max<ssize_t>(got, 0));
                if (got > 0 && sendto(_front, data, static_cast<size_t>(got), 0, reinterpret_cast<const sockaddr*>(&client), size) < 0)
                    return;
            }
        }
    }

    // Members are initialised in this order, so the sockets and the flag are ready when the
    // thread, declared last, starts to use them.
    int _front, _back;
    std::atomic<bool> _ends = false;
    std::thread _thread;
};

/// Runs about, and turns now and then.
class Roamer final : public Platform::IMotorInput
{
public:
    explicit Roamer(uint64_t seed) : _random(seed) {}
    Vec2 Move() override { return {0.0f, 1.0f}; }
    bool SprintHeld() override { return false; }
    // Also moves the counter that CameraYaw reads. Every twelfth call jumps, and the yaw is drawn
    // anew when the count is at 0, 60, 120 and so on.
    bool ConsumeJump() override { return ++_steps % 12 == 0; }
    float CameraYaw() override
    {
        if (_steps % 60 == 0)
            _yaw = _random.Range(0.0f, 360.0f);
        return _yaw;
    }

private:
    Random _random;
    int _steps = 0;
    float _yaw = 0.0f;
};

/// A stage with four players and 700 creatures, on real connections. Time is what the server takes for each 1/30 s of play; its
/// budget is 0.5 ms. The counters say what one phone receives and sends a second.
void FullStage(benchmark::State& state)
{
    Device::SetHeadless(true);
    Platform::ZuvoLayers::ConfigureCollisions();
    Platform::LaunchArgs::Set({});
    const bool atNight = state.range(1) != 0;
    const std::vector<std::string> names{"ana", "bo", "cyrus", "dara"};
    CraftParty party({.SessionId = "bench", .MapId = StageSpec::MapIdFor(static_cast<int>(state.range(0))), .Capacity = 4, .ExpectedPlayers = names});
    // Needs the server's port, so it comes after the party; being made later, it is also destroyed
    // first.
    Meter meter(party.Server.Net.Port);
    for (const std::string& name : names)
    {
        // Only the first name gets the meter's port, so the byte counters speak for one phone and
        // not for four.
        Machine& client = party.Join(name, {}, name == names[0] ? meter.Port() : 0);
        client.Agent()->Motor()->SetInput(std::make_shared<Roamer>(party.Clients.size()));
        party.Player(name).Invulnerable = true;
    }
    CraftStage& stage = party.Sim();
    SimRandom random(9);
    while (stage.Mobs.size() < 700)
    {
        const int x = random.Range(0, stage.World().SizeX()), z = random.Range(0, stage.World().SizeZ());
        if (const int y = stage.Walking.StandingNear(x, stage.Gen.Plateau, z, 2, 6); y > 0)
            stage.Creatures.SpawnForTest(MobKind::Pig, Cell{x, y, z}.Feet());
    }
    party.Until([&] { return stage.Started; });
    party.For(5.0);
    // Jumps to the end of the first dusk instead of playing through the day. The 20 s that follow
    // let the night get going before anything is measured.
    if (atNight)
        stage.SkipTo(CraftClock::DuskOf(stage.Spec, 1) + stage.Spec.DuskSeconds);
    party.For(atNight ? 20.0 : 5.0);

    constexpr double Seconds = 10.0;
    for (auto _ : state)
    {
        // The totals have run since the clients joined, so only their growth over the measured
        // span is used.
        const uint64_t down = meter.Down, up = meter.Up;
        const double before = party.ServerSeconds, from = Clock::Real();
        party.For(Seconds);
        const double passed = Clock::Real() - from;
        // Server time shared out over 30 steps for each real second: 0.15 s spent in 10 s is 0.15
        // / 300, or 0.5 ms a step.
        state.SetIterationTime((party.ServerSeconds - before) / (passed * 30.0));
        state.counters["down_bytes_s"] = static_cast<double>(meter.Down - down) / passed;
        state.counters["up_bytes_s"] = static_cast<double>(meter.Up - up) / passed;
        state.counters["creatures"] = static_cast<double>(stage.Mobs.size());
    }
}
// The arguments are the stage and whether it is night. One iteration is enough, since it already
// averages ten seconds.
BENCHMARK(FullStage)->Args({10, 0})->Args({10, 1})->Args({90, 1})->UseManualTime()->Iterations(1)->Unit(benchmark::kMicrosecond);

}
