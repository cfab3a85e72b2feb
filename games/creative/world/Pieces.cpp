/*
 * Builds the wedge, gourd and plate meshes in code and turns tables of coloured pieces into drawn
 * objects. AddPieces resolves each piece to a shared mesh, a material and a matrix, and collects
 * these in a Parts list. ShowParts then merges the list into one mesh on a new child. Collect
 * everything that belongs together before that call, since each call with something to show adds
 * another child.
 */
#include "games/creative/world/Pieces.h"

#include "platform/core/PrimitiveMeshes.h"
#include "platform/core/ZuvoMaterials.h"

namespace Zuvo::Games::Creative
{

using namespace Platform;

namespace
{

std::shared_ptr<Mesh> MakeWedge()
{
    MeshData data;
    data.Clear();
    // Each face brings its own corners, shared with no other face, so normals aren't blended
    // across the edges. Triangles fan out from the first corner: with first = 4, four corners give
    // 4, 5, 6 and 4, 5 + 1, 7. Keep the order of the corners, as it decides which side is the
    // outside.
    const auto face = [&](std::initializer_list<Vec3> corners)
    {
        const auto first = static_cast<uint32_t>(data.Positions.size());
        data.Positions.insert(data.Positions.end(), corners);
        for (uint32_t i = 2; i < corners.size(); ++i)
            data.Triangles[0].insert(data.Triangles[0].end(), {first, first + i - 1, first + i});
    };
    constexpr float h = 0.5f;
    face({{-h, -h, -h}, {h, -h, -h}, {h, -h, h}, {-h, -h, h}});    // floor
    face({{-h, -h, h}, {h, -h, h}, {h, h, h}, {-h, h, h}});        // back
    face({{-h, -h, -h}, {-h, h, h}, {h, h, h}, {h, -h, -h}});      // slope
    face({{-h, -h, -h}, {-h, -h, h}, {-h, h, h}});
    face({{h, -h, -h}, {h, h, h}, {h, -h, h}});
    data.RecalculateNormals();
    return MakeMesh("Wedge", std::move(data));
}

std::shared_ptr<Mesh> MakePlate()
{
    MeshData data;
    data.Clear();
    // The half turn is baked into the vertices, so that a piece with no Turn of its own already
    // faces +z.
    data.Append(PrimitiveMeshes::Get(PrimitiveType::Quad)->Data(), 0, Compose(Zero, AngleAxis(180, Up), One), 0);
    return MakeMesh("Plate", std::move(data));
}

std::shared_ptr<Mesh> MakeGourd()
{
    // Keep the ribs even: wide and narrow ones alternate, and rib 9 (wide) closes the circle
    // against rib 0 (narrow).
    constexpr int ribs = 10, rings = 4;
    MeshData data;
    data.Clear();
    for (int ring = 0; ring <= rings; ++ring)
        for (int rib = 0; rib < ribs; ++rib)
        {
            const float rise = 180.0f * static_cast<float>(ring) / rings, width = std::sin(rise * DegToRad) * (rib % 2 ? 0.5f : 0.445f);
            // Drawn in at the stem and the foot
            const float height = -std::cos(rise * DegToRad) * (ring == 0 || ring == rings ? 0.4f : 0.5f);
            data.Positions.push_back(HeadingVector(360.0f * static_cast<float>(rib) / ribs) * width + Up * height);
        }
    for (uint32_t ring = 0; ring < rings; ++ring)
        for (uint32_t rib = 0; rib < ribs; ++rib)
        {
            // The outer rings are points: one triangle there, not two
            const uint32_t a = ring * ribs + rib, b = ring * ribs + (rib + 1) % ribs;
            if (ring > 0)
                data.Triangles[0].insert(data.Triangles[0].end(), {a, b, a + ribs});
            if (ring < rings - 1)
                data.Triangles[0].insert(data.Triangles[0].end(), {b, b + ribs, a + ribs});
        }
    data.RecalculateNormals();
    return MakeMesh("Gourd", std::move(data));
}

}

const std::shared_ptr<Mesh>& MeshOf(Shape shape)
{
    // All three are built on the first call, whatever its shape, and kept, so the returned
    // references stay valid.
    static const std::shared_ptr<Mesh> wedge = MakeWedge(), gourd = MakeGourd(), plate = MakePlate();
    switch (shape)
    {
    case Shape::Cube: return PrimitiveMeshes::Get(PrimitiveType::Cube);
    case Shape::Cylinder: return PrimitiveMeshes::Get(PrimitiveType::Cylinder);
    case Shape::Sphere: return PrimitiveMeshes::LowSphere();
    case Shape::Cone: return PrimitiveMeshes::Cone();
    case Shape::Wedge: return wedge;
    case Shape::Gourd: return gourd;
    case Shape::Plate: break;
    }
    return plate;
}

const std::shared_ptr<Material>& MaterialOf(uint32_t tint, float smoothness)
{
    // The exact comparison works because Glows is passed on unchanged; it marks a choice and never
    // reaches Lit as a smoothness.
    return smoothness == Glows ? ZuvoMaterials::Glow(Color::Hex(tint)) : ZuvoMaterials::Lit(Color::Hex(tint), smoothness);
}

void AddPiece(Parts& parts, const Piece& piece, const Mat4& place)
{
    // The place stands on the left and so acts last: a piece at (0, 1, 0) in a place moved by (10,
    // 0, 0) ends at (10, 1, 0).
    parts.push_back({MeshOf(piece.Form), MaterialOf(piece.Tint, piece.Smoothness), place * Compose(piece.Position, Euler(piece.Turn), piece.Scale)});
}

void AddPieces(Parts& parts, std::span<const Piece> pieces, const Mat4& place)
{
    for (const Piece& piece : pieces)
        AddPiece(parts, piece, place);
}

void ShowParts(Object& parent, const char* name, const Parts& parts, bool shadows)
{
    MeshMerge::MaterialList materials;
    if (auto mesh = MeshMerge::Combine(parts, materials, name))
        MeshMerge::Place(parent.AddChild(name), std::move(mesh), std::move(materials), shadows);
}

}
