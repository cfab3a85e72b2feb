#pragma once

#include <array>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "games/quillnap/logic/economy/Economy.h"
#include "games/quillnap/logic/economy/Shops.h"
#include "games/quillnap/logic/map/ValleyLayout.h"
#include "games/quillnap/logic/room/HandRules.h"
#include "games/quillnap/logic/room/RoomState.h"
#include "platform/logic/Flat.h"
#include "platform/logic/SimRandom.h"

namespace Zuvo::Games::Quillnap::Logic
{

namespace Flat = Platform::Logic::Flat;
using Platform::Logic::SimRandom;

class EggSim;

/// One feature of a room. It owns what it remembers and its chance, and reaches everything else through the room.
class RoomFeature
{
public:
    explicit RoomFeature(EggSim& room);
    RoomFeature(const RoomFeature&) = delete;
    RoomFeature& operator=(const RoomFeature&) = delete;

protected:
    static constexpr float ReachSlack = HandRules::ReachSlack;
    static constexpr float CrystalSweepMax = 8.0f;    ///< a longer step picks nothing up on its way
    static constexpr float FastSweepMax = 20.0f;      ///< the same for a boosted one

    /// One stream for each purpose: a new draw in one never shifts another. The number belongs to the stream for ever; 4 and 22
    /// place the guardians, 16 is not used.
    SimRandom Stream(uint64_t number) const;

    static bool InReach(const Vec3& a, const Vec3& b, float reach) { return Flat::DistanceXZ(a, b) <= reach + ReachSlack; }
    /// Where a player's last step began, unless it was a jump of more than max metres.
    Vec3 SweptFrom(const SimPlayer& p, float max) const;
    /// How long a step may be to pick things up on its way: a boosted player makes longer ones.
    float SweepFor(const SimPlayer& p, float normal) const;
    /// One more of something in the farm's store, unless the farm can't hold it.
    static bool TakeOne(int& counter);

    EggSim& Room;
    const ValleyLayout& Layout;
};

}
