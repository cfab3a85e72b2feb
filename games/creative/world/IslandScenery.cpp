#include "games/creative/world/IslandScenery.h"

#include "base/Random.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Particles.h"
#include "engine/world/World.h"
#include "games/creative/logic/PlotRules.h"
#include "games/creative/session/PlotSpace.h"
#include "games/creative/world/CreativeWorld.h"
#include "platform/logic/MapScale.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/Lamps.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Creative
{

using namespace Platform;
using Platform::Logic::MapScale::M;
using enum Shape;

namespace
{

constexpr Color Haze = Color::Hex(0x26305A), Overhead = Color::Hex(0x0C1233), LampLight = Color::Hex(0xFFC857);
constexpr float FogDensity = 0.0105f;
constexpr float SkyRadius = 6.0f;    // it stays around the camera, where the fog takes next to nothing of it
const Vec3 Moon = Normalize(HeadingVector(-21) + Up * 0.15f);    // low, where those who arrive look
constexpr float SeaLevel = -0.42f;
constexpr Vec3 Tower{M(26), 0, M(30)};

constexpr float PlotHalf = 17.5f;

Light& AddLamp(Object& parent, const Vec3& place, float range, float intensity)
{
    Object& lamp = parent.AddChild("Lamp");
    lamp.SetLocalPosition(place);
    Light& light = lamp.Add<Light>();
    light.Tint = LampLight;
    light.Range = range;
    light.Intensity = intensity;
    return light;
}

/// A flat piece of ground with these corners, clockwise from above.
void AddFlat(MeshData& data, std::initializer_list<Vec3> corners, int shade)
{
    const auto first = static_cast<uint32_t>(data.Positions.size());
    for (const Vec3& corner : corners)
    {
        data.Positions.push_back(corner);
        data.Normals.push_back(Up);
    }
    auto& triangles = data.Triangles[static_cast<size_t>(shade)];
    for (uint32_t i = 2; i < corners.size(); ++i)
        triangles.insert(triangles.end(), {first, first + i - 1, first + i});
}

void ShowFlat(Object& parent, const char* name, MeshData data, std::span<const uint32_t> shades, float smoothness = 0.15f)
{
    MeshMerge::MaterialList materials;
    for (const uint32_t shade : shades)
        materials.push_back(MaterialOf(shade, smoothness));
    MeshMerge::Place(parent.AddChild(name), MakeMesh(name, std::move(data)), std::move(materials), false);
}

/// A frame of uneven triangles around a square hole: grass and sand that no mower has met.
void AddRing(MeshData& data, float inner, float outer, float cell, float height, int shades, Random& random)
{
    const int count = static_cast<int>(std::ceil(2 * outer / cell));
    const float step = 2 * outer / static_cast<float>(count);
    std::vector<Vec3> points;
    for (int z = 0; z <= count; ++z)
        for (int x = 0; x <= count; ++x)
        {
            Vec3 point(static_cast<float>(x) * step - outer, height, static_cast<float>(z) * step - outer);
            if (x > 0 && x < count && z > 0 && z < count)
                point += Vec3(random.Range(-0.3f, 0.3f), 0, random.Range(-0.3f, 0.3f)) * step;
            points.push_back(point);
        }
    const auto at = [&](int x, int z) { return points[static_cast<size_t>(z * (count + 1) + x)]; };
    const auto isHidden = [inner](const Vec3& p) { return std::abs(p.x) < inner && std::abs(p.z) < inner; };
    for (int z = 0; z < count; ++z)
        for (int x = 0; x < count; ++x)
        {
            const Vec3 a = at(x, z), b = at(x, z + 1), c = at(x + 1, z + 1), d = at(x + 1, z);
            if (isHidden(a) && isHidden(b) && isHidden(c) && isHidden(d))
                continue;
            AddFlat(data, {a, b, c}, random.Below(shades));
            AddFlat(data, {a, c, d}, random.Below(shades));
        }
}

}

void IslandScenery::Created()
{
    BuildSea();
    BuildGround();
    BuildPlot();
    BuildDock();
    BuildWoods();
    BuildLighthouse();
    BuildSky();
    SetLight();
    _rendering = Camera::Rendering.Subscribe([this](Camera& camera)
    {
        if (!IsLive() || &camera != Camera::Main())
            return;
        camera.Background = Haze;
        _sky->SetPosition(camera.Owner().Position());
    });
}

void IslandScenery::Update()
{
    _beam->SetLocalRotation(AngleAxis(static_cast<float>(std::fmod(InWorld().Time() * 14.0, 360.0)), Up));
}

void IslandScenery::BuildSea()
{
    Build::Part(Owner(), "Water", PrimitiveType::Cube, ZuvoMaterials::Lit(Color::Hex(0x1B3C5E), 0.85f), {0, SeaLevel - 0.1f, 0},
                {M(140), 0.2f, M(140)});

    // Glitter where the moon stands, and foam along the beach
    Random random(3);
    Scenery glitter, foam;
    const auto shine = ZuvoMaterials::NewFade(nullptr, Color::Hex(0xB9CDF5, 0.3f)),
               froth = ZuvoMaterials::NewFade(nullptr, Color::Hex(0xDCE9F5, 0.34f));
    const auto& flat = PrimitiveMeshes::Get(PrimitiveType::Plane);
    const Vec3 way = Normalize(Vec3(Moon.x, 0, Moon.z)), across(way.z, 0, -way.x);
    for (int i = 0; i < 240; ++i)
    {
        const float far = random.Range(30.0f, 105.0f), width = 2.0f + 0.1f * far;
        const Vec3 spot = way * far + across * (random.Range(-1.0f, 1.0f) * random.NextFloat() * width) + Up * (SeaLevel + 0.02f);
        glitter.Add(flat, shine, spot, {random.Range(0.05f, 0.2f), 1, 0.008f}, AngleAxis(HeadingOf(across) + 90, Up));
    }
    for (int side = 0; side < 4; ++side)
        for (int i = 0; i < 26; ++i)
        {
            const Vec3 spot(random.Range(-25.5f, 25.5f), SeaLevel + 0.03f, 25.4f + random.Range(0.0f, 0.9f));
            const Quat turn = AngleAxis(90.0f * static_cast<float>(side), Up);
            const float length = random.Range(0.1f, 0.36f);
            foam.Add(flat, froth, turn * spot, {length, 1, random.Range(0.008f, 0.02f)}, turn);
        }
    glitter.Finish(Owner().AddChild("Glitter"), false);
    foam.Finish(Owner().AddChild("Foam"), false);
}

void IslandScenery::BuildGround()
{
    constexpr float Beach = CreativeWorld::BeachHalf, Lawn = CreativeWorld::IslandHalf;
    Build::Part(Owner(), "Sand", PrimitiveType::Cube, ZuvoMaterials::Lit(Color::Hex(0xB9A777)), {0, -0.32f, 0}, {2 * Beach, 0.5f, 2 * Beach});
    Random random(5);
    constexpr uint32_t Sand[] = {0xB9A777, 0xC2B182, 0xB09E6E};
    MeshData data;
    data.Clear(3);
    AddRing(data, Lawn - 1.5f, Beach, 1.6f, -0.06f, 3, random);
    ShowFlat(Owner(), "Beach", std::move(data), Sand);
    constexpr uint32_t Grass[] = {0x3F6E42, 0x487B4A, 0x3A663D, 0x518653};
    data = {};
    data.Clear(4);
    AddRing(data, PlotHalf - 1.5f, Lawn, 1.5f, 0.0f, 4, random);
    ShowFlat(Owner(), "Lawn", std::move(data), Grass);
}

void IslandScenery::BuildPlot()
{
    // Packed earth, each cell of it a little different: so distances can be counted
    Random random(7);
    constexpr uint32_t Earth[] = {0x8C7151, 0x957958, 0x856A4B};
    MeshData data;
    data.Clear(3);
    using namespace Creative::Logic;
    for (int x = 0; x < PlotRules::Width; ++x)
        for (int z = 0; z < PlotRules::Depth; ++z)
        {
            constexpr float Gap = 0.025f;
            const Vec3 a = PlotSpace::Origin + Vec3(static_cast<float>(x) + Gap, 0.016f, static_cast<float>(z) + Gap);
            constexpr float Side = 1.0f - 2 * Gap;
            AddFlat(data, {a, a + Vec3(0, 0, Side), a + Vec3(Side, 0, Side), a + Vec3(Side, 0, 0)}, random.Below(3));
        }
    ShowFlat(Owner(), "Cells", std::move(data), Earth);
    Build::Part(Owner(), "Plot", PrimitiveType::Cube, ZuvoMaterials::Lit(Color::Hex(0xB39670)), {0, -0.04f, 0}, {2 * PlotHalf, 0.1f, 2 * PlotHalf});

    Scenery frame;
    for (int side = 0; side < 4; ++side)
    {
        const Mat4 turn = Compose(Zero, AngleAxis(90.0f * static_cast<float>(side), Up), One);
        frame.Add({Cube, 0x7A5A3E, {0, 0.03f, PlotHalf + 0.1f}, {2 * PlotHalf + 0.4f, 0.12f, 0.2f}}, turn);
    }
    BuildLights(frame);
    frame.Finish(Owner().AddChild("Frame"));

    // Where guests arrive
    const auto ring = ZuvoMaterials::NewFade(Halo::Picture(), Color::Hex(0x7BE3A0, 0.55f));
    Build::Part(Owner(), "Arrival", PrimitiveType::Plane, ring, PlotSpace::Landing + Up * 0.05f, Vec3(0.34f));
}

/// Bulbs on a string from post to post, so that nobody builds in the dark. The side of the dock stays open.
void IslandScenery::BuildLights(Scenery& parts)
{
    constexpr float Side = PlotHalf + 0.45f, Height = 2.9f, Sag = 0.75f;
    constexpr int Bulbs = 13;
    constexpr uint32_t Tints[] = {0xFFC857, 0xFFB066, 0xFFD98A};
    std::vector<Vec3> posts, shining;
    for (const Vec2& place : {Vec2(-1, -1), Vec2(-1, 0), Vec2(-1, 1), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0), Vec2(1, -1)})
        posts.emplace_back(place.x * Side, 0, place.y * Side);
    for (size_t i = 0; i < posts.size(); ++i)
    {
        const Piece post[] = {{Cylinder, 0x4E3626, {0, 1.5f, 0}, {0.13f, 1.5f, 0.13f}},
                              {Cube, 0xFFC857, {0, 3.15f, 0}, Vec3(0.26f), Zero, Glows},
                              {Cone, 0x2A2630, {0, 3.28f, 0}, {0.5f, 0.22f, 0.5f}}};
        parts.Add(post, Compose(posts[i], NoRotation, One));
        shining.push_back(posts[i] + Up * 3.15f);
        const Vec3 from = posts[i] + Up * Height, to = posts[std::min(i + 1, posts.size() - 1)] + Up * Height;
        const auto at = [&](int bulb)
        {
            const float t = static_cast<float>(bulb) / (Bulbs + 1);
            return Lerp(from, to, t) - Up * (Sag * std::sin(Pi * t));
        };
        for (int bulb = 0; bulb <= Bulbs && i + 1 < posts.size(); ++bulb)
        {
            const Vec3 a = at(bulb), b = at(bulb + 1);
            parts.Add({Cube, 0x1F1C24, Zero, {0.02f, 0.02f, glm::distance(a, b)}}, Compose((a + b) / 2.0f, LookRotation(b - a), One));
            if (bulb < Bulbs)
                parts.Add({Cube, Tints[bulb % 3], b - Up * 0.08f, Vec3(0.11f), {45, 0, 45}, Glows});
        }
    }
    Halo::Add(Owner(), shining, 3.0f, LampLight.WithAlpha(0.4f));
    // Real lights at the corners only: the rest must do for what people build
    for (size_t i = 0; i < posts.size(); i += 2)
        AddLamp(Owner(), posts[i] * 0.97f + Up * 3.0f, 13, 1.5f);
    const auto pool = ZuvoMaterials::NewFade(Halo::Picture(), LampLight.WithAlpha(0.2f));
    Scenery pools;
    for (const Vec3& post : posts)
        pools.Add(PrimitiveType::Plane, pool, post * 0.95f + Up * 0.04f, Vec3(1.1f));
    pools.Finish(Owner().AddChild("Pools"), false);
}

void IslandScenery::BuildDock()
{
    const Vec3 start = PlotSpace::Landing + Vec3(0, 0, -1.5f);
    Scenery dock;
    for (int i = 0; i < 11; ++i)
        dock.Add({Cube, i % 3 ? 0x6B4A33u : 0x76543Bu, start + Vec3(i % 2 ? 0.03f : -0.03f, 0.04f, -static_cast<float>(i)), {3.6f, 0.08f, 0.9f}});
    std::vector<Vec3> lamps;
    for (const float side : {-2.1f, 2.1f})
    {
        const Vec3 foot = start + Vec3(side, 0, -5.5f);
        const Piece post[] = {{Cylinder, 0x2A2630, {0, 1.1f, 0}, {0.12f, 1.1f, 0.12f}},
                              {Cube, 0xFFC857, {0, 2.3f, 0}, Vec3(0.3f), Zero, Glows},
                              {Cone, 0x2A2630, {0, 2.45f, 0}, {0.56f, 0.24f, 0.56f}},
                              {Cube, 0x2A2630, {0, 2.13f, 0}, {0.36f, 0.05f, 0.36f}}};
        dock.Add(post, Compose(foot, NoRotation, One));
        lamps.push_back(foot + Up * 2.3f);
        AddLamp(Owner(), foot + Up * 2.2f, 9, 1.8f);
        for (const float end : {-3.0f, -8.0f, -10.4f})
            dock.Add({Cylinder, 0x4E3626, start + Vec3(side * 0.84f, -0.3f, end), {0.2f, 0.55f, 0.2f}});
    }
    // The boat at the shore
    constexpr Piece Boat[] = {{Cube, 0x8A3F35, {0, 0, 0}, {1.1f, 0.4f, 2.4f}},         {Cube, 0xE9DFC8, {0, 0.2f, 0}, {1.2f, 0.07f, 2.5f}},
                              {Cube, 0x5A3A28, {0, 0.22f, 0}, {0.94f, 0.06f, 2.2f}},   {Cube, 0x8A3F35, {0, 0.02f, 1.3f}, {0.78f, 0.36f, 0.78f}, {0, 45, 0}},
                              {Cube, 0xA9773F, {0, 0.3f, -0.5f}, {1, 0.06f, 0.3f}},    {Cube, 0xA9773F, {0, 0.3f, 0.4f}, {1, 0.06f, 0.3f}},
                              {Cylinder, 0xC8A46E, {0.5f, 0.36f, 0}, {0.05f, 1, 0.05f}, {84, 12, 0}}};
    dock.Add(Boat, Compose(start + Vec3(3.0f, SeaLevel + 0.1f, -9.2f), AngleAxis(8, Up), One));
    constexpr Piece Crates[] = {{Cube, 0x8B6B41, {0, 0.35f, 0}, Vec3(0.7f)},
                                {Cube, 0x6E5230, {0, 0.35f, 0}, {0.74f, 0.1f, 0.74f}},
                                {Cube, 0x957449, {0.75f, 0.25f, 0.1f}, Vec3(0.5f), {0, 24, 0}},
                                {Cube, 0x957449, {0.05f, 0.92f, 0}, Vec3(0.44f), {0, 40, 0}}};
    dock.Add(Crates, Compose(start + Vec3(-3.4f, 0, -1.6f), AngleAxis(20, Up), One));
    dock.Finish(Owner().AddChild("Dock"));
    Halo::Add(Owner(), lamps, 3.2f, LampLight.WithAlpha(0.42f));
}

void IslandScenery::BuildWoods()
{
    Random random(11);
    Scenery pines;
    const auto pine = [&](const Vec3& foot, float size)
    {
        const Piece tree[] = {{Cylinder, 0x3B2C24, {0, 0.5f, 0}, {0.34f, 0.5f, 0.34f}},
                              {Cone, 0x1F4038, {0, 0.6f, 0}, {2.4f, 2.0f, 2.4f}, {0, 18, 0}},
                              {Cone, 0x24493F, {0, 1.5f, 0}, {1.9f, 1.8f, 1.9f}},
                              {Cone, 0x2B5548, {0, 2.4f, 0}, {1.3f, 1.7f, 1.3f}, {0, 18, 0}}};
        pines.Add(tree, Compose(foot, AngleAxis(random.Range(0.0f, 360.0f), Up), Vec3(size)));
    };
    for (int i = 0; i < 25; ++i)
    {
        const float x = 44 * random.NextFloat() - 22, z = 1.5f * random.NextFloat() + 21, size = 0.6f * random.NextFloat() + 0.7f;
        pine({x, 0, z}, size * 1.1f);
    }
    for (const Vec3& corner : {Vec3(-21.4f, 0, 14), Vec3(-20.6f, 0, 17.4f), Vec3(21.2f, 0, 16), Vec3(20.4f, 0, 11.6f),
                               Vec3(-21, 0, -19.8f), Vec3(21, 0, -20.4f), Vec3(19.4f, 0, -21.4f)})
        pine(corner, random.Range(0.8f, 1.2f));
    pines.Finish(Owner().AddChild("Pines"));

    // Grass, flowers and stones on what is left of the lawn
    Scenery small;
    constexpr uint32_t Petals[] = {0xE57F9A, 0xF2C14E, 0xB9C6F2, 0xF3EEE2};
    for (int i = 0; i < 190; ++i)
    {
        const Vec3 spot =
            AngleAxis(90.0f * static_cast<float>(random.Below(4)), Up) * Vec3(random.Range(-22.5f, 22.5f), 0, random.Range(18.1f, 22.6f));
        if (std::abs(spot.x - PlotSpace::Landing.x) < 2.4f && spot.z < 0)
            continue;
        const Mat4 place = Compose(spot, AngleAxis(random.Range(0.0f, 360.0f), Up), Vec3(random.Range(0.8f, 1.4f)));
        const int kind = random.Below(10);
        const uint32_t petal = Petals[random.Below(4)];
        const Piece tuft[] = {{Cone, 0x3F6E48, {0, 0, 0}, {0.1f, 0.34f, 0.1f}, {8, 0, 6}},
                              {Cone, 0x4A7D52, {0.1f, 0, 0.05f}, {0.1f, 0.26f, 0.1f}, {-6, 0, -14}}};
        const Piece flower[] = {{Cone, 0x3F6E48, {0, 0, 0}, {0.05f, 0.3f, 0.05f}, {6, 0, 0}},
                                {Cube, petal, {0, 0.3f, 0.03f}, Vec3(0.11f), {45, 20, 45}}};
        if (kind < 5)
            small.Add(tuft, place);
        else if (kind < 9)
            small.Add(flower, place);
        else
            small.Add({Ball, 0x767482, {0, 0.08f, 0}, {0.6f, 0.4f, 0.5f}}, place);
    }
    // Rocks where the sea ends
    for (int i = 0; i < 34; ++i)
    {
        const Vec3 spot = AngleAxis(90.0f * static_cast<float>(i % 4), Up) * Vec3(random.Range(-25.5f, 25.5f), -0.25f, random.Range(24.8f, 26.6f));
        if (std::abs(spot.x - PlotSpace::Landing.x) < 5.0f && spot.z < 0)
            continue;
        const float size = random.Range(0.5f, 1.7f);
        small.Add(
            {Ball, i % 2 ? 0x5C5A6Au : 0x676576u, spot, Vec3(1.2f, 0.8f, 1) * size, {0, random.Range(0.0f, 360.0f), random.Range(-15.0f, 15.0f)}});
    }
    small.Finish(Owner().AddChild("Undergrowth"), false);

    ParticleSystem& fireflies = Owner().AddChild("Fireflies").Add<ParticleSystem>(ParticleSettings{
        .Max = 70, .Rate = 11, .Prewarm = true, .Shape = ParticleShape::Box, .Box = {46, 2.6f, 46}, .Lifetime = {4, 8}, .Size = {0.035f, 0.06f},
        .Drift = VectorRange({-0.4f, -0.05f, -0.4f}, {0.4f, 0.15f, 0.4f}), .SizeCurve = {{0, 0}, {0.2f, 1}, {0.5f, 0.2f}, {0.8f, 1}, {1, 0}}});
    fireflies.Owner().SetLocalPosition({0, 1.5f, 0});
    fireflies.Materials = {ZuvoMaterials::Glow(Color::Hex(0xE9F59A))};
}

void IslandScenery::BuildLighthouse()
{
    constexpr Piece Lighthouse[] = {
        {Ball, 0x4B4A5C, {0, -0.4f, 0}, {13, 4, 11}},          {Ball, 0x565568, {3, -0.2f, -2}, {7, 3, 6}},
        {Cylinder, 0xE6DED2, {0, 3.4f, 0}, {3.4f, 2, 3.4f}},   {Cylinder, 0xB5483D, {0, 6.2f, 0}, {3.0f, 1, 3.0f}},
        {Cylinder, 0xE6DED2, {0, 8.2f, 0}, {2.7f, 1, 2.7f}},   {Cylinder, 0xB5483D, {0, 10, 0}, {2.4f, 0.9f, 2.4f}},
        {Cylinder, 0x2A2630, {0, 11, 0}, {3.2f, 0.12f, 3.2f}}, {Cylinder, 0xFFE3A0, {0, 11.9f, 0}, {1.6f, 0.8f, 1.6f}, Zero, Glows},
        {Cone, 0xB5483D, {0, 12.7f, 0}, {2.6f, 1.5f, 2.6f}}};
    Scenery parts;
    parts.Add(Lighthouse, Compose(Tower, NoRotation, One));
    // Other islands, far out
    for (const Vec3& isle : {Vec3(-62, -1, 48), Vec3(-44, -1, 78), Vec3(78, -1, -6), Vec3(-80, -1, -20), Vec3(8, -1, 92)})
    {
        parts.Add({Ball, 0x2C3B50, isle, {26, 7, 16}});
        for (int i = -2; i <= 2; ++i)
        {
            const auto off = static_cast<float>(i), square = off * off;
            parts.Add({Cone, 0x22384A, isle + Vec3(4.2f * off, 2.6f - 0.3f * square, 0), {3.4f, 5.5f + std::fmod(square, 3.0f), 3.4f}});
        }
    }
    parts.Finish(Owner().AddChild("Horizon"), false);

    const Vec3 lamp = Tower + Up * 11.9f;
    Halo::Add(Owner(), std::vector{lamp}, 11, Color::Hex(0xFFE3A0, 0.55f));
    Object& beam = Owner().AddChild("Beam");
    beam.SetLocalPosition(lamp);
    // Brightest at the lamp, and fading to all sides
    constexpr int Length = 64, Width = 32;
    Picture ray(Length, Width);
    for (int y = 0; y < Width; ++y)
        for (int x = 0; x < Length; ++x)
        {
            const float far = (static_cast<float>(x) + 0.5f) / Length,
                        off = std::abs((static_cast<float>(y) + 0.5f) / Width * 2 - 1) / (0.12f + 0.88f * far);
            ray.At(x, y) = Color32(White.WithAlpha(Clamp01(1 - off) * (1 - far) * (1 - far)));
        }
    const auto light = ZuvoMaterials::NewFade(MakeTexture("Ray", std::move(ray), {.Wrap = TextureWrap::Clamp}), Color::Hex(0xFFE9B8, 0.3f));
    light->Hidden = HiddenFaces::None;
    for (const float way : {0.0f, 180.0f})
        for (const float roll : {0.0f, 90.0f})
            Build::Part(beam, "Ray", PrimitiveType::Quad, light, AngleAxis(way, Up) * Vec3(25, 0, 0), {50, 9, 1},
                        AngleAxis(way, Up) * Euler(roll, 0, 0));
    _beam = beam;
}

void IslandScenery::BuildSky()
{
    Object& sky = Owner().AddChild("Sky");
    _sky = sky;
    const auto surface = [](std::shared_ptr<Texture> picture, const Color& color, int order)
    {
        auto material = ZuvoMaterials::NewFade(std::move(picture), color);
        material->Queue = QueueSky + order;
        material->Hidden = HiddenFaces::None;
        return material;
    };
    // Clear at the horizon, full overhead
    constexpr int Rows = 64;
    Picture fall(1, Rows);
    for (int y = 0; y < Rows; ++y)
        fall.At(0, y) = Color32(White.WithAlpha(SmoothStep(0.0f, 1.0f, InverseLerp(0.5f, 0.8f, (static_cast<float>(y) + 0.5f) / Rows))));
    auto picture = MakeTexture("Sky", std::move(fall), {.Wrap = TextureWrap::Clamp});
    Build::Part(sky, "Dome", PrimitiveType::Sphere, surface(std::move(picture), Overhead, 0), Zero, Vec3(2 * SkyRadius));

    Random random(17);
    MeshData stars;
    stars.Clear();
    for (int i = 0; i < 480; ++i)
    {
        const Vec3 way = Normalize(HeadingVector(random.Range(0.0f, 360.0f)) + Up * random.Range(0.08f, 1.4f));
        stars.Append(PrimitiveMeshes::Get(PrimitiveType::Quad)->Data(), 0,
                     Compose(way * SkyRadius, LookRotation(way), Vec3(random.Range(0.008f, 0.026f))), 0);
    }
    Build::Part(sky, "Stars", MakeMesh("Stars", std::move(stars)), surface(nullptr, Color(0.93f, 0.94f, 1.0f, 0.85f), 1), Zero);
    const Quat turn = LookRotation(Moon);
    Build::Part(sky, "MoonShine", PrimitiveType::Quad, surface(Halo::Picture(), Color::Hex(0xB9C6F2, 0.34f), 2), Moon * SkyRadius, Vec3(3), turn);
    Build::Part(sky, "Moon", PrimitiveType::Cylinder, surface(nullptr, Color::Hex(0xF6ECC9), 3), Moon * SkyRadius, {0.52f, 0.001f, 0.52f},
                turn * Euler(90, 0, 0));
}

void IslandScenery::SetLight()
{
    Environment::Ambient = AmbientSettings(Color::Hex(0x7C7EB0), Color::Hex(0x646592), Color::Hex(0x48466A));
    Environment::Fog = {.Enabled = true, .Mode = FogMode::Exponential, .Tint = Haze, .Density = FogDensity};
    Platform::Lamps::AddMoonlight(Owner(), 42, -30, Color::Hex(0xB4C2EA), 0.55f);
}

}
