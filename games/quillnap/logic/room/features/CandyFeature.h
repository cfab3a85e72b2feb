#pragma once

#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// Candy, the dimension's money, and what it buys: tickets and the giant pumpkin's eggs.
class CandyFeature final : public RoomFeature
{
public:
    using RoomFeature::RoomFeature;

    void Give(SimPlayer& p, int amount, CandySource source, int biome);
    ActionResult BuyTicket(SimPlayer& p);
    ActionResult BuyEgg(SimPlayer& p);

private:
    bool Has(const SimPlayer& p, int price, int item);

    SimRandom _rng = Stream(27);    ///< the giant pumpkin's eggs
};

}
