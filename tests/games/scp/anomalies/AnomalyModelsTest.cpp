#include <cstdlib>
#include <filesystem>

#include <gtest/gtest.h>

#include "engine/device/Screen.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Renderer.h"
#include "engine/world/Files.h"
#include "engine/world/World.h"
#include "games/scp/anomalies/Beasts.h"
#include "games/scp/anomalies/BlockMesh.h"
#include "games/scp/anomalies/Figures.h"
#include "games/scp/anomalies/ModelMaker.h"
#include "games/scp/anomalies/Things.h"

// Every anomaly at rest, as a flashlight finds it. ZUVO_PICTURES names the folder the sheet goes to.
using namespace Zuvo;
using namespace Zuvo::Games::Scp;

namespace
{

struct Exhibit
{
    const char* Name;
    void (*Build)(Object& parent);
    float Height;    ///< Metres of it that the picture shows.
};

template <typename Model>
void Make(Object& parent)
{
    Model::Build(parent);
}

constexpr Exhibit Exhibits[] = {{"sculpture", Make<SculptureModel>, 2.3f},
                                {"shy-guy", Make<ShyGuyModel>, 2.6f},
                                {"old-man", Make<OldManModel>, 2.0f},
                                {"doctor", Make<DoctorModel>, 2.3f},
                                {"voices", Make<VoicesModel>, 2.0f},
                                {"sleep-killer", Make<SleepKillerModel>, 2.0f},
                                {"burning", Make<BurningModel>, 2.3f},
                                {"shadow", Make<ShadowModel>, 2.4f},
                                {"haunt", Make<HauntModel>, 2.8f},
                                {"reptile", Make<ReptileModel>, 3.4f},
                                {"onlooker", Make<OnlookerModel>, 2.7f},
                                {"jumper", Make<JumperModel>, 1.8f},
                                {"doorman", Make<DoormanModel>, 2.4f},
                                {"terminal", Make<TerminalModel>, 1.6f},
                                {"staff", Make<StaffModel>, 2.5f},
                                {"mask", Make<MaskModel>, 0.7f},
                                {"mannequin", Make<MannequinModel>, 2.0f},
                                {"breeder", Make<BreederModel>, 2.9f},
                                {"egg", Make<EggModel>, 0.8f},
                                {"skeleton", Make<AllosaurModel>, 4.2f},
                                {"shroud", Make<ShroudModel>, 1.0f},
                                {"face", Make<FaceModel>, 0.5f},
                                {"vase", Make<VaseModel>, 2.6f},
                                {"potling", Make<PotlingModel>, 0.7f},
                                {"malo", Make<MaloModel>, 2.3f},
                                {"yarn", Make<YarnModel>, 0.7f},
                                {"bee", Make<BeeModel>, 0.2f},
                                {"startler", Make<StatueModel>, 2.1f},
                                {"prowler", Make<ProwlerModel>, 2.5f},
                                {"volga", Make<VolgaModel>, 4.6f},
                                {"jar", Make<JarModel>, 0.7f},
                                {"chill", Make<ChillModel>, 2.0f},
                                {"reflection", Make<DotModel>, 0.2f},
                                {"woods-eyes", Make<WoodsEyesModel>, 0.5f}};

int Triangles(const Object& model)
{
    int count = 0;
    model.ForEach<MeshRenderer>([&](const MeshRenderer& shown) { count += shown.Mesh->TriangleCount(); });
    return count;
}

}

TEST(AnomalyModels, AllAreSeenByFlashlight)
{
    constexpr int Size = 540, Columns = 6;
    Screen::SetSize(Size, Size);
    Environment::Ambient = Color(0.16f, 0.17f, 0.2f);
    Picture sheet(Columns * Size, (static_cast<int>(std::size(Exhibits)) + Columns - 1) / Columns * Size);
    for (int i = 0; const Exhibit& exhibit : Exhibits)
    {
        World here;
        GraphicsDevice device(here);
        Object& eye = here.Create("Eye");
        eye.IsMainCamera = true;
        auto& camera = eye.Add<Camera>();
        camera.FieldOfView = 36.0f;
        camera.Near = 0.05f;
        camera.Background = Color::Hex(0x15171C);
        auto& lamp = eye.Add<Light>();
        lamp.Kind = LightKind::Spot;
        lamp.Range = 16.0f;
        lamp.OuterAngle = 70.0f;
        lamp.InnerAngle = 30.0f;
        lamp.Intensity = 1.5f;
        const float middle = exhibit.Height * (exhibit.Height < 0.6f ? 0.0f : 0.48f);
        const Vec3 from = HeadingVector(24) * exhibit.Height * 1.75f + Up * (middle + exhibit.Height * 0.25f);
        eye.SetPose(from, LookRotation(Up * middle - from));
        Object& place = here.Create("Place");
        here.Frame(0.1);
        const Picture before = GraphicsDevice::ReadScreen();
        exhibit.Build(place);
        here.Frame(0.1);
        const Picture after = GraphicsDevice::ReadScreen();

        int seen = 0;
        for (size_t pixel = 0; pixel < after.Pixels.size(); ++pixel)
            seen += std::abs(after.Pixels[pixel].R - before.Pixels[pixel].R) +
                        std::abs(after.Pixels[pixel].G - before.Pixels[pixel].G) >
                    12;
        EXPECT_GT(seen, Size * Size / 50) << exhibit.Name;
        EXPECT_LT(Triangles(place), 9000) << exhibit.Name;
        for (int row = 0; row < Size; ++row)
            for (int column = 0; column < Size; ++column)
                sheet.At(i % Columns * Size + column, sheet.Height - (i / Columns + 1) * Size + row) = after.At(column, row);
        ++i;
    }
    if (const char* folder = std::getenv("ZUVO_PICTURES"))
        WriteFile(std::filesystem::path(folder) / "anomalies.png", EncodePng(sheet));
    Environment::Ambient = {};
}

TEST(AnomalyModels, FacesLookOutward)
{
    constexpr Vec2 Profile[] = {{0, 0}, {0.5f, 0.3f}, {0.5f, 0.3f}, {0.2f, 1}};
    const auto mesh = BlockMesh()
                          .Box({1, 0, 0}, {1, 2, 3}, Euler(10, 40, 80))
                          .Carve(Zero, {1, 2, 1}, 0.5f)
                          .Carve({0, 3, 0}, {0.2, 1, 0.4}, -0.9f)
                          .Round({0, 5, 0}, 0.5f, 1, 12, true)
                          .Lathe(Profile, 0.1f, 0.9f, 16)
                          .ToMesh("Shapes");
    const MeshData& data = mesh->Data();
    ASSERT_EQ(data.Normals.size(), data.Positions.size());
    const auto& corners = data.Triangles[0];
    for (size_t i = 0; i < corners.size(); i += 3)
    {
        const auto at = [&](size_t k) { return data.Positions[corners[i + k]]; };
        const Vec3 facing = glm::cross(at(1) - at(0), at(2) - at(0));
        const bool degenerate = glm::length(facing) < 1e-6f;
        EXPECT_TRUE(degenerate || glm::dot(glm::normalize(facing), data.Normals[corners[i]]) > 0.9f) << "triangle " << i / 3;
    }
}

TEST(AnomalyModels, ProfilesAreCutWhereAsked)
{
    constexpr Vec2 Profile[] = {{1, 0}, {1, 1}, {2, 1}, {3, 2}};
    constexpr std::pair<float, float> Radii[] = {{-1.0f, 1.0f}, {0.5f, 1.0f}, {1.0f, 1.0f}, {1.5f, 2.5f}, {9.0f, 3.0f}};
    for (const auto& [height, radius] : Radii)
        EXPECT_FLOAT_EQ(BlockMesh::RadiusAt(Profile, height), radius) << height;
    const auto band = BlockMesh().Lathe(Profile, 0.5f, 1.5f, 8).ToMesh("Band");
    EXPECT_FLOAT_EQ(band->LocalBounds().Min.y, 0.5f);
    EXPECT_FLOAT_EQ(band->LocalBounds().Max.y, 1.5f);
    EXPECT_FLOAT_EQ(band->LocalBounds().Max.x, 2.5f);
    EXPECT_EQ(BlockMesh().Lathe(Profile, 5, 6, 8).ToMesh("None")->TriangleCount(), 0);
}

TEST(AnomalyModels, TheOnlookersRedFringesAreAllOnItsLeft)
{
    World here;
    int fringed = 0;
    OnlookerModel::Build(here.Create("Place")).Root->ForEach<MeshRenderer>([&](const MeshRenderer& limb)
    {
        const MeshData& data = limb.Mesh->Data();
        const auto leftEdge = [&](uint32_t tint)
        {
            const auto slot = std::ranges::find(limb.Materials, Paint{tint}.Surface()) - limb.Materials.begin();
            float x = 0.0f;
            for (const uint32_t corner : data.Triangles.at(static_cast<size_t>(slot)))
                x = std::min(x, data.Positions[corner].x);
            return x;
        };
        EXPECT_LT(leftEdge(0xFF2C3C), leftEdge(0x26E8FF)) << limb.Owner().Parent()->Name << " " << limb.Owner().Name;
        ++fringed;
    });
    EXPECT_EQ(fringed, 6);
}

TEST(AnomalyModels, StatuesEaseIntoTheirStance)
{
    World here;
    const StatueModel::Parts statue = StatueModel::Build(here.Create("Place"));
    StatueModel::Pose(statue, StatueModel::Stance::Sitting, 0.5f);
    StatueModel::Pose(statue, StatueModel::Stance::Sitting, 0.5f);
    EXPECT_NEAR(statue.Body->LocalPosition().y, 0.56f, 1e-4f);
    StatueModel::Pose(statue, StatueModel::Stance::Huddled, 1.0f);
    EXPECT_NEAR(statue.LegL->LocalPosition().y, 0.31f, 1e-4f) << "legs stay at the hip";
    EXPECT_LT(AngleBetween(statue.Head->LocalRotation(), Euler(38, 0, 0)), 0.1f);
}
