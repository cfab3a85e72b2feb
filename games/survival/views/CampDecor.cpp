#include "games/survival/views/CampDecor.h"

#include "games/survival/forest/ForestColors.h"

namespace Zuvo::Games::Survival
{

using namespace ForestColors;
using namespace Platform;
using enum Platform::Shape;

namespace
{

constexpr float TowerZ = 7.5f;
constexpr Piece Tower[] = {
    {Cylinder, Rgb(Wood), {-0.9f, 2, -0.9f}, {0.18f, 2, 0.18f}},
    {Cylinder, Rgb(Wood), {0.9f, 2, -0.9f}, {0.18f, 2, 0.18f}},
    {Cylinder, Rgb(Wood), {-0.9f, 2, 0.9f}, {0.18f, 2, 0.18f}},
    {Cylinder, Rgb(Wood), {0.9f, 2, 0.9f}, {0.18f, 2, 0.18f}},
    {Cube, Rgb(Wood), {0, 4.1f, 0}, {2.4f, 0.2f, 2.4f}},
    {Cube, Rgb(WoodDark), {0, 4.6f, 1.1f}, {2.4f, 0.08f, 0.06f}},
    {Cube, Rgb(WoodDark), {0, 4.6f, -1.1f}, {2.4f, 0.08f, 0.06f}},
    {Cylinder, Rgb(WoodDark), {-1.05f, 4.8f, 0}, {0.1f, 0.65f, 0.1f}},
    {Cylinder, Rgb(WoodDark), {1.05f, 4.8f, 0}, {0.1f, 0.65f, 0.1f}},
    {Cone, Rgb(ForestColors::Roof), {0, 5.4f, 0}, {3, 1.4f, 3}},
    {Ball, Rgb(Lantern), {0, 4.6f, 0}, Vec3(0.4f), {}, Glows},
};

Vec3 Around(float radius, float degrees)
{
    return Vec3(std::cos(degrees * DegToRad), 0, std::sin(degrees * DegToRad)) * radius;
}

void AddLanterns(Scenery& scenery, std::vector<Vec3>& lamps)
{
    for (const float turn : {45.0f, 135.0f, 225.0f, 315.0f})
    {
        const Vec3 at = Around(9.5f, turn);
        scenery.Add(Piece{Cylinder, Rgb(Wood), at + Up * 1.1f, {0.14f, 1.1f, 0.14f}});
        scenery.Add(Piece{Cube, Rgb(Lantern), at + Up * 2.35f, Vec3(0.32f), {}, Glows});
        scenery.Add(Piece{Cone, Rgb(WoodDark), at + Up * 2.5f, {0.55f, 0.25f, 0.55f}});
        lamps.push_back(at + Up * 2.35f);
    }
}

void AddPalisade(Scenery& scenery)
{
    for (int i = 0; i < 8; ++i)
        for (const float across : {-0.7f, 0.0f, 0.7f})
        {
            const float turn = 45.0f * static_cast<float>(i);
            const Vec3 at = Around(13.6f, turn) + Around(across, turn + 90);
            scenery.Add(Piece{Cylinder, Rgb(Wood), at + Up * 0.45f, {0.4f, 0.45f, 0.4f}});
            scenery.Add(Piece{Cone, Rgb(LogBark), at + Up * 0.9f, {0.45f, 1.8f, 0.45f}});
        }
}

void AddTentsAndBanners(Scenery& scenery)
{
    const struct
    {
        Vec3 At;
        float Turn;
    } tents[] = {{{-8.5f, 0, -6}, 60}, {{-9.5f, 0, 6.5f}, 110}};
    for (const auto& tent : tents)
    {
        scenery.Add(Piece{Platform::Shape::Roof, Rgb(Canvas), tent.At, {2.6f, 1.75f, 2.2f}, {0, tent.Turn, 0}});
        scenery.Add(Piece{Platform::Shape::Roof, 0x9A6232, tent.At, {2.66f, 1.3f, 1.1f}, {0, tent.Turn, 0}, Glows});
    }
    for (int i = 0; i < 4; ++i)
    {
        const Vec3 at = Around(11, 90.0f * static_cast<float>(i));
        scenery.Add(Piece{Cylinder, Rgb(Wood), at + Up * 1.6f, {0.1f, 1.6f, 0.1f}});
        scenery.Add(Piece{Cube, i % 2 ? 0x8A4B2Eu : 0xE8A33Du, at + Vec3(0.35f, 2.6f, 0), {0.7f, 0.9f, 0.05f}});
    }
}

void AddBraziers(Scenery& scenery, std::vector<Vec3>& lamps)
{
    for (int i = 0; i < 4; ++i)
    {
        const Vec3 at = Around(15.5f, 90.0f * static_cast<float>(i) + 0.35f * RadToDeg);
        scenery.Add(Piece{Cylinder, Rgb(StoneDark), at + Up * 0.6f, {0.7f, 0.6f, 0.7f}});
        scenery.Add(Piece{Cone, Rgb(Flame), at + Up * 1.2f, {0.55f, 0.8f, 0.55f}, {}, Glows});
        scenery.Add(Piece{Cone, Rgb(FlameCore), at + Up * 1.2f, {0.62f, 0.4f, 0.62f}, {}, Glows});
        lamps.push_back(at + Up * 1.5f);
    }
}

}

std::vector<Vec3> CampDecor::Add(Scenery& scenery, int level)
{
    std::vector<Vec3> lamps;
    if (level >= 2)
        AddLanterns(scenery, lamps);
    if (level >= 3)
        AddPalisade(scenery);
    if (level >= 4)
    {
        scenery.Add(Tower, Forward * TowerZ);
        lamps.push_back({0, 4.6f, TowerZ});
    }
    if (level >= 5)
        AddTentsAndBanners(scenery);
    if (level >= 6)
        AddBraziers(scenery, lamps);
    return lamps;
}

}
