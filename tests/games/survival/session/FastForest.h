#pragma once

#include <deque>
#include <stdexcept>

#include "engine/net/NetManager.h"
#include "engine/world/World.h"
#include "games/survival/forest/SurvivalWorldBuilder.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/session/SurvivorAgent.h"
#include "games/survival/session/ZombieAgent.h"
#include "games/survival/session/server/SurvivalRoom.h"
#include "games/survival/session/server/SurvivorBody.h"
#include "platform/Await.h"
#include "platform/net/PlayerIdentity.h"
#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Games::Survival::Testing
{

using namespace Platform;

/// Walks a survivor along the forest's ways.
class Legs final : public IMotorInput
{
public:
    Legs(const SurvivorAgent& agent, NavigationMesh& ground) : _agent(agent), _ground(ground) {}

    bool Sprint = false;

    void GoTo(const Vec3& place)
    {
        const auto from = _ground.FindNearest(_agent.Position(), 3), to = _ground.FindNearest(place, 3);
        _corners = from && to ? _ground.FindPath(*from, *to).Corners : std::vector<Vec3>();
    }
    bool Arrived() const { return _corners.empty(); }

    Vec2 Move() override
    {
        while (!_corners.empty() && DistanceXZ(_agent.Position(), _corners.front()) < 0.4f)
            _corners.erase(_corners.begin());
        if (_corners.empty())
            return Vec2(0.0f);
        _yaw = HeadingOf(_corners.front() - _agent.Position());
        return {0, 1};
    }
    bool SprintHeld() override { return Sprint; }
    bool ConsumeJump() override { return false; }
    float CameraYaw() override { return _yaw; }

private:
    const SurvivorAgent& _agent;
    NavigationMesh& _ground;
    std::vector<Vec3> _corners;
    float _yaw = 0;
};

/// A game server whose survivors have nobody at the other end, so that a night passes in moments.
class FastForest
{
public:
    explicit FastForest(const std::string& mapId = "survival.forest", int players = 1)
    {
        Net.ListenAddress = "127.0.0.1";
        Net.Port = 0;
        if (!Net.StartServer())
            throw std::runtime_error("The server doesn't start.");
        Net.LoadScene(std::string(SurvivalRunner::Scene));
        Pass(0.1);
        Session = SurvivalRunner::In(World);
        Session->Started.Always([this] { ++Starts; });
        Session->Finished.Always([this](const GameOutcome& outcome) { Outcomes.push_back(outcome); });
        std::vector<std::string> users;
        for (int i = 0; i < players; ++i)
            users.push_back("user" + std::to_string(i));
        Assignment = {.SessionId = "forest-1", .MapId = mapId, .Capacity = 8, .ExpectedPlayers = users};
        Platform::Testing::Await(World, Session->ServerLoad(Assignment));
        Session->ServerBegin(Assignment);
        for (const std::string& user : users)
            Join(user);
    }

    SurvivorAgent& Join(const std::string& userId)
    {
        Players.push_back({.UserId = userId, .DisplayName = userId});
        Session->ServerPlayerJoined(Players.back());
        return *Session->Agents().back();
    }
    SurvivorAgent& Agent(size_t index = 0) { return *Session->Agents().at(index); }
    SurvivalRoom& Room() { return *Session->Room(); }
    SurvivalMission& Mission() { return Room().Sim; }
    std::shared_ptr<Legs> Walk(SurvivorAgent& agent, const Vec3& place)
    {
        auto legs = std::make_shared<Legs>(agent, Session->WalkableGround());
        legs->GoTo(place);
        agent.Motor()->SetInput(legs);
        return legs;
    }
    void Put(SurvivorAgent& agent, const Vec3& place, float facing = 0) { agent.Motor()->ServerTeleport(place, facing); }
    ZombieAgent& AddZombie(const Vec3& place)
    {
        if (!Room().Zombies->Add(place))
            throw std::runtime_error("There is no ground.");
        return *Session->Zombies().back();
    }

    void Frame()
    {
        constexpr double Step = 1.0 / 30;
        Clock::Skip(Step);
        World.Frame(Step);
    }
    void Pass(double seconds)
    {
        for (int i = static_cast<int>(seconds * 30 + 0.5); i > 0; --i)
            Frame();
    }
    bool Until(const std::function<bool()>& condition, double seconds)
    {
        for (int i = static_cast<int>(seconds * 30); i > 0 && !condition(); --i)
            Frame();
        return condition();
    }

    Zuvo::World World;
    NetManager& Net = World.Create("Network").Add<NetManager>();
    SurvivalRunner* Session = nullptr;
    SessionAssignment Assignment;
    std::deque<PlayerIdentity> Players;
    int Starts = 0;
    std::vector<GameOutcome> Outcomes;
};

}
