#pragma once

#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// Nests: what they lay, when they fill again, the rare egg, and the way back for eggs that did not make it home.
class NestFeature final : public RoomFeature
{
public:
    using RoomFeature::RoomFeature;

    void StartClock(double now) { NextRareAt = now + RareFirstSeconds; }
    void Lay(NestState& nest, bool night);
    void Refill();
    /// The room's rare egg, in some nest that players can reach.
    void TickRare();
    /// A player has taken the egg. The nest lays the next one after a while.
    void Rob(NestState& nest);
    void TakeBack(CarriedEgg egg);

    int RareNest = -1;    ///< where the room's rare egg lies
    double NextRareAt = 0.0;

private:
    static constexpr double RefillMinSeconds = 20.0, RefillMaxSeconds = 40.0;
    static constexpr double RareFirstSeconds = 150.0, RareEverySeconds = 300.0;

    SimRandom& RngOf(int biome);
    SimRandom& InfestRng(int biome);
    void PlaceRare();
    void PutIn(NestState& nest, const CarriedEgg& egg);
    NestState* NearestEmpty(const NestState& nest);

    SimRandom _valleyRng = Stream(1);    ///< eggs and refills of biomes 0 to 7
    SimRandom _rareRng = Stream(2);
    SimRandom _infestRng = Stream(5);    ///< parasites of biomes 0 to 7
    SimRandom _hillRng = Stream(9);
    SimRandom _forestRng = Stream(17);
    SimRandom _dimensionRng = Stream(21);
};

}
