#pragma once

#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// What protects eggs: locks on farms, traps in the valley, and the guardians' questions to the room.
class GuardFeature final : public RoomFeature
{
public:
    explicit GuardFeature(EggSim& room) : RoomFeature(room) { Traps.reserve(ValleyLayout::PlotCount * Economy::MaxTrapsOut); }

    ActionResult Lock(SimPlayer& p);
    ActionResult PlaceTrap(SimPlayer& p);
    void Tick(float dt);

    // What guardians ask and do
    bool LockedAgainst(int plot, const SimPlayer& p) const;
    SimPlayer* QuarryOf(const GuardianBrain& guardian);
    /// The first trap that a step from one place to another touches, or -1.
    int TrapBetween(const Vec3& from, const Vec3& to) const;
    void SpringTrap(GuardianBrain& guardian, int trap);
    void Catch(GuardianBrain& guardian, SimPlayer& p);
    void ChaseOver(const GuardianBrain& guardian);

    std::vector<Trap> Traps;
};

}
