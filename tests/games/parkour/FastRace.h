#pragma once

#include <deque>

#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/net/NetManager.h"
#include "engine/world/World.h"
#include "games/parkour/BotInput.h"
#include "games/parkour/bot/ParkourBotPilot.h"
#include "games/parkour/session/ParkourRunner.h"
#include "games/parkour/session/RunnerAgent.h"
#include "platform/Await.h"
#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Games::Parkour::Testing
{

/// A game server whose runners have nobody at the other end, so that minutes pass in moments.
class FastRace
{
public:
    /// All users are expected; `present` of them are there already.
    FastRace(std::string mapId, std::vector<std::string> userIds, size_t present = 8)
        : _own(std::make_unique<Zuvo::World>()), World(*_own)
    {
        Begin({.MapId = std::move(mapId), .Capacity = 8, .ExpectedPlayers = std::move(userIds)}, nullptr, present);
    }
    /// On a course of the test's own.
    FastRace(Course course, std::vector<std::string> userIds, size_t present = 8) : _own(std::make_unique<Zuvo::World>()), World(*_own)
    {
        Begin({.Capacity = 8, .ExpectedPlayers = std::move(userIds)}, std::move(course), present);
    }
    /// In a world of the test's own.
    FastRace(Zuvo::World& world, std::string mapId, std::vector<std::string> userIds) : World(world)
    {
        Begin({.MapId = std::move(mapId), .Capacity = 8, .ExpectedPlayers = std::move(userIds)});
    }
    FastRace(Zuvo::World& world, Course course, std::vector<std::string> userIds) : World(world)
    {
        Begin({.Capacity = 8, .ExpectedPlayers = std::move(userIds)}, std::move(course));
    }

    void Join(const std::string& userId, uint64_t client = 0)
    {
        const std::optional<std::string> hats[] = {"beanie", {}, "cap", "witch"};
        const int n = static_cast<int>(Players.size());
        Platform::PlayerIdentity& player =
            Players.emplace_back(Platform::PlayerIdentity{.UserId = userId, .DisplayName = userId, .ClientId = client});
        player.Avatar = {.Skin = n % 4, .Hair = n % 2 == 0 ? "short" : "bun", .HairColor = n % 5, .TopColor = 4 + 3 * n, .BottomColor = 2 + n,
                         .Hat = hats[n % 4]};
        Session->ServerPlayerJoined(player);
    }
    RunnerAgent& Agent(std::string_view userId) { return *Platform::NetPlayer::Find(userId)->Owner().Get<RunnerAgent>(); }

    /// From now on everybody plays by the game's own pilot.
    void UseBots()
    {
        for (const Platform::PlayerIdentity& player : Players)
        {
            _bots.push_back({std::make_unique<ParkourBotPilot>(*Session, Agent(player.UserId)), std::make_shared<BotInput>()});
            Agent(player.UserId).Motor()->SetInput(_bots.back().Input);
        }
    }

    /// Before somebody leaves: their pilot would go on without them.
    void StopBots() { _bots.clear(); }

    void Frame()
    {
        constexpr double Step = 1.0 / 60;
        for (const Bot& bot : _bots)
            bot.Input->Think(*bot.Pilot, static_cast<float>(Step));
        Clock::Skip(Step);
        World.Frame(Step);
    }
    void Pass(double seconds)
    {
        for (int i = static_cast<int>(seconds * 60 + 0.5); i > 0; --i)
            Frame();
    }
    bool Until(const std::function<bool()>& condition, double seconds)
    {
        for (int i = static_cast<int>(seconds * 60); i > 0 && !condition(); --i)
            Frame();
        return condition();
    }

private:
    void Begin(const Platform::SessionAssignment& assignment, Course course = nullptr, size_t present = 8)
    {
        Net.ListenAddress = "127.0.0.1";
        Net.Port = 0;
        EXPECT_TRUE(Net.StartServer());
        Net.LoadScene("ParkourMap");
        Pass(0.1);
        Session = ParkourRunner::Instance();
        Session->Started.Always([this] { ++Starts; });
        Session->Finished.Always([this](const Platform::GameOutcome& outcome) { Outcomes.push_back(outcome); });
        if (course)
            Session->UseLayout(std::move(course));
        else
            Platform::Testing::Await(World, Session->ServerLoad(assignment));
        Session->ServerBegin(assignment);
        for (size_t i = 0; i < std::min(present, assignment.ExpectedPlayers.size()); ++i)
            Join(assignment.ExpectedPlayers[i]);
    }

    struct Bot
    {
        std::unique_ptr<ParkourBotPilot> Pilot;
        std::shared_ptr<BotInput> Input;
    };

    std::vector<Bot> _bots;
    std::unique_ptr<Zuvo::World> _own;

public:
    Zuvo::World& World;
    NetManager& Net = World.Create("Network").Add<NetManager>();
    ParkourRunner* Session = nullptr;
    std::deque<Platform::PlayerIdentity> Players;
    int Starts = 0;
    std::vector<Platform::GameOutcome> Outcomes;
};

/// A runner's own machine, over whatever network there is, with the game's own pilot at the controls.
class RemoteRunner
{
public:
    RemoteRunner(uint16_t port, const NetConditions& network)
    {
        Net.Port = port;
        Net.Conditions = network;
        EXPECT_TRUE(Net.StartClient());
    }

    void Frame(double seconds)
    {
        World.Frame(seconds);
        ParkourRunner* const session = ParkourRunner::Instance();
        if (!Me)
            World.ForEach<RunnerAgent>([this](RunnerAgent& agent) { Me = agent.IsOwner() ? Ref(agent) : Me; });
        if (!Me || !session || !session->WorldReady())
            return;
        if (!_pilot)
            _pilot.emplace(*session, Me);
        Me->Motor()->SetInput(_hands);
        _hands->Think(*_pilot, static_cast<float>(seconds));
    }

    Zuvo::World World;
    NetManager& Net = World.Create("Network").Add<NetManager>();
    Ref<RunnerAgent> Me;    ///< None until the runner has come.

private:
    std::optional<ParkourBotPilot> _pilot;
    const std::shared_ptr<BotInput> _hands = std::make_shared<BotInput>();
};

}
