#include <gtest/gtest.h>

#include "engine/world/World.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/MeshMerge.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Platform
{

TEST(WorldParts, MaterialsAreSharedByWhatTheEyeSees)
{
    const Color red = Color::Hex(0xC04030);
    EXPECT_EQ(ZuvoMaterials::Lit(red, 0.5f), ZuvoMaterials::Lit({red.R + 0.001f, red.G, red.B}, 0.5004f));
    EXPECT_NE(ZuvoMaterials::Lit(red, 0.5f), ZuvoMaterials::Lit(red, 0.6f));
    EXPECT_NE(ZuvoMaterials::Lit(red, 0.0f), ZuvoMaterials::Glow(red));
    EXPECT_EQ(ZuvoMaterials::Lit(red)->Name, "Lit C04030");
}

TEST(WorldParts, ShapesAreClosedAndFaceOutward)
{
    for (const auto& [mesh, triangles, corners] : {std::tuple(PrimitiveMeshes::Cone(), 20, 60), std::tuple(PrimitiveMeshes::LowSphere(), 100, 77)})
    {
        EXPECT_EQ(mesh->TriangleCount(), triangles);
        EXPECT_EQ(mesh->Data().Positions.size(), static_cast<size_t>(corners));
        const MeshData& data = mesh->Data();
        const Vec3 middle = mesh->LocalBounds().Center();
        // Seen from the front its corners run clockwise, which in left-handed space is where this product points.
        for (size_t i = 0; i < data.Triangles[0].size(); i += 3)
        {
            const Vec3 a = data.Positions[data.Triangles[0][i]], b = data.Positions[data.Triangles[0][i + 1]],
                       c = data.Positions[data.Triangles[0][i + 2]];
            EXPECT_GT(glm::dot(glm::cross(b - a, c - a), (a + b + c) / 3.0f - middle), 0.0f) << mesh->Name << " " << i / 3;
        }
    }
}

TEST(WorldParts, ModelOfManyPartsBecomesOneMesh)
{
    World world;
    Object& model = world.Create("Model");
    model.SetPosition({10.0f, 0.0f, 0.0f});
    const auto &red = ZuvoMaterials::Lit(Color::Hex(0xFF0000)), &blue = ZuvoMaterials::Lit(Color::Hex(0x0000FF));
    Build::Part(model, "Base", PrimitiveType::Cube, red, {0.0f, 1.0f, 0.0f}, {2.0f, 2.0f, 2.0f});
    EXPECT_FALSE(MeshMerge::Collapse(model));
    Build::Part(model, "Roof", PrimitiveMeshes::Cone(), blue, {0.0f, 2.0f, 0.0f}, One, Euler(0.0f, 45.0f, 0.0f));
    Build::Part(model, "Door", PrimitiveType::Cube, red, {0.0f, 0.5f, 1.0f});
    Object& arm = Build::Part(model, "Arm", PrimitiveType::Cube, red, Zero);
    arm.AddChild("Hand");

    const auto mesh = MeshMerge::Collapse(model);
    ASSERT_TRUE(mesh);
    world.Frame(0.0);
    EXPECT_EQ(mesh->SubMeshCount(), 2);
    EXPECT_EQ(mesh->TriangleCount(), 12 + 12 + 20);
    EXPECT_NEAR(mesh->LocalBounds().Max.y, 3.0f, 1e-5f);
    EXPECT_NEAR(mesh->LocalBounds().Max.z, 1.5f, 1e-5f);
    EXPECT_EQ(model.ChildCount(), 1u);
    const auto* shown = model.Get<MeshRenderer>();
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->Materials, (MeshMerge::MaterialList{red, blue}));
    MeshMerge::Place(model, mesh, {red, blue}, false);
    EXPECT_TRUE(model.Find("Merged"));
}

}
