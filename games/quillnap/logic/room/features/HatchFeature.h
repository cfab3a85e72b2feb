#pragma once

#include "games/quillnap/logic/economy/EggRolls.h"
#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// Eggs become pets: which size, which mutation, and what the album pays for a new species.
class HatchFeature final : public RoomFeature
{
public:
    using RoomFeature::RoomFeature;

    ActionResult Hatch(SimPlayer& p, int slot);
    static std::optional<double> Discover(FarmState& farm, const PetRecord& pet);

private:
    HatchRoll Roll(const EggRecord& egg, bool sakura, double luck);

    SimRandom _rng = Stream(3);            ///< size and ordinary mutation
    SimRandom _specialRng = Stream(7);     ///< special mutations
    SimRandom _extinctRng = Stream(14);    ///< skeletal hatches
    SimRandom _spectralRng = Stream(25);
    SimRandom _zombieRng = Stream(26);
};

}
