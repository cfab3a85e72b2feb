#include "app/studios/Staging.h"

#include "app/studios/AvatarStudio.h"
#include "platform/avatar/AvatarFactory.h"

namespace Zuvo::Shell::Staging
{

namespace
{

constexpr float Frame = 1.0f / 60;
constexpr int ClothOrange = 11;

Light& AddLight(Object& root, const char* name, LightKind kind, const Color& tint, float intensity)
{
    Light& light = root.AddChild(name).Add<Light>();
    light.Kind = kind;
    light.Tint = tint;
    light.Intensity = intensity;
    return light;
}

}

// Light

Light& Sun(Object& root, const Color& tint, float intensity, const Vec3& turn)
{
    Light& light = AddLight(root, "PosterSun", LightKind::Directional, tint, intensity);
    light.Owner().SetRotation(Euler(turn));
    return light;
}

Light& Moonlight(Object& root, const Vec3& towardMoon, const Color& tint, float intensity, bool shadows)
{
    Light& light = AddLight(root, "PosterMoon", LightKind::Directional, tint, intensity);
    light.Shadows = shadows ? LightShadows::Hard : LightShadows::None;
    light.Owner().SetRotation(LookRotation(-Normalize(towardMoon)));
    return light;
}

Light& Fill(Object& root, const Vec3& position, const Color& tint, float intensity, float range)
{
    Light& light = AddLight(root, "PosterFill", LightKind::Point, tint, intensity);
    light.Range = range;
    light.Owner().SetLocalPosition(position);
    return light;
}

Light& Spot(Object& root, const Vec3& from, const Vec3& at, const Color& tint, float intensity, float angle)
{
    Light& light = AddLight(root, "PosterSpot", LightKind::Spot, tint, intensity);
    light.Range = 20.0f;
    light.OuterAngle = angle;
    light.InnerAngle = angle * 0.5f;
    light.Owner().SetPose(from, LookRotation(at - from));
    return light;
}

// People

AvatarAnimator& Figure(Object& root, const AvatarConfig& look, const Vec3& position, float yaw, const Pose& pose, bool zombie)
{
    Object& place = root.AddChild(zombie ? "Zombie" : "Figure");
    place.SetLocalPose(position, AngleAxis(yaw, Up));
    AvatarRig& rig = Platform::AvatarFactory::Create(place, look, zombie);
    AvatarAnimator& figure = rig.Owner().Add<AvatarAnimator>();
    figure.Rig = rig;
    figure.Silent = true;
    figure.SetEnabled(false);
    if (pose)
        pose(figure);
    return figure;
}

float Yaw(const Vec3& from, const Vec3& to)
{
    return HeadingOf(to - from);
}

AvatarAnimator& Hero(Object& root, const Vec3& eye, const AvatarConfig& look, const Vec3& position, float turn, const Pose& pose)
{
    return Figure(root, look, position, Yaw(position, eye) + turn, pose);
}

AvatarConfig DClass(int outfit)
{
    AvatarConfig look = AvatarStudio::Outfits()[static_cast<size_t>(outfit)];
    look.TopColor = look.BottomColor = ClothOrange;
    return look;
}

AvatarAnimator& Zombie(Object& root, const Vec3& position, float yaw, float phase)
{
    return Figure(root, {}, position, yaw, Run(1.1f, phase, false), true);
}

AvatarAnimator& Leaning(Object& root, const Vec3& position, float yaw)
{
    const auto lean = [](AvatarAnimator& figure)
    {
        Warm(figure);
        Bend(figure.Rig->Spine, {24, 0, 4});
    };
    return Figure(root, {}, position, yaw, lean, true);
}

Vec3 LanternFlame(const AvatarRig& rig)
{
    return TransformPoint(rig.HandR->LocalToWorld(), {0.0f, -0.149f, 0.09f});
}

// Poses

Pose With(Pose pose, std::vector<std::pair<Joint, Vec3>> turns)
{
    return [pose = std::move(pose), turns = std::move(turns)](AvatarAnimator& figure)
    {
        pose(figure);
        for (const auto& [joint, turn] : turns)
            Bend((*figure.Rig).*joint, turn);
    };
}

void Warm(AvatarAnimator& figure)
{
    for (int i = 0; i < 120; ++i)
        figure.Step(Frame);
}

Pose Run(float speed, float phase, bool sprint)
{
    return [=](AvatarAnimator& figure)
    {
        figure.Speed = speed;
        figure.Sprinting = sprint;
        Warm(figure);
        figure.SetPhase(phase);
        figure.Step(0.0f);
    };
}

Pose Air(float verticalSpeed)
{
    return [=](AvatarAnimator& figure)
    {
        figure.Grounded = false;
        figure.VerticalSpeed = verticalSpeed;
        figure.Speed = 5.0f;
        Warm(figure);
    };
}

Pose Gesture(Emote emote)
{
    return [=](AvatarAnimator& figure)
    {
        figure.Emote = emote;
        Warm(figure);
    };
}

void Sit(AvatarAnimator& figure)
{
    figure.Sitting = true;
    Warm(figure);
}

void Strike(AvatarAnimator& figure)
{
    Warm(figure);
    figure.PlayStrike();
    figure.Step(0.1f);
    figure.Step(0.02f);
}

Pose LanternUp(float lift)
{
    return [=](AvatarAnimator& figure)
    {
        Warm(figure);
        const AvatarRig& rig = *figure.Rig;
        Bend(rig.ArmR, {-95 - lift, 0, 10});
        Bend(rig.ForearmR, {-15, 0, 0});
        Bend(rig.HandR, {110 + lift, 0, 0});
        Bend(rig.Spine, {-4, 0, 0});
    };
}

void Startle(const AvatarRig& rig)
{
    Bend(rig.Spine, {-9, 0, 0});
    Bend(rig.Neck, {-8, 0, 0});
    Bend(rig.ArmL, {-105, 0, -28});
    Bend(rig.ForearmL, {-75, 0, 0});
    Bend(rig.LegL, {-16, 0, -3});
    Bend(rig.ShinL, {10, 0, 0});
    Bend(rig.LegR, {18, 0, 4});
    Bend(rig.ShinR, {12, 0, 0});
    Bend(rig.FootR, {-22, 0, 0});
}

void Bend(const Ref<Object>& bone, const Vec3& turn)
{
    if (bone)
        bone->SetLocalRotation(Euler(turn));
}

}
