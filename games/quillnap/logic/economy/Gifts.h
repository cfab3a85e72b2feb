#pragma once

#include "games/quillnap/logic/economy/Economy.h"

/// Eggs that quests give. Without a free incubator a farm owes itself the egg; with too many owed, it gets a lab ticket.
namespace Zuvo::Games::Quillnap::Logic::Gifts
{

// In place of an incubator's slot, where an event tells what became of a gift
inline constexpr int OwedSlot = -1, TicketSlot = -2;

bool CanOwe(const FarmState& farm);
EggKind KindOf(const Species* species);
/// The whole time of a gift in that incubator; 20 minutes for an unknown species.
template <typename Farm>
double Seconds(const Farm& farm, int slot, const Species* species)
{
    return Economy::IncubationSeconds(farm, slot, KindOf(species), species ? species->Rarity : Rarity::Common);
}

}
