#pragma once

#include <cstdint>
#include <memory>

#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"

namespace Zuvo::Platform
{

enum class Shape : uint8_t
{
    Cube,        ///< Side 1.
    Cylinder,    ///< Diameter 1, height 2.
    Sphere,      ///< Diameter 1.
    Ball,        ///< The same with fewer faces, for small things.
    Cone,        ///< Stands on its base of diameter 1, 1 high.
    Roof,        ///< Stands on a base of side 1; the ridge runs along x, 1 above it.
    Wedge,       ///< A ramp over a square of side 1, rising toward +z.
    Gourd,       ///< A ribbed ball of diameter 1.
    Plate        ///< A flat square of side 1, seen from +z alone.
};

/// As a piece's smoothness: it shines in its own colour.
inline constexpr float Glows = -1.0f;

/// A coloured shape. Tables of these are furniture, lamps, blocks and cats; a `Scenery` shows them.
struct Piece
{
    Shape Form;
    uint32_t Tint;    ///< 0xRRGGBB.
    Vec3 Position, Scale;
    Vec3 Turn{0.0f};    ///< Degrees.
    float Smoothness = 0.15f;
};

const std::shared_ptr<Mesh>& MeshOf(Shape shape);
const std::shared_ptr<Material>& MaterialOf(uint32_t tint, float smoothness = 0.15f);

}
