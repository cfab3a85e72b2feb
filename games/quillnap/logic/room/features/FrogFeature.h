#pragma once

#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// The frog that eats parasites and gives chests with monster eggs for them.
class FrogFeature final : public RoomFeature
{
public:
    using RoomFeature::RoomFeature;

    ActionResult Feed(SimPlayer& p);
    ActionResult OpenChest(SimPlayer& p);
    /// Null while nobody is near.
    const SimPlayer* LooksAt() const;

private:
    SimRandom _rng = Stream(8);
};

}
