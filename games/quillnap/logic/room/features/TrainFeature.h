#pragma once

#include "games/quillnap/logic/events/PhantomExpress.h"
#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// The ghost train between the dimension's station and the hollow. It runs by the clock alone; players board while it stands,
/// and get off at each arrival.
class TrainFeature final : public RoomFeature, public PhantomExpress
{
public:
    using RoomFeature::RoomFeature;

    ActionResult Board(SimPlayer& p, bool on);
    void Leave(SimPlayer& p);
    void Tick();
    double Origin() const;
    double Elapsed() const;
    /// Brings the train and the asker together; not while others would miss it.
    ActionResult DebugNow(SimPlayer& asker);

    double Shift = 0.0;    ///< its timetable against the room's clock

private:
    void PassBoundary(int i);
    void Free(int seat);
    void SetDown(SimPlayer& p, int station, bool refund);
    int SetDownAll(int station);
    bool OtherPeopleHere(std::string_view userId) const;
};

}
