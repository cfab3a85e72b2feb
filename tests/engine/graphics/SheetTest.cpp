#include <cstdlib>
#include <filesystem>

#include "engine/graphics/Stage.h"
#include "engine/world/Files.h"

// One sheet that shows everything this layer can draw, to be looked at: ZUVO_PICTURES names the folder it goes to. Each tile
// is also checked for what it must show.
using namespace Zuvo;

namespace
{

constexpr int TileWidth = 640, TileHeight = 360, Columns = 3, Rows = 4;

constexpr Color Night = Color::Hex(0x1B2450);
constexpr Color Moss = Color::Hex(0x4B7F4C);
constexpr Color Pine = Color::Hex(0x2F6B55);
constexpr Color Earth = Color::Hex(0x9A6B4C);
constexpr Color Amber = Color::Hex(0xFFC857);
constexpr Color Coral = Color::Hex(0xE8694F);
constexpr Color Cloth = Color::Hex(0x4F74B0);
constexpr Color Skin = Color::Hex(0xF2B88C);
constexpr Color Bark = Color::Hex(0x6B4A3E);

Picture& Sheet()
{
    static Picture sheet(TileWidth * Columns, TileHeight * Rows, Color32(255, 255, 255));
    return sheet;
}

std::filesystem::path SheetPath()
{
    const char* folder = std::getenv("ZUVO_PICTURES");
    return std::filesystem::path(folder ? folder : testing::TempDir()) / "graphics-sheet.png";
}

int Brightness(Color32 c)
{
    return c.R + c.G + c.B;
}

/// How far apart two colours are, in steps of a channel.
int Apart(Color32 a, Color32 b)
{
    return std::abs(a.R - b.R) + std::abs(a.G - b.G) + std::abs(a.B - b.B);
}

class GraphicsSheet : public Stage
{
protected:
    GraphicsSheet()
    {
        Eye.Target = MakeRenderTexture("Tile", TileWidth, TileHeight, 4);
        Eye.FieldOfView = 45.0f;
    }

    void LookFrom(const Vec3& from, const Vec3& at) { Eye.Owner().SetLocalPose(from, LookRotation(at - from)); }

    void MakeSun(const Quat& rotation, LightShadows shadows = LightShadows::Soft)
    {
        Light& sun = Shine(LightKind::Directional, Zero, rotation);
        sun.Tint = Color::Hex(0xFFE9C4);
        sun.Intensity = 0.75f;
        sun.Shadows = shadows;
        sun.ShadowStrength = 0.85f;
    }

    void MakeDay()
    {
        Eye.Background = Color::Hex(0xA9CBE8);
        Environment::Ambient = AmbientSettings(Color::Hex(0x8792B8), Color::Hex(0x757A96), Color::Hex(0x5C5660));
    }

    void MakeNight()
    {
        Eye.Background = Night;
        Environment::Ambient = AmbientSettings(Color::Hex(0x5A64A8), Color::Hex(0x474F8C), Color::Hex(0x35365C));
        Environment::Fog = {true, FogMode::ExponentialSquared, Night, 0.03f};
        Light& moon = Shine(LightKind::Directional, Zero, Euler(48, -35, 0));
        moon.Tint = Color::Hex(0x9FB4FF);
        moon.Intensity = 0.4f;
        moon.Shadows = LightShadows::Soft;
        moon.ShadowStrength = 0.8f;
    }

    Light& HangLantern(const Vec3& at, float height)
    {
        Show(UnitMesh::Cylinder(), Lit(Bark), at + Up * (height * 0.5f), {0.1f, height * 0.5f, 0.1f});
        Show(UnitMesh::Cube(), Paint(Color::Hex(0xFFDE8A)), at + Up * height, Vec3(0.3f)).Casting = ShadowCasting::Off;
        Light& lamp = Shine(LightKind::Point, at + Up * height);
        lamp.Tint = Color::Hex(0xFFB054);
        lamp.Intensity = 1.5f;
        lamp.Range = 9.0f;
        return lamp;
    }

    void PlantTree(const Vec3& at, float size)
    {
        Show(UnitMesh::Cylinder(), Lit(Bark), at + Up * size, {0.3f * size, size, 0.3f * size});
        Show(UnitMesh::Sphere(), Lit(Pine), at + Up * (size * 2.6f), Vec3(2.2f, 2.0f, 2.2f) * size);
    }

    static std::shared_ptr<Material> Lit(const Color& color, float smoothness = 0.15f)
    {
        auto material = Paint(color, Shader::Lit);
        material->Smoothness = smoothness;
        return material;
    }

    void Draw(int column, int row)
    {
        _tile = Look();
        Picture& sheet = Sheet();
        for (int y = 0; y < TileHeight; ++y)
            std::copy_n(&_tile.At(0, y), TileWidth, &sheet.At(column * TileWidth, (Rows - 1 - row) * TileHeight + y));
        WriteFile(SheetPath(), EncodePng(sheet));
    }

    /// What the tile shows of a point in the world.
    Color32 At(const Vec3& point) const
    {
        const Vec3 pixel = Eye.WorldToScreen(point);
        return _tile.At(static_cast<int>(pixel.x), static_cast<int>(pixel.y));
    }

    Picture _tile;
};

}

TEST_F(GraphicsSheet, Primitives)
{
    MakeDay();
    MakeSun(Euler(45, -40, 0));
    Show(UnitMesh::Plane(), Lit(Moss), Zero, Vec3(8));
    Show(UnitMesh::Cube(), Lit(Coral), {-3.2f, 0.5f, 0}, One, Euler(0, 30, 0));
    Show(UnitMesh::Sphere(), Lit(Amber), {-1.6f, 0.5f, 0});
    Show(UnitMesh::Cylinder(), Lit(Cloth), {0, 1, 0});
    Show(UnitMesh::Capsule(), Lit(Skin), {1.6f, 1, 0});
    Show(UnitMesh::Quad(), Lit(White), {3.2f, 0.7f, 0}, One, Euler(0, -20, 0));
    LookFrom({0, 2.6f, -6.4f}, {0, 0.7f, 0});
    Draw(0, 0);
    EXPECT_GT(At({-3.2f, 0.5f, 0}).R, At({-3.2f, 0.5f, 0}).B + 50);
    EXPECT_GT(At({-1.6f, 0.5f, 0}).G, At({-1.6f, 0.5f, 0}).B + 50);
    EXPECT_GT(At({0, 1.8f, 0}).B, At({0, 1.8f, 0}).R + 30) << "a cylinder is two metres high";
    EXPECT_GT(At({1.6f, 1.8f, 0}).R, At({1.6f, 1.8f, 0}).B + 30);
    EXPECT_GT(Brightness(At({3.2f, 0.7f, 0})), 450);
}

TEST_F(GraphicsSheet, LanternsAtNight)
{
    MakeNight();
    Show(UnitMesh::Plane(), Lit(Moss), Zero, Vec3(8));
    Show(UnitMesh::Cube(), Lit(Earth), {0, -0.48f, 4}, {2.4f, 1, 30});
    Random random(5);
    for (int i = 0; i < 40; ++i)
        PlantTree({random.Range(3.0f, 14.0f) * (i % 2 ? 1.0f : -1.0f), 0, random.Range(-1.0f, 30.0f)}, random.Range(0.8f, 1.5f));
    for (int i = 0; i < 4; ++i)
        HangLantern({i % 2 ? 1.6f : -1.6f, 0, static_cast<float>(i) * 5.0f + 1.0f}, 2.2f);
    LookFrom({0, 2.2f, -6}, {0, 1.3f, 4});
    Draw(1, 0);
    const Color32 near = At({-2, 0, 1.5f}), far = At({-7, 0, 1.5f});
    EXPECT_GT(Brightness(near), Brightness(far) + 30) << "a pool of light below the lantern";
}

TEST_F(GraphicsSheet, Shaders)
{
    MakeDay();
    MakeSun(Euler(35, 20, 0));
    Show(UnitMesh::Plane(), Lit(Color::Hex(0x5A5F80)), Zero, Vec3(8));
    for (int i = 0; i < 5; ++i)
        Show(UnitMesh::Sphere(), Lit(Coral, 0.05f + 0.2f * static_cast<float>(i)), {-3.2f + 1.6f * static_cast<float>(i), 0.6f, 1.5f}, Vec3(1.2f));

    Picture checks(8, 8);
    for (int y = 0; y < 8; ++y)
        for (int x = 0; x < 8; ++x)
            checks.At(x, y) = (x + y) % 2 ? Color32(Amber) : Color32(Bark);
    auto map = MakeTexture("Checks", checks, {.Filter = TextureFilter::Point});
    auto textured = Lit(White);
    textured->Map = map;
    Show(UnitMesh::Cube(), textured, {-3, 0.5f, -0.6f}, One, Euler(0, 25, 0));
    Show(UnitMesh::Cube(), Paint(Amber), {-1, 0.5f, -0.6f}, One, Euler(0, 25, 0));
    auto outline = Paint(Color::Hex(0x20264A));
    outline->Hidden = HiddenFaces::Front;
    Show(UnitMesh::Sphere(), Lit(Amber), {1, 0.5f, -0.6f});
    Show(UnitMesh::Sphere(), outline, {1, 0.5f, -0.6f}, Vec3(1.12f)).Casting = ShadowCasting::Off;
    Show(UnitMesh::Cube(), Paint(Color(0.5f, 0.8f, 1.0f, 0.45f), Shader::Fade), {3, 0.5f, -0.6f}, One, Euler(0, 25, 0));
    LookFrom({0, 2.4f, -6.4f}, {0, 0.6f, 0});
    Draw(2, 0);
    EXPECT_LE(Apart(At({-1, 0.5f, -0.6f}), Color32(Amber)), 3) << "unlit is the plain colour";
    EXPECT_GT(Brightness(At({1, 0.5f, -0.6f})), 300) << "an outline must not cover what it surrounds";
    EXPECT_GT(At({3, 0.5f, -0.6f}).B, At({3, 0.5f, -0.6f}).R);
}

TEST_F(GraphicsSheet, Figure)
{
    MakeNight();
    Environment::Fog.Density = 0.015f;
    Show(UnitMesh::Plane(), Lit(Moss), Zero, Vec3(8));
    HangLantern({2.1f, 0, 0.3f}, 1.9f);
    HangLantern({-2.8f, 0, 3}, 2.2f);

    struct Part
    {
        const char* Name;
        int Parent;
        Vec3 Joint;
        std::shared_ptr<Mesh> Shape;
        Vec3 Center, Size;
        int Material;
    };
    enum { Head = 1, ArmL, ArmR, LegL, LegR };
    const Part parts[] = {
        {"Body", -1, {0, 0.75f, 0}, UnitMesh::Cube(), {0, 1.0f, 0}, {0.5f, 0.5f, 0.3f}, 0},
        {"Head", 0, {0, 1.3f, 0}, UnitMesh::Sphere(), {0, 1.55f, 0}, {0.62f, 0.6f, 0.6f}, 1},
        {"ArmL", 0, {-0.28f, 1.2f, 0}, UnitMesh::Capsule(), {-0.36f, 0.98f, 0}, {0.17f, 0.28f, 0.17f}, 0},
        {"ArmR", 0, {0.28f, 1.2f, 0}, UnitMesh::Capsule(), {0.36f, 0.98f, 0}, {0.17f, 0.28f, 0.17f}, 0},
        {"LegL", 0, {-0.13f, 0.75f, 0}, UnitMesh::Capsule(), {-0.13f, 0.38f, 0}, {0.2f, 0.38f, 0.2f}, 2},
        {"LegR", 0, {0.13f, 0.75f, 0}, UnitMesh::Capsule(), {0.13f, 0.38f, 0}, {0.2f, 0.38f, 0.2f}, 2},
    };
    Object& root = _world.Create("Figure");
    auto& figure = root.Add<SkinnedRenderer>();
    MeshData data;
    std::vector<Object*> bones;
    for (const Part& part : parts)
    {
        Object& bone = (part.Parent < 0 ? root : *bones[static_cast<size_t>(part.Parent)]).AddChild(part.Name);
        bone.SetPosition(part.Joint);
        data.BindPoses.push_back(bone.WorldToLocal());
        data.Append(part.Shape->Data(), 0, Compose(part.Center, NoRotation, part.Size), part.Material, static_cast<int>(bones.size()));
        bones.push_back(&bone);
        figure.Bones.push_back(bone);
    }
    data.Append(UnitMesh::Sphere()->Data(), 0, Compose({0, 1.7f, 0}, NoRotation, {0.68f, 0.5f, 0.66f}), 3, Head);
    for (const float side : {-1.0f, 1.0f})
        data.Append(UnitMesh::Sphere()->Data(), 0, Compose({0.12f * side, 1.53f, 0.28f}, NoRotation, {0.07f, 0.11f, 0.06f}), 2, Head);
    figure.Mesh = MakeMesh("Figure", std::move(data));
    figure.Materials = {Lit(Cloth), Lit(Skin), Lit(Color::Hex(0x2B2E4A)), Lit(Amber)};
    figure.Reach = Bounds::FromCenter({0, 1, 0}, Vec3(2.4f));

    root.SetLocalPose({0.3f, 0, 0}, Euler(0, 160, 0));
    bones[ArmR]->SetLocalRotation(Euler(0, 0, 140));
    bones[ArmL]->SetLocalRotation(Euler(-25, 0, -10));
    bones[LegL]->SetLocalRotation(Euler(25, 0, 0));
    bones[LegR]->SetLocalRotation(Euler(-25, 0, 0));
    LookFrom({0.3f, 1.7f, -4.2f}, {0, 1.0f, 0});
    Draw(0, 1);

    const Vec3 hand = TransformPoint(bones[ArmR]->LocalToWorld(), {0.08f, -0.45f, 0});
    EXPECT_GT(hand.y, 1.4f);
    EXPECT_GT(Apart(At(hand), At(hand + Vec3(0, 0.5f, 0))), 40) << "the raised hand is where its bone took it";
    EXPECT_GT(At({0.3f, 1.0f, 0}).B, At({0.3f, 1.7f, 0}).B) << "a blue coat below a yellow hat";
}

TEST_F(GraphicsSheet, Shadows)
{
    MakeDay();
    const Quat low = Euler(24, -60, 0);
    MakeSun(low);
    Show(UnitMesh::Plane(), Lit(Color::Hex(0xB9B0A0)), Zero, Vec3(8));
    Show(UnitMesh::Cube(), Lit(Coral), {1.5f, 1, 0}, {0.5f, 2, 0.5f});
    Show(UnitMesh::Sphere(), Lit(Color::Hex(0xB9B0A0)), {-0.8f, 0.9f, 0.2f}, Vec3(1.8f));
    Show(UnitMesh::Cylinder(), Lit(Cloth), {3.2f, 0.5f, 2}, {0.4f, 0.5f, 0.4f});
    for (int i = 0; i < 7; ++i)
        Show(UnitMesh::Cube(), Lit(Earth), {-3.6f, 0.45f, static_cast<float>(i) * 0.5f - 0.6f}, {0.12f, 0.9f, 0.2f});
    LookFrom({0, 2.8f, -6}, {-0.2f, 0.6f, 0});
    Draw(1, 1);

    const Vec3 way = low * Forward;
    const Vec3 shade = Vec3(1.5f, 0.5f, 0) + way * (0.5f / -way.y);
    EXPECT_LT(Brightness(At(shade)), Brightness(At(shade + Vec3(0, 0, -1.5f))) - 120);
    // Open ground is even: a shadow map that shades its own surface leaves stripes.
    const Color32 ground = At({1, 0, -2});
    for (float x = 0.2f; x < 2.0f; x += 0.05f)
        EXPECT_LE(Apart(At({x, 0, -2}), ground), 6) << x;
}

TEST_F(GraphicsSheet, Instances)
{
    MakeDay();
    MakeSun(Euler(40, 30, 0));
    Environment::Fog = {true, FogMode::Linear, Eye.Background, 0.0f, 10, 60};
    Show(UnitMesh::Plane(), Lit(Moss), Zero, Vec3(20));
    std::vector<Mat4> stems, heads;
    Random random(9);
    for (int i = 0; i < 1000; ++i)
    {
        const Vec3 at{random.Range(-18.0f, 18.0f), 0, random.Range(-3.0f, 45.0f)};
        const float height = random.Range(0.25f, 0.5f);
        stems.push_back(Compose(at + Up * (height * 0.5f), NoRotation, {0.03f, height * 0.5f, 0.03f}));
        heads.push_back(Compose(at + Up * height, Euler(20, random.Range(0.0f, 360.0f), 0), {0.24f, 0.1f, 0.24f}));
    }
    const Bounds field = Bounds::FromCenter({0, 0.5f, 20}, {40, 2, 50});
    const auto draw = [&](const std::shared_ptr<Mesh>& mesh, const Color& color, const std::vector<Mat4>& places)
    { DrawInstances({mesh, 0, Lit(color), field, ShadowCasting::On}, places); };
    draw(UnitMesh::Cylinder(), Pine, stems);
    draw(UnitMesh::Sphere(), Coral, heads);
    LookFrom({0, 1.8f, -6}, {0, 0.5f, 2});
    Draw(2, 1);
    const long red = std::count_if(_tile.Pixels.begin(), _tile.Pixels.end(), [](Color32 c) { return c.R > c.G + 40; });
    EXPECT_GT(red, 3000);
}

TEST_F(GraphicsSheet, FogClosesByDepth)
{
    MakeDay();
    MakeSun(Euler(40, 30, 0));
    Eye.Background = Color::Hex(0xC9B8D8);
    Show(UnitMesh::Plane(), Lit(Moss), Zero, Vec3(40));
    for (int i = 0; i < 9; ++i)
        for (const float side : {-1.0f, 1.0f})
            Show(UnitMesh::Cylinder(), Lit(Coral), {side * (2.5f + static_cast<float>(i)), 1.5f, static_cast<float>(i) * 6.0f}, {0.8f, 1.5f, 0.8f});
    LookFrom({0, 3, -8}, {0, 1.5f, 4});
    const FogSettings modes[] = {{true, FogMode::Linear, Eye.Background, 0, 5, 50},
                                 {true, FogMode::Exponential, Eye.Background, 0.045f},
                                 {true, FogMode::ExponentialSquared, Eye.Background, 0.035f}};
    for (int i = 0; i < 3; ++i)
    {
        Environment::Fog = modes[i];
        Draw(i, 2);
        EXPECT_GT(Apart(At({2.5f, 1.5f, 0}), Eye.Background), 80);
        EXPECT_LT(Apart(At({10.5f, 1.5f, 48}), Eye.Background), 60);
    }
}

TEST_F(GraphicsSheet, Particles)
{
    MakeNight();
    Show(UnitMesh::Plane(), Lit(Moss), Zero, Vec3(8));
    Light& glow = Shine(LightKind::Point, {0, 1.2f, 0});
    glow.Tint = Color::Hex(0xFF9A4A);
    glow.Intensity = 2.5f;
    glow.Range = 8;
    ParticleSystem::Obstacles = [](const Vec3& from, const Vec3& to) -> std::optional<ParticleSystem::Obstacle>
    {
        if (from.y < 0 || to.y >= 0)
            return std::nullopt;
        return ParticleSystem::Obstacle{Lerp(from, to, from.y / (from.y - to.y)), Up};
    };
    const auto burst = [&](ParticleSettings settings, std::shared_ptr<Material> material, const Vec3& at, int count)
    {
        auto& system = _world.Create("Burst").Add<ParticleSystem>(std::move(settings));
        system.Materials = {std::move(material)};
        system.Emit(at, count);
        return &system;
    };
    ParticleSettings debris{.Radius = 0.8f, .Lifetime = {1.2f, 2.2f}, .Speed = {5, 9}, .Size = {0.12f, 0.3f}, .Rotation = {Zero, Vec3(360)},
                            .Spin = {Vec3(-230), Vec3(230)}, .Gravity = 1.6f, .Collides = true, .Bounce = 0.3f, .CollisionDampen = 0.35f,
                            .Look = ParticleLook::Mesh};
    ParticleSettings smoke{.Radius = 0.7f, .Lifetime = {1.6f, 2.8f}, .Speed = {1.2f, 3.8f}, .Size = {0.35f, 0.8f}, .Rotation = {Zero, Vec3(360)},
                           .Spin = {Vec3(-90), Vec3(90)}, .Gravity = -0.04f, .SizeCurve = {{0, 1}, {0.3f, 1}, {1, 0.1f}}, .SpeedLimit = 0.4f,
                           .Dampen = 0.12f, .Look = ParticleLook::Mesh};
    ParticleSettings sparks{.Radius = 0.5f, .Lifetime = {0.9f, 1.6f}, .Speed = {3, 8}, .Size = {0.05f, 0.12f}, .Gravity = 0.8f, .Look = ParticleLook::Mesh};
    burst(debris, Lit(Earth), {0, 0.6f, 0}, 60);
    burst(smoke, Lit(Color::Hex(0x8A7F78)), {0, 1, 0}, 40);
    burst(sparks, Paint(Amber), {0, 0.8f, 0}, 60);
    for (int i = 0; i < 30; ++i)
        _world.Frame(1.0 / 60);
    LookFrom({0, 2.4f, -7.5f}, {0, 1.3f, 0});
    Draw(0, 3);
    const long bright = std::count_if(_tile.Pixels.begin(), _tile.Pixels.end(), [](Color32 c) { return Apart(c, Color32(Amber)) < 30; });
    EXPECT_GT(bright, 60);
    ParticleSystem::Obstacles = nullptr;
}

TEST_F(GraphicsSheet, Weather)
{
    MakeNight();
    Show(UnitMesh::Plane(), Lit(Moss), Zero, Vec3(8));
    Random random(3);
    for (int i = 0; i < 14; ++i)
        PlantTree({random.Range(3.0f, 9.0f) * (i % 2 ? 1.0f : -1.0f), 0, random.Range(1.0f, 16.0f)}, random.Range(0.8f, 1.4f));
    HangLantern({0.8f, 0, 1}, 2.2f);
    const auto fall = [&](float x, ParticleSettings settings, const Color& color)
    {
        Object& cloud = _world.Create("Cloud");
        cloud.SetPosition({x, 4.5f, 0});
        settings.Shape = ParticleShape::Box;
        settings.Box = {7, 0.5f, 14};
        settings.Prewarm = true;
        cloud.Add<ParticleSystem>(settings).Materials = {Paint(color, Shader::Fade)};
    };
    fall(-4, {.Max = 900, .Rate = 700, .Lifetime = 0.5f, .Size = 0.022f, .Drift = Vec3(1.5f, -14, 0.5f), .Look = ParticleLook::Stretched,
              .StretchBySpeed = 0.045f, .StretchLength = 2},
         Color(0.7f, 0.8f, 1.0f, 0.5f));
    fall(4, {.Max = 900, .Rate = 250, .Lifetime = 3, .Size = {0.05f, 0.09f}, .Drift = {Vec3(-0.5f, -2.4f, -0.5f), Vec3(0.6f, -1.5f, 0.5f)}}, White.WithAlpha(0.9f));
    _world.Frame(1.0 / 60);
    LookFrom({0, 1.8f, -7}, {0, 1.7f, 0});
    const Picture dry = [&] { _world.FindFirst<ParticleSystem>()->SetEnabled(false); return Look(); }();
    _world.FindFirst<ParticleSystem>()->SetEnabled(true);
    Draw(1, 3);
    long wet = 0;
    for (size_t i = 0; i < dry.Pixels.size(); ++i)
        wet += Apart(dry.Pixels[i], _tile.Pixels[i]) > 15;
    EXPECT_GT(wet, 500);
}

TEST_F(GraphicsSheet, Lines)
{
    MakeNight();
    Show(UnitMesh::Plane(), Lit(Moss), Zero, Vec3(8));
    HangLantern({-2.5f, 0, 1.5f}, 2.2f);
    Object& ring = _world.Create("Ring");
    ring.SetPosition({0.4f, 0.06f, -0.5f});
    auto& circle = ring.Add<LineRenderer>();
    circle.Materials = {Paint(Amber)};
    circle.Width = 0.06f;
    circle.Loop = true;
    circle.Casting = ShadowCasting::Off;
    for (int i = 0; i < 28; ++i)
        circle.Points.push_back(HeadingVector(static_cast<float>(i) * 360.0f / 28) * 1.5f);
    auto& thread = _world.Create("Thread").Add<LineRenderer>();
    thread.Materials = {Paint(White)};
    thread.Width = 0.03f;
    thread.Points = {{-2.5f, 2.0f, 1.5f}, {0.4f, 0.1f, -0.5f}};
    LookFrom({0, 2.4f, -5}, {0, 0.8f, 0});
    Draw(2, 3);
    EXPECT_LT(Apart(At({0.4f + 1.5f, 0.06f, -0.5f}), Color32(Amber)), 60);
    EXPECT_LT(Apart(At({-1.05f, 1.05f, 0.5f}), Color32(White)), 200);
}
