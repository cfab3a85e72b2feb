#pragma once

#include <deque>
#include <string>

#include <gtest/gtest.h>

#include "engine/net/NetManager.h"
#include "engine/world/World.h"
#include "platform/net/GameRunner.h"
#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Games::Social::Testing
{

/// The server of a social space whose players have nobody at the other end, so that minutes pass in moments.
class QuietServer : public ::testing::Test
{
protected:
    explicit QuietServer(const std::string& scene)
    {
        _net.ListenAddress = "127.0.0.1";
        _net.Port = 0;
        EXPECT_TRUE(_net.StartServer());
        _net.LoadScene(scene);
        Pass(0.1);
    }

    template <typename Agent>
    Agent& JoinAs(const char* userId, const char* partyId = "")
    {
        Platform::GameRunner::Active()->ServerPlayerJoined(
            _players.emplace_back(Platform::PlayerIdentity{.UserId = userId, .DisplayName = userId, .PartyId = partyId}));
        return *Platform::NetPlayer::Find(userId)->Owner().Get<Agent>();
    }
    void Leave(const char* userId) { Platform::GameRunner::Active()->ServerPlayerLeft({.UserId = userId}); }

    void Pass(double seconds)
    {
        for (int i = static_cast<int>(seconds * 30 + 0.5); i > 0; --i)
        {
            Clock::Skip(1.0 / 30);
            World.Frame(1.0 / 30);
        }
    }

    Zuvo::World World;

private:
    NetManager& _net = World.Create("Network").Add<NetManager>();
    std::deque<Platform::PlayerIdentity> _players;
};

}
