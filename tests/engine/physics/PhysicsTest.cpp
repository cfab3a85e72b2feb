/*
 * Builds small worlds in code and checks what rays and sphere sweeps report about them: where
 * surfaces lie, how soon a change shows, and which layers and triggers count. Several tests
 * measure through Reach, whose ray starts at x = −10, so a surface at x reads as x + 10 and a miss
 * as −1. Worlds are local to a test or to one case, so nothing carries over.
 */
#include <gtest/gtest.h>

#include "engine/physics/Course.h"

using namespace Zuvo;

namespace
{

// Player and Zombie are left out, so queries with this mask pass through characters. Find gives 0
// for a name it does not know, so a misspelt layer would quietly add nothing here.
const LayerMask Solid = Layers::Only(0) | Layers::Only(Layers::Find("World")) | Layers::Only(Layers::Find("Barricade"));

/// How far a ray along +x gets at that height, or −1.
float Reach(World& world, float height = 0.0f, LayerMask mask = Layers::All)
{
    const std::optional<RayHit> hit = Physics::In(world).Ray({-10.0f, height, 0.0f}, Right, 100.0f, mask);
    return hit ? hit->Distance : -1.0f;
}

}

TEST(Layers, AreFoundByName)
{
    EXPECT_EQ(Layers::Find("Default"), 0);
    EXPECT_EQ(Layers::Find("Wrold"), 0);
    EXPECT_NE(Layers::Find("World"), Layers::Find("Player"));
    EXPECT_NE(Layers::Find("Zombie"), 0);
}

TEST(Physics, HitsEveryShapeWhereItsSurfaceIs)
{
    struct Case
    {
        const char* What;
        std::function<void(Object&)> Make;
        float Height, Distance;
    };
    const std::shared_ptr<const CollisionMesh> cube = CubeMesh();
    // Height is where Reach shoots, Distance what it must return. The capsule of radius 0.5 and
    // height 4 has straight sides up to y = 1.5; at 1.9 the ray is 0.4 above the cap's centre and
    // meets it √(0.25 − 0.16) = 0.3 before the axis, hence 9.7.
    const Case cases[] = {
        {"box", [](Object& o) { o.Add<BoxCollider>(Vec3(2.0f, 4.0f, 2.0f)); }, 1.9f, 9.0f},
        {"over the box", [](Object& o) { o.Add<BoxCollider>(Vec3(2.0f, 4.0f, 2.0f)); }, 2.1f, -1.0f},
        {"box with a centre", [](Object& o) { o.Add<BoxCollider>(One, Vec3(3.0f, 0.0f, 0.0f)); }, 0.0f, 12.5f},
        {"box turned by 45°",
         [](Object& o)
         {
             o.SetLocalRotation(AngleAxis(45.0f, Up));
             o.Add<BoxCollider>(Vec3(2.0f));
         },
         0.0f, 10.0f - std::numbers::sqrt2_v<float>},
        {"capsule", [](Object& o) { o.Add<CapsuleCollider>(0.5f, 4.0f); }, 1.4f, 9.5f},
        {"cap of a capsule", [](Object& o) { o.Add<CapsuleCollider>(0.5f, 4.0f); }, 1.9f, 9.7f},
        {"over the capsule", [](Object& o) { o.Add<CapsuleCollider>(0.5f, 4.0f); }, 2.01f, -1.0f},
        {"capsule no lower than wide", [](Object& o) { o.Add<CapsuleCollider>(1.0f, 0.5f); }, 0.0f, 9.0f},
        {"capsule scaled unevenly",
         [](Object& o)
         {
             // The wider of the x and z scales counts for the radius: 0.5 × 2 = 1. The height
             // becomes 2 × 3 = 6, so the straight side ends at y = 3 − 1 = 2, just above the ray.
             o.SetLocalScale({2.0f, 3.0f, 1.0f});
             o.Add<CapsuleCollider>(0.5f, 2.0f);
         },
         1.9f, 9.0f},
        {"sphere", [](Object& o) { o.Add<SphereCollider>(2.0f); }, 0.0f, 8.0f},
        {"sphere scaled unevenly",
         [](Object& o)
         {
             // A sphere stays round and takes the largest scale: its surface is expected 1.5
             // before the centre although x, the ray's axis, is not scaled.
             o.SetLocalScale({1.0f, 1.0f, 3.0f});
             o.Add<SphereCollider>();
         },
         0.0f, 8.5f},
        {"mesh scaled unevenly",
         [&](Object& o)
         {
             o.SetLocalScale({3.0f, 1.0f, 1.0f});
             o.Add<MeshCollider>(cube);
         },
         0.0f, 8.5f},
        {"mirrored mesh",
         [&](Object& o)
         {
             // A negative scale reverses the winding of the triangles; the front must still be hit
             // at the same place.
             o.SetLocalScale({-3.0f, 1.0f, 1.0f});
             o.Add<MeshCollider>(cube);
         },
         0.0f, 8.5f},
        {"empty mesh",
         [](Object& o) { o.Add<MeshCollider>(std::make_shared<CollisionMesh>(std::span<Vec3>(), std::span<uint32_t>())); }, 0.0f,
         -1.0f},
    };
    for (const Case& c : cases)
    {
        World world;
        Object& parent = world.Create("Parent");
        Object& object = parent.AddChild("Thing");
        c.Make(object);
        EXPECT_NEAR(Reach(world, c.Height), c.Distance, 0.001f) << c.What;
        // Only the parent moves, so the collider has to follow through the hierarchy. Hits get 1 m
        // farther, misses stay misses.
        parent.SetPosition({1.0f, 0.0f, 0.0f});
        EXPECT_NEAR(Reach(world, c.Height), c.Distance < 0.0f ? -1.0f : c.Distance + 1.0f, 0.001f) << c.What << ", moved";
    }
}

TEST(Physics, KnowsEveryChangeInTheSameFrame)
{
    World world;
    Object& holder = world.Create("Holder");
    Object& object = holder.AddChild("Door");
    EXPECT_EQ(Reach(world), -1.0f);
    BoxCollider& box = object.Add<BoxCollider>(Vec3(2.0f));
    EXPECT_NEAR(Reach(world), 9.0f, 1e-4f);
    box.Set(Vec3(4.0f));
    EXPECT_NEAR(Reach(world), 8.0f, 1e-4f);
    holder.SetLocalPosition(Right);
    EXPECT_NEAR(Reach(world), 9.0f, 1e-4f);
    EXPECT_NEAR(box.WorldBounds().Min.x, -1.0f, 1e-4f);
    box.SetEnabled(false);
    EXPECT_EQ(Reach(world), -1.0f);
    box.SetEnabled(true);
    holder.SetActive(false);
    EXPECT_EQ(Reach(world), -1.0f);
    EXPECT_FALSE(box.Ray({-10.0f, 0.0f, 0.0f}, Right, 100.0f));
    holder.SetActive(true);
    EXPECT_NEAR(Reach(world), 9.0f, 1e-4f);
    object.SetLayer(Layers::Find("Zombie"));
    EXPECT_EQ(Reach(world, 0.0f, Solid), -1.0f);
    // Disabled first, so that destroying has to cope with a collider that already takes no part in
    // queries.
    box.SetEnabled(false);
    object.DestroyNow();
    EXPECT_EQ(Reach(world), -1.0f);

    MeshCollider& mesh = world.Create("Chunk").Add<MeshCollider>();
    EXPECT_EQ(Reach(world), -1.0f);
    mesh.SetMesh(CubeMesh());
    EXPECT_NEAR(Reach(world), 9.5f, 1e-4f);
    mesh.SetMesh(nullptr);
    EXPECT_EQ(Reach(world), -1.0f);
}

TEST(Physics, AnswersTheQueriesOfGames)
{
    World world;
    Physics& physics = Physics::In(world);
    Object& wall = AddBox(world, {5.0f, 1.0f, 0.0f}, {1.0f, 2.0f, 4.0f});
    Object& fighter = world.Create("Fighter");
    fighter.SetLayer(Layers::Find("Player"));
    fighter.SetLocalPosition({3.0f, 0.0f, 0.0f});
    fighter.Add<CharacterController>();
    Object& barricade = AddBox(world, {8.0f, 1.0f, 0.0f}, {1.0f, 2.0f, 4.0f}, NoRotation, "Barricade");
    // Along x now stand the fighter at 3, the wall from 4.5 to 5.5 and this trigger from 7.5 to
    // 8.5, which queries skip unless told otherwise.
    barricade.Get<BoxCollider>()->IsTrigger = true;
    const Vec3 eye{0.0f, 1.4f, 0.0f};

    EXPECT_EQ(&physics.Ray(eye, Right, 20.0f, Layers::All)->Target->Owner(), &fighter);
    EXPECT_EQ(&physics.Ray(eye, Right * 3.0f, 20.0f, Solid)->Target->Owner(), &wall);
    EXPECT_FALSE(physics.Ray(eye, Right, 4.4f, Solid));
    EXPECT_FALSE(physics.Ray(eye, Zero, 20.0f, Layers::All));
    EXPECT_FALSE(physics.Ray({5.0f, 1.0f, 0.0f}, Right, 2.0f, Layers::All)) << "starts inside the wall";
    EXPECT_TRUE(physics.IsBlocked(eye, {6.0f, 1.5f, 0.0f}, Solid));
    // The wall's top is at y = 2. This line rises from 1.4 to 2.5 and is at about 2.2 when it
    // reaches the wall at x = 4.5, so it passes over.
    EXPECT_FALSE(physics.IsBlocked(eye, {6.0f, 2.5f, 0.0f}, Solid));
    EXPECT_FALSE(physics.IsBlocked({6.0f, 1.5f, 0.0f}, {10.0f, 1.5f, 0.0f}, Solid)) << "triggers are ignored";
    EXPECT_TRUE(physics.IsBlocked({6.0f, 1.5f, 0.0f}, {10.0f, 1.5f, 0.0f}, Solid, Triggers::Include));

    std::vector<RayHit> hits;
    physics.RayAll(eye, Right, 20.0f, Layers::All, hits);
    // The checks below need the nearest hit first, and RayAll is not relied on for any order.
    std::sort(hits.begin(), hits.end(), [](const RayHit& a, const RayHit& b) { return a.Distance < b.Distance; });
    ASSERT_EQ(hits.size(), 2u);
    EXPECT_NEAR(hits[0].Distance, 2.65f, 0.001f);
    EXPECT_NEAR(hits[1].Point.x, 4.5f, 0.001f);
    EXPECT_NEAR(wall.Get<Collider>()->Ray(eye, Right, 20.0f)->Distance, 4.5f, 0.001f);
}

TEST(Physics, SweepsSpheresAlongWalls)
{
    World world;
    Physics& physics = Physics::In(world);
    AddBox(world, {5.0f, 0.0f, 0.0f}, {1.0f, 10.0f, 4.0f});
    struct Case
    {
        Vec3 From, Direction;
        float Distance;    // or −1
    };
    // The wall's face is at x = 4.5, so a ball of radius 0.25 stops at 4.25. At z = 2.2 its centre
    // is 0.2 past the wall's end at z = 2, and it touches the edge √(0.0625 − 0.04) = 0.15 before
    // the face: 4.35. At 2.26 it is 0.26 past and misses.
    for (const Case& c : std::initializer_list<Case>{{Zero, Right, 4.25f},
                                                     {Zero, -Right, -1.0f},
                                                     {{0.0f, 0.0f, 2.2f}, Right, 4.35f},      // touches with its side
                                                     {{0.0f, 0.0f, 2.26f}, Right, -1.0f},
                                                     {{4.25f, 0.0f, 0.0f}, Forward, -1.0f},    // along the wall it touches
                                                     {{4.5f, 0.0f, 0.0f}, Right, -1.0f}})      // starts inside
    {
        const std::optional<RayHit> hit = physics.SweepSphere(c.From, 0.25f, c.Direction, 5.5f, Solid);
        EXPECT_NEAR(hit ? hit->Distance : -1.0f, c.Distance, 0.001f) << c.From.x << " " << c.From.z;
    }
}
