/*
 * Builds the lantern, the parcel and the cup from short lists of simple shapes, each under a new
 * child of the given parent, which the caller gets back to move, hide or light.
 */
#include "games/townlife/world/CarriedThings.h"

#include "platform/scenery/Lamps.h"

namespace Zuvo::Games::TownLife
{

using namespace Platform;

namespace
{

using enum Shape;

Object& Make(Object& parent, const char* name, const Vec3& position, std::span<const Piece> pieces)
{
    Object& thing = parent.AddChild(name);
    thing.SetLocalPosition(position);
    // The parts are laid around zero, since the child itself carries the position; moving it later
    // moves them all.
    Scenery parts;
    parts.Add(pieces, Zero);
    parts.FinishCells(thing, name);
    return thing;
}

}

Object& MakeLantern(Object& parent, const Vec3& position, float size, bool lit)
{
    // The glass has its middle at the origin and everything scales with `size`: at 0.55 the glass
    // is 0.385 high.
    const Piece pieces[] = {{Cube, 0x1F1C24, {0, -0.45f * size, 0}, Vec3(0.7f, 0.1f, 0.7f) * size},
                            {Cube, lit ? 0xFFC857u : 0x5A4A2Au, Zero, Vec3(0.5f, 0.7f, 0.5f) * size, Zero, lit ? Glows : 0.15f},
                            {Cone, 0x1F1C24, {0, 0.35f * size, 0}, Vec3(0.72f, 0.35f, 0.72f) * size}};
    Object& lantern = Make(parent, "Lantern", position, pieces);
    if (lit)
        Lamps::AddLight(lantern, "Glow", Zero, Lamps::Warm, 4.5f, 1.2f);
    return lantern;
}

Object& MakeParcel(Object& parent, const Vec3& position)
{
    // The ribbon is 0.02 wider and higher than the box, so it stands out by 0.01 all around and
    // does not vanish inside it.
    constexpr Piece Pieces[] = {{Cube, 0xB98B5A, {0, 0, 0}, {0.45f, 0.32f, 0.36f}},
                                {Cube, 0xC23B3B, {0, 0, 0}, {0.47f, 0.34f, 0.05f}}};
    return Make(parent, "Parcel", position, Pieces);
}

Object& MakeCup(Object& parent, const Vec3& position)
{
    constexpr Piece Pieces[] = {{Cylinder, 0xF0EDE6, {0, 0, 0}, {0.18f, 0.12f, 0.18f}, Vec3(0.0f), 0.6f},
                                {Ball, 0x999999, {0, 0.18f, 0}, {0.08f, 0.08f, 0.08f}, Vec3(0.0f), Glows}};
    return Make(parent, "Cup", position, Pieces);
}

}
