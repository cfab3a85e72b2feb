#pragma once

#include "games/quillnap/logic/events/ButterflyBloom.h"
#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// Butterflies circle their spots for ninety seconds, at every fourth dawn, for those who own a net. The forest's shrine trades
/// them for essences that enchant a pet.
class ButterflyFeature final : public RoomFeature
{
public:
    using RoomFeature::RoomFeature;

    void StartClock(double now) { NextAt = now + ButterflyBloom::StartOf(0); }
    void Tick();
    ActionResult Catch(SimPlayer& p, int hint);
    ActionResult Trade(SimPlayer& p);
    ActionResult UseEssence(SimPlayer& p, int petId);
    bool On() const;
    int Left() const;
    Vec3 PositionOf(const Butterfly& b) const;
    bool DebugNow();

    std::vector<Butterfly> All;
    double From = 0.0;     ///< their flight's clock
    double Until = 0.0;    ///< 0 while there are none
    double NextAt = 0.0;    ///< when the next one is due

private:
    void Start(double at, int dawn);
    void End();
    Butterfly* Nearest(const SimPlayer& p, int hint);

    SimRandom _rng = Stream(18);
    int _caughtByBots = 0;    ///< in this bloom
};

}
