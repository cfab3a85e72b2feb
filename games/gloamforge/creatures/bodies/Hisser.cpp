/*
 * Plans a crawler on four legs out of uneven lumps, with glowing cracks laid over them, and
 * returns it unfinished. The legs hang on the root and not on the body, so the body can move or
 * swell while the feet stay put. The cracks are on the bone of the part they lie on, head or body,
 * and have to stay there to move with it.
 */
#include <fmt/format.h>

#include "games/gloamforge/creatures/bodies/BodyPlans.h"

namespace Zuvo::Games::Gloamforge::BodyPlans
{

/// A squat crawler of moss and bark, cracked where it will burst.
Rig Hisser()
{
    using enum CreatureSkin::Tile;
    Rig rig("Hisser", CreatureSkin::Grid, 1.0f, 0.6f);
    const int root = rig.AddBone("Root", -1, {0, 0, 0});
    const int body = rig.AddBone("Body", root, {0, 7, 0});
    const int head = rig.AddBone("Head", body, {0, 16.5, 1.5});
    rig.Cube(body, {-7, 4.5, -6}, {7, 16.5, 5.5}, Moss);
    rig.Cube(body, {-6.2, 4, -5.2}, {6.2, 4.6, 4.8}, Bark);
    rig.Cube(body, {-8, 6.5, -4.5}, {-6.8, 13.5, 2.5}, Bark);
    rig.Cube(body, {6.8, 5.5, -3.5}, {8, 12.5, 3}, Bark);
    rig.Cube(body, {-5, 15.5, -7.2}, {5.5, 19, -1.5}, Moss);
    rig.Cube(body, {-3.5, 18.5, -6}, {1.5, 20, -2.5}, Moss);
    rig.Cube(body, {-5.5, 8.5, -7}, {-1, 14, -6}, Bark);
    rig.Cube(body, {1.5, 6, -6.8}, {5.5, 10, -6}, Moss);
    rig.Cube(head, {-5.5, 16, -2}, {5.5, 23.5, 7.5}, Moss, HisserFace);
    // The brow juts 1.1 out over the face, whose front is at 7.5.
    rig.Cube(head, {-6, 21.3, 6.2}, {6, 23.8, 8.6}, Bark);
    rig.Cube(head, {-2.5, 23.5, -1}, {0.5, 25, 3}, Moss);
    rig.Cube(head, {1.5, 23.5, 0.5}, {4.5, 24.6, 4}, Moss);
    // Four strands of different length hang from the head's underside at 16 and move with it.
    rig.Cube(head, {-4.6, 13.6, 6.6}, {-3.8, 16, 7.4}, Moss);
    rig.Cube(head, {-1.8, 14.4, 6.8}, {-1, 16, 7.6}, Moss);
    rig.Cube(head, {2.2, 12.8, 6.7}, {3, 16, 7.5}, Moss);
    rig.Cube(head, {4.3, 14.6, 6.5}, {5.1, 16, 7.3}, Moss);
    for (int i = 0; i < 4; ++i)
    {
        // Leg 0 is front left, 1 front right, 2 back left and 3 back right; the number becomes
        // part of the bone's name.
        const double x = i % 2 == 0 ? -4.6 : 4.6, z = i < 2 ? 3.6 : -3.8;
        const int leg = rig.AddBone(fmt::format("Leg{}", i), root, {x, 6, z});
        // The top, at 6.5, is 2 inside the body, which leaves some cover when the leg swings. The
        // foot reaches up to 1.2 and overlaps the leg.
        rig.Cube(leg, {x - 2, 0.8, z - 2}, {x + 2, 6.5, z + 2}, Bark);
        rig.Cube(leg, {x - 2.4, 0, z - 1.6}, {x + 2.4, 1.2, z + 2.8}, Bark);
    }
    // The cracks start 0.1 inside the face and end 0.3 before it, so they don't share a plane with
    // it, which would flicker.
    rig.Glowing(head, {-4.6, 19.6, 7.4}, {-3, 20.4, 7.8}, Crack);
    rig.Glowing(head, {-3.2, 18.9, 7.4}, {-1.6, 19.7, 7.8}, Crack);
    rig.Glowing(head, {3, 19.6, 7.4}, {4.6, 20.4, 7.8}, Crack);
    rig.Glowing(head, {1.6, 18.9, 7.4}, {3.2, 19.7, 7.8}, Crack);
    rig.Glowing(head, {-3.8, 16.9, 7.4}, {-2.2, 17.6, 7.8}, Crack);
    rig.Glowing(head, {-2.4, 17.3, 7.4}, {-0.7, 18, 7.8}, Crack);
    rig.Glowing(head, {-0.9, 16.7, 7.4}, {0.9, 17.4, 7.8}, Crack);
    rig.Glowing(head, {0.7, 17.3, 7.4}, {2.4, 18, 7.8}, Crack);
    rig.Glowing(head, {2.2, 16.9, 7.4}, {3.8, 17.6, 7.8}, Crack);
    rig.Glowing(head, {-4.3, 20.3, 7.4}, {-3.6, 21.3, 7.8}, Crack);
    rig.Glowing(body, {0.8, 11.5, 5.4}, {1.5, 16, 5.8}, Crack);
    rig.Glowing(body, {1.4, 11.5, 5.4}, {3.2, 12.2, 5.8}, Crack);
    // The side cracks lie on the bark plates, which end at −8 and 8, and not on the moss behind
    // them at 7.
    rig.Glowing(body, {-8.2, 8.5, -1.6}, {-7.9, 12.2, -0.9}, Crack);
    rig.Glowing(body, {7.9, 8, 0.6}, {8.2, 11, 1.3}, Crack);
    rig.Glowing(body, {7.9, 10.4, 1.3}, {8.2, 11, 2.6}, Crack);
    return rig;
}

}
