#pragma once

#include "platform/avatar/AvatarPoses.h"
#include "platform/avatar/AvatarRig.h"

namespace Zuvo::Platform
{

/// Brings a figure to life: its owner says what it is doing, this walks, breathes, blinks, waves and lands, blending from one
/// to the next. Put it on the rig's object.
class AvatarAnimator final : public Component
{
public:
    static constexpr float StrikeSeconds = 0.35f;
    static constexpr float LandSeconds = 0.26f;

    Ref<AvatarRig> Rig;

    // What the figure is doing; set it before the frame's late updates.
    float Speed = 0.0f;            ///< Metres a second over the ground.
    float VerticalSpeed = 0.0f;    ///< Up is positive.
    bool Grounded = true;
    bool Sprinting = false;
    bool Downed = false;
    bool Sitting = false;
    Zuvo::Platform::Emote Emote = Zuvo::Platform::Emote::None;    ///< Shows while the figure stands still.
    bool Local = false;            ///< This player's own figure: it is heard from everywhere.
    bool Silent = false;

    /// Swings the right arm once. Called again while it swings, it starts over.
    void PlayStrike() { _strike = StrikeSeconds; }

    /// Phase of the stride, in radians: 0 and π are footfalls. For pictures; wraps into 0..2π.
    float Phase() const { return _motion.Phase; }
    void SetPhase(float phase) { _motion.Phase = Wrap(phase, 2 * Pi); }

    /// Moves on by that many seconds, 0.1 at most. Happens by itself each frame while the component is on.
    void Step(float deltaTime);

    /// Holds a figure in mid-stride: statues.
    static void FreezePose(const AvatarRig& rig);

    void LateUpdate() override;
    int LateOrder() const override { return LateOrderAnimator; }

private:
    void Blend(float dt);
    void TouchGround(float dt);
    void Turn(float dt);
    void Walk(float dt);
    Pose FindPose(float dt);
    void Land(Pose& pose) const;
    void Strike(Pose& pose, float dt);
    void Face(float dt);
    void Extras();
    void Sound(const char* id, float volume) const;
    void Footstep() const;

    Motion _motion;
    // How much of each state shows, 0 to 1.
    float _air = 0.0f, _sit = 0.0f, _down = 0.0f, _emote = 0.0f;
    Zuvo::Platform::Emote _lastEmote = Zuvo::Platform::Emote::None;    // the one that shows or fades
    float _land = 0.0f, _landDepth = 0.0f;                             // seconds left of the dip, 0 to 1
    float _fallSpeed = 0.0f;                                           // the lowest since the feet left the ground
    bool _wasGrounded = true;
    float _strike = 0.0f;                                              // seconds left
    float _lastYaw = 0.0f;
    bool _yawKnown = false;
    float _blinkIn = 2.0f, _blink = 0.0f;
    float _lookIn = 2.0f;                                              // an idle figure looks around
    float _lookYaw = 0.0f, _lookPitch = 0.0f, _lookYawTarget = 0.0f, _lookPitchTarget = 0.0f;
    Vec3 _buddyRest{0.0f};
    bool _buddyKnown = false;
};

}
