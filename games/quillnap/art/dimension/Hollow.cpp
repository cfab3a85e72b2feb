/*
 * Builds the fixed scenery of an island: ground, rim and fence, lamps, door, bench, portal, and
 * the patch and price sign around the giant pumpkin. Hollow runs the steps; it asks into for the
 * mesh of a position and then draws at that same position, so these meshes hold world coordinates.
 * Variation comes from hashes of an index or a place. The pumpkin's body is not drawn here, only
 * its surroundings and its light.
 */
#include "games/quillnap/art/dimension/DimensionParts.h"
#include "games/quillnap/logic/events/GiantPumpkin.h"
#include "games/quillnap/logic/events/PhantomExpress.h"
#include "games/quillnap/logic/map/DimensionLayout.h"
#include "games/quillnap/logic/map/PortalRules.h"

// An island in the void at the end of the rails, where the giant pumpkin lives.
namespace Zuvo::Games::Quillnap::DimensionModels
{

namespace
{

constexpr float West = 2581, East = 2640, South = 15, North = 75;
constexpr Vec3 Centre{(West + East) / 2, 0, (South + North) / 2};
constexpr float TrackGap = 6;    // half of the opening in the fence

void Island(const ModelFrame& island)
{
    island.Box({0, -1.22f, 0}, {East - West, 2.4f, North - South}, 0x4A4652);
    // Turned over by 180 degrees, the prism hangs from the slab and narrows from radius 31 to 4 on
    // its way down.
    island.Prism({0, -2.3f, 0}, 31, 4, 38, 8, Euler(180, 22.5f, 0), 0x3E3A48);
    for (int i = 0; i < 7; ++i)
    {
        const uint32_t hash = ArtHash::Of(i, 91, 1131);
        const float angle = 2 * Pi * i / 7 + 0.3f * Sway(hash, 0);
        island.Prism(Around(angle, 24, -2.2f), 6 + 3 * Chance(hash, 1), 0, 12 + 10 * Chance(hash, 2), 6, Euler(180, angle * RadToDeg, 0),
                     Vary(0x34303E, hash));
    }
}

/// A kerb stone at the rim and a piece of fence behind it; x runs along the rim, +z inward.
void RimPiece(const ModelFrame& rim, uint32_t hash)
{
    const float height = 0.4f + 0.3f * Chance(hash, 0);
    rim.Box({0, 0.1f, 0.5f}, {2.6f, height, 1}, Euler(0, 6 * Sway(hash, 1), 0), Vary(StoneDark, hash));
    if (hash % 4 == 0)
        rim.Box({0, 0.1f + height / 2, 0.5f}, {1.1f, 0.08f, 0.9f}, Moss);
    rim.Box({0, 0.55f, 1.25f}, {0.08f, 1.1f + 0.2f * Chance(hash, 2), 0.08f}, Euler(7 * Sway(hash, 3), 0, 7 * Sway(hash, 4)), IronLight);
    for (const float y : {0.45f, 0.85f})
        rim.Box({0, y, 1.25f}, {3, 0.04f, 0.04f}, IronLight);
}

void Rim(const MeshAt& into)
{
    constexpr float Every = 3;
    const auto piece = [&](const Vec3& at, float heading, int side)
    {
        // The side is hashed too, since x + z alone repeats: (2582.5, 15) in the south and (2581,
        // 16.5) in the west both give 2597.5.
        RimPiece({into(at), at, Euler(0, heading, 0)}, ArtHash::Of(side, RoundToInt(at.x + at.z), 1137));
    };
    for (float x = West + Every / 2; x < East - 1; x += Every)
    {
        piece({x, 0, South}, 0, 0);
        piece({x, 0, North}, 180, 1);
    }
    for (float z = South + Every / 2; z < North - 1; z += Every)
    {
        // Leaves out the pieces centred at 40.5, 43.5, 46.5 and 49.5. Their neighbours end at 39
        // and 51, so the opening is exactly as long as the brass edge in Hollow.
        if (std::abs(z - Centre.z) >= TrackGap)
            piece({West, 0, z}, 90, 2);
        piece({East, 0, z}, 270, 3);
    }
}

/// Leaves and vines spread from the house.
void Patch(const ModelFrame& patch)
{
    for (int i = 0; i < 7; ++i)
    {
        const uint32_t hash = ArtHash::Of(i, 13, 1139);
        const float angle = 2 * Pi * i / 7 + 0.3f * Sway(hash, 0);
        patch.Box(Around(angle, 4 + 0.6f * Chance(hash, 1), 0.1f), {1.6f, 0.06f, 1.3f}, Euler(0, -angle * RadToDeg, 6 * Sway(hash, 2)),
                  Vary(PumpkinLeaf, hash));
        Stick(patch, Around(angle, 2.6f, 0.15f), Around(angle - 0.5f, 4.8f, 0.1f), 0.12f, PumpkinStem);
    }
}

void PriceSign(const ModelFrame& sign, bool persian)
{
    sign.Box({0, 0.85f, -0.08f}, {0.12f, 1.7f, 0.1f}, Post);
    sign.Box({0, 1.7f, 0}, {2.1f, 0.8f, 0.08f}, Wood);
    const auto write = [&](std::string_view text, float x, float pixel, uint32_t colour)
    {
        // Someone facing the +z side reads towards -x, so the candy at 0.72 comes before the
        // number at -0.2. At 0.05 the text clears the board, whose face is at 0.04.
        EggModels::Text(sign.Mesh, text, sign.Point(x, 1.7f, 0.05f), sign.Turn * -Right, Up, pixel, colour, Glow);
    };
    write(EggModels::Candy, 0.72f, 0.07f, PumpkinOrange);
    write(EggModels::Number(GiantPumpkin::Price, persian), -0.2f, 0.05f, 0xFFE08A);
}

}

void Hollow(const MeshAt& into, const LanternSpot& lantern, bool persian)
{
    Island({into(Centre), Centre});
    Rim(into);
    const Vec3 edge(West + 0.15f, 0.05f, Centre.z);
    into(edge).Box(edge, {0.2f, 0.1f, 2 * TrackGap}, Brass);

    const Vec3 &door = TrainRules::HollowDoor, &portal = Logic::PortalRules::HollowPortal(), &pumpkin = GiantPumpkin::Position();
    const Vec3 lamps[] = {{2585, 0, 19}, {2636, 0, 19}, {2585, 0, 71}, {2636, 0, 71}, door + Vec3(1, 0, -5), door + Vec3(1, 0, 5)};
    for (const Vec3& at : lamps)
        LampPost(into(at), at, static_cast<int>(at.x - DimensionLayout::DimensionShift + 3 * at.z), lantern);
    BoardRing(into(door), door);
    const Vec3 bench = door + Vec3(3, 0, -7.5f);
    Bench({into(bench), bench, Euler(0, 270, 0)}, 2.2f);
    HollowPortal(into(portal), portal, Logic::PortalRules::HollowFacing, lantern);

    Patch({into(pumpkin), pumpkin});
    const Vec3 sign = pumpkin + Vec3(-4.6f, 0, -3.6f);
    // Goes into the mesh of the pumpkin's position, together with the patch, though the sign
    // stands a few steps away.
    PriceSign({into(pumpkin), sign, Euler(0, 270, 0)}, persian);
    Shine(lantern, pumpkin + Vec3(-4, 2.4f, 0), LampKind::Pumpkin);
}

}
