#pragma once

#include "engine/net/NetCall.h"
#include "engine/net/NetVar.h"
#include "games/parkour/logic/race/RaceTypes.h"
#include "platform/net/player/PlayerComponent.h"

namespace Zuvo::Games::Parkour
{

using namespace Logic;

/// What makes a player a runner: how they move, and how far the referee has seen them come.
class RunnerAgent final : public Platform::PlayerComponent
{
public:
    /// The agent of the player at this device, or none.
    static RunnerAgent* Local() { return OfLocalPlayer<RunnerAgent>(); }

    NetVar<int> RunnerIndex{*this, "RunnerIndex"};    ///< Nobody else in the session has it.
    /// What the referee has seen of this runner.
    ClientCall<RunnerEventKind, int> NotifyRpc{*this, "NotifyRpc", &RunnerAgent::OnNotify, {.Id = 3669714811}};

    /// The last one passed or skipped. Only the server and the runner's own client know.
    int Checkpoint() const { return _checkpoint; }
    /// On the server.
    void Notify(RunnerEventKind kind, int checkpoint);

    void Spawned() override;
    void LateUpdate() override;

private:
    void OnNotify(RunnerEventKind kind, int checkpoint);
    void Remember(RunnerEventKind kind, int checkpoint);

    Subscription _stepped;
    int _checkpoint = 0;
    Vec3 _carried{0.0f};    ///< How far this figure is shown from where it is: see LateUpdate.
};

}
