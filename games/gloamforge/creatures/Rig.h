#pragma once

#include "engine/graphics/Renderer.h"
#include "games/gloamforge/creatures/skins/SkinPainting.h"

namespace Zuvo::Games::Gloamforge
{

/// What a box of a figure is drawn as. A mesh has a part for each.
enum class Coat : uint8_t
{
    Lit,
    Glow,     ///< Shines in its own colour: eyes, embers, cracks.
    Faint     ///< As Glow, with a colour of its own, so that a ghost can fade.
};

/// A figure as it is modelled: bones, and boxes that each follow one. All lengths are sixteenths of a metre, which is a pixel
/// of its skin. Figures face +z and stand at y = 0; their left is −x.
///
/// The order of boxes matters: each shows a piece of its tile that follows from its number.
class Rig
{
public:
    static constexpr float U = 1.0f / 16.0f;
    static constexpr int NoTile = -1;

    struct Box
    {
        int Bone;
        Vec3 Center, Size;
        int Tile;
        int Front = NoTile;                         ///< All of this tile on its +z face: a face.
        float FrontFrom = 0.0f, FrontTo = 1.0f;     ///< Only this part of it, from left to right; the other way round mirrors it.
        Gloamforge::Coat Coat = Coat::Lit;
    };
    struct Bone
    {
        std::string Name;
        int Parent;      ///< −1 for none
        Vec3 Rest;       ///< In the figure's space.
    };
    /// A bone on either side and one below each: arms, legs, feelers, wings. The left one comes first.
    struct Limbs
    {
        int Upper[2], Lower[2];
    };
    struct Side
    {
        int Index;
        float X;         ///< −1 or 1
    };
    static constexpr Side Sides[] = {{0, -1.0f}, {1, 1.0f}};

    explicit Rig(std::string name, const SkinGrid& skin, float scale = 1.0f, float pad = 0.5f)
        : Name(std::move(name)), Scale(scale), Pad(pad), _skin(skin)
    {
    }

    std::string Name;
    float Scale;
    float Pad;           ///< Metres that poses may reach beyond the boxes at rest.
    std::vector<Bone> Bones;
    std::vector<Box> Boxes;

    int AddBone(std::string name, int parent, const Vec3& rest);
    /// Names with a place for the side: "Arm{}" becomes ArmL and ArmR. The rests are the right ones.
    Limbs AddLimbs(std::string_view upper, std::string_view lower, int parent, const Vec3& upperRest, const Vec3& lowerRest);
    Box& Add(int bone, const Vec3& center, const Vec3& size, int tile, int front = NoTile);
    /// Between two corners, in any order.
    Box& Cube(int bone, const Vec3& a, const Vec3& b, int tile, int front = NoTile) { return Add(bone, (a + b) * 0.5f, glm::abs(a - b), tile, front); }
    void Glowing(int bone, const Vec3& a, const Vec3& b, int tile, int front = NoTile) { Cube(bone, a, b, tile, front).Coat = Coat::Glow; }
    void Faint(int bone, const Vec3& a, const Vec3& b, int tile, int front = NoTile) { Cube(bone, a, b, tile, front).Coat = Coat::Faint; }

    /// When all is added. Meshes of things without moving parts need no bones.
    void Finish(bool skinned = true);
    std::shared_ptr<Zuvo::Mesh> Mesh;
    Bounds Reach;             ///< Metres, around the first bone.
    float Height = 0.0f;      ///< Metres.
    int CoatCount = 1;

private:
    void AddFace(MeshData& mesh, int box, int face) const;

    SkinGrid _skin;
};

/// A figure that stands in the scene. What it points to lives as long as its root.
struct Figure
{
    Object* Root = nullptr;
    std::vector<Object*> Bones;
    SkinnedRenderer* Skin = nullptr;

    /// Below a parent, by a finished rig, with a material for each coat.
    Figure(Object& parent, const Rig& rig, std::vector<std::shared_ptr<Material>> coats);
    Figure() = default;
};

}
