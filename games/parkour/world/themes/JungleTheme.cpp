/*
 * Turns blocks into overgrown temple stones, hangs moving platforms on vines, and sets a carved
 * head with shining eyes on each wide deck. `AddBlock` and `AddHead` work around an origin of
 * their own and set it back to zero, which `AddScenery` needs because it places its vines in
 * course coordinates. The skyline puts a stepped temple before two rows of treetops in the order
 * of adding, drawn from one fixed seed.
 */
#include "base/Random.h"
#include "games/parkour/world/CourseTheme.h"
#include "games/parkour/world/FlatShape.h"

namespace Zuvo::Games::Parkour
{

namespace
{

constexpr Color Vine = Color::Hex(0x3E5A2A), Leaf = Color::Hex(0x4F8F3A), Stone = Color::Hex(0x6E7A5A), Carving = Color::Hex(0x8A7B4F),
                Wood = Color::Hex(0x5B4636);

/// Temples that the forest has taken back, with eyes that still shine.
class JungleTheme final : public CourseTheme
{
public:
    explicit JungleTheme(const CourseLayout& course) : CourseTheme(course, 0xF0C878, 0x2F4A33, 0x8A6E52) {}

    void AddBlock(Scenery& to, const StaticBlock& block) override
    {
        const Vec3& s = block.Size;
        to.MoveTo(block.Center);
        to.Add(PrimitiveType::Cube, Lit(Stone, 0.1f), Zero, s);
        // Slightly larger than the block on all sides, so the band shows as a frieze instead of
        // vanishing inside the stone.
        to.Add(PrimitiveType::Cube, Lit(Carving, 0.1f), Zero, {s.x + 0.06f, 0.6f, s.z + 0.06f});
        to.Add(PrimitiveType::Cube, Lit(Leaf), {0, s.y / 2 + 0.05f, 0}, {s.x + 0.2f, 0.1f, s.z + 0.2f});
        // Courses of stone, a frieze where runners pass, and creepers from above
        for (float y = -s.y / 2 + 1.1f; y < s.y / 2; y += 1.1f)
            to.Add(PrimitiveType::Cube, Lit(Stone * 0.7f, 0.1f), {0, y, 0}, {s.x + 0.03f, 0.07f, s.z + 0.03f});
        Random random(static_cast<uint64_t>(block.Center.z) + (block.Center.x > 0 ? 1 : 0));
        // A carving every 1.4 units, the first 0.7 from the end. A block 7 long has five on each
        // side, at -2.8, -1.4, 0, 1.4 and 2.8.
        for (float z = -s.z / 2 + 0.7f; z < s.z / 2; z += 1.4f)
        {
            for (const float side : {-1.0f, 1.0f})
                to.Add(PrimitiveType::Cube, Lit(Carving, 0.1f), {side * s.x / 2, 1.5f, z}, {0.16f, 0.7f, 0.7f}, Euler(45, 0, 0));
            // Drawn once for both sides, so creepers facing each other are equally long. The value
            // is half of what hangs: centred that far below the top, a creeper of 0.8 reaches 1.6
            // down and one of 2.4 reaches 4.8.
            const float length = random.Range(0.8f, 2.4f);
            for (const float side : {-1.0f, 1.0f})
                to.Add(PrimitiveType::Cylinder, Lit(Vine), {side * (s.x / 2 + 0.08f), s.y / 2 - length, z + 0.6f}, {0.12f, length, 0.12f});
        }
        to.MoveTo(Zero);
    }

    void AddFittings(Scenery& to, const MovingPlatform& mover) const override
    {
        const float top = mover.Size.y / 2;
        to.Add(PrimitiveType::Cylinder, Lit(Vine), {0, top + 6, 0}, {0.1f, 6, 0.1f});
        to.Add(PrimitiveType::Sphere, Lit(Leaf), {0, top + 0.4f, mover.Size.z * 0.4f}, {1.2f, 0.3f, 0.9f});
    }

    void AddArm(Scenery& to, const Sweeper& arm) const override
    {
        to.Add(PrimitiveType::Cylinder, Lit(Wood), {0, -0.6f, 0}, {0.4f, 0.8f, 0.4f});
        // A cylinder stands upright and is two units tall, so the log is scaled by half the arm
        // and laid along x with a quarter turn. For an arm of 6 that is a scale of 3, reaching
        // from 0 to 6.
        to.Add(PrimitiveType::Cylinder, Lit(Look.Scythe, 0.1f), {arm.Length / 2, 0, 0}, {0.45f, arm.Length / 2, 0.45f}, Euler(0, 0, 90));
        to.Add(PrimitiveType::Sphere, Lit(Leaf), {arm.Length, 0.1f, 0}, Vec3(0.9f));
    }

    void AddScenery(Scenery& to) override
    {
        // Counts only the decks that get a head, so the heads change sides from one to the next
        // however many narrow or decorative blocks lie between.
        int n = 0;
        for (const StaticBlock& block : Course.Blocks)
        {
            if (!IsWide(block) || block.Decor)
                continue;
            const Vec3 &c = block.Center, &s = block.Size;
            AddSideLamps(to, block, Vine, Look.Trim, PrimitiveType::Sphere, 0.25f);
            for (const float side : {-1.0f, 1.0f})
                for (const float z : {-s.z / 4, s.z / 4})
                    to.Add(PrimitiveType::Cylinder, Lit(Vine), {c.x + side * (s.x / 2 + 0.05f), c.y - s.y / 2 - 1.1f, c.z + z}, {0.08f, 1.2f, 0.08f});
            // At 1.2 from both edges a head one unit wide keeps 0.7 of deck around its outer
            // corner.
            AddHead(to, {c.x + (n++ % 2 == 0 ? 1 : -1) * (s.x / 2 - 1.2f), block.Top(), c.z + s.z / 2 - 1.2f});
        }
    }

    void AddSkyline(Platform::Sky& sky) const override
    {
        sky.AddDome(Color::Hex(0x08150F), Haze);
        sky.AddStars(160, 21, {0.8f, 1.0f, 0.85f, 0.6f});
        sky.AddMoon(HeadingVector(12) + Up * 0.125f, 0.5f, Color::Hex(0xE9F2C9), Color::Hex(0x6FA06A, 0.5f));
        FlatShape temple;
        // Each step is 0.15 narrower on both sides and begins 0.05 below the top of the last, so
        // no sky shows between them. The sixth is 0.4 wide and ends at 0.78, above the foot of the
        // chamber at 0.7.
        for (int step = 0; step < 6; ++step)
            temple.Box(-0.95f + 0.15f * step, 0.13f * step - 0.05f, 0.95f - 0.15f * step, 0.13f * (step + 1));
        temple.Box(-0.13f, 0.7f, 0.13f, 0.95f);
        sky.AddShape(temple.Make(), Color::Hex(0x1D3524), -18, 0);

        // Crowns of trees, one beside the other
        Random random(17);
        // Both rows take from the same generator, so the second goes on where the first stopped
        // and does not repeat its outline.
        for (const auto& [tint, height] : {std::pair(Color::Hex(0x1B3322), 0.24f), {Color::Hex(0x16291C), 0.1f}})
        {
            FlatShape crowns;
            for (float x = -6.0f; x < 6.0f; x += random.Range(0.16f, 0.34f))
                crowns.Disc({x, height + random.Range(-0.12f, 0.08f)}, random.Range(0.14f, 0.3f), 10).Box(x - 0.25f, -0.2f, x + 0.25f, height);
            AddAllRound(sky, crowns.Make(), tint);
        }
    }

private:
    // `floor` is the point on the deck under the middle of the head. The stone is 1.3 high and
    // raised by half of that to stand on it, and the eyes sit on its -z side, half sunk into the
    // face.
    void AddHead(Scenery& to, const Vec3& floor) const
    {
        to.MoveTo(floor);
        to.Add(PrimitiveType::Cube, Lit(Stone, 0.1f), {0, 0.65f, 0}, {1, 1.3f, 1});
        for (const float eye : {-0.22f, 0.22f})
            to.Add(PrimitiveType::Cube, Glow(Look.Trim), {eye, 0.9f, -0.5f}, {0.18f, 0.12f, 0.06f});
        to.Add(PrimitiveType::Sphere, Lit(Leaf), {0, 0.15f, -1.1f}, {1.6f, 0.4f, 1.2f});
        to.MoveTo(Zero);
    }
};

}

std::unique_ptr<CourseTheme> MakeJungleTheme(const CourseLayout& course)
{
    return std::make_unique<JungleTheme>(course);
}

}
