/*
 * Builds a night fair out of the course's layout: primitives for decks and arms, lamps and
 * pumpkins on the wide blocks, and a flat wheel in the sky. The pieces of a `Scenery` are placed
 * from the origin last set with `MoveTo`, so `AddScenery` puts it back to zero after each pumpkin.
 * The class is hidden in an unnamed namespace, and the function at the end is the way to it from
 * outside.
 */
#include "games/parkour/world/CourseTheme.h"
#include "games/parkour/world/FlatShape.h"

namespace Zuvo::Games::Parkour
{

namespace
{

constexpr Color Pumpkin = Color::Hex(0xE8772E), Stalk = Color::Hex(0x4F7A3A);

/// A fair among the clouds: lanterns, pumpkins, and a big wheel that nobody has reached yet.
class CarnivalTheme final : public CourseTheme
{
public:
    explicit CarnivalTheme(const CourseLayout& course) : CourseTheme(course, 0xFFC857, 0x4E3F86, 0xE8A33D) {}

    void AddBlock(Scenery& to, const StaticBlock& block) override { to.Add(PrimitiveType::Cube, Lit(Look.Deck, 0.3f), block.Center, block.Size); }

    void AddArm(Scenery& to, const Sweeper& arm) const override
    {
        to.Add(PrimitiveType::Cylinder, Lit(PolePurple), {0, -0.6f, 0}, {0.4f, 0.8f, 0.4f});
        // A cube grows from its middle, so it is moved out by half the arm. A length of 6 puts the
        // middle at 3 and the ends at 0, on the pivot, and at 6.
        to.Add(PrimitiveType::Cube, Glow(Look.Scythe), {arm.Length / 2, 0, 0}, {arm.Length, 0.25f, 0.35f});
        to.Add(PrimitiveType::Cube, Glow(Look.Scythe), {arm.Length, 0, 0.4f}, {0.3f, 0.2f, 1.2f});
    }

    void AddScenery(Scenery& to) override
    {
        for (const StaticBlock& block : Course.Blocks)
        {
            if (!IsWide(block))
                continue;
            AddSideLamps(to, block, PolePurple, Look.Blink, PrimitiveType::Cube, 0.35f);
            // The offset is a share of the deck's size, so it shrinks with the deck: 10 wide gives
            // 3 from the middle and 2 from the edge.
            to.MoveTo({block.Center.x + 0.3f * block.Size.x, block.Top(), block.Center.z + 0.3f * block.Size.z});
            to.Add(PrimitiveType::Sphere, Lit(Pumpkin), {0, 0.3f, 0}, {0.9f, 0.6f, 0.9f});
            to.Add(PrimitiveType::Cylinder, Lit(Stalk), {0, 0.62f, 0}, {0.1f, 0.08f, 0.1f}, Euler(0, 0, 14));
            to.MoveTo(Zero);
        }
    }

    void AddSkyline(Platform::Sky& sky) const override
    {
        sky.AddDome(Color::Hex(0x1E1740), Haze);
        sky.AddStars(320, 5, {0.85f, 0.82f, 1.0f, 0.8f});
        sky.AddMoon(HeadingVector(-13) + Up * 0.115f, 0.66f, Color::Hex(0xF3E0A8), Color::Hex(0x8F73C9, 0.5f));
        sky.AddRidge(26, 0.12f, 0.42f, Color::Hex(0x3A2F66), 8);

        constexpr Vec2 Hub{0, 0.62f};
        constexpr float Radius = 0.5f;
        FlatShape frame;
        frame.Ring(Hub, Radius - 0.018f, Radius + 0.018f).Disc(Hub, 0.05f);
        frame.Bar(Hub, {-0.32f, -0.05f}, 0.045f).Bar(Hub, {0.32f, -0.05f}, 0.045f);
        for (int i = 0; i < 10; ++i)
            frame.Bar(Hub, Hub + FlatShape::Around(i, 10) * Radius, 0.02f);
        sky.AddShape(frame.Make(), Color::Hex(0x5B4A97), 22, 0);
        // A shape takes one tint, so the lamps are two shapes of five. With ten spokes, even and
        // odd ones alternate all the way round.
        for (const auto& [tint, odd] : {std::pair(Color::Hex(0xFFC857), 0), {Color::Hex(0xE0795C), 1}})
        {
            FlatShape lights;
            for (int i = odd; i < 10; i += 2)
                lights.Disc(Hub + FlatShape::Around(i, 10) * Radius, 0.045f, 10);
            sky.AddShape(lights.Make(), tint, 22, 0);
        }
    }
};

}

std::unique_ptr<CourseTheme> MakeCarnivalTheme(const CourseLayout& course)
{
    return std::make_unique<CarnivalTheme>(course);
}

}
