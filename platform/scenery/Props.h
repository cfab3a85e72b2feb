#pragma once

#include <span>

#include "engine/world/Object.h"
#include "platform/scenery/Scenery.h"

/// Small things that make a place somebody's. Each stands on the ground and looks along +z.
namespace Zuvo::Platform::Props
{

std::span<const Piece> SleepingCat();
std::span<const Piece> SittingCat();
std::span<const Piece> Owl();           ///< For whatever it sits on.
std::span<const Piece> Cushions();      ///< Three on a blanket, 2 m across.
std::span<const Piece> TeaThings();     ///< Pot and mugs, for a table.
std::span<const Piece> Planter();       ///< A box of flowers, 1 m along x.
std::span<const Piece> Telescope();
std::span<const Piece> Stall();         ///< A counter under a striped awning, 2.8 m along x and 1.2 m deep.
std::span<const Piece> Barrel();
std::span<const Piece> Parcels();       ///< A pile.
std::span<const Piece> Books();         ///< A pile.
std::span<const Piece> TeaTable();      ///< A small round table with two stools, 2 m along x.

/// One that stands somewhere. Server and clients read the same tables, so that they stop at the same things.
struct Spot
{
    std::span<const Piece> (*Look)();
    Vec3 Position;
    float Heading = 0.0f;
    Vec3 Solid{0.0f};      ///< Width, height and depth of the box nobody walks through; none for what lies flat or stands high.
    float Light = 0.0f;    ///< Metres that its lanterns reach.
};
void AddSolids(Object& world, std::span<const Spot> spots);
void AddLooks(Scenery& scenery, std::span<const Spot> spots);
void AddLights(Object& world, std::span<const Spot> spots);

}
