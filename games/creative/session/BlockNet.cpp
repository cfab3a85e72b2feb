/*
 * Packs a block of the plot into the small form for the network.
 */
#include "games/creative/session/BlockNet.h"

#include <algorithm>

#include "games/creative/logic/PlotRules.h"

namespace Zuvo::Games::Creative
{

BlockNet BlockNet::From(const Logic::PlotBlock& block)
{
    // Coordinates inside the plot end at 34 and fit a byte. An unknown kind is sent as 0.
    return {block.Id,
            static_cast<uint8_t>(block.X),
            static_cast<uint8_t>(block.Y),
            static_cast<uint8_t>(block.Z),
            static_cast<uint8_t>(std::max(0, Logic::PlotRules::KindIndex(block.Kind))),
            static_cast<uint8_t>(block.Rot)};
}

}
