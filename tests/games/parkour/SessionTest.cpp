#include <gtest/gtest.h>

#include <deque>

#include <fmt/format.h>

#include "games/parkour/BotProcess.h"

using namespace Zuvo;
using namespace Zuvo::Games::Parkour::Testing;

namespace
{

class SessionTest : public testing::Test
{
protected:
    /// All of them, at the same time.
    bool WaitFor(std::deque<BotProcess>& bots, double seconds)
    {
        const double end = Clock::Real() + seconds;
        const auto ended = [](BotProcess& bot) { return bot.ExitCode().has_value(); };
        while (Clock::Real() < end && !std::all_of(bots.begin(), bots.end(), ended))
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
        return std::all_of(bots.begin(), bots.end(), ended);
    }

    static LocalBackend& Backend()
    {
        static LocalBackend backend;
        return backend;
    }
};

}

TEST_F(SessionTest, EightBotsRaceOnAServer)
{
    const char* map = getenv("MAP") ? getenv("MAP") : "parkour.lantern-carnival";
    std::vector<std::string> options;
    if (getenv("SIM")) options = {"-zuvo-net-sim", getenv("SIM")};
    if (getenv("DBG")) options.push_back("-zuvo-bot-debug");
    WorkerProcess worker(Backend());
    std::deque<BotProcess> bots;
    for (int i = 0; i < atoi(getenv("BOTS") ? getenv("BOTS") : "8"); ++i)
        bots.emplace_back(Backend(), "bot" + std::to_string(i), map, options);
    const auto before = worker.Measure();
    const double begun = Clock::Real();
    WaitFor(bots, atoi(getenv("SECS") ? getenv("SECS") : "400"));
    const auto after = worker.Measure();
    for (BotProcess& bot : bots)
        printf("%s exit %d finished %.0f falls %.0f mis %.0f snaps %.0f worst %.2f coins %.0f\n", bot.Log.filename().c_str(), bot.ExitCode().value_or(-99), bot.Report("finished"), bot.Report("falls"), bot.Report("mispredictions"), bot.Report("snaps"), bot.Report("worst"), bot.Report("coins"));
    printf("worker cpu %.3f ms per 1/30 s, memory %.1f MB, %.0f s\n", (after.Cpu - before.Cpu) / (Clock::Real() - begun) / 30 * 1000, after.Memory, Clock::Real() - begun);
    std::string cmd = "mkdir -p /work/scratch/parkour/logs && cp " + Backend().Folder().string() + "/*.log /work/scratch/parkour/logs/";
    if (system(cmd.c_str())) {}
}
