#include <benchmark/benchmark.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <sys/syscall.h>
#include <unistd.h>

#include "bench/StepCost.h"
#include "games/scp/session/Expedition.h"
#include "platform/core/ZuvoLayers.h"

using namespace Zuvo;
using namespace Zuvo::Games::Scp;
using namespace Zuvo::Games::Scp::Testing;

namespace
{

std::atomic<uint16_t> ServerPort = 0;
std::atomic<long> ToClients = 0, ToServer = 0;

}

/// Every packet of the program passes here: counts what it weighs on its way, with the headers of UDP and IP.
extern "C" ssize_t sendmsg(int socket, const msghdr* message, int flags)
{
    constexpr long Headers = 28;
    const long sent = syscall(SYS_sendmsg, socket, message, flags);
    if (sent > 0 && message->msg_name)
    {
        const auto* to = static_cast<const sockaddr_in*>(message->msg_name);
        (ntohs(to->sin_port) == ServerPort ? ToServer : ToClients) += sent + Headers;
    }
    return sent;
}

/// A full room on the last stage, as a game server bears it: processor time for each 1/30 s of play (budget: 500 µs), allocations
/// in it, and what each of the four players' phones gets and sends in a second.
static void FullRoom(benchmark::State& state)
{
    Platform::ZuvoLayers::ConfigureCollisions();
    Device::SetHeadless(true);
    const ScpGame& game = *ScpGames::At(static_cast<int>(state.range(0)));
    state.SetLabel(std::string(game.Id));
    const std::vector<std::string> team = {"ada", "bo", "cy", "dee"};
    Expedition match(game.Id, game.Stages, team);
    ServerPort = match.Net.Port;
    match.Start(team);
    match.Session->Sim()->Lives = 1000;
    match.Until([&] { return match.Session->Sim()->Clock.Breached; }, 200);

    double worked = 0.0;
    long made = 0;
    match.ServerFrame = [&](double seconds)
    {
        const long before = allocations;
        const double begun = ThreadSeconds();
        match.Server.Frame(seconds);
        worked += ThreadSeconds() - begun;
        made += allocations - before;
    };
    ToClients = ToServer = 0;
    const double from = match.Server.Time();
    for (auto _ : state)
    {
        worked = 0.0;
        match.Pass(1.0 / 30);
        state.SetIterationTime(worked);
    }
    const double seconds = match.Server.Time() - from;
    state.counters["allocations"] = benchmark::Counter(static_cast<double>(made), benchmark::Counter::kAvgIterations);
    state.counters["down_B/s"] = static_cast<double>(ToClients) / seconds / 4;
    state.counters["up_B/s"] = static_cast<double>(ToServer) / seconds / 4;
}
BENCHMARK(FullRoom)->DenseRange(0, 30)->UseManualTime()->Iterations(900)->Unit(benchmark::kMicrosecond);
