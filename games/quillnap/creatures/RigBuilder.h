#pragma once

#include <string>
#include <vector>

#include "engine/graphics/Renderer.h"
#include "games/quillnap/art/EggArtKit.h"
#include "games/quillnap/creatures/Legs.h"

namespace Zuvo::Games::Quillnap
{

/// Left, then right: bones named ...L lie at negative x.
inline constexpr std::array<float, 2> Sides{-1, 1};

/// A creature while it is built: a skeleton, and shapes that each follow one bone. All places are the model's own, at rest,
/// whatever bone a shape hangs on.
class RigBuilder : public PaletteMesh
{
public:
    static constexpr int Eyes = Lantern, Tips = Portrait;    ///< Parts whose colour a creature changes by itself.

    /// Bone 0 is the model.
    RigBuilder(Object& model, EggArtKit& kit);

    Object& Model;
    std::vector<Ref<Object>> Bones;
    std::vector<Leg> Legs;
    std::vector<int> Eyelids;

    /// Turns about its pivot. Returns its number, which poses use.
    int AddBone(std::string name, int parent, const Vec3& pivot);
    /// What is added from here on follows that bone.
    RigBuilder& On(int bone)
    {
        Bone = bone;
        return *this;
    }

    /// What a leg hangs on, and where it goes: the upper bone is there already, the lower one and the foot are new.
    struct LegPlan
    {
        int Upper;
        Vec3 Knee, Ankle;
        Vec3 KneeGoes = Forward;
        float Phase = 0.0f;    ///< Where in the gait it stands straight, in radians.
        float Reach = 0.5f;    ///< Half a step, in metres.
        float Lift = 0.25f;    ///< How high the foot is carried.
    };
    struct LegBones
    {
        int Upper, Lower, Foot;
    };
    LegBones AddLeg(const LegPlan& plan);

    /// Closes when the creature blinks or sleeps. Returns a bone for all that lies in the eye.
    int AddEye(int head, const Vec3& centre);

    /// Round, from one point to another.
    void Limb(const Vec3& from, const Vec3& to, float fromRadius, float toRadius, Paint colour, int slot = Lit);
    /// Rounder still, and thickest in the middle.
    void Muscle(const Vec3& from, const Vec3& to, float thickness, Paint colour, int slot = Lit);
    /// The left or right half of a ball that has two colours.
    void HalfBall(const Vec3& centre, const Vec3& size, float side, Paint colour);
    /// Eight-sided, standing on its base.
    void Cylinder(const Vec3& base, float bottomRadius, float topRadius, float height, Paint colour, int slot = Lit)
    {
        Prism(base, bottomRadius, topRadius, height, 8, colour, slot);
    }
    /// In the colour of the creature's eyes, with a spark of light in it.
    void Pupil(const Vec3& centre, const Vec3& size);

    /// One figure of all shapes so far, on the bones as they stand now. `reach`: the box that holds it in every pose. The
    /// two materials take the place of the kit's for `Eyes` and `Tips`.
    SkinnedRenderer& Skin(const Bounds& reach, const MaterialPtr& eyes = nullptr, const MaterialPtr& tips = nullptr);

private:
    std::vector<Vec3> _pivots;
};

}
