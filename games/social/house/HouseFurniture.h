#pragma once

#include <span>
#include <string_view>

#include "platform/scenery/Pieces.h"

namespace Zuvo::Games::Social
{

/// What can stand in a house, by its id in the catalogue of decor. Its front looks along its own −z; everything is measured from
/// the middle of its footprint, on the floor.
struct Furniture
{
    std::string_view Id;
    int W = 1, D = 1;                   ///< Tiles along x and z, unturned.
    bool Solid = true;                  ///< Nobody walks through. Rugs, seats and small things are not.
    float Height = 1.0f;                ///< Metres, of what is solid.
    std::span<const Vec3> Seats = {};
    std::span<const Platform::Piece> Look = {};
    uint32_t Light = 0;                 ///< What it lights its surroundings with, as 0xRRGGBB; 0 for no light.

    /// An unknown id is a plain block.
    static const Furniture& Of(std::string_view id);
};

}
