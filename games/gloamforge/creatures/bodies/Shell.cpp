/*
 * Builds a box with a hinged lid and a dweller inside, whose head and glowing Glint hang from the
 * Body bone and not from the lid.
 */
#include "games/gloamforge/creatures/bodies/BodyPlans.h"

namespace Zuvo::Games::Gloamforge::BodyPlans
{

/// A box that somebody lives in.
Rig Shell()
{
    using enum CreatureSkin::Tile;
    Rig rig("Shell", CreatureSkin::Grid, 1.0f, 0.6f);
    const int root = rig.AddBone("Root", -1, {0, 0, 0});
    const int body = rig.AddBone("Body", root, {0, 3.75, 0});
    // The pivot lies on the back edge at y 7.5, so turning this bone swings the lid open like a
    // chest's.
    const int lid = rig.AddBone("Lid", body, {0, 7.5, -7.4});
    const int head = rig.AddBone("Head", body, {0, 7, 0});
    const int glint = rig.AddBone("Glint", head, {0, 7.6, 4.9});
    rig.Cube(body, {-7.4, 0, -7.4}, {7.4, 7.5, 7.4}, Shell);
    rig.Cube(body, {-7.6, 6.4, -7.6}, {7.6, 7.4, 7.6}, ShellRim);
    rig.Cube(body, {-7.6, 0, -7.6}, {7.6, 1, 7.6}, ShellRim);
    // This dark sheet rises 0.06 into the lid, and the lid's own sheet dips 0.06 into the body, so
    // both stay hidden while shut.
    rig.Cube(body, {-6.4, 7.5, -6.4}, {6.4, 7.56, 6.4}, ShellInner);
    rig.Cube(lid, {-7.4, 7.5, -7.4}, {7.4, 15.2, 7.4}, Shell);
    rig.Cube(lid, {-7.6, 7.6, -7.6}, {7.6, 8.6, 7.6}, ShellRim);
    rig.Cube(lid, {-5, 15.2, -5}, {5, 16, 5}, ShellRim);
    rig.Cube(lid, {-6.4, 7.44, -6.4}, {6.4, 7.5, 6.4}, ShellInner);
    rig.Cube(head, {-3.6, 4.2, -3.6}, {3.6, 9.8, 3.6}, ShellSkin, ShellFace);
    rig.Glowing(glint, {-1.2, 6.4, 3.7}, {1.2, 8.8, 6.1}, Orb);
    return rig;
}

}
