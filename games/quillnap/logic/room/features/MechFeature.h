#pragma once

#include "games/quillnap/logic/events/RiftFight.h"
#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// How the Mech fights: rockets at the fighters, and from the second phase on a beam that sweeps the arena.
class MechFeature final : public RoomFeature
{
public:
    explicit MechFeature(EggSim& room) : RoomFeature(room) { _barrage.reserve(ValleyLayout::PlotCount); }

    void Fight(const SimPlayer* quarry);
    /// Whether a winner gets a Divine pet on top.
    bool DropsDivine();

private:
    void Barrage(const SimPlayer* quarry);
    void RocketStrike(const Telegraph& rocket);
    void Beam(const SimPlayer* quarry);
    void BeamStrike(const Telegraph& beam, double from, double to);

    SimRandom _rng = Stream(13);
    std::vector<const SimPlayer*> _barrage;
};

}
