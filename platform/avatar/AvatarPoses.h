#pragma once

#include "base/Math.h"

namespace Zuvo::Platform
{

/// What a figure can be asked to show while it stands.
enum class Emote : uint8_t
{
    None,
    Wave,
    Dance,
    Cheer
};

/// Where the hips are, in metres above the feet, and how each bone is turned, in degrees.
struct Pose
{
    Vec3 HipsPos{0.0f};
    Vec3 Hips{0.0f}, Spine{0.0f}, Chest{0.0f}, Neck{0.0f}, Head{0.0f};
    Vec3 ArmL{0.0f}, ForeL{0.0f}, HandL{0.0f}, ArmR{0.0f}, ForeR{0.0f}, HandR{0.0f};
    Vec3 LegL{0.0f}, ShinL{0.0f}, FootL{0.0f}, LegR{0.0f}, ShinR{0.0f}, FootR{0.0f};

    static Pose Lerp(const Pose& a, const Pose& b, float t);
};

/// What a figure is doing at one moment, as poses need to know it.
struct Motion
{
    float HipsHeight = 0.0f;
    float Time = 0.0f;             ///< Seconds; breath and sway run on it.
    float Phase = 0.0f;            ///< Phase of the stride, 0 to 2π.
    float Speed = 0.0f;            ///< Metres a second on the ground.
    float VerticalSpeed = 0.0f;    ///< Up is positive.
    float Move = 0.0f;             ///< 0 stands, 1 moves.
    float Run = 0.0f;              ///< 0 walks, 1 runs.
    float YawRate = 0.0f;          ///< Degrees a second: figures lean into their turns.
    bool Sprinting = false;
};

/// The whole repertoire, in closed formulas: nothing is recorded, and the same moment always looks the same.
namespace AvatarPoses
{

Pose Standing(const Motion& m);
Pose Locomotion(const Motion& m);
Pose Shamble(const Motion& m);    ///< How zombies stand and walk.
Pose Airborne(const Motion& m);
Pose SitPose(const Motion& m);
Pose DownPose(const Motion& m);
Pose EmotePose(const Motion& m, Emote emote);

}

}
