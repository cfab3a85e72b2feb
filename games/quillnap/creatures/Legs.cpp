/*
 * Turns a gait angle into posed legs. Stand asks each leg where its ankle belongs beside an
 * unmoved body, carries that place into the moved model, and Bend fits the two bones to it. The
 * model's local pose is read here, so it has to be set before.
 */
#include "games/quillnap/creatures/Legs.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

void Place(const Ref<Object>& bone, const Vec3& at, const Quat& turn, float stretch)
{
    if (!bone)
        return;
    bone->SetLocalPose(at, turn);
    bone->SetLocalScale(Vec3(stretch));
}

}

Leg::Step Leg::StepAt(const Footing& footing) const
{
    const Vec3 rest = Ankle + Vec3(Ankle.x < 0 ? -footing.Spread.x : footing.Spread.x, footing.Spread.y, footing.Spread.z) + Paw;
    // It stands while the body passes over it, then swings forward again.
    const float stands = std::min(Reach * footing.Stride, Pi * 0.6f);
    // Runs from -stands to 2 Pi - stands: the foot is down until +stands, then swings. A reach of
    // 0.5 at a stride of 1.9 gives 0.95 rad, so a standing foot goes from 0.5 m ahead to 0.5 m
    // behind.
    const float phase = Wrap(footing.Gait - Phase + stands, 2 * Pi) - stands;
    if (phase <= stands)
        return {rest - Vec3(0, 0, footing.Walking * phase / footing.Stride), 0};
    const float swing = (phase - stands) / (2 * (Pi - stands));
    const float arc = std::sin(Pi * swing);
    const Vec3 step(0, Lift * arc, -stands / footing.Stride * std::cos(Pi * swing));
    return {rest + step * footing.Walking, 18 * arc * std::cos(Pi * swing) * footing.Walking};
}

void Leg::Bend(const Vec3& hip, const Vec3& ankle, const Quat& foot) const
{
    float upper = glm::distance(Hip, Knee), lower = glm::distance(Knee, Ankle);
    const Vec3 way = ankle - hip;
    // The lower bound lets the triangle close, and keeps the division below from zero when both
    // bones are equally long.
    const float reach = std::max(glm::length(way), std::abs(upper - lower) + 1e-3f);
    const float stretch = std::max(1.0f, reach / (upper + lower));
    upper *= stretch;
    lower *= stretch;
    const Vec3 along = Normalize(way);
    // How far along the line from hip to ankle the knee lies. Bones of 0.38 and 0.34 with a reach
    // of 0.32 give 0.205 along and 0.32 out.
    const float past = std::clamp((upper * upper - lower * lower + reach * reach) / (2 * reach), -upper, upper);
    const float out = std::sqrt(upper * upper - past * past);
    const Vec3 knee = hip + along * past + Normalize(KneeGoes - along * glm::dot(KneeGoes, along)) * out;

    Place(Upper, hip, FromToRotation(Knee - Hip, knee - hip), stretch);
    Place(Lower, knee, FromToRotation(Ankle - Knee, ankle - knee), stretch);
    Place(Foot, ankle, foot, 1);
}

void Stand(const Object& model, std::span<const Leg> legs, const Footing& footing)
{
    const Quat upright = glm::inverse(model.LocalRotation());
    for (const Leg& leg : legs)
    {
        const Leg::Step step = leg.StepAt(footing);
        leg.Bend(leg.Hip, upright * (step.Ankle - model.LocalPosition()), upright * Euler(step.Tip, 0, 0));
    }
}

}
