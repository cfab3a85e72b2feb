/*
 * Builds a very tall, thin figure from narrow Shadow boxes, with glowing eyes and mouth set on the
 * front of the face. The eyes and the mouth have their own bones under the head, so each can move
 * apart from it. Limbs are given once and mirrored through Rig::Sides, and bones must exist before
 * their boxes are added.
 */
#include "games/gloamforge/creatures/bodies/BodyPlans.h"

namespace Zuvo::Games::Gloamforge::BodyPlans
{

/// Very tall, very thin, and hardly there but for its eyes.
Rig Watcher()
{
    using enum CreatureSkin::Tile;
    Rig rig("Watcher", CreatureSkin::Grid, 1.0f, 1.6f);
    const int root = rig.AddBone("Root", -1, {0, 0, 0});
    const int body = rig.AddBone("Body", root, {0, 24, 0});
    const int chest = rig.AddBone("Chest", body, {0, 31, 0});
    const int head = rig.AddBone("Head", chest, {0, 39.6, 0});
    const int eyes = rig.AddBone("Eyes", head, {0, 43, 3.3});
    const int mouth = rig.AddBone("Mouth", head, {0, 41.2, 3.3});
    const Rig::Limbs arms = rig.AddLimbs("Arm{}", "Fore{}", chest, {4.7, 37.6, 0}, {4.7, 25, 0});
    const Rig::Limbs legs = rig.AddLimbs("Leg{}", "Shin{}", body, {1.9, 24, 0}, {1.9, 12, 0});
    for (const auto& [side, s] : Rig::Sides)
    {
        rig.Cube(legs.Upper[side], {1.9 * s - 1, 12, -1}, {1.9 * s + 1, 24, 1}, Shadow);
        rig.Cube(legs.Lower[side], {1.9 * s - 0.9, 1, -0.9}, {1.9 * s + 0.9, 12, 0.9}, Shadow);
        rig.Cube(legs.Lower[side], {1.9 * s - 1.1, 0, -1.2}, {1.9 * s + 1.1, 1, 1.9}, Shadow);
        rig.Cube(arms.Upper[side], {4.7 * s - 0.8, 25, -0.8}, {4.7 * s + 0.8, 37.8, 0.8}, Shadow);
        rig.Cube(arms.Lower[side], {4.7 * s - 0.7, 13, -0.7}, {4.7 * s + 0.7, 25, 0.7}, Shadow);
        rig.Cube(arms.Lower[side], {4.7 * s - 1, 10.6, -0.9}, {4.7 * s + 1, 13, 0.9}, Shadow);
        // Three fingers, each 0.5 wide with 0.15 between, end at y 7.2, 6.6 and 7.4. Their offsets
        // aren't multiplied by s, so both hands have the same finger order along x.
        rig.Cube(arms.Lower[side], {4.7 * s - 0.9, 7.2, -0.3}, {4.7 * s - 0.4, 10.6, 0.3}, Shadow);
        rig.Cube(arms.Lower[side], {4.7 * s - 0.25, 6.6, -0.3}, {4.7 * s + 0.25, 10.6, 0.3}, Shadow);
        rig.Cube(arms.Lower[side], {4.7 * s + 0.4, 7.4, -0.3}, {4.7 * s + 0.9, 10.6, 0.3}, Shadow);
    }
    rig.Cube(body, {-3, 22.8, -1.5}, {3, 25.6, 1.5}, Shadow);
    // The Chest pivot is at y 31, inside this box, so when the chest leans forward the part below
    // 31 moves back.
    rig.Cube(chest, {-3.3, 25.6, -1.6}, {3.3, 36.8, 1.6}, Shadow);
    rig.Cube(chest, {-5.7, 36.4, -1.4}, {5.7, 38.6, 1.4}, Shadow);
    rig.Cube(chest, {-0.9, 38.6, -0.8}, {0.9, 40.2, 0.8}, Shadow);
    rig.Cube(head, {-3.2, 40, -3}, {3.2, 46.4, 3.2}, Shadow, Shadow);
    rig.Glowing(eyes, {-2.5, 42.6, 3.2}, {-0.8, 43.4, 3.5}, VioletEye);
    rig.Glowing(eyes, {0.8, 42.6, 3.2}, {2.5, 43.4, 3.5}, VioletEye);
    rig.Glowing(mouth, {-1.4, 40.6, 3.2}, {1.4, 41.8, 3.45}, VioletEye);
    return rig;
}

}
