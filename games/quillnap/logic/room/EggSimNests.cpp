// Nests: what they lay, when they fill again, the rare egg, and the way back for eggs that didn't make it home.

#include "games/quillnap/logic/economy/EggRolls.h"
#include "games/quillnap/logic/map/Gates.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

// Fills the nests, hands their eggs to players and takes back those that got lost on the way.
// RefillNests gives an empty nest its waiting Pending egg or, without one, a fresh roll from
// LayEgg; Grab empties a nest and sets the time of its next filling. ReturnToNest finds the old
// nest by the egg's From. RareNest is the index of the last placed rare egg, kept up to date by
// PlaceRareEgg, PutIn and Grab. Hill, forest and dimension draw from random streams of their own,
// so rolls there don't shift those of the other nests.
SimRandom& EggSim::NestRng(int biome)
{
    if (DimensionLayout::IsDimensionBiome(biome))
        return _dimensionRng;
    return biome == ValleyLayout::HillBiome ? _hillRng : biome == ValleyLayout::ForestBiome ? _forestRng : _nestRng;
}

// Compares addresses to see which stream the biome uses. Those on _nestRng roll infestation from
// _infestRng, which leaves the order of their egg rolls alone; the others use one stream for both.
SimRandom& EggSim::InfestRng(int biome)
{
    SimRandom& nests = NestRng(biome);
    return &nests == &_nestRng ? _infestRng : nests;
}

/// It is always night in the dimension.
void EggSim::LayEgg(NestState& nest, bool night)
{
    const int biome = nest.Biome();
    const Species& species =
        EggRolls::NestEgg(NestRng(biome), biome, night || DimensionLayout::IsDimensionBiome(biome), HillForm);
    nest.Species = species.Index;
    nest.Rarity = species.Rarity;
    nest.Rare = false;
    // Must stay behind the species roll: where both share a stream, swapping them would change
    // what a given seed lays.
    nest.Infested = EggRolls::Infested(InfestRng(biome));
    Totals.InfestedLaid += nest.Infested;
}

void EggSim::RefillNests()
{
    const bool night = Night();
    for (NestState& nest : Nests)
    {
        if (nest.HasEgg() || nest.RefillAt > Now)
            continue;
        // The exchange empties Pending before the egg is laid, so it can't come out a second time.
        if (nest.Pending)
            PutIn(nest, *std::exchange(nest.Pending, std::nullopt));
        else
            LayEgg(nest, night);
    }
}

void EggSim::PlaceRareEgg()
{
    if (Players.empty())
        return;
    // The + 1 lets the farthest open biome be drawn too: with BestOpen at 3 the call is Range(0,
    // 4).
    const int biome = _rareRng.Range(0, BestOpen() + 1);
    const int place = _rareRng.Range(0, ValleyLayout::NestsPerBiome);
    const Species& species = EggRolls::RareEgg(_rareRng, biome, HillForm);
    RareNest = ValleyLayout::NestIndex(biome, place);
    // Whatever egg lies in this nest is replaced. RefillAt and a Pending egg stay as they are.
    NestState& nest = Nests[RareNest];
    nest.Species = species.Index;
    nest.Rarity = species.Rarity;
    nest.Rare = true;
    nest.Infested = false;
    ++Totals.RareEggs;
    Emit(SimEventKind::RareEgg, {.Species = species.Index, .Rarity = species.Rarity, .Nest = RareNest, .Biome = biome});
}

void EggSim::PutIn(NestState& nest, const CarriedEgg& egg)
{
    nest.Species = egg.Species;
    nest.Rarity = egg.Rarity;
    nest.Rare = egg.Rare;
    nest.Infested = egg.Infested;
    // A returned rare egg may land in another nest than the one it came from, so the index has to
    // follow it.
    if (egg.Rare)
        RareNest = nest.Index();
}

NestState* EggSim::NearestEmptyNest(const NestState& nest)
{
    NestState* nearest = nullptr;
    const auto distance = [&](const NestState& n) { return Flat::DistanceXZ(n.Nest.Position, nest.Nest.Position); };
    // A nest with a Pending egg is already promised to that one. RefillAt doesn't matter here, and
    // of two equally near nests the first in the list wins.
    for (NestState& other : Nests)
        if (&other != &nest && other.Biome() == nest.Biome() && !other.HasEgg() && !other.Pending &&
            (!nearest || distance(other) < distance(*nearest)))
            nearest = &other;
    return nearest;
}

/// A full nest keeps the returned egg for later. Of two that come back, the better one waits there and the other looks for
/// an empty nest.
void EggSim::ReturnToNest(CarriedEgg egg)
{
    // An egg whose From is no valid nest index is dropped without a word.
    if (egg.From < 0 || egg.From >= static_cast<int>(Nests.size()))
        return;
    NestState& nest = Nests[egg.From];
    if (!nest.HasEgg())
        return PutIn(nest, egg);
    if (!nest.Pending)
    {
        nest.Pending = std::move(egg);
        return;
    }
    const CarriedEgg& waiting = *nest.Pending;
    // The Rare flag decides first, and Rarity only between two eggs with the same flag, so a rare
    // egg beats an ordinary one of higher Rarity. On a tie the waiting egg stays. After the swap
    // `egg` is the lesser of the two.
    if (egg.Rare != waiting.Rare ? egg.Rare : egg.Rarity > waiting.Rarity)
        std::swap(egg, *nest.Pending);
    // Without an empty nest in the same biome the lesser egg is lost.
    if (NestState* empty = NearestEmptyNest(nest))
        PutIn(*empty, egg);
}

// Nothing changes until all checks have passed. Their order decides which reason the player hears
// when several apply.
ActionResult EggSim::Grab(SimPlayer& p, int index)
{
    if (index < 0 || index >= static_cast<int>(Nests.size()))
        return Unknown;
    NestState& nest = Nests[index];
    const int biome = nest.Biome();
    if (p.Carrying())
        return Busy;
    if (p.Stunned(Now))
        return Stunned;
    if (!nest.HasEgg())
        return Empty;
    // Dimension gates look at speed alone, those of the valley at speed and the forest state.
    if (DimensionLayout::IsDimensionBiome(biome) ? !DimensionGates::IsOpen(biome, p.Farm.Speed)
                                                 : !Gates::IsOpen(biome, p.Farm.Speed, p.Farm.Forest))
        return Gate;
    if (p.OnTrain())
        return OnTrain;
    if (!InReach(p.Position, nest.Nest.Position, GrabReach))
        return TooFar;
    if (GivesWay(p) && nest.Rarity > Rarity::Epic)
        return LeftForPeople;
    if (Race.InIt(p.UserId))
        return Racing;

    // Has to come before the nest is cleared below, since the egg is copied from the nest's
    // fields.
    TakeInHand(p, {.Species = nest.Species,
                   .Rarity = nest.Rarity,
                   .Biome = biome,
                   .From = index,
                   .Rare = nest.Rare,
                   .Kind = EggKind::Nest,
                   .Infested = nest.Infested});
    nest.Species = -1;
    nest.Rare = nest.Infested = false;
    // A draw of 0 gives the shortest wait and 0.5 the middle between shortest and longest. It
    // comes from the biome's own stream, so grabbing also moves on the rolls of that stream.
    nest.RefillAt = Now + RefillMinSeconds + (RefillMaxSeconds - RefillMinSeconds) * NestRng(biome).NextFloat();
    if (RareNest == index)
        RareNest = -1;
    ++Totals.Grabs;
    Emit(SimEventKind::Grabbed,
         {.UserId = p.UserId, .Species = p.Carry->Species, .Rarity = p.Carry->Rarity, .Nest = index, .Biome = biome});
    if (Guardians[biome].Wake(p.UserId, Now))
        Emit(SimEventKind::Alerted, {.UserId = p.UserId, .Biome = biome});
    return Ok;
}

}
