#pragma once

#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// The short sprint that everybody has, on foot or in the saddle.
class BoostFeature final : public RoomFeature
{
public:
    using RoomFeature::RoomFeature;

    /// Asked for at a time, which reaches the room later: a boost starts when it was asked for, within a quarter second.
    ActionResult Start(SimPlayer& p, double requestTime, double now);
    ActionResult Start(SimPlayer& p, double requestTime);
    bool End(SimPlayer& p);

private:
    static constexpr double BoostLead = 0.2;    ///< how far a request may be ahead of the room's last step

    struct Answer
    {
        ActionResult Result;
        double Start = 0.0;
    };
    Answer Refusal(const SimPlayer& p, double requestTime, double now) const;
};

}
