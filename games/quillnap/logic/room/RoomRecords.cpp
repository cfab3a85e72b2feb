/*
 * Answers for a farm through its owner, with an empty id and treadmill 0 while nobody owns it.
 */
#include "games/quillnap/logic/room/RoomRecords.h"

#include "games/quillnap/logic/room/SimPlayer.h"

namespace Zuvo::Games::Quillnap::Logic
{

void PlotState::SetOwner(SimPlayer* owner)
{
    Owner = owner;
    LockedUntil = LockReadyAt = 0.0;
    Taken.fill(false);
}

const std::string& PlotState::OwnerUserId() const
{
    // Static because the function returns a reference.
    static const std::string nobody;
    return Owner ? Owner->UserId : nobody;
}

int PlotState::Treadmill() const { return Owner ? Owner->Farm.Treadmill : 0; }

}
