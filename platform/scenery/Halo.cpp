#include "platform/scenery/Halo.h"

#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Platform
{

const std::shared_ptr<Texture>& Halo::Picture()
{
    static const std::shared_ptr<Texture> texture = []
    {
        constexpr int Side = 64;
        Zuvo::Picture picture(Side, Side);
        for (int y = 0; y < Side; ++y)
            for (int x = 0; x < Side; ++x)
            {
                const Vec2 at = (Vec2(x, y) + 0.5f) / (Side * 0.5f) - 1.0f;
                const float left = Clamp01(1.0f - glm::length(at));
                picture.At(x, y) = Color32(White.WithAlpha(left * left));
            }
        return MakeTexture("Halo", std::move(picture), {.Wrap = TextureWrap::Clamp});
    }();
    return texture;
}

ParticleSystem& Halo::Add(Object& place, std::span<const Vec3> spots, float size, const Color& color)
{
    // Particles that never end: they face the camera by themselves.
    ParticleSystem& shine = place.AddChild("Halo").Add<ParticleSystem>(
        ParticleSettings{.Max = static_cast<int>(spots.size()), .Loop = false, .Shape = ParticleShape::Point, .Lifetime = 1e9f, .Size = size});
    shine.Materials = {ZuvoMaterials::NewFade(Picture(), color)};
    for (const Vec3& spot : spots)
        shine.Emit(TransformPoint(place.LocalToWorld(), spot), 1);
    return shine;
}

}
