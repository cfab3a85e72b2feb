/*
 * Bakes small meshes out of boxes around a single bone, each on the first call that needs it, and
 * keeps them in function statics, so later calls return the same mesh. Thing is a Rig whose Block
 * and Cross return itself, which lets a whole shape be written as one chain ending in Baked.
 */
#include "games/gloamforge/creatures/ThrownMeshes.h"

#include "games/gloamforge/creatures/Rig.h"
#include "games/gloamforge/creatures/skins/CreatureSkin.h"

namespace Zuvo::Games::Gloamforge::ThrownMeshes
{

using namespace CreatureSkin;

namespace
{

class Thing : public Rig
{
public:
    // The bone has to exist before the first Block, which puts its box on bone 0.
    explicit Thing(const char* name) : Rig(name, Grid) { AddBone(name, -1, Zero); }

    Thing& Block(const Vec3& a, const Vec3& b, int tile, int front = NoTile)
    {
        Cube(0, a, b, tile, front);
        return *this;
    }
    /// Longer along one axis than along the others, three times: a rounder ball the more of them there are.
    Thing& Cross(float length, float width, int tile, int front = NoTile)
    {
        // A length of 5.2 and a width of 3 give three bars of 10.4 by 6 by 6. The front tile goes
        // to the bar along z, whose end reaches furthest forward.
        for (int axis = 0; axis < 3; ++axis)
        {
            Vec3 half(width);
            half[axis] = length;
            Block(-half, half, tile, axis == 2 ? front : NoTile);
        }
        return *this;
    }
    // The Thing is a temporary that dies with the chain; the returned pointer keeps the mesh
    // alive.
    std::shared_ptr<Zuvo::Mesh> Baked()
    {
        Finish(false);
        return Mesh;
    }
};

// The origin is just behind the tip, and the shaft trails 12 back. flatEnd is where the level
// feather stops; the upright one stops at −9.
std::shared_ptr<Mesh> MakeArrow(const char* name, int tip, int shaft, int feather, float flatEnd)
{
    return Thing(name)
        .Block({-0.25, -0.25, -0.2}, {0.25, 0.25, 0.3}, tip)
        .Block({-0.45, -0.45, -1.4}, {0.45, 0.45, -0.2}, tip)
        .Block({-0.22, -0.22, -12}, {0.22, 0.22, -1.4}, shaft)
        .Block({-0.06, -0.9, -11.8}, {0.06, 0.9, -9}, feather)
        .Block({-0.9, -0.06, -11.8}, {0.9, 0.06, flatEnd}, feather)
        .Baked();
}

}

const std::shared_ptr<Mesh>& ArrowMesh(bool byPlayer)
{
    // The first call bakes both arrows, whichever is asked for.
    static const std::shared_ptr<Mesh> player = MakeArrow("Arrow", Iron, Shaft, Feather, -9.0f);
    static const std::shared_ptr<Mesh> bone = MakeArrow("Bone arrow", BoneDark, Bone, DarkFeather, -10.0f);
    return byPlayer ? player : bone;
}

const std::shared_ptr<Mesh>& FireballMesh()
{
    // The core's bars reach 5.6 and the fire's 5.2, so 0.4 of core shows at each of the six ends.
    static const std::shared_ptr<Mesh> mesh =
        Thing("Fireball").Block(Vec3(-4.2f), Vec3(4.2f), Fire).Cross(5.2f, 3.0f, Fire).Cross(5.6f, 1.6f, FireCore).Baked();
    return mesh;
}

const std::shared_ptr<Mesh>& FireBoltMesh()
{
    static const std::shared_ptr<Mesh> mesh = Thing("Fire bolt")
        .Block({-0.9, -0.9, -1.6}, {0.9, 0.9, 0.2}, FireCore)
        .Block({-1.3, -1.3, -1.1}, {1.3, 1.3, -0.3}, Fire)
        .Block({-0.7, -0.7, -6.5}, {0.7, 0.7, -1.5}, Fire)
        .Block({-0.4, -0.4, -9}, {0.4, 0.4, -6.4}, Fire)
        .Baked();
    return mesh;
}

const std::shared_ptr<Mesh>& OrbMesh()
{
    static const std::shared_ptr<Mesh> mesh =
        Thing("Orb").Block(Vec3(-2.2f), Vec3(2.2f), Orb).Cross(2.8f, 1.5f, Orb).Cross(3.1f, 0.8f, OrbCore).Baked();
    return mesh;
}

const std::shared_ptr<Mesh>& EyeMesh()
{
    // The eye is painted on the block at 1.7 and again, smaller, on the bar's end at 2.1.
    static const std::shared_ptr<Mesh> mesh =
        Thing("Watcher's eye").Block(Vec3(-1.7f), Vec3(1.7f), WatcherEye, WatcherEye).Cross(2.1f, 1.1f, WatcherEye, WatcherEye).Baked();
    return mesh;
}

}
