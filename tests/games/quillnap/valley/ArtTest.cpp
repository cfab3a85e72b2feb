/*
 * Checks the valley's art in two ways. Plain tests compare numbers: atlas colours, texture
 * coordinates, triangle directions, labels and bounds. The ArtSheets tests lay models out in a
 * grid, take a picture and count the pixels that differ from the background. A model is gathered
 * in a PaletteMesh tied to one EggArtKit, whose atlas holds the painted colours and grounds, and
 * then becomes a mesh through ToMesh or the kit's MakeMesh. Each test has its own kit, so nothing
 * painted in one shows up in another.
 */
#include "games/quillnap/Stage.h"

#include <set>

#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/art/EggArtKit.h"
#include "games/quillnap/art/InstanceSet.h"
#include "games/quillnap/logic/map/DimensionLayout.h"
#include "games/quillnap/valley/ValleyProps.h"

namespace Zuvo::Games::Quillnap::Testing
{

namespace
{

/// Every triangle of a solid must face away from its middle, or it is seen from inside.
void ExpectOutside(const PaletteMesh& model, const char* what)
{
    // The test is made against the origin, so a shape passed in must enclose it or, if flat, lie
    // clear of it.
    const MeshPtr mesh = model.ToMesh(what);
    const MeshData& data = mesh->Data();
    for (const auto& triangles : data.Triangles)
        for (size_t i = 0; i < triangles.size(); i += 3)
        {
            // Indices come in threes, one triangle each, and the order of the corners decides
            // which way the cross product points.
            const Vec3 &a = data.Positions[triangles[i]], &b = data.Positions[triangles[i + 1]], &c = data.Positions[triangles[i + 2]];
            const Vec3 faces = glm::cross(b - a, c - a);
            // The length of the cross product is twice the area. A triangle without area, such as
            // one at the tip of a cone, has no direction to check.
            if (glm::length(faces) < 1e-6f)
                continue;
            // The sum of the corners is three times the triangle's middle, which points the same
            // way, so there is no need to divide. A triangle in the plane y = 1 gives a sum with y
            // = 3, and passes only if it faces up.
            EXPECT_GT(glm::dot(faces, a + b + c), 0) << what;
            // Winding decides what is culled and the normal decides how it is lit, so the two must
            // agree. Only the first corner's normal is compared.
            EXPECT_GT(glm::dot(faces, data.Normals[triangles[i]]), 0) << what;
        }
}

Picture Pixels(const EggArtKit& kit) { return kit.Atlas()->Pixels(); }

Color32 ReadAt(const Picture& picture, const Vec2& uv)
{
    // The cast rounds down to the pixel that holds the point: at a width of 512, a uv.x of 0.5
    // reads column 256. A uv of exactly 1 would give a column one past the last.
    return picture.At(static_cast<int>(uv.x * picture.Width), static_cast<int>(uv.y * picture.Height));
}

}

TEST(Palette, GivesEachColourAPlaceOfItsOwn)
{
    EggArtKit kit;
    std::set<std::pair<float, float>> places;
    // The range runs from 0x101010 to 0x102F4F, so most neighbours differ by one step of blue.
    // Colours this close would show any rounding or merging in the palette.
    for (uint32_t rgb = 0x101010; rgb < 0x101010 + 8000; ++rgb)
    {
        const Vec2 uv = kit.Swatch(rgb);
        places.insert({uv.x, uv.y});
        // Read back right after the colour is asked for, and compared exactly. ASSERT stops at the
        // first mismatch instead of reporting thousands.
        ASSERT_EQ(ReadAt(kit.Atlas()->Pixels(), uv), Palette::Hex(rgb));
    }
    // The set drops duplicates, so two colours that shared a place would bring the count below
    // 8000.
    EXPECT_EQ(places.size(), 8000u);
    EXPECT_EQ(kit.Swatch(0x101010), kit.Swatch(Color32(16, 16, 16, 7)));    // alpha doesn't count

    // Once it is full, nothing painted before may change.
    const Vec2 old = kit.Swatch(0x101010);
    // These 2000 colours don't overlap the first 8000, so each asks for a place of its own. What
    // they get doesn't matter here, only that the first colour is still intact afterwards.
    for (uint32_t rgb = 0x800000; rgb < 0x800000 + 2000; ++rgb)
        kit.Swatch(rgb);
    EXPECT_EQ(ReadAt(kit.Atlas()->Pixels(), old), Palette::Hex(0x101010));
}

TEST(Palette, ReadsGroundWhereItWasPainted)
{
    EggArtKit kit;
    // Makes a painter whose colour tells where it was painted: red is the map's number, green is
    // |x| / 7 and blue is z / 8. On map 1, x = -101 and z = 301 give (1, 14, 38). Large values
    // wrap at 256: x = 2610 gives 373, stored as 117. The expected colour wraps in the same way,
    // so the two still match. The number is captured by value because the returned lambda outlives
    // the call.
    const auto ground = [](uint8_t map)
    {
        return [map](float x, float z)
        { return Color32(map, static_cast<uint8_t>(RoundToInt(std::abs(x) / 7)), static_cast<uint8_t>(RoundToInt(z / 8))); };
    };
    kit.PaintGround(ground(1));
    // One call paints both sides, so the sign of x picks the number that tells them apart.
    kit.PaintSidesGround([&](float x, float z) { return ground(x < 0 ? 2 : 3)(x, z); });
    kit.PaintDimensionGround(ground(4), ground(5));
    // Taken after all the painting, so a ground that was painted over another would show up as a
    // wrong red.
    const Picture atlas = Pixels(kit);
    const struct
    {
        int Map;
        // Uv is where the kit says the point lies in the atlas; At is the same point in the world,
        // with z held in y.
        Vec2 Uv, At;
    } cases[] = {
        {1, kit.GroundUv(-101, 301), {-101, 301}},
        {1, kit.GroundUv(179, 1739), {179, 1739}},
        {2, kit.SidesGroundUv(-900, 400), {-900, 400}},
        {3, kit.SidesGroundUv(1660, 1700), {1660, 1700}},
        {4, kit.DimensionGroundUv(2150, 355), {2150, 355}},
        {5, kit.HollowGroundUv(2610, 45), {2610, 45}},
    };
    for (const auto& c : cases)
    {
        const Color32 seen = ReadAt(atlas, c.Uv), painted = ground(static_cast<uint8_t>(c.Map))(c.At.x, c.At.y);
        // The map must match exactly, since a near miss here would mean reading another ground.
        EXPECT_EQ(seen.R, c.Map);
        // The atlas is coarser than the world, so the pixel may have been painted for a point
        // close by. Two steps of green allow about 14 units in x, and two of blue about 16 in z.
        EXPECT_NEAR(seen.G, painted.G, 2) << c.Map;
        EXPECT_NEAR(seen.B, painted.B, 2) << c.Map;
    }
}

TEST(PaletteMesh, SolidsAreSeenFromOutside)
{
    EggArtKit kit;
    // Gives each shape an empty mesh of its own, so a failure names the shape that caused it.
    const auto shape = [&](const char* what, const auto& add)
    {
        PaletteMesh mesh(kit);
        add(mesh);
        ExpectOutside(mesh, what);
    };
    // Unequal sides and a turn about all three axes would reveal a normal that was scaled or
    // turned wrongly.
    shape("Box", [](PaletteMesh& m) { m.Box(Zero, {1, 2, 3}, Euler(20, 30, 40), 0xFF0000); });
    shape("Ball", [](PaletteMesh& m) { m.Ball(Zero, {1, 2, 3}, Euler(20, 30, 40), 0xFF0000); });
    // Starts below the origin so that the origin lies inside. With the base at y = 0, the bottom's
    // corners would give a dot product of 0 and fail.
    shape("Prism", [](PaletteMesh& m) { m.Prism({0, -0.5f, 0}, 1, 0.4f, 1, 7, 0xFF0000); });
    shape("Cone", [](PaletteMesh& m) { m.Prism({0, -0.3f, 0}, 1, 0, 1, 7, 0xFF0000); });
    shape("Gem", [](PaletteMesh& m) { EggModels::Gem(m, Zero, 1, 0xFF0000); });
    // A flat shape has no inside. Lifted to y = 1, it passes only if it faces up.
    shape("Disc", [](PaletteMesh& m) { m.Disc({0, 1, 0}, 1, 2, 9, 0xFF0000); });
    shape("Ring", [](PaletteMesh& m) { m.Ring({0, 1, 0}, 0.5f, 1, 0.8f, 9, 0xFF0000); });
    shape("Ground", [](PaletteMesh& m) { m.Ground(-1, -1, 1, 1, 2, 2, 1); });
    // At z = -1, facing away from the origin means facing towards -z, although Right x Up is +z.
    shape("Quad", [](PaletteMesh& m) { m.Quad({0, 0, -1}, Right, Up, 0xFF0000); });
    shape("Egg band", [](PaletteMesh& m) { EggModels::EggBand(m, 1, -0.2f, 0.4f, 0.01f, 0xFF0000, 0, 12); });
}

TEST(EggArtKit, KnowsWhatItsMeshesAreMadeOf)
{
    EggArtKit kit;
    // The slots list which materials a mesh needs: the chest has a glowing part, the tube doesn't.
    EXPECT_EQ(kit.SlotsOf(kit.ChestMesh().get()), (std::vector<int>{PaletteMesh::Lit, PaletteMesh::Glow}));
    EXPECT_EQ(kit.SlotsOf(kit.TubeMesh().get()), (std::vector<int>{PaletteMesh::Lit}));
    // An index past the end gets the last note's mesh. Wrapping round seven notes would give 99 %
    // 7 = 1 instead.
    EXPECT_EQ(kit.NoteMesh(99), kit.NoteMesh(6));
    EXPECT_NE(kit.NoteMesh(5), kit.NoteMesh(6));
    EXPECT_NE(kit.PetMesh(3, Mutation::None), kit.PetMesh(3, Mutation::Gold));
    // Pointers are compared, so this holds only if the kit keeps a mesh and hands out the same one
    // again.
    EXPECT_EQ(kit.PetMesh(3, Mutation::Gold), kit.PetMesh(3, Mutation::Gold));
    EXPECT_NE(kit.EggMesh(3), kit.EggMesh(4));
    // A PaletteMesh with nothing in it yields null. Show dereferences every model it gets, so what
    // goes on a sheet must not be empty.
    EXPECT_FALSE(kit.MakeMesh(PaletteMesh(kit), "Nothing"));
}

TEST(PixelText, WritesNumbersAsPlayersReadThem)
{
    EXPECT_EQ(EggModels::Number(1234567, false), "1,234,567");
    // The flag changes the digits and the thousands separator as well.
    EXPECT_EQ(EggModels::Number(100000, true), "۱۰۰٬۰۰۰");
    EXPECT_EQ(EggModels::Number(0, false), "0");
    EXPECT_EQ(EggModels::GateLabel(3000, false), "⚡ 3,000");
    // Zero and infinity are no prices to be written as numbers: each is replaced by a sign of its
    // own.
    EXPECT_EQ(EggModels::GateLabel(0, false), EggModels::EggGlyph);
    EXPECT_EQ(EggModels::GateLabel(std::numeric_limits<double>::infinity(), true), EggModels::Rune);
    EXPECT_EQ(EggModels::TextWidth("1,000"), 27);
    EXPECT_EQ(EggModels::TextWidth(""), 0);
}

TEST(DimensionModels, EveryPropStandsOnTheGround)
{
    EggArtKit kit;
    // Counts through the enum, so the kinds from Gravestone to ManorHouse must stay next to each
    // other. Forty indices exercise the variants that a model derives from its index.
    for (int kind = static_cast<int>(PropKind::Gravestone); kind <= static_cast<int>(PropKind::ManorHouse); ++kind)
        for (int index = 0; index < 40; ++index)
        {
            int lights = 0;
            PaletteMesh mesh(kit);
            // The position has y = 5, yet the mesh must start near height 0, so a model must not
            // be raised by the height it is given.
            const Prop prop{static_cast<PropKind>(kind), 10, {2100, 5, 100}, 0, 30, 1.2f};
            // The callback reports where a lamp hangs. It must be near the prop in world
            // coordinates, measured from a point 2 above the ground.
            DimensionModels::Prop(mesh, prop, index, [&](const Vec3& at, LampKind)
            {
                ++lights;
                EXPECT_LT(glm::distance(at, Vec3(2100, 2, 100)), 12) << NameOf(prop.Kind);
            });
            const Bounds bounds = mesh.ToMesh("Prop")->LocalBounds();
            EXPECT_LT(bounds.Min.y, 0.06f) << NameOf(prop.Kind) << " floats";
            // A model may reach a little into the ground, so that no gap shows beneath it, but no
            // deeper than 0.7.
            EXPECT_GT(bounds.Min.y, -0.7f) << NameOf(prop.Kind) << " is buried";
            EXPECT_LE(lights, 1);
        }
}

TEST(ForestModels, EachRingMushroomKeepsItsNote)
{
    constexpr struct
    {
        float Yaw;
        int Index;
    } Cases[] = {{0, 0}, {72, 1}, {145, 2}, {288, 4}, {360, 0}, {-72, 4}, {-360, 0}};
    for (const auto& c : Cases)
        EXPECT_EQ(ForestModels::MushroomIndexOf(c.Yaw), c.Index) << c.Yaw;
}

TEST(ForestModels, ABrookNeedsTwoPoints)
{
    EggArtKit kit;
    PaletteMesh mesh(kit);
    // The first point comes twice, which makes a stretch without length or direction, and the
    // heights differ.
    constexpr Vec3 Points[] = {{0, 3, 0}, {0, 3, 0}, {6, 0, 8}};
    // The span holds just the first point, from which no direction can be had, so nothing may be
    // added.
    ForestModels::BrookStrip(mesh, {Points, 1}, 1, 0.1f);
    EXPECT_TRUE(mesh.Empty());
    ForestModels::BrookStrip(mesh, Points, 1, 0.1f);
    const Bounds bounds = mesh.ToMesh("Brook")->LocalBounds();
    // The strip lies at the height passed in, 0.1, not at the points' own 3.
    EXPECT_NEAR(bounds.Max.y, 0.1f, 0.01f);
    // The brook reaches 1 beyond its last point at z = 8. Cut off square to its direction (0.6,
    // 0.8), with 1 to either side, it would end at 8.6.
    EXPECT_NEAR(bounds.Max.z, 9, 0.1f);
}

// Photographs models against a plain background with fixed light, so any pixel that isn't the
// background colour belongs to a model.
class ArtSheets : public Stage
{
protected:
    ArtSheets()
    {
        Environment::Ambient = AmbientSettings(Color::Hex(0x8A9884));
        AddSun(Euler(45, -35, 0), 0.95f);
        Eye->Background = Color::Hex(0xCFE8C0);
        // A narrow angle keeps perspective slight, so cells at the rim look like those in the
        // middle. Show uses half of it, 6 degrees, to find its distance; change both together.
        Eye->FieldOfView = 12;
        Eye->Far = 400;
    }

    /// Models in rows, all grown or shrunk to the same size.
    void Show(const std::vector<MeshPtr>& models, int columns, const std::string& name)
    {
        // Divides as floats so that a last row that isn't full still counts: 61 models in 12
        // columns need 6 rows, where whole numbers would give 5.
        const float rows = std::ceil(static_cast<float>(models.size()) / columns);
        for (size_t i = 0; i < models.size(); ++i)
        {
            const Bounds& bounds = models[i]->LocalBounds();
            // A cell is 1 wide, and the longest side fills 0.92 of it to leave a gap to its
            // neighbours.
            const float scale = 0.92f / std::max({bounds.Size().x, bounds.Size().y, bounds.Size().z});
            // Centres the grid on the origin with the first model at the top left: 11 columns run
            // from -5 to 5.
            const Vec3 place(i % columns - (columns - 1) * 0.5f, (rows - 1) * 0.5f - i / columns, 0);
            const Quat turn = Euler(-18, 0, 0) * Euler(0, 205, 0);
            // Puts the middle of the model, not its origin, in the cell. The middle is turned and
            // scaled like the model before it is taken off.
            Kit.Spawn(World.Create("Model"), models[i]->Name, models[i], place - turn * bounds.Center() * scale, turn, Vec3(scale));
        }
        // Fits the rows or, on a 16:9 screen, the columns, whichever needs more. Six rows of 12
        // columns need 6.75, and 6.95 with the margin, so the eye stands about 33 away.
        const float height = std::max(rows, columns * 9.0f / 16) + 0.2f;
        LookFrom({0, 0, -height / 2 / std::tan(6 * DegToRad)}, Zero);
        const Picture picture = Shoot(name);

        // Each cell shows something.
        for (size_t i = 0; i < models.size(); ++i)
        {
            // The picture is 900 pixels high, so this is the size of a cell on screen: about 129
            // for a height of 6.95.
            const float pixels = 900 / height;
            const Vec2 middle = Vec2(800, 450) + pixels * Vec2(i % columns - (columns - 1) * 0.5f, (rows - 1) * 0.5f - i / columns);
            int seen = 0;
            for (int y = -static_cast<int>(pixels / 2); y < pixels / 2; ++y)
                for (int x = -static_cast<int>(pixels / 2); x < pixels / 2; ++x)
                {
                    // Keeps a cell at the rim within the 1600 x 900 picture.
                    const int atX = std::clamp(static_cast<int>(middle.x) + x, 0, 1599), atY = std::clamp(static_cast<int>(middle.y) + y, 0, 899);
                    seen += picture.At(atX, atY) != Color32(Eye->Background);
                }
            // Two percent of the cell is enough, since thin models cover little of it.
            EXPECT_GT(seen, pixels * pixels * 0.02f) << models[i]->Name;
        }
    }

    EggArtKit Kit;
};

TEST_F(ArtSheets, Props)
{
    std::vector<MeshPtr> models;
    for (const PropKindSpec& kind : PropKinds)
    {
        // These kinds are drawn by DimensionModels and have a sheet of their own.
        if (kind.Kind >= PropKind::Gravestone && kind.Kind <= PropKind::ManorHouse)
            continue;
        const Prop prop{kind.Kind, 0, Zero, 0, 0, 1};
        for (const HillLook look : {HillLook::Light, HillLook::Shadow})
        {
            PaletteMesh mesh(Kit);
            if (ValleyProps::HillKind(kind.Kind))
                ValleyProps::HillPropInto(mesh, prop, 1, look, Zero);
            else
                ValleyProps::PropInto(mesh, prop, 1, Zero);
            // Only hill kinds differ between the two looks; for the others the second round would
            // add the same picture again.
            if (look == HillLook::Light || ValleyProps::HillKind(kind.Kind))
                models.push_back(Kit.MakeMesh(mesh, std::string(kind.Name)));
        }
    }
    Show(models, 11, "valley-props");
}

TEST_F(ArtSheets, Items)
{
    std::vector<MeshPtr> models;
    for (const int species : {0, 5, 8, 20, 33, 45, 60, 70, 80, 100, 120, 130})
        models.push_back(Kit.EggMesh(species));
    // The list can hold only pointers of one type, so getters that take an argument are called
    // separately below.
    for (const auto mesh : {&EggArtKit::TrapMesh,      &EggArtKit::JamMesh,          &EggArtKit::Hourglass,          &EggArtKit::Puff,
                            &EggArtKit::CrystalMesh,   &EggArtKit::ChestMesh,        &EggArtKit::ChestLidMesh,       &EggArtKit::KoiMesh,
                            &EggArtKit::BubbleMesh,    &EggArtKit::HaloMesh,         &EggArtKit::JamBlobMesh,        &EggArtKit::SplatMesh,
                            &EggArtKit::ShardMesh,     &EggArtKit::AbyssCrystalMesh, &EggArtKit::SpotsMesh,          &EggArtKit::MonsterEggMesh,
                            &EggArtKit::RiftEggMesh,   &EggArtKit::LabEggMesh,       &EggArtKit::ExperimentCageMesh, &EggArtKit::ExtinctEggMesh,
                            &EggArtKit::DroneBodyMesh, &EggArtKit::DroneRotorMesh,   &EggArtKit::DroneEyeHotMesh,    &EggArtKit::DroneWreckMesh,
                            &EggArtKit::RocketMesh,    &EggArtKit::LandingPadMesh,   &EggArtKit::SmokeMesh,          &EggArtKit::GearBitMesh,
                            &EggArtKit::BoltMesh,      &EggArtKit::FlameMesh,        &EggArtKit::SoldOutMesh,        &EggArtKit::VaultDoorMesh,
                            &EggArtKit::SocketLitMesh, &EggArtKit::CrateMesh,        &EggArtKit::CrateLidMesh,       &EggArtKit::SnacksMesh})
        models.push_back((Kit.*mesh)());
    for (int part = 0; part < 2; ++part)
        models.push_back(Kit.LostPartMesh(part));
    PaletteMesh vault(Kit);
    WhiskModels::BuildVaultBody(vault, Zero, NoRotation);
    models.push_back(Kit.MakeMesh(vault, "Vault"));
    for (const int biome : {0, 1, 2, 3, 4, 5, 6, 7, 8, 9})
    {
        PaletteMesh nest(Kit);
        EggModels::Nest(nest, Zero, biome, 7, 0);
        models.push_back(Kit.MakeMesh(nest, "Nest"));
    }
    Show(models, 12, "valley-items");
}

TEST_F(ArtSheets, Dimension)
{
    std::vector<MeshPtr> models;
    const auto draw = [&](std::string name, const auto& into)
    {
        PaletteMesh mesh(Kit);
        into(mesh);
        models.push_back(Kit.MakeMesh(mesh, std::move(name)));
    };
    for (int kind = static_cast<int>(PropKind::Gravestone); kind <= static_cast<int>(PropKind::ManorHouse); ++kind)
        for (const int index : {1, 2, 5})
            if (kind != static_cast<int>(PropKind::ManorHouse) || index == 1)
                draw(std::string(PropKinds[kind].Name), [&](PaletteMesh& mesh)
                {
                    // The sheet has no use for lamps, so no callback is given. The kind is also
                    // the index into PropKinds, so the table must follow the enum's order.
                    DimensionModels::Prop(mesh, {PropKinds[kind].Kind, 10, Zero, 0, 0, 1}, index, nullptr);
                });
    for (int biome = DimensionLayout::FirstBiome; biome <= DimensionLayout::LastBiome; ++biome)
        draw("Nest", [&](PaletteMesh& mesh) { DimensionModels::Nest(mesh, Zero, biome, 7); });
    draw("Portal", [](PaletteMesh& mesh) { DimensionModels::MainPortal(mesh, Zero, nullptr); });
    Show(models, 10, "dimension-props");
}

TEST_F(ArtSheets, HauntedThings)
{
    std::vector<MeshPtr> models;
    for (const auto mesh : {&EggArtKit::HeadBodyMesh, &EggArtKit::SmallPumpkinMesh, &EggArtKit::EchoBodyMesh, &EggArtKit::EchoHeadMesh,
                            &EggArtKit::EchoTailMesh, &EggArtKit::TrainCarMesh, &EggArtKit::TrainLocoMesh, &EggArtKit::TrainWheelMesh,
                            &EggArtKit::GiantPumpkinMesh, &EggArtKit::PumpkinEggMesh, &EggArtKit::GhostEggMesh})
        models.push_back((Kit.*mesh)());
    for (int i = 0; i < 5; ++i)
        models.push_back(Kit.MemoryMesh(i));
    for (int look = 0; look < 3; ++look)
        models.push_back(Kit.HeadMesh(look));
    for (int kind = 0; kind < 2; ++kind)
        models.push_back(Kit.SwirlMesh(kind));
    Show(models, 7, "dimension-things");
}

TEST_F(ArtSheets, Forest)
{
    std::vector<MeshPtr> models;
    for (const auto mesh :
         {&EggArtKit::SecretEggMesh, &EggArtKit::PodLitMesh, &EggArtKit::TreeBloomMesh, &EggArtKit::ShrineOpenMesh, &EggArtKit::LuteMesh,
          &EggArtKit::NetMesh, &EggArtKit::WispMesh, &EggArtKit::StarMesh, &EggArtKit::NitroPadMesh, &EggArtKit::ChevronMesh})
        models.push_back((Kit.*mesh)());
    for (int i = 0; i < 3; ++i)
        for (const auto mesh : {&EggArtKit::ButterflyMesh, &EggArtKit::HoopMesh, &EggArtKit::LampMesh})
            models.push_back((Kit.*mesh)(i));
    // Counted by the models' own constant, so the sheet follows when the ring changes.
    for (int i = 0; i < ForestModels::RingMushrooms; ++i)
        models.push_back(Kit.MushroomLitMesh(i));
    for (size_t i = 0; i < ForestModels::NoteHex.size(); ++i)
        models.push_back(Kit.NoteMesh(static_cast<int>(i)));
    for (const PropKind kind : {PropKind::EnchantedTree, PropKind::EnchantShrine, PropKind::RingMushroom, PropKind::LuteRoot, PropKind::GlowTree,
                                PropKind::CrystalTree, PropKind::Toadstool, PropKind::MossBoulder, PropKind::GlowFern})
    {
        PaletteMesh mesh(Kit);
        ValleyProps::PropInto(mesh, {kind, 9, Zero, 0, 0, 1}, 2, Zero);
        models.push_back(Kit.MakeMesh(mesh, std::string(NameOf(kind))));
    }
    PaletteMesh gate(Kit);
    ForestModels::RaceGateBase(gate, Zero, NoRotation);
    models.push_back(Kit.MakeMesh(gate, "RaceGate"));
    Show(models, 9, "forest");
}

}
