#pragma once

#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// The farm as a business: who stands in the pen, what is sold, fused and bought, and starting over.
class FarmFeature final : public RoomFeature
{
public:
    using RoomFeature::RoomFeature;

    ActionResult Equip(SimPlayer& p, int petId, bool on);
    ActionResult EquipBest(SimPlayer& p);
    ActionResult Sell(SimPlayer& p, int petId);
    ActionResult Fuse(SimPlayer& p, int petId);
    ActionResult Buy(SimPlayer& p, BuyItem item);
    ActionResult Rebirth(SimPlayer& p);

    static void FillPen(FarmState& farm);
    static void RemovePet(FarmState& farm, int id);
    static int Poorer(int biomeA, int biomeB);

private:
    ActionResult BuySakura(SimPlayer& p);
};

}
