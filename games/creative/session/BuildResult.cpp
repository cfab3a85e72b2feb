/*
 * Translates between the text codes of the plot's rules and history and the results sent to
 * builders. Both directions use the position in Keys, so it must match the enum entry for entry.
 */
#include "games/creative/session/BuildResult.h"

#include <algorithm>
#include <array>

namespace Zuvo::Games::Creative
{

namespace
{

/// In the order of the results.
constexpr std::array<std::string_view, 16> Keys = {"ok",        "not_allowed", "out_of_bounds", "spawn",        "occupied", "limit",
                                                   "kind_limit", "not_found",  "too_far",       "player_there", "too_fast", "changed",
                                                   "nothing",   "not_now",     "loading",       "bad_request"};

/// Only the server's own rules know these, a plot never answers them.
constexpr bool IsOfPlot(BuildResult result)
{
    return result <= BuildResult::NotFound || result == BuildResult::Changed || result == BuildResult::Nothing;
}

}

std::string_view BuildResults::Key(BuildResult result)
{
    const auto index = static_cast<size_t>(result);
    return index < Keys.size() ? Keys[index] : Keys[0];
}

BuildResult BuildResults::From(std::string_view code)
{
    // A code that isn't listed, such as "duplicate_id", gives 16, which is past BadRequest and so
    // ends as BadRequest. "too_far" is listed but not the plot's to answer, and ends there too.
    const auto result = static_cast<BuildResult>(std::ranges::find(Keys, code) - Keys.begin());
    return IsOfPlot(result) ? result : BuildResult::BadRequest;
}

}
