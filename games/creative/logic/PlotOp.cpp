/*
 * Puts blocks and edits into one line of text; an edit shows just its block's id, without cell or
 * rotation.
 */
#include "games/creative/logic/PlotOp.h"

#include <boost/describe/enum_to_string.hpp>
#include <fmt/format.h>

namespace Zuvo::Games::Creative::Logic
{

std::string PlotBlock::ToString() const
{
    return fmt::format("#{} {}@{},{},{} r{}", Id, Kind, X, Y, Z, Rot);
}

std::string PlotOp::ToString() const
{
    return fmt::format("{} #{} by {}", boost::describe::enum_to_string(Op, "?"), Block.Id, By);
}

}
