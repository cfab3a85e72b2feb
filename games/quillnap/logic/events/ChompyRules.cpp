/*
 * Counts the opened crates in a farm's mask, ignoring the egg bit.
 */
#include "games/quillnap/logic/events/ChompyRules.h"

#include <bit>

namespace Zuvo::Games::Quillnap::Logic
{

int ChompyRules::OpenedCount(int mask) { return std::popcount(static_cast<unsigned>(mask & CratesMask)); }

}
