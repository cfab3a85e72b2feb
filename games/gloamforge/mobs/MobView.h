#pragma once

#include <memory>

#include "games/gloamforge/mobs/MobColors.h"
#include "games/gloamforge/mobs/Surroundings.h"
#include "games/gloamforge/session/CraftNet.h"

namespace Zuvo::Games::Gloamforge
{

using Logic::CraftEventKind, Logic::MobKind, Logic::MobState;

/// One creature as a phone shows it: a model that is posed anew in each frame, from what the server says of it and what has
/// happened to it. Each kind is a class in a file of its own.
class MobView
{
public:
    static std::unique_ptr<MobView> Make(Surroundings& around, const MobNet& mob);
    virtual ~MobView();
    MobView(const MobView&) = delete;
    MobView& operator=(const MobView&) = delete;

    const MobKind Kind;
    Object& Place() const { return *_place; }
    Vec3 Feet() const { return _place->Position(); }

    // What the server says
    void Hear(const MobNet& mob);
    /// An event that names it.
    virtual void Happens(const StageEventNet& event);
    /// Somebody was hurt there: was it this one, within its reach?
    virtual void SeesHurt(const Vec3&) {}
    /// A sound there that carries through the ground.
    virtual void HearsSound(const Vec3&) {}
    /// Something that it shot has left it.
    virtual void Shoots() {}
    /// Where that comes from; none for mobs that don't shoot, or can't any more.
    virtual std::optional<Vec3> Muzzle() const { return {}; }

    /// How strongly it lights what is around it; none for those that don't.
    virtual std::optional<float> Shine() const { return {}; }

    // Each frame
    void Animate();
    /// The server has no such creature any more. False once nothing is left to show of it.
    bool Lingers();

    // What is shown of it
    void Show(bool shown);
    /// Shown or hidden at once, as if it had always been where it is.
    void Appear();
    bool IsShown() const { return _place->IsActiveSelf(); }
    /// Hidden by fog, or because it stands in the lens; but alive.
    void HideInFog(bool hidden);
    bool IsFogged() const { return _fogged; }
    void CastShadow(bool casts);
    bool CastsShadow() const { return _castsShadow; }
    /// Seen through any fog, from anywhere.
    virtual bool IsAlwaysDrawn() const { return false; }
    /// On its way out: to be finished even where nobody sees it.
    virtual bool IsLeaving() const { return _voidFor >= 0.0f; }

    MobState State() const { return _state; }
    const Vec3& Target() const { return _target; }

protected:
    MobView(Surroundings& around, const MobNet& mob, const char* name);

    virtual void Pose() = 0;
    /// Before `State` says so.
    virtual void StateChanges(MobState) {}
    /// Asked as `Lingers`, unless it falls into the void.
    virtual bool Leaves() { return false; }
    /// Some of its colours are left, and some of its size.
    virtual void Vanish(float colours, float size) = 0;
    /// Where there is no ground it falls for ever.
    void StartVoidFall();
    virtual void Silence() {}

    /// Moves and turns smoothly to where the server has it. True when that was so far that it jumped.
    bool Follow(float snap, float rate, float turnRate = 8.0f);
    /// Toward the camera, `share` of the way.
    void Face(float share);

    /// A recoil that runs over `seconds`, 0 up to 1 and back; `left` is what remains of them.
    static float Swell(float left, float seconds) { return left > 0.0f ? std::sin((1.0f - left / seconds) * Pi) : 0.0f; }
    /// How much lower a hip is when its legs have swung by `degrees`, on feet that reach `foot` ahead of them.
    static float Parted(float hip, float degrees, float foot = 0.0f)
    {
        return hip * (1.0f - std::cos(degrees * DegToRad)) - foot * std::abs(std::sin(degrees * DegToRad));
    }
    /// Counts down to 0.
    void Drain(float& seconds) const { seconds = std::max(0.0f, seconds - Around.Dt); }
    void Near(float& value, float target, float rate) const { value = Zuvo::Approach(value, target, rate, Around.Dt); }
    void Toward(float& value, float target, float rate) const { value = MoveTowards(value, target, rate * Around.Dt); }
    /// Its own time, so that no two of a kind move alike.
    float Sway(float rate, float phase = 0.0f) const { return Around.Wave(rate, Seed + phase); }

    Surroundings& Around;
    const float Seed;
    float Speed = 0.0f;              ///< Metres a second over the ground.
    float TargetYaw = 0.0f;
    float Hurt = 0.0f;               ///< Seconds left.
    float Attack = 0.0f;             ///< Seconds left.

private:
    void FallIntoVoid();
    void Measure(bool jumped);

    Ref<Object> _place;
    MobState _state = MobState::Wander;
    Vec3 _target;
    Vec3 _last;                      ///< Where it was when its speed was measured.
    bool _fogged = false;
    bool _castsShadow = true;
    float _voidFor = -1.0f;          ///< Seconds; below 0: it doesn't fall.
    float _voidSpeed = 9.0f;
};

/// Poses a bone, if the figure has it: pitch, yaw and roll in degrees.
inline void Turn(Object* bone, float x, float y = 0.0f, float z = 0.0f)
{
    if (bone)
        bone->SetLocalRotation(Euler(x, y, z));
}
/// Hidden below that size, but still a bone.
inline void Size(Object* bone, const Vec3& scale)
{
    constexpr float Least = 0.0001f;
    bone->SetLocalScale(glm::max(scale, Vec3(Least)));
}
inline float SmoothStep(float t)
{
    return Zuvo::SmoothStep(0.0f, 1.0f, t);
}
/// The short way round, −180 to 180.
inline float HeadingTo(const Object& from, const Vec3& point)
{
    return DeltaAngle(HeadingOf(from.ForwardAxis()), HeadingOf(point - from.Position()));
}

}
