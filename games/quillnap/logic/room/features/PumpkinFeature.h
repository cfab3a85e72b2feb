#pragma once

#include "games/quillnap/logic/events/PumpkinCollection.h"
#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// Harmless pumpkins to collect in the dimension for ninety seconds, every ten minutes.
class PumpkinFeature final : public RoomFeature
{
public:
    using RoomFeature::RoomFeature;

    void StartClock(double now) { NextAt = now + PumpkinCollection::StartOf(0); }
    void Tick();
    void PickUp();
    bool On() const;
    int Left() const;
    int TakenCount(std::string_view userId) const;
    bool DebugNow();

    std::vector<Pumpkin> All;
    double Until = 0.0;    ///< 0 while none lie about
    double NextAt = 0.0;    ///< when the next one is due

private:
    void Start(double at, int number);
    void End();

    SimRandom _rng = Stream(24);
    int _round = -1;
    int _takenByBots = 0;    ///< in this collection
};

}
