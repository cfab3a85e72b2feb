#include "app/home/CampScenery.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "app/Names.h"
#include "base/Random.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/Light.h"
#include "engine/world/Object.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/Lamps.h"
#include "platform/scenery/MeshMerge.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Shell
{

namespace
{

using Platform::Build::Part;

enum class Shape
{
    Cylinder,
    Cube,
    Cone,
    Stone
};

const std::shared_ptr<Mesh>& MeshOf(Shape shape)
{
    switch (shape)
    {
    case Shape::Cylinder: return PrimitiveMeshes::Get(PrimitiveType::Cylinder);
    case Shape::Cube: return PrimitiveMeshes::Get(PrimitiveType::Cube);
    case Shape::Cone: return PrimitiveMeshes::Cone();
    case Shape::Stone: break;
    }
    return PrimitiveMeshes::LowSphere();
}

struct Piece
{
    const char* Name;
    Shape Form;
    uint32_t Color;
    Vec3 Position, Scale;
    Vec3 Turn = Zero;
    bool Glows = false;
};

// Cylinders are 2 high, so half a cylinder's height stands in its scale.
constexpr Piece Pieces[] = {
    {"Log", Shape::Cylinder, 0x3B2C24, {2.6f, 0.25f, 1.6f}, {0.35f, 0.9f, 0.35f}, {0, 30, 90}},
    {"LanternPost", Shape::Cylinder, 0x2A2633, {-1.6f, 0.76f, 2}, {0.06f, 0.76f, 0.06f}},
    {"Lantern", Shape::Cube, 0xFFC857, {-1.6f, 1.62f, 2}, {0.22f, 0.22f, 0.22f}, Zero, true},
    {"LanternCap", Shape::Cone, 0x2A2633, {-1.6f, 1.73f, 2}, {0.36f, 0.2f, 0.36f}},
    {"Tent", Shape::Cone, 0x6D597A, {-3, 0, 3.5f}, {3, 2.2f, 3}, {0, 45, 0}},
};

constexpr int Trees = 18, Tufts = 60, Stars = 140;
const Vec3 Fire{1.4f, 0.0f, 1.2f};

/// One renderer for a shape of many colours, a sub-mesh each.
template <typename Colors, typename MaterialOf>
void AddShape(Object& place, const char* name, MeshData data, const Colors& colors, const MaterialOf& materialOf)
{
    MeshRenderer& shown = place.AddChild(name).Add<MeshRenderer>();
    shown.Mesh = MakeMesh(name, std::move(data));
    for (const auto& color : colors)
        shown.Materials.push_back(materialOf(color));
}

/// Trodden earth around the fire, grass beyond: each facet has one of a few colours.
void BuildGround(Object& place)
{
    constexpr uint32_t Shades[] = {0x6E4A35, 0x5E402F, 0x4A3B2E, 0x36422F, 0x2C3A2E, 0x26332C};
    constexpr int Cells = 44;
    constexpr float Cell = 0.7f, Edge = 15.0f;
    Random random(5);
    std::array<std::array<Vec3, Cells + 1>, Cells + 1> corners;
    for (int x = 0; x <= Cells; ++x)
        for (int z = 0; z <= Cells; ++z)
            corners[x][z] = Vec3(x - Cells / 2 + random.Range(-0.36f, 0.36f), 0, z - Cells / 2 + random.Range(-0.36f, 0.36f)) * Cell -
                            Up * random.Range(0.0f, 0.06f);
    MeshData data;
    data.Clear(std::size(Shades));
    const auto add = [&](const Vec3& a, const Vec3& b, const Vec3& c)
    {
        const Vec3 middle = (a + b + c) / 3.0f;
        if (glm::length(middle) > Edge)
            return;
        const float far = glm::distance(middle, Fire) + random.Range(-0.5f, 0.5f);
        const int farthest = static_cast<int>(std::size(Shades)) - 1 - random.Below(2);
        const int shade = std::clamp(static_cast<int>((far - 1.2f) / 0.7f), 0, farthest);
        for (const Vec3& corner : {a, b, c})
        {
            data.Triangles[shade].push_back(static_cast<uint32_t>(data.Positions.size()));
            data.Positions.push_back(corner);
        }
    };
    for (int x = 0; x < Cells; ++x)
        for (int z = 0; z < Cells; ++z)
        {
            const Vec3 &a = corners[x][z], &b = corners[x][z + 1], &c = corners[x + 1][z + 1], &d = corners[x + 1][z];
            const bool turned = (x + z) % 2;
            turned ? add(a, b, d) : add(a, b, c);
            turned ? add(b, c, d) : add(a, c, d);
        }
    data.RecalculateNormals();
    AddShape(place, "Ground", std::move(data), Shades, [](uint32_t shade) { return ZuvoMaterials::Lit(Color::Hex(shade)); });
}

void BuildTrees(Object& place)
{
    const auto trunk = ZuvoMaterials::Lit(Color::Hex(0x3B2C24)), crown = ZuvoMaterials::Lit(Color::Hex(0x2A5650));
    for (int i = 0; i < Trees; ++i)
    {
        const float angle = static_cast<float>(i) / Trees * 2 * Pi + 0.3f, radius = 8 + 2.2f * static_cast<float>(i % 3);
        Object& tree = place.AddChild("Tree");
        tree.SetLocalPosition({radius * std::cos(angle), 0, radius * std::sin(angle) + 2});
        Part(tree, "Trunk", PrimitiveType::Cylinder, trunk, {0, 1.2f, 0}, {0.4f, 1.2f, 0.4f});
        Part(tree, "Crown", PrimitiveMeshes::Cone(), crown, {0, 1.4f, 0}, {2.8f, 3.6f, 2.8f});
        Part(tree, "Skirt", PrimitiveMeshes::Cone(), crown, {0, 0.9f, 0}, {3.3f, 2.3f, 3.3f}, Euler(0, 18, 0));
        MeshMerge::Collapse(tree);
    }
}

void BuildGrass(Object& place)
{
    Object& grass = place.AddChild("Grass");
    Random random(4);
    const auto blades = ZuvoMaterials::Lit(Color::Hex(0x35513F));
    for (int i = 0; i < Tufts; ++i)
    {
        const Vec2 at = random.InsideUnitDisc() * 7.5f;
        if (glm::distance(at, Vec2(Fire.x, Fire.z)) < 2.4f)
            continue;
        const Vec3 size(0.1f, random.Range(0.12f, 0.34f), 0.1f);
        const Quat lean = Euler(random.Range(-9.0f, 9.0f), 0, random.Range(-9.0f, 9.0f));
        Part(grass, "Tuft", PrimitiveMeshes::Cone(), blades, {at.x, 0, at.y}, size, lean);
    }
    MeshMerge::Collapse(grass);
}

/// The fog takes two thirds of what stands so far away: the lights of the sky are brighter than white to begin with.
void BuildSky(Object& place)
{
    constexpr float Distance = 24.0f;
    // From the horizon up to where the night is darkest, each to its height.
    struct Band
    {
        float Top;
        Color Shade;
    };
    constexpr Band Bands[] = {{3.6f, {0.15f, 0.28f, 0.66f}}, {4.9f, {0.11f, 0.22f, 0.56f}}, {6.3f, {0.07f, 0.16f, 0.44f}},
                              {8.0f, {0.03f, 0.10f, 0.32f}}, {11.0f, {0.0f, 0.05f, 0.22f}}};
    constexpr int Sides = 24;
    MeshData data;
    data.Clear(std::size(Bands));
    float bottom = -1.0f;
    for (size_t i = 0; i < std::size(Bands); ++i)
    {
        for (int side = 0; side < Sides; ++side)
        {
            const auto edge = [&](int at) { return HeadingVector(360.0f / Sides * at) * Distance * 1.08f; };
            const Vec3 left = edge(side), right = edge(side + 1);
            const Vec3 low = Up * bottom, high = Up * Bands[i].Top;
            for (const Vec3& corner : {left + low, left + high, right + high, left + low, right + high, right + low})
            {
                data.Triangles[i].push_back(static_cast<uint32_t>(data.Positions.size()));
                data.Positions.push_back(corner);
            }
        }
        bottom = Bands[i].Top;
    }
    data.RecalculateNormals();
    AddShape(place, "Sky", std::move(data), Bands, [](const Band& band) { return MakeMaterial("Sky", Shader::Unlit, band.Shade); });

    Object& stars = place.AddChild("Stars");
    Random random(11);
    const auto star = MakeMaterial("Star", Shader::Unlit, Color(2.4f, 2.3f, 2.6f));
    for (int i = 0; i < Stars; ++i)
    {
        const float heading = random.Range(0.0f, 360.0f), height = random.Range(0.07f, 0.4f);
        const Vec3 way = Normalize(HeadingVector(heading) + Up * height);
        Part(stars, "Star", PrimitiveType::Cube, star, way * Distance, Vec3(random.Range(0.03f, 0.09f)), random.Rotation());
    }
    MeshMerge::Collapse(stars);
    // Between two trees, over the fire.
    const Vec3 moon = Vec3(0, 2.1f, -4.4f) + Normalize(HeadingVector(14.5f) + Up * 0.1f) * Distance;
    Part(place, "MoonDisc", PrimitiveType::Sphere, MakeMaterial("Moon", Shader::Unlit, Color(2.7f, 2.45f, 1.8f)), moon, Vec3(1.5f));
    Halo::AddOne(place, moon * 1.04f, 7.0f, Color(1.6f, 1.7f, 2.0f, 0.3f));
}

void SetLight(Object& place)
{
    Lamps::AddMoonlight(place, 40, -40, Color::Hex(0x8DA2D6), 0.35f, false);
    Environment::Ambient = AmbientSettings(Color::Hex(0x232A44));
    Environment::Fog = {.Enabled = true, .Mode = FogMode::Exponential, .Tint = Color::Hex(0x1A1F33), .Density = 0.045f};
}

}

void CampScenery::Build(Object& place)
{
    for (const Piece& piece : Pieces)
    {
        const Color color = Color::Hex(piece.Color);
        const auto& material = piece.Glows ? ZuvoMaterials::Glow(color) : ZuvoMaterials::Lit(color);
        Part(place, piece.Name, MeshOf(piece.Form), material, piece.Position, piece.Scale, Euler(piece.Turn));
    }
    Halo::AddOne(place, {-1.6f, 1.62f, 2}, 1.7f, Color::Hex(0xFFC857, 0.35f));
    BuildGround(place);
    BuildTrees(place);
    BuildGrass(place);
    BuildSky(place);
    SetLight(place);
}

}
