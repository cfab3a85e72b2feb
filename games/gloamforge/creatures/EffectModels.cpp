/*
 * Makes the meshes, pictures and materials of effects around creatures and players. Block meshes
 * come from a table of six faces that `BlockData` turns into corners, normals and places in the
 * atlas; the worn pumpkin changes two of those faces. The ring is computed as a band, and its
 * picture and the halo's are painted pixel by pixel. What the public functions share is made at
 * its first use and kept in statics, so callers get the same object again, and changing it changes
 * it for all.
 */
#include "games/gloamforge/creatures/EffectModels.h"

#include <array>
#include <map>
#include <span>

#include "games/gloamforge/blocks/atlas/BlockAtlas.h"
#include "games/gloamforge/creatures/skins/SkinPainting.h"
#include "games/gloamforge/logic/world/BlockTiles.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Gloamforge::EffectModels
{

using namespace Platform;
namespace BlockTiles = Logic::BlockTiles;

namespace
{

/// A face's corner at its lower left, and the ways to its upper left and lower right. In the order of `BlockTiles`.
struct BlockFace
{
    Vec3 Corner, Up, Right;
};
// The sides are +x, −x, +y, −y, +z, −z. `Up` crossed with `Right` has to point outward, as
// `BlockData` takes that for the normal: in the first row, y cross z is +x.
const BlockFace BlockFaces[] = {
    {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}},
    {{0, 0, 1}, {0, 1, 0}, {0, 0, -1}},
    {{0, 1, 1}, {1, 0, 0}, {0, 0, -1}},
    {{0, 0, 0}, {1, 0, 0}, {0, 0, 1}},
    {{1, 0, 1}, {0, 1, 0}, {-1, 0, 0}},
    {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}},
};

/// `inset`: pixels that are left out on each side of a picture. `tileOf`: by face.
template <typename TileOf>
MeshData BlockData(std::span<const BlockFace> faces, float inset, const TileOf& tileOf)
{
    MeshData data;
    data.Clear();
    for (int face = 0; face < static_cast<int>(faces.size()); ++face)
    {
        const auto& [corner, up, right] = faces[face];
        const int tile = tileOf(face);
        const auto first = static_cast<uint32_t>(data.Positions.size());
        // Lower left, upper left, upper right, lower right; the two triangles below count on this
        // order.
        for (const Vec2& at : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)})
        {
            // Half a block is taken off to centre it: the corner (1, 0, 0) comes to (0.5, −0.5,
            // −0.5).
            data.Positions.push_back(corner + right * at.x + up * at.y - 0.5f);
            data.Normals.push_back(glm::cross(up, right));
            // An inset of 0.5 runs from pixel 0.5 to 15.5, which keeps off the tiles next to it in
            // the atlas.
            const Vec2 pixel = inset + at * (16.0f - 2.0f * inset);
            data.Uvs.push_back(BlockAtlas::TileUv(tile, pixel.x, pixel.y));
        }
        data.Triangles[0].insert(data.Triangles[0].end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    }
    return data;
}

MeshData RingData()
{
    constexpr int Steps = 32;
    constexpr float Hole = 0.62f;
    MeshData data;
    data.Clear();
    // One pair of points more than there are pieces: the last lies on the first but has share 1
    // instead of 0. If the first were used again, the whole picture would run backwards within the
    // last piece.
    for (int k = 0; k <= Steps; ++k)
    {
        const float share = static_cast<float>(k) / Steps, angle = 2 * Pi * share;
        const Vec3 out(std::cos(angle), std::sin(angle), 0.0f);
        data.Positions.insert(data.Positions.end(), {out * Hole, out});
        data.Normals.insert(data.Normals.end(), 2, Forward);
        data.Uvs.insert(data.Uvs.end(), {{share, 0.0f}, {share, 1.0f}});
        // Points come in pairs, inner then outer, so piece k uses 2k to 2k + 3. The last pair only
        // closes the band and starts no piece.
        if (const auto n = static_cast<uint32_t>(2 * k); k < Steps)
            data.Triangles[0].insert(data.Triangles[0].end(), {n, n + 1, n + 3, n, n + 3, n + 2});
    }
    return data;
}

/// Bright far out from its middle, so that a body before it doesn't hide it.
Picture HaloPicture()
{
    constexpr int Side = 32;
    Picture picture(Side, Side);
    for (int y = 0; y < Side; ++y)
        for (int x = 0; x < Side; ++x)
        {
            const float left = Ellipse(x, y, Side / 2, Side / 2, Side / 2, Side / 2);
            picture.At(x, y) = White.WithAlpha(left * left);
        }
    return picture;
}

}

const std::shared_ptr<Mesh>& BlockMesh(Logic::Block block)
{
    // A map doesn't move its entries when it grows, so references given out earlier stay valid.
    static std::map<Logic::Block, std::shared_ptr<Mesh>> meshes;
    std::shared_ptr<Mesh>& mesh = meshes[block];
    if (!mesh)
        mesh = MakeMesh("Carried block", BlockData(BlockFaces, 0.5f, [block](int face) { return BlockTiles::Of(block, face); }));
    return mesh;
}

const std::shared_ptr<Mesh>& PumpkinMesh()
{
    constexpr int Top = 2, Bottom = 3, Front = 4;
    static const std::shared_ptr<Mesh> mesh = []
    {
        // A copy of the table, so that carried blocks keep their own top and bottom.
        auto faces = std::to_array(BlockFaces);
        faces[Top] = {{0, 1, 0}, {0, 0, 1}, {1, 0, 0}};    // turned as the head looks
        faces[Bottom] = {{1, 0, 0}, {0, 0, 1}, {-1, 0, 0}};
        return MakeMesh("Worn pumpkin", BlockData(faces, 0.05f, [](int face)
        { return face == Front ? BlockTiles::CarvedPumpkinFace : BlockTiles::Of(Logic::Block::Pumpkin, face); }));
    }();
    return mesh;
}

const std::shared_ptr<Material>& AtlasMaterial(Logic::Biome biome)
{
    // One material for each land, since each has its own atlas texture; a map for the same reason
    // as in `BlockMesh`.
    static std::map<Logic::Biome, std::shared_ptr<Material>> materials;
    std::shared_ptr<Material>& material = materials[biome];
    if (!material)
        material = ZuvoMaterials::NewLitTextured(BlockAtlas::TextureFor(biome), 0.05f);
    return material;
}

const std::shared_ptr<Mesh>& RingMesh()
{
    static const std::shared_ptr<Mesh> mesh = MakeMesh("Shimmer ring", RingData());
    return mesh;
}

/// Clear at both edges, with three soft thickenings around.
Picture RingPicture()
{
    Picture picture(32, 16);
    for (int y = 0; y < picture.Height; ++y)
        for (int x = 0; x < picture.Width; ++x)
        {
            // Taken at the middle of a pixel row, so both edges are alike: about 0.02 in the first
            // and last row, 0.99 in the two middle ones.
            const float across = std::pow(std::sin(Pi * (static_cast<float>(y) + 0.5f) / 16.0f), 1.6f);
            const float around = 2 * Pi * static_cast<float>(x) / 32.0f;
            // The angle is multiplied by whole numbers only, so the picture joins where the ring
            // closes. Alpha along the middle stays between about 0.6 and 1.
            picture.At(x, y) = White.WithAlpha(across * (0.6f + 0.4f * std::abs(std::sin(3 * around + 0.7f * std::sin(2 * around)))));
        }
    return picture;
}

const std::shared_ptr<Material>& RingMaterial()
{
    static const std::shared_ptr<Material> material = ZuvoMaterials::NewFade(MakeTexture("gloamforge-rings", RingPicture()));
    return material;
}

const std::shared_ptr<Material>& HaloMaterial()
{
    // Clamped, or filtering at one edge would mix in pixels from the opposite one.
    static const std::shared_ptr<Material> material =
        ZuvoMaterials::NewFade(MakeTexture("gloamforge-halo", HaloPicture(), {.Wrap = TextureWrap::Clamp}));
    return material;
}

}
