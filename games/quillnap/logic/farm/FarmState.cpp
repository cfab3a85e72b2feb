/*
 * Builds a new player's farm and answers questions about a farm, either by searching its lists or
 * by handing its numbers to the economy and event rules. Nothing is cached, so each answer follows
 * the fields as they are now. The non-const `Pet` and `EggIn` of the header go through the const
 * ones here.
 */
#include "games/quillnap/logic/farm/FarmState.h"

#include "games/quillnap/logic/economy/Economy.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/events/ChompyRules.h"
#include "games/quillnap/logic/events/EchoRules.h"
#include "games/quillnap/logic/events/RiftRules.h"

namespace Zuvo::Games::Quillnap::Logic
{

namespace
{

/// The first record with this value, or null.
template <typename Record>
const Record* FirstWith(const std::vector<Record>& records, int Record::*field, int value)
{
    // The result points into the vector itself, so it must not be kept across a change that adds
    // or removes records.
    const auto found = std::ranges::find(records, value, field);
    return found == records.end() ? nullptr : &*found;
}

}

const Species* PetRecord::Species() const { return SpeciesCatalog::ById(S); }

FarmState FarmState::Fresh()
{
    FarmState farm;
    // The first pet takes id 1, and `Validate` wants each pet's id below `NextPetId`.
    farm.NextPetId = 2;
    farm.Pets.push_back({.Id = 1, .S = std::string(FirstPet), .Eq = true});
    farm.Index.emplace_back(FirstPet);
    return farm;
}

const PetRecord* FarmState::Pet(int id) const { return FirstWith(Pets, &PetRecord::Id, id); }
const PetRecord* FarmState::Mount(int id) const { return FirstWith(Mounts, &PetRecord::Id, id); }
const EggRecord* FarmState::EggIn(int slot) const { return FirstWith(Eggs, &EggRecord::Slot, slot); }
bool FarmState::Discovered(std::string_view species) const { return std::ranges::find(Index, species) != Index.end(); }

int FarmState::CountOf(std::string_view species) const
{
    // Counts pets in and out of the pen, but not mounts.
    return static_cast<int>(std::ranges::count(Pets, species, &PetRecord::S));
}
int FarmState::EquippedCount() const { return static_cast<int>(std::ranges::count(Pets, true, &PetRecord::Eq)); }
int FarmState::Capacity() const { return Economy::PenCapacity(Pen); }
int FarmState::BestTrail() const { return Economy::BestTrail(Trails); }
bool FarmState::ChompyOwed() const { return ChompyRules::Owed(Chompy); }
int FarmState::MasteryLevel() const { return RiftRules::MasteryLevel(Mastery); }
int FarmState::Memories() const { return EchoRules::Count(Echo); }

}
