/*
 * Carries a player's building requests to the runner on the server and the answers back to the
 * player's own device. Each request handler passes on the agent itself, so the runner knows who
 * asks; without a runner the request is dropped. Answers go through `ServerResult` to `OnResult`,
 * which keeps the last one, counts them and raises an event.
 */
#include "games/creative/CreativeAgent.h"

#include <algorithm>

#include "engine/world/World.h"
#include "games/creative/CreativeRunner.h"
#include "games/creative/controls/CreativeLocalControls.h"

namespace Zuvo::Games::Creative
{

using namespace Platform;

namespace
{

class BuilderMotorRules final : public IMotorRules
{
public:
    float MoveSpeed(bool wantsSprint) override { return wantsSprint ? 6.5f : 4.4f; }
    bool CanJump() override { return true; }
    // With the gravity below, the peak is 7.4 * 7.4 / (2 * 20), about 1.37 units up. Changing
    // either number changes what can be climbed.
    float JumpVelocity() override { return 7.4f; }    // onto a block
    float Gravity() override { return -20.0f; }
};

}

CreativeAgent* CreativeAgent::Local()
{
    const NetPlayer* player = NetPlayer::Local();
    return player ? player->Owner().Get<CreativeAgent>() : nullptr;
}

void CreativeAgent::Created()
{
    _motor = Owner().Get<PredictedMotor>();
    _player = Owner().Get<NetPlayer>();
}

void CreativeAgent::Spawned()
{
    // Keeps the agent in the list once, even if it spawns again without having left.
    if (std::ranges::find(_all, this) == _all.end())
        _all.push_back(this);
    _motor->SetRules(std::make_shared<BuilderMotorRules>());
    // Covers an agent that already belongs to this client when it spawns.
    if (IsClient() && IsOwner())
        GainedOwnership();
}

void CreativeAgent::GainedOwnership()
{
    if (auto* controls = Owner().Get<CreativeLocalControls>())
        controls->Activate(*this);
}

void CreativeAgent::Despawned()
{
    std::erase(_all, this);
}

// On the server

void CreativeAgent::OnPlace(uint8_t x, uint8_t y, uint8_t z, uint8_t kind, uint8_t rot)
{
    if (CreativeRunner* runner = CreativeRunner::Instance())
        runner->ServerPlace(*this, {x, y, z}, kind, rot);
}

void CreativeAgent::OnRemove(int blockId)
{
    if (CreativeRunner* runner = CreativeRunner::Instance())
        runner->ServerRemove(*this, blockId);
}

void CreativeAgent::OnRotate(int blockId, uint8_t rot)
{
    if (CreativeRunner* runner = CreativeRunner::Instance())
        runner->ServerRotate(*this, blockId, rot);
}

void CreativeAgent::OnUndo()
{
    if (CreativeRunner* runner = CreativeRunner::Instance())
        runner->ServerUndo(*this);
}

void CreativeAgent::OnRedo()
{
    if (CreativeRunner* runner = CreativeRunner::Instance())
        runner->ServerRedo(*this);
}

void CreativeAgent::OnEditorsChanged()
{
    if (CreativeRunner* runner = CreativeRunner::Instance())
        runner->ServerRefreshEditors(*this);
}

void CreativeAgent::ServerResult(BuildResult result)
{
    // An answer for an agent that has left is dropped.
    if (IsSpawned())
        ResultRpc.ToOwner(result);
}

// On the player's own device

void CreativeAgent::OnResult(BuildResult result)
{
    LastResult = result;
    ++ResultCount;
    // A value beyond the table is left out of the counts by kind, but still adds to `ResultCount`
    // and reaches the listeners.
    if (const auto index = static_cast<size_t>(result); index < _results.size())
        ++_results[index];
    ResultReceived.Raise(result);
}

int CreativeAgent::CountOf(BuildResult result) const
{
    const auto index = static_cast<size_t>(result);
    return index < _results.size() ? _results[index] : 0;
}

}
