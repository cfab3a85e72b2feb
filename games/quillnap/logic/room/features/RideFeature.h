#pragma once

#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// Mounts: getting up, getting down, and falling off.
class RideFeature final : public RoomFeature
{
public:
    using RoomFeature::RoomFeature;

    /// Up or down. Pet id 0 is the first mount.
    ActionResult Mount(SimPlayer& p, bool up, int petId = 0);
    ActionResult Dismount(SimPlayer& p);
    void Unseat(SimPlayer& p, UnseatCause cause, bool lockout);
    /// Nobody rides in the boss's arena.
    void Tick();

private:
    ActionResult MountUp(SimPlayer& p, int petId);
};

}
