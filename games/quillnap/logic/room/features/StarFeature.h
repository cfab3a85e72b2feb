#pragma once

#include "games/quillnap/logic/events/ShootingStars.h"
#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// Four stars fall every night. They are picked up where they lie, and each turns a pet into a mount.
class StarFeature final : public RoomFeature
{
public:
    using RoomFeature::RoomFeature;

    void StartClock(double now) { NextAt = now + ShootingStars::NightStart(0); }
    void Tick();
    void PickUp();
    ActionResult Use(SimPlayer& p, int petId);
    bool DebugNow();

    std::vector<ShootingStar> All;
    int Cycle = -1;    ///< day of the last plan
    double NextAt = 0.0;    ///< when the next one is due

private:
    void Plan(double nightStart);
    void Tell();

    SimRandom _rng = Stream(19);
};

}
