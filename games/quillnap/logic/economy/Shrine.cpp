/*
 * Finds a farm's best earner of each of two species and fuses two pets into one of a third. Pick
 * points into the farm's own pets, and either pointer is null when that species is missing. Fuse
 * only builds the new record; the farm and both givers stay as they are.
 */
#include "games/quillnap/logic/economy/Shrine.h"

#include <algorithm>

#include "games/quillnap/logic/economy/Economy.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"

namespace Zuvo::Games::Quillnap::Logic::Shrine
{

const PetRecord* Best(const FarmState& farm, const Species& species)
{
    const PetRecord* best = nullptr;
    for (const PetRecord& pet : farm.Pets)
    {
        if (pet.S != species.Id)
            continue;
        // The 1.0 lets the first match win and keeps the id comparison from reaching a null best.
        // Equal incomes go to the lower id, whatever the order of the pets.
        const double more = best ? Economy::PetIncome(pet) - Economy::PetIncome(*best) : 1.0;
        if (more > 0.0 || (more == 0.0 && pet.Id < best->Id))
            best = &pet;
    }
    return best;
}

Pair Pick(const FarmState& farm) { return {Best(farm, SpeciesCatalog::Archon), Best(farm, SpeciesCatalog::Burner)}; }

PetRecord Fuse(const PetRecord& a, const PetRecord& b, int id)
{
    PetRecord fused;
    fused.Id = id;
    fused.S = SpeciesCatalog::Aetheron.Id;
    fused.B = std::max(a.B, b.B);
    // On equal income the mutation of a stays.
    fused.M = Mutations::Better(b.Mutation(), a.Mutation()) ? b.M : a.M;
    fused.Z = std::max(a.Z, b.Z);
    fused.St = std::max(a.St, b.St);
    fused.Eq = a.Eq || b.Eq;
    return fused;
}

}
