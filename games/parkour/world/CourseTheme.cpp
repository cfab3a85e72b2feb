/*
 * Picks the theme that fits a course's decor and gives the themes shared helpers for lamps and
 * skylines. Lamps do more than add shapes: their places collect in `Lanterns`, from which the view
 * later makes its lights.
 */
#include "games/parkour/world/CourseTheme.h"

namespace Zuvo::Games::Parkour
{

std::unique_ptr<CourseTheme> CourseTheme::For(const CourseLayout& course)
{
    switch (course.Look.Decor)
    {
    case DecorKind::Harbor: return MakeHarborTheme(course);
    case DecorKind::Clockwork: return MakeClockworkTheme(course);
    case DecorKind::Frost: return MakeFrostTheme(course);
    case DecorKind::Jungle: return MakeJungleTheme(course);
    // Carnival leaves the switch for the return below, which also catches a value without a case.
    case DecorKind::Carnival: break;
    }
    return MakeCarnivalTheme(course);
}

void CourseTheme::AddLamp(Scenery& to, const Vec3& floor, const Color& pole, const Color& glow, PrimitiveType shape, float size)
{
    constexpr float Height = 2.5f;
    to.Add(PrimitiveType::Cylinder, Lit(pole), floor + Up * 1.2f, {0.12f, 1.2f, 0.12f});
    to.Add(Platform::PrimitiveMeshes::Cone(), Lit(pole), floor + Up * (Height + size * 0.5f), {size * 1.7f, size * 0.7f, size * 1.7f});
    to.Add(shape, Glow(glow), floor + Up * Height, Vec3(size));
    Lanterns.push_back(floor + Up * Height);
}

void CourseTheme::AddSideLamps(Scenery& to, const StaticBlock& block, const Color& pole, const Color& glow, PrimitiveType shape, float size)
{
    // Lamps stand 0.4 m in from the edges: on a block 8 m wide, 3.6 m to either side of its
    // centre.
    for (const float side : {-1.0f, 1.0f})
        AddLamp(to, {block.Center.x + side * (block.Size.x * 0.5f - 0.4f), block.Top(), block.Center.z}, pole, glow, shape, size);
}

void CourseTheme::AddAllRound(Platform::Sky& sky, const std::shared_ptr<Mesh>& skyline, const Color& tint)
{
    for (const float heading : {0.0f, 90.0f, 180.0f, 270.0f})
        sky.AddShape(skyline, tint, heading, 0.0f);
}

}
