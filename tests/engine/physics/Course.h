#pragma once

#include <algorithm>
#include <numeric>

#include "base/Random.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Physics.h"

// Worlds to walk in, for tests and benchmarks.
namespace Zuvo
{

inline Object& AddBox(World& world, const Vec3& center, const Vec3& size, const Quat& rotation = NoRotation,
                      const char* layer = "World")
{
    Object& object = world.Create("Box");
    object.SetLayer(Layers::Find(layer));
    object.SetLocalPose(center, rotation);
    object.Add<BoxCollider>(size);
    return object;
}

inline Object& AddGround(World& world, float half = 100.0f)
{
    return AddBox(world, {0.0f, -0.5f, 0.0f}, {2.0f * half, 1.0f, 2.0f * half});
}

/// A ramp of stairs: it rises 2.34 m on 3 m, from x = 2 to 5, onto a landing.
inline void AddStairRamp(World& world)
{
    const float angle = std::atan2(2.34f, 3.0f);
    const Vec3 below = Vec3(std::sin(angle), -std::cos(angle), 0.0f) * 0.1f;
    AddBox(world, Vec3(3.5f, 1.17f, 0.0f) + below, {std::hypot(3.0f, 2.34f), 0.2f, 2.0f}, AngleAxis(angle * RadToDeg, Forward));
    AddBox(world, {7.0f, 2.24f, 0.0f}, {4.0f, 0.2f, 2.0f});
}

/// A cube of side 1 as a mesh.
inline std::shared_ptr<const CollisionMesh> CubeMesh()
{
    World world;
    std::vector<Vec3> corners;
    AddBox(world, Zero, One).Get<BoxCollider>()->Triangulate(corners);
    std::vector<uint32_t> indices(corners.size());
    std::iota(indices.begin(), indices.end(), 0u);
    return std::make_shared<CollisionMesh>(corners, indices);
}

/// A ball of diameter 1 as a mesh: scaled unevenly, it makes rocks and hills.
inline std::shared_ptr<const CollisionMesh> BallMesh()
{
    constexpr uint32_t Rings = 16, Around = 24;
    std::vector<Vec3> positions;
    std::vector<uint32_t> indices;
    for (uint32_t ring = 0; ring <= Rings; ++ring)
        for (uint32_t i = 0; i <= Around; ++i)
        {
            const float down = Pi * static_cast<float>(ring) / Rings, turn = 2.0f * Pi * static_cast<float>(i) / Around;
            positions.push_back(Vec3(std::sin(down) * std::cos(turn), std::cos(down), std::sin(down) * std::sin(turn)) * 0.5f);
            const uint32_t at = ring * (Around + 1) + i, below = at + Around + 1;
            if (ring < Rings && i < Around)
                indices.insert(indices.end(), {at, at + 1, below + 1, at, below + 1, below});
        }
    return std::make_shared<CollisionMesh>(positions, indices);
}

/// Adds a hill of 40 × 30 m, 2.5 m high in the middle.
inline void AddHill(Object& hill)
{
    hill.SetLocalPosition({0.0f, -2.5f, 0.0f});
    hill.SetLocalScale({40.0f, 10.0f, 30.0f});
    hill.Add<MeshCollider>(BallMesh());
}

/// A yard of 60 m between walls, full of things of all shapes at all angles; always the same for a seed, made in the given
/// order.
inline void AddClutter(World& world, uint64_t seed, bool backwards = false, const std::shared_ptr<const CollisionMesh>& boxes = {})
{
    constexpr int Things = 250;
    const auto addThing = [&](int index)
    {
        Random chance(seed * 1000 + static_cast<uint64_t>(index));
        const Vec3 place(chance.Range(-28.0f, 28.0f), chance.Range(-0.5f, 2.5f), chance.Range(-28.0f, 28.0f));
        const int kind = chance.Below(5);
        const Quat turned = kind == 0 ? NoRotation : kind == 1 ? AngleAxis(chance.Range(0.0f, 360.0f), Up) : chance.Rotation();
        Object& thing = world.Create("Thing");
        thing.SetLocalPose(place, turned);
        if (kind == 3)
            thing.Add<CapsuleCollider>(chance.Range(0.1f, 1.0f), chance.Range(1.0f, 5.0f));
        else if (kind == 4)
            thing.Add<SphereCollider>(chance.Range(0.2f, 2.0f));
        else
        {
            thing.SetLocalScale({chance.Range(0.1f, 5.0f), chance.Range(0.1f, 2.0f), chance.Range(0.1f, 5.0f)});
            if (boxes)
                thing.Add<MeshCollider>(boxes);
            else
                thing.Add<BoxCollider>();
        }
    };
    AddGround(world, 30.0f);
    for (const float side : {-30.0f, 30.0f})
    {
        AddBox(world, {side, 5.0f, 0.0f}, {1.0f, 20.0f, 60.0f});
        AddBox(world, {0.0f, 5.0f, side}, {60.0f, 20.0f, 1.0f});
    }
    for (int i = 0; i < Things; ++i)
        addThing(backwards ? Things - 1 - i : i);
}

/// Moves a body as players are moved: steps of 1/30 s, pressed to the ground at 2 m/s while standing.
struct Walker
{
    static constexpr float Step = 1.0f / 30.0f;

    Walker(World& world, const Vec3& feet, float gravity = -20.0f) : Body(world.Create("Player")), Gravity(gravity)
    {
        Body.SetLayer(Layers::Find("Player"));
        Body.SetLocalPosition(feet);
        Controller = &Body.Add<CharacterController>();
    }

    void Walk(const Vec3& velocity, int steps = 1)
    {
        for (int i = 0; i < steps; ++i)
        {
            if (Controller->IsGrounded() && Fall < 0.0f)
                Fall = -2.0f;
            Fall = std::max(Fall + Gravity * Step, -60.0f);
            Controller->Move((velocity + Up * Fall) * Step);
            if (Controller->IsGrounded() && Fall < 0.0f)
                Fall = -2.0f;
        }
    }
    void Jump(float speed) { Fall = speed; }
    Vec3 At() const { return Body.Position(); }

    Object& Body;
    CharacterController* Controller;
    float Gravity;
    float Fall = 0.0f;    ///< Vertical speed, upwards.
};

}
