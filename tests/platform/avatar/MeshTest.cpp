#include <gtest/gtest.h>

#include <cmath>

#include "platform/avatar/AvatarMeshBuilder.h"

using namespace Zuvo;
using namespace Zuvo::Platform;

namespace
{

constexpr Vec3 Rest[] = {{0, 1, 0}, {0, 0.5f, 0}};
constexpr Vec3 X{0.3f, 0, 0};

/// Cubic metres inside the triangles; below 0 when they are turned inside out.
float Volume(AvatarMeshBuilder& builder)
{
    const AvatarFigure figure = builder.Finish(nullptr, nullptr, nullptr);
    const MeshData& data = figure.Mesh->Data();
    float volume = 0;
    for (const auto& triangles : data.Triangles)
        for (size_t i = 0; i < triangles.size(); i += 3)
        {
            const auto corner = [&](size_t k) { return data.Positions[triangles[i + k]]; };
            volume += glm::dot(corner(0), glm::cross(corner(1), corner(2))) / 6;
        }
    return volume;
}

}

TEST(AvatarMesh, ShapesAreClosedAndAsFineAsTheirSizeNeeds)
{
    struct Case
    {
        const char* Name;
        void (*Add)(AvatarMeshBuilder&);
        int Vertices;
        float Volume;    // cubic metres
    };
    PixelSkin skin;
    static const BoxUv uv = skin.Solid();
    for (const Case& one :
         {Case{"box", [](AvatarMeshBuilder& b) { b.Box(Up, Vec3(0.2f), uv, Euler(20, 30, 40)); }, 24, 0.008f},
          {"soft box", [](AvatarMeshBuilder& b) { b.Box(Up, Vec3(0.2f), uv, NoRotation, 0.01f); }, 48, 0.0079f},
          {"limb", [](AvatarMeshBuilder& b) { b.Limb({0, -0.5f, 0}, {0.2f, 1, 0.2f}, uv, 0.01f, 1); }, 82, 0.0395f},
          {"large ball", [](AvatarMeshBuilder& b) { b.Sphere(Up, 0.2f, White); }, 17 * 11, 0.0335f},
          {"ball", [](AvatarMeshBuilder& b) { b.Sphere(Up, 0.1f, White); }, 13 * 9, 0.00419f},
          {"small ball", [](AvatarMeshBuilder& b) { b.Sphere(Up, 0.02f, White); }, 7 * 5, 0.000025f},
          {"capsule", [](AvatarMeshBuilder& b) { b.Capsule(Zero, X, 0.1f, 0.1f, White); }, 8 * 13, 0.0136f},
          {"capsule without length", [](AvatarMeshBuilder& b) { b.Capsule(X, X, 0.1f, 0.02f, White); }, 13 * 9, 0.00419f},
          {"rounded box", [](AvatarMeshBuilder& b) { b.RoundedBox(X, Vec3(0.2f), 0.01f, White); }, 96, 0.0079f},
          {"ring", [](AvatarMeshBuilder& b) { b.Torus(X, 0.2f, 0.02f, White); }, 19 * 7, 0.00158f},
          {"half a ring", [](AvatarMeshBuilder& b) { b.Torus(X, 0.2f, 0.02f, White, NoRotation, 1, 1, 180); }, 19 * 7 + 70, 0.00082f},
          {"cone", [](AvatarMeshBuilder& b) { b.Lathe(X, std::vector<Vec2>{{0, 0}, {0.1f, 0}, {0, 0.3f}}, White); }, 3 * 19, 0.00314f},
          {"cap",
           [](AvatarMeshBuilder& b) { b.Shell(X, Vec3(0.2f), Vec3(0.2f), [](float around) { return std::cos(around); }, 0.2f, White); },
           33 * 25, 0.0335f},
          {"point", [](AvatarMeshBuilder& b) { b.Tube(std::vector{Zero}, 0.1f, White); }, 0, 0},
          {"tube", [](AvatarMeshBuilder& b) { b.Tube(b.Curve(Zero, Up, X), 0.01f, White); }, 7 * 8 + 70, 0.00046f}})
    {
        AvatarMeshBuilder builder(Rest);
        one.Add(builder);
        EXPECT_EQ(builder.VertexCount(), one.Vertices) << one.Name;
        EXPECT_NEAR(Volume(builder), one.Volume, 0.2f * one.Volume) << one.Name;
    }
}

TEST(AvatarMesh, MaterialsOfUsedSlotsOnly)
{
    const auto matte = MakeMaterial("Matte", Shader::Lit), shiny = MakeMaterial("Shiny", Shader::Lit);
    const auto glow = MakeMaterial("Glow", Shader::Unlit);
    AvatarMeshBuilder builder(Rest);
    builder.On(0, AvatarMeshBuilder::Glow).Sphere(Zero, 0.1f, White);
    builder.On(1).Sphere(Zero, 0.1f, White);
    EXPECT_EQ(builder.MaterialCount(), 2);
    EXPECT_NEAR(builder.Extent().Min.y, 0.4f, 0.001f);
    EXPECT_NEAR(builder.Extent().Max.y, 1.1f, 0.001f);
    EXPECT_EQ(builder.Finish(matte, shiny, glow).Materials, (std::vector{matte, glow}));
    EXPECT_THROW(builder.On(2).Sphere(Zero, 0.1f, White), std::out_of_range);
}

TEST(PixelSkin, PacksBoxesOnShelves)
{
    PixelSkin skin;
    const BoxUv head = skin.Box(8, 8, 8);
    const auto at = [](const SkinFace& f) { return std::array{f.X, f.Y, f.W, f.H}; };
    EXPECT_EQ(at(head.Front), (std::array{16, 16, 16, 16}));
    EXPECT_EQ(at(head.Back), (std::array{48, 16, 16, 16}));
    EXPECT_EQ(at(head.Right), (std::array{0, 16, 16, 16}));
    EXPECT_EQ(at(head.Left), (std::array{32, 16, 16, 16}));
    EXPECT_EQ(at(head.Top), (std::array{16, 0, 16, 16}));
    EXPECT_EQ(at(head.Bottom), (std::array{32, 0, 16, 16}));
    EXPECT_EQ(at(skin.Alloc(5, 5)), (std::array{66, 0, 5, 5}));
    EXPECT_EQ(at(skin.Alloc(200, 9)), (std::array{0, 34, 200, 9}));
    EXPECT_EQ(at(skin.Box(0.2f, 0.2f, 0.2f).Front), (std::array{203, 35, 1, 1}));
    EXPECT_THROW(skin.Alloc(10, 250), std::runtime_error);
}

TEST(PixelSkin, PaintsInsideTheFaceOnly)
{
    PixelSkin skin;
    const SkinFace face = skin.Alloc(4, 4);
    const auto painted = [&]
    {
        int count = 0;
        for (int y = 0; y < 8; ++y)
            for (int x = 0; x < 8; ++x)
                count += skin.At(x, y) == Color32(255, 255, 255);
        return count;
    };
    face.Texels(-3, -1, 5, 2, White);
    EXPECT_EQ(painted(), 2);
    face.Rect(0.25f, 0.75f, 0.25f, 9, White);    // half a texel doesn't count
    EXPECT_EQ(painted(), 2);
    face.Texels(2, 2, 99, 99, White);
    EXPECT_EQ(painted(), 6);

    face.Fill(Color(0.8f, 0.8f, 0.8f));
    face.Shade(0.5f, 0);
    EXPECT_EQ(skin.At(0, 0).R, 204);
    EXPECT_EQ(skin.At(3, 3).R, 102);
    EXPECT_FLOAT_EQ(PixelSkin::Hash(0, 0, 0), -1);
    EXPECT_NEAR(PixelSkin::Hash(1, 0, 0), -0.110643f, 1e-5f);
    EXPECT_NEAR(PixelSkin::Hash(0, 1, 0), 0.282399f, 1e-5f);
    EXPECT_NEAR(PixelSkin::Hash(0, 0, 1), -0.074174f, 1e-5f);
}

TEST(AvatarPalette, HoldsSixtyFourColors)
{
    AvatarPalette palette;
    EXPECT_EQ(palette.Uv(Color::Hex(0x000000)), Vec2(0.0625f));
    for (uint32_t i = 1; i < 64; ++i)
        palette.Uv(Color::Hex(i * 0x040000));
    EXPECT_EQ(palette.Uv(Color::Hex(8 * 0x040000, 0.5f)), Vec2(0.0625f, 0.1875f));
    EXPECT_EQ(palette.Uv(Color::Hex(0x210101)), Vec2(0.0625f, 0.1875f)) << "the nearest one once it is full";
}
