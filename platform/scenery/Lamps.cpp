#include "platform/scenery/Lamps.h"

#include "engine/world/Object.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/PrimitiveMeshes.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Platform
{

void Lamps::AddPost(Scenery& scenery, const Vec3& foot, float head)
{
    constexpr uint32_t Iron = 0x1F1C24, Glass = 0xFFC857;
    const Piece pieces[] = {{Shape::Cylinder, Iron, {0, 1.5f, 0}, {0.14f, 1.5f, 0.14f}},
                            {Shape::Cylinder, Iron, {0, 0.1f, 0}, {0.34f, 0.1f, 0.34f}},
                            {Shape::Cube, Glass, {0, 3.1f, 0}, Vec3(head), Zero, Glows},
                            {Shape::Cone, Iron, {0, 3.1f + head / 2, 0}, {head * 1.9f, head * 0.8f, head * 1.9f}},
                            {Shape::Cube, Iron, {0, 3.1f - head / 2, 0}, {head * 1.15f, 0.05f, head * 1.15f}}};
    scenery.Add(pieces, foot);
}

Light& Lamps::AddLight(Object& place, const char* name, const Vec3& position, const Color& tint, float range, float intensity)
{
    Object& lamp = place.AddChild(name);
    lamp.SetLocalPosition(position);
    Light& light = lamp.Add<Light>();
    light.Tint = tint;
    light.Range = range;
    light.Intensity = intensity;
    return light;
}

Light& Lamps::AddMoonlight(Object& place, float pitch, float yaw, const Color& tint, float intensity, bool shadows)
{
    Object& moon = place.AddChild("Moon");
    moon.SetLocalRotation(Euler(pitch, yaw, 0.0f));
    Light& light = moon.Add<Light>();
    light.Kind = LightKind::Directional;
    light.Tint = tint;
    light.Intensity = intensity;
    light.Shadows = shadows ? LightShadows::Soft : LightShadows::None;
    light.ShadowStrength = 0.7f;
    return light;
}

std::shared_ptr<Material> Lamps::AddPools(Object& place, std::span<const Vec3> lamps, float size, const Color& tint)
{
    const auto light = ZuvoMaterials::NewFade(Halo::Picture(), tint);
    Scenery pools;
    for (const Vec3& lamp : lamps)
        pools.Add(PrimitiveMeshes::Get(PrimitiveType::Plane), light,
                  {lamp.x, 0.06f - place.Position().y, lamp.z}, Vec3(size / 10));
    pools.FinishCells(place, "Pools", false);
    return light;
}

void Lamps::AddString(Scenery& scenery, const Vec3& from, const Vec3& to, int bulbs, float sag, uint32_t odd, uint32_t even)
{
    const auto at = [&](float t) { return Lerp(from, to, t) - Up * (sag * std::sin(Pi * t)); };
    const float gaps = static_cast<float>(bulbs + 1);
    for (int i = 0; i <= bulbs; ++i)
    {
        const Vec3 a = at(static_cast<float>(i) / gaps), b = at(static_cast<float>(i + 1) / gaps);
        scenery.Add(MeshOf(Shape::Cube), MaterialOf(0x1F1C24), (a + b) / 2.0f, {0.02f, 0.02f, glm::distance(a, b)}, LookRotation(b - a));
        if (i < bulbs)
            scenery.Add(Piece{Shape::Cube, i % 2 ? even : odd, b - Up * 0.07f, Vec3(0.1f), {45, 0, 45}, Glows});
    }
}

}
