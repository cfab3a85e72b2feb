/*
 * Turns the course into ice blocks capped with snow, under a pale morning sky with two ridges.
 * `AddBlock` gives every block its body, and `AddScenery` then goes through the list again to
 * choose lamps or icicles by width. Nothing here moves the origin of the `Scenery`: blocks and
 * icicles are placed in course coordinates, and the parts of an arm from its pivot.
 */
#include "games/parkour/world/CourseTheme.h"

namespace Zuvo::Games::Parkour
{

namespace
{

constexpr Color Ice = Color::Hex(0xDDEFF7), IceDark = Color::Hex(0x7FA8BF), Snow = White;

/// Bridges between frozen peaks, early in the day.
class FrostTheme final : public CourseTheme
{
public:
    explicit FrostTheme(const CourseLayout& course) : CourseTheme(course, 0xFFE2B8, 0xDCE8F2, 0xF2FBFF) {}

    void AddBlock(Scenery& to, const StaticBlock& block) override
    {
        const Vec3& s = block.Size;
        to.Add(PrimitiveType::Cube, Lit(Ice, 0.55f), block.Center, s);
        // Raised by half its own thickness, so the snow lies on the ice instead of in it.
        to.Add(PrimitiveType::Cube, Lit(Snow, 0.05f), block.Center + Up * (s.y / 2 + 0.1f), {s.x + 0.3f, 0.2f, s.z + 0.3f});
    }

    void AddArm(Scenery& to, const Sweeper& arm) const override
    {
        to.Add(PrimitiveType::Cylinder, Lit(Ice, 0.5f), {0, -0.6f, 0}, {0.3f, 0.8f, 0.3f});
        to.Add(PrimitiveType::Cube, Glow(Look.Scythe), {arm.Length / 2, 0, 0}, {arm.Length, 0.12f, 0.5f});
        // The lumps grow toward the tip: 0.41, 0.455 and 0.5 across.
        for (const float f : {0.4f, 0.7f, 1.0f})
            to.Add(PrimitiveType::Sphere, Lit(Snow, 0.05f), {arm.Length * f, 0.05f, 0}, Vec3(0.35f + 0.15f * f));
    }

    void AddScenery(Scenery& to) override
    {
        for (const StaticBlock& block : Course.Blocks)
        {
            if (block.Decor)
                continue;
            // A block that is neither wide nor at most 3 across gets nothing here.
            if (IsWide(block))
                AddSideLamps(to, block, IceDark, Look.Trim, PrimitiveType::Sphere, 0.3f);
            else if (block.Size.x <= 3.0f)
                AddIcicles(to, block);
        }
        ForEachCorner(0.8f, [&](const Vec3& corner)
        { to.Add(PrimitiveType::Cube, Glow(Look.Blink), corner + Up * 0.5f, Vec3(0.55f), Euler(45, 30, 45)); });
    }

    void AddSkyline(Platform::Sky& sky) const override
    {
        sky.AddDome(Color::Hex(0x5E8FC7), Haze);
        sky.AddMoon(HeadingVector(-14) + Up * 0.13f, 0.42f, {1.0f, 0.99f, 0.94f, 0.95f}, {1.0f, 0.97f, 0.88f, 0.6f});
        sky.AddRidge(13, 0.4f, 0.95f, Color::Hex(0x93ACC6), 4);
        sky.AddRidge(19, 0.2f, 0.55f, Color::Hex(0x86A0BD), 6);
    }

private:
    static void AddIcicles(Scenery& to, const StaticBlock& block)
    {
        const Vec3 &c = block.Center, &s = block.Size;
        int n = 0;
        // One every 3 units, beginning 1 inside the near end and stopping at least 0.5 before the
        // far one. A block 10 long about z = 0 has three, at -4, -1 and 2, to the right, left and
        // right of its middle line. The half turn makes the cones point down.
        for (float z = c.z - s.z / 2 + 1; z <= c.z + s.z / 2 - 0.5f; z += 3, ++n)
            to.Add(Platform::PrimitiveMeshes::Cone(), Lit(Ice, 0.5f), {c.x + (n % 2 == 0 ? 0.6f : -0.6f), c.y - s.y / 2, z}, {0.3f, 1.3f, 0.3f},
                   Euler(180, 0, 0));
    }
};

}

std::unique_ptr<CourseTheme> MakeFrostTheme(const CourseLayout& course)
{
    return std::make_unique<FrostTheme>(course);
}

}
