#pragma once

#include "games/quillnap/logic/events/DroneRaid.h"
#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// A drone raid: a warning, then a swarm that zaps whoever stands below and pays samples to whoever shoots it down. It gives
/// way to the great bloom and to rifts.
class RaidFeature final : public RoomFeature, public DroneRaid
{
public:
    explicit RaidFeature(EggSim& room);

    void StartClock(double now) { NextAt = now + RaidSchedule::WarningAt(0); }
    void Tick(float dt);
    void ShotDown(SimPlayer& p, Drone& drone);
    /// With its warning, or at once.
    bool DebugNow(bool warn);

    double NextAt = 0.0;    ///< when the next one is due

private:
    void Warn(double at);
    void Launch();
    void End();
    void Move(Drone& drone, float dt);
    void Zap(const Drone& drone);

    SimRandom _rng = Stream(12);
    std::vector<int> _peopleOpen, _othersOpen;
};

}
