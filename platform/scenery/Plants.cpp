#include "platform/scenery/Plants.h"

#include <iterator>

namespace Zuvo::Platform
{

void Plants::AddPine(Scenery& scenery, const Vec3& foot, float size, float heading)
{
    constexpr uint32_t bark = 0x3B2C24, needles = 0x1C3530, tips = 0x24443A;
    static constexpr Piece pieces[] = {{Shape::Cylinder, bark, {0, 1, 0}, {0.4f, 1, 0.4f}},
                                       {Shape::Cone, needles, {0, 1.0f, 0}, {3.4f, 2.4f, 3.4f}, {0, 18, 0}},
                                       {Shape::Cone, needles, {0, 1.3f, 0}, {3, 4.5f, 3}},
                                       {Shape::Cone, tips, {0, 2.9f, 0}, {2.1f, 3.2f, 2.1f}, {0, 18, 0}}};
    scenery.Add(pieces, foot, heading, size);
}

void Plants::AddUndergrowth(Scenery& scenery, const Vec3& foot, Random& random)
{
    constexpr uint32_t leaf = 0x2F5240, stem = 0xE9DFC8;
    constexpr uint32_t petals[] = {0xE57F9A, 0xF2C14E, 0xB9C6F2, 0xF3EEE2};
    const float heading = random.Range(0.0f, 360.0f), size = random.Range(0.8f, 1.3f);
    const int kind = random.Below(10);
    if (kind < 5)
    {
        const Piece tuft[] = {{Shape::Cone, leaf, {0, 0, 0}, {0.1f, 0.34f, 0.1f}, {8, 0, 6}},
                              {Shape::Cone, leaf, {0.1f, 0, 0.05f}, {0.1f, 0.26f, 0.1f}, {-6, 0, -14}},
                              {Shape::Cone, leaf, {-0.07f, 0, 0.09f}, {0.09f, 0.22f, 0.09f}, {14, 0, 12}}};
        scenery.Add(tuft, foot, heading, size);
    }
    else if (kind < 8)
    {
        const uint32_t petal = petals[random.Below(std::size(petals))];
        const Piece flowers[] = {{Shape::Cone, leaf, {0, 0, 0}, {0.05f, 0.3f, 0.05f}, {6, 0, 0}},
                                 {Shape::Cube, petal, {0, 0.3f, 0.03f}, Vec3(0.1f), {45, 20, 45}},
                                 {Shape::Cone, leaf, {0.16f, 0, 0.1f}, {0.05f, 0.22f, 0.05f}, {-8, 0, -6}},
                                 {Shape::Cube, petal, {0.18f, 0.22f, 0.07f}, Vec3(0.08f), {45, 60, 45}}};
        scenery.Add(flowers, foot, heading, size);
    }
    else if (kind == 8)
    {
        const Piece mushrooms[] = {{Shape::Cylinder, stem, {0, 0.09f, 0}, {0.08f, 0.09f, 0.08f}},
                                   {Shape::Cone, 0xD9604C, {0, 0.15f, 0}, {0.3f, 0.16f, 0.3f}},
                                   {Shape::Cylinder, stem, {0.2f, 0.06f, 0.06f}, {0.06f, 0.06f, 0.06f}},
                                   {Shape::Cone, 0xD9604C, {0.2f, 0.1f, 0.06f}, {0.2f, 0.11f, 0.2f}}};
        scenery.Add(mushrooms, foot, heading, size);
    }
    else
        scenery.Add(Piece{Shape::Ball, 0x5A5466, foot + Up * 0.06f, Vec3(0.5f, 0.32f, 0.42f) * size, {0, heading, 0}});
}

}
