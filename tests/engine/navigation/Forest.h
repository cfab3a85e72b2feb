#pragma once

#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/physics/Course.h"

namespace Zuvo
{

/// Level ground between walls, with trees all around a clearing.
struct Forest
{
    explicit Forest(float half, int trees = 0)
        : Root(Ground.Create("Forest")), Mesh((Root.SetLayer(Layers::Find("World")), Root.Add<NavigationMesh>()))
    {
        AddBox({0.0f, -0.5f, 0.0f}, {2.0f * half + 4.0f, 1.0f, 2.0f * half + 4.0f});
        for (const float side : {-half, half})
        {
            AddBox({side, 5.0f, 0.0f}, {1.0f, 10.0f, 2.0f * half});
            AddBox({0.0f, 5.0f, side}, {2.0f * half, 10.0f, 1.0f});
        }
        Random chance(11);
        for (int i = 0; i < trees; ++i)
        {
            const Vec3 place(chance.Range(-half, half), 0.0f, chance.Range(-half, half));
            const float scale = chance.Range(0.8f, 1.4f);
            if (std::hypot(place.x, place.z) > 15.0f)
            {
                Object& tree = Root.AddChild("Pine");
                tree.SetLocalPosition(place);
                tree.Add<CapsuleCollider>(0.35f * scale, 5.0f * scale, Vec3(0.0f, 2.5f * scale, 0.0f));
            }
        }
    }

    Object& AddBox(const Vec3& center, const Vec3& size, const Quat& rotation = NoRotation, const char* layer = "World")
    {
        Object& box = Root.AddChild("Box");
        box.SetLayer(Layers::Find(layer));
        box.SetLocalPose(center, rotation);
        box.Add<BoxCollider>(size);
        return box;
    }
    void Bake() { Mesh.Bake(Layers::Only(Layers::Find("World"))); }

    /// Walls around a room of 3 m with a door of 1.8 m toward its own −z.
    Object& AddHut(const Vec3& center, float heading)
    {
        Object& hut = Root.AddChild("Hut");
        hut.SetLocalPose(center, AngleAxis(heading, Up));
        const auto wall = [&](const Vec3& place, const Vec3& size)
        {
            Object& part = hut.AddChild("Wall");
            part.SetLocalPosition(place);
            part.Add<BoxCollider>(size);
        };
        wall({0.0f, 1.5f, 1.7f}, {3.6f, 3.0f, 0.2f});
        for (const float side : {-1.0f, 1.0f})
        {
            wall({1.7f * side, 1.5f, 0.0f}, {0.2f, 3.0f, 3.4f});
            wall({1.35f * side, 1.5f, -1.7f}, {0.9f, 3.0f, 0.2f});
        }
        return hut;
    }

    NavigationAgent& AddAgent(const Vec3& place)
    {
        Object& object = Ground.Create("Wolf");
        object.SetLayer(Layers::Find("Zombie"));
        object.SetLocalPosition(place);
        NavigationAgent& agent = object.Add<NavigationAgent>();
        agent.Radius = 0.35f;
        agent.AngularSpeed = 300.0f;
        agent.Acceleration = 14.0f;
        agent.StoppingDistance = 0.3f;
        return agent;
    }

    World Ground;
    Object& Root;
    NavigationMesh& Mesh;
};

}
