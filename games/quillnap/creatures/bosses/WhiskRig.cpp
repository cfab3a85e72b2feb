#include "games/quillnap/creatures/bosses/WhiskRig.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

enum { Body = 1, Head, ArmL, ArmR };
constexpr uint32_t Coat = 0xF4F4F4, Shade = 0xD8DCE0, Skin = 0xF2D2B8, Hair = 0xFFFFFF, Glove = 0x2E8F70, Shell = 0xD8DEE6, Dark = 0x3A3F46,
                   Rim = 0xFFD24D, Mint = 0x3FD9A0, Red = 0xFF5A4F;
constexpr int Glow = PaletteMesh::Glow;
constexpr Vec3 TipAt{0.42f, 0.78f, 0.45f}, ArmPivot{0.36f, 1.6f, 0};

/// The mouth of its nozzle.
Vec3 ThrusterAt(int i)
{
    const float angle = 2 * Pi * i / 3 + Pi / 2;
    return EggModels::Around(angle, 0.8f, -0.45f);
}

void Tub(RigBuilder& b)
{
    b.On(0).Prism({0, -0.2f, 0}, 0.7f, 1.25f, 0.65f, 14, Shell);
    b.Prism({0, 0.45f, 0}, 1.25f, 1.3f, 0.6f, 14, NoRotation, Shell, PaletteMesh::Lit, false);
    b.Prism({0, 0.5f, 0}, 1.29f, 1.3f, 0.09f, 14, NoRotation, Mint, PaletteMesh::Lit, false);
    b.Disc({0, 1.05f, 0}, 1.14f, 1.14f, 14, 0x5C6672);
    b.Ring({0, 1.07f, 0}, 1.06f, 1.38f, 1, 14, Rim);
    b.Prism({0, 0.96f, 0}, 1.33f, 1.38f, 0.11f, 14, NoRotation, Rim, PaletteMesh::Lit, false);
    b.Prism({0, -0.28f, 0}, 0.55f, 0.55f, 0.1f, 14, 0x6FE3FF, Glow);
    const Quat down = Euler(180, 0, 0);
    for (int i = 0; i < 3; ++i)
    {
        const Vec3 at = ThrusterAt(i);
        b.Prism({at.x, -0.05f, at.z}, 0.18f, 0.28f, 0.4f, 8, down, Dark);
        b.Prism({at.x, -0.43f, at.z}, 0.2f, 0, 0.55f, 8, down, 0x8FE9FF, Glow);
    }
    const Quat desk = Euler(-25, 0, 0);
    b.Box({0, 1.08f, 0.9f}, {0.9f, 0.26f, 0.36f}, desk, Dark);
    b.Box({0, 1.22f, 0.82f}, {0.5f, 0.06f, 0.2f}, desk, Mint, Glow);
    for (int i = 0; i < 4; ++i)
        b.Ball({0.22f * i - 0.33f, 1.17f, 1.02f}, Vec3(0.1f), i % 2 ? Rim : Red, Glow);
    for (int i = -1; i <= 1; ++i)    // his sign, a whisk
        b.Ball({0.1f * i, 0.78f, 1.27f}, {0.06f, 0.34f, 0.07f}, Euler(0, 0, -12 * i), Mint);
    b.Box({-0.8f, 1.5f, -0.6f}, {0.05f, 0.9f, 0.05f}, Dark);
    EggModels::Gem(b, {-0.8f, 2.0f, -0.6f}, 0.2f, Red, Glow);
}

void Doctor(RigBuilder& b)
{
    b.On(Body).Prism({0, 0.85f, 0}, 0.42f, 0.3f, 0.78f, 10, Coat);
    b.Ball({0, 1.55f, 0}, {0.72f, 0.4f, 0.46f}, Coat);
    b.Box({0, 1.44f, 0.24f}, {0.2f, 0.4f, 0.1f}, Euler(-6, 0, 0), 0xE8F4EE);
    b.Box({0, 1.4f, 0.3f}, {0.08f, 0.34f, 0.03f}, Euler(-8, 0, 0), Mint);
    for (const float s : Sides)
        b.Box({0.15f * s, 1.46f, 0.27f}, {0.11f, 0.36f, 0.05f}, Euler(-6, 14 * s, 16 * s), Shade);
    b.Box({-0.2f, 1.22f, 0.32f}, {0.03f, 0.14f, 0.03f}, Red);

    b.On(Head).Ball({0, 1.94f, 0.02f}, {0.62f, 0.62f, 0.56f}, Skin);
    b.Ball({0, 1.87f, 0.32f}, {0.14f, 0.14f, 0.16f}, 0xE8B898);
    b.Ball({0, 1.98f, -0.12f}, {0.72f, 0.62f, 0.48f}, Hair);
    for (int i = 0; i < 9; ++i)    // it stands up in all directions
    {
        const Quat turn = Euler(i % 2 ? -34 : 4, 0, -92 + 23 * i);
        b.Ball(Vec3(0, 2.02f, -0.08f) + turn * Vec3(0, i % 3 ? 0.3f : 0.36f, 0), {0.27f, i % 3 ? 0.36f : 0.46f, 0.3f}, turn, Hair);
    }
    for (const float s : Sides)
    {
        b.Ball({0.11f * s, 1.78f, 0.3f}, {0.24f, 0.11f, 0.1f}, Euler(0, 0, -16 * s), Hair);
        b.Ball({0.14f * s, 2.13f, 0.27f}, {0.22f, 0.08f, 0.1f}, Euler(0, 0, 16 * s), Hair);
        b.Prism({0.13f * s, 1.98f, 0.24f}, 0.125f, 0.125f, 0.08f, 10, Euler(90, 0, 0), 0xB8902E);
        b.Prism({0.13f * s, 1.98f, 0.27f}, 0.09f, 0.08f, 0.07f, 10, Euler(90, 0, 0), 0x9FE8FF, Glow);
        b.Box({0.3f * s, 1.98f, 0.04f}, {0.04f, 0.07f, 0.44f}, Dark);
    }
    for (const float s : Sides)
    {
        b.On(s < 0 ? ArmL : ArmR).Muscle({0.4f * s, 1.58f, 0}, {0.42f * s, 1.18f, 0}, 0.24f, Coat);
        b.Ball({0.42f * s, 1.06f, 0.02f}, Vec3(0.22f), Glove);
    }
}

void Whisk(RigBuilder& b)
{
    const Vec3 hand(0.42f, 1.02f, 0.06f), along = Normalize(TipAt - hand), end = hand + along * 0.2f;
    EggModels::Stick(b.On(ArmR), hand - along * 0.08f, end, 0.07f, 0xD9A441);
    const Vec3 out = Normalize(glm::cross(along, Right));
    constexpr int Steps = 4;
    for (int i = 0; i < 4; ++i)    // loops of wire
    {
        const Vec3 wide = AngleAxis(45 * i, along) * out;
        const auto point = [&](int k)
        {
            const float angle = Pi * k / Steps;
            return end + along * (0.25f * (1 - std::cos(angle))) + wide * (0.15f * std::sin(angle));
        };
        for (int k = 0; k < Steps; ++k)
            EggModels::Stick(b, point(k), point(k + 1), 0.026f, 0xDCE3EA);
    }
}

}

WhiskRig::WhiskRig(Object& parent, EggArtKit& kit) : Creature(parent, "Dr Whisk")
{
    RigBuilder b(*Model, kit);
    b.AddBone("Body", 0, {0, 1.05f, 0});
    b.AddBone("Head", Body, {0, 1.68f, 0});
    b.AddBone("ArmL", Body, {-ArmPivot.x, ArmPivot.y, 0});
    b.AddBone("ArmR", Body, ArmPivot);
    Tub(b);
    Doctor(b);
    Whisk(b);
    Wear(b, Bounds::FromCenter({0, 0.9f, 0}, {3.6f, 3.8f, 3.6f}));
    Pose({});
}

void WhiskRig::Pose(const WhiskPose& pose)
{
    if (!Model)
        return;
    const float t = pose.Time, away = 1 - Clamp01(pose.Arrive), leave = Clamp01(pose.Leave), talk = Clamp01(pose.Talk),
        shake = Clamp01(pose.Shake);
    Root->SetRotation(Euler(0, pose.Yaw, 0));
    Model->SetLocalPose({0, 0.18f * std::sin(1.7f * t) + 40 * away * away + 45 * leave * leave, -30 * leave * leave},
                        Euler(10 * away + 4 * std::sin(1.1f * t) - 14 * leave, 0, 3 * std::sin(0.9f * t)));
    Turn(Body, 4 * std::sin(2.2f * t) * talk, 8 * std::sin(0.6f * t));
    Turn(Head, 9 * std::abs(std::sin(5.5f * t)) * talk - 6, 12 * std::sin(0.8f * t), 5 * std::sin(1.3f * t));
    Turn(ArmL, -70 * talk * (0.5f + 0.5f * std::sin(3.1f * t)) - 40, 0, -10 - 25 * talk);
    Turn(ArmR, -95 - 25 * std::sin(1.4f * t) - 35 * shake * std::sin(18 * t), 0, 36 + 10 * shake * std::sin(11 * t));
}

Vec3 WhiskRig::WhiskTip() const { return PointOf(ArmR, TipAt - ArmPivot, 2); }
Vec3 WhiskRig::Thruster(int i) const { return PointOf(0, ThrusterAt(i), 0); }

}
