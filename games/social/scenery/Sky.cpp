#include "games/social/scenery/Sky.h"

#include "base/Random.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/Renderer.h"
#include "engine/world/Object.h"
#include "platform/core/Build.h"
#include "platform/core/Halo.h"
#include "platform/core/ZuvoMaterials.h"

namespace Zuvo::Games::Social
{

using namespace Platform;

namespace
{

// Metres. Everything is near the camera, where the fog takes next to nothing of it, and drawn before all else.
constexpr float Radius = 6.0f;
constexpr int Stars = 520;
constexpr Color NightAbove = Color::Hex(0x0B1030), DayAbove = Color::Hex(0x6C93CF);
/// Low over the trees, where those who arrive look.
const Vec3 MoonWay = Normalize(HeadingVector(-17) + Up * 0.14f);

/// Clear at the horizon and below, full overhead.
std::shared_ptr<Texture> Fall()
{
    constexpr int rows = 64;
    Picture picture(1, rows);
    for (int y = 0; y < rows; ++y)
        picture.At(0, y) =
            Color32(White.WithAlpha(SmoothStep(0.0f, 1.0f, InverseLerp(0.5f, 0.82f, (static_cast<float>(y) + 0.5f) / rows))));
    return MakeTexture("Sky", std::move(picture), {.Wrap = TextureWrap::Clamp});
}

std::shared_ptr<Material> SkyMaterial(std::shared_ptr<Texture> texture, const Color& color, int order)
{
    auto material = ZuvoMaterials::NewFade(std::move(texture), color);
    material->Queue = QueueSky + order;
    material->Hidden = HiddenFaces::None;
    return material;
}

}

void Sky::Created()
{
    _dome = SkyMaterial(Fall(), NightAbove, 0);
    Build::Part(Owner(), "Dome", PrimitiveType::Sphere, _dome, Zero, Vec3(2 * Radius));
    AddStars();
    AddMoon();
    AddClouds();
    SetDarkness(1.0f);
    _rendering = Camera::Rendering.Subscribe([this](Camera& camera) { Follow(camera); });
}

void Sky::AddStars()
{
    Random random(11);
    MeshData data;
    data.Clear();
    const Mesh& dot = *PrimitiveMeshes::Get(PrimitiveType::Quad);
    for (int i = 0; i < Stars; ++i)
    {
        const Vec3 way = Normalize(HeadingVector(random.Range(0.0f, 360.0f)) + Up * random.Range(0.06f, 1.3f));
        const float size = random.Range(0.01f, 0.032f);
        data.Append(dot.Data(), 0, Compose(way * Radius, LookRotation(way) * AngleAxis(45, Forward), Vec3(size)), 0);
    }
    _stars = SkyMaterial(nullptr, White, 1);
    Build::Part(Owner(), "Stars", MakeMesh("Stars", std::move(data)), _stars, Zero);
}

void Sky::AddMoon()
{
    const Quat turn = LookRotation(MoonWay);
    _moonShine = SkyMaterial(Halo::Picture(), White, 2);
    Build::Part(Owner(), "MoonShine", PrimitiveType::Quad, _moonShine, MoonWay * Radius, Vec3(2.8f), turn);
    _moon = SkyMaterial(nullptr, White, 3);
    Build::Part(Owner(), "Moon", PrimitiveType::Cylinder, _moon, MoonWay * Radius, {0.5f, 0.001f, 0.5f}, turn * Euler(90, 0, 0));
}

/// Soft puffs that overlap.
void Sky::AddClouds()
{
    Random random(21);
    MeshData data;
    data.Clear();
    const Mesh& puff = *PrimitiveMeshes::Get(PrimitiveType::Quad);
    for (int cloud = 0; cloud < 16; ++cloud)
    {
        const float heading = 22.5f * static_cast<float>(cloud) + random.Range(-8.0f, 8.0f), height = random.Range(0.07f, 0.27f);
        for (int i = 0; i < 5; ++i)
        {
            const Vec3 way =
                Normalize(HeadingVector(heading + random.Range(-9.0f, 9.0f)) + Up * (height + random.Range(-0.02f, 0.03f)));
            const float size = random.Range(0.9f, 1.9f);
            data.Append(puff.Data(), 0, Compose(way * Radius, LookRotation(way), {size, size * 0.42f, 1}), 0);
        }
    }
    _clouds = SkyMaterial(Halo::Picture(), White, 4);
    Build::Part(Owner(), "Clouds", MakeMesh("Clouds", std::move(data)), _clouds, Zero);
}

void Sky::SetDarkness(float dark)
{
    _dome->BaseColor = Lerp(DayAbove, NightAbove, dark);
    _stars->BaseColor = Color(0.92f, 0.93f, 1.0f, 0.9f * dark);
    _moon->BaseColor = Color::Hex(0xF6ECC9, dark);
    _moonShine->BaseColor = Color::Hex(0xB9C6F2, 0.34f * dark);
    _clouds->BaseColor = Lerp(Color(1.0f, 0.99f, 0.97f, 0.85f), Color(0.3f, 0.34f, 0.56f, 0.12f), dark);
}

void Sky::Follow(Camera& camera)
{
    if (!IsLive())
        return;
    camera.Background = Environment::Fog.Tint;
    Owner().SetPosition(camera.Owner().Position());
}

}
