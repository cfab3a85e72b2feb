/*
 * Builds the Creative poster: an island, a cottage set block by block, and three figures around
 * it. The island comes first, then the blocks, and the figures are placed last by numbers that
 * match the cottage's cells. Blocks use whole cell coordinates while figures and lamps are offsets
 * from PlotSpace::Origin, so a change to the house has to be carried over to the figures by hand.
 */
#include "app/studios/posters/Stages.h"
#include "games/creative/logic/PlotRules.h"
#include "games/creative/session/PlotSpace.h"
#include "games/creative/world/BlockLook.h"
#include "games/creative/world/CreativeWorld.h"

namespace Zuvo::Shell
{

using namespace Games::Creative;
using namespace Staging;

namespace
{

/// A small house with a garden, block by block. A corner of its roof is still open.
void Cottage(CreativeWorld& world)
{
    const auto put = [&](int x, int y, int z, std::string_view kind, int turn = 0)
    { world.Predict({x, y, z}, Games::Creative::Logic::PlotRules::KindIndex(kind), turn); };
    constexpr int Eaves = 3;
    for (int x = 4; x <= 9; ++x)
        for (int z = 5; z <= 10; ++z)
        {
            const bool isSide = x == 4 || x == 9, isDoor = (x == 6 || x == 7) && z == 5;
            if (isSide || z == 5 || z == 10)
            {
                // The doorway is two cells wide, x 6 and 7, and two high. The brick at height 2 is
                // laid above it as well and closes the wall over the door.
                if (!isDoor)
                {
                    put(x, 0, z, "stone");
                    put(x, 1, z, isSide && (z == 7 || z == 8) ? "glass" : "brick");
                }
                put(x, 2, z, "brick");
            }
            // Leaves out the roof and gable over x 8 to 9 and z 5 to 6. The figure on the roof
            // stands in this gap.
            if (x >= 8 && z <= 6)
                continue;    // not yet
            // The roof climbs from both eaves to the middle: z = 5 to 10 gives heights 3, 4, 5, 5,
            // 4, 3. The turn changes from 0 to 2 after z = 7, so the two slopes face opposite
            // ways.
            const int top = Eaves + std::min(z - 5, 10 - z);
            put(x, top, z, "roof", z <= 7 ? 0 : 2);
            // Fills the gable between wall and roof on the two side walls: at z = 7 the planks go
            // to heights 3 and 4, at z = 5 there are none.
            for (int y = Eaves; isSide && y < top; ++y)
                put(x, y, z, "dark_plank");
        }
    for (int x = 2; x <= 12; ++x)
        if (x < 5 || x > 8)
            put(x, 0, 3, "fence");
    for (const Int3& cell : {Int3(3, 0, 4), Int3(10, 0, 4), Int3(15, 4, 13)})
        put(cell.x, cell.y, cell.z, "lantern");
    put(3, 0, 6, "pumpkin", 2);
    put(11, 0, 8, "pumpkin", 2);
    for (const Int3& cell : {Int3(12, 0, 9), Int3(12, 1, 9), Int3(13, 0, 9)})
        put(cell.x, cell.y, cell.z, "crate");
    for (int y = 0; y < 4; ++y)
        put(15, y, 13, "stone");
}

}

/// Friends build a house: one is still on the roof, and one brings a pumpkin.
Shot Stages::Creative(Object& root)
{
    CreativeWorld& world = root.AddChild("CreativeWorld").Add<CreativeWorld>();
    world.BuildIsland();
    Cottage(world);
    const Vec3 o = PlotSpace::Origin, eye = o + Vec3(11.4f, 2.0f, -3.2f);
    Fill(root, o + Vec3(11.0f, 3.2f, -0.5f), Color::Hex(0xFFD8A0), 1.0f, 13);
    Fill(root, o + Vec3(7.0f, 2.2f, 7.5f), Color::Hex(0xFFC060), 2.5f, 5);    // somebody is at home
    const Vec3 carrier = o + Vec3(13.2f, 0, 1.5f);
    const AvatarRig& rig =
        *Hero(root, eye, Outfit(0), carrier, 10, With(Idle, {{&AvatarRig::ArmL, {-172, 0, 8}}, {&AvatarRig::ArmR, {-172, 0, -8}}})).Rig;
    Object& pumpkin = root.AddChild("Pumpkin");
    BlockLook::Dress(pumpkin, "pumpkin");
    // The pumpkin sits midway between both hands and 0.4 above them, so the carrier must already
    // be posed with raised arms.
    pumpkin.SetPose((rig.HandL->Position() + rig.HandR->Position()) * 0.5f + Up * 0.4f, AngleAxis(Yaw(carrier, eye), Up));
    // Height 3 is the top of the wall's last brick, which fills height 2. With the roof corner
    // closed, this figure would stand inside a block.
    Hero(root, eye, Outfit(2), o + Vec3(8.9f, 3, 5.5f), 60, Strike);
    Hero(root, eye, Outfit(4), o + Vec3(8.6f, 0, 1.7f), 25, Gesture(Emote::Cheer));
    return {.Eye = eye, .Target = o + Vec3(9.6f, 2.5f, 6), .Fov = 55, .Glow = 0.3f, .Vignette = 0.2f};
}

}
