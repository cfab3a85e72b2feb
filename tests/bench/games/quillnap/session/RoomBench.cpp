/*
 * Prices a server room in two ways: `Room` plays over real sockets against a forked child,
 * `RoomAlone` moves its thieves within one process. `Room` forks, lets the child run `PlayAll`,
 * steps a `Valley` at the pace of the wall clock, and compares CPU time and `SentBytes` at both
 * ends of a 20 s window. Both figures cover this process only: the fork leaves the child with a
 * counter and a CPU clock of its own.
 */
#include <benchmark/benchmark.h>

#include <atomic>
#include <csignal>
#include <ctime>

#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include "games/quillnap/session/Valley.h"
#include "platform/core/ZuvoLayers.h"

// What a full room costs its server, and its players' networks. Eight thieves run between farms and nests in a process of their
// own, so that all that this one works and sends is the server's.
using namespace Zuvo;
using namespace Zuvo::Games::Quillnap;
using namespace Zuvo::Games::Quillnap::Testing;

static std::atomic<int64_t> SentBytes = 0;
// Takes the place of the C library's function for the whole program. It counts payload only,
// without headers, and goes to the kernel by `syscall`, since a call to `sendmsg` here would end
// up in itself.
extern "C" ssize_t sendmsg(int socket, const msghdr* message, int flags)
{
    for (size_t i = 0; i < message->msg_iovlen; ++i)
        SentBytes += static_cast<int64_t>(message->msg_iov[i].iov_len);
    return syscall(SYS_sendmsg, socket, message, flags);
}

namespace
{

constexpr int Players = 8;
constexpr uint16_t Port = 27978;
constexpr double Seconds = 20.0;

double CpuSeconds()
{
    // The process clock adds up the work of all threads, in the kernel too, and stands still while
    // they sleep. So the waits that pace the frames cost nothing here.
    timespec time{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

Task<> KeepStealing(Thief& me, int nest)
{
    co_await me.Arrive();
    const Vec3 place = ValleyLayout::Current().NestAt(nest).Position;
    while (true)
    {
        std::deque<Vec3> out = me.WayOut(place.z);
        out.push_back(place);
        co_await me.Walk(out);
        co_await me.Interact(EggInteract::Grab, nest);
        // The first stop on the way home is at x = 0, level with the nest, ahead of those that
        // `WayHome` gives.
        std::deque<Vec3> home = me.WayHome();
        home.push_front({0, 0, place.z});
        co_await me.Walk(home);
        me.Me().RequestBoost();
    }
}

[[noreturn]] void PlayAll()
{
    // If the benchmark dies before it reaches its `kill`, the kernel ends this process, which
    // would otherwise loop for ever.
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    std::vector<std::unique_ptr<Thief>> thieves;
    for (int i = 0; i < Players; ++i)
    {
        thieves.push_back(std::make_unique<Thief>("thief" + std::to_string(i), Port, std::nullopt));
        // The coroutine holds a reference to its thief across frames. Through `unique_ptr` the
        // thief stays where it is while the vector grows.
        thieves[i]->Play(KeepStealing(*thieves[i], i));
    }
    while (true)
    {
        for (const auto& thief : thieves)
            thief->Here.Frame(1.0 / 60);
        std::this_thread::sleep_for(std::chrono::microseconds(16'000));
    }
}

void Room(benchmark::State& state)
{
    for (auto _ : state)
    {
        const pid_t players = fork();
        if (players == 0)
            PlayAll();
        Valley valley({.SessionId = "bench", .MapId = std::string(ValleyLayout::MapId), .Capacity = 8}, Port);
        valley.Prepare = [](SimPlayer& p) { p.Farm.Speed = 5000; };
        const auto play = [&](double seconds)
        {
            auto due = std::chrono::steady_clock::now();
            for (int frame = 0; frame < seconds * 60; ++frame)
            {
                valley.Here.Frame(1.0 / 60);
                // `due` moves on by a fixed amount, whatever the frame took. After a late frame
                // the next sleeps are shorter or return at once, so 20 s of play stay 1200 frames
                // in about 20 s.
                std::this_thread::sleep_until(due += std::chrono::microseconds(16'667));
            }
        };
        // 720 frames for arriving and getting under way, before the first readings are taken.
        play(12);
        const double cpu = CpuSeconds();
        const int64_t sent = SentBytes;
        play(Seconds);
        // The window holds 20 * 30 = 600 steps of 1/30 s, each of them two frames long. With 1.2 s
        // of CPU time, a step costs 2 ms; that is reported as the iteration's time, not the half
        // minute it really lasts.
        const double perStep = (CpuSeconds() - cpu) / (Seconds * 30);
        state.SetIterationTime(perStep);
        state.counters["ms_per_1/30s"] = perStep * 1000;
        // Per second, per player, in thousands of bytes: 3,200,000 bytes in the window give 20
        // kB/s. The divisor is `Players`, even if fewer are in the room, so read it together with
        // the `players` counter.
        state.counters["kB/s_per_client"] = static_cast<double>(SentBytes - sent) / Seconds / Players / 1000;
        state.counters["players"] = static_cast<double>(valley.Sim().Players.size());
        state.counters["grabs"] = valley.Sim().Totals.Grabs;
        kill(players, SIGKILL);
        waitpid(players, nullptr, 0);
    }
}
BENCHMARK(Room)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

/// The same without anybody at the other end: what is left when the network's part is taken away.
void RoomAlone(benchmark::State& state)
{
    Valley valley;
    std::vector<std::shared_ptr<Legs>> legs;
    for (int i = 0; i < Players; ++i)
    {
        EggAgent* thief = valley.Join("thief" + std::to_string(i));
        legs.push_back(std::make_shared<Legs>());
        legs[i]->Body = thief->Owner();
        thief->Motor()->SetInput(legs[i]);
    }
    for (auto _ : state)
    {
        // A thief gets a new way only when the last is used up: back to z = 0, then out to z =
        // 230, so that all keep running however long the benchmark goes on.
        for (const auto& leg : legs)
            if (leg->Way.empty())
                leg->Way = {{0, 0, 0}, {0, 0, 230}};
        valley.Here.Frame(1.0 / 30);
    }
}
BENCHMARK(RoomAlone)->Unit(benchmark::kMillisecond);

// Initialised before `main`, so the collision layers are set up before either benchmark runs and
// before the fork, which hands them on to the child. The comma only gives the call a value to
// store.
const bool Layers = (Platform::ZuvoLayers::ConfigureCollisions(), true);

}
