#include <deque>
#include <gtest/gtest.h>
#include "games/mystery/BotProcess.h"
using namespace Zuvo;
using namespace Zuvo::Games::Mystery::Testing;
TEST(Tmp, WholeMatch)
{
    LocalBackend backend;
    WorkerProcess worker(backend, {"-zuvo-fast"});
    std::deque<BotProcess> bots;
    for (const char* name : {"Sara", "Omid", "Nika", "Arash", "Mina", "Kian"})
        bots.emplace_back(backend, name, getenv("MAP"), name, std::vector<std::string>{"-zuvo-bot-stroll-min", "4", "-zuvo-bot-stroll-max", "8", "-zuvo-bot-freeze-after", "40"});
    const auto before = worker.Measure();
    const double begun = Clock::Real();
    while (Clock::Real() < begun + atoi(getenv("SECS")) && std::any_of(bots.begin(), bots.end(), [](auto& b) { return !b.ExitCode(); }))
        std::this_thread::sleep_for(std::chrono::milliseconds(200));
    const auto after = worker.Measure();
    printf("%.0f s, %.3f ms a tick, %.1f MB\n", Clock::Real() - begun, (after.Cpu - before.Cpu) / (Clock::Real() - begun) / 30 * 1000, after.Memory);
    std::string cmd = "mkdir -p /work/scratch/mystery/logs && cp " + backend.Folder().string() + "/*.log /work/scratch/mystery/logs/";
    if (system(cmd.c_str())) {}
}
