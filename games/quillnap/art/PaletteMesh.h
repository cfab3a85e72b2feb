#pragma once

#include <functional>
#include <string>

#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "games/quillnap/art/Palette.h"

namespace Zuvo::Games::Quillnap
{

class EggArtKit;
using MeshPtr = std::shared_ptr<Mesh>;
using MaterialPtr = std::shared_ptr<Material>;

/// Builds every model and landscape of the game: flat shapes of one colour each, sorted by what they are made of. Clear and
/// refill it, and it allocates nothing.
///
/// Sizes are whole extents. Rotations turn a shape about the point it is given.
class PaletteMesh
{
public:
    // What a part is made of
    static constexpr int Lit = 0;         ///< Takes light and casts shadow.
    static constexpr int Glow = 1;        ///< Shines in its own colour.
    static constexpr int Lantern = 2;     ///< Glass that lights up at night.
    static constexpr int Portrait = 3;    ///< Uvs point into the pets' portraits, not into the palette.
    static constexpr int Ghost = 4;       ///< See-through.
    static constexpr int Slots = 5;

    /// `skinned`: each corner follows a bone.
    explicit PaletteMesh(EggArtKit& kit, bool skinned = false);
    /// For shapes that use no colour of the palette.
    PaletteMesh();

    EggArtKit& Kit() const { return *_kit; }
    int VertexCount() const { return static_cast<int>(_data.Positions.size()); }
    bool Empty() const { return _data.Positions.empty(); }
    void Clear();
    /// What the corners added from now on follow.
    int Bone = 0;
    /// Balls get by with two thirds of their triangles: for landscapes, where there are thousands.
    bool Coarse = false;

    // Single corners
    int Vertex(const Vec3& position, const Vec3& normal, const Vec2& uv);
    /// Seen from where its corners run clockwise.
    void Tri(int slot, int a, int b, int c);
    void Triangle(const Vec3& a, const Vec3& b, const Vec3& c, Paint colour, int slot = Lit) { Triangle(a, b, c, Uv(colour), slot); }
    void Triangle(const Vec3& a, const Vec3& b, const Vec3& c, const Vec2& uv, int slot = Lit);

    // Seen from where `halfRight` points right and `halfUp` points up
    void Quad(const Vec3& centre, const Vec3& halfRight, const Vec3& halfUp, Paint colour, int slot = Lit)
    {
        Quad(centre, halfRight, halfUp, Uv(colour), slot);
    }
    void Quad(const Vec3& centre, const Vec3& halfRight, const Vec3& halfUp, const Vec2& uv, int slot = Lit)
    {
        QuadCorners(centre, halfRight, halfUp, uv, uv, uv, uv, slot);
    }
    /// Shows a part of a picture.
    void QuadUv(const Vec3& centre, const Vec3& halfRight, const Vec3& halfUp, const UvRect& uv, int slot = Lit);
    void QuadCorners(const Vec3& centre, const Vec3& halfRight, const Vec3& halfUp, const Vec2& topLeft, const Vec2& topRight,
                     const Vec2& bottomRight, const Vec2& bottomLeft, int slot = Lit);

    // Solids
    void Box(const Vec3& centre, const Vec3& size, Paint colour, int slot = Lit) { Box(centre, size, NoRotation, colour, slot); }
    void Box(const Vec3& centre, const Vec3& size, const Quat& rotation, Paint colour, int slot = Lit);
    /// A many-sided column, cone or stump that stands on `base`. `phase` turns its corners, in radians.
    void Prism(const Vec3& base, float bottomRadius, float topRadius, float height, int sides, Paint colour, int slot = Lit)
    {
        Prism(base, bottomRadius, topRadius, height, sides, NoRotation, colour, slot);
    }
    void Prism(const Vec3& base, float bottomRadius, float topRadius, float height, int sides, const Quat& rotation, Paint colour,
               int slot = Lit, bool caps = true, float phase = 0.0f);
    void Ball(const Vec3& centre, const Vec3& size, Paint colour, int slot = Lit) { Ball(centre, size, NoRotation, colour, slot); }
    void Ball(const Vec3& centre, const Vec3& size, const Quat& rotation, Paint colour, int slot = Lit);
    /// A ball with a picture around it. `shape` may move the points of the unit sphere.
    using Reshape = Vec3 (*)(const Vec3& point);
    void BallSkin(const Vec3& centre, const Vec3& size, const UvRect& skin, int slot = Lit, Reshape shape = nullptr);

    // Flat on the ground, seen from above
    void Disc(const Vec3& centre, float radiusX, float radiusZ, int sides, Paint colour, int slot = Lit, float phase = 0.0f);
    /// `squashZ` makes it an ellipse.
    void Ring(const Vec3& centre, float inner, float outer, float squashZ, int sides, Paint colour, int slot = Lit);
    using GroundUvs = Vec2 (*)(float x, float z);
    void Ground(float x0, float z0, float x1, float z1, int stepsX, int stepsZ, float y = 0.0f, GroundUvs uvAt = Palette::GroundUv);

    /// Makes everything of one slot another: a pet becomes a ghost.
    void MoveSlot(int from, int to);
    /// Joins corners of one colour that lie within one cell of a grid, and drops the triangles that vanish: for what is only
    /// seen from far away.
    void Melt(float cellSize);

    /// Null when there are no triangles. `slots` tells what each sub-mesh is made of.
    MeshPtr ToMesh(std::string name, std::vector<int>* slots = nullptr) const;
    /// The same into a mesh that renderers show already.
    void Fill(Mesh& mesh, std::vector<int>* slots = nullptr) const;

    static const MaterialPtr& MaterialOf(const EggArtKit& kit, int slot);
    static std::vector<MaterialPtr> MaterialsOf(const EggArtKit& kit, const std::vector<int>& slots);

private:
    Vec2 Uv(Paint colour) const;
    template <typename Corner>
    void AddBall(int slot, const Corner& corner);

    EggArtKit* _kit = nullptr;
    bool _skinned = false;
    MeshData _data;
};

/// Draws a model in its own frame: places, sizes and tilts are the model's, whichever way it stands in the world.
struct ModelFrame
{
    PaletteMesh& Mesh;
    Vec3 At{0.0f};
    Quat Turn = NoRotation;
    float Scale = 1.0f;

    Vec3 Point(const Vec3& local) const { return At + Turn * (local * Scale); }
    Vec3 Point(float x, float y, float z) const { return Point(Vec3(x, y, z)); }
    /// Another part of the same model, such as a door or a branch.
    ModelFrame Part(const Vec3& at, const Quat& tilt = NoRotation) const { return {Mesh, Point(at), Turn * tilt, Scale}; }

    void Box(const Vec3& centre, const Vec3& size, Paint colour, int slot = PaletteMesh::Lit) const
    {
        Mesh.Box(Point(centre), size * Scale, Turn, colour, slot);
    }
    void Box(const Vec3& centre, const Vec3& size, const Quat& tilt, Paint colour, int slot = PaletteMesh::Lit) const
    {
        Mesh.Box(Point(centre), size * Scale, Turn * tilt, colour, slot);
    }
    void Ball(const Vec3& centre, const Vec3& size, Paint colour, int slot = PaletteMesh::Lit) const
    {
        Mesh.Ball(Point(centre), size * Scale, Turn, colour, slot);
    }
    void Ball(const Vec3& centre, const Vec3& size, const Quat& tilt, Paint colour, int slot = PaletteMesh::Lit) const
    {
        Mesh.Ball(Point(centre), size * Scale, Turn * tilt, colour, slot);
    }
    void Prism(const Vec3& base, float bottomRadius, float topRadius, float height, int sides, Paint colour,
               int slot = PaletteMesh::Lit, bool caps = true, float phase = 0.0f) const
    {
        Prism(base, bottomRadius, topRadius, height, sides, NoRotation, colour, slot, caps, phase);
    }
    void Prism(const Vec3& base, float bottomRadius, float topRadius, float height, int sides, const Quat& tilt, Paint colour,
               int slot = PaletteMesh::Lit, bool caps = true, float phase = 0.0f) const
    {
        Mesh.Prism(Point(base), bottomRadius * Scale, topRadius * Scale, height * Scale, sides, Turn * tilt, colour, slot, caps,
                   phase);
    }
    /// Lies flat whatever the model's turn.
    void Disc(const Vec3& centre, float radiusX, float radiusZ, int sides, Paint colour, int slot = PaletteMesh::Lit,
              float phase = 0.0f) const
    {
        Mesh.Disc(Point(centre), radiusX * Scale, radiusZ * Scale, sides, colour, slot, phase);
    }
    void Ring(const Vec3& centre, float inner, float outer, int sides, Paint colour, int slot = PaletteMesh::Lit) const
    {
        Mesh.Ring(Point(centre), inner * Scale, outer * Scale, 1.0f, sides, colour, slot);
    }
};

/// What lights up a lantern's surroundings at night.
enum class LampKind : uint8_t { Warm, HillWest, HillEast, Pumpkin, Candle, Ghost };
/// Told by models that shine, for the few real lamps to go to. May be empty.
using LanternSpot = std::function<void(const Vec3& at, LampKind kind)>;
/// The piece of landscape that holds a point.
using MeshAt = std::function<PaletteMesh&(const Vec3& at)>;

}
