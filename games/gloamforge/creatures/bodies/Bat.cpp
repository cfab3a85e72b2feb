/*
 * Plans a bat whose face and ears sit on the body's bone, so that only the two wings move by
 * themselves.
 */
#include "games/gloamforge/creatures/bodies/BodyPlans.h"

namespace Zuvo::Games::Gloamforge::BodyPlans
{

/// Half a metre from wing to wing.
Rig Bat()
{
    using enum CreatureSkin::Tile;
    // The wings reach 8 pixels to either side; 16 pixels are a metre, which this scale halves.
    Rig rig("Bat", CreatureSkin::Grid, 0.5f, 0.3f);
    const int body = rig.AddBone("Body", -1, {0, 0, 0});
    const int wings[] = {rig.AddBone("WingL", body, {-1, 0.4, 0}), rig.AddBone("WingR", body, {1, 0.4, 0})};
    rig.Cube(body, {-1, -1.2, -1.4}, {1, 1, 1.2}, BatFur);
    rig.Cube(body, {-0.9, 0.2, 1.2}, {0.9, 1.8, 2.6}, BatFur, BatFace);
    rig.Cube(body, {-0.9, 1.8, 1.6}, {-0.3, 2.8, 2.1}, BatFur);
    rig.Cube(body, {0.3, 1.8, 1.6}, {0.9, 2.8, 2.1}, BatFur);
    rig.Cube(body, {-0.6, -1.8, -1.2}, {0.6, -1.2, -0.6}, BatFur);
    for (const auto& [side, s] : Rig::Sides)
    {
        // On the left s swaps the corners, −1 to −5.5, which Cube allows.
        rig.Cube(wings[side], {s, 0.1, -1.6}, {5.5 * s, 0.5, 1.4}, BatWing);
        rig.Cube(wings[side], {5.5 * s, 0.15, -1}, {8 * s, 0.45, 1.2}, BatWing);
        rig.Cube(wings[side], {s, 0.45, 1}, {8 * s, 0.75, 1.5}, BatFur);
    }
    return rig;
}

}
