/*
 * Turns draws from a simulation random stream into eggs and hatch results. The egg functions map a
 * draw to a slot or tier and return the species found there in the catalog. Hatch gives a mutation
 * and a size, and its second overload lets a roll from a separate stream replace the mutation. No
 * state is kept here besides the streams passed in, so results depend on their position and on the
 * order of calls.
 */
#include "games/quillnap/logic/economy/EggRolls.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "games/quillnap/logic/economy/Banners.h"
#include "games/quillnap/logic/economy/Shops.h"
#include "games/quillnap/logic/economy/WeightedPick.h"
#include "games/quillnap/logic/events/GiantPumpkin.h"
#include "games/quillnap/logic/map/DimensionLayout.h"
#include "games/quillnap/logic/map/ValleyLayout.h"

namespace Zuvo::Games::Quillnap::Logic::EggRolls
{

namespace
{

std::array<double, std::size(NestWeights)> Weights(bool night)
{
    std::array<double, std::size(NestWeights)> weights;
    for (int slot = 0; slot < static_cast<int>(weights.size()); ++slot)
        weights[slot] = Weight(slot, night);
    return weights;
}

/// One of `count`, by a draw in 0..1.
int PickOne(double u, int count) { return std::min(count - 1, static_cast<int>(u * count)); }

}

// The slot indexes the table directly, so it must be 0 to 7. At night slots 4 to 7 rise from 12 to
// 18 together, so slot 4 goes from 7 in 100 to 10.5 in 106.
double Weight(int slot, bool night) { return NestWeights[slot] * (night && slot >= FirstRareSlot ? NightRareFactor : 1.0); }
double Chance(int slot, bool night) { return ShareOf(slot, Weights(night)); }
int NestSlot(double u, bool night) { return PickWeighted(u, Weights(night)); }

const Species& NestEgg(SimRandom& rng, int biome, bool night, HillForm form)
{
    // Drawn before the branches, so that each kind of biome uses up exactly one number.
    const double u = rng.NextFloat();
    if (biome == ValleyLayout::HillBiome)
        return SpeciesCatalog::Slot(biome, HillNests::SlotFor(u, form, night));
    if (DimensionLayout::IsDimensionBiome(biome))
        return SpeciesCatalog::Slot(biome, DimensionNests::SlotFor(u, night));
    return SpeciesCatalog::Slot(biome, NestSlot(u, night));
}

bool Infested(SimRandom& rng) { return rng.NextFloat() < InfestedChance; }

const Species& MonsterEgg(SimRandom& rng)
{
    const double u = rng.NextFloat(), v = rng.NextFloat();
    // The first draw picks one of three biomes, so 0.5 gives index 1, biome 5. The second picks
    // the slot, by the day's weights at any hour.
    return SpeciesCatalog::Slot(MonsterPools[PickOne(u, std::size(MonsterPools))], NestSlot(v, false));
}

const Species& RareEgg(SimRandom& rng, int biome, HillForm form)
{
    const double tier = rng.NextFloat(), pick = rng.NextFloat();
    const bool hill = biome == ValleyLayout::HillBiome;
    // When merged, the second draw chooses the side: from 0.5 on, the shadow's slots.
    const bool shadow = hill && (form == HillForm::Shadow || (form == HillForm::Merged && pick >= 0.5));
    const int pool = shadow ? SpeciesCatalog::PerBiome : 0;
    // The tiers add up: below 0.55 slot 6 of the pool, below 0.94 slot 7, from 0.995 the secret
    // species. What lies between falls through to the divine cases at the end.
    if (tier < RareLegendary)
        return SpeciesCatalog::Slot(biome, pool + 6);
    if (tier < RareLegendary + RareMythic)
        return SpeciesCatalog::Slot(biome, pool + 7);
    if (tier >= RareLegendary + RareMythic + RareDivine)
        return SpeciesCatalog::Specials(Rarity::Secret).front();
    if (hill)
        return shadow ? SpeciesCatalog::Burner : SpeciesCatalog::Archon;
    const std::span<const Species> divine = SpeciesCatalog::Specials(Rarity::Divine);
    return divine[PickOne(pick, static_cast<int>(divine.size()))];
}

const Species& RiftEgg(SimRandom& rng, int banner)
{
    return SpeciesCatalog::Banner(banner)[RiftBanners::SlotFor(rng.NextFloat())];
}

const Species& LabEgg(SimRandom& rng, int banner, int pity)
{
    return SpeciesCatalog::LabBanner(banner)[LabRules::SlotFor(rng.NextFloat(), pity)];
}

const Species& ExtinctEgg(SimRandom& rng) { return SpeciesCatalog::Extinct[ExperimentShop::ExtinctSlotFor(rng.NextFloat())]; }
const Species& PumpkinEgg(SimRandom& rng) { return SpeciesCatalog::Hollow[GiantPumpkin::SlotFor(rng.NextFloat())]; }

HatchRoll Hatch(SimRandom& rng, bool night, double luck)
{
    // One size draw serves both ranges: 0.5 gives 1.0 for an ordinary pet and 1.45 for a huge one.
    // Ordinary sizes end at 1.15, so Huge() can tell from the size alone.
    const double mutation = rng.NextFloat(), huge = rng.NextFloat(), size = rng.NextFloat();
    return {Mutations::FromRoll(mutation, night, luck),
            RoundSize(huge < HugeChance ? HugeMin + size * (HugeMax - HugeMin) : SizeMin + size * (SizeMax - SizeMin))};
}

Mutation Special(SimRandom& rng, const Mutations::Origin& origin, double luck)
{
    // Drawn one by one into locals, because C++ does not fix the order in which function arguments
    // are evaluated.
    const double u = rng.NextFloat(), v = rng.NextFloat(), w = rng.NextFloat();
    return Mutations::SpecialFromRolls(u, v, w, origin, luck);
}

HatchRoll Hatch(SimRandom& rng, SimRandom& special, bool night, const Mutations::Origin& origin, double luck)
{
    HatchRoll roll = Hatch(rng, night, luck);
    // Incomes are not compared: a Bloom at 3 replaces even a Rainbow at 12.
    if (const Mutation mutation = Special(special, origin, luck); mutation != Mutation::None)
        roll.Mutation = mutation;
    return roll;
}

double RoundSize(double size) { return std::round(size * 100.0) / 100.0; }

bool Skeletal(SimRandom& rng, double luck)
{
    return rng.NextFloat() < Mutations::ExtinctSkeletalChance * Mutations::Luck(luck);
}

bool Spectral(SimRandom& rng, bool night, double luck)
{
    // Drawn outside the condition, since && would skip the draw by day and shift the stream.
    const double u = rng.NextFloat();
    return night && u < Mutations::SpectralChance * Mutations::Luck(luck);
}

bool Zombified(SimRandom& rng, double luck) { return rng.NextFloat() < Mutations::ZombifiedChance * Mutations::Luck(luck); }

}
