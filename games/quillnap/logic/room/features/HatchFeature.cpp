/*
 * Turns a ready egg in one of a player's incubators into a pet. Hatch makes its checks first, and
 * these change nothing. It then gets size and mutation from Roll, lets Mutations::AtHatch use up a
 * potion or serum, stores the pet, removes the egg and has Discover pay for a species that is new
 * to the album. Roll keeps a separate random stream for each purpose, so an extra draw for a
 * pumpkin egg does not shift later ordinary rolls.
 */
#include "games/quillnap/logic/room/features/HatchFeature.h"

#include "games/quillnap/logic/economy/Banners.h"
#include "games/quillnap/logic/economy/Gifts.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

/// The album pays once for each species.
std::optional<double> HatchFeature::Discover(FarmState& farm, const PetRecord& pet)
{
    // A full album pays nothing either, since the species could not be remembered and would pay
    // again at the next hatch.
    if (farm.Discovered(pet.S) || farm.Index.size() >= FarmRules::MaxIndex)
        return std::nullopt;
    farm.Index.push_back(pet.S);
    const double reward = Economy::IndexReward(pet);
    FarmRules::Add(farm.Money, reward);
    return reward;
}

ActionResult HatchFeature::Hatch(SimPlayer& p, int slot)
{
    FarmState& farm = p.Farm;
    if (slot < 0 || slot >= PlotSpec::IncubatorSpots)
        return Unknown;
    if (!farm.EggIn(slot) || Room.Plots[p.Plot].Taken[slot])
        return Empty;
    // A copy, because the record is erased further down while Ready and Inf are still read after
    // that.
    const EggRecord egg = *farm.EggIn(slot);
    if (!p.AtHome())
        return NotHere;
    if (Room.UtcNow < static_cast<double>(egg.Ready))
        return NotReady;
    const Species* species = SpeciesCatalog::ById(egg.S);
    if (!species)
        return Unknown;
    // Checked before Roll, so a refused hatch draws no random numbers and uses up no potion or
    // serum.
    if (farm.Pets.size() >= FarmRules::MaxPets || farm.NextPetId >= FarmRules::MaxPetId)
        return Full;

    const EggKind kind = egg.Kind();
    const bool sakura = farm.IsSakuraSlot(slot);
    const HatchRoll roll = Roll(egg, sakura, p.Luck());
    const auto choice = Mutations::AtHatch(roll.Mutation, egg.Lum, farm.Items.Potions > 0, farm.Items.Serums > 0);
    farm.Items.Potions -= choice.UsesPotion;
    farm.Items.Serums -= choice.UsesSerum;

    // EquippedCount runs before the new pet is in the list: with 2 equipped and a capacity of 3 it
    // is equipped at once, with 3 it is not.
    const PetRecord pet{.Id = farm.NextPetId++,
                        .S = egg.S,
                        .B = egg.B,
                        .M = static_cast<int>(choice.Mutation),
                        .Z = roll.Size,
                        .Eq = farm.EquippedCount() < farm.Capacity()};
    farm.Pets.push_back(pet);
    std::erase_if(farm.Eggs, [&](const EggRecord& record) { return record.Slot == slot; });
    ++farm.Stats.Hatched;
    const std::optional<double> reward = Discover(farm, pet);
    p.Recount();
    p.Dirty = true;

    ++Room.Totals.Hatches;
    Room.Totals.MonsterHatches += kind == EggKind::Monster;
    Room.Totals.SakuraHatches += sakura;
    Room.Totals.ExtinctHatches += kind == EggKind::Extinct;
    Room.Totals.LuminousHatches += choice.Mutation == Mutation::Luminous;
    Room.Totals.FracturedHatches += choice.UsesPotion;
    Room.Totals.ScrambledHatches += choice.UsesSerum;
    Room.Totals.SkeletalHatches += choice.Mutation == Mutation::Skeletal;
    // The start is worked back from the end: Ready 1000 and an incubation of 300 seconds give 700,
    // so a hatch at 1010 took 310.
    const double began = static_cast<double>(egg.Ready) - Economy::IncubationSeconds(farm, slot, kind, species->Rarity);
    Room.Emit<SimEventKind::Hatched>(
        p.UserId, {.Animal = {species->Index, choice.Mutation, reward.has_value()}, .Id = pet.Id, .From = kind});
    // This writes into the event just emitted, so no other event may be emitted in between.
    Room.Events.back().Took = std::max(0.0, Room.UtcNow - began);
    if (egg.Inf)
    {
        FarmRules::Add(farm.Items.Parasites, 1);
        ++Room.Totals.ParasitesFound;
        Room.Emit<SimEventKind::ParasiteFound>(p.UserId, {.Animal = species->Index, .Parasites = farm.Items.Parasites, .At = {p.Plot, slot}});
    }
    return Ok;
}

/// Size and mutation. Eggs of some origins have a last roll of their own that beats the others.
HatchRoll HatchFeature::Roll(const EggRecord& egg, bool sakura, double luck)
{
    const EggKind kind = egg.Kind();
    const bool night = Room.Night();
    const Mutations::Origin origin{.Monster = kind == EggKind::Monster,
                                   .Sakura = sakura,
                                   .Blossom = kind != EggKind::Monster && egg.B == ValleyLayout::BlossomBiome};
    HatchRoll roll = EggRolls::Hatch(_rng, _specialRng, night, origin, luck);
    // The three checks from here on ask for different egg kinds, so at most one of them can
    // replace the mutation. The kind is tested first, and a stream moves on only for eggs that
    // qualify.
    if (kind == EggKind::Extinct && EggRolls::Skeletal(_extinctRng, luck))
        roll.Mutation = Mutation::Skeletal;
    if (kind == EggKind::Nest && DimensionLayout::IsDimensionBiome(egg.B) && EggRolls::Spectral(_spectralRng, night, luck))
    {
        roll.Mutation = Mutation::Spectral;
        ++Room.Totals.SpectralHatches;
    }
    if (kind == EggKind::Pumpkin && EggRolls::Zombified(_zombieRng, luck))
    {
        roll.Mutation = Mutation::Zombified;
        ++Room.Totals.ZombifiedHatches;
    }
    return roll;
}

}
