/*
 * Drives a character controller through small worlds built from boxes, meshes and clutter, and
 * checks where it ends up. Most tests let the Walker settle on the ground, walk it at a set speed
 * in steps of 1/30 s, and compare its place with one worked out from the geometry. The body is 1.8
 * m tall with a radius of 0.35 m, so it stops 0.35 m short of a wall. Roam serves the tests that
 * need long, repeatable walks, and itself checks at each step that the body isn't stuck in
 * anything.
 */
#include <gtest/gtest.h>

#include "engine/physics/Allocations.h"
#include "engine/physics/Course.h"

using namespace Zuvo;

namespace
{

/// How deep the body is in anything around it; below 0 when it is clear.
float DepthOf(const Walker& walker)
{
    const Vec3 feet = walker.At();
    // Stays at -1 when nothing is near. A gap of -0.003 gives a depth of 0.003, which Roam still
    // allows.
    float depth = -1.0f;
    const Bounds around{feet - Vec3(1.0f), feet + Vec3(1.0f, 3.0f, 1.0f)};
    for (const NearSolid& solid : Physics::In(walker.Body.InWorld()).FindSolids(around, feet, *walker.Controller))
        if (const auto near = FindNearness({1.1f, 0.35f}, {0.0f, 0.35f, 0.0f}, solid.Shape))
            depth = std::max(depth, -near->Gap);
    return depth;
}

/// A long walk through clutter, with jumps, sudden turns and now and then 60 m/s.
std::vector<Vec3> Roam(World& world, uint64_t seed, int steps)
{
    // The seed alone decides the draws, so a failing walk can be repeated from the seed in its
    // message.
    Random chance(seed);
    Walker walker(world, {0.0f, 8.0f, 0.0f});
    std::vector<Vec3> places;
    Vec3 velocity = Zero;
    for (int i = 0; i < steps; ++i)
    {
        // A new direction once a second, and at one change in ten on average a speed of 60 m/s,
        // which is 2 m per step.
        if (i % 30 == 0)
            velocity = HeadingVector(chance.Range(0.0f, 360.0f)) * (chance.Below(10) == 0 ? 60.0f : chance.Range(0.0f, 9.0f));
        // The draw is made only on the ground. If two walks differ in a single landing, their
        // later draws shift and they part for good.
        if (walker.Controller->IsGrounded() && chance.Below(20) == 0)
            walker.Jump(chance.Range(5.0f, 9.0f));
        walker.Walk(velocity);
        places.push_back(walker.At());
        EXPECT_LT(DepthOf(walker), 0.005f) << "seed " << seed << ", step " << i;
    }
    return places;
}

}

TEST(Character, ClimbsWhatIsLowEnough)
{
    struct Case
    {
        float Height, Speed;
        bool Climbs;
    };
    for (const Case& c : std::initializer_list<Case>{{0.05f, 4.5f, true},
                                                     {0.3f, 4.5f, true},
                                                     {0.3f, 0.5f, true},
                                                     {0.3f, 60.0f, true},
                                                     {0.33f, 4.5f, false},
                                                     {0.5f, 4.5f, false},
                                                     {0.5f, 60.0f, false}})
    {
        World world;
        AddGround(world);
        // Its near face is at x = 1 and its top at the case's height.
        AddBox(world, {51.0f, c.Height / 2.0f, 0.0f}, {100.0f, c.Height, 10.0f});
        Walker walker(world, {0.0f, 0.05f, 0.0f});
        // Lets the body fall the 5 cm it starts above the ground, as in many tests below.
        walker.Walk(Zero, 3);
        // About 2 m at any speed: 13 steps at 4.5 m/s, 120 at 0.5 m/s and a single one at 60 m/s.
        // That is enough to pass the face at x = 1 if the step can be climbed.
        walker.Walk(Right * c.Speed, static_cast<int>(60.0f / c.Speed));
        EXPECT_NEAR(walker.At().y, c.Climbs ? c.Height : 0.0f, 0.002f) << c.Height << " m at " << c.Speed << " m/s";
        EXPECT_EQ(walker.At().x > 1.0f, c.Climbs) << c.Height << " m at " << c.Speed << " m/s";
    }
}

TEST(Character, WalksUpAndDownStairRampsAtFullSpeed)
{
    for (const float speed : {4.5f, 8.5f})
    {
        World world;
        AddGround(world);
        AddStairRamp(world);
        Walker walker(world, {0.0f, 0.05f, 0.0f});
        walker.Walk(Zero, 3);
        // Rounds down to 43 steps at 4.5 m/s, or 6.45 m, so the expected x is worked out from the
        // steps and not from 6.5.
        const int steps = static_cast<int>(6.5f / speed / Walker::Step);
        for (int i = 0; i < steps; ++i)
        {
            walker.Walk(Right * speed);
            EXPECT_TRUE(walker.Controller->IsGrounded());
        }
        EXPECT_NEAR(walker.At().x, steps * speed * Walker::Step, 0.01f);
        EXPECT_NEAR(walker.At().y, 2.34f, 0.002f);

        // Nothing holds it to the ground: it comes down in small hops, short enough for a walker to jump at any time.
        int longestHop = 0, hop = 0;
        for (int i = 0; i < steps; ++i)
        {
            walker.Walk(Right * -speed);
            // Counts the steps in a row without ground. The longest allowed run, 12 at the higher
            // speed, lasts 0.4 s.
            hop = walker.Controller->IsGrounded() ? 0 : hop + 1;
            longestHop = std::max(longestHop, hop);
        }
        EXPECT_NEAR(walker.At().x, 0.0f, 0.01f);
        EXPECT_NEAR(walker.At().y, 0.0f, 0.002f);
        EXPECT_LE(longestHop, speed == 4.5f ? 4 : 12);
    }
}

TEST(Character, WalksEvenlyOverHillsOfTriangles)
{
    World world;
    AddGround(world);
    AddHill(world.Create("Hill"));
    Walker walker(world, {-24.0f, 0.05f, 1.0f});
    walker.Walk(Zero, 3);
    float highest = 0.0f;
    for (int i = 1; i <= 320; ++i)
    {
        walker.Walk(Right * 4.5f);
        // 4.5 m/s is 0.15 m per step, and slopes must not shorten it. After 320 steps the body has
        // gone 48 m and is past the hill.
        EXPECT_NEAR(walker.At().x, -24.0f + 0.15f * i, 0.002f);
        EXPECT_TRUE(walker.Controller->IsGrounded());
        highest = std::max(highest, walker.At().y);
    }
    EXPECT_NEAR(highest, 2.48f, 0.02f);
    EXPECT_NEAR(walker.At().y, 0.0f, 0.002f);
}

TEST(Character, StandsStillOnRampsAndSlidesOffSteepOnes)
{
    for (const float angle : {20.0f, 38.0f, 44.0f, 50.0f, 70.0f})
    {
        World world;
        AddGround(world);
        AddBox(world, Zero, {40.0f, 6.0f, 10.0f}, AngleAxis(angle, Forward));
        // The top face of the tilted box lies 3 / cos(angle) above its centre, and the body starts
        // half a metre higher. At 50 degrees that is 4.67 + 0.5 = 5.17 m.
        Walker walker(world, {0.0f, 3.0f / std::cos(angle * DegToRad) + 0.5f, 0.0f});
        walker.Walk(Zero, 10);
        const Vec3 before = walker.At();
        walker.Walk(Zero, 60);
        // Compared exactly: below 45 degrees the body must not creep at all in two seconds.
        EXPECT_EQ(walker.At() == before, angle < 45.0f) << angle << " degrees";
        EXPECT_EQ(walker.At().y < 0.002f, angle > 45.0f) << angle << " degrees";
    }
}

TEST(Character, JumpsAsHighAsItsSpeedSays)
{
    World world;
    AddGround(world);
    Walker walker(world, {0.0f, 0.05f, 0.0f}, -24.0f);
    walker.Walk(Right * 8.5f, 10);
    const float start = walker.At().x;

    // In steps of 1/30 s the rise is the sum of the speeds after each step's pull; in fine steps it is v²/2g.
    walker.Jump(8.6f);
    float apex = 0.0f;
    // The first step comes before the question, because the body still counts as grounded until it
    // has moved.
    do
    {
        walker.Walk(Right * 8.5f);
        apex = std::max(apex, walker.At().y);
    } while (!walker.Controller->IsGrounded());
    // The pull takes 0.8 m/s per step, so the speeds are 7.8, 7.0 and so on down to 0.6. They add
    // up to 42, and 42 / 30 = 1.4 m. The way down takes until step 21, which gives the distance
    // below.
    EXPECT_NEAR(apex, 1.4f, 0.001f);
    EXPECT_NEAR(walker.At().x - start, 21 * 8.5f / 30.0f, 0.01f) << "no speed is lost in the air or on landing";

    apex = 0.0f;
    for (float speed = 8.6f, dt = 0.001f; speed > 0.0f; speed -= 24.0f * dt)
    {
        // Moves the controller directly, without the Walker's steps. Taking off 12 * dt, half of
        // one step's pull, gives the mean speed of the step, so the sum comes to 8.6² / 48 = 1.54
        // m.
        walker.Controller->Move(Up * (speed - 12.0f * dt) * dt);
        apex = std::max(apex, walker.At().y);
    }
    EXPECT_NEAR(apex, 1.54f, 0.005f);
}

TEST(Character, PassesSeamsBetweenTilesWithoutSnagging)
{
    const std::shared_ptr<const CollisionMesh> cube = CubeMesh();
    // The same course twice, first of box colliders and then of one cube mesh scaled to each tile,
    // as their seams may behave differently.
    for (const bool mesh : {false, true})
    {
        World world;
        const auto addTile = [&](const Vec3& center, const Vec3& size)
        {
            if (!mesh)
            {
                AddBox(world, center, size);
                return;
            }
            Object& tile = world.Create("Tile");
            tile.SetLocalPosition(center);
            tile.SetLocalScale(size);
            tile.Add<MeshCollider>(cube);
        };
        for (int x = -10; x < 10; ++x)
        {
            for (int z = -4; z < 3; ++z)
                addTile({x + 0.5f, -0.5f, z + 0.5f}, One);
            // A wall along the floor, with its face at z = 3.
            addTile({x + 0.5f, 1.5f, 3.5f}, {1.0f, 3.0f, 1.0f});
        }
        Walker walker(world, {-9.0f, 0.05f, 0.1f});
        walker.Walk(Zero, 3);
        for (int i = 1; i <= 130; ++i)
        {
            walker.Walk({4.0f, 0.0f, 3.0f});    // reaches the wall on the way and slides along it
            // The body gains 0.1 m in z per step and meets the wall after about 26 steps. From
            // there on it must keep its full 4 m/s along x.
            EXPECT_NEAR(walker.At().x, -9.0f + i * 4.0f / 30.0f, 0.001f);
            EXPECT_NEAR(walker.At().y, 0.0f, 0.001f);
            EXPECT_TRUE(walker.Controller->IsGrounded());
        }
        // The wall's face at 3 less the radius of 0.35.
        EXPECT_NEAR(walker.At().z, 2.65f, 0.002f);
    }
}

TEST(Character, FindsItsWayUnderLowCeilingsAndIntoCorners)
{
    World world;
    AddGround(world);
    AddBox(world, {5.0f, 2.4f, 0.0f}, {4.0f, 1.0f, 4.0f});      // 1.9 m of room
    // On the kerb 1.82 m of room is left, 2 cm more than the body needs.
    AddBox(world, {5.0f, 0.04f, 0.0f}, {1.0f, 0.08f, 4.0f});    // with a kerb inside
    AddBox(world, {10.0f, 1.0f, 0.0f}, {1.0f, 2.0f, 8.0f});
    AddBox(world, {6.0f, 1.0f, 4.5f}, {9.0f, 2.0f, 1.0f});
    Walker walker(world, {0.0f, 0.05f, 0.0f});
    walker.Walk(Zero, 3);
    walker.Walk(Right * 4.5f, 55);
    // 55 steps of 0.15 m: neither the ceiling nor the kerb has cost any distance.
    EXPECT_NEAR(walker.At().x, 8.25f, 0.01f);
    walker.Walk({3.0f, 0.0f, 4.0f}, 60);
    // Both walls hold it at once, with faces at x = 9.5 and z = 4, each less the radius.
    EXPECT_NEAR(walker.At().x, 9.15f, 0.002f);
    EXPECT_NEAR(walker.At().z, 3.65f, 0.002f);

    // Puts it on top of the kerb, from where the jump can rise just 2 cm before the head meets the
    // ceiling.
    walker.Body.SetLocalPosition({5.0f, 0.08f, 0.0f});
    walker.Jump(6.5f);
    walker.Walk(Right);
    EXPECT_NEAR(walker.At().y, 0.1f, 0.002f) << "stopped by the ceiling";
    EXPECT_FALSE(walker.Controller->IsGrounded());
}

TEST(Character, NeverPassesThroughThinWallsAndFloors)
{
    for (float heading = 0.0f; heading < 360.0f; heading += 7.0f)
    {
        World world;
        AddBox(world, {0.0f, -0.02f, 0.0f}, {20.0f, 0.04f, 20.0f});
        for (const float side : {-10.0f, 10.0f})
        {
            AddBox(world, {side, 5.0f, 0.0f}, {0.04f, 10.0f, 20.0f});
            AddBox(world, {0.0f, 5.0f, side}, {20.0f, 10.0f, 0.04f});
        }
        Walker walker(world, {0.0f, 9.0f, 0.0f});
        // Thrown down at 60 m/s, it covers 2 m per step, 50 times the thickness of the floor. A
        // check of the end positions alone would miss it.
        walker.Jump(-60.0f);
        walker.Walk(HeadingVector(heading) * 60.0f, 30);
        EXPECT_NEAR(walker.At().y, 0.0f, 0.002f) << heading;
        // The walls' inner faces are at 9.98, so a body that is held stays at 9.63 or less.
        EXPECT_LT(std::max(std::abs(walker.At().x), std::abs(walker.At().z)), 9.7f) << heading;
    }
}

TEST(Character, TakesStairsInStridesOfSeveralMetres)
{
    World world;
    AddGround(world);
    for (int i = 0; i < 20; ++i)
        AddBox(world, {51.0f + 0.4f * i, 0.1f * (i + 1), 0.0f}, {100.0f, 0.2f * (i + 1), 10.0f});
    Walker walker(world, {0.0f, 0.05f, 0.0f});
    walker.Walk(Zero, 3);
    // 3 m per step, so one move has to climb seven or eight stairs without losing distance.
    walker.Walk(Right * 90.0f, 4);
    EXPECT_NEAR(walker.At().x, 12.0f, 0.01f);
    EXPECT_NEAR(walker.At().y, 4.0f, 0.002f);
}

TEST(Character, RidesWhatMovesIntoIt)
{
    struct Case
    {
        const char* What;
        Vec3 Platform, Size, Travel;    // per step
        Vec3 After20;                   // where the body then stands
    };
    // Twenty steps of 0.05 m make 1 m of travel. At the very edge the round bottom touches the
    // platform 0.1 m off its centre, so it hangs lower by 0.35 - sqrt(0.35² - 0.1²) = 0.015 m.
    // What comes down ends at 1.55 m, below the top of the head, and must still leave the body
    // alone. The wall's face goes from 0.5 to -0.5, which leaves the body at -0.85.
    for (const Case& c : std::initializer_list<Case>{
             {"lifted", {0.0f, -0.25f, 0.0f}, {3.0f, 0.5f, 3.0f}, {0.0f, 0.05f, 0.0f}, {0.0f, 1.0f, 0.0f}},
             {"lifted at the very edge", {1.6f, -0.25f, 0.0f}, {3.0f, 0.5f, 3.0f}, {0.0f, 0.05f, 0.0f}, {0.0f, 0.985f, 0.0f}},
             {"not pushed by what comes down", {1.6f, 2.6f, 0.0f}, {3.0f, 0.5f, 3.0f}, {0.0f, -0.04f, 0.0f}, Zero},
             {"pushed by a wall", {2.0f, 1.5f, 0.0f}, {3.0f, 3.0f, 3.0f}, {-0.05f, 0.0f, 0.0f}, {-0.85f, 0.0f, 0.0f}}})
    {
        World world;
        AddGround(world);
        Object& platform = AddBox(world, c.Platform, c.Size);
        Walker walker(world, {0.0f, 0.05f, 0.0f});
        walker.Walk(Zero, 3);
        for (int i = 1; i <= 20; ++i)
        {
            // Worked out from the start each time, so that rounding doesn't add up. It moves
            // before the walker's step, which then has to deal with the overlap.
            platform.SetLocalPosition(c.Platform + c.Travel * static_cast<float>(i));
            walker.Walk(Zero);
            EXPECT_TRUE(walker.Controller->IsGrounded()) << c.What;
        }
        EXPECT_NEAR(glm::distance(walker.At(), c.After20), 0.0f, 0.003f) << c.What << ": " << walker.At().x << " " << walker.At().y;
    }
}

TEST(Character, GetsOutOfWhatAppearsAroundIt)
{
    World world;
    AddGround(world);
    Walker walker(world, {0.0f, 0.05f, 0.0f});
    walker.Walk(Zero, 3);
    Object& block = AddBox(world, {0.1f, 0.5f, 0.1f}, One);
    walker.Walk(Zero);
    // Straight up onto the block's top at 1 m within one step, though the block isn't centred on
    // the body.
    EXPECT_NEAR(glm::distance(walker.At(), Up), 0.0f, 0.002f) << "a block lifts it";

    block.SetActive(false);
    walker.Walk(Zero, 30);
    // Spans x from -0.1 to 0.3 around the standing body and is 3 m tall.
    AddBox(world, {0.1f, 1.5f, 0.0f}, {0.4f, 3.0f, 4.0f});
    walker.Walk(Zero, 5);
    EXPECT_NEAR(glm::length(walker.At()), 0.0f, 0.002f) << "a shut door doesn't throw it out";
    // Each round compares one step with the one before. A normal step is 0.15 m, so the limits
    // allow about one more step's length for getting free.
    for (float last = 0.0f; last < 3.0f; last = walker.At().x)
    {
        walker.Walk(Right * 4.5f);
        EXPECT_GT(walker.At().x - last, 0.14f) << "but lets it go, at " << last;
        EXPECT_LT(walker.At().x - last, 0.31f) << "without a leap, at " << last;
    }
    walker.Walk(Right * -4.5f, 60);
    // Coming back, it stops at the door's face at 0.3 plus the radius.
    EXPECT_NEAR(walker.At().x, 0.65f, 0.002f) << "and is a wall again";
}

TEST(Character, StandsWhereItIsWedged)
{
    World world;
    // The two inner faces are 70 degrees steep, and a ramp like that lets a body slide. Caught
    // between both, it must come to rest in the middle and count as grounded.
    AddBox(world, {3.0f, 0.0f, 0.0f}, {4.0f, 10.0f, 10.0f}, AngleAxis(-20.0f, Forward));
    AddBox(world, {-3.0f, 0.0f, 0.0f}, {4.0f, 10.0f, 10.0f}, AngleAxis(20.0f, Forward));
    Walker walker(world, {0.4f, 6.0f, 0.0f});
    walker.Walk(Zero, 60);
    EXPECT_NEAR(walker.At().x, 0.0f, 0.02f);
    EXPECT_TRUE(walker.Controller->IsGrounded());
}

TEST(Character, PassesLayersItDoesNotCollideWith)
{
    const int player = Layers::Find("Player"), zombie = Layers::Find("Zombie");
    World world;
    AddGround(world);
    AddBox(world, {3.0f, 1.0f, 0.0f}, {1.0f, 2.0f, 4.0f}, NoRotation, "Zombie");
    AddBox(world, {6.0f, 1.0f, 0.0f}, {1.0f, 2.0f, 4.0f}).Get<BoxCollider>()->IsTrigger = true;
    Walker walker(world, {0.0f, 0.05f, 0.0f});
    walker.Walk(Right * 4.5f, 60);
    // Held by the first box, whose face is at 2.5.
    EXPECT_NEAR(walker.At().x, 2.15f, 0.002f);
    Layers::SetColliding(player, zombie, false);
    walker.Walk(Right * 4.5f, 60);
    // 60 steps of 0.15 m from 2.15, with nothing lost to either box: the second is a trigger and
    // doesn't block.
    EXPECT_NEAR(walker.At().x, 11.15f, 0.01f);
    // The layer settings belong to no world and outlive this one, so they are put back for the
    // tests that follow.
    Layers::SetColliding(player, zombie, true);
}

TEST(Character, TeleportsWithoutASweepWhileDisabled)
{
    World world;
    AddGround(world);
    AddBox(world, {3.0f, 1.0f, 0.0f}, {1.0f, 2.0f, 4.0f});
    Walker walker(world, {0.0f, 0.05f, 0.0f});
    walker.Walk(Zero, 3);
    walker.Controller->SetEnabled(false);
    walker.Controller->Move(Right);
    EXPECT_EQ(walker.At().x, 0.0f);
    // Beyond the box at x = 3: a sweep from the old place would have stopped in front of it.
    walker.Body.SetPosition({5.0f, 0.0f, 0.0f});
    walker.Controller->SetEnabled(true);
    EXPECT_TRUE(walker.Controller->IsGrounded());
    walker.Walk(Zero);
    // The first step after the teleport must start from the new place and not pull the body back.
    EXPECT_NEAR(walker.At().x, 5.0f, 1e-6f);
}

TEST(Character, MovesTheSameToTheLastBitHoweverTheWorldWasMade)
{
    for (uint64_t seed = 1; seed <= 10; ++seed)
    {
        World forwards, backwards;
        AddClutter(forwards, seed);
        AddClutter(backwards, seed, true);
        // Compares all 1500 places with no tolerance. Both worlds get the same seed, for the
        // clutter and for the walk.
        EXPECT_EQ(Roam(forwards, seed, 1500), Roam(backwards, seed, 1500)) << "seed " << seed;
    }
}

TEST(Character, StaysOutOfMeshes)
{
    const std::shared_ptr<const CollisionMesh> cube = CubeMesh();
    for (uint64_t seed = 1; seed <= 5; ++seed)
    {
        World world;
        AddClutter(world, seed, false, cube);
        // Roam has already checked the depth at each step. This also catches a body that got
        // through the floor or the outer walls and is clear of everything there.
        for (const Vec3& place : Roam(world, seed, 1500))
            EXPECT_TRUE(std::abs(place.x) < 29.2f && std::abs(place.z) < 29.2f && place.y > -0.002f) << "seed " << seed;
    }
}

TEST(Character, AllocatesNothingInSteadyPlay)
{
    World world;
    AddClutter(world, 3, false, CubeMesh());
    Object& platform = AddBox(world, {0.0f, 0.1f, 0.0f}, {6.0f, 0.2f, 6.0f});
    Walker walker(world, {0.0f, 3.0f, 0.0f});
    // Kept outside the lambda, so the room it gains in the first run is there for the second.
    std::vector<RayHit> hits;
    const auto play = [&](int steps)
    {
        for (int i = 0; i < steps; ++i)
        {
            // Rises by 1 cm per step and drops back after 30, so the body meets a moving platform
            // in both runs.
            platform.SetLocalPosition({0.0f, 0.1f + 0.01f * (i % 30), 0.0f});
            walker.Walk(HeadingVector(i * 3.0f) * 6.0f);
            Physics::In(world).RayAll(walker.At() + Up, HeadingVector(i * 5.0f), 30.0f, Layers::All, hits);
            Physics::In(world).SweepSphere(walker.At() + Up * 1.6f, 0.25f, HeadingVector(i * 7.0f), 5.5f, Layers::All);
        }
    };
    // Lets buffers grow to the size they need. The measured run starts again at i = 0 and so
    // repeats the same motions and headings.
    play(3000);
    // The count covers the whole program, so nothing else that allocates may stand between here
    // and the check.
    const int before = AllocationCount();
    play(600);
    EXPECT_EQ(AllocationCount(), before);
}
