#pragma once

#include <array>
#include <vector>

#include "base/Allowance.h"
#include "engine/net/NetCall.h"
#include "engine/net/NetVar.h"
#include "games/creative/session/BuildResult.h"
#include "platform/net/player/PlayerComponent.h"
#include "platform/net/session/WorldList.h"

namespace Zuvo::Games::Creative
{

/// What makes a player a builder: their requests, each answered once, and how they move.
class CreativeAgent final : public Platform::PlayerComponent
{
public:
    /// Every builder in the game, in the order of their spawn.
    static const std::vector<CreativeAgent*>& All() { return Platform::WorldList<CreativeAgent>::Here(); }
    /// The agent of the player at this device, or none.
    static CreativeAgent* Local() { return OfLocalPlayer<CreativeAgent>(); }

    /// Blocks placed in this session. What they undo still counts.
    NetVar<int> Placed{*this, "Placed"};

    // The player's wishes
    /// Cell, kind and rotation.
    ServerCall<uint8_t, uint8_t, uint8_t, uint8_t, uint8_t> PlaceRpc{*this, "PlaceRpc", &CreativeAgent::OnPlace};
    ServerCall<int> RemoveRpc{*this, "RemoveRpc", &CreativeAgent::OnRemove};
    ServerCall<int, uint8_t> RotateRpc{*this, "RotateRpc", &CreativeAgent::OnRotate};
    ServerCall<> UndoRpc{*this, "UndoRpc", &CreativeAgent::OnUndo};
    ServerCall<> RedoRpc{*this, "RedoRpc", &CreativeAgent::OnRedo};
    /// The owner has changed who may build. No answer.
    ServerCall<> EditorsChangedRpc{*this, "EditorsChangedRpc", &CreativeAgent::OnEditorsChanged};

    ClientCall<BuildResult> ResultRpc{*this, "ResultRpc", &CreativeAgent::OnResult};

    Allowance Requests{8.0, 6.0};    ///< On the server.

    // On the player's own device
    Event<BuildResult> ResultReceived;
    BuildResult LastResult = BuildResult::Ok;
    int ResultCount = 0;
    int CountOf(BuildResult result) const;

    void Spawned() override;
    void Despawned() override;

private:
    void OnPlace(uint8_t x, uint8_t y, uint8_t z, uint8_t kind, uint8_t rot);
    void OnRemove(int blockId);
    void OnRotate(int blockId, uint8_t rot);
    void OnUndo();
    void OnRedo();
    void OnEditorsChanged();
    void OnResult(BuildResult result);

    std::array<int, 16> _results{};    ///< How often each came.
};

}
