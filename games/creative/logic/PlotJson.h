#pragma once

#include <optional>
#include <span>
#include <vector>

#include <boost/json/array.hpp>
#include <boost/json/object.hpp>
#include <boost/json/value.hpp>

#include "games/creative/logic/PlotOp.h"

/// The form in which plots are kept, and edits sent to where they are kept. Nobody else writes or reads it.
namespace Zuvo::Games::Creative::Logic::PlotJson
{

/// Entries without a whole number where one belongs are left out; whether the others can stand, the plot decides.
std::vector<PlotBlock> ParseBlocks(const boost::json::value& blocks);
boost::json::array WriteBlocks(std::span<const PlotBlock> blocks);

// Edits travel with how long ago they were made, up to ten minutes. `now` is by the clock of their `At`
/// None for what is no edit.
std::optional<PlotOp> ReadOp(const boost::json::value& op, double now);
boost::json::array WriteOps(std::span<const PlotOp> ops, double now);

}
