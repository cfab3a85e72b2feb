#pragma once

#include <optional>
#include <vector>

#include "games/mystery/logic/StationPlan.h"
#include "platform/scenery/Scenery.h"

/// What makes a station's rooms look lived in.
namespace Zuvo::Games::Mystery::Furniture
{

using namespace Logic;
using Platform::Scenery;

struct Model;

/// One that stands with its back to a wall. Servers know it too: nobody walks through it.
struct Piece
{
    const Model* Look;
    Vec3 Position;    ///< On the floor, at the wall.
    float Heading;    ///< Into the room.

    Vec3 Center() const;
    Vec3 Size() const;
};

/// Clear of doors, spots and the ways between them.
std::vector<Piece> Of(const StationPlan& plan, const Room& room);
/// Where a lamp shines from; none for everything else.
std::optional<Vec3> ShadeOf(const Piece& piece);
void Show(Scenery& parts, const Piece& piece, const StationLook& look, const Color& accent);

/// Where players work. Places are relative to the spot.
void ShowSpot(Scenery& parts, const Spot& spot, const StationLook& look, const Color& accent);

void LayFloor(Scenery& parts, const Area& area, const Color& tint, const Color& accent, float plate);
void LayCorridor(Scenery& parts, const Corridor& c, const Color& tint, const Color& accent);

}
