#pragma once

#include <csignal>
#include <initializer_list>

#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/world/World.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/net/client/SessionCoordinator.h"
#include "platform/net/server/WorkerAgent.h"

namespace Zuvo::Platform::Testing
{

/// Hurries a game server: at SIGUSR1 ten seconds have passed, at SIGUSR2 seven minutes.
class TimeLapse final : public Component
{
public:
    void Created() override
    {
        std::signal(SIGUSR1, [](int) { _seconds = 10; });
        std::signal(SIGUSR2, [](int) { _seconds = 420; });
    }
    void Update() override
    {
        if (_seconds > 0)
            Clock::Skip(_seconds);
        _seconds = 0;
    }

private:
    static inline volatile std::sig_atomic_t _seconds = 0;
};

/// What the program does when it is started with that option.
struct Role
{
    const char* Option;
    int (*Play)();
};

/// The tests of sessions start their program more often than once: as the game server, and perhaps as players.
inline int Main(int count, char** arguments, std::initializer_list<Role> roles = {})
{
    Scenes::Register(std::string(SessionCoordinator::HomeScene), [](World& world) { world.Create("Home"); });
    ZuvoLayers::ConfigureCollisions();
    Device::SetArguments(count, arguments);
    for (const Role& role : roles)
        if (LaunchArgs::Has(role.Option))
        {
            Device::SetHeadless(true);
            return role.Play();
        }
    if (!WorkerAgent::IsWorkerProcess())
    {
        LaunchArgs::Set({});
        ::testing::InitGoogleTest(&count, arguments);
        return RUN_ALL_TESTS();
    }
    Device::SetHeadless(true);
    World world;
    Object& root = world.Create("Worker");
    world.Keep(root);
    root.Add<WorkerAgent>();
    root.Add<TimeLapse>();
    return world.Run();
}

}
