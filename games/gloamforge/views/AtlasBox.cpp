/*
 * Appends textured boxes to a caller's mesh data, and keeps a refillable mesh without shadows on a
 * child object. `Refill` empties that mesh and hands out its data, which `AtlasBox` or other code
 * can then fill.
 */
#include "games/gloamforge/views/AtlasBox.h"

#include "games/gloamforge/blocks/SquareLayer.h"
#include "games/gloamforge/blocks/atlas/BlockAtlas.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

constexpr float TilePixels = 16.0f;

struct Side
{
    Vec3 Out, Up;
};
constexpr Side BoxSides[] = {{{0, 0, 1}, {0, 1, 0}}, {{0, 0, -1}, {0, 1, 0}}, {{1, 0, 0}, {0, 1, 0}},
                             {{-1, 0, 0}, {0, 1, 0}}, {{0, 1, 0}, {0, 0, 1}}, {{0, -1, 0}, {0, 0, 1}}};

float Along(const Vec3& size, const Vec3& axis)
{
    // The absolute value drops the axis's sign, so (0, 0, -1) and the negative results of a cross
    // product still give a positive length.
    return glm::dot(size, glm::abs(axis));
}

}

void AtlasBox(MeshData& mesh, const Vec3& min, const Vec3& max, int tile, int x, int y)
{
    constexpr float Inset = 0.02f / BlockAtlas::Size;
    const Vec3 half = (max - min) * 0.5f, middle = (min + max) * 0.5f;
    // `most` is what is left of the tile after the corner. With x = 4, a side of 0.5 m shows
    // pixels 4 to 12, while one of 1 m wants 16 pixels, gets 12 and ends at the tile's edge.
    const Vec2 corner(x, y), most = glm::max(TilePixels - corner, 1.0f);
    for (const auto& [out, up] : BoxSides)
    {
        const float halfWidth = Along(half, glm::cross(out, up)), halfHeight = Along(half, up);
        const Vec2 far = corner + glm::clamp(Vec2(halfWidth, halfHeight) * 2.0f * TilePixels, Vec2(1.0f), most);
        AddQuad(mesh, middle + out * Along(half, out), out, up, halfWidth, halfHeight, BlockAtlas::TileUv(tile, corner.x, corner.y) + Inset,
                BlockAtlas::TileUv(tile, far.x, far.y) - Inset);
    }
}

LiveMesh::LiveMesh(Object& root, const char* name, std::shared_ptr<Material> material)
    : _renderer(root.AddChild(name).Add<MeshRenderer>(MakeMesh(name), std::move(material)))
{
    _renderer.Casting = ShadowCasting::Off;
    _renderer.ReceivesShadows = false;
}

MeshData& LiveMesh::Refill()
{
    MeshData& data = _renderer.Mesh->Edit();
    data.Clear();
    return data;
}

}
