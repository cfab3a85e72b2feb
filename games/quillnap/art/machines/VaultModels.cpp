/*
 * Builds small meshes from boxes and prisms: a leaning safe and its door, marks for the door's
 * sockets, two loose parts, and a crate with lid and contents. VaultFrame yields the position and
 * rotation that BuildVaultBody takes. Door and lid have one edge at the origin, so turning the
 * mesh swings it there. Socket gives points in the door's own space, and BuildSocket models a mark
 * around its own origin to go there.
 */
#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/art/EggArtKit.h"
#include "games/quillnap/logic/map/ValleyLayout.h"

// The stolen vault, the parts that open it, and the snack crates.
namespace Zuvo::Games::Quillnap::WhiskModels
{

namespace
{
constexpr int Glow = PaletteMesh::Glow;
constexpr uint32_t Steel = 0x3A3F46, Plate = 0x6A737E, Brass = 0xD9A441, Wood = 0xA87A4A, DarkWood = 0x7A5636;
// Mirrors a part: multiplying a coordinate or angle by -1 and then 1 gives both halves from one
// line.
constexpr float Sides[] = {-1, 1};
}

Frame VaultFrame(const ValleyLayout& layout)
{
    const Vec3& spot = layout.VaultSpot;
    // This is (±1, 0, 0.3) scaled to length 1, so the vault faces x = 0 and a little toward +z. A
    // spot at exactly x = 0 faces -x.
    const Vec3 front(spot.x >= 0 ? -0.9578263f : 0.9578263f, 0, 0.2873479f);    // toward the road
    return {{spot.x, -0.08f, spot.z}, LookRotation(front) * Euler(-3, 0, 4)};    // sunk in and leaning
}

void BuildVaultBody(PaletteMesh& mesh, const Vec3& at, const Quat& rotation)
{
    const ModelFrame vault{mesh, at, rotation};
    vault.Box({0, 0.9f, -0.6f}, {1.6f, 1.8f, 0.2f}, 0x7E8894);
    for (const float s : Sides)
        vault.Box({0.7f * s, 0.9f, 0.1f}, {0.2f, 1.8f, 1.2f}, 0x7E8894);
    vault.Box({0, 1.71f, 0.1f}, {1.4f, 0.18f, 1.2f}, Plate);
    vault.Box({0, 0.09f, 0.1f}, {1.4f, 0.18f, 1.2f}, Plate);
    // Quad is called on the mesh, not the frame, so the point and both edges must be turned by
    // hand. At z = -0.495 it lies 0.005 in front of the back wall's inner face, which keeps the
    // two surfaces from flickering.
    mesh.Quad(vault.Point(0, 0.92f, -0.495f), rotation * Vec3(-0.6f, 0, 0), rotation * Vec3(0, 0.72f, 0), 0x15181C);
    vault.Box({0, 0.6f, -0.3f}, {1.1f, 0.06f, 0.36f}, 0x2B3038);
    vault.Box({0, 0.66f, -0.3f}, {0.7f, 0.06f, 0.24f}, 0x7A2430);
    for (const float x : Sides)
        for (const float z : Sides)
            vault.Box({0.62f * x, -0.04f, 0.45f * z}, {0.22f, 0.16f, 0.22f}, Steel);
    for (int i = 0; i < 6; ++i)
        for (const float s : Sides)
            vault.Box({0.7f * s, 0.25f + 0.27f * i, 0.71f}, {0.05f, 0.05f, 0.02f}, 0xB8C2CC);
    // Battered on its way here
    vault.Box({0.81f, 1.1f, -0.1f}, {0.02f, 0.34f, 0.4f}, Euler(8, 0, 6), 0x5A626C);
    vault.Box({-0.3f, 1.81f, -0.2f}, {0.4f, 0.02f, 0.3f}, Euler(6, 20, -5), 0x5A626C);
    vault.Box({-0.72f, 1.62f, 0.55f}, Vec3(0.3f), Euler(20, 35, 15), Plate);
    vault.Box({-0.81f, 1.05f, 0.05f}, {0.02f, 0.36f, 0.46f}, 0xB8902E);
    vault.Box({-0.822f, 1.05f, 0.05f}, {0.01f, 0.24f, 0.04f}, Euler(30, 0, 0), 0x5C4A20);

    // A second frame without the rotation keeps the ground level while the vault leans. With
    // VaultFrame's height of -0.08, the disc at 0.085 ends up 0.005 above zero.
    const ModelFrame ground{mesh, at};
    ground.Disc({0, 0.085f, 0}, 1.7f, 1.5f, 12, 0x5E5434);
    for (int i = 0; i < 9; ++i)    // reeds have grown around it
    {
        const uint32_t hash = ArtHash::Of(i, 61, 977);
        // Steps of 0.9 radians pass a full turn after seven reeds, so the last two fall among the
        // first.
        const float angle = 0.9f * i + 0.3f * ArtHash::Signed(hash), far = 1.4f + 0.5f * ArtHash::Unit(hash >> 8);
        const float height = 0.6f + 0.6f * ArtHash::Unit(hash >> 12);
        ground.Box({far * std::cos(angle), height / 2, far * std::sin(angle)}, {0.05f, height, 0.05f},
                   Euler(12 * ArtHash::Signed(hash >> 4), 0, 12 * ArtHash::Signed(hash >> 6)), i % 2 ? 0x5F6B34 : 0x7A8A4A);
    }
}

PaletteMesh BuildVaultDoor(EggArtKit& kit)
{
    constexpr float Middle = DoorWidth / 2;
    PaletteMesh m(kit);
    // The hinge edge is x = 0 and the door runs to x = DoorWidth, with its front toward +z.
    // Centring the mesh instead would make it turn about the wrong line.
    m.Box({Middle, 0, 0.06f}, {DoorWidth, DoorHeight, 0.12f}, 0x8E98A4);
    m.Box({Middle, 0, 0.122f}, {1.04f, 1.24f, 0.01f}, 0x9EA8B4);
    const ModelFrame wheel{m, {Middle, 0.12f, 0.16f}};
    for (int i = 0; i < 8; ++i)
    {
        const float angle = i * Pi / 4;
        // The pieces are 0.21 long because eight sides at radius 0.26 need 2 * 0.26 * tan(22.5) =
        // 0.215 to close the ring.
        wheel.Box({0.26f * std::cos(angle), 0.26f * std::sin(angle), 0}, {0.05f, 0.21f, 0.05f}, Euler(0, 0, 45.0f * i), 0xC9D3DA);
    }
    for (const float roll : {45.0f, 135.0f})
        wheel.Box(Zero, {0.5f, 0.04f, 0.03f}, Euler(0, 0, roll), 0xB8C2CC);
    m.Prism({Middle, 0.12f, 0.12f}, 0.07f, 0.07f, 0.08f, 8, Euler(90, 0, 0), Brass);
    for (int i = 0; i < 8; ++i)
        m.Box({0.08f + 1.04f * i / 7, 0.64f, 0.125f}, {0.04f, 0.04f, 0.02f}, Steel);
    m.Box({0.9f, -0.15f, 0.127f}, {0.26f, 0.2f, 0.01f}, Euler(0, 0, 15), Plate);
    for (const float s : Sides)
        m.Prism({-0.02f, 0.45f * s - 0.08f, 0.06f}, 0.05f, 0.05f, 0.16f, 6, Steel);
    // These plates share their x and y with Socket, so the two must change together.
    for (int i = 0; i < 5; ++i)
        m.Box({0.2f + 0.2f * i, -0.42f, 0.117f}, {0.12f, 0.12f, 0.02f}, Steel);
    return m;
}

// An index out of range is clamped to the five plates: 7 counts as 4 and gives x = 1.0, -1 counts
// as 0 and gives 0.2.
Vec3 Socket(int i) { return {0.2f + 0.2f * std::clamp(i, 0, 4), -0.42f, 0.125f}; }

PaletteMesh BuildSocket(EggArtKit& kit, bool lit)
{
    PaletteMesh m(kit);
    if (!lit)
    {
        m.Box({0, 0, 0.004f}, {0.08f, 0.08f, 0.01f}, Euler(0, 0, 45), 0x1C1E22);
        return m;
    }
    // Its face at 0.014 stands above the frame's 0.007. Turned by 45 degrees it is 0.141 across,
    // so the points reach just past the 0.13 frame.
    m.Box({0, 0, 0.008f}, {0.1f, 0.1f, 0.012f}, Euler(0, 0, 45), 0x7CFF8A, Glow);
    m.Box({0, 0, 0.002f}, {0.13f, 0.13f, 0.01f}, Brass);
    return m;
}

PaletteMesh BuildLostPart(EggArtKit& kit, int part)
{
    PaletteMesh m(kit);
    // Zero picks the gear; other numbers fall through to the pipe.
    if (part == 0)
    {
        const ModelFrame gear{m, {0, 0.12f, 0}, Euler(62, 30, 0)};
        gear.Prism({0, -0.03f, 0}, 0.2f, 0.2f, 0.06f, 10, Brass);
        for (int i = 0; i < 8; ++i)
            gear.Box(HeadingVector(45.0f * i) * 0.23f, {0.07f, 0.06f, 0.08f}, Euler(0, 45.0f * i, 0), Brass);
        gear.Prism({0, 0.03f, 0}, 0.07f, 0.07f, 0.03f, 8, 0x6FE3FF, Glow);
        for (int i = 0; i < 5; ++i)
        {
            const float angle = 2 * Pi * ArtHash::Unit(ArtHash::Of(i, 71, 991));
            // Added to the mesh, not the tilted gear frame, so these strips lie flat. 57 turns
            // radians into rough degrees: Pi gives 179.
            m.Box({0.3f * std::cos(angle), 0.01f, 0.3f * std::sin(angle)}, {0.18f, 0.01f, 0.015f}, Euler(0, 57 * angle, 0), 0x6B4A2F);
        }
        return m;
    }
    const ModelFrame pipe{m, {-0.18f, 0.1f, 0}, Euler(0, 40, 75)};
    pipe.Prism(Zero, 0.08f, 0.08f, 0.42f, 8, 0xC87533);
    for (int i = 0; i < 5; ++i)
        pipe.Prism({0, 0.05f + 0.075f * i, 0}, 0.11f, 0.11f, 0.025f, 8, 0xE09A5A);
    // Gem takes the mesh, so its place is first carried out of the tilted pipe's frame; 0.47 is
    // 0.05 beyond the pipe's end.
    EggModels::Gem(m, pipe.Point(0, 0.47f, 0), 0.12f, 0xFF8A3D, Glow);
    m.Ball({-0.05f, -0.04f, 0}, {0.6f, 0.2f, 0.5f}, 0xD8A070);
    return m;
}

PaletteMesh BuildCrate(EggArtKit& kit)
{
    constexpr float W = CrateSize.x, H = CrateSize.y, D = CrateSize.z;
    PaletteMesh m(kit);
    m.Box({0, 0.025f, 0}, {W, 0.05f, D}, Wood);
    for (const float s : Sides)
    {
        m.Box({0, H / 2, (D / 2 - 0.025f) * s}, {W, H, 0.05f}, Wood);
        // Shorter by both 0.05 walls across the ends, so these fit between them without
        // overlapping.
        m.Box({(W / 2 - 0.025f) * s, H / 2, 0}, {0.05f, H, D - 0.1f}, Wood);
        for (const float y : {0.12f, H - 0.12f})
            m.Box({0, y, (D / 2 + 0.006f) * s}, {W + 0.02f, 0.08f, 0.012f}, DarkWood);
        // Centred 0.006 further out than the slats, so the diagonal crosses over them instead of
        // sharing their surface.
        m.Box({0, H / 2, (D / 2 + 0.012f) * s}, {0.08f, H - 0.1f, 0.012f}, Euler(0, 0, 38 * s), DarkWood);
        m.Box({(W / 2 + 0.006f) * s, H / 2, 0}, {0.012f, H - 0.1f, 0.08f}, DarkWood);
    }
    m.Box({0, 0.056f, 0}, {W - 0.1f, 0.01f, D - 0.1f}, 0x3A2A1E);
    return m;
}

PaletteMesh BuildCrateLid(EggArtKit& kit)
{
    PaletteMesh m(kit);
    // The hinge edge is z = 0 and the planks reach toward CrateSize.z. Each is 0.01 narrower than
    // its third, which leaves thin gaps.
    for (int i = 0; i < 3; ++i)
        m.Box({0, 0.025f, CrateSize.z * (i + 0.5f) / 3}, {CrateSize.x + 0.02f, 0.05f, CrateSize.z / 3 - 0.01f}, i % 2 ? 0xA07444 : 0xB0824F);
    for (const float s : Sides)
        m.Box({(CrateSize.x / 2 - 0.12f) * s, 0.058f, CrateSize.z / 2}, {0.08f, 0.02f, CrateSize.z}, DarkWood);
    return m;
}

PaletteMesh BuildSnacks(EggArtKit& kit)
{
    PaletteMesh m(kit);
    m.Box({0, 0.5f, 0}, {0.76f, 0.04f, 0.58f}, 0xC98A4A);
    for (int i = 0; i < 6; ++i)
    {
        const uint32_t hash = ArtHash::Of(i, 83, 997);
        m.Prism({0.25f * ArtHash::Signed(hash), 0.55f + 0.02f * (i % 2), 0.18f * ArtHash::Signed(hash >> 8)}, 0.08f, 0.08f, 0.025f, 6,
                Euler(20 * ArtHash::Signed(hash >> 4), 0, 20 * ArtHash::Signed(hash >> 6)), i % 2 ? 0xD9A35A : 0xE8C27A);
    }
    // Starts on the bed's top at 0.52 and is 0.16 tall, so it ends at 0.68, where the wider cap
    // begins.
    m.Prism({0.22f, 0.52f, 0.12f}, 0.07f, 0.07f, 0.16f, 8, 0xDCEBF2);
    m.Prism({0.22f, 0.68f, 0.12f}, 0.075f, 0.075f, 0.03f, 8, 0xE8584A);
    for (int i = 0; i < 8; ++i)    // crumbs
    {
        const uint32_t hash = ArtHash::Of(i, 87, 1009);
        const float angle = 2 * Pi * ArtHash::Unit(hash), far = 0.6f + 0.4f * ArtHash::Unit(hash >> 8);
        m.Box({far * std::cos(angle), 0.012f, far * std::sin(angle)}, Vec3(0.03f + 0.02f * ArtHash::Unit(hash >> 12)), Euler(0, 57 * angle, 0),
              0xD9A35A);
    }
    return m;
}

}
