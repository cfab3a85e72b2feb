#pragma once

#include "base/Math.h"

/// How the phantom express lies on its rails, for the train and for whoever sits in it.
namespace Zuvo::Games::Quillnap::ExpressRide
{

struct Place
{
    Vec3 At;
    Quat Turn;
};

/// This many metres along the rails; they go straight on beyond both ends.
Vec3 PointAt(float metres);
/// The turn of a body whose ends are `half` metres away: its +x points along the rails, also in a bend.
Quat TurnAt(float metres, float half);
/// Where a rider is seen, `elapsed` seconds into the train's timetable.
Place SeatAt(int seat, double elapsed);

}
