/*
 * Builds a huge head with eyes and mouth on bones of their own and nine two-part tendrils below.
 * The fire's bone is a child of the mouth's, so it follows the mouth. Each tendril's place and
 * length come from its number alone.
 */
#include <fmt/format.h>

#include "games/gloamforge/creatures/bodies/BodyPlans.h"

namespace Zuvo::Games::Gloamforge::BodyPlans
{

/// A weeping head as large as a house, with tendrils below.
Rig Wailer()
{
    using enum CreatureSkin::Tile;
    Rig rig("Wailer", CreatureSkin::Grid, 3.0f, 1.2f);
    const int root = rig.AddBone("Root", -1, {0, 0, 0});
    const int body = rig.AddBone("Body", root, {0, 11.7, 0});
    const int eyes = rig.AddBone("Eyes", body, {0, 13.85, 8});
    const int mouth = rig.AddBone("Mouth", body, {0, 8, 8});
    const int mouthFire = rig.AddBone("MouthFire", mouth, {0, 8, 8.3});
    rig.Faint(body, {-8, 4.8, -8}, {8, 18.6, 8}, WailerHide, WailerFace);
    rig.Glowing(eyes, {2, 13, 8}, {6, 14.7, 8.35}, WailerEye, WailerEye);
    rig.Glowing(eyes, {-6, 13, 8}, {-2, 14.7, 8.35}, WailerEye, WailerEye);
    rig.Cube(mouth, {-2, 7, 8}, {2, 9, 8.3}, WailerMouth, WailerMouth);
    rig.Glowing(mouthFire, {-1.2, 7.4, 8.3}, {1.2, 8.6, 8.42}, FireCore, FireCore);
    for (int a = 0; a < 9; ++a)
    {
        // The tendrils stand in a 3 by 3 grid: a = 5 gives column 1 and row 0, so x is about 5.2
        // and z about 0 before the small shift.
        const float x = 5.2f * static_cast<float>(a % 3 - 1) + 1.2f * (Hash(a, 3) - 0.5f);
        const float z = 5.2f * static_cast<float>(1 - a / 3) + 1.2f * (Hash(a, 5) - 0.5f);
        // With Hash from 0 to 1, the lowest end is 2.2 - 1.6 - 0.6 = 0, so no tip goes below y 0.
        const float middle = 2.8f - 0.6f * Hash(a, 7), end = middle - 1.6f - 0.6f * Hash(a, 9);
        const int tendril = rig.AddBone(fmt::format("Tendril{}", a), body, {x, 4.8, z});
        const int tip = rig.AddBone(fmt::format("TendrilTip{}", a), tendril, {x, middle, z});
        rig.Faint(tendril, {x - 0.6, middle - 0.1, z - 0.6}, {x + 0.6, 4.9, z + 0.6}, WailerTendril);
        rig.Faint(tip, {x - 0.5, end, z - 0.5}, {x + 0.5, middle + 0.05, z + 0.5}, WailerTendril);
    }
    return rig;
}

}
