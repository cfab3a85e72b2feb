#include "games/quillnap/creatures/FrogRig.h"

#include "games/quillnap/art/ArtHash.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

enum { Body = 1, Head, Jaw, Sac, TongueBone, EyeL, EyeR, ArmL, ArmR };
constexpr Vec3 HeadPivot{0, 1.45f, 0.45f}, Lips{0, 1.46f, 1.32f};
constexpr uint32_t Skin = 0x6FAF3A, Belly = 0xE9E27A, Warts = 0x4E8E30, Feet = 0x8CC84A, Inside = 0x7A2430, Pink = 0xF26A8A;
constexpr Color DayEye{0.08f, 0.07f, 0.06f}, NightEye = Color::Hex(0xFFB347);

void Torso(RigBuilder& b)
{
    b.On(Body).Ball({0, 0.95f, -0.1f}, {2.4f, 1.5f, 2.2f}, Skin);
    b.Ball({0, 0.7f, 0.58f}, {1.9f, 1.12f, 1.1f}, Belly);
    constexpr Vec2 WartsAt[] = {{-0.5f, -0.4f}, {0.45f, -0.2f}, {0, -0.85f}, {-0.72f, 0.05f}, {0.62f, -0.75f}, {-0.78f, -0.92f}};
    for (const Vec2& at : WartsAt)
    {
        const float x = at.x / 1.2f, z = (at.y + 0.1f) / 1.1f;
        b.Ball({at.x, 0.95f + 0.75f * std::sqrt(std::max(0.0f, 1 - x * x - z * z)), at.y}, {0.32f, 0.13f, 0.3f},
               Euler(30 * z, 0, -30 * x), Warts);
    }
    b.On(0);    // its feet stay where they are
    for (const float s : Sides)
    {
        b.Ball({1.05f * s, 0.5f, -0.35f}, {0.95f, 0.85f, 1.4f}, Skin);
        b.Ball({1.2f * s, 0.1f, 0.35f}, {0.7f, 0.2f, 1.0f}, Feet);
        for (int j = -1; j <= 1; ++j)
            b.Ball({1.2f * s + 0.24f * j, 0.08f, 0.84f}, {0.2f, 0.16f, 0.42f}, Euler(0, 18 * j, 0), Feet);
    }
}

void Face(RigBuilder& b)
{
    b.On(Head).Ball({0, 1.75f, 0.55f}, {2.1f, 0.7f, 1.65f}, Skin);
    b.Ball({0, 1.47f, 0.66f}, {1.9f, 0.1f, 1.42f}, Inside);
    for (const float s : Sides)
        b.Box({0.14f * s, 1.84f, 1.33f}, {0.07f, 0.05f, 0.06f}, Warts);
    // A water lily for a hat
    const Vec3 hat(0.38f, 2.1f, 0.3f);
    b.Prism(hat - Vec3(0, 0.06f, 0), 0.42f, 0.45f, 0.05f, 9, 0x4F8F3A);
    for (int i = 0; i < 6; ++i)
        b.Ball(hat + Euler(0, 60 * i, 0) * Vec3(0, 0.07f, 0.12f), {0.13f, 0.07f, 0.26f}, Euler(-34, 60 * i, 0), 0xF7A8C8);
    b.Ball(hat + Vec3(0, 0.1f, 0), Vec3(0.12f), 0xF7D547);

    b.On(Jaw).Ball({0, 1.33f, 0.62f}, {1.95f, 0.38f, 1.5f}, 0x86C454);
    b.Ball({0, 1.46f, 0.62f}, {1.75f, 0.12f, 1.3f}, Inside);
    b.On(Sac).Ball({0, 1.2f, 1.02f}, {0.95f, 0.6f, 0.5f}, 0xF4EBAE);
    b.On(TongueBone).Ball({0, 1.48f, 0.84f}, {0.36f, 0.1f, 0.62f}, Pink);
    b.Ball({0, 1.49f, 1.1f}, {0.42f, 0.14f, 0.2f}, Pink);

    for (const float s : Sides)
    {
        const float x = 0.52f * s;
        b.On(s < 0 ? EyeL : EyeR).Ball({x, 2, 0.72f}, {0.66f, 0.66f, 0.64f}, Skin);
        b.Ball({x, 2.03f, 0.82f}, {0.54f, 0.54f, 0.54f}, 0xFBF8EE);
        b.Ball({x, 2.03f, 1.03f}, {0.28f, 0.34f, 0.15f}, 0xFFFFFF, RigBuilder::Eyes);
        b.Ball({x + 0.07f, 2.12f, 1.1f}, {0.1f, 0.1f, 0.05f}, 0xFFFFFF);
    }
}

void Arms(RigBuilder& b)
{
    for (const float s : Sides)
    {
        b.On(s < 0 ? ArmL : ArmR).Muscle({0.74f * s, 0.95f, 0.7f}, {0.82f * s, 0.15f, 0.94f}, 0.34f, Skin);
        b.Ball({0.82f * s, 0.09f, 1.0f}, {0.52f, 0.18f, 0.5f}, Feet);
        for (int j = -1; j <= 1; ++j)
            b.Ball({0.82f * s + 0.19f * j, 0.07f, 1.26f}, {0.15f, 0.14f, 0.32f}, Euler(0, 18 * j, 0), Feet);
    }
}

/// The second of a cycle at which it begins to croak.
float CroakStart(int cycle) { return 1 + 3 * ArtHash::Unit(ArtHash::Of(cycle, 41, 9)); }

/// Pitch and yaw toward a direction.
Vec2 Toward(const Vec3& way)
{
    return Vec2(-std::atan2(way.y, std::sqrt(way.x * way.x + way.z * way.z)), std::atan2(way.x, way.z)) * RadToDeg;
}

}

FrogRig::FrogRig(Object& parent, EggArtKit& kit) : Creature(parent, "HungryFrog"), _eyes(NewLight("FrogEyes"))
{
    RigBuilder b(*Model, kit);
    b.AddBone("Body", 0, {0, 0.85f, 0});
    b.AddBone("Head", Body, HeadPivot);
    b.AddBone("Jaw", Head, {0, 1.45f, 0.15f});
    b.AddBone("Sac", Jaw, {0, 1.42f, 0.8f});
    b.AddBone("Tongue", Jaw, {0, 1.45f, 0.6f});
    for (const float s : Sides)
        b.AddBone(s < 0 ? "EyeL" : "EyeR", Head, {0.52f * s, 2, 0.72f});
    for (const float s : Sides)
        b.AddBone(s < 0 ? "ArmL" : "ArmR", 0, {0.72f * s, 1.05f, 0.72f});
    Torso(b);
    Face(b);
    Arms(b);
    Wear(b, Bounds::FromCenter({0, 1.2f, 0.2f}, {4, 3.4f, 4}), _eyes);
    Animate(0, std::nullopt, 0);
}

Event<const Vec3&>& FrogRig::Croaked()
{
    static Event<const Vec3&> croaked;
    return croaked;
}

Event<const Vec3&>& FrogRig::Burped()
{
    static Event<const Vec3&> burped;
    return burped;
}

Vec3 FrogRig::Mouth() const { return PointOf(Head, Lips - HeadPivot, 1.4f); }

void FrogRig::Burp()
{
    _puffed = false;
    _burpAt = _time;
}

void FrogRig::Animate(float dt, const std::optional<Vec3>& target, float dark)
{
    if (!Model)
        return;
    dt = std::clamp(dt, 0.0f, 0.1f);
    _time += dt;
    const float breath = std::sin(1.4f * _time), croak = Croak();
    const Throat throat = BurpNow();
    const float swollen = std::max(croak, throat.Swollen), tongue = Tongue();
    Scale(Body, {1 + 0.012f * breath, 1 + 0.022f * breath, 1 + 0.012f * breath});
    Scale(Sac, {1 + 0.5f * swollen, 1 + 0.55f * swollen, 1 + 0.6f * swollen});
    Turn(Jaw, 0.5f * throat.Jaw + 14 * tongue);
    Scale(TongueBone, {1, 1, 1 + 1.8f * tongue});
    Turn(Body, throat.Lean);
    LookAt(target, dt, throat);

    const float night = Clamp01(1.25f * dark);
    _eyes->BaseColor = {Lerp(DayEye.R, NightEye.R, night), Lerp(DayEye.G, NightEye.G, night), Lerp(DayEye.B, NightEye.B, night)};
}

float FrogRig::Croak()
{
    if (Burping())
        return 0;
    const int cycle = static_cast<int>(std::floor(_time / CroakCycle));
    const float since = _time - CroakCycle * cycle - CroakStart(cycle);
    if (since < 0 || since >= CroakSeconds)
        return 0;
    if (std::exchange(_croaked, cycle) != cycle)
        Croaked().Raise(Mouth());
    return std::abs(std::sin(2 * Pi * since));
}

FrogRig::Throat FrogRig::BurpNow()
{
    const float t = (_time - _burpAt) / BurpSeconds;
    if (t < 0 || t >= 1)
        return {};
    if (t < 0.25f)    // it swells and leans back
        return {.Swollen = 5 * t, .Lean = -40 * t};
    if (t >= 0.6f)
    {
        const float settled = (t - 0.6f) / 0.4f;
        return {.Lean = 8 * (1 - settled), .Squint = std::sin(Pi * settled)};
    }
    const float out = (t - 0.25f) / 0.35f;
    if (out > 0.3f && !std::exchange(_puffed, true))
    {
        _puffDue = true;
        Burped().Raise(Mouth());
    }
    return {.Swollen = 1.25f * (1 - out), .Jaw = 38 * std::sin(Pi * out), .Lean = 18 * out - 10};
}

float FrogRig::Tongue()
{
    if (!Burping() && _time >= _nextTongue)
    {
        _tongueAt = _time;
        _nextTongue = _time + 9 + 7 * ArtHash::Unit(ArtHash::Of(static_cast<int>(_time), 3, 77));
    }
    const float t = (_time - _tongueAt) / TongueSeconds;
    return t >= 0 && t < 1 ? std::sin(Pi * t) : 0;
}

void FrogRig::LookAt(const std::optional<Vec3>& target, float dt, const Throat& throat)
{
    const auto aim = [&](int bone, const Quat& want, float rate)
    {
        Bones[bone]->SetLocalRotation(Slerp(Bones[bone]->LocalRotation(), want, 1 - std::exp(-rate * dt)));
    };
    // A direction as the bone's parent sees it
    const auto way = [&](int bone) { return glm::inverse(Bones[bone]->Parent()->Rotation()) * (*target - Bones[bone]->Position()); };

    const Vec2 head = target ? Toward(way(Head)) : Vec2(0);
    aim(Head, Euler(std::clamp(0.4f * head.x, -14.0f, 14.0f) - throat.Jaw, std::clamp(0.45f * head.y, -32.0f, 32.0f), 0),
        5 + 0.4f * throat.Jaw);
    for (const int eye : {EyeL, EyeR})
    {
        const float t = _time + (eye == EyeR ? 0.37f : 0);
        const Vec2 look = target ? Toward(way(eye)) : Vec2(8 * std::sin(0.7f * t), 30 * std::sin(0.31f * t));
        aim(eye, Euler(std::clamp(look.x, -30.0f, 30.0f), std::clamp(look.y, -55.0f, 55.0f), 0), 10);
        const float blink = Clamp01(std::abs(Wrap(_time, 5.3f) / 0.08f - 1));
        Scale(eye, {1, (1 - 0.65f * throat.Squint) * (0.35f + 0.65f * blink), 1});
    }
}

}
