#include "games/creative/logic/PlotOp.h"

#include <fmt/format.h>

namespace Zuvo::Games::Creative::Logic
{

std::string PlotBlock::ToString() const
{
    return fmt::format("#{} {}@{},{},{} r{}", Id, Kind, X, Y, Z, Rot);
}

std::string PlotOp::ToString() const
{
    constexpr std::string_view names[] = {"Place", "Remove", "Rotate"};
    return fmt::format("{} #{} by {}", names[static_cast<size_t>(Op)], Block.Id, By);
}

}
