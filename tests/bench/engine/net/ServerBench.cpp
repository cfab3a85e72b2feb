/*
 * Measures the CPU time that a game server spends per network tick, in three ways: the full server
 * with NetManager, the same frame loop with no network, and ENet alone with packets of set sizes.
 * Server and BareEnet fork a Crowd of clients first, wait until all are connected, run a second to
 * settle and only then measure. Report turns each total into time per tick, so that the three can
 * be compared directly.
 */
#include <benchmark/benchmark.h>

#include <atomic>
#include <csignal>
#include <ctime>
#include <thread>

#include <enet/enet.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/net/NetCall.h"
#include "engine/net/NetList.h"
#include "engine/net/NetManager.h"
#include "engine/net/NetVar.h"

// What a full room costs its server: 8 players who move, and lists that change ten times a second. The clients run in a
// process of their own, so that all CPU time of this one is the server's, network thread and system calls included.

using namespace Zuvo;

// Counts every allocation of the process, ENet's and the standard library's included.
extern "C" void* __libc_malloc(size_t size);
// Atomic, because several threads allocate.
static std::atomic<int64_t> Allocations = 0;
// Taking malloc's name lets this count calls from libraries too; the real one stays reachable as
// __libc_malloc, glibc's own name for it.
extern "C" void* malloc(size_t size)
{
    ++Allocations;
    return __libc_malloc(size);
}

namespace
{

constexpr int Players = 8;
constexpr int Guards = 13;
constexpr double Seconds = 6.0;
constexpr int FrameRate = 60;

// The state of one player. Its fields take 12 + 4 + 4 + 4 + 8 + 1 + 1 = 34 bytes, the size that
// BareEnet reckons with.
struct Motion
{
    Vec3 Position;
    float Speed = 0, Facing = 0;
    uint32_t Step = 0;
    double Time = 0;
    uint8_t Teleports = 0, Flags = 0;

    void Serialize(NetStream& s) { s.Fields(Position, Speed, Facing, Step, Time, Teleports, Flags); }
    bool operator==(const Motion&) const = default;
};

struct Inputs
{
    std::array<uint8_t, 45> Commands{};
};

struct Guard
{
    Vec3 Position;
    uint32_t Target = 0;
};

// One player. The server writes State; the owner calls MoveRpc, and OnMove merely counts the call.
// The count goes back to the clients as Step.
class Mover final : public NetComponent
{
public:
    NetVar<Motion> State{*this, "State", ReadBy::Everyone, Delivery::Fast};
    NetVar<int> Coins{*this, "Coins"};
    ServerCall<Inputs> MoveRpc{*this, "MoveRpc", &Mover::OnMove, {.How = Delivery::Fast}};
    void OnMove(const Inputs&) { ++Steps; }
    uint32_t Steps = 0;
};

class Room final : public NetComponent
{
public:
    NetList<Guard> Guardians{*this, "Guardians"};
};

// Runs before main, so both processes know the templates after the fork.
const bool Registered = Templates::Register("Bench/Mover", [](Object& o) { o.Add<NetObject>(), o.Add<Mover>(); }) &&
                        Templates::Register("Bench/Room", [](Object& o) { o.Add<NetObject>(), o.Add<Room>(); });

double CpuSeconds()
{
    // This clock adds up all threads of this process but leaves out the child, which is why the
    // clients are forked.
    timespec time{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

/// Calls it 60 times a second, with the number of the frame.
template <typename Call>
void Run(double seconds, const Call& call, int rate = FrameRate)
{
    auto due = std::chrono::steady_clock::now();
    for (int frame = 0; frame < seconds * rate; ++frame)
    {
        call(frame);
        // Each due time follows from the last one, not from now, so a late frame is made up for
        // and the rate holds.
        std::this_thread::sleep_until(due += std::chrono::nanoseconds(1'000'000'000 / rate));
    }
}

/// The same for every player, each at its own moment, as eight phones would.
template <typename Call>
void RunPlayers(const Call& call)
{
    // 480 calls a second, dealt out in turn: step 17 is frame 2 of player 1. Every player thus
    // gets 60 frames a second, about 2 ms after the one before.
    Run(60, [&](int step) { call(static_cast<size_t>(step % Players), step / Players); }, FrameRate * Players);
}

/// Runs the clients in a child process until this object goes.
class Crowd
{
public:
    template <typename Play>
    explicit Crowd(const Play& play) : _child(fork())
    {
        if (_child != 0)
            return;
        // The clients die with the benchmark, even if it is killed and the destructor never runs.
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        play();
        // Leaves without the destructors and exit handlers copied from the parent, and never
        // returns into the benchmark.
        _exit(0);
    }
    ~Crowd()
    {
        kill(_child, SIGKILL);
        waitpid(_child, nullptr, 0);
    }

private:
    pid_t _child;
};

void Report(benchmark::State& state, double cpu)
{
    const double perTick = cpu / (Seconds * NetManager::TickRate);
    state.SetIterationTime(perTick);
    state.counters["ms_per_tick"] = perTick * 1000;
}

constexpr uint16_t Port = 27977;

void Server(benchmark::State& state)
{
    for (auto _ : state)
    {
        // Forked before the server starts: the child would otherwise inherit its open socket, and
        // of its threads only the one that calls fork.
        const Crowd crowd([]
        {
            std::vector<std::unique_ptr<World>> worlds;
            for (int i = 0; i < Players; ++i)
            {
                worlds.push_back(std::make_unique<World>());
                auto& net = worlds.back()->Create("Network").Add<NetManager>();
                net.Port = Port;
                net.StartClient();
            }
            RunPlayers([&](size_t player, int frame)
            {
                worlds[player]->Frame(1.0 / FrameRate);
                // Every second frame: 30 inputs a second from each player.
                if (frame % 2 == 0)
                    worlds[player]->ForEach<Mover>([](Mover& mover) { if (mover.IsOwner()) mover.MoveRpc({}); });
            });
        });

        World world;
        auto& net = world.Create("Network").Add<NetManager>();
        net.Port = Port;
        net.StartServer();
        Room& room = *Templates::Create(world, "Bench/Room")->Get<Room>();
        // Set in play needs these entries to exist.
        for (int i = 0; i < Guards; ++i)
            room.Guardians.Add({});
        room.Net().Spawn();
        std::vector<Mover*> movers;
        net.ClientConnected.Always([&](uint64_t id)
        {
            movers.push_back(Templates::Create(world, "Bench/Mover")->Get<Mover>());
            movers.back()->Net().Spawn(id);
        });
        // The frames carry the connections along. The measurement reads movers[0], so there must
        // be a mover before it starts.
        while (movers.size() < Players)
        {
            world.Frame(0.005);
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }

        const auto play = [&](int frame)
        {
            if (frame % 2 == 0)
                for (Mover* mover : movers)
                {
                    // Changed on a copy and assigned once. The step in x makes each state differ
                    // from the last, so there is always something to send.
                    Motion next = mover->State;
                    next.Position.x += 0.1f;
                    next.Step = mover->Steps;
                    next.Time = net.ServerTime();
                    mover->State = next;
                }
            // Ten times a second, with the frame number in x so that the entries really change.
            if (frame % 6 == 0)
                for (int i = 0; i < Guards; ++i)
                    room.Guardians.Set(i, {Vec3(static_cast<float>(frame), 0, 0), static_cast<uint32_t>(i)});
            world.Frame(1.0 / FrameRate);
        };
        Run(1, play);
        const double start = CpuSeconds();
        const uint32_t steps = movers[0]->Steps;
        const int64_t allocations = Allocations;
        Run(Seconds, play);
        Report(state, CpuSeconds() - start);
        state.counters["inputs_per_s"] = (movers[0]->Steps - steps) / Seconds;
        state.counters["allocations"] = static_cast<double>(Allocations - allocations);
    }
}

/// The frame loop alone: what the same process spends without any network.
void EmptyFrames(benchmark::State& state)
{
    for (auto _ : state)
    {
        World world;
        const double start = CpuSeconds();
        Run(Seconds, [&](int) { world.Frame(1.0 / FrameRate); });
        Report(state, CpuSeconds() - start);
    }
}

/// The same packets without anything above ENet, in one thread that waits for data between its frames.
void BareEnet(benchmark::State& state)
{
    // 16 + 8 · 37 = 312 bytes for the states, 8 + 13 · 18 = 242 for the list and 55 for the
    // inputs. All fit in the 1,000 bytes of data.
    constexpr size_t TickBytes = 4 + 12 + Players * (3 + 34), ListBytes = 4 + 4 + Guards * (2 + 16), InputBytes = 4 + 6 + 45;
    static const std::array<uint8_t, 1000> data{};
    const auto send = [](ENetPeer* peer, uint8_t channel, size_t size, uint32_t flags)
    { enet_peer_send(peer, channel, enet_packet_create(data.data(), size, flags)); };

    for (auto _ : state)
    {
        enet_initialize();
        ENetAddress address{ENET_HOST_ANY, Port};
        const Crowd crowd([&]
        {
            // Like ours, each sleeps on its socket: on one machine it is the sender who pays for waking it.
            std::vector<std::thread> threads;
            for (int i = 0; i < Players; ++i)
                threads.emplace_back([&]
                {
                    ENetAddress server{0, Port};
                    enet_address_set_host_ip(&server, "127.0.0.1");
                    ENetHost* host = enet_host_create(nullptr, 1, 3, 0, 0);
                    ENetPeer* peer = enet_host_connect(host, &server, 3, 0);
                    for (auto due = std::chrono::steady_clock::now();;)
                    {
                        ENetEvent event;
                        // Sleeps up to 15 ms but wakes for a packet. ENet hands over the packet of
                        // a receive event, so it has to be destroyed here.
                        if (enet_host_service(host, &event, 15) > 0 && event.type == ENET_EVENT_TYPE_RECEIVE)
                            enet_packet_destroy(event.packet);
                        if (peer->state == ENET_PEER_STATE_CONNECTED && std::chrono::steady_clock::now() >= due)
                        {
                            due += std::chrono::microseconds(1'000'000 / NetManager::TickRate);
                            send(peer, 1, InputBytes, ENET_PACKET_FLAG_UNSEQUENCED);
                        }
                    }
                });
            for (std::thread& thread : threads)
                thread.join();
        });

        ENetHost* host = enet_host_create(&address, 64, 3, 0, 0);
        int inputs = 0;
        const auto service = [&](uint32_t wait)
        {
            ENetEvent event;
            // The first call may wait; the rest only take events that are already there.
            for (int got = enet_host_service(host, &event, wait); got > 0; got = enet_host_check_events(host, &event))
                if (event.type == ENET_EVENT_TYPE_RECEIVE)
                {
                    ++inputs;
                    enet_packet_destroy(event.packet);
                }
        };
        while (host->connectedPeers < Players)
            service(5);
        const auto play = [&](double seconds)
        {
            auto due = std::chrono::steady_clock::now();
            for (int frame = 0; frame < seconds * FrameRate; ++frame)
            {
                if (frame % 2 == 0)
                    enet_host_broadcast(host, 1, enet_packet_create(data.data(), TickBytes, ENET_PACKET_FLAG_UNSEQUENCED));
                if (frame % 6 == 0)
                    enet_host_broadcast(host, 0, enet_packet_create(data.data(), ListBytes, ENET_PACKET_FLAG_RELIABLE));
                due += std::chrono::microseconds(1'000'000 / FrameRate);
                // The cast rounds down: 0.4 ms would become 0 and the loop would spin. With one
                // more it waits 1 ms, and 12.4 becomes 13; the next due time makes up for the
                // excess. A packet ends the wait early, hence the loop.
                for (auto now = std::chrono::steady_clock::now(); now < due; now = std::chrono::steady_clock::now())
                    service(static_cast<uint32_t>(std::chrono::duration_cast<std::chrono::milliseconds>(due - now).count() + 1));
            }
        };
        play(1);
        inputs = 0;
        const double start = CpuSeconds();
        play(Seconds);
        Report(state, CpuSeconds() - start);
        // Counted over all peers, so divided by their number to compare with the one mover in
        // Server.
        state.counters["inputs_per_s"] = inputs / Seconds / Players;
        enet_host_destroy(host);
    }
}

// One iteration already runs for six seconds or more. The manual time is the CPU time per tick
// from Report, not that of the clock.
BENCHMARK(Server)->UseManualTime()->Iterations(1)->Unit(benchmark::kMicrosecond);
BENCHMARK(EmptyFrames)->UseManualTime()->Iterations(1)->Unit(benchmark::kMicrosecond);
BENCHMARK(BareEnet)->UseManualTime()->Iterations(1)->Unit(benchmark::kMicrosecond);

}
