#pragma once

#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// The five memories of the lost dog, and the egg for whoever has found them all.
class MemoryFeature final : public RoomFeature
{
public:
    using RoomFeature::RoomFeature;

    void Tick();
    void GiveEgg(SimPlayer& p);
};

}
