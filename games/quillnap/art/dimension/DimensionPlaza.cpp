/*
 * Builds the plaza's furniture out of simple shapes. Plaza asks its MeshAt for the mesh that
 * belongs to a place and then draws there in world coordinates, so the same position is passed
 * twice. Lamp posts come before the bunting, because each one returns its leaning top and the
 * cords are tied to those points. Variation comes from hashes of position or seed, so a piece
 * looks the same each time it is built.
 */
#include "games/quillnap/art/dimension/DimensionParts.h"
#include "games/quillnap/logic/map/DimensionLayout.h"

// The safe place where players arrive, and furniture that stands elsewhere too.
namespace Zuvo::Games::Quillnap::DimensionModels
{

namespace
{

void EchoCorner(const ModelFrame& corner)
{
    // The disc lies a little above the floor and the ring 0.01 above the disc, since surfaces in
    // one plane would flicker.
    corner.Disc({0, 0.025f, 0}, 0.95f, 0.8f, 14, 0x5A4A6A);
    corner.Mesh.Ring(corner.Point(0, 0.035f, 0), 0.8f, 0.95f, 0.84f, 14, 0x7A6A8A);
    const ModelFrame bowl = corner.Part({-1.15f, 0, 0.6f});
    bowl.Prism(Zero, 0.18f, 0.24f, 0.1f, 10, 0x8A8AA4, Lit, false);
    bowl.Disc({0, 0.06f, 0}, 0.21f, 0.21f, 10, 0x2A2632);
}

void PumpkinPile(PaletteMesh& mesh, const Vec3& at, const LanternSpot& lantern)
{
    for (int i = 0; i < 5; ++i)
    {
        // Only x goes into the hash, so two piles at the same rounded x would get the same
        // pumpkins.
        const uint32_t hash = ArtHash::Of(RoundToInt(at.x - DimensionLayout::DimensionShift), i, 1121);
        // The first stands in the middle. The other four are about 1.5 radians apart, which takes
        // them roughly once around it.
        const Vec3 place = i == 0 ? Zero : Around(1.5f * i + 0.4f * Sway(hash, 0), 0.9f + 0.3f * Chance(hash, 1));
        // The carved one looks to the road.
        const float yaw = i == 0 ? HeadingOf(Vec3(DimensionLayout::RoadX, 0, at.z + 10) - at) : 360 * Chance(hash, 2);
        Pumpkin(mesh, at + place, 0.5f + 0.4f * Chance(hash, 3), Euler(0, yaw, 0),
                {.Carved = i == 0, .Skin = hash & 1 ? PumpkinDeep : PumpkinOrange});
    }
    Shine(lantern, at + Vec3(0, 0.4f, 0), LampKind::Pumpkin);
}

/// One board for each biome, in its gate's colour.
void NoticeBoard(const ModelFrame& post)
{
    post.Box({0, 1.6f, 0}, {0.18f, 3.2f, 0.18f}, Post);
    for (int i = 0; i < 3; ++i)
    {
        // The boards hang at 2.7, 2.1 and 1.5, rolled by −6, 0 and 6 degrees.
        const ModelFrame board = post.Part({0, 2.7f - 0.6f * i, -0.13f}, Euler(0, 0, 6.0f * (i - 1)));
        board.Box(Zero, {1.4f, 0.42f, 0.08f}, 0x6A5240);
        board.Box({0, 0, -0.05f}, {0.9f, 0.12f, 0.03f}, GateGlow[i], Glow);
    }
}

}

Vec3 LampPost(PaletteMesh& mesh, const Vec3& at, int seed, const LanternSpot& lantern)
{
    const uint32_t hash = ArtHash::Of(seed, 5, 1123);
    const Quat lean = Euler(4 * Sway(hash, 0), 0, 4 * Sway(hash, 1));
    // The top is worked out with the same lean as the pole below, so cap, arm and bunting meet the
    // pole's real end. The lamp's own frame has no turn and hangs upright.
    const Vec3 top = at + lean * Vec3(0, 3.7f, 0), end = top + HeadingVector(360 * Chance(hash, 2)) * 0.7f;
    mesh.Prism(at, 0.2f, 0.12f, 0.3f, 6, IronLight);
    mesh.Prism(at, 0.08f, 0.06f, 3.7f, 6, lean, Iron);
    mesh.Prism(top, 0.1f, 0, 0.3f, 4, Iron);
    Stick(mesh, top - Vec3(0, 0.25f, 0), end + Vec3(0, 0.12f, 0), 0.05f, Iron);

    const ModelFrame lamp{mesh, end - Vec3(0, 0.25f, 0)};
    lamp.Box({0, 0.3f, 0}, {0.03f, 0.2f, 0.03f}, Iron);
    lamp.Box(Zero, {0.28f, 0.36f, 0.28f}, FaceGlow, Glow);
    lamp.Box({0, 0.2f, 0}, {0.34f, 0.06f, 0.34f}, Iron);
    lamp.Prism({0, 0.23f, 0}, 0.24f, 0, 0.18f, 4, Iron, Lit, false, Corner);
    lamp.Box({0, -0.2f, 0}, {0.3f, 0.05f, 0.3f}, Iron);
    Shine(lantern, lamp.At, LampKind::Candle);
    return top;
}

void Bunting(PaletteMesh& mesh, const Vec3& from, const Vec3& to)
{
    constexpr float Every = 1.4f;
    // Ten units give 7 pennants and a sag of 0.49. At least one is kept, because the count is
    // divided by below.
    const int pennants = std::max(1, RoundToInt(glm::distance(from, to) / Every));
    const float sag = 0.35f + 0.02f * pennants;
    constexpr uint32_t Colours[] = {PumpkinOrange, 0x6A5A86, Violet};
    // The sine is 0 at both ends, so the cord starts and finishes exactly on the points it is tied
    // to.
    const auto cord = [&](float t) { return Lerp(from, to, t) - Vec3(0, sag * std::sin(Pi * t), 0); };
    const Vec3 along = Normalize(to - from) * 0.3f;
    for (int i = 0; i < pennants; ++i)
    {
        const Vec3 at = cord((i + 0.5f) / pennants), joint = cord((i + 1.0f) / pennants);
        Tri2(mesh, at - along, at + along, at - Vec3(0, 0.5f, 0), Colours[i % 3]);
        Stick(mesh, cord(static_cast<float>(i) / pennants), joint, 0.03f, 0x6A6478);
        // Lights hang where two stretches meet; the last joint is the far end of the cord and gets
        // none.
        if (i + 1 < pennants)
            Gem(mesh, joint - Vec3(0, 0.1f, 0), 0.16f, Flame, Glow);
    }
}

void Bench(const ModelFrame& bench, float width)
{
    bench.Box({0, 0.45f, 0}, {width, 0.1f, 0.55f}, 0x54403A);
    bench.Box({0, 0.8f, -0.25f}, {width, 0.45f, 0.08f}, 0x54403A);
    for (const float s : Sides)
    {
        bench.Box({(width / 2 - 0.15f) * s, 0.2f, 0}, {0.1f, 0.4f, 0.5f}, Iron);
        bench.Box({(width / 2 - 0.15f) * s, 0.7f, -0.2f}, {0.08f, 0.6f, 0.06f}, Iron);
    }
}

void Plaza(const MeshAt& into, const LanternSpot& lantern)
{
    const Vec3 &portal = DimensionLayout::StallOf(StallKind::HomePortal).Position, &echo = DimensionLayout::EchoSpot;
    PortalFrame({into(portal), portal}, FaceGlow, lantern);
    EchoCorner({into(echo), echo});

    const auto lamp = [&](float x, float z)
    {
        // The seed mixes x and z so that posts differ, and leaving out DimensionShift keeps their
        // looks if the dimension is moved.
        return LampPost(into({x, 0, z}), {x, 0, z}, static_cast<int>((x - DimensionLayout::DimensionShift) * 7 + z), lantern);
    };
    // Each pair holds the z of the two posts by the road, then the z of the two at the outer ends.
    for (const auto& [road, corner] : {Vec2(40, 24), Vec2(60, 66)})    // pennants over the road and out to the corners
    {
        const Vec3 tops[] = {lamp(2100, corner), lamp(DimensionLayout::RoadX - 9, road), lamp(DimensionLayout::RoadX + 9, road), lamp(2200, corner)};
        // A span crosses from one post to the next, so it goes into the mesh at its midpoint.
        for (size_t i = 1; i < std::size(tops); ++i)
            Bunting(into((tops[i - 1] + tops[i]) * 0.5f), tops[i - 1], tops[i]);
    }
    for (const Vec3& at : {Vec3(2095, 0, 30), Vec3(2205, 0, 62), Vec3(2096, 0, 60)})
        PumpkinPile(into(at), at, lantern);

    const Vec3 board(2162, 0, 74);
    NoticeBoard({into(board), board});
    for (const float s : Sides)
    {
        const Vec3 at(DimensionLayout::RoadX + 20 * s, 0, 50);
        // Turned by −90 on the +x side and 90 on the other, so both benches face the road.
        Bench({into(at), at, Euler(0, -90 * s, 0)}, 2);
    }
}

}
