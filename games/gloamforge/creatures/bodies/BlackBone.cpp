/*
 * Plans an upright skeleton with a sword and returns it unfinished. The bones form a tree: the
 * chest and the legs hang on the body, the head and the arms on the chest, and the sword on the
 * right forearm, so each pose carries along what hangs below it. A parent has to be added before
 * its children, since they are given its index.
 */
#include "games/gloamforge/creatures/bodies/BodyPlans.h"

namespace Zuvo::Games::Gloamforge::BodyPlans
{

/// Taller than the archer, charred, and with a sword.
Rig BlackBone()
{
    using enum CreatureSkin::Tile;
    // At this scale the skull's top, 31.8, is at about 2.4 metres. The room for poses is in metres
    // and has to cover a swung sword.
    Rig rig("BlackBone", CreatureSkin::Grid, 1.2f, 1.1f);
    const int root = rig.AddBone("Root", -1, {0, 0, 0});
    const int body = rig.AddBone("Body", root, {0, 15.5, 0});
    const int chest = rig.AddBone("Chest", body, {0, 20, 0});
    const int head = rig.AddBone("Head", chest, {0, 26.4, 0.3});
    // The hinge is near the back of the skull, so a turn drops the front of the jaw, where the
    // teeth are.
    const int jaw = rig.AddBone("Jaw", head, {0, 27.2, -0.5});
    const Rig::Limbs arms = rig.AddLimbs("Arm{}", "Fore{}", chest, {4.6, 25, 0}, {4.6, 18.4, 0});
    const Rig::Limbs legs = rig.AddLimbs("Leg{}", "Shin{}", body, {1.9, 15, 0}, {1.9, 7.8, 0});
    // Lower[1] is the right forearm. The bone lies inside the fist, so the sword turns in the
    // hand.
    const int blade = rig.AddBone("Blade", arms.Lower[1], {4.6, 12, 0.1});
    rig.Cube(head, {-2.4, 26.6, -2.2}, {2.4, 31.8, 2.6}, BlackBone, BlackSkull);
    rig.Cube(head, {-2, 27.4, -3.6}, {2, 31.2, -2.2}, BlackBone);
    rig.Glowing(head, {0.65, 29.15, 2.6}, {1.45, 29.85, 2.82}, WhiteEye);
    rig.Glowing(head, {-1.45, 29.15, 2.6}, {-0.65, 29.85, 2.82}, WhiteEye);
    rig.Cube(jaw, {-1.9, 25.3, -1}, {1.9, 26.7, 2.7}, BlackBone, BlackTeeth);
    rig.Cube(chest, {-0.5, 24.8, -0.7}, {0.5, 26.7, 0.3}, BlackBoneDark);
    rig.Cube(chest, {-5.3, 24.2, -0.9}, {5.3, 25.2, 0.8}, BlackBone);
    rig.Cube(chest, {-0.6, 15.8, -1.5}, {0.6, 24.3, -0.4}, BlackBoneDark);
    for (int i = 0; i < 4; ++i)
    {
        // The ribs start at 18.2, 19.7, 21.2 and 22.7, each 0.8 high with a gap of 0.7.
        const double y0 = 18.2 + 1.5 * i, y1 = y0 + 0.8;
        rig.Cube(chest, {-2.8, y0, 0.9}, {2.8, y1, 1.6}, BlackBone);
        rig.Cube(chest, {-3.2, y0, -1.3}, {-2.4, y1, 1.6}, BlackBone);
        rig.Cube(chest, {2.4, y0, -1.3}, {3.2, y1, 1.6}, BlackBone);
    }
    rig.Cube(chest, {-0.4, 18.2, 1.3}, {0.4, 23.6, 1.8}, BlackBoneDark);
    rig.Cube(body, {-2.6, 14.4, -1.2}, {2.6, 16.4, 1.2}, BlackBone);
    for (const auto& [side, s] : Rig::Sides)
    {
        // Only the centre is multiplied by s; the half width is not, so the left arm spans −5.15
        // to −4.05, as thick as the right one.
        rig.Cube(arms.Upper[side], {4.6 * s - 0.55, 18.6, -0.55}, {4.6 * s + 0.55, 25.2, 0.55}, BlackBone);
        // The elbow belongs to the forearm and encloses the end of the upper arm, which covers the
        // joint.
        rig.Cube(arms.Lower[side], {4.6 * s - 0.75, 17.8, -0.75}, {4.6 * s + 0.75, 18.9, 0.75}, BlackBoneDark);
        rig.Cube(arms.Lower[side], {4.6 * s - 0.45, 12.8, -0.45}, {4.6 * s + 0.45, 18, 0.45}, BlackBone);
        rig.Cube(arms.Lower[side], {4.6 * s - 0.75, 11.2, -0.6}, {4.6 * s + 0.75, 12.9, 1}, BlackBoneDark);
        rig.Cube(legs.Upper[side], {1.9 * s - 0.55, 8, -0.55}, {1.9 * s + 0.55, 15.2, 0.55}, BlackBone);
        rig.Cube(legs.Lower[side], {1.9 * s - 0.75, 7.2, -0.75}, {1.9 * s + 0.75, 8.4, 0.85}, BlackBoneDark);
        rig.Cube(legs.Lower[side], {1.9 * s - 0.45, 1, -0.45}, {1.9 * s + 0.45, 7.4, 0.45}, BlackBone);
        rig.Cube(legs.Lower[side], {1.9 * s - 0.75, 0, -0.9}, {1.9 * s + 0.75, 1, 2.1}, BlackBoneDark);
    }
    rig.Cube(blade, {4.25, 11.65, -1.7}, {4.95, 12.35, -1.1}, BlackBoneDark);
    rig.Cube(blade, {4.3, 11.7, -1.1}, {4.9, 12.3, 1.4}, Grip);
    rig.Cube(blade, {4.2, 10.6, 1.4}, {5, 13.4, 2}, Blade);
    // The sword points along +z, and its pieces follow end to end at 2, 10.7, 11.7 and 12.4, each
    // lower and thinner than the last. The edge lies under the long piece, touching it at 11.3.
    rig.Cube(blade, {4.38, 11.3, 2}, {4.82, 12.6, 10.7}, Blade);
    rig.Cube(blade, {4.42, 11.05, 2}, {4.78, 11.3, 10.3}, BladeEdge);
    rig.Cube(blade, {4.4, 11.4, 10.7}, {4.8, 12.35, 11.7}, Blade);
    rig.Cube(blade, {4.44, 11.6, 11.7}, {4.76, 12.05, 12.4}, BladeEdge);
    return rig;
}

}
