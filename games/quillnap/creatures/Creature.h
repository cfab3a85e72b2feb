#pragma once

#include "games/quillnap/creatures/RigBuilder.h"

namespace Zuvo::Games::Quillnap
{

/// What every creature with bones is: an object that a view places, with a model in it that poses move. Its objects go when it
/// goes. Angles are degrees, from how it was built.
class Creature
{
public:
    Creature(Object& parent, std::string name);
    ~Creature();
    Creature(const Creature&) = delete;
    Creature& operator=(const Creature&) = delete;

    Ref<Object> Root, Model;
    std::vector<Ref<Object>> Bones;    ///< The model comes first.
    std::vector<Leg> Legs;
    std::vector<int> Eyelids;
    Ref<SkinnedRenderer> Skin;

    void Show(bool on);
    bool Shown() const { return Root && Root->IsActiveSelf(); }

    /// Takes over what was built. `reach` holds it in every pose.
    void Wear(RigBuilder& b, const Bounds& reach, const MaterialPtr& eyes = nullptr, const MaterialPtr& tips = nullptr);

    // Poses
    void Turn(int bone, float pitch, float yaw = 0, float roll = 0) const;
    void Scale(int bone, const Vec3& scale) const;
    /// 1 open, 0 shut.
    void OpenEyes(float wide) const;
    /// The whole body over its feet.
    void Hold(float height, float pitch, float yaw, float roll) const;

    /// Where a point of a bone is now, told as at rest relative to the bone's pivot. `otherwise` is above the ground, for a
    /// creature whose objects are gone.
    Vec3 PointOf(int bone, const Vec3& point, float otherwise) const;
    Mat4 PlaceOf(int bone) const;
};

/// A material of its own that shines, for eyes and lights that change colour.
MaterialPtr NewLight(std::string name, const Color& color = White);

}
