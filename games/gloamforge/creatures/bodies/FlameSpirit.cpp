/*
 * Plans a floating head with four rods around it and four below, and returns it unfinished. The
 * head and both rings have bones of their own under the body, which has no box itself, so each can
 * turn alone while the body moves them all.
 */
#include "games/gloamforge/creatures/bodies/BodyPlans.h"

namespace Zuvo::Games::Gloamforge::BodyPlans
{

/// A cracked head between two rings of burning rods.
Rig FlameSpirit()
{
    using enum CreatureSkin::Tile;
    Rig rig("FlameSpirit", CreatureSkin::Grid, 1.2f, 0.8f);
    const int root = rig.AddBone("Root", -1, {0, 0, 0});
    const int body = rig.AddBone("Body", root, {0, 12, 0});
    const int head = rig.AddBone("Head", body, {0, 12, 0});
    // Halfway up its rods, which span 10 to 20; the lower ring's 3.8 is the middle of 0 to 7.6.
    const int ringA = rig.AddBone("RingA", body, {0, 15, 0});
    const int ringB = rig.AddBone("RingB", body, {0, 3.8, 0});
    rig.Cube(head, {-4, 8, -4}, {4, 16, 4}, SpiritCore, SpiritFace);
    rig.Cube(head, {-2.4, 5.8, -2.4}, {2.4, 8, 2.4}, SpiritCore);
    rig.Glowing(head, {0.8, 12.2, 4}, {2.8, 13.2, 4.25}, Ember);
    rig.Glowing(head, {-2.8, 12.2, 4}, {-0.8, 13.2, 4.25}, Ember);
    rig.Glowing(head, {-1.8, 9.4, 4}, {1.4, 10, 4.2}, SpiritCrack);
    rig.Glowing(head, {0.9, 10, 4}, {1.5, 11.4, 4.2}, SpiritCrack);
    // Cracks are slabs 0.2 thick laid on the faces of the head, which end at 4 and −4 and, on top,
    // at 16.
    rig.Glowing(head, {4, 9, -1.5}, {4.2, 14.5, -0.8}, SpiritCrack);
    rig.Glowing(head, {4, 11, -0.8}, {4.2, 11.7, 2.4}, SpiritCrack);
    rig.Glowing(head, {-4.2, 10, 0.6}, {-4, 15, 1.3}, SpiritCrack);
    rig.Glowing(head, {-4.2, 13.5, -2.6}, {-4, 14.2, 0.6}, SpiritCrack);
    rig.Glowing(head, {-1.8, 16, -2.2}, {2.2, 16.2, -1.5}, SpiritCrack);
    rig.Glowing(head, {1.5, 16, -1.5}, {2.2, 16.2, 2.5}, SpiritCrack);
    rig.Glowing(head, {-3, 14.4, -4.2}, {1, 15, -4}, SpiritCrack);
    for (int i = 0; i < 4; ++i)
    {
        // The upper rods stand at 0, 90, 180 and 270 degrees, the lower ones 45 further on and
        // closer in, below the gaps.
        const Vec3 upper = HeadingVector(90.0f * static_cast<float>(i)) * 6.4f, lower = HeadingVector(90.0f * static_cast<float>(i) + 45.0f) * 4.6f;
        rig.Glowing(ringA, upper + Vec3(-0.8, 10, -0.8), upper + Vec3(0.8, 20, 0.8), Rod);
        rig.Glowing(ringB, lower + Vec3(-0.7, 0, -0.7), lower + Vec3(0.7, 7.6, 0.7), Rod);
    }
    return rig;
}

}
