#pragma once

#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// The way to the blaster: two lost parts in the valley, three parts of drones, and the vault at the lake that they open. With
/// the blaster, three crates can be shot open for one more pet.
class VaultFeature final : public RoomFeature
{
public:
    using RoomFeature::RoomFeature;

    ActionResult Open(SimPlayer& p);
    /// The first reason against it, or Ok. A player who asks from afar is only on the way there.
    ActionResult MayOpen(const SimPlayer& p, double now, bool fromAfar) const;
    void OpenCrate(SimPlayer& p, int crate);
    /// Players who walk over lost parts pick them up.
    void Tick();
};

}
