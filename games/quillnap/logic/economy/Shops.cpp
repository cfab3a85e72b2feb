/*
 * Checks pets for the rift altar, counts the experiment shop's stock hours and picks extinct eggs
 * by weight.
 */
#include "games/quillnap/logic/economy/Shops.h"

#include <cmath>

#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/economy/WeightedPick.h"
#include "games/quillnap/logic/farm/FarmState.h"

namespace Zuvo::Games::Quillnap::Logic
{

bool RiftAltar::Offerable(const PetRecord& pet)
{
    const Species* species = SpeciesCatalog::ById(pet.S);
    return species && species->Rarity >= MinRarity;
}

int64_t ExperimentShop::StockHour(double utc)
{
    // Checked first, because casting an infinite or not-a-number value to an integer is undefined.
    return std::isfinite(utc) ? static_cast<int64_t>(std::floor(utc / StockSeconds)) : 0;
}

double ExperimentShop::UntilRestock(double utc)
{
    // Runs from 3600 down towards 0: at 5400 the hour is 1, so 2 * 3600 - 5400 leaves 1800.
    return std::isfinite(utc) ? static_cast<double>(StockHour(utc) + 1) * StockSeconds - utc : StockSeconds;
}

int ExperimentShop::ExtinctSlotFor(double u) { return PickWeighted(u, ExtinctWeights); }
double ExperimentShop::ExtinctChance(int slot) { return ShareOf(slot, ExtinctWeights); }

}
