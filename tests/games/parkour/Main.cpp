#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "games/parkour/BotProcess.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/net/server/WorkerAgent.h"

using namespace Zuvo;
using namespace Zuvo::Platform;

namespace
{

const bool HomeRegistered = Scenes::Register(std::string(SessionCoordinator::HomeScene), [](World& world) { world.Create("Home"); });

int Work()
{
    World world;
    Object& root = world.Create("Worker");
    world.Keep(root);
    root.Add<WorkerAgent>();
    return world.Run();
}

}

/// The tests start this program more often than once: as their game server, and as the players there.
int main(int count, char** arguments)
{
    ZuvoLayers::ConfigureCollisions();
    Device::SetArguments(count, arguments);
    Device::SetHeadless(true);
    if (LaunchArgs::Has(Games::Parkour::Testing::BotProcess::Option))
        return Games::Parkour::Testing::BotProcess::Main();
    if (WorkerAgent::IsWorkerProcess())
        return Work();
    LaunchArgs::Set({});
    testing::InitGoogleTest(&count, arguments);
    return RUN_ALL_TESTS();
}
