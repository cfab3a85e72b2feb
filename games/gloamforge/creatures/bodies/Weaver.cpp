/*
 * Builds an eight-legged creature with its legs stretched level at y 7.6. In this shape they don't
 * reach the ground at y 0, so a pose has to bend them down at the Upper and Lower bones. The front
 * part with fangs and eyes belongs to Body, while Abdomen turns separately behind it.
 */
#include <fmt/format.h>

#include "games/gloamforge/creatures/bodies/BodyPlans.h"

namespace Zuvo::Games::Gloamforge::BodyPlans
{

/// A spider with eight eyes. Its legs are modelled straight out to the sides.
Rig Weaver()
{
    using enum CreatureSkin::Tile;
    Rig rig("Weaver", CreatureSkin::Grid, 1.0f, 0.9f);
    const int root = rig.AddBone("Root", -1, {0, 0, 0});
    const int body = rig.AddBone("Body", root, {0, 7.5, 0});
    const int abdomen = rig.AddBone("Abdomen", body, {0, 8.5, -2.5});
    for (int a = 0; a < 8; ++a)
    {
        constexpr double Along[] = {3.4, 1.5, -0.4, -2.2};
        // Legs 0 to 3 are on the -x side and 4 to 7 on the +x side, front to back. Leg 5 gets s =
        // 1 and z = 1.5.
        const double s = a < 4 ? -1 : 1, z = Along[a % 4];
        const int upper = rig.AddBone(fmt::format("Upper{}", a), body, {3.6 * s, 7.6, z});
        const int lower = rig.AddBone(fmt::format("Lower{}", a), upper, {9.6 * s, 7.6, z});
        rig.Cube(upper, {3.6 * s, 7.05, z - 0.55}, {9.6 * s, 8.15, z + 0.55}, WeaverLeg);
        // This knob is centred on the knee pivot at 9.6, from 8.85 to 10.35, and covers the joint
        // as the leg bends.
        rig.Cube(lower, {8.85 * s, 6.85, z - 0.75}, {10.35 * s, 8.35, z + 0.75}, Marking);
        rig.Cube(lower, {9.6 * s, 7.15, z - 0.45}, {16.1 * s, 8.05, z + 0.45}, WeaverLeg);
        rig.Cube(lower, {16.1 * s, 7.3, z - 0.3}, {21.1 * s, 7.9, z + 0.3}, WeaverLeg);
    }
    rig.Cube(body, {-3.6, 5.2, -2.6}, {3.6, 9.8, 4.6}, Chitin);
    rig.Cube(body, {-3, 5.6, 4.6}, {3, 9.4, 6.2}, Chitin, Chitin);
    rig.Cube(body, {-2, 3.4, 4.8}, {-0.7, 5.8, 6}, Fang);
    rig.Cube(body, {0.7, 3.4, 4.8}, {2, 5.8, 6}, Fang);
    // The box begins at z -2.4 and the body ends at -2.6, so they overlap by 0.2 at the joint.
    rig.Cube(abdomen, {-4.6, 5.6, -11.5}, {4.6, 12.4, -2.4}, Chitin);
    rig.Cube(abdomen, {-1.6, 12.4, -8.6}, {1.6, 12.7, -4.2}, Marking);
    rig.Cube(abdomen, {-3, 12.4, -6}, {-2.6, 13.6, -5.6}, Chitin);
    rig.Cube(abdomen, {2.4, 12.4, -9}, {2.8, 13.4, -8.6}, Chitin);
    rig.Cube(abdomen, {0.3, 12.4, -10.5}, {0.7, 13.2, -10.1}, Chitin);
    rig.Cube(abdomen, {-2.2, 10, -11.9}, {2.2, 11.6, -11.5}, Chitin);
    rig.Glowing(body, {-1.7, 7.4, 6.2}, {-0.5, 8.6, 6.45}, RedEye);
    rig.Glowing(body, {0.5, 7.4, 6.2}, {1.7, 8.6, 6.45}, RedEye);
    rig.Glowing(body, {-2.7, 8.5, 6.2}, {-2, 9.2, 6.45}, RedEye);
    rig.Glowing(body, {2, 8.5, 6.2}, {2.7, 9.2, 6.45}, RedEye);
    rig.Glowing(body, {-2.6, 6.6, 6.2}, {-1.9, 7.3, 6.45}, RedEye);
    rig.Glowing(body, {1.9, 6.6, 6.2}, {2.6, 7.3, 6.45}, RedEye);
    rig.Glowing(body, {-0.9, 8.8, 6.2}, {-0.35, 9.35, 6.45}, RedEye);
    rig.Glowing(body, {0.35, 8.8, 6.2}, {0.9, 9.35, 6.45}, RedEye);
    return rig;
}

}
