/*
 * Walks a character controller over generated and flat islands and compares where it ends up with
 * the voxel grid. Ground holds the scene, the island and the walker; a test puts the walker
 * somewhere and then steps it, with gravity added at each step. Because the grid is shared with
 * the island, a test can edit it and see the effect on the walker's next steps. The cases cover
 * random walks, edits underfoot, falling along a wall, a ray from above and the island's border.
 */
#include <gtest/gtest.h>

#include "base/Random.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Physics.h"
#include "games/gloamforge/blocks/IslandBlocks.h"
#include "games/gloamforge/logic/generation/WorldGen.h"
#include "platform/core/ZuvoLayers.h"

using namespace Zuvo;
using namespace Zuvo::Games::Gloamforge;
using Logic::Block;
using Logic::Cell;

namespace
{

/// An island in a scene, and somebody who walks on it at 60 steps a second.
struct Ground
{
    explicit Ground(Logic::StageWorld island)
        : Gen(std::make_shared<Logic::StageWorld>(std::move(island))), Body(Scene.Create("Walker"))
    {
        // The island gets the same shared world that Gen keeps, so blocks set through Gen are the
        // ones walked on.
        Scene.Create("Island").Add<IslandBlocks>().UseWorld(Gen, Logic::StageSpec::For(1));
        Body.SetLayer(Platform::ZuvoLayers::Player());
        Walker = &Body.Add<CharacterController>();
    }

    void Put(const Vec3& feet)
    {
        Body.SetPosition(feet);
        // Without this, the speed of an earlier fall would carry over to the new place.
        _fall = 0.0f;
    }
    void Step(const Vec3& velocity)
    {
        constexpr float Dt = 1.0f / 60.0f;
        // On the ground a steady 1 m/s downwards keeps the walker pressed to it, or it would lose
        // contact at the next step. In the air the speed grows by 20 / 60 = 0.33 m/s a step, which
        // makes 20 m/s after a second.
        _fall = Walker->IsGrounded() ? -1.0f : _fall - 20.0f * Dt;
        Walker->Move((velocity + Up * _fall) * Dt);
    }

    // Declared before Body, which is created in it: members are initialised in the order of their
    // declaration.
    World Scene;
    std::shared_ptr<Logic::StageWorld> Gen;
    Object& Body;
    CharacterController* Walker;

private:
    float _fall = 0.0f;
};

/// Whether a block's top lies under some part of the round foot, or its edge beside it.
bool IsCarried(const Logic::VoxelGrid& grid, const Vec3& feet)
{
    constexpr float Radius = 0.36f, Step = 0.31f;
    const Cell low = Cell::Of(feet - Vec3(Radius, 0.02f, Radius)), high = Cell::Of(feet + Vec3(Radius, 0.0f, Radius));
    for (int z = low.Z; z <= high.Z; ++z)
        for (int x = low.X; x <= high.X; ++x)
        {
            // The distance from the foot's centre to the nearest point of the column's square.
            // With x = 5.2, the column at 4 ends at 5 and is 0.2 away, so its block can still
            // carry a foot of radius 0.36.
            const Vec2 away = Vec2(feet.x, feet.z) - glm::clamp(Vec2(feet.x, feet.z), Vec2(x, z), Vec2(x + 1, z + 1));
            // Looks a step's height above the feet, then one block down. Feet at 9.0 give block 8,
            // whose top is at 9; feet at 8.75 give the same block, as an edge beside the foot.
            const int y = Cell::Of(feet + Up * Step).Y - 1;
            // The cell above must be free, or the block is part of a wall and has no top to stand
            // on.
            if (glm::length(away) < Radius && grid.IsSolid(x, y, z) && !grid.IsSolid(x, y + 1, z))
                return true;
        }
    return false;
}

}

/// Across hills, trees and caves: never inside a block, and at rest only on one.
TEST(IslandGround, CarriesWalkersAnywhere)
{
    for (const int stage : {1, 55, 80})
    {
        Ground ground(Logic::WorldGen::Build(Logic::StageSpec::For(stage)));
        const Logic::VoxelGrid& grid = ground.Gen->World;
        // A fixed seed, so that a failing walk comes back in the next run.
        Random chance(7);
        int standing = 0;
        for (int walk = 0; walk < 60; ++walk)
        {
            const int x = chance.Range(1, grid.SizeX() - 1), z = chance.Range(1, grid.SizeZ() - 1);
            // Starting at random heights finds floors in caves as well as on the surface. A
            // negative result means there is nowhere to stand, and the walk is skipped.
            const int floor = grid.StandAtOrAbove(x, 1 + chance.Below(20), z, 2);
            if (floor < 0)
                continue;
            ground.Put(Cell{x, floor, z}.Feet());
            const Vec3 way = HeadingVector(chance.Range(0.0f, 360.0f)) * 5.0f;
            // One second of walking, cut short when the walker has left the island and dropped to
            // height 0.
            for (int i = 0; i < 60 && ground.Body.Position().y > 0.0f; ++i)
            {
                ground.Step(way);
                const Vec3 feet = ground.Body.Position();
                for (const float up : {0.05f, 0.9f, 1.75f})
                    ASSERT_FALSE(grid.IsSolid(Cell::Of(feet + Up * up))) << "stage " << stage << " at " << ToText(Cell::Of(feet));
                if (!ground.Walker->IsGrounded())
                    continue;
                ++standing;
                ASSERT_TRUE(IsCarried(grid, feet)) << "stage " << stage << " at " << ToText(Cell::Of(feet));
            }
        }
        // Of at most 60 × 60 = 3600 steps. Without this, a stage where hardly anybody stood would
        // pass unnoticed.
        EXPECT_GT(standing, 1000);
    }
}

TEST(IslandGround, FollowsEditsAtOnce)
{
    Ground ground(Logic::WorldGen::Flat(32, 24, 8));
    Logic::VoxelGrid& grid = ground.Gen->World;
    const int floor = grid.Surface(5, 5);
    const auto rest = [&]
    {
        // A second is enough to settle: at 20 m/s² a fall of one block takes about a third of
        // that.
        for (int i = 0; i < 60; ++i)
            ground.Step(Zero);
        return ground.Body.Position().y;
    };
    ground.Put(Cell{5, floor, 5}.Feet());
    EXPECT_NEAR(rest(), floor, 0.01f);
    grid.Set({5, floor - 1, 5}, Block::Air);
    EXPECT_NEAR(rest(), floor - 1, 0.01f);
    grid.Set({5, floor - 1, 5}, Block::Torch);
    EXPECT_NEAR(rest(), floor - 1, 0.01f) << "a torch carries nobody";
    grid.Set({5, floor - 1, 5}, Block::IronBars);
    EXPECT_NEAR(rest(), floor, 0.01f) << "a block that appears around the feet lifts them";
}

/// Falling along a wall of many blocks, pressed against it, one touches no ground before its foot.
TEST(IslandGround, WallsHaveNoLedges)
{
    Ground ground(Logic::WorldGen::Flat(32, 40, 8));
    Logic::VoxelGrid& grid = ground.Gen->World;
    const int floor = grid.Surface(5, 5);
    for (int y = floor; y < 38; ++y)
        for (int z = 3; z < 8; ++z)
            grid.SetQuiet(6, y, z, Block::Stone);
    // The wall's face is at x = 6, just 0.4 from the walker's centre, and its top is above the
    // starting height, so the walker slides along it all the way down.
    ground.Put({5.6f, 36.0f, 5.5f});
    for (int i = 0; i < 200 && ground.Body.Position().y > floor + 0.1f; ++i)
    {
        ground.Step(Right * 3.0f);
        // Contact is allowed within 0.1 m of the floor and nowhere higher. A false one at a seam
        // between blocks would also set the fall back to 1 m/s.
        EXPECT_TRUE(!ground.Walker->IsGrounded() || ground.Body.Position().y < floor + 0.1f) << ground.Body.Position().y;
    }
    EXPECT_NEAR(ground.Body.Position().y, floor, 0.1f);
}

TEST(IslandGround, StopsRaysAndLeavesNobodyOut)
{
    Ground ground(Logic::WorldGen::Flat(32, 24, 8));
    const int floor = ground.Gen->World.Surface(5, 5);
    Physics& physics = Physics::In(ground.Scene);
    const auto down = physics.Ray({5.5f, 20.0f, 5.5f}, -Up, 50.0f, Layers::Only(Platform::ZuvoLayers::World()));
    ASSERT_TRUE(down);
    EXPECT_NEAR(down->Point.y, floor, 1e-4f);

    ground.Put(Cell{1, floor, 1}.Feet());
    // Two seconds at 5 m/s along both axes would lead 10 m off the island, so the border itself
    // has to hold the walker.
    for (int i = 0; i < 120; ++i)
        ground.Step({-5.0f, 0.0f, -5.0f});
    EXPECT_GT(ground.Body.Position().x, 0.3f);
    EXPECT_GT(ground.Body.Position().z, 0.3f);
}
