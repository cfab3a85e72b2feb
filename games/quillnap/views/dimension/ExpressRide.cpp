/*
 * Turns metres along the rails into places and turns in the world; seats build on the same two
 * functions as the train, so riders stay with their car.
 */
#include "games/quillnap/views/dimension/ExpressRide.h"

#include "games/quillnap/art/DimensionModels.h"
#include "games/quillnap/logic/events/PhantomExpress.h"

namespace Zuvo::Games::Quillnap
{

using namespace Logic;

Vec3 ExpressRide::PointAt(float metres)
{
    const float on = std::clamp(metres, 0.0f, ExpressTrack::Length);
    // Five metres past the end gives the end point plus five along its direction; on the rails the
    // second term is 0.
    return ExpressTrack::PointAt(on) + ExpressTrack::DirectionAt(on) * (metres - on);
}

Quat ExpressRide::TurnAt(float metres, float half)
{
    const Vec3 way = PointAt(metres + half) - PointAt(metres - half);
    // `LookRotation` aims +z along the way, and the quarter turn brings +x there instead.
    return LookRotation({way.x, 0, way.z}) * Euler(0, -90, 0);
}

ExpressRide::Place ExpressRide::SeatAt(int seat, double elapsed)
{
    const float metres = TrainSchedule::TrackAt(elapsed);
    Vec3 ahead = TurnAt(metres, DimensionModels::CarHalfLength) * Right;
    // Homeward, riders face the other way, and their sideways offset turns with them.
    if (TrainSchedule::Homeward(elapsed))
        ahead = -ahead;
    const auto [side, along] = TrainRules::SeatOffset(seat);
    return {PointAt(metres) + Vec3(ahead.z, 0, -ahead.x) * side + ahead * (along * DimensionModels::SeatSquash), LookRotation(ahead)};
}

}
