#pragma once

#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// Where rift rewards go: the altar takes three pets for a rift egg, the shop takes tokens, and the hill's shrine makes one pet
/// of light and shadow.
class RiftMarketFeature final : public RoomFeature
{
public:
    using RoomFeature::RoomFeature;

    ActionResult Offer(SimPlayer& p, int petA, int petB, int petC);
    ActionResult Buy(SimPlayer& p, BossItem item);
    ActionResult UseLuminous(SimPlayer& p, int slot);
    ActionResult UseCharm(SimPlayer& p);
    ActionResult FuseShrine(SimPlayer& p);
};

}
