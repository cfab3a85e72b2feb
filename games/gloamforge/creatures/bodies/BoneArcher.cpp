/*
 * Plans a skeleton that holds a bow in its left hand and an arrow in its right, and returns it
 * unfinished. Bow and arrow hang on the forearms and so follow the arms, while the string is two
 * halves with bones of their own, so that a pose can draw it. Everything is modelled with the arms
 * hanging down, which is why the weapons lie along z.
 */
#include "games/gloamforge/creatures/bodies/BodyPlans.h"

namespace Zuvo::Games::Gloamforge::BodyPlans
{

/// Bones, rags and a bow.
Rig BoneArcher()
{
    using enum CreatureSkin::Tile;
    Rig rig("BoneArcher", CreatureSkin::Grid, 0.95f, 0.9f);
    const int root = rig.AddBone("Root", -1, {0, 0, 0});
    const int body = rig.AddBone("Body", root, {0, 14, 0});
    const int chest = rig.AddBone("Chest", body, {0, 19, 0});
    const int head = rig.AddBone("Head", chest, {0, 25.6, 0.4});
    const int jaw = rig.AddBone("Jaw", head, {0, 26.6, -0.6});
    const Rig::Limbs arms = rig.AddLimbs("Arm{}", "Fore{}", chest, {4.5, 24, 0}, {4.5, 18.5, 0});
    const Rig::Limbs legs = rig.AddLimbs("Leg{}", "Shin{}", body, {2, 13.5, 0}, {2, 7, 0});
    // Lower[0] is the left forearm. When it is raised to point forward, what was +z here points
    // up: the bow stands upright and StringTop is above.
    const int bow = rig.AddBone("Bow", arms.Lower[0], {-4.5, 12.3, 0});
    // Each half of the string turns around its tip of the bow, at z = 8.6 or −8.6. The halves meet
    // at z = 0, and turning both moves that meeting point back.
    const int stringTop = rig.AddBone("StringTop", bow, {-4.5, 14.7, 8.6});
    const int stringBottom = rig.AddBone("StringBottom", bow, {-4.5, 14.7, -8.6});
    const int nock = rig.AddBone("Nock", arms.Lower[1], {4.5, 12.3, 0});
    rig.Cube(head, {-2.6, 26, -2.4}, {2.6, 31.4, 2.8}, Bone, Skull);
    rig.Cube(head, {-2.2, 27, -4.2}, {2.2, 30.6, -2.4}, Bone);
    rig.Cube(head, {-0.4, 31.4, -3.4}, {0.4, 32, 2.2}, BoneDark);
    // The eyes start at the skull's front, 2.8, and stand out by 0.25.
    rig.Glowing(head, {0.69, 28.75, 2.8}, {1.59, 29.65, 3.05}, Ember);
    rig.Glowing(head, {-1.59, 28.75, 2.8}, {-0.69, 29.65, 3.05}, Ember);
    rig.Cube(jaw, {-2.1, 24.9, -1.2}, {2.1, 26.2, 2.9}, Bone, Teeth);
    rig.Cube(chest, {-0.6, 24.4, -0.8}, {0.6, 26, 0.4}, BoneDark);
    rig.Cube(chest, {-5.2, 23.4, -1}, {5.2, 24.4, 0.9}, Bone);
    rig.Cube(chest, {-0.7, 15, -1.6}, {0.7, 23.5, -0.4}, BoneDark);
    for (int i = 0; i < 4; ++i)
    {
        // Four ribs, 1.6 apart and 0.9 high; the last ends at 22.9, as does the breastbone below.
        const double y0 = 17.2 + 1.6 * i, y1 = y0 + 0.9;
        rig.Cube(chest, {-3, y0, 1}, {3, y1, 1.8}, Bone);
        rig.Cube(chest, {-3.4, y0, -1.4}, {-2.6, y1, 1.8}, Bone);
        rig.Cube(chest, {2.6, y0, -1.4}, {3.4, y1, 1.8}, Bone);
    }
    rig.Cube(chest, {-0.45, 17.2, 1.5}, {0.45, 22.9, 2}, BoneDark);
    // The rag's front, −1.5, is just inside the spine, which ends at −1.6. The three strips after
    // it hang down to 16.2, 15.2 and 16.6 for a torn hem.
    rig.Cube(chest, {-3.6, 17.6, -2.4}, {3.6, 24.6, -1.5}, Rag);
    rig.Cube(chest, {-3.6, 16.2, -2.4}, {-2.1, 17.6, -1.5}, Rag);
    rig.Cube(chest, {-0.9, 15.2, -2.4}, {0.6, 17.6, -1.5}, Rag);
    rig.Cube(chest, {1.6, 16.6, -2.4}, {3.4, 17.6, -1.5}, Rag);
    rig.Cube(body, {-2.7, 12.6, -1.3}, {2.7, 14.8, 1.3}, Bone);
    // This piece hangs on the body's bone, not the chest's, and stays with the hips when the chest
    // turns.
    rig.Cube(body, {-2.2, 10.2, 1.3}, {2.2, 13.8, 1.9}, Rag);
    rig.Cube(body, {-2.2, 9, 1.3}, {-0.8, 10.2, 1.9}, Rag);
    rig.Cube(body, {0.6, 8.6, 1.3}, {1.9, 10.2, 1.9}, Rag);
    for (const auto& [side, s] : Rig::Sides)
    {
        rig.Cube(arms.Upper[side], {4.5 * s - 0.6, 18.8, -0.6}, {4.5 * s + 0.6, 24.2, 0.6}, Bone);
        rig.Cube(arms.Lower[side], {4.5 * s - 0.8, 18, -0.8}, {4.5 * s + 0.8, 19.1, 0.8}, BoneDark);
        rig.Cube(arms.Lower[side], {4.5 * s - 0.5, 13.2, -0.5}, {4.5 * s + 0.5, 18.2, 0.5}, Bone);
        rig.Cube(arms.Lower[side], {4.5 * s - 0.8, 11.4, -0.7}, {4.5 * s + 0.8, 13.2, 1.1}, BoneDark);
        rig.Cube(legs.Upper[side], {2 * s - 0.6, 7.2, -0.6}, {2 * s + 0.6, 13.6, 0.6}, Bone);
        rig.Cube(legs.Lower[side], {2 * s - 0.8, 6.4, -0.8}, {2 * s + 0.8, 7.6, 0.9}, BoneDark);
        rig.Cube(legs.Lower[side], {2 * s - 0.5, 1, -0.5}, {2 * s + 0.5, 6.6, 0.5}, Bone);
        rig.Cube(legs.Lower[side], {2 * s - 0.8, 0, -1}, {2 * s + 0.8, 1, 2.3}, BoneDark);
    }
    rig.Cube(bow, {-5.15, 11.6, -1.5}, {-3.85, 13.2, 1.5}, BowWood);
    // Both halves of the bow, mirrored through z. Each piece starts where the one before ended and
    // sits higher, from 12.3 up to 14.2, so the tips bend towards the string; a raised arm turns
    // that side to the archer.
    for (const double t : {-1, 1})
    {
        rig.Cube(bow, {-4.95, 12.3, 1.5 * t}, {-4.05, 13.2, 4.2 * t}, BowWood);
        rig.Cube(bow, {-4.9, 12.9, 4.2 * t}, {-4.1, 13.8, 6.4 * t}, BowWood);
        rig.Cube(bow, {-4.85, 13.5, 6.4 * t}, {-4.15, 14.4, 8.2 * t}, BowWood);
        rig.Cube(bow, {-4.85, 14.2, 8.2 * t}, {-4.15, 15.1, 9 * t}, BowWood);
    }
    rig.Cube(stringTop, {-4.63, 14.6, 0}, {-4.37, 14.8, 8.6}, Sinew);
    rig.Cube(stringBottom, {-4.63, 14.6, -8.6}, {-4.37, 14.8, 0}, Sinew);
    // The shaft starts at its bone, so the arrow turns around its back end, where it meets the
    // string.
    rig.Cube(nock, {4.3, 12.1, 0}, {4.7, 12.5, 11.5}, BoneDark);
    rig.Cube(nock, {4.05, 11.85, 11.5}, {4.95, 12.75, 12.8}, Iron);
    // Two thin feathers, one upright and one level, cross on the shaft.
    rig.Cube(nock, {4.44, 11.5, 0.4}, {4.56, 13.1, 2.6}, DarkFeather);
    rig.Cube(nock, {3.7, 12.24, 0.4}, {5.3, 12.36, 2}, DarkFeather);
    return rig;
}

}
