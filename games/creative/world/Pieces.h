#pragma once

#include <span>
#include <vector>

#include "platform/core/MeshMerge.h"

namespace Zuvo::Games::Creative
{

enum class Shape : uint8_t
{
    Cube,        ///< Side 1.
    Cylinder,    ///< Diameter 1, height 2.
    Sphere,      ///< Diameter 1.
    Cone,        ///< Stands on its base of diameter 1, 1 high.
    Wedge,       ///< A ramp over a square of side 1, rising toward +z.
    Gourd,       ///< A ribbed sphere of diameter 1.
    Plate        ///< A flat square of side 1, seen from +z alone.
};

/// As a piece's smoothness: it shines in its own colour.
inline constexpr float Glows = -1.0f;

/// A coloured shape. Blocks and the island are tables of these.
struct Piece
{
    Shape Form;
    uint32_t Tint;    ///< 0xRRGGBB.
    Vec3 Position, Scale;
    Vec3 Turn{0.0f};    ///< Degrees.
    float Smoothness = 0.15f;
};

/// What becomes one mesh.
using Parts = std::vector<Platform::MeshMerge::Part>;

const std::shared_ptr<Mesh>& MeshOf(Shape shape);
const std::shared_ptr<Material>& MaterialOf(uint32_t tint, float smoothness = 0.15f);

void AddPiece(Parts& parts, const Piece& piece, const Mat4& place = Mat4(1.0f));
void AddPieces(Parts& parts, std::span<const Piece> pieces, const Mat4& place = Mat4(1.0f));
/// One mesh, on a new child. None when there is nothing to show.
void ShowParts(Object& parent, const char* name, const Parts& parts, bool shadows = true);

}
