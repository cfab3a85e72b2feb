/*
 * Helpers that features share: drawing chance, judging a player's last step and counting up
 * stores.
 */
#include "games/quillnap/logic/room/RoomFeature.h"

#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

RoomFeature::RoomFeature(EggSim& room) : Room(room), Layout(room.Layout) {}

SimRandom RoomFeature::Stream(uint64_t number) const { return Room.Stream(number); }

Vec3 RoomFeature::SweptFrom(const SimPlayer& p, float max) const
{
    const Trail::Entry* before = p.Trail.Past(1);
    // Without an earlier entry, after a change of space or after too long a step, the sweep
    // shrinks to the current position.
    const bool walked =
        before && Spaces::Of(before->Position) == p.Space() && Flat::DistanceXZ(before->Position, p.Position) <= max;
    return walked ? before->Position : p.Position;
}

float RoomFeature::SweepFor(const SimPlayer& p, float normal) const
{
    // The longer step stays allowed for one second after the boost.
    return p.BoostUntil > 0.0 && Room.Now < p.BoostUntil + 1.0 ? std::max(normal, FastSweepMax) : normal;
}

bool RoomFeature::TakeOne(int& counter)
{
    if (counter >= FarmRules::MaxItems)
        return false;
    ++counter;
    return true;
}

}
