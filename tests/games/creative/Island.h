#pragma once

#include <cstdlib>
#include <deque>
#include <memory>

#include <gtest/gtest.h>

#include "engine/net/NetManager.h"
#include "engine/world/HeldClock.h"
#include "engine/world/World.h"
#include "games/creative/session/CreativeAgent.h"
#include "games/creative/session/CreativeRunner.h"
#include "games/creative/session/PlotSpace.h"

namespace Zuvo::Games::Creative::Testing
{

using namespace Platform;

/// A building server whose builders have nobody at the other end, so that minutes pass in moments.
class Island
{
public:
    explicit Island(const std::string& mapId = "creative.island", int capacity = 4)
    {
        Net.ListenAddress = "127.0.0.1";
        Net.Port = 0;
        EXPECT_TRUE(Net.StartServer());
        Net.LoadScene("BuildIsland");
        Pass(0.1);
        Session = CreativeRunner::Instance();
        Session->Started.Always([this] { ++Starts; });
        Session->Finished.Always([this](const GameOutcome& outcome) { Outcomes.push_back(outcome); });
        Session->ServerBegin({.SessionId = "", .MapId = mapId, .Capacity = capacity});
    }

    CreativeAgent& Join(const std::string& userId, const std::string& name = "", const Platform::Logic::AvatarConfig& look = {})
    {
        Session->ServerPlayerJoined(
            Players.emplace_back(PlayerIdentity{.UserId = userId, .DisplayName = name.empty() ? userId : name, .Avatar = look}));
        return *NetPlayer::Find(userId)->Owner().Get<CreativeAgent>();
    }
    void Leave(const std::string& userId) { Session->ServerPlayerLeft({.UserId = userId}); }

    void Frame(double seconds = 1.0 / 30)
    {
        Clock::Skip(seconds);
        World.Frame(seconds);
    }
    void Pass(double seconds, double frame = 1.0 / 30)
    {
        for (int i = static_cast<int>(seconds / frame + 0.5); i > 0; --i)
            Frame(frame);
    }

    Zuvo::World World;
    NetManager& Net = World.Create("Network").Add<NetManager>();
    CreativeRunner* Session = nullptr;
    std::deque<PlayerIdentity> Players;
    int Starts = 0;
    std::vector<GameOutcome> Outcomes;

private:
    HeldClock _clock;    ///< Last: networks say goodbye in real time. Minutes are made of frames, however long these take here.
};

}
