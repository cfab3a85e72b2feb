#include "games/quillnap/creatures/bosses/OverlordModel.h"

namespace Zuvo::Games::Quillnap::OverlordModel
{

using namespace Platform;

namespace
{

constexpr uint32_t Stone = 0x33284A, Stone2 = 0x41355C, Stone3 = 0x52456E, Horn = 0x1A1426, Crack = 0xC77DFF, CrackHot = 0xF08AFF,
    Teeth = 0xE8DDF2;
constexpr int Glow = PaletteMesh::Glow;

/// Light in the stone, with a branch. `facing` 0 lies on the front, ±90 on a flank.
void CrackOn(const ModelFrame& m, const Vec3& at, float length, float angle, float facing = 0)
{
    const Quat wall = Euler(0, facing, 0), turn = wall * Euler(0, 0, angle);
    m.Box(at, {0.12f, 0.55f * length, 0.08f}, turn, Crack, Glow);
    m.Box(at + turn * Vec3(0, 0.45f * length, 0), {0.09f, 0.45f * length, 0.08f}, wall * Euler(0, 0, angle - 35), CrackHot, Glow);
    m.Box(at - turn * Vec3(0, 0.42f * length, 0), {0.08f, 0.4f * length, 0.08f}, wall * Euler(0, 0, angle + 40), Crack, Glow);
}

void LegPart(const ModelFrame& m, float s)
{
    m.Box({1.6f * s, 3.3f, 0}, {1.4f, 1.9f, 1.5f}, Euler(0, 0, 3 * s), Stone2);
    m.Box({1.66f * s, 1.65f, 0.12f}, {1.35f, 1.8f, 1.45f}, Stone);
    m.Box({1.7f * s, 0.32f, 0.35f}, {1.7f, 0.64f, 2.1f}, Stone3);
    m.Box({1.62f * s, 2.5f, 0.24f}, {1.56f, 0.5f, 1.5f}, Euler(-8, 0, 0), Stone3);
    for (int i = 0; i < 3; ++i)
        m.Prism({(1.18f + 0.5f * i) * s, 0.24f, 1.3f}, 0.22f, 0.02f, 0.62f, 5, Euler(98, 0, 0), Horn);
    CrackOn(m, {1.66f * s, 1.6f, 0.86f}, 1.1f, 18 * s);
}

void ArmPart(const ModelFrame& m, float s)
{
    m.Ball({2.5f * s, 7.1f, 0.15f}, {1.5f, 1.5f, 1.6f}, Stone);
    m.Box({3.1f * s, 6.25f, 0.4f}, {1.15f, 2.0f, 1.2f}, Euler(10, 0, 22 * s), Stone2);
    m.Box({3.6f * s, 4.75f, 0.75f}, {1.2f, 1.8f, 1.25f}, Euler(-10, 0, 6 * s), Stone);
    m.Box({3.5f * s, 5.55f, 0.62f}, {1.35f, 0.42f, 1.4f}, Euler(0, 0, 14 * s), Stone3);
    m.Box({3.65f * s, 3.65f, 1.0f}, {1.55f, 1.3f, 1.55f}, Stone3);
    for (int i = -1; i <= 1; ++i)
    {
        m.Box({3.65f * s + 0.5f * i, 3.5f, 1.82f}, {0.42f, 0.8f, 0.3f}, Stone2);
        m.Prism({3.65f * s + 0.48f * i, 3.15f, 1.75f}, 0.2f, 0.02f, 0.6f, 5, Euler(160, 0, 0), Horn);
    }
    CrackOn(m, {3.72f * s, 4.8f, 1.4f}, 1, -15 * s);
    CrackOn(m, {3.2f * s, 6.3f, 1.05f}, 0.9f, 30 * s);
}

void Torso(RigBuilder& b)
{
    const ModelFrame m{b};
    b.On(Hips);
    m.Box({0, 4.3f, 0}, {2.9f, 1.1f, 1.9f}, Stone2);
    m.Box({0, 3.95f, 0.85f}, {1.4f, 1.1f, 0.4f}, Euler(-8, 0, 0), Stone3);
    CrackOn(m, {0.95f, 4.35f, 0.97f}, 0.8f, -30);

    b.On(Chest);
    m.Box({0, 5.3f, 0}, {3.2f, 1.4f, 2.1f}, Stone2);
    m.Box({0, 6.05f, 0}, {4.1f, 2.2f, 2.4f}, Stone);
    m.Box({0, 6.95f, 0.1f}, {4.5f, 1.1f, 2.5f}, Stone2);
    m.Box({0, 6.0f, 1.2f}, {1.45f, 1.45f, 0.2f}, Euler(0, 0, 45), Horn);
    m.Box({0, 6.0f, 1.28f}, {1.0f, 1.0f, 0.22f}, Euler(0, 0, 45), CrackHot, Glow);
    m.Box({0, 6.0f, 1.36f}, {0.5f, 0.5f, 0.22f}, Euler(0, 0, 45), 0xFFE6FF, Glow);
    for (const float s : Sides)    // ribs of stone close around the heart
        for (int i = 0; i < 3; ++i)
            m.Box({1.45f * s, 5.3f + 0.62f * i, 1.22f}, {1.0f, 0.3f, 0.3f}, Euler(0, 0, 14 * s), Stone3);
    CrackOn(m, {-1.55f, 6.85f, 1.38f}, 0.9f, 40);
    CrackOn(m, {1.5f, 6.9f, 1.38f}, 0.8f, -55);
    CrackOn(m, {-2.06f, 6.1f, 0.2f}, 1.1f, 15, -90);
    CrackOn(m, {2.06f, 5.8f, -0.3f}, 1, -25, 90);
    for (int i = -2; i <= 2; ++i)
        m.Prism({0, 7.0f - 0.55f * (i + 2), -1.1f}, 0.34f, 0.02f, 1.1f, 5, Euler(-60, 0, 0), Horn);
    for (const float s : Sides)
    {
        m.Ball({2.3f * s, 7.35f, 0.05f}, {1.9f, 1.4f, 1.9f}, Stone2);
        for (int j = 0; j < 3; ++j)
            m.Prism({s * (1.85f + 0.45f * j), 7.8f - 0.14f * j, 0.25f * j - 0.25f}, 0.24f, 0.02f, 0.95f - 0.1f * j, 5,
                    Euler(-10, 0, s * (-14 - 16 * j)), Horn);
    }
}

void Face(RigBuilder& b)
{
    const ModelFrame m{b.On(Head)};
    m.Box({0, 8.1f, 0.35f}, {1.85f, 1.4f, 1.7f}, Stone2);
    m.Box({0, 7.72f, 1.05f}, {1.5f, 0.34f, 0.5f}, Stone3);
    for (const float s : Sides)
    {
        m.Box({0.46f * s, 8.58f, 1.12f}, {1.02f, 0.36f, 0.5f}, Euler(-10, 0, 14 * s), Stone3);
        m.Box({0.46f * s, 8.2f, 1.19f}, {0.66f, 0.34f, 0.08f}, Euler(0, 0, 12 * s), Horn);
        m.Box({0.46f * s, 8.2f, 1.23f}, {0.52f, 0.2f, 0.08f}, Euler(0, 0, 12 * s), 0xFFFFFF, RigBuilder::Eyes);
        m.Box({0.78f * s, 7.9f, 1.0f}, {0.34f, 0.6f, 0.5f}, Stone3);
        // Each horn in three pieces, out and up
        const Vec3 root(0.75f * s, 8.6f, 0.15f), bend(1.45f * s, 9.15f, 0.0f), tip(1.75f * s, 9.95f, -0.1f);
        b.Limb(root, bend, 0.3f, 0.24f, Horn);
        b.Ball(bend, Vec3(0.5f), Horn);
        b.Limb(bend, tip, 0.24f, 0.12f, Horn);
        b.Limb(tip, tip + Vec3(-0.05f * s, 0.5f, 0.06f), 0.13f, 0.0f, Crack, Glow);
    }
    m.Box({0, 8.82f, 1.2f}, {0.28f, 0.28f, 0.14f}, Euler(0, 0, 45), CrackHot, Glow);
    for (int i = 0; i < 4; ++i)
    {
        const float a = i - 1.5f;
        m.Prism({0.34f * a, 8.7f, 0.3f - 0.1f * std::abs(a)}, 0.16f, 0.01f, 0.62f, 5, Euler(-15, 0, -12 * a), Horn);
    }

    b.On(Jaw);
    m.Box({0, 7.28f, 0.78f}, {1.5f, 0.42f, 1.1f}, Stone3);
    m.Box({0, 7.5f, 0.95f}, {1.24f, 0.1f, 0.72f}, Crack, Glow);
    for (int i = -2; i <= 2; ++i)
        m.Prism({0.28f * i, 7.44f, 1.26f}, 0.1f, 0.01f, i % 2 ? 0.26f : 0.36f, 4, Teeth);
}

}

void Limb(const ModelFrame& m, int limb)
{
    const float s = limb % 2 ? 1 : -1;
    limb < 2 ? ArmPart(m, s) : LegPart(m, s);
}

void Build(RigBuilder& b)
{
    constexpr const char* Names[] = {"ArmL", "ArmR", "LegL", "LegR"};
    b.AddBone("Hips", 0, HipsPivot);
    b.AddBone("Chest", Hips, ChestPivot);
    b.AddBone("Head", Chest, HeadPivot);
    for (int i = 0; i < 4; ++i)
        b.AddBone(Names[i], i < 2 ? Chest : Hips, LimbPivot[i]);
    b.AddBone("Jaw", Head, JawPivot);

    Torso(b);
    Face(b);
    for (int i = 0; i < 4; ++i)
        Limb({b.On(FirstLimb + i)}, i);
}

}
