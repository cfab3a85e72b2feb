#pragma once

#include <span>

#include "engine/world/Object.h"
#include "engine/world/Ref.h"

namespace Zuvo::Games::Quillnap
{

/// Where a body stands on its legs in this frame.
struct Footing
{
    float Gait = 0.0f;       ///< Radians, one turn for each step of every leg.
    float Stride = 1.0f;     ///< How far the gait turns on each metre: what keeps standing feet from sliding.
    float Walking = 0.0f;    ///< 0 has all feet below their hips.
    Vec3 Spread{0.0f};       ///< Moves the feet to where they rest beside a sleeping body; x goes outward.
};

/// Upper bone, lower bone and foot. The foot goes where it is put and stays level; the other two bend to meet it. All places are
/// the model's own, at rest. Its bones lie side by side in the skeleton, so a leg that has to stretch doesn't skew its foot.
struct Leg
{
    Ref<Object> Upper, Lower, Foot;
    Vec3 Hip{0.0f}, Knee{0.0f}, Ankle{0.0f};
    Vec3 KneeGoes{0.0f};    ///< Where it bends to.
    float Phase = 0.0f, Reach = 0.0f, Lift = 0.0f;
    Vec3 Paw{0.0f};         ///< On top of its step, for scraping the ground.

    /// Where the ankle belongs on the ground beside a body that stands still. Also tells how the foot tips, in degrees.
    struct Step
    {
        Vec3 Ankle;
        float Tip;
    };
    Step StepAt(const Footing& footing) const;
    /// `hip` and `ankle` in the model.
    void Bend(const Vec3& hip, const Vec3& ankle, const Quat& foot) const;
};

/// Puts every foot on the ground, however the model was moved and turned above it.
void Stand(const Object& model, std::span<const Leg> legs, const Footing& footing);

}
