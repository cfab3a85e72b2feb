#pragma once

#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "games/social/Friend.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/net/server/WorkerAgent.h"

namespace Zuvo::Games::Social::Testing
{

/// On a game server: at SIGUSR1 seven minutes have passed.
class TimeLapse final : public Component
{
public:
    void Created() override { std::signal(SIGUSR1, [](int) { _asked = 1; }); }
    void Update() override
    {
        if (_asked)
            Clock::Skip(420);
        _asked = 0;
    }

private:
    static inline volatile std::sig_atomic_t _asked = 0;
};

/// The tests of social spaces start their program more often than once: as the game server, and as a friend.
inline int Main(int count, char** arguments)
{
    Scenes::Register(std::string(SessionCoordinator::HomeScene), [](World& world) { world.Create("Home"); });
    ZuvoLayers::ConfigureCollisions();
    Device::SetArguments(count, arguments);
    const bool isFriend = LaunchArgs::Has(FriendProcess::Option);
    if (!isFriend && !WorkerAgent::IsWorkerProcess())
    {
        LaunchArgs::Set({});
        ::testing::InitGoogleTest(&count, arguments);
        return RUN_ALL_TESTS();
    }
    Device::SetHeadless(true);
    if (isFriend)
        return FriendProcess::Main();
    World world;
    Object& root = world.Create("Worker");
    world.Keep(root);
    root.Add<WorkerAgent>();
    root.Add<TimeLapse>();
    return world.Run();
}

}
