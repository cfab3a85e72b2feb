/*
 * Tells whether a farm may owe itself one more egg and which kind of egg a gift's species counts
 * as.
 */
#include "games/quillnap/logic/economy/Gifts.h"

#include "games/quillnap/logic/farm/FarmRules.h"

namespace Zuvo::Games::Quillnap::Logic::Gifts
{

bool CanOwe(const FarmState& farm) { return farm.OwedCount() < FarmRules::MaxOwed; }

EggKind KindOf(const Species* species)
{
    // A null species is allowed and counts as Experiment.
    const bool secret = species && (species->Source == SpeciesSource::MushroomRing || species->Source == SpeciesSource::Echo);
    return secret ? EggKind::Secret : EggKind::Experiment;
}

}
