#pragma once

#include <cstdint>
#include <memory>

#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"

namespace Zuvo::Games::Social
{

enum class Shape : uint8_t
{
    Cube,        ///< Side 1.
    Cylinder,    ///< Diameter 1, height 2.
    Sphere,      ///< Diameter 1.
    Ball,        ///< The same with fewer faces, for small things.
    Cone,        ///< Stands on its base of diameter 1, 1 high.
    Roof         ///< Stands on a base of side 1; the ridge runs along x, 1 above it.
};

/// As a piece's smoothness: it shines in its own colour.
inline constexpr float Glows = -1.0f;

/// A coloured shape. Everything in the social spaces is put together from them: tables of these are furniture, lamps and cats.
struct Piece
{
    Shape Form;
    uint32_t Tint;    ///< 0xRRGGBB.
    Vec3 Position, Scale;
    Vec3 Turn{0.0f};    ///< Degrees.
    float Smoothness = 0.15f;
};

const std::shared_ptr<Mesh>& MeshOf(Shape shape);
const std::shared_ptr<Material>& MaterialOf(const Piece& piece);

}
