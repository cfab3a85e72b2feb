#include <deque>

#include <benchmark/benchmark.h>

#include "engine/device/Device.h"
#include "engine/net/NetManager.h"
#include "games/townlife/session/TownRunner.h"
#include "platform/core/MotorInput.h"
#include "platform/net/player/NetPlayer.h"

using namespace Zuvo;

namespace
{

/// Runs in circles.
class Jogger final : public Platform::IMotorInput
{
public:
    Vec2 Move() override { return {0.0f, 1.0f}; }
    bool SprintHeld() override { return true; }
    bool ConsumeJump() override { return false; }
    float CameraYaw() override { return _yaw += 3.0f; }

private:
    float _yaw = 0.0f;
};

/// What a full town costs its game server for each 1/30 s of play, without the network.
void FullTown(benchmark::State& state)
{
    Device::SetHeadless(true);
    World world;
    NetManager& net = world.Create("Network").Add<NetManager>();
    net.Port = 0;
    net.StartServer();
    net.LoadScene("TownLife");
    world.Frame(1.0 / 30);
    auto& town = *Games::TownLife::TownRunner::Town();
    town.ServerBegin({.SessionId = "town", .Capacity = 8});
    std::deque<Platform::PlayerIdentity> players;
    for (int i = 0; i < 8; ++i)
    {
        town.ServerPlayerJoined(players.emplace_back(Platform::PlayerIdentity{.UserId = std::to_string(i)}));
        Platform::NetPlayer::Find(std::to_string(i))->Motor()->SetInput(std::make_shared<Jogger>());
    }
    for (auto _ : state)
        world.Frame(1.0 / 30);
}
BENCHMARK(FullTown)->Unit(benchmark::kMicrosecond);

}
