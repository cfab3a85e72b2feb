#include <gtest/gtest.h>

#include <thread>

#include "engine/graphics/Camera.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/graphics/Particles.h"
#include "engine/world/World.h"

// What works without any device: pictures, shapes, particles, and the whole layer on a worker.
using namespace Zuvo;

TEST(Picture, SurvivesItsFileFormats)
{
    Picture picture(3, 2);
    for (int i = 0; i < 6; ++i)
        picture.Pixels[static_cast<size_t>(i)] = {static_cast<uint8_t>(i * 40), 200, 7, static_cast<uint8_t>(255 - i * 50)};
    const std::string png = EncodePng(picture);
    const auto back = DecodePicture(png);
    ASSERT_TRUE(back);
    EXPECT_EQ(back->Width, 3);
    EXPECT_EQ(back->Pixels, picture.Pixels);

    Picture halves(64, 64, {200, 40, 40});
    std::fill_n(halves.Pixels.begin(), 64 * 32, Color32(30, 60, 220));
    const auto photo = DecodePicture(EncodeJpeg(halves, 88));
    ASSERT_TRUE(photo);
    EXPECT_NEAR(photo->At(30, 10).B, 220, 6) << "the lower half stays below";
    EXPECT_NEAR(photo->At(30, 50).R, 200, 6);
    EXPECT_EQ(photo->At(0, 0).A, 255);
}

TEST(Picture, RefusesBrokenFiles)
{
    const std::string png = EncodePng(Picture(40, 40, {9, 9, 9})), jpeg = EncodeJpeg(Picture(40, 40, {9, 9, 9}), 90);
    std::string vast = png;
    vast[16] = vast[20] = 0x7F;    // a size of billions
    for (const std::string& bytes : {std::string(), std::string("GIF89a"), png.substr(0, 60), vast, jpeg.substr(0, 100), std::string("\xFF\xD8\xFF")})
        EXPECT_FALSE(DecodePicture(bytes)) << bytes.size();
}

TEST(Picture, ResizesWithoutDarkEdges)
{
    Picture dot(4, 4);
    dot.At(0, 0) = dot.At(1, 0) = Color32(255, 255, 255);
    const Picture half = Resized(dot, 2, 2);
    EXPECT_EQ(half.At(0, 0), Color32(255, 255, 255, 128));
    EXPECT_EQ(half.At(1, 1), Color32(0, 0, 0, 0));
    EXPECT_EQ(Resized(Picture(3, 5, {10, 20, 30}), 7, 2).At(6, 1), Color32(10, 20, 30));
}

TEST(UnitMesh, SizesFacesAndBudgets)
{
    struct Case
    {
        std::shared_ptr<Mesh> Shape;
        Vec3 Size;
        int MostTriangles;
    };
    for (const Case& c : {Case{UnitMesh::Cube(), One, 12}, Case{UnitMesh::Sphere(), One, 200}, Case{UnitMesh::Cylinder(), {1, 2, 1}, 80},
                          Case{UnitMesh::Capsule(), {1, 2, 1}, 200}, Case{UnitMesh::Quad(), {1, 1, 0}, 2}, Case{UnitMesh::Plane(), {10, 0, 10}, 2}})
    {
        EXPECT_LT(glm::distance(c.Shape->LocalBounds().Size(), c.Size), 0.03f) << c.Shape->Name;
        EXPECT_LT(glm::length(c.Shape->LocalBounds().Center()), 1e-5f) << c.Shape->Name;
        EXPECT_LE(c.Shape->TriangleCount(), c.MostTriangles) << c.Shape->Name;
        const MeshData& data = c.Shape->Data();
        const auto& corners = data.Triangles[0];
        for (size_t i = 0; i < corners.size(); i += 3)
        {
            const Vec3 a = data.Positions[corners[i]], b = data.Positions[corners[i + 1]], d = data.Positions[corners[i + 2]];
            const Vec3 facing = glm::cross(b - a, d - a);
            EXPECT_GT(glm::length(facing), 1e-4f) << c.Shape->Name << ": no triangle without an area";
            for (int k = 0; k < 3; ++k)
                EXPECT_GT(glm::dot(facing, data.Normals[corners[i + static_cast<size_t>(k)]]), 0) << c.Shape->Name << ": fronts face as normals do";
        }
    }
}

TEST(Mesh, BoundsFollowEditsAndOutliveTheCopy)
{
    const auto mesh = MakeMesh("Box", UnitMesh::Cube()->Data());
    EXPECT_NEAR(mesh->LocalBounds().Max.x, 0.5f, 1e-6f);
    for (Vec3& position : mesh->Edit().Positions)
        position *= 4.0f;
    mesh->Release();
    EXPECT_FALSE(mesh->IsReadable());
    EXPECT_NEAR(mesh->LocalBounds().Max.x, 2.0f, 1e-6f);
    EXPECT_TRUE(UnitMesh::Cube()->IsReadable());
}

TEST(Particles, FallBounceAndEnd)
{
    World world;
    auto& system = world.Create("Burst").Add<ParticleSystem>(ParticleSettings{
        .Max = 50, .Shape = ParticleShape::Point, .Lifetime = 3, .Size = 0.1f, .Gravity = 1, .Collides = true, .Bounce = 0.5f});
    ParticleSystem::Obstacles = [](const Vec3& from, const Vec3& to) -> std::optional<ParticleSystem::Obstacle>
    {
        if (from.y < 0 || to.y >= 0)
            return std::nullopt;
        return ParticleSystem::Obstacle{Lerp(from, to, from.y / (from.y - to.y)), Up};
    };
    system.Emit({0, 2, 0}, 80);
    EXPECT_EQ(system.Count(), 50) << "more than it holds are dropped";
    float lowest = 2;
    for (int i = 0; i < 150; ++i)
    {
        world.Frame(1.0 / 60);
        lowest = std::min(lowest, system.WorldBounds().Center().y);
    }
    EXPECT_GT(lowest, -0.15f) << "none falls through the ground, nor back through it once it lies there";
    EXPECT_LT(lowest, 0.2f);
    for (int i = 0; i < 40; ++i)
        world.Frame(1.0 / 60);
    EXPECT_EQ(system.Count(), 0);
    ParticleSystem::Obstacles = nullptr;
}

TEST(Particles, FlowAndBurstByTheClock)
{
    World world;
    auto& flow = world.Create("Flow").Add<ParticleSystem>(ParticleSettings{.Rate = 100, .Prewarm = true, .Lifetime = 1});
    auto& once = world.Create("Once").Add<ParticleSystem>(ParticleSettings{.Burst = 40, .Duration = 0.4f, .Loop = false, .Lifetime = 1.2f});
    world.Frame(1.0 / 60);
    EXPECT_NEAR(flow.Count(), 100, 12) << "as if it had run for a whole life";
    EXPECT_EQ(once.Count(), 40);
    for (int i = 0; i < 60; ++i)
        world.Frame(1.0 / 60);
    EXPECT_NEAR(flow.Count(), 100, 12);
    EXPECT_EQ(once.Count(), 40) << "one burst only";
    flow.Settings.Rate = 0;
    for (int i = 0; i < 70; ++i)
        world.Frame(1.0 / 60);
    EXPECT_EQ(flow.Count() + once.Count(), 0);
}

class WithoutDevice : public testing::TestWithParam<bool>
{
};

TEST_P(WithoutDevice, EveryCallIsSafe)
{
    World world;
    std::optional<GraphicsDevice> device;
    if (GetParam())
        device.emplace(world, GraphicsDevice::Kind::Null);
    EXPECT_TRUE(GraphicsDevice::IsNull());
    EXPECT_EQ(GraphicsDevice::Description(), "none");
    int frames = 0;
    const Subscription ended = Camera::FrameRendered.Subscribe([&] { ++frames; });

    auto& camera = world.Create("Camera").Add<Camera>();
    camera.Owner().IsMainCamera = true;
    camera.Target = MakeRenderTexture("Photo", 8, 4);
    const auto mesh = MakeMesh("Box", UnitMesh::Cube()->Data());
    const auto material = MakeMaterial("Paint", Shader::Lit, White, MakeTexture("Map", Picture(2, 2)));
    world.Create("Box").Add<MeshRenderer>(mesh, material);
    world.Create("Burst").Add<ParticleSystem>().Materials = {material};
    DrawInstances({mesh, 0, material, mesh->LocalBounds()}, std::array{Mat4(1.0f)});
    camera.Render();
    EXPECT_EQ(camera.Target->Read().Pixels, Picture(8, 4).Pixels);
    material->Map->Bind(0);
    material->Map->Release();
    mesh->Release();
    GraphicsDevice::Capture([](Picture) { FAIL(); });
    GraphicsDevice::ReadScreen();
    EXPECT_FALSE(DirectDraw());
    EXPECT_GT(Camera::Main()->WorldToScreen({0, 0, 3}).z, 0);
    world.Frame(0.1);
    EXPECT_EQ(frames, GetParam() ? 1 : 0) << "who undoes something after the drawing can rely on it";
}

INSTANTIATE_TEST_SUITE_P(Workers, WithoutDevice, testing::Bool());

TEST(GpuThings, MayBeLetGoOfAnywhereAndOutliveTheDevice)
{
    const auto kept = MakeTexture("Kept", Picture(4, 4, {255, 0, 0}));
    for (int run = 0; run < 2; ++run)
    {
        World world;
        const GraphicsDevice device(world);
        auto dropped = MakeMesh("Dropped", UnitMesh::Cube()->Data());
        auto& camera = world.Create("Camera").Add<Camera>();
        camera.Target = MakeRenderTexture("Photo", 8, 8, 1);
        auto& wall = world.Create("Wall").Add<MeshRenderer>(dropped, MakeMaterial("Paint", Shader::Unlit, White, kept));
        wall.Owner().SetPosition({0, 0, 1.2f});
        camera.Render();
        EXPECT_EQ(camera.Target->Read().At(4, 4), Color32(255, 0, 0)) << run;
        wall.Mesh = nullptr;
        std::thread([mesh = std::move(dropped)]() mutable { mesh.reset(); }).join();
        world.Frame(0.1);
    }
}
