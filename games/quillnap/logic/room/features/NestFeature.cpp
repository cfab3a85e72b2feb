/*
 * Fills the nests, empties them when robbed, and finds a place for eggs that come back. Lay and
 * PlaceRare roll new eggs, while PutIn restores a carried one. An egg returned to a full nest
 * waits in Pending until Refill finds the nest empty and its RefillAt passed. Random streams are
 * split by region and purpose, so the order of draws within a stream decides the results.
 */
#include "games/quillnap/logic/room/features/NestFeature.h"

#include "games/quillnap/logic/economy/EggRolls.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

SimRandom& NestFeature::RngOf(int biome)
{
    if (DimensionLayout::IsDimensionBiome(biome))
        return _dimensionRng;
    return biome == ValleyLayout::HillBiome ? _hillRng : biome == ValleyLayout::ForestBiome ? _forestRng : _valleyRng;
}

SimRandom& NestFeature::InfestRng(int biome)
{
    // Hill, forest and dimension use one stream for both eggs and parasites. There the species
    // must be drawn before the parasite, as Lay does, or the same seed gives other eggs.
    SimRandom& nests = RngOf(biome);
    return &nests == &_valleyRng ? _infestRng : nests;
}

/// It is always night in the dimension.
void NestFeature::Lay(NestState& nest, bool night)
{
    const int biome = nest.Biome();
    const Species& species =
        EggRolls::NestEgg(RngOf(biome), biome, night || DimensionLayout::IsDimensionBiome(biome), Room.Hill.Form);
    nest.Species = species.Index;
    nest.Rarity = species.Rarity;
    nest.Rare = false;
    nest.Infested = EggRolls::Infested(InfestRng(biome));
    Room.Totals.InfestedLaid += nest.Infested;
}

void NestFeature::Refill()
{
    const bool night = Room.Night();
    for (NestState& nest : Room.Nests)
    {
        if (nest.HasEgg() || nest.RefillAt > Room.Now)
            continue;
        // The exchange empties Pending, so the waiting egg is laid once and the next refill rolls
        // a new one.
        if (nest.Pending)
            PutIn(nest, *std::exchange(nest.Pending, std::nullopt));
        else
            Lay(nest, night);
    }
}

void NestFeature::TickRare()
{
    // Catches up if several are due. The next time builds on the due time and not on now, so late
    // ticks do not shift the schedule.
    for (; Room.Now >= NextRareAt; NextRareAt += RareEverySeconds)
        PlaceRare();
}

void NestFeature::PlaceRare()
{
    if (Room.Players.empty())
        return;
    const int biome = _rareRng.Range(0, Room.BestOpen() + 1);
    const int place = _rareRng.Range(0, ValleyLayout::NestsPerBiome);
    const Species& species = EggRolls::RareEgg(_rareRng, biome, Room.Hill.Form);
    // Whatever lies in the chosen nest is overwritten, but its Pending egg stays.
    RareNest = ValleyLayout::NestIndex(biome, place);
    NestState& nest = Room.Nests[RareNest];
    nest.Species = species.Index;
    nest.Rarity = species.Rarity;
    nest.Rare = true;
    nest.Infested = false;
    ++Room.Totals.RareEggs;
    Room.Emit<SimEventKind::RareEgg>({.Egg = species.Index, .At = RareNest});
}

void NestFeature::Rob(NestState& nest)
{
    nest.Species = -1;
    nest.Rare = nest.Infested = false;
    // Between 20 and 40 seconds: a draw of 0.25 gives 25. Pending is left alone, so a waiting egg
    // comes up at this refill.
    nest.RefillAt = Room.Now + RefillMinSeconds + (RefillMaxSeconds - RefillMinSeconds) * RngOf(nest.Biome()).NextFloat();
    if (RareNest == nest.Index())
        RareNest = -1;
}

void NestFeature::PutIn(NestState& nest, const CarriedEgg& egg)
{
    nest.Species = egg.Species;
    nest.Rarity = egg.Rarity;
    nest.Rare = egg.Rare;
    nest.Infested = egg.Infested;
    if (egg.Rare)
        RareNest = nest.Index();
}

NestState* NestFeature::NearestEmpty(const NestState& nest)
{
    NestState* nearest = nullptr;
    const auto distance = [&](const NestState& n) { return Flat::DistanceXZ(n.Nest.Position, nest.Nest.Position); };
    for (NestState& other : Room.Nests)
        if (&other != &nest && other.Biome() == nest.Biome() && !other.HasEgg() && !other.Pending &&
            (!nearest || distance(other) < distance(*nearest)))
            nearest = &other;
    return nearest;
}

/// A full nest keeps the returned egg for later. Of two that come back, the better one waits there and the other looks for
/// an empty nest.
void NestFeature::TakeBack(CarriedEgg egg)
{
    // An egg whose From is no nest of this room is dropped.
    if (egg.From < 0 || egg.From >= static_cast<int>(Room.Nests.size()))
        return;
    NestState& nest = Room.Nests[egg.From];
    if (!nest.HasEgg())
        return PutIn(nest, egg);
    if (!nest.Pending)
    {
        nest.Pending = std::move(egg);
        return;
    }
    const CarriedEgg& waiting = *nest.Pending;
    // The rare flag decides first, and rarity only between two eggs with the same flag. On a tie
    // the one already waiting stays.
    if (egg.Rare != waiting.Rare ? egg.Rare : egg.Rarity > waiting.Rarity)
        std::swap(egg, *nest.Pending);
    // Without an empty nest in the same biome, the lesser egg is gone.
    if (NestState* empty = NearestEmpty(nest))
        PutIn(*empty, egg);
}

}
