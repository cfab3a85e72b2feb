#pragma once

#include <vector>

#include "engine/net/NetVar.h"
#include "platform/net/session/WorldList.h"

namespace Zuvo::Games::Mystery
{

/// What is left of a frozen player until the next meeting: their figure in mid-stride, made of ice.
class MysteryStatue final : public NetComponent
{
public:
    /// Those in the game on this machine: on a client only those the player has found.
    static const std::vector<MysteryStatue*>& All() { return Platform::WorldList<MysteryStatue>::Here(); }

    NetVar<uint8_t> VictimSeat{*this, "VictimSeat"};

    void Spawned() override;
    void Despawned() override;

private:
    void BuildVisual();
};

}
