#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/graphics/Renderer.h"
#include "platform/avatar/AvatarPalette.h"
#include "platform/avatar/PixelSkin.h"

namespace Zuvo::Platform
{

/// What shows a figure. Players who look the same share one.
struct AvatarFigure
{
    std::shared_ptr<Zuvo::Mesh> Mesh;
    std::vector<std::shared_ptr<Material>> Materials;
};

/// Collects the shapes of one figure, each on a bone, and makes a single skinned mesh of them. Places and sizes are metres in
/// the bone's space. Boxes wear a `PixelSkin`; every other shape has one flat colour from the `Palette`, and is drawn with
/// the palette's texture.
class AvatarMeshBuilder
{
public:
    /// Materials of the finished figure.
    enum Slot : int
    {
        Matte,
        Shiny,
        Glow,
        SlotCount
    };

    /// `rest` holds for each bone where it stands while the figure is built, in the figure's space. Bones aren't turned then.
    explicit AvatarMeshBuilder(std::span<const Vec3> rest);

    AvatarPalette& Palette() { return _palette; }

    /// The next shapes belong to that bone and material.
    AvatarMeshBuilder& On(int bone, int slot = Matte);

    /// `round` is the radius of its edges, which take their colours from the faces beside them.
    void Box(const Vec3& center, const Vec3& size, const BoxUv& uv, const Quat& rot = NoRotation, float round = 0.0f);
    /// An upright box that bends where the next bone joins the current one: what lies below follows that one.
    void Limb(const Vec3& center, const Vec3& size, const BoxUv& uv, float round, int nextBone);
    /// Skin between two boxes that lie on each other: at rest there is nothing to see of it, and when the one on `nextBone`
    /// turns it fills the gap.
    void Joint(const Vec3& center, const Vec2& size, const SkinFace& colors, int nextBone);

    /// Counts below 1 choose the segments by size.
    void Ellipsoid(const Vec3& center, const Vec3& radii, const Color& color, const Quat& rot = NoRotation, int segments = 0,
                   int rings = 0);
    void Sphere(const Vec3& center, float radius, const Color& color) { Ellipsoid(center, Vec3(radius), color); }
    /// A cap such as hair: an ellipsoid of the `inner` radii that swells to the full ones above its hairline. That is a height
    /// on the unit sphere for each direction (0 in front, π/2 at the right), passed within a height of `band`.
    void Shell(const Vec3& center, const Vec3& radii, const Vec3& inner, const std::function<float(float)>& hairline, float band,
               const Color& color, int segments = 32, int rings = 24);
    /// Balls of two sizes and the skin stretched over them.
    void Capsule(const Vec3& a, const Vec3& b, float ra, float rb, const Color& color, int segments = 0);
    void RoundedBox(const Vec3& center, const Vec3& size, float round, const Color& color, const Quat& rot = NoRotation,
                    int divisions = 3);
    /// Turns a profile of (radius, height) around the y axis; `radiusAt` makes it uneven around.
    void Lathe(const Vec3& origin, std::span<const Vec2> profile, const Color& color, const Quat& rot = NoRotation, float scaleX = 1.0f,
               float scaleZ = 1.0f, const std::function<float(float)>& radiusAt = {}, int segments = 18);
    /// A strip around an ellipsoid, from one height to another, standing off it.
    void Band(const Vec3& center, const Vec3& radii, float y0, float y1, float thickness, const Color& color, int segments = 28);
    /// A flat ring, or the part of one around +z that spans `arc` degrees.
    void Torus(const Vec3& center, float major, float minor, const Color& color, const Quat& rot = NoRotation, float scaleX = 1.0f,
               float scaleZ = 1.0f, float arc = 360.0f, int segments = 18, int sides = 6);
    void Tube(std::span<const Vec3> points, float radius, const Color& color, int sides = 7);
    /// Points of a bent line for a tube.
    static std::vector<Vec3> Curve(const Vec3& start, const Vec3& control, const Vec3& end, int count = 7);

    int VertexCount() const { return static_cast<int>(_data.Positions.size()); }
    int TriangleCount() const;
    int MaterialCount() const;
    /// Around everything at rest; a point at the origin when there is nothing.
    Bounds Extent() const;

    /// One mesh with a material for each slot in use. The builder is empty afterwards.
    AvatarFigure Finish(const std::shared_ptr<Material>& matte, const std::shared_ptr<Material>& shiny,
                        const std::shared_ptr<Material>& glow);

private:
    /// Directions on the figure of one face of a box: out of it, and along its picture to the right and down.
    struct Side
    {
        SkinFace BoxUv::*Picture;
        Vec3 Out, Right, Down;
    };
    static const Side Sides[6];

    /// A box while its faces are made.
    struct Block
    {
        Vec3 Center, Half;
        Quat Rot = NoRotation;
        float Round = 0.0f;
    };

    /// What others can join a face to: the corners of its rounded edge and of its flat part, in the order of `Quad`.
    struct Panel
    {
        uint32_t Edge[4], Flat[4];
    };

    uint32_t Add(const Vec3& local, const Vec3& normal, const Vec2& uv) { return Add(local, normal, uv, _bone); }
    /// The place is still in the current bone's space.
    uint32_t Add(const Vec3& local, const Vec3& normal, const Vec2& uv, int bone);
    void Triangle(uint32_t a, uint32_t b, uint32_t c);
    /// Upper left, upper right, lower left, lower right.
    void Quad(uint32_t a, uint32_t b, uint32_t c, uint32_t d);
    /// Joins rows of corners that were just added, `cols` + 1 each, so that they face the way their normals do.
    void Grid(uint32_t start, int rows, int cols);
    /// One face of a box, or the part of it between two heights: fractions from the top. Where it is cut it has no edge.
    Panel Face(const Block& block, const Side& side, const SkinFace& picture, int bone, float from = 0.0f, float to = 1.0f);

    std::vector<Vec3> _rest;
    AvatarPalette _palette;
    MeshData _data;
    int _bone = 0;
    int _slot = Matte;
};

/// What a figure is made of.
struct AvatarMeshStats
{
    int Vertices = 0;
    int Triangles = 0;
    int Materials = 0;
    Bounds Extent;
    std::optional<std::string> Costume;    ///< The one it wears.
};

}
