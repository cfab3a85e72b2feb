#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/graphics/Renderer.h"
#include "platform/scenery/Pieces.h"

namespace Zuvo::Games::Scp
{

/// A surface. Without a smoothness it shines in its own colour, which is how eyes are found in the dark.
struct Paint
{
    uint32_t Tint;    ///< 0xRRGGBB.
    float Smoothness = Platform::Glows;

    const std::shared_ptr<Material>& Surface() const;
};

/// What a model's tables are made of: a box, or another shape of that size.
struct Part
{
    Paint Look;
    Vec3 At, Size;
    Vec3 Turn{0.0f};       ///< Degrees.
    float Taper = 0.0f;    ///< As in `BlockMesh::Carve`; boxes only.
    std::shared_ptr<Mesh> Form = nullptr;

    static Part Ball(Paint look, const Vec3& at, const Vec3& size);
    /// Stands on `at` and points up until it is turned. Size: thickness, length, thickness.
    static Part Spike(Paint look, const Vec3& at, const Vec3& size, const Vec3& turn = Zero);
    /// Lies flat, or stands on its rim when turned.
    static Part Disc(Paint look, const Vec3& at, const Vec3& size, const Vec3& turn = Zero);
    static Part Of(Paint look, std::shared_ptr<Mesh> form, const Vec3& at = Zero, const Vec3& turn = Zero);
};
using PartList = std::vector<Part>;

/// Three or so fingers of a hand that hangs down, thinner to their tips. `at` is where they begin.
void AddFingers(PartList& to, Paint look, const Vec3& at, int count, float apart, const Vec3& size);

/// Builds a model of joints. All that hangs on one joint is one mesh, made once for all models of that name.
class ModelMaker
{
public:
    ModelMaker(Object& parent, std::string name, bool shadows = false)
        : Root(&parent.AddChild(std::move(name))), _shadows(shadows)
    {
    }

    Object* const Root;

    Object* Joint(Object* on, std::string name, const Vec3& at, const PartList& parts = {}, const Vec3& turn = Zero);
    /// The one at negative x, as told, and its mirror image. Their names end in L and R.
    std::pair<Object*, Object*> Pair(Object* on, const std::string& name, const Vec3& at, const PartList& parts = {},
                                     const Vec3& turn = Zero);

private:
    const bool _shadows;
    int _count = 0;
};

}
