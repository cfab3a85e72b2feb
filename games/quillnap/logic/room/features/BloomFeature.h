#pragma once

#include "games/quillnap/logic/events/GreatBloom.h"
#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// The great bloom: crystals lie about for ninety seconds, every ten minutes. They buy the sakura incubator.
class BloomFeature final : public RoomFeature
{
public:
    using RoomFeature::RoomFeature;

    void StartClock(double now) { NextAt = now + GreatBloom::StartOf(0); }
    void Tick();
    void PickUp();
    bool On() const;
    int Left() const;

    std::vector<Crystal> Crystals;
    double Until = 0.0;    ///< 0 while there is none
    double NextAt = 0.0;    ///< when the next one is due

private:
    void Start(double at);
    void End();

    SimRandom _rng = Stream(6);
};

}
