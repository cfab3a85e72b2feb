#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "games/quillnap/logic/economy/Economy.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// A pet of a farm, or a mount: a mount keeps the id of the pet that it was.
struct PetRecord
{
    int Id = 0;         ///< unique among the farm's pets and mounts, never used again
    std::string S;      ///< species id, such as "meadow.chick"
    int B = 0;          ///< biome that its egg came from
    int M = 0;          ///< number of its mutation
    double Z = 1.0;     ///< size factor
    int St = 0;         ///< stars
    bool Eq = false;    ///< stands in the pen and pays income; never true for a mount
    bool Malformed = false;

    Logic::Mutation Mutation() const { return static_cast<Logic::Mutation>(std::clamp(M, 0, 255)); }
    /// Null for an id that this version does not know.
    const Logic::Species* Species() const;
    bool operator==(const PetRecord&) const = default;
};

/// An egg in an incubator.
struct EggRecord
{
    int Slot = 0;
    std::string S;        ///< species id of what will hatch
    int B = 0;            ///< biome that it came from
    int64_t Ready = 0;    ///< UTC second from which it may hatch, so eggs go on while their owner is away
    int K = 0;            ///< number of its kind
    bool Inf = false;     ///< a parasite comes out with the pet
    bool Lum = false;     ///< hatches luminous
    bool Malformed = false;

    /// A number without a meaning counts as a nest egg.
    EggKind Kind() const { return static_cast<EggKind>(K >= 1 && K <= 7 ? K : 0); }
    bool operator==(const EggRecord&) const = default;
};

/// What a farm holds by number.
struct FarmItems
{
    int Crystals = 0;
    int Parasites = 0;
    int Chests = 0;
    int Tokens = 0;
    int Potions = 0;
    int Charms = 0;
    int Luminous = 0;    ///< items that make an egg luminous
    int RiftEggs = 0;    ///< rift eggs still to be given
    int Samples = 0;
    int DroneParts = 0;
    int SpeedBoosts = 0;
    int LuckBoosts = 0;
    int Serums = 0;
    int LabTickets = 0;    ///< lab eggs still to be given
    int Butterflies = 0;
    int Essences = 0;
    int Stars = 0;
    int Candy = 0;
    int Tickets = 0;    ///< rides on the train

    bool operator==(const FarmItems&) const = default;
};

/// Over a farm's whole life.
struct FarmStats
{
    int64_t Hatched = 0;
    int64_t Stolen = 0;      ///< eggs that this player stole from farms
    int64_t Lost = 0;        ///< eggs stolen from this farm
    int64_t Caught = 0;      ///< by guardians
    int64_t Snatched = 0;    ///< eggs taken out of other players' hands

    bool operator==(const FarmStats&) const = default;
};

/// Everything that outlives a visit to a room. A copy is independent of its source; two farms are equal when all they hold
/// is. `FarmRules` says which farms may be played and saved.
struct FarmState
{
    static constexpr std::string_view FirstPet = "meadow.chick";

    int V = 6;    ///< format version
    double Money = 0.0;
    double Speed = 0.0;    ///< trained; metres a second follow from it by a curve
    int Treadmill = 0;
    int Trails = 1;    ///< one bit for each trail owned
    int Pen = 0;
    int Incubators = Economy::StartIncubators;
    int Lock = 0;
    int Traps = Economy::StartTraps;
    int Rebirths = 0;
    int BestBiome = 0;    ///< the farthest of the valley reached through an open gate
    int NextPetId = 1;
    std::vector<PetRecord> Pets;
    std::vector<EggRecord> Eggs;
    std::vector<std::string> Index;    ///< species discovered
    FarmItems Items;
    bool Sakura = false;    ///< slot 0 is the faster sakura incubator
    int Mastery = 0;        ///< rifts won
    int LostParts = 0;      ///< bits 0 and 1: parts of the vault found
    bool Blaster = false;
    int Chompy = 0;    ///< bits 0 to 2: crates opened; bit 3: its egg given
    int LabPity = 0;
    int MechPoints = 0;
    std::vector<std::string> Owed;    ///< species of gift eggs that wait for a free incubator
    bool Forest = false;              ///< the wisps have led the player there
    int Tree = 0;                     ///< enchanted tree: eggs brought, 4 once it has bloomed
    bool Net = false;
    bool Lute = false;
    bool Mushrooms = false;    ///< the ring's secret egg was won
    std::vector<PetRecord> Mounts;
    int Echo = 0;    ///< bits 0 to 4: memories found; bit 5: the echo egg given
    FarmStats Stats;

    // What the reader of a save found missing or of the wrong type. A farm with any of these set is neither played nor saved.
    bool PetsMalformed = false;
    bool EggsMalformed = false;
    bool IndexMalformed = false;
    bool ItemsMalformed = false;
    bool SakuraMalformed = false;
    bool BlasterMalformed = false;
    bool OwedMalformed = false;
    bool ForestMalformed = false;
    bool NetMalformed = false;
    bool LuteMalformed = false;
    bool MushroomsMalformed = false;
    bool MountsMalformed = false;
    bool StatsMalformed = false;

    /// A new player's farm: one chick in the pen.
    static FarmState Fresh();

    const PetRecord* Pet(int id) const;
    PetRecord* Pet(int id) { return const_cast<PetRecord*>(std::as_const(*this).Pet(id)); }
    const PetRecord* Mount(int id) const;
    const EggRecord* EggIn(int slot) const;
    EggRecord* EggIn(int slot) { return const_cast<EggRecord*>(std::as_const(*this).EggIn(slot)); }
    int CountOf(std::string_view species) const;
    bool Discovered(std::string_view species) const;
    bool IsSakuraSlot(int slot) const { return slot == 0 && Sakura; }

    int EquippedCount() const;
    /// How many pets the pen holds.
    int Capacity() const;
    int BestTrail() const;
    int OwedCount() const { return static_cast<int>(Owed.size()); }
    int MountCount() const { return static_cast<int>(Mounts.size()); }
    bool TreeBloomed() const { return Tree > 3; }
    bool NeedsVaultParts() const { return !Blaster; }
    bool ChompyOwed() const;
    int MasteryLevel() const;
    /// Memories found, 0 to 5.
    int Memories() const;

    bool operator==(const FarmState&) const = default;
};

}
