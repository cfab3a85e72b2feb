/*
 * Builds a winged creature as a Rig whose Body bone has no parent, so the head, the wings and the
 * tail hang from it directly. Each wing has two segments that meet at a joint at x 13. Bones are
 * added before the boxes that name them by index, and all positions share one model space.
 */
#include "games/gloamforge/creatures/bodies/BodyPlans.h"

namespace Zuvo::Games::Gloamforge::BodyPlans
{

/// Wings in tatters, and a bony jaw.
Rig NightFlyer()
{
    using enum CreatureSkin::Tile;
    Rig rig("NightFlyer", CreatureSkin::Grid, 0.8f, 0.9f);
    const int body = rig.AddBone("Body", -1, {0, 4, 0});
    const int head = rig.AddBone("Head", body, {0, 4.4, 5});
    const Rig::Limbs wings = rig.AddLimbs("Wing{}", "Wing{}2", body, {2.5, 5, 1}, {13, 5, 1});
    const int tail = rig.AddBone("Tail", body, {0, 4, -5});
    rig.Cube(body, {-2.4, 2.6, -5}, {2.4, 6, 5}, Hide);
    rig.Cube(body, {-0.6, 6, -4}, {0.6, 7, 3.4}, WingBone);
    rig.Cube(body, {-1.8, 2.1, -3.5}, {1.8, 2.6, 3.5}, Hide);
    rig.Cube(head, {-2, 2.8, 5}, {2, 6, 9.2}, Hide, Hide);
    // The bony jaw belongs to the head bone, so it can't open by itself. It reaches z 10.6, past
    // the snout's 9.2.
    rig.Cube(head, {-1.6, 2.1, 6.5}, {1.6, 2.8, 10.6}, WingBone);
    rig.Cube(head, {-1.6, 6, 4}, {-1, 7.2, 6.4}, WingBone);
    rig.Cube(head, {1, 6, 4}, {1.6, 7.2, 6.4}, WingBone);
    rig.Glowing(head, {-1.7, 4.4, 9.2}, {-0.5, 5.3, 9.5}, PaleEye);
    rig.Glowing(head, {0.5, 4.4, 9.2}, {1.7, 5.3, 9.5}, PaleEye);
    for (const auto& [side, s] : Rig::Sides)
    {
        rig.Cube(wings.Upper[side], {2.5 * s, 4.6, -4}, {13 * s, 5.4, 4}, Hide);
        rig.Cube(wings.Upper[side], {2.5 * s, 5.4, 3}, {13 * s, 6.2, 4.6}, WingBone);
        // Strips behind the edge at z -4, with gaps at x 6 to 8.5 and 10.5 to 11.5, make the wing
        // look torn. They are 0.7 thick against the membrane's 0.8, so their faces are not level
        // with it.
        rig.Cube(wings.Upper[side], {4 * s, 4.65, -6.2}, {6 * s, 5.35, -4}, Hide);
        rig.Cube(wings.Upper[side], {8.5 * s, 4.65, -5.5}, {10.5 * s, 5.35, -4}, Hide);
        rig.Cube(wings.Upper[side], {11.5 * s, 4.65, -4.8}, {12.8 * s, 5.35, -4}, Hide);
        rig.Cube(wings.Lower[side], {13 * s, 4.7, -2}, {24 * s, 5.3, 4}, Hide);
        rig.Cube(wings.Lower[side], {13 * s, 5.3, 3.2}, {25.5 * s, 6, 4.4}, WingBone);
        rig.Cube(wings.Lower[side], {12.6 * s, 5.9, 3.8}, {13.6 * s, 7, 5.2}, WingBone);
        rig.Cube(wings.Lower[side], {14 * s, 4.75, -4.6}, {16.5 * s, 5.25, -2}, Hide);
        rig.Cube(wings.Lower[side], {18 * s, 4.75, -3.8}, {20 * s, 5.25, -2}, Hide);
        rig.Cube(wings.Lower[side], {21.5 * s, 4.75, -3.2}, {23.2 * s, 5.25, -2}, Hide);
    }
    rig.Cube(tail, {-0.8, 3.5, -11}, {0.8, 4.5, -5}, Hide);
    rig.Cube(tail, {-2.2, 3.6, -13.4}, {-0.6, 4.4, -10.6}, WingBone);
    rig.Cube(tail, {0.6, 3.6, -13.4}, {2.2, 4.4, -10.6}, WingBone);
    return rig;
}

}
