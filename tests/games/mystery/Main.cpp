#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "games/mystery/BotProcess.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/net/server/WorkerAgent.h"

using namespace Zuvo;
using namespace Zuvo::Platform;
using Zuvo::Games::Mystery::Testing::BotProcess;

namespace
{

const bool HomeRegistered = Scenes::Register(std::string(SessionCoordinator::HomeScene), [](World& world) { world.Create("Home"); });

volatile std::sig_atomic_t SkippedSeconds = 0;

/// A game server that is in a hurry: at SIGUSR1 ten seconds pass at once, at SIGUSR2 seven minutes.
int Work()
{
    std::signal(SIGUSR1, [](int) { SkippedSeconds = 10; });
    std::signal(SIGUSR2, [](int) { SkippedSeconds = 420; });
    World world;
    Object& root = world.Create("Worker");
    world.Keep(root);
    root.Add<WorkerAgent>();
    for (double last = Clock::Real(); !world.IsQuitting();)
    {
        std::this_thread::sleep_for(std::chrono::milliseconds(12));
        const double now = Clock::Real(), skipped = SkippedSeconds;
        SkippedSeconds = 0;
        world.Frame(now - std::exchange(last, now) + skipped);
    }
    return 0;
}

}

/// The tests start this program more often than once: as their game server, and as the players there.
int main(int count, char** arguments)
{
    ZuvoLayers::ConfigureCollisions();
    Device::SetArguments(count, arguments);
    const bool isBot = LaunchArgs::Has(BotProcess::Option), isWorker = WorkerAgent::IsWorkerProcess();
    Device::SetHeadless(isBot || isWorker);
    if (isBot)
        return BotProcess::Main();
    if (isWorker)
        return Work();
    LaunchArgs::Set({});
    testing::InitGoogleTest(&count, arguments);
    return RUN_ALL_TESTS();
}
