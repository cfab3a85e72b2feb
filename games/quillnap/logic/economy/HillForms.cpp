/*
 * Works out the hill's form for a night and the odds of the hill's and the dimension's nests.
 * InForce turns elapsed time into a night number, and that with the room's seed into a form,
 * storing nothing. The nest functions build a weight table for the form and time of day, then pick
 * a slot from it or give a slot's share.
 */
#include "games/quillnap/logic/economy/HillForms.h"

#include <algorithm>
#include <array>

#include "games/quillnap/logic/economy/EggRolls.h"
#include "games/quillnap/logic/economy/WeightedPick.h"
#include "games/quillnap/logic/events/EggClock.h"
#include "games/quillnap/logic/events/RoomDice.h"

namespace Zuvo::Games::Quillnap::Logic
{

HillForm HillForms::FromRoll(double u)
{
    // The bounds are 0.475 and 0.95, so 0.3 gives Light, 0.6 Shadow and 0.97 Merged.
    return u < LightChance ? HillForm::Light : u < LightChance + ShadowChance ? HillForm::Shadow : HillForm::Merged;
}

HillForm HillForms::ForNight(uint64_t seed, int night)
{
    constexpr uint64_t Key = 0x48696C6C466F726D;
    // Dropping 11 of 64 bits leaves 53, which a double holds exactly; scaled by 2^-53 they give a
    // roll from 0 up to, but not including, 1.
    return FromRoll(static_cast<double>(RoomDice(seed, Key, night) >> 11) * 0x1p-53);
}

int HillForms::NightAt(double elapsed)
{
    // From dusk in cycle 2 the answer is 3, and it stays 3 in cycle 3 until dusk comes again.
    return EggClock::Cycle(elapsed) + (EggClock::Into(elapsed) >= EggClock::DaySeconds - EggClock::DuskSeconds ? 1 : 0);
}

HillForm HillForms::InForce(uint64_t seed, double elapsed)
{
    const int night = NightAt(elapsed);
    return night < 1 ? HillForm::Light : ForNight(seed, night);
}

namespace
{

std::array<double, SpeciesCatalog::HillSlots> HillWeights(HillForm form, bool night)
{
    std::array<double, SpeciesCatalog::HillSlots> weights;
    for (int slot = 0; slot < SpeciesCatalog::HillSlots; ++slot)
        weights[slot] = HillNests::Weight(slot, form, night);
    return weights;
}

std::array<double, SpeciesCatalog::PerDimensionBiome> DimensionWeights(bool night)
{
    std::array<double, SpeciesCatalog::PerDimensionBiome> weights;
    for (int slot = 0; slot < SpeciesCatalog::PerDimensionBiome; ++slot)
        weights[slot] = DimensionNests::Weight(slot, night);
    return weights;
}

}

double HillNests::Weight(int slot, HillForm form, bool night)
{
    const bool shadow = slot >= SpeciesCatalog::PerBiome;
    // Slots of the side that is not out weigh nothing, so the table keeps its full length in every
    // form.
    if (slot < 0 || slot >= SpeciesCatalog::HillSlots || (form == HillForm::Light && shadow) ||
        (form == HillForm::Shadow && !shadow))
        return 0.0;
    const int place = slot % SpeciesCatalog::PerBiome;
    // Merged doubles the rare places of both sides: slot 12 is place 4, so 7 becomes 14 by day and
    // 21 at night.
    const bool doubled = form == HillForm::Merged && place >= EggRolls::FirstRareSlot;
    return EggRolls::Weight(place, night) * (doubled ? MergedRareFactor : 1.0);
}

int HillNests::SlotFor(double u, HillForm form, bool night) { return PickWeighted(u, HillWeights(form, night)); }
double HillNests::Chance(int slot, HillForm form, bool night) { return ShareOf(slot, HillWeights(form, night)); }

double DimensionNests::Weight(int slot, bool night)
{
    return Weights[slot] * (night && slot >= FirstRareSlot ? EggRolls::NightRareFactor : 1.0);
}

int DimensionNests::SlotFor(double u, bool night) { return PickWeighted(u, DimensionWeights(night)); }
double DimensionNests::Chance(int slot, bool night) { return ShareOf(slot, DimensionWeights(night)); }

}
