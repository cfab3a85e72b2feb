/*
 * Checks the pets' generated meshes, mount skeletons, materials, colours and painted portraits
 * against fixed expectations. The mesh tests build through an EggArtKit and look at the resulting
 * geometry, while the paint tests compare exact colours. Species are mostly looked up by id, so a
 * change to the catalogue, a palette or a model's proportions can require new numbers here.
 */
#include <gtest/gtest.h>

#include "games/quillnap/art/EggArtKit.h"
#include "games/quillnap/art/pets/PetPaint.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

const Species& Of(const char* id) { return *SpeciesCatalog::ById(id); }

// The cross product of two edges points to the side from which the corners run counterclockwise,
// and it must agree with the first corner's normal. Corners (0,0,0), (1,0,0), (0,1,0) give
// (0,0,1), so a normal of (0,0,1) passes and (0,0,-1) fails. Triangles with almost no area have no
// usable direction and are skipped.
bool SeenFromOutside(const MeshData& data)
{
    for (const auto& triangles : data.Triangles)
        for (size_t i = 0; i < triangles.size(); i += 3)
        {
            const Vec3 &a = data.Positions[triangles[i]], &b = data.Positions[triangles[i + 1]], &c = data.Positions[triangles[i + 2]];
            const Vec3 faces = glm::cross(b - a, c - a);
            if (glm::length(faces) > 1e-8f && glm::dot(faces, data.Normals[triangles[i]]) <= 0)
                return false;
        }
    return true;
}

}

TEST(Pets, AreWholeInEveryMutation)
{
    EggArtKit kit;
    for (const Species& species : SpeciesCatalog::All)
        for (int i = 0; i < Mutations::Count; ++i)
        {
            const MeshPtr& mesh = kit.PetMesh(species.Index, static_cast<Mutation>(i));
            const Bounds& bounds = mesh->LocalBounds();
            const auto where = std::string(species.Id) + " " + std::string(Mutations::En(static_cast<Mutation>(i)));
            // A pet may reach no more than 0.05 below the ground at y = 0.
            EXPECT_GT(bounds.Min.y, -0.05f) << where;
            EXPECT_LT(glm::length(bounds.Size()), 3) << where;    // false for what is not a number
            EXPECT_LT(mesh->TriangleCount(), 3000) << where;
            EXPECT_TRUE(SeenFromOutside(mesh->Data())) << where;
        }
}

TEST(Pets, MountsHaveABoneForEachLeg)
{
    EggArtKit kit;
    const struct
    {
        const char* Species;
        std::vector<Vec3> Pivots;
    } cases[] = {
        {"lake.heron", {{-0.08f, 0.34f, 0.02f}, {0.08f, 0.34f, 0.02f}}},
        {"meadow.bunny", {{-0.11f, 0.12f, 0.13f}, {-0.11f, 0.12f, -0.15f}, {0.11f, 0.12f, 0.13f}, {0.11f, 0.12f, -0.15f}}},
        {"temple.gorillaking", {{-0.27f, 0.44f, 0.3f}, {-0.27f, 0.26f, -0.38f}, {0.27f, 0.44f, 0.3f}, {0.27f, 0.26f, -0.38f}}},
        {"crater.ashbat", {}},
        {"blossom.dragon", {}},
    };
    for (const auto& c : cases)
    {
        PaletteMesh mesh(kit, true);
        const PetModels::MountFrame mount = PetModels::BuildMount(mesh, Of(c.Species), Mutation::Zombified);
        // Ends the test on a mismatch, since the loop below indexes LegPivots by the expected
        // count. Pivots are compared in order: negative x first, and on each side the larger z
        // first.
        ASSERT_EQ(mount.LegPivots.size(), c.Pivots.size()) << c.Species;
        for (size_t i = 0; i < c.Pivots.size(); ++i)
            EXPECT_LT(glm::distance(mount.LegPivots[i], c.Pivots[i]), 1e-5f) << c.Species;
        const MeshPtr baked = mesh.ToMesh("Mount");
        const std::vector<uint8_t>& bones = baked->Data().Bones;
        // There is one bone more than there are legs: four legs use 0 to 4, and a pet without
        // pivots only 0. Each must occur at least 24 times, and no higher number may occur.
        for (size_t bone = 0; bone <= c.Pivots.size(); ++bone)
            EXPECT_GE(std::ranges::count(bones, bone), 24) << c.Species << " " << bone;
        EXPECT_LE(*std::ranges::max_element(bones), c.Pivots.size());
        EXPECT_GT(mount.Saddle.y, 0.2f);
    }
}

TEST(Pets, GhostsAreSeeThroughButForWhatGlows)
{
    EggArtKit kit;
    // The comparison includes the order, so Glow has to come before Ghost. The spookling is a
    // ghost by itself, the chick only through its mutation.
    const std::vector<int> ghost{PaletteMesh::Glow, PaletteMesh::Ghost};
    EXPECT_EQ(kit.SlotsOf(kit.PetMesh(Of("hollow.spookling").Index, Mutation::None).get()), ghost);
    EXPECT_EQ(kit.SlotsOf(kit.PetMesh(Of("meadow.chick").Index, Mutation::Spectral).get()), ghost);
    EXPECT_EQ(kit.SlotsOf(kit.PetMesh(Of("meadow.chick").Index, Mutation::None).get()), std::vector<int>{PaletteMesh::Lit});
}

TEST(PetPaint, GivesEachPartOfASpecialPetItsColour)
{
    using PetModels::PetPaint, PetModels::Eye;
    const Species& chick = Of("meadow.chick");
    const Color32 grey = Palette::Hex(0x808080);

    PetPaint plain(chick, Mutation::None);
    EXPECT_EQ(plain.Body, Palette::Hex(chick.Colour));
    EXPECT_EQ(plain.Of(grey), grey);
    EXPECT_EQ(PetPaint(chick, Mutation::Skeletal).Body, Palette::Hex(0xEDE6D6));

    PetPaint scrambled(chick, Mutation::Scrambled), rainbow(chick, Mutation::Rainbow);
    for (const uint32_t rgb : {0xFF7AC8, 0xB57CFF, 0xFFD24D, 0x6AC8FF})
    {
        // Each call of Of with an ordinary colour moves on to the next one, so the order of calls
        // matters. Asking for Eye in between must not use one up, or grey would get 0xB57CFF in
        // the first round.
        EXPECT_EQ(scrambled.Of(Eye), Eye);
        EXPECT_EQ(scrambled.Of(grey), Palette::Hex(rgb));
    }
    // The hue moves on by about 47 degrees a call: 0, 47, 94.
    for (const uint32_t rgb : {0xFA5F5F, 0xFAD85F, 0xA3FA5F})
        EXPECT_EQ(rainbow.Of(grey), Palette::Hex(rgb));
}

TEST(PetPortraits, FillTheirCellsFromTheTopLeft)
{
    const Picture sheet = PetModels::PaintPortraits(16, 16, 16);
    // Cells count from the top left, but picture rows from the bottom. Pixel (3, 2) of cell 18 is
    // in column 2 and row 1, so it is read at x = 2 * 16 + 3 = 35 and y = 255 - 16 - 2 = 237.
    const auto at = [&](int cell, int x, int y) { return sheet.At(cell % 16 * 16 + x, 255 - cell / 16 * 16 - y); };
    const int owl = Of("meadow.owlet").Index, deer = Of("woods.mossdeer").Index, heron = Of("lake.heron").Index;
    EXPECT_EQ(at(0, 0, 0), Palette::Hex(0x7D8794));    // the frame tells the rarity
    EXPECT_EQ(at(owl, 15, 7), Palette::Hex(0xB57CFF));
    EXPECT_EQ(at(deer, 0, 15), Palette::Hex(0xB57CFF));
    EXPECT_EQ(at(0, 6, 1), Palette::Hex(Of("meadow.chick").Colour));
    EXPECT_EQ(at(heron, 6, 1), Palette::Hex(Of("lake.heron").Colour));
    EXPECT_EQ(at(EggArtKit::EggPortrait, 0, 0), Palette::Hex(0xFFC93C));
    EXPECT_EQ(at(EggArtKit::OffPortrait, 8, 8), at(255, 8, 8));

    const Picture small = PetModels::PaintPortraits(2, 1, 20);    // fewer and larger cells
    EXPECT_EQ(small.Width, 40);
    // The bottom right pixel of the second cell, which belongs to its frame.
    EXPECT_EQ(small.At(39, 0), Palette::Hex(0x7D8794));
}

}
