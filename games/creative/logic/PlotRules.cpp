/*
 * Searches the short lists of the header for kinds and their limits.
 */
#include "games/creative/logic/PlotRules.h"

#include <algorithm>

namespace Zuvo::Games::Creative::Logic
{

int PlotRules::KindIndex(std::string_view kind)
{
    const auto found = std::ranges::find(Kinds, kind);
    return found == Kinds.end() ? -1 : static_cast<int>(found - Kinds.begin());
}

std::string_view PlotRules::KindAt(int index)
{
    return index >= 0 && index < static_cast<int>(Kinds.size()) ? Kinds[static_cast<size_t>(index)] : std::string_view();
}

int PlotRules::MostOf(std::string_view kind)
{
    // A kind without an entry, even an unknown one, gets the limit of the whole plot: 16 for
    // "lantern", 500 for "brick".
    const auto limit = std::ranges::find(KindLimits, kind, &KindLimit::Kind);
    return limit == KindLimits.end() ? MaxBlocks : limit->Most;
}

}
