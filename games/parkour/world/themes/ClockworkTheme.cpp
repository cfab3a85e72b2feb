/*
 * Dresses the course as a town of clock towers: blocks become roofed towers with dials, arms
 * become clock hands over dials on the deck, and gears stand beside the way. Blocks marked `Decor`
 * get no lamps; `AddArrows` takes them as the towers to run around and reads the way from the two
 * blocks listed after them. The helpers share the origin of the `Scenery`, and whoever moves it
 * sets it back to zero, because `AddArrows` places its bars in course coordinates. The skyline's
 * random numbers start from a fixed seed, so its roofs come out the same each time.
 */
#include "base/Random.h"
#include "games/parkour/world/CourseTheme.h"
#include "games/parkour/world/FlatShape.h"

namespace Zuvo::Games::Parkour
{

namespace
{

constexpr Color Brass = Color::Hex(0xB08D3C), Wood = Color::Hex(0x5B4636), Roof = Color::Hex(0x3A2A22), ClockFace = Color::Hex(0xF3E6C2),
                Candle = Color::Hex(0xFFD27A);

/// Round the towers of a town whose clocks are never right.
class ClockworkTheme final : public CourseTheme
{
public:
    explicit ClockworkTheme(const CourseLayout& course) : CourseTheme(course, 0xFFD27A, 0x87565C, 0xD9A441) {}

    void AddBlock(Scenery& to, const StaticBlock& block) override
    {
        const Vec3& s = block.Size;
        // From here on everything is measured from the block's centre, so `h` is the top and `-h`
        // the foot.
        const float h = s.y / 2;
        to.MoveTo(block.Center);
        to.Add(PrimitiveType::Cube, Lit(Wood, 0.2f), Zero, s);
        to.Add(Platform::PrimitiveMeshes::Cone(), Lit(Roof), {0, h, 0}, {s.x * 1.25f, 4.5f, s.z * 1.25f});
        // The bands end 6 below the top to leave room for the dials, which reach down to `h -
        // 6.25`. A tower 30 high has them at -13, -8.5, -4, 0.5 and 5; one of 8 or less has none.
        for (float y = -h + 2; y < h - 6; y += 4.5f)
            to.Add(PrimitiveType::Cube, Lit(Roof), {0, y, 0}, {s.x + 0.16f, 0.35f, s.z + 0.16f});
        for (const float side : {-1.0f, 1.0f})
        {
            // Dials on the z sides are tipped about x, those on the x sides about z, so that their
            // flat faces look outward. The hands stand 0.1 off the wall and the dials 0.04, which
            // keeps the hands in front.
            to.Add(PrimitiveType::Cylinder, Glow(ClockFace), {0, h - 4, side * (s.z / 2 + 0.04f)}, {4.5f, 0.06f, 4.5f}, Euler(90, 0, 0));
            to.Add(PrimitiveType::Cube, Lit(Roof), {0, h - 3.2f, side * (s.z / 2 + 0.1f)}, {0.2f, 1.7f, 0.06f}, Euler(0, 0, side * 25));
            to.Add(PrimitiveType::Cylinder, Glow(ClockFace), {side * (s.x / 2 + 0.04f), h - 4, 0}, {4.5f, 0.06f, 4.5f}, Euler(0, 0, 90));
            to.Add(PrimitiveType::Cube, Lit(Roof), {side * (s.x / 2 + 0.1f), h - 3.2f, 0}, {0.06f, 1.7f, 0.2f}, Euler(side * 25, 0, 0));
            // Small windows, where the course comes by. They have no back: a runner's camera may stand inside the tower.
            for (const float x : {-s.x / 4, s.x / 4})
                to.Add(PrimitiveType::Quad, Glow(Candle), {x, -4.0f, side * (s.z / 2 + 0.04f)}, {0.7f, 1.3f, 1.0f}, Euler(0, side > 0 ? 180 : 0, 0));
        }
        to.MoveTo(Zero);
    }

    void AddFittings(Scenery& to, const MovingPlatform& mover) const override
    {
        to.Add(PrimitiveType::Cylinder, Lit(Brass, 0.4f), {0, -mover.Size.y / 2 - 0.2f, 0}, {mover.Size.x * 0.8f, 0.2f, mover.Size.z * 0.8f});
    }

    void AddArm(Scenery& to, const Sweeper& arm) const override
    {
        to.Add(PrimitiveType::Cylinder, Lit(Brass, 0.4f), {0, -0.1f, 0}, {0.7f, 0.2f, 0.7f});
        // The bar runs from the pivot to the arm's length, and the narrower tip carries on to 0.45
        // beyond it.
        to.Add(PrimitiveType::Cube, Lit(Look.Scythe, 0.4f), {arm.Length / 2, 0, 0}, {arm.Length, 0.18f, 0.4f});
        to.Add(PrimitiveType::Cube, Lit(Look.Scythe, 0.4f), {arm.Length + 0.2f, 0, 0}, {0.5f, 0.18f, 0.2f});
    }

    void AddScenery(Scenery& to) override
    {
        for (const StaticBlock& block : Course.Blocks)
            if (IsWide(block) && !block.Decor)
                AddSideLamps(to, block, Brass, Candle, PrimitiveType::Sphere, 0.3f);
        AddArrows(to);
        // Each arm is the hand of a dial on the deck
        for (const Sweeper& arm : Course.Sweepers)
        {
            to.MoveTo(arm.Pivot);
            // Half a unit wider than the arm on every side, so the tip, 0.45 past the arm's
            // length, still ends within the dial.
            to.Add(PrimitiveType::Cylinder, Glow(ClockFace), {0, -0.77f, 0}, {2 * arm.Length + 1, 0.02f, 2 * arm.Length + 1});
            for (int k = 0; k < 4; ++k)
                to.Add(PrimitiveType::Cube, Lit(Roof), HeadingVector(90.0f * k) * (arm.Length + 0.2f) - Up * 0.74f, {0.3f, 0.03f, 0.3f});
        }
        to.MoveTo(Zero);

        // `span` is the length of one leg: the whole course less the steps from leg to leg. Bounds
        // from 0 to 300 with two legs 160 apart leave 140, so the legs cover 0 to 140 and 160 to
        // 300.
        const float from = Course.Definition.BoundsMin.z, span = Course.Definition.BoundsMax.z - from - Course.LegPitch * (Course.Legs - 1);
        for (int i = 0; i < 4 * Course.Legs; ++i)
        {
            const int q = i % 4, leg = i / 4;
            // Gears change sides along a leg, and each leg begins on the side opposite to the one
            // before. The first has 14, -14, 14, -14, the second -14, 14, -14, 14.
            const float side = (i % 2 == 0) == (leg % 2 == 0) ? 14 : -14;
            AddGear(to, {side, Course.KillHeight() + 6 + 1.5f * q, from + leg * Course.LegPitch + (0.15f + 0.23f * q) * span});
        }
    }

    void AddSkyline(Platform::Sky& sky) const override
    {
        sky.AddDome(Color::Hex(0x2B2138), Haze);
        sky.AddStars(90, 7, {1.0f, 0.9f, 0.8f, 0.45f});
        // The sun sets as the greatest clock of all
        constexpr float Heading = 16, Height = 0.66f, Size = 0.42f;
        // The dial below is a shape of its own, so both must share heading, height and size to
        // stay one clock. The sun takes its height as a share of the sky's radius, the shape takes
        // it as it is.
        sky.AddMoon(HeadingVector(Heading) + Up * (Height / Platform::Sky::Radius), 2 * Size, Color::Hex(0xF7D9A0), Color::Hex(0xE89A5C, 0.55f));
        FlatShape hands;
        hands.Ring({0, 0}, Size * 0.9f, Size * 0.94f).Bar({0, 0}, {0.08f, 0.25f}, 0.028f).Bar({0, 0}, {0.22f, -0.1f}, 0.04f).Disc({0, 0}, 0.035f);
        for (int i = 0; i < 12; ++i)
            hands.Bar(FlatShape::Around(i, 12) * (Size * 0.78f), FlatShape::Around(i, 12) * (Size * 0.87f), 0.022f);
        sky.AddShape(hands.Make(), Color::Hex(0x8C5A3A), Heading, Height);

        Random random(9);
        FlatShape roofs;
        // Steps and widths are drawn apart: a step of 0.3 after a house 0.5 wide overlaps it, one
        // of 0.6 leaves a gap.
        for (float x = -6.0f; x < 6.0f; x += random.Range(0.3f, 0.6f))
        {
            const float width = random.Range(0.25f, 0.5f), wall = random.Range(0.05f, 0.45f);
            roofs.Box(x, -0.1f, x + width, wall)
                .Triangle({x - 0.04f, wall}, {x + width / 2, wall + random.Range(0.15f, 0.4f)}, {x + width + 0.04f, wall});
        }
        AddAllRound(sky, roofs.Make(), Color::Hex(0x3E2A33));
    }

private:
    /// Which way round each tower: it stands in the way, and its ledges follow it in the course's list as one runs them.
    void AddArrows(Scenery& to) const
    {
        constexpr int Chevrons = 3;
        constexpr float Apart = 1.3f, Arm = 1.5f;
        // Adding 2 to `i`, rather than taking it from the unsigned size, keeps a list of fewer
        // than two blocks from wrapping round to a huge count.
        for (size_t i = 0; i + 2 < Course.Blocks.size(); ++i)
        {
            const StaticBlock &ledge = Course.Blocks[i + 1], &next = Course.Blocks[i + 2];
            if (!Course.Blocks[i].Decor)
                continue;
            // Only x decides, and two ledges at the same x count as leftward.
            const float way = next.Center.x > ledge.Center.x ? 1.0f : -1.0f;
            // `k - 1` centres the three chevrons on the ledge, at -1.3, 0 and 1.3 along x. Each is
            // two bars turned opposite ways, and `way` flips both so that the point leads toward
            // the next ledge.
            for (int k = 0; k < Chevrons; ++k)
                for (const float side : {-1.0f, 1.0f})
                    to.Add(PrimitiveType::Cube, Glow(Candle),
                           {ledge.Center.x + way * Apart * static_cast<float>(k - 1), ledge.Top() + 0.03f, ledge.Center.z + side * Arm * 0.35f},
                           {Arm, 0.03f, 0.3f}, Euler(0, way * side * 45.0f, 0));
        }
    }

    static void AddGear(Scenery& to, const Vec3& middle)
    {
        to.MoveTo(middle, middle.x > 0 ? 60 : 120);    // half toward those who come
        to.Add(PrimitiveType::Cylinder, Lit(Brass, 0.4f), Zero, {5, 0.25f, 5}, Euler(0, 0, 90));
        // One turn about x both carries a tooth round the rim and tilts it to point outward. At
        // 2.6 from the middle, with a depth of 0.9, it begins inside the wheel's radius of 2.5 and
        // so leaves no gap.
        for (int f = 0; f < 6; ++f)
            to.Add(PrimitiveType::Cube, Lit(Brass, 0.4f), Euler(-60.0f * f, 0, 0) * Vec3(0, 0, 2.6f), {0.5f, 0.7f, 0.9f}, Euler(-60.0f * f, 0, 0));
        to.MoveTo(Zero);
    }
};

}

std::unique_ptr<CourseTheme> MakeClockworkTheme(const CourseLayout& course)
{
    return std::make_unique<ClockworkTheme>(course);
}

}
