#include "platform/scenery/Sky.h"

#include "base/Random.h"
#include "engine/graphics/Camera.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Platform
{

namespace
{

/// Clear at the horizon and below, full overhead.
const std::shared_ptr<Texture>& Fall()
{
    static const std::shared_ptr<Texture> fall = []
    {
        constexpr int Rows = 64;
        Picture picture(1, Rows);
        for (int y = 0; y < Rows; ++y)
            picture.At(0, y) = Color32(White.WithAlpha(SmoothStep(0.0f, 1.0f, InverseLerp(0.5f, 0.72f, (static_cast<float>(y) + 0.5f) / Rows))));
        return MakeTexture("Sky", std::move(picture), {.Wrap = TextureWrap::Clamp});
    }();
    return fall;
}

}

void Sky::Created()
{
    _rendering = Camera::Rendering.Subscribe([this](const Camera& camera) { Follow(camera); });
}

void Sky::Follow(const Camera& camera)
{
    if (IsLive())
        Owner().SetPosition(camera.Owner().Position());
}

std::shared_ptr<Material> Sky::Add(std::shared_ptr<Mesh> mesh, std::shared_ptr<Texture> texture, const Color& tint, const Vec3& position,
                                   const Vec3& scale, const Quat& rotation)
{
    auto material = ZuvoMaterials::NewFade(std::move(texture), tint);
    material->Queue = QueueSky + _layers++;
    material->Hidden = HiddenFaces::None;
    Build::Part(Owner(), "Sky", std::move(mesh), material, position, scale, rotation);
    return material;
}

std::shared_ptr<Material> Sky::AddDome(const Color& above, const Color& below)
{
    const auto& sphere = PrimitiveMeshes::Get(PrimitiveType::Sphere);
    auto upper = Add(sphere, Fall(), above, Zero, Vec3(2.0f * Radius), NoRotation);
    if (below.A > 0.0f)
        Add(sphere, Fall(), below, Zero, Vec3(2.0f * Radius), Euler(180.0f, 0.0f, 0.0f));
    return upper;
}

void Sky::AddRidge(int hills, float low, float high, const Color& tint, uint64_t seed)
{
    Random random(seed);
    MeshData data;
    data.Clear();
    const float width = 360.0f / static_cast<float>(hills);
    for (int i = 0; i < hills; ++i)
    {
        const float heading = width * (static_cast<float>(i) + random.Range(-0.3f, 0.3f)), top = random.Range(low, high);
        const float half = width * random.Range(0.8f, 1.3f);
        for (const Vec3& corner :
             {HeadingVector(heading - half) - Up * 0.02f, HeadingVector(heading) + Up * (top / Radius), HeadingVector(heading + half) - Up * 0.02f})
        {
            data.Triangles[0].push_back(static_cast<uint32_t>(data.Positions.size()));
            data.Positions.push_back(corner * Radius);
        }
    }
    data.RecalculateNormals();
    Add(MakeMesh("Ridge", std::move(data)), nullptr, tint, Zero, One, NoRotation);
}

std::shared_ptr<Material> Sky::AddStars(int count, uint64_t seed, const Color& tint)
{
    Random random(seed);
    MeshData data;
    data.Clear();
    const Mesh& dot = *PrimitiveMeshes::Get(PrimitiveType::Quad);
    for (int i = 0; i < count; ++i)
    {
        const Vec3 way = Normalize(HeadingVector(random.Range(0.0f, 360.0f)) + Up * random.Range(0.05f, 1.2f));
        data.Append(dot.Data(), 0, Compose(way * Radius, LookRotation(way) * AngleAxis(45.0f, Forward), Vec3(random.Range(0.01f, 0.03f))), 0);
    }
    return Add(MakeMesh("Stars", std::move(data)), nullptr, tint, Zero, One, NoRotation);
}

Sky::Moon Sky::AddMoon(const Vec3& way, float size, const Color& tint, const Color& shine)
{
    const Vec3 place = Normalize(way) * Radius;
    const Quat facing = LookRotation(place);
    Moon moon;
    if (shine.A > 0.0f)
        moon.Shine = Add(PrimitiveMeshes::Get(PrimitiveType::Quad), Halo::Picture(), shine, place, Vec3(size * 5.0f), facing);
    moon.Disc = Add(PrimitiveMeshes::Get(PrimitiveType::Cylinder), nullptr, tint, place, {size, 0.001f, size}, facing * Euler(90.0f, 0.0f, 0.0f));
    return moon;
}

std::shared_ptr<Material> Sky::AddClouds(uint64_t seed, const Color& tint)
{
    constexpr int Clouds = 16, Puffs = 5;
    Random random(seed);
    MeshData data;
    data.Clear();
    const Mesh& puff = *PrimitiveMeshes::Get(PrimitiveType::Quad);
    for (int cloud = 0; cloud < Clouds; ++cloud)
    {
        const float heading = 360.0f / Clouds * static_cast<float>(cloud) + random.Range(-8.0f, 8.0f), height = random.Range(0.07f, 0.27f);
        for (int i = 0; i < Puffs; ++i)
        {
            const Vec3 way = Normalize(HeadingVector(heading + random.Range(-9.0f, 9.0f)) + Up * (height + random.Range(-0.02f, 0.03f)));
            const float size = random.Range(0.9f, 1.9f);
            data.Append(puff.Data(), 0, Compose(way * Radius, LookRotation(way), {size, size * 0.42f, 1}), 0);
        }
    }
    return Add(MakeMesh("Clouds", std::move(data)), Halo::Picture(), tint, Zero, One, NoRotation);
}

void Sky::AddShape(std::shared_ptr<Mesh> mesh, const Color& tint, float heading, float height, const Vec3& scale, float roll)
{
    const Vec3 way = HeadingVector(heading);
    Add(std::move(mesh), nullptr, tint, way * Radius + Up * height, scale, LookRotation(way) * AngleAxis(roll, Forward));
}

}
