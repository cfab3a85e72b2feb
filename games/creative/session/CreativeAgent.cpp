/*
 * Carries a builder's requests to the room on the server and the answers back to the player's
 * device. Each request handler looks up the room, lets it decide and sends its result through
 * ResultRpc; OnResult then notes it and tells the listeners. Spawning also enters the agent in the
 * world list and sets how it moves.
 */
#include "games/creative/session/CreativeAgent.h"

#include <algorithm>

#include "games/creative/session/CreativeRunner.h"
#include "games/creative/session/server/CreativeRoom.h"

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
    // With the gravity below this lifts the player by 7.4² / (2 × 20), about 1.37, so change the
    // two together.
    float JumpVelocity() override { return 7.4f; }    // onto a block
    float Gravity() override { return -20.0f; }
};

/// On the server, once the session has begun.
CreativeRoom* ServerRoom()
{
    // Without a runner there is no room, and the handlers below then drop the request without an
    // answer.
    const CreativeRunner* runner = CreativeRunner::Instance();
    return runner ? runner->Room() : nullptr;
}

}

void CreativeAgent::Spawned()
{
    WorldList<CreativeAgent>::Add(*this);
    _motor->SetRules(std::make_shared<BuilderMotorRules>());
}

void CreativeAgent::Despawned()
{
    WorldList<CreativeAgent>::Remove(*this);
}

// The player's wishes, on the server

void CreativeAgent::OnPlace(uint8_t x, uint8_t y, uint8_t z, uint8_t kind, uint8_t rot)
{
    if (CreativeRoom* room = ServerRoom())
        ResultRpc.ToOwner(room->Place(*this, {x, y, z}, kind, rot));
}

void CreativeAgent::OnRemove(int blockId)
{
    if (CreativeRoom* room = ServerRoom())
        ResultRpc.ToOwner(room->Remove(*this, blockId));
}

void CreativeAgent::OnRotate(int blockId, uint8_t rot)
{
    if (CreativeRoom* room = ServerRoom())
        ResultRpc.ToOwner(room->Rotate(*this, blockId, rot));
}

void CreativeAgent::OnUndo()
{
    if (CreativeRoom* room = ServerRoom())
        ResultRpc.ToOwner(room->Undo(*this));
}

void CreativeAgent::OnRedo()
{
    if (CreativeRoom* room = ServerRoom())
        ResultRpc.ToOwner(room->Redo(*this));
}

void CreativeAgent::OnEditorsChanged()
{
    if (CreativeRoom* room = ServerRoom())
        room->EditorsChanged(*this);
}

// On the player's own device

void CreativeAgent::OnResult(BuildResult result)
{
    // The fields are set before the event is raised, so listeners already see the new result and
    // counts.
    LastResult = result;
    ++ResultCount;
    // The 16 counters match Ok to BadRequest, 0 to 15. A higher value still raises ResultCount and
    // the event, but has no counter.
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
