/*
 * Answers geometric questions about a body in the grid: which blocks it touches, what lies over
 * and under it, and where a moving thing meets it. The functions keep no state and only read the
 * grid. Touching does the search for the lava and soul flame tests and relies on Overlaps for the
 * exact answer.
 */
#include "games/gloamforge/logic/stage/shared/Bodies.h"

namespace Zuvo::Games::Gloamforge::Logic::Bodies
{

// Three separate tests, one per axis. A body with feet at 5.0 isn't in the floor cell 4, as 5.0 is
// not below 4.96. With radius 0.35, feet at x 2.70 reach 3.05 and so into cell 3, but at 2.68 they
// reach only 3.03 and don't.
bool Overlaps(const Cell& c, const Vec3& feet, float radius, float height)
{
    constexpr float Shrink = 0.04f;
    const auto meets = [](float lo, float hi, int cell) {
        return hi > static_cast<float>(cell) + Shrink && lo < static_cast<float>(cell + 1) - Shrink;
    };
    return meets(feet.x - radius, feet.x + radius, c.X) && meets(feet.y, feet.y + height, c.Y) &&
           meets(feet.z - radius, feet.z + radius, c.Z);
}

bool LavaIn(const VoxelGrid& world, const Cell& feet, int cells)
{
    for (int up = 0; up < cells; ++up)
        if (Blocks::IsLava(world.Get(feet.X, feet.Y + up, feet.Z)))
            return true;
    return false;
}

bool GateIn(const VoxelGrid& world, const Cell& feet, int cells)
{
    for (int up = 0; up < cells; ++up)
        if (world.Get(feet.X, feet.Y + up, feet.Z) == Block::Gateway)
            return true;
    return false;
}

std::optional<Cell> Touching(const VoxelGrid& world, const Vec3& feet, bool (*of)(Block))
{
    const Cell lo = Cell::Of(feet - Vec3(PlayerRadius, 0.0f, PlayerRadius));
    const Cell hi = Cell::Of(feet + Vec3(PlayerRadius, PlayerHeight, PlayerRadius));
    // Height is the outer loop, which is why the lowest match is found first. The range takes in
    // cells that the body barely grazes, so Overlaps must still confirm a match.
    for (int y = lo.Y; y <= hi.Y; ++y)
        for (int z = lo.Z; z <= hi.Z; ++z)
            for (int x = lo.X; x <= hi.X; ++x)
                if (of(world.Get(x, y, z)) && Overlaps({x, y, z}, feet, PlayerRadius, PlayerHeight))
                    return Cell{x, y, z};
    return std::nullopt;
}

bool TouchesLava(const VoxelGrid& world, const Vec3& feet)
{
    return Touching(world, feet, [](Block b) { return Blocks::IsLava(b); }).has_value();
}

bool TouchesSoulFlame(const VoxelGrid& world, const Vec3& feet)
{
    return Touching(world, feet, [](Block b) { return b == Block::SoulFlame; }).has_value();
}

bool OpenSky(const VoxelGrid& world, const Vec3& feet)
{
    const Cell at = StandCellOf(feet);
    // Starts one above the feet's cell and looks only at this one column.
    for (int y = at.Y + 1; y < world.SizeY(); ++y)
        if (world.IsSolid(at.X, y, at.Z))
            return false;
    return true;
}

float GroundSpeedAt(const VoxelGrid& world, const Vec3& feet, bool player)
{
    constexpr float Probe = 0.5f, SoulSandPlayer = 0.6f, SoulSandCreature = 0.7f;
    // Looks half a metre down, so feet at 5.0 read cell 4. At 5.6, in a jump, they read cell 5 and
    // the sand no longer slows.
    if (world.Get(Cell::Of(feet - Vec3(0.0f, Probe, 0.0f))) != Block::SoulSand)
        return 1.0f;
    return player ? SoulSandPlayer : SoulSandCreature;
}

float DistanceToSegment(const Vec3& point, const Vec3& a, const Vec3& b)
{
    const Vec3 way = b - a;
    const float square = glm::dot(way, way);
    // Clamping keeps the nearest point between the ends. When both ends coincide, dividing by the
    // square would fail, so a itself is used.
    return glm::distance(point, square < 1e-8f ? a : a + way * Clamp01(glm::dot(point - a, way) / square));
}

std::optional<float> SegmentHitsBody(const Vec3& a, const Vec3& b, const Vec3& feet, float low, float high, float radius)
{
    // The stretch of the way that lies within the circle ...
    const float dx = b.x - a.x, dz = b.z - a.z, mx = a.x - feet.x, mz = a.z - feet.z;
    // Below zero when the way starts inside the circle; enter then stays 0.
    const float along = dx * dx + dz * dz, outside = mx * mx + mz * mz - radius * radius;
    float enter = 0.0f, leave = 1.0f;
    // A way straight up or down stays in or out of the circle throughout, so only the heights
    // matter.
    if (along < 1e-9f)
    {
        if (outside > 0.0f)
            return std::nullopt;
    }
    else
    {
        const float toward = 2.0f * (dx * mx + dz * mz);
        // Solves for the two crossings of the circle. From x -2 to 2 past a radius of 0.5 at 0:
        // along 16, outside 3.75, toward -16, root 16, so enter is 0.375 and leave 0.625.
        const float root = toward * toward - 4.0f * along * outside;
        if (root < 0.0f)
            return std::nullopt;
        enter = std::max(0.0f, (-toward - std::sqrt(root)) / (2.0f * along));
        leave = std::min(1.0f, (std::sqrt(root) - toward) / (2.0f * along));
        // The line crosses the circle, but before a or beyond b.
        if (enter > leave)
            return std::nullopt;
    }
    // ... and between its two heights.
    const float dy = b.y - a.y, bottom = feet.y + low, top = feet.y + high;
    if (std::abs(dy) < 1e-7f)
        return a.y >= bottom && a.y <= top ? std::optional(enter) : std::nullopt;
    const float atBottom = (bottom - a.y) / dy, atTop = (top - a.y) / dy;
    // The smaller share is the height met first, whether the way rises or falls.
    enter = std::max(enter, std::min(atBottom, atTop));
    return enter <= std::min(leave, std::max(atBottom, atTop)) ? std::optional(enter) : std::nullopt;
}

}
