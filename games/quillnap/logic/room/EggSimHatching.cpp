// Eggs become pets. Whatever gives an egg puts it into an incubator here; `Hatch` decides what comes out.

#include "games/quillnap/logic/economy/Banners.h"
#include "games/quillnap/logic/economy/Gifts.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/events/HungryFrog.h"
#include "games/quillnap/logic/events/ChompyRules.h"
#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

// Rounds up to a whole second, so an egg is not ready early: at 1000.2 with 30 seconds to go it
// answers 1031. Negative durations count as zero. The result is on the UtcNow clock, which Hatch
// compares it with, and not on Now.
int64_t EggSim::ReadyAt(double seconds) const { return static_cast<int64_t>(std::ceil(UtcNow + std::max(0.0, seconds))); }

int EggSim::FarthestBiome(const FarmState& farm) { return std::clamp(farm.BestBiome, 0, FarmRules::MaxBiome); }

// Picks the species with the lower base income. On a tie the lower number wins, so the answer does
// not depend on the order of the arguments: 7 and 4 with equal income give 4 either way.
int EggSim::Poorer(int a, int b)
{
    const double incomeA = Economy::BaseIncome(a), incomeB = Economy::BaseIncome(b);
    return incomeA == incomeB ? std::min(a, b) : incomeA < incomeB ? a : b;
}

// Adds the egg without looking whether the slot is free, so callers must have made sure of that.
// It marks the player dirty, which callers that change more of the farm in the same call rely on.
void EggSim::MakeEgg(SimPlayer& p, int slot, const Species& species, EggKind kind, int biome)
{
    // The slot matters for the time as well as the kind and rarity. Hatch repeats this calculation
    // to work out when the egg was laid, so the two must stay alike.
    const double seconds = Economy::IncubationSeconds(kind, species.Rarity, p.Farm.IsSakuraSlot(slot));
    p.Farm.Eggs.push_back({.Slot = slot,
                           .S = std::string(species.Id),
                           .B = std::clamp(biome, 0, FarmRules::MaxBiome),
                           .Ready = ReadyAt(seconds),
                           .K = static_cast<int>(kind)});
    p.Dirty = true;
}

// Sends no event; the species is returned so that the caller can tell the room. The roll uses the
// rift's own random stream and the banner in force at UtcNow.
const Species& EggSim::MakeRiftEgg(SimPlayer& p, int slot, int biome)
{
    const Species& species = EggRolls::RiftEgg(_riftRng, RiftBanners::InForce(UtcNow));
    MakeEgg(p, slot, species, EggKind::Rift, biome);
    ++Totals.RiftEggsMade;
    return species;
}

/// The banner's rarest species comes for certain once the farm's counter is full.
EggSim::LabEgg EggSim::MakeLabEgg(SimPlayer& p, int slot, int biome)
{
    // The counter is kept as it was before this egg, because the roll, the new counter and both
    // flags below depend on the old value.
    const int pity = p.Farm.LabPity;
    const Species& species = EggRolls::LabEgg(_labRng, LabBanners::InForce(UtcNow), pity);
    p.Farm.LabPity = LabRules::PityAfter(pity, SpeciesCatalog::LabBannerSlotOf(&species));
    MakeEgg(p, slot, species, EggKind::Lab, biome);
    ++Totals.LabEggsMade;
    // The first flag says the counter was already full when this egg was rolled, the second that
    // this egg filled it. If the top were 10, going from 9 to 10 would set only the second, and
    // the next egg, rolled at 10, only the first.
    return {species, pity >= LabRules::PityTop, pity < LabRules::PityTop && p.Farm.LabPity >= LabRules::PityTop};
}

// Level carries the banner in force and Amount the counter, so call this after MakeLabEgg has
// stored the new count.
void EggSim::TellPityTop(const SimPlayer& p)
{
    ++Totals.PityTops;
    Emit(SimEventKind::PityTop, {.UserId = p.UserId,
                                 .Plot = p.Plot,
                                 .Level = LabBanners::InForce(UtcNow),
                                 .Amount = static_cast<double>(p.Farm.LabPity)});
}

void EggSim::PlaceChompy(SimPlayer& p, int slot)
{
    const Species& species = SpeciesCatalog::Chompy;
    MakeEgg(p, slot, species, EggKind::Experiment, FarthestBiome(p.Farm));
    // Only the egg's bit is added; whatever else Chompy already records stays.
    p.Farm.Chompy |= ChompyRules::EggBit;
    ++Totals.ChompyEggs;
    Emit(SimEventKind::ChompyEgg,
         {.UserId = p.UserId, .Species = species.Index, .Rarity = species.Rarity, .Plot = p.Plot, .Slot = slot});
}

/// The first owed gift that this version knows; the others can never hatch.
void EggSim::PlaceOwed(SimPlayer& p, int slot)
{
    auto& owed = p.Farm.Owed;
    const Species* species = nullptr;
    // Each entry is taken off the list as it is looked up, the one that is found included. With an
    // unknown id followed by two known ones, the first two go, the second becomes the egg and the
    // third stays owed. If none is known, the list ends empty and no egg is made.
    while (!species && !owed.empty())
    {
        species = SpeciesCatalog::ById(owed.front());
        owed.erase(owed.begin());
        p.Dirty = true;
    }
    if (!species)
        return;
    MakeEgg(p, slot, *species, Gifts::KindOf(species), FarthestBiome(p.Farm));
    ++Totals.OwedPlaced;
    // Level is the number still owed, as this gift has already left the list.
    Emit(SimEventKind::OwedGiftPlaced, {.UserId = p.UserId,
                                        .Species = species->Index,
                                        .Rarity = species->Rarity,
                                        .Plot = p.Plot,
                                        .Slot = slot,
                                        .Level = p.Farm.OwedCount()});
}

/// Into a free incubator or among the owed eggs; answers the slot or what `Gifts` says instead. With no room anywhere the
/// caller decides.
std::optional<int> EggSim::GiveSpecies(SimPlayer& p, const Species& species)
{
    if (const int slot = FreeSlot(p); slot >= 0)
    {
        MakeEgg(p, slot, species, Gifts::KindOf(&species), FarthestBiome(p.Farm));
        return slot;
    }
    // On this path the farm is left untouched, so the caller can give something else instead, as
    // GiveGift does with a lab ticket.
    if (!Gifts::CanOwe(p.Farm))
        return std::nullopt;
    // The id is stored, not the species, and PlaceOwed looks it up again when a slot comes free.
    p.Farm.Owed.emplace_back(species.Id);
    p.Dirty = true;
    ++Totals.GiftsOwed;
    return Gifts::OwedSlot;
}

/// The album pays once for each species.
std::optional<double> EggSim::Discover(FarmState& farm, const PetRecord& pet)
{
    // A full album answers the same as a known species: nothing is recorded and nothing is paid.
    if (farm.Discovered(pet.S) || farm.Index.size() >= FarmRules::MaxIndex)
        return std::nullopt;
    // Recording the species is what stops the next pet of its kind from being paid for again.
    farm.Index.push_back(pet.S);
    const double reward = Economy::IndexReward(pet);
    FarmRules::Add(farm.Money, reward);
    return reward;
}

// All refusals come before the first roll, so a failed hatch costs no egg, potion or serum and
// draws no random number.
ActionResult EggSim::Hatch(SimPlayer& p, int slot)
{
    FarmState& farm = p.Farm;
    if (slot < 0 || slot >= PlotSpec::IncubatorSpots)
        return Unknown;
    // An egg marked as taken is still in the farm's list but cannot be hatched, so it answers
    // Empty like a bare slot.
    if (!farm.EggIn(slot) || Plots[p.Plot].Taken[slot])
        return Empty;
    // A copy, because the record is erased further down while its biome, ready time and parasite
    // flag are still needed for the events.
    const EggRecord egg = *farm.EggIn(slot);
    if (!AtHome(p))
        return NotHere;
    if (UtcNow < static_cast<double>(egg.Ready))
        return NotReady;
    const Species* species = SpeciesCatalog::ById(egg.S);
    if (!species)
        return Unknown;
    // Pet ids run out separately from room for pets, as NextPetId only goes up here. Either limit
    // answers Full.
    if (farm.Pets.size() >= FarmRules::MaxPets || farm.NextPetId >= FarmRules::MaxPetId)
        return Full;

    const EggKind kind = egg.Kind();
    const bool sakura = farm.IsSakuraSlot(slot);
    const HatchRoll roll = RollHatch(egg, sakura, p.Luck());
    // The potion and serum stocks go in as yes or no, and the choice says which of them it used
    // up. The mutation kept is the one in the choice, not the one in the roll.
    const auto choice = Mutations::AtHatch(roll.Mutation, egg.Lum, farm.Items.Potions > 0, farm.Items.Serums > 0);
    farm.Items.Potions -= choice.UsesPotion;
    farm.Items.Serums -= choice.UsesSerum;

    // The count is taken before the pet joins the list, so it goes straight into use while a place
    // is free. With room for 5, it is equipped when 4 are in use and not when 5 are.
    const PetRecord pet{.Id = farm.NextPetId++,
                        .S = egg.S,
                        .B = egg.B,
                        .M = static_cast<int>(choice.Mutation),
                        .Z = roll.Size,
                        .Eq = farm.EquippedCount() < farm.Capacity()};
    farm.Pets.push_back(pet);
    std::erase_if(farm.Eggs, [&](const EggRecord& record) { return record.Slot == slot; });
    ++farm.Stats.Hatched;
    // An empty reward means the album paid nothing, which the event tells apart from a payment of
    // zero through First.
    const std::optional<double> reward = Discover(farm, pet);
    // Runs after the pet, the eggs and the album have changed, so that it counts the new state.
    p.Recount();
    p.Dirty = true;

    ++Totals.Hatches;
    Totals.MonsterHatches += kind == EggKind::Monster;
    Totals.SakuraHatches += sakura;
    Totals.ExtinctHatches += kind == EggKind::Extinct;
    Totals.LuminousHatches += choice.Mutation == Mutation::Luminous;
    Totals.FracturedHatches += choice.UsesPotion;
    Totals.ScrambledHatches += choice.UsesSerum;
    Totals.SkeletalHatches += choice.Mutation == Mutation::Skeletal;
    // The laying time is not stored, so it is worked out backwards. An egg ready at 1031 after 30
    // seconds counts as laid at 1001. Seconds in the event therefore includes any wait after the
    // egg was ready, and is kept from going below zero.
    const double began = static_cast<double>(egg.Ready) - Economy::IncubationSeconds(kind, species->Rarity, sakura);
    Emit(SimEventKind::Hatched, {.UserId = p.UserId,
                                 .Species = species->Index,
                                 .Rarity = species->Rarity,
                                 .Plot = p.Plot,
                                 .Slot = slot,
                                 .Biome = egg.B,
                                 .PetId = pet.Id,
                                 .Mutation = choice.Mutation,
                                 .Level = static_cast<int>(kind),
                                 .Amount = reward.value_or(0.0),
                                 .First = reward.has_value(),
                                 .Seconds = std::max(0.0, UtcNow - began)});
    // The parasite comes on top of the pet and is told after the hatch, with the new stock in
    // Level.
    if (egg.Inf)
    {
        FarmRules::Add(farm.Items.Parasites, 1);
        ++Totals.ParasitesFound;
        Emit(SimEventKind::ParasiteFound, {.UserId = p.UserId,
                                           .Species = species->Index,
                                           .Rarity = species->Rarity,
                                           .Plot = p.Plot,
                                           .Slot = slot,
                                           .PetId = pet.Id,
                                           .Level = farm.Items.Parasites});
    }
    return Ok;
}

/// Size and mutation. Eggs of some origins have a last roll of their own that beats the others.
HatchRoll EggSim::RollHatch(const EggRecord& egg, bool sakura, double luck)
{
    const EggKind kind = egg.Kind();
    const bool night = Night();
    // A monster egg does not count as a blossom egg even when it carries that biome.
    const Mutations::Origin origin{.Monster = kind == EggKind::Monster,
                                   .Sakura = sakura,
                                   .Blossom = kind != EggKind::Monster && egg.B == ValleyLayout::BlossomBiome};
    HatchRoll roll = EggRolls::Hatch(_hatchRng, _specialRng, night, origin, luck);
    // The kind is tested before the roll, so this stream moves only for extinct eggs. The kinds in
    // the three last rolls exclude each other, so at most one replaces the mutation; the size
    // stays as first rolled.
    if (kind == EggKind::Extinct && EggRolls::Skeletal(_extinctRng, luck))
        roll.Mutation = Mutation::Skeletal;
    if (kind == EggKind::Nest && DimensionLayout::IsDimensionBiome(egg.B) && EggRolls::Spectral(_spectralRng, night, luck))
    {
        roll.Mutation = Mutation::Spectral;
        ++Totals.SpectralHatches;
    }
    if (kind == EggKind::Pumpkin && EggRolls::Zombified(_zombieRng, luck))
    {
        roll.Mutation = Mutation::Zombified;
        ++Totals.ZombifiedHatches;
    }
    return roll;
}

ActionResult EggSim::FeedFrog(SimPlayer& p)
{
    FarmItems& items = p.Farm.Items;
    if (p.Stunned(Now))
        return Stunned;
    if (!InReach(p.Position, HungryFrog::Position(), HungryFrog::Reach))
        return TooFar;
    if (items.Parasites < Economy::FrogFeed)
        return NoParasites;
    // Checked before parasites are taken, so a player with no room for another chest keeps them.
    if (items.Chests >= FarmRules::MaxItems)
        return Max;
    items.Parasites -= Economy::FrogFeed;
    ++items.Chests;
    p.Dirty = true;
    ++Totals.FrogFeeds;
    Emit(SimEventKind::FrogFed, {.UserId = p.UserId, .Level = items.Chests, .Amount = static_cast<double>(items.Parasites)});
    return Ok;
}

ActionResult EggSim::OpenChest(SimPlayer& p)
{
    FarmItems& items = p.Farm.Items;
    if (!AtHome(p))
        return NotHere;
    if (items.Chests < 1)
        return NoChest;
    // The slot is looked for before the roll and the payment, so without a free incubator the
    // chest stays closed and the random stream does not move.
    const int slot = FreeSlot(p);
    if (slot < 0)
        return NoIncubator;
    const Species& species = EggRolls::MonsterEgg(_monsterRng);
    // The egg carries its species' biome, but none beyond the farm's best: biome 5 with a best of
    // 3 becomes 3. The inner maximum matters because std::clamp must not get an upper bound below
    // the lower one.
    const int biome = std::clamp<int>(species.Biome, 0, std::max(0, p.Farm.BestBiome));
    MakeEgg(p, slot, species, EggKind::Monster, biome);
    // Needs no dirty mark of its own, since MakeEgg has just set it.
    --items.Chests;
    ++Totals.ChestsOpened;
    Emit(SimEventKind::ChestOpened, {.UserId = p.UserId,
                                     .Species = species.Index,
                                     .Rarity = species.Rarity,
                                     .Plot = p.Plot,
                                     .Slot = slot,
                                     .Biome = biome,
                                     .Level = items.Chests});
    return Ok;
}

// Answers null when nobody present is within watching range. At equal distance the later player in
// the list wins.
const SimPlayer* EggSim::FrogLooksAt() const
{
    const SimPlayer* nearest = nullptr;
    const auto distance = [](const SimPlayer& p) { return Flat::DistanceXZ(p.Position, HungryFrog::Position()); };
    for (const SimPlayer& p : Players)
        if (!p.Away && distance(p) <= HungryFrog::WatchRange && (!nearest || distance(p) <= distance(*nearest)))
            nearest = &p;
    return nearest;
}

}
