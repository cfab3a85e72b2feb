/*
 * Composes models from a few balls, boxes and prisms. Builders that take the kit return a mesh of
 * their own, mostly a single glowing lump, while the scenery functions add to the caller's mesh at
 * a given place. Scenery varies only through its arguments, often a hash whose bits are shifted to
 * drive separate choices. Nest and GateArch also have strong definitions in the dimension gates,
 * which the linker prefers. Functions with empty bodies add no shapes and report no lamps.
 */
#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/art/EggArtKit.h"
#include "games/quillnap/logic/map/ValleyLayout.h"

// Plain stand-ins for models that nobody has drawn yet. They are weak: the real one, wherever it is defined, takes their place.
#define STAND_IN [[gnu::weak]]

namespace Zuvo::Games::Quillnap
{

namespace
{
constexpr int Glow = PaletteMesh::Glow;

PaletteMesh Lump(EggArtKit& kit, Paint colour = 0xB8B0C8)
{
    PaletteMesh m(kit);
    // Sizes are whole extents, so a ball 0.5 across with its centre at 0.25 rests on the origin.
    // Glow shows the colour without any light.
    m.Ball({0, 0.25f, 0}, Vec3(0.5f), colour, Glow);
    return m;
}

// The factor is 0.9, 1.0 or 1.1. Callers shift the hash before passing it when two parts should
// vary apart from each other.
Color32 Vary(uint32_t rgb, uint32_t hash) { return Palette::Shade(rgb, 0.9f + 0.1f * (hash % 3)); }
}

namespace PetModels
{

STAND_IN void Build(PaletteMesh& m, const Species& species, Mutation)
{
    m.Ball({0, 0.28f, 0}, {0.42f, 0.46f, 0.56f}, species.Colour);
    m.Ball({0, 0.58f, 0.2f}, {0.34f, 0.32f, 0.32f}, species.Colour);
    // The belly sits lower and further forward than the body: it reaches z = 0.30, where the body
    // at that height ends near 0.26, so the accent colour shows at the front.
    m.Ball({0, 0.2f, 0.06f}, {0.36f, 0.3f, 0.48f}, species.Accent);
    for (const float s : {-1.0f, 1.0f})
        m.Box({0.08f * s, 0.62f, 0.35f}, Vec3(0.05f), 0x16141A);
}

STAND_IN Picture PaintPortraits(int columns, int rows, int side)
{
    Picture picture(columns * side, rows * side);
    for (int y = 0; y < picture.Height; ++y)
        for (int x = 0; x < picture.Width; ++x)
        {
            // Rows of pixels count from the bottom but cells from the top, hence the flip. With 4
            // columns, 3 rows and a side of 32, the pixel (40, 70) lies in block column 1 and
            // block row 2, which gives cell 1 + (2 - 2) * 4 = 1.
            const int cell = x / side + (rows - 1 - y / side) * columns;
            const Species* species = SpeciesCatalog::At(cell);
            // The pixel's centre within its cell, from -0.5 to 0.5 on both axes, with y pointing
            // up.
            const Vec2 at = Vec2(x % side + 0.5f, y % side + 0.5f) / static_cast<float>(side) - Vec2(0.5f);
            Color32 colour = Palette::Hex(y % 2 ? 0x22303C : 0x1E2A36);
            // The factor on x grows with height, from 0.95 at y = -0.4 to 1.35 at y = 0.4, which
            // narrows the top into an egg. A cell without a species stays background unless it is
            // the plain egg's, so the colour choice below has to test for null first.
            if ((species || cell == Portraits::EggPortrait) && glm::length(at * Vec2(1.15f + 0.5f * at.y, 1)) < 0.4f)
                colour = Palette::Hex(!species ? 0xF4E8C8 : at.y < -0.12f ? species->Accent : species->Colour);
            picture.At(x, y) = colour;
        }
    return picture;
}

}

namespace ForestModels
{

namespace
{
constexpr uint32_t Mint = 0x9CF0C8, Sky = 0x8FE3FF, Lilac = 0xE6B8FF, Gold = 0xFFE38A, Bark = 0x4A3B2C, BarkDark = 0x3A2E24, Moss = 0x4F8A4A;
// Angle 0 points along +x and a quarter turn along +z; `y` is passed through as the height.
Vec3 Around(float radians, float radius, float y) { return {radius * std::cos(radians), y, radius * std::sin(radians)}; }
}

STAND_IN PaletteMesh BuildSecretEgg(EggArtKit& kit) { return Lump(kit, Lilac); }
STAND_IN PaletteMesh BuildPodLit(EggArtKit& kit) { return Lump(kit, Gold); }
STAND_IN PaletteMesh BuildTreeBloom(EggArtKit& kit) { return Lump(kit, Lilac); }
STAND_IN PaletteMesh BuildShrineOpen(EggArtKit& kit) { return Lump(kit, Mint); }
STAND_IN PaletteMesh BuildLute(EggArtKit& kit) { return Lump(kit, Gold); }
STAND_IN PaletteMesh BuildNet(EggArtKit& kit) { return Lump(kit); }
STAND_IN PaletteMesh BuildWisp(EggArtKit& kit) { return Lump(kit, Mint); }
STAND_IN PaletteMesh BuildStar(EggArtKit& kit) { return Lump(kit, Gold); }
STAND_IN PaletteMesh BuildNitroPad(EggArtKit& kit) { return Lump(kit, Sky); }
STAND_IN PaletteMesh BuildChevron(EggArtKit& kit) { return Lump(kit, Sky); }
STAND_IN PaletteMesh BuildButterfly(EggArtKit& kit, int) { return Lump(kit, Lilac); }
// The index goes straight into the colour table, so the caller must keep it in range.
STAND_IN PaletteMesh BuildMushroomLit(EggArtKit& kit, int index) { return Lump(kit, NoteHex[index]); }
STAND_IN PaletteMesh BuildNote(EggArtKit& kit, int colour) { return Lump(kit, NoteHex[colour]); }
STAND_IN PaletteMesh BuildHoop(EggArtKit& kit, int) { return Lump(kit, Gold); }
STAND_IN PaletteMesh BuildLamp(EggArtKit& kit, int colour) { return Lump(kit, LampHex[colour]); }
STAND_IN MeshPtr BuildStreak() { return WhiskModels::BuildStrip(); }

STAND_IN void GlowTree(PaletteMesh& mesh, const Vec3& at, float scale, const Quat& yaw, uint32_t hash)
{
    // Two frames share place and scale: `tree` turns with the yaw, while `level` stays aligned
    // with the world for parts that get their direction from the hash.
    const ModelFrame tree{mesh, at, yaw, scale}, level{mesh, at, NoRotation, scale};
    tree.Prism(Zero, 0.42f, 0.3f, 3.3f, 8, Euler(0, 0, 3), Bark, PaletteMesh::Lit, true, 0.2f);
    for (int i = 0; i < 3; ++i)
    {
        // Steps of 2.1 radians are close to a third of a turn, so the three roots spread evenly
        // from a start that the hash picks.
        const float angle = 2.1f * i + 2 * ArtHash::Unit(hash);
        // The box is longest along z, which LookRotation points outwards; the pitch of 25 degrees
        // then dips the outer end towards the ground.
        level.Box(Around(angle, 0.45f, 0.18f), {0.28f, 0.36f, 0.75f}, LookRotation(Around(angle, 1, 0)) * Euler(25, 0, 0), BarkDark);
    }
    tree.Ball({0, 4.4f, 0}, {4.2f, 2.8f, 4}, Vary(0x2F6B55, hash));
    tree.Ball({0.9f, 5.5f, -0.3f}, {2.8f, 2.1f, 2.7f}, Vary(0x3A7F63, hash >> 3));
    for (int i = 0; i < 4; ++i)
    {
        const uint32_t own = ArtHash::Of(hash & 0xFFFF, i, 401);
        // The vine goes straight into the mesh and not through a frame, so its length has to carry
        // the scale itself.
        const float length = (0.35f + 0.45f * ArtHash::Unit(own >> 12)) * scale;
        // A height of 3.3 is near the underside of the lower crown, which spans 3.0 to 5.8, so the
        // vines seem to hang from the leaves. `top` is already a point of the mesh, and what hangs
        // from it is measured down from there.
        const Vec3 top = level.Point(Around(1.57f * i + 0.8f * ArtHash::Unit(own), 1.1f + 0.6f * ArtHash::Unit(own >> 6), 3.3f));
        mesh.Box(top - Vec3(0, length / 2, 0), {0.03f, length, 0.03f}, 0x3A6E3E);
        EggModels::Gem(mesh, top - Vec3(0, length + 0.12f * scale, 0), 0.26f * scale, own & 1 ? Gold : Mint, Glow);
    }
}

STAND_IN void CrystalTree(PaletteMesh& mesh, const Vec3& at, float scale, const Quat& yaw, uint32_t hash)
{
    constexpr uint32_t Crystals[] = {Sky, Lilac, Mint};
    const ModelFrame tree{mesh, at, yaw, scale}, level{mesh, at, NoRotation, scale};
    tree.Prism(Zero, 0.3f, 0.2f, 2.3f, 6, 0xC9B8F0, PaletteMesh::Lit, true, 0.3f);
    for (int i = 0; i < 5; ++i)
    {
        const uint32_t own = ArtHash::Of(hash & 0xFFFF, i, 409);
        // The first shard leans 14 degrees less and is 1.3 times as long, which makes it the
        // middle spike. With a Unit of 0.5 it leans 14 degrees, the others 28.
        const float tilt = 18 + 20 * ArtHash::Unit(own >> 5) - (i == 0 ? 14 : 0);
        // The tilt applies first and the turn about y second, so the shards fan out around the
        // trunk. A top radius of 0 makes each one a point.
        tree.Prism({0, 2.1f, 0}, 0.18f, 0, 1.1f * (1 + ArtHash::Unit(own >> 10)) * (i == 0 ? 1.3f : 1), 5,
                   Euler(0, 72 * i + 30 * ArtHash::Unit(own), 0) * Euler(tilt, 0, 0), Crystals[(hash + i) % 3], Glow);
    }
    for (int i = 0; i < 3; ++i)
    {
        // The last number differs from that of the shards above, so the crystals on the ground get
        // hashes of their own.
        const uint32_t own = ArtHash::Of(hash & 0xFFFF, i, 419);
        const float angle = 2 * Pi * ArtHash::Unit(own);
        level.Prism(Around(angle, 0.6f, 0), 0.09f, 0, 0.35f + 0.3f * ArtHash::Unit(own >> 8), 5,
                    Euler(22 * ArtHash::Signed(own >> 4), angle * RadToDeg, 22 * ArtHash::Signed(own >> 12)), Crystals[i], Glow);
    }
    level.Disc({0, 0.02f, 0}, 1, 0.9f, 8, 0xD8D0F0);
}

STAND_IN void GlowFern(PaletteMesh& mesh, const Vec3& at, float scale, float yawDegrees, uint32_t hash)
{
    for (int i = 0; i < 5; ++i)
    {
        // Each frond has its own frame, a fifth of a turn from the last, so both boxes below can
        // be laid out along +z.
        const ModelFrame frond{mesh, at, Euler(0, 72 * i + yawDegrees, 0), scale};
        // The negative pitch lifts the outer end to about z = 0.66 and y = 0.39, where the glowing
        // tip takes over.
        frond.Box({0, 0.22f, 0.34f}, {0.14f, 0.03f, 0.72f}, Euler(-28, 0, 0), Vary(0x3F8A4A, hash));
        frond.Box({0, 0.42f, 0.7f}, {0.07f, 0.035f, 0.14f}, Euler(-10, 0, 0), hash & 4 ? Sky : Mint, Glow);
    }
}

STAND_IN void Toadstool(PaletteMesh& mesh, const Vec3& at, float scale, int index, uint32_t hash)
{
    for (int i = 0; i < (hash & 1 ? 3 : 2); ++i)
    {
        // Places, sizes and colours depend on `index` alone; `hash` only decides between two and
        // three stools.
        const uint32_t own = ArtHash::Of(index, i, 421);
        const float size = (0.8f + 0.6f * ArtHash::Unit(own >> 4)) * scale * (i == 0 ? 1.3f : 1);
        // The offset uses `scale` and not `size`, so a larger stool does not stand further out.
        const ModelFrame stool{mesh, at + Vec3(ArtHash::Signed(own), 0, ArtHash::Signed(own >> 8)) * 0.45f * scale, NoRotation, size};
        stool.Prism(Zero, 0.065f, 0.055f, 0.36f, 6, 0xE8E2D6);
        stool.Prism({0, 0.34f, 0}, 0.32f, 0.07f, 0.2f, 8, own & 2 ? 0x6A5ACD : 0x2F8A86);
        for (int spot = 0; spot < 3; ++spot)
        {
            const float angle = 2.1f * spot + 2 * ArtHash::Unit(own >> 10);
            // Halfway up the cap, at 0.44, its radius is about 0.195. A spot centred at 0.18
            // therefore sits half sunk in the slope.
            stool.Box(Around(angle, 0.18f, 0.44f), {0.07f, 0.025f, 0.07f}, Euler(-20 * std::sin(angle), angle * RadToDeg, 20 * std::cos(angle)),
                      own & 2 ? Mint : Sky, Glow);
        }
    }
}

STAND_IN void MossBoulder(PaletteMesh& mesh, const Vec3& at, float scale, const Quat& yaw, uint32_t hash)
{
    const ModelFrame rock{mesh, at, yaw, scale};
    // The ball reaches from -0.2 to 1.7, so the boulder is sunk into the ground. The moss ends at
    // 1.825 and shows as a cap on top.
    rock.Ball({0, 0.75f, 0}, {2.8f, 1.9f, 2.4f}, Vary(0x6E7A70, hash));
    rock.Ball({0, 1.55f, 0}, {2.2f, 0.55f, 1.9f}, Vary(Moss, hash >> 3));
    for (int i = 0; i < 3; ++i)
    {
        const Vec3 way = Around(2.2f * i + 2 * ArtHash::Unit(hash >> 5), 1, 0);
        // LookRotation turns the thin z side outwards, so the plates lie flat against the rock.
        rock.Box(1.3f * way + Vec3(0, 0.55f + 0.3f * i, 0), {0.3f, 0.2f, 0.04f}, LookRotation(way), i == 1 ? Sky : Mint, Glow);
    }
}

STAND_IN void EnchantedTreeBase(PaletteMesh& mesh, const Vec3& at)
{
    const ModelFrame tree{mesh, at};
    tree.Prism(Zero, 3, 2.35f, 7.6f, 12, Bark);
    tree.Ball({0, 11, 0}, {16, 8, 16}, 0x2F6B55);
    tree.Ball({3, 14, 1}, {10, 6, 10}, 0x3A7F63);
}
STAND_IN void EnchantShrineBase(PaletteMesh& mesh, const Vec3& at, const Quat& rotation)
{
    const ModelFrame shrine{mesh, at, rotation};
    shrine.Prism(Zero, 1, 0.9f, 0.3f, 8, 0x6E7A70);
    shrine.Box({0, 1, 0}, {0.9f, 1.4f, 0.4f}, 0x8A948A);
}
// Rounds to the nearest fifth of a turn and wraps into 0 to 4. The added 5 is for negative yaws,
// whose remainder is negative too: -72 gives -1, then 4.
STAND_IN int MushroomIndexOf(float yawDegrees) { return (RoundToInt(yawDegrees / 72) % 5 + 5) % 5; }
STAND_IN void RingMushroom(PaletteMesh& mesh, const Vec3& at, int index)
{
    mesh.Prism(at, 0.12f, 0.1f, 0.5f, 8, 0xE8E2D6);
    mesh.Prism(at + Vec3(0, 0.46f, 0), 0.42f, 0.1f, 0.28f, 10, NoteHex[index], Glow);
}
STAND_IN void LuteRoot(PaletteMesh& mesh, const Vec3& at, const Quat& yaw, uint32_t)
{
    const ModelFrame root{mesh, at, yaw};
    EggModels::Stick(mesh, root.Point(-0.8f, 0, 0), root.Point(0, 0.5f, 0), 0.25f, Bark);
    EggModels::Stick(mesh, root.Point(0, 0.5f, 0), root.Point(0.8f, 0, 0.2f), 0.25f, Bark);
}
STAND_IN void BrookStrip(PaletteMesh& mesh, std::span<const Vec3> points, float halfWidth, float height)
{
    for (size_t i = 0; i < points.size(); ++i)
    {
        // Only x and z of the points count; the whole brook lies at `height`.
        const Vec3 at(points[i].x, height, points[i].z);
        // Discs round off the joints between the strips. They lie 0.002 higher so that the
        // overlapping surfaces do not flicker.
        mesh.Disc(at + Vec3(0, 0.002f, 0), halfWidth, halfWidth, 14, 0xFFFFFF);
        // The last point gets a disc but has no next point to run a strip to.
        if (i + 1 == points.size())
            break;
        const Vec3 half = (Vec3(points[i + 1].x, height, points[i + 1].z) - at) * 0.5f;
        // The strip's direction is the difference of two neighbours, so they must differ in x or
        // z.
        mesh.Quad(at + half, Normalize(glm::cross(Up, half)) * halfWidth, half, 0xFFFFFF);
    }
}
STAND_IN void BrookBank(PaletteMesh& mesh, const Vec3& at, const Vec3& direction, float halfWidth, int index)
{
    // Even and odd indices take opposite banks. `direction` needs unit length for the offset to
    // equal `halfWidth`.
    const Vec3 side = glm::cross(Up, direction) * (index % 2 ? halfWidth : -halfWidth);
    mesh.Ball(at + side, {0.9f, 0.4f, 0.7f}, Vary(0x6E7A70, index));
}
STAND_IN GateFrame RaceGateFrame() { return {ValleyLayout::StallOf(StallKind::RaceGate).Position, NoRotation}; }
STAND_IN void RaceGateBase(PaletteMesh& mesh, const Vec3& at, const Quat& rotation)
{
    const ModelFrame gate{mesh, at, rotation};
    for (const float s : {-2.8f, 2.8f})
        gate.Box({s, 2, 0}, {0.4f, 4, 0.4f}, 0x2B2F38);
    // The beam starts at 3.8 and the posts end at 4, so they overlap without a gap.
    gate.Box({0, 4.2f, 0}, {6.4f, 0.8f, 0.5f}, 0xE8584A);
}
STAND_IN void StartLine(PaletteMesh& mesh, const Vec3& at, const Vec3& along)
{
    // Dropping y keeps the line level on a slope; `along` needs some horizontal part to give a
    // direction.
    const Vec3 way = Normalize(Vec3(along.x, 0, along.z));
    mesh.Quad(at + Vec3(0, 0.04f, 0), glm::cross(Up, way) * 3.0f, way * 0.4f, 0xF4F1EA);
}

}

namespace DimensionModels
{

STAND_IN PaletteMesh BuildHeadBody(EggArtKit& kit) { return Lump(kit, 0xD8701F); }
STAND_IN PaletteMesh BuildHeadTop(EggArtKit& kit, uint32_t face) { return Lump(kit, face); }
STAND_IN PaletteMesh BuildSmallPumpkin(EggArtKit& kit) { return Lump(kit, 0xD8701F); }
STAND_IN PaletteMesh BuildEchoBody(EggArtKit& kit) { return Lump(kit); }
STAND_IN PaletteMesh BuildEchoHead(EggArtKit& kit) { return Lump(kit); }
STAND_IN PaletteMesh BuildEchoTail(EggArtKit& kit) { return Lump(kit); }
STAND_IN PaletteMesh BuildCar(EggArtKit& kit) { return Lump(kit, 0x3A2E5A); }
STAND_IN PaletteMesh BuildLoco(EggArtKit& kit) { return Lump(kit, 0x3A2E5A); }
STAND_IN PaletteMesh BuildWheel(EggArtKit& kit) { return Lump(kit, 0x2B2F38); }
STAND_IN PaletteMesh BuildGiantPumpkin(EggArtKit& kit) { return Lump(kit, 0xD8701F); }
STAND_IN PaletteMesh BuildPumpkinEgg(EggArtKit& kit) { return Lump(kit, 0xD8701F); }
STAND_IN PaletteMesh BuildGhostEgg(EggArtKit& kit) { return Lump(kit, 0x9CFFC8); }
STAND_IN PaletteMesh BuildMemory(EggArtKit& kit, int) { return Lump(kit, 0x8FE3FF); }
STAND_IN PaletteMesh BuildSwirl(EggArtKit& kit, uint32_t outer, uint32_t inner)
{
    PaletteMesh m(kit);
    // The pitch of 90 degrees lays the column's axis along z, which makes it an upright disc from
    // z = 0 to 0.02.
    m.Prism(Zero, 1, 1, 0.02f, 16, Euler(90, 0, 0), outer, Glow);
    // This one runs from z = -0.02 to 0.04 and so stands out by 0.02 on both faces, visible from
    // either side.
    m.Prism({0, 0, -0.02f}, 0.5f, 0.5f, 0.06f, 16, Euler(90, 0, 0), inner, Glow);
    return m;
}
STAND_IN std::shared_ptr<Texture> MoonTexture(int side)
{
    // Every pixel starts white and see-through, and the loop changes alpha only. Filtering at the
    // rim thus blends white with white and leaves no dark edge.
    Picture picture(side, side, {255, 255, 255, 0});
    // Measures from pixel centres. At a side of 64 the radius is 31.36, so the outermost pixels,
    // at least 31.5 away, stay clear.
    for (int i = 0; i < side * side; ++i)
        if (glm::length(Vec2(i % side, i / side) + 0.5f - side * 0.5f) < side * 0.49f)
            picture.Pixels[i].A = 255;
    return MakeTexture("Moon", std::move(picture), {.Wrap = TextureWrap::Clamp});
}

STAND_IN Color32 GroundAt(float, float) { return Palette::Hex(0x7A7A9A); }
STAND_IN Color32 HollowGroundAt(float, float) { return Palette::Hex(0x6A6390); }
STAND_IN void Ridge(const MeshAt&, const LanternSpot&) {}
STAND_IN void GateArch(const MeshAt&, int, const std::string&, const LanternSpot&) {}
STAND_IN void Plaza(const MeshAt&, const LanternSpot&) {}
STAND_IN void Station(const MeshAt&, const LanternSpot&) {}
STAND_IN void Track(const MeshAt&, const LanternSpot&) {}
STAND_IN void Hollow(const MeshAt&, const LanternSpot&, bool) {}
STAND_IN void Prop(PaletteMesh& mesh, const Logic::Prop& prop, int, const LanternSpot&)
{
    mesh.Ball(prop.Position + Vec3(0, 0.3f, 0), Vec3(0.6f * prop.Scale), 0x888888);
}
STAND_IN void Nest(PaletteMesh& mesh, const Vec3& at, int, int) { mesh.Disc(at + Vec3(0, 0.12f, 0), 0.5f, 0.5f, 10, 0x6E6A64); }
STAND_IN void MainPortal(PaletteMesh& mesh, const Vec3& at, const LanternSpot& lantern)
{
    // The quarter turn puts the two posts apart along the world's z.
    const ModelFrame portal{mesh, at, Euler(0, 90, 0)};
    for (const float s : {-2.0f, 2.0f})
    {
        portal.Box({s, 1.9f, 0}, {0.6f, 3.8f, 0.7f}, 0x3A3048);
        // The callback may be empty, and calling an empty std::function throws.
        if (lantern)
            lantern(portal.Point(s, 4.2f, 0), LampKind::Pumpkin);
    }
    portal.Box({0, 4, 0}, {4.8f, 0.5f, 0.8f}, 0x2A2236);
}

}

}

#undef STAND_IN
