/*
 * Describes plants as small groups of pieces and hands them to a scenery with foot, heading and
 * size. The pine is fixed, while the undergrowth draws its size, heading and kind from the
 * caller's random numbers. Its stone is a single piece, so heading and size are worked into the
 * piece itself.
 */
#include "platform/scenery/Plants.h"

#include <iterator>

namespace Zuvo::Platform
{

void Plants::AddPine(Scenery& scenery, const Vec3& foot, float size, float heading)
{
    // A cone has ten sides of 36 degrees, so a turn of 18 sets the edges of one layer over the
    // flats of the next. At size 1 the top cone ends at 2.9 + 3.2 = 6.1.
    constexpr uint32_t Bark = 0x3B2C24, Needles = 0x1C3530, Tips = 0x24443A;
    static constexpr Piece Pieces[] = {{Shape::Cylinder, Bark, {0, 1, 0}, {0.4f, 1, 0.4f}},
                                       {Shape::Cone, Needles, {0, 1.0f, 0}, {3.4f, 2.4f, 3.4f}, {0, 18, 0}},
                                       {Shape::Cone, Needles, {0, 1.3f, 0}, {3, 4.5f, 3}},
                                       {Shape::Cone, Tips, {0, 2.9f, 0}, {2.1f, 3.2f, 2.1f}, {0, 18, 0}}};
    scenery.Add(Pieces, foot, heading, size);
}

void Plants::AddUndergrowth(Scenery& scenery, const Vec3& foot, Random& random)
{
    constexpr uint32_t Leaf = 0x2F5240, Stem = 0xE9DFC8;
    constexpr uint32_t Petals[] = {0xE57F9A, 0xF2C14E, 0xB9C6F2, 0xF3EEE2};
    // Drawn before the kind, whatever grows here; another order would change all that follows from
    // the same seed.
    const float heading = random.Range(0.0f, 360.0f), size = random.Range(0.8f, 1.3f);
    // Out of ten: five grass tufts, three flowers, one mushroom group, one stone.
    const int kind = random.Below(10);
    if (kind < 5)
    {
        const Piece tuft[] = {{Shape::Cone, Leaf, {0, 0, 0}, {0.1f, 0.34f, 0.1f}, {8, 0, 6}},
                              {Shape::Cone, Leaf, {0.1f, 0, 0.05f}, {0.1f, 0.26f, 0.1f}, {-6, 0, -14}},
                              {Shape::Cone, Leaf, {-0.07f, 0, 0.09f}, {0.09f, 0.22f, 0.09f}, {14, 0, 12}}};
        scenery.Add(tuft, foot, heading, size);
    }
    else if (kind < 8)
    {
        const uint32_t petal = Petals[random.Below(std::size(Petals))];
        const Piece flowers[] = {{Shape::Cone, Leaf, {0, 0, 0}, {0.05f, 0.3f, 0.05f}, {6, 0, 0}},
                                 {Shape::Cube, petal, {0, 0.3f, 0.03f}, Vec3(0.1f), {45, 20, 45}},
                                 {Shape::Cone, Leaf, {0.16f, 0, 0.1f}, {0.05f, 0.22f, 0.05f}, {-8, 0, -6}},
                                 {Shape::Cube, petal, {0.18f, 0.22f, 0.07f}, Vec3(0.08f), {45, 60, 45}}};
        scenery.Add(flowers, foot, heading, size);
    }
    else if (kind == 8)
    {
        // A cylinder is 2 high, so its y scale is half its height: the stem spans 0 to 0.18, and
        // the cap starts inside it at 0.15.
        const Piece mushrooms[] = {{Shape::Cylinder, Stem, {0, 0.09f, 0}, {0.08f, 0.09f, 0.08f}},
                                   {Shape::Cone, 0xD9604C, {0, 0.15f, 0}, {0.3f, 0.16f, 0.3f}},
                                   {Shape::Cylinder, Stem, {0.2f, 0.06f, 0.06f}, {0.06f, 0.06f, 0.06f}},
                                   {Shape::Cone, 0xD9604C, {0.2f, 0.1f, 0.06f}, {0.2f, 0.11f, 0.2f}}};
        scenery.Add(mushrooms, foot, heading, size);
    }
    else
        scenery.Add(Piece{Shape::Ball, 0x5A5466, foot + Up * 0.06f, Vec3(0.5f, 0.32f, 0.42f) * size, {0, heading, 0}});
}

}
