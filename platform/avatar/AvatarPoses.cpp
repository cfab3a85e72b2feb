/*
 * Works out the pose of a figure from its Motion alone: nothing is remembered between calls, so
 * the same input gives the same pose. Angles are in degrees and swings are sines of the time or of
 * the stride's phase. Locomotion and Shamble leave the legs to Leg, with the right one half a
 * cycle behind. Locomotion, Airborne and the emotes build on other poses, by blending two of them
 * or by changing the standing one.
 */
#include "platform/avatar/AvatarPoses.h"

#include <cmath>
#include <iterator>

namespace Zuvo::Platform
{

namespace
{

using std::abs, std::cos, std::max, std::min, std::sin;

constexpr Vec3 Pose::*Parts[] = {&Pose::HipsPos, &Pose::Hips,  &Pose::Spine, &Pose::Chest, &Pose::Neck, &Pose::Head,
                                 &Pose::ArmL,    &Pose::ForeL, &Pose::HandL, &Pose::ArmR,  &Pose::ForeR, &Pose::HandR,
                                 &Pose::LegL,    &Pose::ShinL, &Pose::FootL, &Pose::LegR,  &Pose::ShinR, &Pose::FootR};
// Lerp mixes just what is listed above, so a Vec3 added to Pose and forgotten there would stay at
// its first value. This stops the build instead.
static_assert(sizeof(Pose) == sizeof(Vec3) * std::size(Parts));

struct Stride
{
    float ThighSwing, KneeSwing, KneeStance;    // degrees
    float Amount, Run;
};

/// One leg through its stride: it pushes back from 0 to π and swings forward from there. The ankle evens out what the rest of
/// the leg does, so that the sole stays flat on the ground.
void Leg(float phase, const Stride& stride, Vec3& thigh, Vec3& shin, Vec3& foot)
{
    // Wrapped, so that callers can pass p + Pi for the other leg.
    const float p = Wrap(phase, 2 * Pi);
    const bool onGround = p < Pi;
    thigh.x = -6 * stride.Run * stride.Amount - cos(p) * stride.ThighSwing;
    // Both halves use the sine from 0 to π, which is never negative there, so the knee doesn't
    // bend the wrong way.
    shin.x = sin(onGround ? p : p - Pi) * (onGround ? stride.KneeStance : stride.KneeSwing);
    // The heel lifts around the moment the leg leaves the ground, between 0.7 π and 1.15 π. It
    // peaks in the middle, at 0.925 π, with 28 degrees at full stride.
    const float push = p > 0.7f * Pi && p < 1.15f * Pi ? 28 * stride.Amount * sin((p - 0.7f * Pi) / (0.45f * Pi) * Pi) : 0.0f;
    const float bend = thigh.x + shin.x;
    // On the ground thigh, shin and foot add up to `push`, which is 0 for most of that half. In
    // the air just 55 percent of the bend is evened out, so the foot hangs along with the leg.
    foot.x = onGround ? push - bend : 8 * stride.Amount + push - 0.55f * bend;
}

}

Pose Pose::Lerp(const Pose& a, const Pose& b, float t)
{
    if (t <= 0.0f)
        return a;
    if (t >= 1.0f)
        return b;
    Pose mixed = a;
    // Angles are mixed as plain numbers, not by the shorter way round: halfway between -170 and
    // 170 is 0. Poses that get blended should therefore keep their angles in the same turn.
    for (const auto part : Parts)
        mixed.*part += (b.*part - mixed.*part) * t;
    return mixed;
}

Pose AvatarPoses::Standing(const Motion& m)
{
    // Two rates that don't fit together, so the movement doesn't visibly repeat. The spine leans
    // against the hips and the feet against the legs, which keeps the figure upright and its soles
    // level.
    const float sway = sin(0.55f * m.Time), breath = sin(1.9f * m.Time);
    return {.HipsPos = {0.008f * sway, m.HipsHeight + 0.004f * breath, 0},
            .Hips = {0, 0, 1.6f * sway},
            .Spine = {1.5f, 0, -1.2f * sway},
            .Chest = {1.2f * breath, 0, 0},
            .Neck = {-1, 0, 0},
            .ArmL = {breath - 3, 0, -7 - 0.8f * breath},
            .ForeL = {-12, 0, 0},
            .ArmR = {breath - 3, 0, 7 + 0.8f * breath},
            .ForeR = {-12, 0, 0},
            .LegL = {0, 0, -1.5f},
            .ShinL = {2, 0, 0},
            .FootL = {-2, 0, 1.5f},
            .LegR = {0, 0, 1.5f},
            .ShinR = {2, 0, 0},
            .FootR = {-2, 0, -1.5f}};
}

Pose AvatarPoses::Locomotion(const Motion& m)
{
    if (m.Move <= 0.001f)
        return Standing(m);
    const float p = m.Phase, stride = Clamp01(m.Speed / 1.6f), run = Clamp01(m.Run);
    // Leans into a turn, more so at speed: a YawRate of 500 at a Speed of 6 gives 9.6, and the
    // clamp ends it at 13.
    const float lean = std::clamp(m.YawRate * m.Speed * 0.0032f, -13.0f, 13.0f);
    const float stoop = (m.Sprinting ? 4.0f : 0.0f) + stride * (9 * run + 3);
    // Each arm swings against the leg on its side, since a negative x is forwards: at p = 0 the
    // left leg is at -cos and the left arm at +cos. The chest turns back by 1.4 times the twist,
    // so the shoulders go against the hips.
    const float twist = stride * (3 * run + 7) * cos(p), swing = stride * (20 * run + 26) * cos(p);
    // The hips bob twice a cycle. Walking they are lowest with the legs apart, -0.022 at p = 0,
    // and highest at π / 2. Running turns this round: 0.025 at p = 0 and -0.055 at π / 2.
    Pose pose{.HipsPos = {0, m.HipsHeight + stride * (-0.022f * cos(2 * p) + run * (0.062f * cos(2 * p) - 0.015f)), 0},
              .Hips = {0, twist, 2.5f * stride * sin(p) - lean},
              .Spine = {stoop, 0, 0},
              .Chest = {0.4f * stoop, -1.4f * twist, 0},
              .Neck = {-0.5f * stoop, 0, 0.3f * lean},
              .ArmL = {swing - 8 * run, 0, -8 - 6 * run},
              .ForeL = {-16 - 72 * run - 12 * run * max(0.0f, -cos(p)), 0, 0},
              .ArmR = {-swing - 8 * run, 0, 8 + 6 * run},
              .ForeR = {-16 - 72 * run - 12 * run * max(0.0f, cos(p)), 0, 0}};
    const Stride legs{stride * (18 * run + 28), stride * (58 * run + 50), stride * (12 * run + 8), stride, run};
    Leg(p, legs, pose.LegL, pose.ShinL, pose.FootL);
    Leg(p + Pi, legs, pose.LegR, pose.ShinR, pose.FootR);
    // Move fades the stride in from standing, so the figure doesn't jump when it sets off.
    return Pose::Lerp(Standing(m), pose, m.Move);
}

Pose AvatarPoses::Shamble(const Motion& m)
{
    // Move is already part of the stride here, so there is no blend with Standing: at 0 the legs
    // rest while arms, head and body keep swaying.
    const float t = m.Time, p = m.Phase, stride = Clamp01(m.Speed / 1.2f) * m.Move;
    const float reel = 6 * stride * sin(p) + 2 * sin(0.9f * t);
    Pose pose{.HipsPos = {0, m.HipsHeight - 0.02f + 0.015f * stride * cos(2 * p), 0},
              .Hips = {0, 5 * stride * cos(p), reel},
              .Spine = {9, 0, -0.5f * reel},
              .Chest = {3, -4 * stride * cos(p), 0},
              .Neck = {-2, 0, 0},
              .Head = {-4, 8 * sin(0.7f * t), 11 + 4 * sin(1.3f * t)},
              .ArmL = {-94 + 3 * sin(1.7f * t) + 6 * stride * sin(2 * p), 0, -6},
              .ForeL = {-8, 0, 0},
              .HandL = {20, 0, 0},
              .ArmR = {-100 + 3 * sin(1.5f * t) - 6 * stride * sin(2 * p), 0, 6},
              .ForeR = {-10, 0, 0},
              .HandR = {20, 0, 0}};
    const Stride legs{20 * stride, 26 * stride, 6 * stride, stride, 0};
    Leg(p, legs, pose.LegL, pose.ShinL, pose.FootL);
    Leg(p + Pi, legs, pose.LegR, pose.ShinR, pose.FootR);
    // Has to follow Leg, which sets the whole angle. It tips both feet by 10 degrees beyond what
    // keeps them level.
    pose.FootL.x += 10;
    pose.FootR.x += 10;
    return pose;
}

Pose AvatarPoses::Airborne(const Motion& m)
{
    const float flail = 8 * Clamp01(-m.VerticalSpeed / 7) * sin(13 * m.Time);
    const Pose rise{.HipsPos = {0, m.HipsHeight, 0},
                    .Spine = {-3, 0, 0},
                    .Chest = {-2, 0, 0},
                    .Neck = {-6, 0, 0},
                    .ArmL = {-30, 0, -38},
                    .ForeL = {-55, 0, 0},
                    .ArmR = {25, 0, 42},
                    .ForeR = {-35, 0, 0},
                    .LegL = {-58, 0, -3},
                    .ShinL = {92, 0, 0},
                    .FootL = {-20, 0, 0},
                    .LegR = {12, 0, 3},
                    .ShinR = {30, 0, 0},
                    .FootR = {25, 0, 0}};
    const Pose fall{.HipsPos = {0, m.HipsHeight, 0},
                    .Spine = {2, 0, 0},
                    .Neck = {-8, 0, 0},
                    .ArmL = {-120 + flail, 0, -40},
                    .ForeL = {-25, 0, 0},
                    .ArmR = {-112 - flail, 0, 40},
                    .ForeR = {-25, 0, 0},
                    .LegL = {-24, 0, -4},
                    .ShinL = {48, 0, 0},
                    .FootL = {10, 0, 0},
                    .LegR = {-8, 0, 4},
                    .ShinR = {32, 0, 0},
                    .FootR = {14, 0, 0}};
    // The top of a jump is already a little of the fall.
    const float top = m.VerticalSpeed < 0.0f ? 0.3f : 0.3f * (1 - min(m.VerticalSpeed / 4, 1.0f));
    return Pose::Lerp(rise, fall, Clamp01(1.3f * Clamp01(-m.VerticalSpeed / 7) + top));
}

Pose AvatarPoses::SitPose(const Motion& m)
{
    // The shins turn back exactly what the thighs turn forwards, 86 degrees, so the lower legs
    // hang straight down.
    return {.HipsPos = {0, m.HipsHeight - 0.3f, 0},
            .Spine = {-3, 0, 0},
            .Chest = {1.2f * sin(1.9f * m.Time), 0, 0},
            .ArmL = {-28, 0, -10},
            .ForeL = {-42, 0, 0},
            .ArmR = {-28, 0, 10},
            .ForeR = {-42, 0, 0},
            .LegL = {-86, 0, -4},
            .ShinL = {86, 0, 0},
            .LegR = {-86, 0, 4},
            .ShinR = {86, 0, 0}};
}

Pose AvatarPoses::DownPose(const Motion& m)
{
    // The bends add up along the body: -8, 24, 10, 14 and 10 leave the head about 50 degrees
    // forward.
    return {.HipsPos = {0, 0.16f, -0.05f},    // on the ground, however tall the figure is
            .Hips = {-8, 0, 0},
            .Spine = {24 + 2 * sin(3.2f * m.Time), 0, 0},
            .Chest = {10, 0, 0},
            .Neck = {14, 0, 0},
            .Head = {10, 0, 8},
            .ArmL = {-18, 0, -14},
            .ForeL = {-30, 0, 0},
            .ArmR = {-24, 0, 14},
            .ForeR = {-30, 0, 0},
            .LegL = {-80, 0, -10},
            .ShinL = {30, 0, 0},
            .FootL = {-10, 0, 0},
            .LegR = {-76, 0, 8},
            .ShinR = {45, 0, 0},
            .FootR = {-12, 0, 0}};
}

Pose AvatarPoses::EmotePose(const Motion& m, Emote emote)
{
    const float t = m.Time;
    // Parts that an emote doesn't set keep breathing and swaying, and an emote without a branch is
    // plain standing.
    Pose pose = Standing(m);
    if (emote == Emote::Wave)
    {
        pose.Hips.z += 2;
        pose.Head = {0, 0, -8};
        pose.ArmR = {-12, 0, 152};
        pose.ForeR = {0, 0, 22 * sin(9 * t)};
        pose.HandR = {0, 0, 10 * sin(9 * t)};
    }
    else if (emote == Emote::Dance)
    {
        // The beat runs at twice the rate of the groove, so there are two steps to each sway. Its
        // positive half lifts the left leg and its negative half the right, never both.
        const float beat = sin(7 * t), groove = sin(3.5f * t);
        pose.HipsPos = {0.05f * groove, m.HipsHeight - 0.03f + 0.05f * abs(beat), 0};
        pose.Hips = {0, 10 * groove, 7 * groove};
        pose.Chest = {0, 16 * groove, -5 * groove};
        pose.Head = {6 * beat, 0, 8 * groove};
        pose.ArmL = {48 * beat - 60, 0, -18};
        pose.ForeL = {-85, 0, 0};
        pose.ArmR = {-60 - 48 * beat, 0, 18};
        pose.ForeR = {-85, 0, 0};
        pose.LegL = {-30 * max(beat, 0.0f), 0, -3};
        pose.ShinL = {50 * max(beat, 0.0f), 0, 0};
        pose.LegR = {-30 * max(-beat, 0.0f), 0, 3};
        pose.ShinR = {50 * max(-beat, 0.0f), 0, 0};
    }
    else if (emote == Emote::Cheer)
    {
        // At the bottom of a hop the crouch is 28, which gives thigh -16.8, shin 28 and foot
        // -11.2. They add up to 0, so the soles stay level while the knees bend.
        const float hop = abs(sin(6 * t)), crouch = 28 * (1 - hop), shake = 6 * sin(12 * t);
        pose.HipsPos.y += 0.08f * hop;
        pose.Neck = {-10, 0, 0};
        pose.ArmL = {-8, 0, shake - 142};
        pose.ForeL = {-8, 0, 0};
        pose.ArmR = {-8, 0, 142 - shake};
        pose.ForeR = {-8, 0, 0};
        pose.LegL.x = pose.LegR.x = -0.6f * crouch;
        pose.ShinL.x = pose.ShinR.x = crouch;
        pose.FootL.x = pose.FootR.x = -0.4f * crouch;
    }
    return pose;
}

}
