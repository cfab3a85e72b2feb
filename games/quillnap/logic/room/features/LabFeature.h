#pragma once

#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// Where samples go: the laboratory makes one egg of three, the shop sells boosters and experiments.
class LabFeature final : public RoomFeature
{
public:
    using RoomFeature::RoomFeature;

    ActionResult Offer(SimPlayer& p, int slotA, int slotB, int slotC);
    ActionResult Buy(SimPlayer& p, ExperimentItem item);
    ActionResult UseBooster(SimPlayer& p, BoosterKind kind);
    /// One an hour.
    bool Experiment001InStock() const;

private:
    SimRandom _rng = Stream(15);    ///< extinction eggs
    int64_t _soldHour = std::numeric_limits<int64_t>::min();
};

}
