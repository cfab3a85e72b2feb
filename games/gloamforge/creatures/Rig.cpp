/*
 * Turns a plan of bones and boxes into one mesh, and that into figures in the world. A plan adds
 * bones and boxes first; `Finish` then lays out six faces for each box, sorts their triangles by
 * coat and binds the corners to bones. `Figure` creates an object for each bone and a renderer
 * that shares the rig's mesh, so it needs a finished rig. Rests and boxes are given in the plan's
 * units from one common origin, and `U * Scale` makes metres of them.
 */
#include "games/gloamforge/creatures/Rig.h"

#include <fmt/format.h>

namespace Zuvo::Games::Gloamforge
{

namespace
{

/// Which way a box's face looks, and how its picture lies on it.
struct Face
{
    Vec3 Normal, Right, Up;
};
// The front, +z, has to stay first, as `AddFace` knows it by number 0. In each row `Up` crossed
// with `Right` is the normal, which gives all faces the same winding.
const Face Faces[] = {
    {{0, 0, 1}, {-1, 0, 0}, {0, 1, 0}},
    {{0, 0, -1}, {1, 0, 0}, {0, 1, 0}},
    {{1, 0, 0}, {0, 0, 1}, {0, 1, 0}},
    {{-1, 0, 0}, {0, 0, -1}, {0, 1, 0}},
    {{0, 1, 0}, {1, 0, 0}, {0, 0, 1}},
    {{0, -1, 0}, {-1, 0, 0}, {0, 0, 1}},
};

// The axis may point either way: a size of (4, 6, 8) along (−1, 0, 0) is 4.
float Along(const Vec3& size, const Vec3& axis)
{
    return glm::dot(size, glm::abs(axis));
}

/// The piece of a skin that a face shows, in pixels.
struct Window
{
    Vec2 Low, High;
};

/// One pixel for each sixteenth of a metre, from some place in the tile.
Window Piece(const Rig::Box& box, int index, int face)
{
    // At least one pixel, for very thin boxes, and at most a tile; on anything longer the piece is
    // stretched.
    const auto pixels = [&](const Vec3& axis) { return std::clamp(RoundToInt(Along(box.Size, axis)), 1, TilePixels); };
    const Int2 size(pixels(Faces[face].Right), pixels(Faces[face].Up));
    // Hashed from the numbers of box and face, so a rig looks the same each time it is built.
    // Putting a box in before others changes their pieces.
    const Vec2 chance(Hash(7 * index + face, 11), Hash(5 * index + face, 23));
    // The 1 lets the last place be reached too: a piece 3 pixels shorter than a tile has 4 places,
    // 0 to 3.
    const Vec2 low = glm::floor(chance * Vec2(TilePixels + 1 - size));
    return {low, low + Vec2(size)};
}

}

// A parent has to be added before its children, since `Figure` looks it up among the objects
// already made. `rest` counts from the plan's origin, not from the parent.
int Rig::AddBone(std::string name, int parent, const Vec3& rest)
{
    Bones.push_back({std::move(name), parent, rest});
    return static_cast<int>(Bones.size()) - 1;
}

// Both names are patterns that get the side's letter: "Leg{}" becomes "LegL" and "LegR". Each
// lower bone hangs on the upper one of its side.
Rig::Limbs Rig::AddLimbs(std::string_view upper, std::string_view lower, int parent, const Vec3& upperRest, const Vec3& lowerRest)
{
    Limbs limbs;
    for (const auto& [side, x] : Sides)
    {
        const Vec3 mirror(x, 1.0f, 1.0f);
        const char letter = side == 0 ? 'L' : 'R';
        limbs.Upper[side] = AddBone(fmt::format(fmt::runtime(upper), letter), parent, upperRest * mirror);
        limbs.Lower[side] = AddBone(fmt::format(fmt::runtime(lower), letter), limbs.Upper[side], lowerRest * mirror);
    }
    return limbs;
}

// Fill in the returned box before adding another: the list may move when it grows, and the
// reference would dangle.
Rig::Box& Rig::Add(int bone, const Vec3& center, const Vec3& size, int tile, int front)
{
    return Boxes.emplace_back(Box{.Bone = bone, .Center = center, .Size = size, .Tile = tile, .Front = front});
}

void Rig::AddFace(MeshData& mesh, int index, int face) const
{
    const Box& box = Boxes[index];
    const auto& [normal, right, up] = Faces[face];
    const Vec3 half = box.Size * 0.5f, r = right * Along(half, right), u = up * Along(half, up);
    const Vec3 middle = box.Center + normal * Along(half, normal);
    const auto first = static_cast<uint32_t>(mesh.Positions.size());
    // Same order as the texture corners below: lower left, upper left, upper right, lower right.
    for (const Vec3& corner : {middle - r - u, middle - r + u, middle + r + u, middle + r - u})
        mesh.Positions.push_back(corner * (U * Scale));
    mesh.Normals.insert(mesh.Normals.end(), 4, normal);

    const bool isFront = face == 0 && box.Front != NoTile;
    // A front can be mirrored by giving `FrontFrom` the greater share. From 1 to 0, `low.x` is the
    // tile's right edge, and the inset turns negative so that it still points inward.
    const auto [low, high] = isFront ? Window{{TilePixels * box.FrontFrom, 0.0f}, {TilePixels * box.FrontTo, TilePixels}} : Piece(box, index, face);
    // A hair inside, or the neighbouring pixels shine through at the edges.
    const Vec2 inset(high.x > low.x ? 0.03f : -0.03f, 0.03f), tile = _skin.CornerOf(isFront ? box.Front : box.Tile);
    const Vec2 from = (tile + low + inset) / _skin.Size(), to = (tile + high - inset) / _skin.Size();
    mesh.Uvs.insert(mesh.Uvs.end(), {from, {from.x, to.y}, to, {to.x, from.y}});

    std::vector<uint32_t>& triangles = mesh.Triangles[static_cast<size_t>(box.Coat)];
    triangles.insert(triangles.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

void Rig::Finish(bool skinned)
{
    // The highest coat in use sets the count, so a coat skipped below it keeps its list, and list
    // numbers still match material numbers.
    for (const Box& box : Boxes)
        CoatCount = std::max(CoatCount, static_cast<int>(box.Coat) + 1);
    MeshData mesh;
    mesh.Clear(CoatCount);
    for (int box = 0; box < static_cast<int>(Boxes.size()); ++box)
    {
        for (int face = 0; face < static_cast<int>(std::size(Faces)); ++face)
            AddFace(mesh, box, face);
        // Only the corners just added are filled in, so each hangs wholly on its box's bone. The
        // number is kept in a byte: bones past 255 wouldn't fit.
        if (skinned)
            mesh.Bones.resize(mesh.Positions.size(), static_cast<uint8_t>(Boxes[box].Bone));
    }
    const Bounds box = mesh.FindBounds();
    // Reach is measured from the first bone, which `Figure` makes the renderer's root. There has
    // to be at least one bone.
    const Vec3 first = Bones.front().Rest * (U * Scale);
    Reach = {box.Min - first - Pad, box.Max - first + Pad};
    // Counted from y = 0, where the plan's ground has to be, and not from the lowest box.
    Height = box.Max.y;
    // Takes a corner from the mesh's space into its bone's, so that an unmoved bone leaves it in
    // place.
    if (skinned)
        for (const Bone& bone : Bones)
            mesh.BindPoses.push_back(Compose(-bone.Rest * (U * Scale), NoRotation, One));
    Mesh = MakeMesh(Name, std::move(mesh));
}

Figure::Figure(Object& parent, const Rig& rig, std::vector<std::shared_ptr<Material>> coats) : Root(&parent.AddChild(rig.Name))
{
    for (const Rig::Bone& bone : rig.Bones)
    {
        const bool isFirst = bone.Parent < 0;
        Object& object = (isFirst ? *Root : *Bones[bone.Parent]).AddChild(bone.Name);
        // Objects are placed relative to their parents, so the parent's rest is taken off: 24
        // under a parent at 16 becomes 8 units.
        object.SetLocalPosition((bone.Rest - (isFirst ? Zero : rig.Bones[bone.Parent].Rest)) * (Rig::U * rig.Scale));
        Bones.push_back(&object);
    }
    Skin = &Root->AddChild("Skin").Add<SkinnedRenderer>();
    Skin->Mesh = rig.Mesh;
    // In the order of the rig's bones, as the numbers in the mesh point into this list.
    Skin->Bones.assign(Bones.begin(), Bones.end());
    Skin->Root = Bones.front();
    Skin->Reach = rig.Reach;
    Skin->Materials = std::move(coats);
}

}
