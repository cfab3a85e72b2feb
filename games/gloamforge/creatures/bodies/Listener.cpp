/*
 * Builds the skeleton and boxes of a hulking, eyeless creature as one Rig. Bones come first,
 * because AddBone returns the index that children and boxes refer to later. Pivots and box corners
 * share one model space, with the feet at y 0 and the face toward +z, so a child's pivot is not an
 * offset from its parent. Paired limbs are described once and mirrored through Rig::Sides.
 */
#include "games/gloamforge/creatures/bodies/BodyPlans.h"

namespace Zuvo::Games::Gloamforge::BodyPlans
{

/// A broad brute without eyes, its heart behind ribs.
Rig Listener()
{
    using enum CreatureSkin::Tile;
    Rig rig("Listener", CreatureSkin::Grid, 1.0f, 1.7f);
    const int root = rig.AddBone("Root", -1, {0, 0, 0});
    const int body = rig.AddBone("Body", root, {0, 15, 0});
    const int chest = rig.AddBone("Chest", body, {0, 22, 0});
    const int head = rig.AddBone("Head", chest, {0, 36.3, 5.5});
    const int jaw = rig.AddBone("Jaw", head, {0, 33.8, 6.5});
    const Rig::Limbs feelers = rig.AddLimbs("Feeler{}", "Feeler{}2", head, {2.4, 40.2, 8.5}, {2.4, 40.2, 15.5});
    const Rig::Limbs arms = rig.AddLimbs("Arm{}", "Fore{}", chest, {10.8, 33, 0.8}, {10.8, 20, 0.8});
    const Rig::Limbs legs = rig.AddLimbs("Leg{}", "Shin{}", body, {4.6, 15, 0}, {4.6, 8, 0});
    rig.Cube(body, {-6.8, 12.8, -3.6}, {6.8, 18, 3.6}, ListenerHide);
    rig.Cube(body, {-6.2, 18, -3.4}, {6.2, 22.6, 3.9}, ListenerHide);
    rig.Cube(body, {-0.9, 18.4, -4.6}, {0.9, 20.6, -3.4}, ListenerPlate);
    rig.Cube(chest, {-9.2, 21.6, -4.4}, {9.2, 35.4, 5}, ListenerHide);
    // The glowing slab ends at z 5.3, just proud of the chest front at 5. The ribs reach from 5 to
    // 6, so the light shows through the 1.05 gaps between them, such as y 24.55 to 25.6.
    rig.Glowing(chest, {-5.4, 23, 4.6}, {5.4, 31.2, 5.3}, Core);
    for (const double y0 : {23.6, 25.6, 27.6, 29.6})
        rig.Cube(chest, {-6.4, y0, 5}, {6.4, y0 + 0.95, 6}, ListenerPlate);
    rig.Cube(chest, {-0.9, 22.6, 5}, {0.9, 31.6, 6.3}, ListenerPlate);
    rig.Cube(chest, {-7.6, 30.4, -5.8}, {7.6, 40.8, 1.6}, ListenerHide);
    rig.Cube(chest, {-1.1, 40.8, -4.6}, {1.1, 41.6, -0.6}, ListenerPlate);
    for (const double y0 : {31.2, 34.2, 37.2})
        rig.Cube(chest, {-0.9, y0, -7}, {0.9, y0 + 1.8, -5.8}, ListenerPlate);
    // With s = -1 the corners swap order in x: -8.2 comes first and -13.2 second.
    for (const double s : {-1, 1})
        rig.Cube(chest, {8.2 * s, 29.6, -3.8}, {13.2 * s, 36.4, 3.8}, ListenerHide);
    rig.Cube(chest, {-3, 31.4, 2.4}, {3, 36, 6.6}, ListenerHide);
    rig.Cube(head, {-4.4, 34.2, 4.6}, {4.4, 40.4, 12.6}, ListenerHide, ListenerFace);
    rig.Cube(head, {-4.8, 39.4, 10.8}, {4.8, 41.2, 13.2}, ListenerPlate);
    rig.Cube(head, {-3, 40.4, 5.4}, {3, 41.2, 10.8}, ListenerPlate);
    rig.Cube(head, {-4.9, 35, 7.4}, {-4.4, 38.4, 12.2}, ListenerPlate);
    rig.Cube(head, {4.4, 35, 7.4}, {4.9, 38.4, 12.2}, ListenerPlate);
    rig.Glowing(head, {-3.6, 34.1, 5.6}, {3.6, 34.8, 12.1}, Core);
    // At rest these teeth sit inside the jaw's box, which reaches up to y 34.4, and the jaw's
    // teeth sit inside the head's box, which starts at 34.2. Both rows come into view when the Jaw
    // bone turns open.
    rig.Cube(head, {-3.6, 33.4, 11.4}, {3.6, 34.3, 12.2}, Fang, ListenerTeeth);
    rig.Cube(jaw, {-4.1, 31.4, 5}, {4.1, 34.4, 12.8}, ListenerHide);
    rig.Glowing(jaw, {-3.4, 33.8, 5.6}, {3.4, 34.5, 12.1}, Core);
    rig.Cube(jaw, {-3.4, 34.3, 11.6}, {3.4, 35.1, 12.3}, Fang, ListenerTeeth);
    for (const auto& [side, s] : Rig::Sides)
    {
        rig.Cube(feelers.Upper[side], {2.4 * s - 0.45, 39.75, 8.5}, {2.4 * s + 0.45, 40.65, 15.7}, Feeler);
        rig.Cube(feelers.Lower[side], {2.4 * s - 0.35, 39.85, 15.5}, {2.4 * s + 0.35, 40.55, 24.5}, Feeler);
        rig.Cube(feelers.Lower[side], {2.4 * s - 0.55, 39.65, 24.5}, {2.4 * s + 0.55, 40.75, 25.6}, ListenerPlate);
    }
    for (const auto& [side, s] : Rig::Sides)
    {
        // Thigh and shin overlap from y 7.6 to 8.2 around the knee pivot at 8, which helps to
        // close the gap when the leg bends. The arms do the same around 20.
        rig.Cube(legs.Upper[side], {4.6 * s - 2.3, 7.6, -2.4}, {4.6 * s + 2.3, 15.6, 2.4}, ListenerHide);
        rig.Cube(legs.Lower[side], {4.6 * s - 2, 1.8, -2}, {4.6 * s + 2, 8.2, 2}, ListenerHide);
        rig.Cube(legs.Lower[side], {4.6 * s - 1.8, 6.8, 2}, {4.6 * s + 1.8, 9.4, 2.9}, ListenerPlate);
        rig.Cube(legs.Lower[side], {4.6 * s - 2.7, 0, -2.6}, {4.6 * s + 2.7, 2, 4.2}, ListenerHide);
        rig.Cube(legs.Lower[side], {4.6 * s - 2.5, 0, 4.2}, {4.6 * s + 2.5, 1.1, 5.4}, ListenerPlate);
        rig.Cube(arms.Upper[side], {10.8 * s - 2.2, 19.6, -1.5}, {10.8 * s + 2.2, 33.4, 3.1}, ListenerHide);
        rig.Cube(arms.Lower[side], {10.8 * s - 1.1, 19, -2.6}, {10.8 * s + 1.1, 22.4, -1.4}, ListenerPlate);
        rig.Cube(arms.Lower[side], {10.8 * s - 2, 6.8, -1.3}, {10.8 * s + 2, 20.2, 2.9}, ListenerHide);
        rig.Cube(arms.Lower[side], {10.8 * s - 2.5, 3.6, -1.7}, {10.8 * s + 2.5, 7.2, 3.3}, ListenerHide);
        // For s = 1 the claws centre on x 9.2, 10.8 and 12.4; each is 1.1 wide, which leaves 0.5
        // between them.
        for (const double cx : {10.8 * s - 1.6, 10.8 * s, 10.8 * s + 1.6})
            rig.Cube(arms.Lower[side], {cx - 0.55, 0.6, 0.4}, {cx + 0.55, 3.8, 2.6}, ListenerPlate);
    }
    return rig;
}

}
