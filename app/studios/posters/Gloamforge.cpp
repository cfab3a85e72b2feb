/*
 * Builds the night poster on a generated island whose shape isn't known beforehand. The stage is
 * generated first, then 72 directions around its beacon are scored for a clear view of the tall
 * figure, and the best one fixes the camera, the moon and the places of everybody else. Points are
 * moved to standable ground before anyone is put there.
 */
#include "app/studios/posters/Stages.h"
#include "engine/graphics/Environment.h"
#include "games/gloamforge/creatures/SilentHeadModel.h"
#include "games/gloamforge/logic/stage/sky/CraftClock.h"
#include "games/gloamforge/views/CraftWorldView.h"
#include "platform/scenery/Sky.h"

namespace Zuvo::Shell
{

using namespace Games::Gloamforge;
using namespace Staging;
using Games::Gloamforge::Logic::Block;
using Games::Gloamforge::Logic::VoxelGrid;

namespace
{

/// On the ground near that point, not on a tree.
std::optional<Vec3> StandSpot(const VoxelGrid& grid, const Vec3& near)
{
    // Rounds down rather than towards zero: -0.3 belongs to column -1, where a plain cast would
    // give 0.
    const int middleX = static_cast<int>(std::floor(near.x)), middleZ = static_cast<int>(std::floor(near.z));
    for (int reach = 0; reach <= 3; ++reach)
        for (int dz = -reach; dz <= reach; ++dz)
            for (int dx = -reach; dx <= reach; ++dx)
            {
                // Keeps only the edge of the square, so each round looks at new columns and nearer
                // rings win: 1 column, then 8, 16 and 24.
                if (std::max(std::abs(dx), std::abs(dz)) != reach)
                    continue;
                // Surface is used as the height one stands at, so the block underfoot is at height
                // - 1. A column of height 0 has no such block and is passed over.
                const int x = middleX + dx, z = middleZ + dz, height = grid.Surface(x, z);
                const Block top = height > 0 ? grid.Get({x, height - 1, z}) : Block::Air;
                if (height > 0 && top != Block::Log && top != Block::Leaves && top != Block::Beacon)
                    return Vec3(static_cast<float>(x) + 0.5f, static_cast<float>(height), static_cast<float>(z) + 0.5f);
            }
    return std::nullopt;
}

// If no column within three blocks will do, the point comes back as it was, with its own height.
Vec3 Ground(const VoxelGrid& grid, const Vec3& near)
{
    return StandSpot(grid, near).value_or(near);
}

/// Where the tall one stands, and from where it is seen before the open sky.
struct Sight
{
    // Head is the ground point where the tall one stands, not its face; callers add the height
    // themselves.
    Vec3 Head{0.0f}, Eye{0.0f}, Way = Forward;
};

Sight FindSight(const VoxelGrid& grid, const Vec3& beacon)
{
    Sight best;
    float bestScore = -1.0f;
    for (float heading = 0.0f; heading < 360.0f; heading += 5.0f)
    {
        // Turns the direction a quarter to the right on the level: (0, 0, 1) becomes (1, 0, 0).
        const Vec3 way = HeadingVector(heading), right(way.z, 0, -way.x);
        const std::optional<Vec3> head = StandSpot(grid, beacon + way * 9.5f);
        if (!head)
            continue;
        // The camera is 5.5 behind the beacon and 3.6 to the side, at eye height 1.3, so the
        // beacon doesn't stand in line with the tall one. The face is taken to be 4.1 above its
        // feet.
        const Vec3 eye = Ground(grid, beacon - way * 5.5f + right * 3.6f) + Up * 1.3f, face = *head + Up * 4.1f;
        // Seeing both face and lower body counts 100, free sky behind the face 60, and each block
        // of height only 2. Ground at 8 with both scores 176, while ground at 12 with sky alone
        // scores 84.
        float score = 2 * head->y;
        if (grid.LineOfSight(eye, face) && grid.LineOfSight(eye, *head + Up * 1.2f))
            score += 100;
        if (grid.LineOfSight(face, face + Normalize(face - eye) * 60.0f))
            score += 60;
        // Only a strictly better score replaces the best, so the first of equal headings stays. If
        // no heading has ground to stand on, the result is the default Sight at zero.
        if (score > bestScore)
        {
            bestScore = score;
            best = {*head, eye, way};
        }
    }
    return best;
}

}

/// Night on an island of blocks, and something tall has found the builders.
Shot Stages::Gloamforge(Object& root)
{
    constexpr int Stage = 15;
    Object& island = root.AddChild("Island");
    IslandBlocks& blocks = island.Add<IslandBlocks>();
    CraftWorldView& view = island.Add<CraftWorldView>();
    view.AllCrystalsAwake = true;
    view.Look.Darkness = view.Look.Clock.Darkness = 0.5f;
    view.Look.Clock.Part = Games::Gloamforge::Logic::DayPart::Night;
    view.Look.Fog = 0.0f;
    view.Look.BeaconFill = 0.55f;
    const Games::Gloamforge::Logic::StageWorld& gen = view.BuildForClient(Stage);
    const VoxelGrid& grid = blocks.World();
    const Vec3 beacon = gen.Beacon.Feet();
    const Sight sight = FindSight(grid, beacon);
    const Vec3 eye = sight.Eye, head = sight.Head, way = sight.Way, right(way.z, 0, -way.x);
    view.LightFocus = eye;
    blocks.Player = eye;

    // Whoever stands before the moon is seen at once
    root.GetBelow<Platform::Sky>()->AddMoon(head + Up * 3.4f - eye, 1.9f, Color::Hex(0x8398DC), Color::Hex(0x6F86D0, 0.5f));
    Object& place = root.AddChild("SilentHead");
    place.SetLocalPose(head, AngleAxis(Yaw(head, eye), Up));
    const SilentHeadModel::Parts tall = SilentHeadModel::Build(place);
    tall.Head->SetLocalRotation(Euler(9, -6, 14));

    const Vec3 startled = Ground(grid, eye + (head - eye) * 0.42f + right * 1.5f);
    Bend(Figure(root, Outfit(2), startled, Yaw(startled, eye) + 50, Startled).Rig->Head, {-14, 0, 0});
    Fill(root, startled - way * 1.6f + Up * 2.2f, Color::Hex(0xFFC98A), 0.5f, 5);

    const Vec3 builder = Ground(grid, beacon - way * 1.2f + right * 1.6f);
    Figure(root, Outfit(1), builder, Yaw(builder, beacon) - 30, Strike);
    Fill(root, beacon - way * 1.6f + right * 0.6f + Up * 1.6f, Color::Hex(0x7FE9FF), 0.9f, 4.5f);
    // Both stand most of the way from the camera to the tall one, 2.2 to the left and 2.9 to the
    // right, so they flank it without covering it.
    for (const auto& [along, beside, phase] : {std::tuple(0.75f, -2.2f, 0.7f), {0.85f, 2.9f, 2.9f}})
    {
        const Vec3 dead = Ground(grid, eye + (head - eye) * along + right * beside);
        Zombie(root, dead, Yaw(dead, eye), phase);
    }
    // Background and fog share one colour, so distant blocks fade into the sky. Ready holds a
    // reference to the blocks, which therefore have to outlive the Shot.
    return {.Eye = eye, .Target = head + Up * 1.9f, .Fov = 40, .Background = Color::Hex(0x1C2450), .Glow = 0.5f, .Vignette = 0.3f,
            .Ready = [&blocks] { return blocks.Meshed(); }, .Ambient = Color::Hex(0x8490C8), .FogTint = Color::Hex(0x1C2450), .FogDensity = 0.008f};
}

}
