/*
 * Makes a container port of the course: blocks become painted containers, moving platforms hang on
 * cables, and stacks and cranes rise from the height at which runners are lost. `AddBlock` counts
 * the containers it has drawn, so their paint depends on the order of the calls, while the stacks
 * in `AddScenery` count for themselves. Containers and cranes are built around an origin of their
 * own, which is set back to zero afterwards. The town on the far shore comes from a fixed seed and
 * looks the same each time.
 */
#include "base/Random.h"
#include "games/parkour/world/CourseTheme.h"
#include "games/parkour/world/FlatShape.h"

namespace Zuvo::Games::Parkour
{

namespace
{

constexpr Color Steel = Color::Hex(0x1F252C), CraneYellow = Color::Hex(0xC8A227), Warning = Color::Hex(0xFF3B30);
constexpr Color ContainerPaint[] = {Color::Hex(0x8C3B2E), Color::Hex(0x2E5C8C), Color::Hex(0x3B7A4E), Color::Hex(0xB38A2E), Color::Hex(0x6B4A8C)};

const std::shared_ptr<Material>& Paint(int n)
{
    // Counts past the end begin again: with five paints, 7 gives the one at index 2. `n` must not
    // be negative, since the cast would make it a huge number.
    return Lit(ContainerPaint[static_cast<size_t>(n) % std::size(ContainerPaint)], 0.25f);
}

/// A container port at night. Its cranes hold the platforms.
class HarborTheme final : public CourseTheme
{
public:
    explicit HarborTheme(const CourseLayout& course) : CourseTheme(course, 0xFFA25A, 0x1B4358, 0xFF8C3A) {}

    void AddBlock(Scenery& to, const StaticBlock& block) override
    {
        // Read before `Paint(_containers++)` moves the count on, so the ribs, the end panel and
        // the roof get shades of this container's own paint.
        const Color& tint = ContainerPaint[static_cast<size_t>(_containers) % std::size(ContainerPaint)];
        const Vec3& s = block.Size;
        to.MoveTo(block.Center);
        to.Add(PrimitiveType::Cube, Paint(_containers++), Zero, s);
        to.Add(PrimitiveType::Cube, Lit(tint * 0.6f, 0.2f), {s.x / 2 - 0.03f, 0, 0}, {0.12f, s.y * 0.86f, s.z * 0.86f});
        // Its edges shine like those of all that one can stand on.
        to.Add(PrimitiveType::Cube, Glow(Look.Trim), {0, s.y / 2, 0}, {s.x + 0.06f, 0.08f, s.z + 0.06f});
        // Corrugated sides, and a roof that is seen in the dark
        for (float x = -s.x / 2 + 0.3f; x < s.x / 2 - 0.2f; x += 0.6f)
            to.Add(PrimitiveType::Cube, Lit(tint * 0.75f, 0.2f), {x, -0.05f, 0}, {0.16f, s.y * 0.86f, s.z + 0.06f});
        // Its upper side is 0.055 above the block's top and that of the shining slab 0.04, so the
        // roof covers the slab's middle. Being smaller, it leaves a bright rim 0.15 wide.
        to.Add(PrimitiveType::Cube, Lit(Lerp(tint, White, 0.25f), 0.2f), {0, s.y / 2 + 0.045f, 0}, {s.x - 0.24f, 0.02f, s.z - 0.24f});
        to.MoveTo(Zero);
    }

    void AddFittings(Scenery& to, const MovingPlatform& mover) const override
    {
        const float top = mover.Size.y / 2;
        // The cable begins at the platform's upper side: a cylinder is two units tall before
        // scaling, so 6 makes it 12 long around a middle 6 up.
        to.Add(PrimitiveType::Cylinder, Lit(Steel), {0, top + 6, 0}, {0.08f, 6, 0.08f});
        to.Add(PrimitiveType::Sphere, Glow(Look.Trim), {0, top + 1, 0}, Vec3(0.3f));
    }

    void AddArm(Scenery& to, const Sweeper& arm) const override
    {
        to.Add(PrimitiveType::Cylinder, Lit(Steel), {0, -0.6f, 0}, {0.5f, 0.8f, 0.5f});
        to.Add(PrimitiveType::Cube, Lit(Look.Scythe, 0.3f), {arm.Length / 2, 0, 0}, {arm.Length, 0.3f, 0.3f});
        to.Add(PrimitiveType::Cube, Glow(Look.Trim), {arm.Length, -0.15f, 0}, {0.35f, 0.5f, 0.35f});
        to.Add(PrimitiveType::Sphere, Glow(Warning), {0, 0.45f, 0}, Vec3(0.3f));
    }

    void AddScenery(Scenery& to) override
    {
        for (const StaticBlock& block : Course.Blocks)
            if (IsWide(block) && !block.Decor)
                AddSideLamps(to, block, Steel, Look.Trim, PrimitiveType::Sphere, 0.4f);
        ForEachCorner(0.7f, [&](const Vec3& corner) { to.Add(PrimitiveType::Cylinder, Lit(Steel, 0.3f), corner + Up * 0.3f, {0.4f, 0.3f, 0.4f}); });

        const float water = Course.KillHeight(), from = Course.Definition.BoundsMin.z, end = Course.Definition.BoundsMax.z;
        // A stack every 22 units, on alternating sides, none in the last 10. Bounds from 0 to 100
        // give four, at 14, 36, 58 and 80.
        for (int n = 0; from + 14 + 22 * n < end - 10; ++n)
        {
            const float x = n % 2 == 0 ? -15 : 15, z = from + 14 + 22 * n;
            to.Add(PrimitiveType::Cube, Paint(n), {x, water + 2.5f, z}, {6, 2.6f, 2.4f});
            // One container's height above the lower one, and a paint further on so that the two
            // differ.
            to.Add(PrimitiveType::Cube, Paint(n + 1), {x + 0.4f, water + 5.1f, z}, {6, 2.6f, 2.4f});
        }
        // The length of a single leg, without the steps between legs. If it is 100, the cranes
        // stand at 20, 50 and 80 from the leg's start.
        const float span = end - from - Course.LegPitch * (Course.Legs - 1);
        for (int leg = 0; leg < Course.Legs; ++leg)
            for (int j = 0; j < 3; ++j)
                AddCrane(to, {(leg + j) % 2 == 0 ? 13 : -13, water, from + leg * Course.LegPitch + (0.2f + 0.3f * j) * span});
    }

    void AddSkyline(Platform::Sky& sky) const override
    {
        sky.AddDome(Color::Hex(0x060B16), Haze);
        sky.AddStars(180, 13, {0.8f, 0.88f, 1.0f, 0.7f});
        sky.AddMoon(HeadingVector(15) + Up * 0.14f, 0.44f, Color::Hex(0xE4E9F5), Color::Hex(0x4F78A8, 0.5f));
        // A town on the other shore, with some who are still awake
        Random random(3);
        // Walls and windows differ in tint, so each is a shape of its own, filled in the same pass
        // to keep the windows on their houses.
        FlatShape houses, windows;
        for (float x = -6.0f; x < 6.0f; x += random.Range(0.22f, 0.4f))
        {
            const float width = random.Range(0.2f, 0.42f), height = random.Range(0.12f, 0.62f);
            houses.Box(x, -0.1f, x + width, height);
            // Even the lowest house, 0.12 high, has room for one row. A place is drawn for every
            // row, and about one in three is then lit.
            for (float y = 0.06f; y < height - 0.05f; y += 0.08f)
                if (const float at = x + random.Range(0.04f, width - 0.04f); random.Below(3) == 0)
                    windows.Box(at, y, at + 0.026f, y + 0.032f);
        }
        AddAllRound(sky, houses.Make(), Color::Hex(0x13233A));
        AddAllRound(sky, windows.Make(), Color::Hex(0xFFC26B, 0.85f));
    }

private:
    static void AddCrane(Scenery& to, const Vec3& foot)
    {
        // The jib is 14 long and its middle lies 6 toward the course. On a crane at x = 13 it
        // covers 14 to 0, so it ends above the middle line.
        const float inward = foot.x >= 0 ? -6 : 6;
        to.MoveTo(foot);
        to.Add(PrimitiveType::Cylinder, Lit(CraneYellow, 0.3f), {0, 14, 0}, {0.9f, 14, 0.9f});
        to.Add(PrimitiveType::Cube, Lit(CraneYellow, 0.3f), {inward, 27.5f, 0}, {14, 0.5f, 0.5f});
        to.Add(PrimitiveType::Cube, Lit(Steel), {0, 26, 0}, {1.6f, 1.4f, 1.6f});
        to.Add(PrimitiveType::Sphere, Glow(Warning), {0, 28.4f, 0}, Vec3(0.4f));
        to.MoveTo(Zero);
    }

    int _containers = 0;    ///< They take their paints in turn.
};

}

std::unique_ptr<CourseTheme> MakeHarborTheme(const CourseLayout& course)
{
    return std::make_unique<HarborTheme>(course);
}

}
