#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/world/World.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/net/server/WorkerAgent.h"

using namespace Zuvo;
using namespace Zuvo::Platform;

/// The tests start this program a second time as their game server.
int main(int count, char** arguments)
{
    ZuvoLayers::ConfigureCollisions();
    Device::SetArguments(count, arguments);
    if (!WorkerAgent::IsWorkerProcess())
    {
        LaunchArgs::Set({});
        testing::InitGoogleTest(&count, arguments);
        return RUN_ALL_TESTS();
    }
    Device::SetHeadless(true);
    World world;
    Object& root = world.Create("Worker");
    world.Keep(root);
    root.Add<WorkerAgent>();
    return world.Run();
}
