#pragma once

#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// The way into the forest and what lies there: wisps that lead fast players from spot to spot, the enchanted tree, and the
/// lute that puts guardians to sleep.
class ForestFeature final : public RoomFeature
{
public:
    using RoomFeature::RoomFeature;

    ActionResult PlayLute(SimPlayer& p);
    void PickUpLute();
    void StepWisps();
    void BloomTree(SimPlayer& p);

private:
    void FollowWisp(SimPlayer& p);
    template <SimEventKind News>
    void MoveWisp(SimPlayer& p, int stage, int& total);
};

}
