#pragma once

#include <map>

#include "engine/net/NetVar.h"
#include "platform/net/GameRunner.h"
#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Games::Dash
{

using namespace Platform;

inline constexpr Vec3 StartingPlace{0.0f, 0.0f, 0.0f};
inline constexpr float Line = 6.0f;    ///< Metres ahead of the start.

/// Run ahead, and whoever is over the line has finished: the smallest whole game.
class DashRunner final : public GameRunner
{
public:
    NetVar<int> Over{*this, "Over"};    ///< Players beyond the line.

    std::string GameId() const override { return "parkour"; }
    void ServerBegin(const SessionAssignment& assignment) override { _gate = assignment.Gate(); }
    void ServerPlayerJoined(const PlayerIdentity& player) override;
    void ServerPlayerDisconnected(const PlayerIdentity&) override {}
    void ServerPlayerLeft(const PlayerIdentity& player) override;

    void Update() override;

private:
    Logic::LobbyGate _gate;
    std::map<std::string, PlayerOutcome> _results;    ///< By user, also of those who have left.
    double _startedAt = 0.0;
    bool _isOver = false;
};

}
