#include <benchmark/benchmark.h>

#include "engine/device/Device.h"
#include "engine/net/NetManager.h"
#include "engine/physics/Collider.h"
#include "platform/net/player/NetPlayer.h"

using namespace Zuvo;
using namespace Zuvo::Platform;

namespace
{

const bool Registered = Templates::Register("Bench/Player", [](Object& player) { NetPlayer::Build(player); });

struct Runner final : IMotorInput
{
    float Yaw = 0.0f;

    Vec2 Move() override { return {0.0f, 1.0f}; }
    bool SprintHeld() override { return true; }
    bool ConsumeJump() override { return false; }
    float CameraYaw() override { return Yaw += 2.0f; }
};

/// What eight running players cost their game server in each 1/30 s, without the network and the game itself.
void FullRoom(benchmark::State& state)
{
    Device::SetHeadless(true);
    World world;
    auto& net = world.Create("Network").Add<NetManager>();
    net.ListenAddress = "127.0.0.1";
    net.Port = 0;
    net.StartServer();
    world.Create("Ground").Add<BoxCollider>(Vec3(200, 1, 200), Vec3(0, -0.5f, 0));
    for (int i = 0; i < 8; ++i)
    {
        Object* player = Templates::Create(world, "Bench/Player", Vec3(i * 3.0f, 0, 0));
        player->Get<NetObject>()->Spawn();
        player->Get<PredictedMotor>()->SetInput(std::make_shared<Runner>());
    }
    for (auto _ : state)
        world.Frame(PredictedMotor::Step);
}
BENCHMARK(FullRoom)->Unit(benchmark::kMicrosecond);

}
