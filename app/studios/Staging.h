#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "app/Names.h"
#include "engine/graphics/Light.h"
#include "platform/avatar/AvatarAnimator.h"
#include "platform/avatar/AvatarCatalog.h"

/// Lights and people for posters. Places are metres below the poster's root, angles degrees.
namespace Zuvo::Shell::Staging
{

using Platform::AvatarAnimator;
using Platform::AvatarConfig;
using Platform::AvatarRig;
using Platform::Emote;

// Light

Light& Sun(Object& root, const Color& tint, float intensity, const Vec3& turn);
/// Shines from the moon.
Light& Moonlight(Object& root, const Vec3& towardMoon, const Color& tint, float intensity, bool shadows);
/// A small lamp that nobody sees.
Light& Fill(Object& root, const Vec3& position, const Color& tint, float intensity, float range);
Light& Spot(Object& root, const Vec3& from, const Vec3& at, const Color& tint, float intensity, float angle);

// People

/// Brings a new figure into its pose; from then on it stands still.
using Pose = std::function<void(AvatarAnimator&)>;

AvatarAnimator& Figure(Object& root, const AvatarConfig& look, const Vec3& position, float yaw, const Pose& pose, bool zombie = false);
/// Heading from one point to another.
float Yaw(const Vec3& from, const Vec3& to);
/// Faces the camera, but for `turn`.
AvatarAnimator& Hero(Object& root, const Vec3& eye, const AvatarConfig& look, const Vec3& position, float turn, const Pose& pose);
/// That outfit, in the orange of people who had no choice.
AvatarConfig DClass(int outfit);
AvatarAnimator& Zombie(Object& root, const Vec3& position, float yaw, float phase);
/// A zombie that reaches over something.
AvatarAnimator& Leaning(Object& root, const Vec3& position, float yaw);
/// Where the flame of a lantern in the right hand burns.
Vec3 LanternFlame(const AvatarRig& rig);

// Poses

/// A pose with some joints bent another way.
using Joint = Ref<Object> AvatarRig::*;
Pose With(Pose pose, std::vector<std::pair<Joint, Vec3>> turns);
/// Two seconds, for whatever a figure does to look settled.
void Warm(AvatarAnimator& figure);
inline const Pose Idle = Warm;
Pose Run(float speed, float phase, bool sprint);
/// Jumping up, or falling when below 0.
Pose Air(float verticalSpeed);
Pose Gesture(Emote emote);
void Sit(AvatarAnimator& figure);
/// Caught in mid-swing.
void Strike(AvatarAnimator& figure);
/// Holds a lantern high, `lift` degrees more than usual.
Pose LanternUp(float lift = 0.0f);
/// Leaves the right arm as it is.
void Startle(const AvatarRig& rig);
inline void Startled(AvatarAnimator& figure)
{
    Warm(figure);
    Startle(*figure.Rig);
}

/// Does nothing to a figure without that bone.
void Bend(const Ref<Object>& bone, const Vec3& turn);

}
