#include "base/Random.h"
#include "games/scp/hud/JumpScare.h"

// Faces of a few rounded strokes each, as somebody who got away would draw them.
namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

constexpr float Rounding = 0.22f;    // of a stroke's thinner side
constexpr Color Pitch{0.02f, 0.02f, 0.025f}, Bone{0.85f, 0.82f, 0.75f};

class Sheet
{
public:
    /// Smaller sheets than the whole face lie in its middle.
    Sheet(Element& face, const Color& ground, float width = ScarePictures::Size.x) : _on(face.Add(Ui::Column()))
    {
        _on->SetPickable(false);
        _on->Style().Position(Placement::Absolute).Left((ScarePictures::Size.x - width) / 2).Top(0).Width(width).Height(ScarePictures::Size.y)
            .Overflow(Overflow::Hidden).Radius(48).Background(ground);
    }

    /// From the upper left; turned clockwise about its middle.
    void Stroke(float left, float top, float width, float height, float angle, const Color& color) const
    {
        Element& stroke = _on->Add(Ui::Column());
        stroke.SetPickable(false);
        stroke.Style().Position(Placement::Absolute).Left(left).Top(top).Width(width).Height(height).Rotate(angle).Background(color)
            .Radius(std::min(width, height) * Rounding);
    }
    void Dot(float left, float top, float size, const Color& color) const
    {
        Element& dot = _on->Add(Ui::Column());
        dot.SetPickable(false);
        dot.Style().Position(Placement::Absolute).Left(left).Top(top).Width(size).Height(size).Radius(size / 2).Background(color);
    }
    /// Two that differ only in where they begin.
    void Pair(float left, float right, float top, float width, float height, const Color& color) const
    {
        Stroke(left, top, width, height, 0, color);
        Stroke(right, top, width, height, 0, color);
    }
    void Row(int count, float left, float step, float top, float width, float height, const Color& color, float angle = 0) const
    {
        for (int i = 0; i < count; ++i)
            Stroke(left + step * static_cast<float>(i), top, width, height, angle, color);
    }

private:
    Ref<Element> _on;
};

void Statue(Element& on)
{
    const Sheet s(on, {0.56f, 0.55f, 0.51f}, 560);
    s.Dot(150, 90, 90, {0.05f, 0.04f, 0.04f});
    s.Dot(320, 90, 90, {0.05f, 0.04f, 0.04f});
    s.Stroke(40, 210, 480, 70, 30, {0.7f, 0.12f, 0.1f});
    s.Stroke(40, 230, 480, 70, -26, {0.7f, 0.12f, 0.1f});
    s.Stroke(120, 420, 320, 40, 8, {0.24f, 0.55f, 0.23f});
    s.Stroke(380, 40, 18, 220, 14, {0.3f, 0.29f, 0.27f});
    s.Stroke(90, 60, 14, 150, -20, {0.3f, 0.29f, 0.27f});
}

void ShyOne(Element& on)
{
    const Sheet s(on, {0.86f, 0.83f, 0.79f}, 420);
    s.Pair(120, 254, 170, 46, 30, {0.04f, 0.04f, 0.04f});
    s.Stroke(110, 300, 200, 250, 0, {0.06f, 0.03f, 0.03f});
}

void OldMan(Element& on)
{
    const Sheet s(on, {0.16f, 0.13f, 0.11f}, 560);
    s.Pair(170, 370, 210, 18, 18, {0.85f, 0.76f, 0.45f});
    s.Stroke(160, 380, 240, 22, 4, Pitch);
    s.Stroke(60, 460, 440, 140, 0, {0.03f, 0.03f, 0.03f});
}

void Doctor(Element& on)
{
    const Sheet s(on, {0.08f, 0.07f, 0.09f}, 560);
    s.Stroke(110, 110, 340, 300, 0, {0.85f, 0.81f, 0.72f});
    s.Pair(165, 315, 190, 80, 80, {0.1f, 0.16f, 0.14f});
    s.Stroke(235, 300, 90, 280, 12, {0.8f, 0.76f, 0.66f});
}

void Patient(Element& on)
{
    const Sheet s(on, {0.45f, 0.52f, 0.44f}, 560);
    s.Pair(150, 340, 210, 70, 40, {0.9f, 0.9f, 0.82f});
    s.Stroke(190, 400, 180, 30, -3, {0.2f, 0.12f, 0.12f});
}

void Voices(Element& on)
{
    const Sheet s(on, {0.45f, 0.1f, 0.08f}, 560);
    s.Stroke(60, 250, 440, 70, -4, {0.16f, 0.03f, 0.03f});
    s.Stroke(80, 330, 400, 200, 2, {0.08f, 0.02f, 0.02f});
    s.Stroke(120, 120, 320, 16, 0, {0.3f, 0.06f, 0.05f});
}

void SleepThief(Element& on)
{
    const Sheet s(on, {0.36f, 0.62f, 0.34f}, 440);
    s.Pair(140, 260, 220, 40, 22, {0.95f, 1, 0.94f});
    s.Stroke(160, 380, 120, 12, 0, {0.15f, 0.3f, 0.14f});
}

void BurningMan(Element& on)
{
    const Sheet s(on, {0.95f, 0.45f, 0.08f}, 560);
    s.Stroke(120, 160, 320, 300, 0, {1, 0.85f, 0.35f});
    s.Stroke(200, 240, 160, 140, 0, {1, 0.97f, 0.8f});
    s.Stroke(40, 40, 80, 220, -12, {0.85f, 0.2f, 0.06f});
    s.Stroke(440, 60, 80, 220, 14, {0.85f, 0.2f, 0.06f});
}

void Shadow(Element& on)
{
    const Sheet s(on, {0.01f, 0.01f, 0.012f}, 560);
    s.Pair(170, 330, 260, 60, 22, {0.96f, 0.93f, 0.78f});
}

void Follower(Element& on)
{
    const Sheet s(on, Pitch, 520);
    s.Stroke(170, 60, 180, 300, 0, {0.3f, 0.31f, 0.33f});
    s.Pair(205, 275, 150, 40, 50, Pitch);
    s.Stroke(235, 280, 50, 14, 0, Pitch);
    s.Stroke(0, 330, 150, 260, 12, {0.28f, 0.29f, 0.31f});
    s.Stroke(370, 330, 150, 260, -12, {0.28f, 0.29f, 0.31f});
}

void Reptile(Element& on)
{
    const Sheet s(on, {0.2f, 0.2f, 0.12f}, 560);
    s.Stroke(380, 90, 60, 36, -8, {0.9f, 0.6f, 0.1f});
    s.Stroke(30, 260, 500, 150, 3, {0.12f, 0.02f, 0.02f});
    s.Row(9, 45, 54, 250, 18, 46, {0.85f, 0.82f, 0.72f});
    s.Row(9, 60, 52, 370, 18, 42, {0.85f, 0.82f, 0.72f});
}

void Onlooker(Element& on)
{
    const Sheet s(on, {0.05f, 0.03f, 0.06f}, 560);
    s.Stroke(120, 50, 320, 500, 0, {1, 0.17f, 0.24f});
    s.Stroke(160, 50, 320, 500, 0, {0.15f, 0.9f, 1});
    s.Stroke(140, 50, 320, 500, 0, {0.79f, 0.78f, 0.75f});
    s.Stroke(290, 150, 22, 300, 0, {0.04f, 0.04f, 0.04f});
}

void Jumper(Element& on)
{
    const Sheet s(on, {0.03f, 0.03f, 0.03f}, 560);
    s.Stroke(40, 250, 480, 80, -8, {0.36f, 0.33f, 0.29f});
    s.Row(8, 60, 56, 140, 10, 160, {0.2f, 0.18f, 0.16f}, 18);
    s.Row(8, 70, 56, 320, 10, 170, {0.2f, 0.18f, 0.16f}, -16);
    s.Stroke(470, 270, 40, 8, -8, {0.08f, 0.04f, 0.03f});
}

void Doorman(Element& on)
{
    const Sheet s(on, {0.01f, 0.01f, 0.01f}, 560);
    s.Stroke(300, 0, 260, 600, 0, {0.18f, 0.17f, 0.17f});
    for (int finger = 0; finger < 4; ++finger)
        s.Stroke(120, 220 + 46 * static_cast<float>(finger), 220, 26, 4, {0.79f, 0.75f, 0.7f});
    s.Stroke(300, 200, 70, 200, 0, {0.74f, 0.7f, 0.65f});
}

void Computer(Element& on)
{
    const Color dark{0.05f, 0.06f, 0.06f};
    const Sheet s(on, {0.72f, 0.76f, 0.77f}, 560);
    for (int line = 0; line < 12; ++line)
        s.Stroke(0, 20 + 50 * static_cast<float>(line), 560, 6, 0, {0.6f, 0.64f, 0.65f});
    s.Pair(120, 340, 160, 100, 100, dark);
    s.Row(3, 110, 116, 380, 52, 34, dark);
    s.Row(3, 168, 116, 402, 52, 34, dark);
}

void Staff(Element& on)
{
    const Color skin{0.79f, 0.72f, 0.65f};
    const Sheet s(on, Pitch, 560);
    s.Stroke(150, 20, 260, 360, 0, skin);
    s.Stroke(175, 40, 210, 30, 0, {0.86f, 0.8f, 0.73f});
    s.Stroke(60, 400, 440, 200, 0, {0.12f, 0.31f, 0.35f});
    s.Stroke(220, 380, 120, 50, 0, skin);
    s.Stroke(360, 470, 70, 40, 0, {0.89f, 0.73f, 0.18f});
}

void Mask(Element& on)
{
    const Color hole{0.05f, 0.03f, 0.02f}, tear{0.17f, 0.11f, 0.05f};
    const Sheet s(on, {0.02f, 0.015f, 0.01f}, 460);
    s.Stroke(40, 30, 380, 520, 0, {0.93f, 0.91f, 0.86f});
    s.Stroke(95, 190, 110, 40, -8, hole);
    s.Stroke(255, 190, 110, 40, 8, hole);
    s.Stroke(120, 225, 22, 170, 0, tear);
    s.Stroke(300, 225, 22, 230, 0, tear);
    s.Stroke(85, 380, 110, 34, -24, hole);
    s.Stroke(175, 405, 110, 36, 0, hole);
    s.Stroke(265, 380, 110, 34, 24, hole);
}

void EggLayer(Element& on)
{
    const Sheet s(on, {0.03f, 0.02f, 0.02f}, 560);
    s.Stroke(230, 330, 110, 270, 0, {0.8f, 0.6f, 0.53f});
    s.Stroke(120, 40, 330, 330, 0, {0.88f, 0.7f, 0.63f});
    s.Pair(175, 325, 140, 70, 80, {0.04f, 0.02f, 0.02f});
    s.Stroke(200, 270, 170, 70, 0, {0.12f, 0.03f, 0.03f});
    s.Stroke(150, 60, 270, 14, 0, {0.79f, 0.52f, 0.47f});
}

void Woods(Element& on)
{
    const Sheet s(on, {0.07f, 0.1f, 0.16f}, 560);
    s.Stroke(150, 150, 70, 40, -8, {1, 0.79f, 0.16f});
    s.Stroke(340, 150, 70, 40, 8, {1, 0.79f, 0.16f});
    s.Pair(176, 366, 160, 20, 20, {1, 0.96f, 0.78f});
    s.Stroke(60, 340, 440, 260, -4, {0.03f, 0.04f, 0.06f});
    s.Row(4, 90, 100, 300, 34, 90, {0.08f, 0.09f, 0.1f}, 10);
}

void Skeleton(Element& on)
{
    const Color tooth{0.93f, 0.92f, 0.88f};
    const Sheet s(on, {0.03f, 0.03f, 0.03f}, 560);
    s.Stroke(30, 110, 500, 200, -6, {0.8f, 0.73f, 0.59f});
    s.Stroke(330, 150, 90, 70, -6, {0.05f, 0.04f, 0.03f});
    s.Stroke(40, 380, 470, 120, 8, {0.7f, 0.62f, 0.47f});
    s.Row(8, 60, 55, 300, 20, 60, tooth);
    s.Row(8, 70, 52, 350, 20, 50, tooth);
}

void Shroud(Element& on)
{
    const Sheet s(on, {0.008f, 0.008f, 0.01f});
    for (int j = 0; j < 10; ++j)
        s.Stroke(static_cast<float>(67 * j % 480), static_cast<float>(113 * j % 520 + 20), 190, 54, static_cast<float>(21 * j - 50),
                 {0.055f, 0.055f, 0.065f});
    s.Stroke(230, 150, 140, 140, 0, Black);
    s.Stroke(200, 300, 200, 260, 0, Black);
}

void StairFace(Element& on)
{
    const Sheet s(on, {0.01f, 0.01f, 0.01f}, 460);
    s.Stroke(60, 40, 340, 520, 0, {0.8f, 0.79f, 0.75f});
    s.Pair(100, 250, 200, 110, 60, {0.1f, 0.09f, 0.08f});
    s.Pair(120, 270, 214, 70, 32, {0.95f, 0.94f, 0.9f});
    s.Stroke(150, 470, 160, 30, 0, {0.68f, 0.66f, 0.62f});
}

void Imp(const Sheet& s, float x, float y, float size)
{
    const Color skin{0.65f, 0.35f, 0.23f}, amber{1, 0.71f, 0.28f}, dark{0.08f, 0.05f, 0.04f};
    const auto stroke = [&](float left, float top, float width, float height, float angle, const Color& color)
    { s.Stroke(x + left * size, y + top * size, width * size, height * size, angle, color); };
    stroke(-0.66f, -0.95f, 0.24f, 0.62f, -24, skin);
    stroke(0.42f, -0.95f, 0.24f, 0.62f, 24, skin);
    stroke(-0.5f, -0.45f, 1, 0.85f, 0, skin);
    stroke(-0.36f, -0.22f, 0.26f, 0.17f, -6, amber);
    stroke(0.1f, -0.22f, 0.26f, 0.17f, 6, amber);
    stroke(-0.25f, -0.22f, 0.05f, 0.17f, 0, dark);
    stroke(0.21f, -0.22f, 0.05f, 0.17f, 0, dark);
    stroke(-0.32f, 0.12f, 0.64f, 0.18f, 0, dark);
    for (int tooth = 0; tooth < 5; ++tooth)
        stroke(-0.27f + 0.12f * static_cast<float>(tooth), 0.12f, 0.05f, 0.07f, 0, {0.92f, 0.88f, 0.8f});
}

void Potlings(Element& on)
{
    const Sheet s(on, {0.02f, 0.015f, 0.01f}, 560);
    Imp(s, 110, 190, 150);
    Imp(s, 470, 220, 170);
    Imp(s, 110, 520, 120);
    Imp(s, 280, 360, 300);
}

void Stalker(Element& on)
{
    const Color hole{0.01f, 0.01f, 0.01f};
    const Sheet s(on, {0.13f, 0.13f, 0.14f});
    for (int i = 0; i < 10; ++i)
        s.Stroke(static_cast<float>((i < 5 ? 60 : 290) + 26 * i), 70, 30, static_cast<float>(530 - 40 * (i % 3)), i < 5 ? 3 : -3, Pitch);
    s.Stroke(175, 60, 250, 210, 0, Bone);
    s.Stroke(225, 230, 150, 280, 0, Bone);
    s.Stroke(195, 140, 80, 64, -8, hole);
    s.Stroke(325, 140, 80, 64, 8, hole);
    s.Stroke(268, 470, 64, 26, 0, hole);
    s.Row(5, 236, 27, 500, 13, 38, {0.93f, 0.91f, 0.85f});
    for (int j = 0; j < 13; ++j)
        s.Stroke(0, static_cast<float>(14 + 46 * j + 17 * j % 11), 600, static_cast<float>(3 + j % 3), 0, {0.75f, 0.76f, 0.8f, 0.14f});
}

void Yarn(Element& on)
{
    const Sheet s(on, {0.03f, 0.02f, 0.02f});
    s.Dot(40, 40, 520, {0.62f, 0.14f, 0.19f});
    for (int j = 0; j < 14; ++j)
        s.Stroke(static_cast<float>(53 * j % 480 + 20), static_cast<float>(97 * j % 500 + 30), 260, 22, static_cast<float>(17 * j - 60),
                 {0.78f, 0.26f, 0.35f});
    for (const float left : {150.0f, 360.0f})
    {
        s.Dot(left, 210, 90, {0.03f, 0.03f, 0.03f});
        s.Dot(left + 15, 222, 22, {0.9f, 0.89f, 0.85f});
    }
    s.Stroke(470, 380, 40, 200, 12, {0.24f, 0.42f, 0.78f});
    s.Stroke(90, 400, 34, 180, -10, {0.85f, 0.66f, 0.24f});
}

void Startler(Element& on)
{
    const Sheet s(on, {0.16f, 0.16f, 0.18f});
    s.Stroke(170, 70, 260, 330, 0, Pitch);
    s.Stroke(140, 380, 320, 240, 0, Pitch);
    s.Stroke(20, 60, 70, 420, -28, {0.03f, 0.03f, 0.035f});
    s.Stroke(510, 60, 70, 420, 28, {0.03f, 0.03f, 0.035f});
    s.Stroke(230, 120, 40, 90, -12, {0.32f, 0.32f, 0.36f});
}

void Prowler(Element& on)
{
    const Color tooth{0.85f, 0.81f, 0.7f}, eye{0.88f, 0.82f, 0.56f};
    const Sheet s(on, {0.03f, 0.025f, 0.02f});
    s.Stroke(40, 60, 520, 470, 0, {0.23f, 0.16f, 0.11f});
    for (int j = 0; j < 16; ++j)
        s.Stroke(static_cast<float>(71 * j % 540 + 10), static_cast<float>(113 * j % 500 + 30), 60, 150, static_cast<float>(11 * j - 40),
                 {0.33f, 0.24f, 0.17f});
    s.Stroke(190, 180, 50, 26, -10, eye);
    s.Stroke(360, 180, 50, 26, 10, eye);
    s.Stroke(160, 320, 280, 170, 0, {0.13f, 0.04f, 0.03f});
    s.Row(6, 175, 44, 320, 16, 44, tooth);
    s.Row(6, 185, 42, 446, 16, 40, tooth);
}

void Car(Element& on)
{
    const Sheet s(on, Pitch);
    s.Stroke(40, 120, 520, 330, 0, {0.05f, 0.05f, 0.06f});
    s.Stroke(150, 20, 300, 110, 0, {0.08f, 0.09f, 0.11f});
    s.Stroke(190, 34, 220, 80, 0, {0.86f, 0.84f, 0.79f});
    s.Stroke(200, 260, 200, 100, 0, {0.55f, 0.58f, 0.62f});
    s.Row(7, 212, 27, 268, 8, 84, {0.16f, 0.17f, 0.19f});
    s.Stroke(20, 400, 560, 26, 0, {0.62f, 0.65f, 0.7f});
    for (const float left : {60.0f, 430.0f})
    {
        s.Dot(left - 30, 200, 170, {1, 0.95f, 0.8f, 0.22f});
        s.Dot(left, 230, 110, {1, 0.97f, 0.86f});
    }
}

void Jar(Element& on)
{
    const Sheet s(on, {0.62f, 0.68f, 0.74f});
    s.Stroke(150, 140, 300, 300, 0, {0.45f, 0.5f, 0.56f});
    s.Stroke(210, 200, 180, 180, 0, {0.36f, 0.4f, 0.46f});
    for (int i = 0; i < 18; ++i)
    {
        const float angle = 20 * static_cast<float>(i), reach = static_cast<float>(180 + 60 * (i % 3));
        s.Stroke(296 + reach * std::cos(angle * DegToRad), 180 + reach * std::sin(angle * DegToRad), 8, 240, angle + 90, {0.92f, 0.96f, 1});
    }
    for (int j = 0; j < 12; ++j)
        s.Stroke(static_cast<float>(53 * j % 560), static_cast<float>(97 * j % 560), 40, 40, 45, {0.97f, 0.99f, 1});
}

void Mirror(Element& on)
{
    const Color frame{0.16f, 0.13f, 0.12f};
    const Sheet s(on, {0.66f, 0.72f, 0.77f});
    s.Stroke(0, 0, 600, 24, 0, frame);
    s.Stroke(0, 576, 600, 24, 0, frame);
    s.Pair(0, 576, 0, 24, 600, frame);
    s.Stroke(60, 120, 420, 40, -32, {0.9f, 0.93f, 0.96f, 0.6f});
    s.Stroke(170, 240, 260, 120, 0, {0.93f, 0.94f, 0.95f});
    s.Dot(250, 250, 100, {0.3f, 0.42f, 0.5f});
    s.Dot(278, 278, 44, {0.03f, 0.03f, 0.04f});
    Random random(1251);
    for (int i = 0; i < 30; ++i)
    {
        const float size = 14 + 46 * random.NextFloat(), left = 24 + (552 - size) * random.NextFloat();
        s.Dot(left, 24 + (552 - size) * random.NextFloat(), size, {0.02f, 0.02f, 0.03f});
    }
}

}

void ScarePictures::Draw(Element& on, AnomalyKind kind)
{
    switch (kind)    // without default: the compiler asks for the face of a new one
    {
    case AnomalyKind::ShyGuy: return ShyOne(on);
    case AnomalyKind::OldMan: return OldMan(on);
    case AnomalyKind::Doctor: return Doctor(on);
    case AnomalyKind::Patient:
    case AnomalyKind::Plague: return Patient(on);
    case AnomalyKind::Voices: return Voices(on);
    case AnomalyKind::SleepKiller: return SleepThief(on);
    case AnomalyKind::Burning: return BurningMan(on);
    case AnomalyKind::Shadow: return Shadow(on);
    case AnomalyKind::Haunt: return Follower(on);
    case AnomalyKind::Reptile: return Reptile(on);
    case AnomalyKind::Onlooker: return Onlooker(on);
    case AnomalyKind::Jumper: return Jumper(on);
    case AnomalyKind::Doorman: return Doorman(on);
    case AnomalyKind::Ai: return Computer(on);
    case AnomalyKind::Staff: return Staff(on);
    case AnomalyKind::Mask:
    case AnomalyKind::Mannequin: return Mask(on);
    case AnomalyKind::Breeder: return EggLayer(on);
    case AnomalyKind::Woods: return Woods(on);
    case AnomalyKind::Skeleton: return Skeleton(on);
    case AnomalyKind::Shroud: return Shroud(on);
    case AnomalyKind::Face: return StairFace(on);
    case AnomalyKind::Vase:
    case AnomalyKind::Potling: return Potlings(on);
    case AnomalyKind::Malo: return Stalker(on);
    case AnomalyKind::Yarn: return Yarn(on);
    case AnomalyKind::Startler: return Startler(on);
    case AnomalyKind::Prowler: return Prowler(on);
    case AnomalyKind::Volga: return Car(on);
    case AnomalyKind::Jar:
    case AnomalyKind::Chill: return Jar(on);
    case AnomalyKind::Reflection: return Mirror(on);
    case AnomalyKind::None:
    case AnomalyKind::Sculpture:
    case AnomalyKind::Mimic:
    case AnomalyKind::Egg:
    case AnomalyKind::Bee: break;
    }
    Statue(on);
}

}
