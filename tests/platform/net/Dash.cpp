#include "platform/net/Dash.h"

#include <algorithm>

#include "engine/physics/Collider.h"
#include "engine/world/World.h"
#include "platform/logic/GameIds.h"
#include "platform/net/GameModule.h"

namespace Zuvo::Games::Dash
{

namespace
{

const bool Registered = GameModuleRegistry::Register({
                            .GameId = "parkour",
                            .ProtocolVersion = Logic::ProtocolVersions::Parkour,
                            .SceneName = "Dash",
                            .MinPlayers = 1,
                            .MaxPlayers = 8,
                            .LateJoinPolicy = LateJoin::Open,
                            .ReconnectSeconds = 12.0f,
                            .InputActions = {"Move", "Look", "Jump", "Sprint"},
                        }) &&
                        Scenes::Register("Dash",
                                         [](World& world)
{
    world.Create("Ground").Add<BoxCollider>(Vec3(200.0f, 1.0f, 200.0f), Vec3(0.0f, -0.5f, 0.0f));
    Object& runner = world.Create("Runner");
    runner.Add<NetObject>();
    runner.Add<DashRunner>();
}) && Scenes::Register("Home", [](World& world) { world.Create("Home"); }) &&
                        Templates::Register("Dash/Player", [](Object& player) { NetPlayer::Build(player); });
}

void DashRunner::ServerPlayerJoined(const PlayerIdentity& player)
{
    // Dropped before, and here again
    if (NetPlayer* back = NetPlayer::Find(player.UserId))
        return back->Net().ChangeOwnership(player.ClientId);
    Object* made = Templates::Create(InWorld(), "Dash/Player", StartingPlace);
    made->Get<NetPlayer>()->ServerInit(player);
    made->Get<NetObject>()->Spawn(player.ClientId);
    _results[player.UserId].UserId = player.UserId;
}

void DashRunner::ServerPlayerLeft(const PlayerIdentity& player)
{
    if (NetPlayer* gone = NetPlayer::Find(player.UserId))
        gone->Net().Despawn();
}

void DashRunner::Update()
{
    if (!IsSpawned() || !IsServer() || _isOver || _results.empty())
        return;
    if (_startedAt == 0.0)
    {
        const auto isHere = [](const std::string& userId) { return NetPlayer::Find(userId) != nullptr; };
        if (_gate.Missing(isHere, ServerTime()) > 0)
            return;
        _startedAt = ServerTime();
        MarkStarted();
    }

    const auto duration = static_cast<float>(ServerTime() - _startedAt);
    for (const NetPlayer* player : NetPlayer::All())
    {
        PlayerOutcome& result = _results[player->UserIdString()];
        result.ActiveSeconds = duration;
        result.Completed |= player->Owner().Position().z > Line;
    }
    Over = static_cast<int>(std::ranges::count_if(_results, [](const auto& result) { return result.second.Completed; }));

    // It ends when nobody runs any more.
    if (!NetPlayer::All().empty())
        return;
    _isOver = true;
    GameOutcome outcome{"completed", duration, {}};
    for (const auto& [userId, result] : _results)
        outcome.Players.push_back(result);
    Finish(outcome);
}

}
