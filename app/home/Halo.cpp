#include "app/home/Halo.h"

#include "app/Names.h"
#include "engine/graphics/Particles.h"
#include "engine/world/Object.h"
#include "platform/core/ZuvoMaterials.h"

namespace Zuvo::App
{

namespace
{

const std::shared_ptr<Texture>& Shine()
{
    static const std::shared_ptr<Texture> texture = []
    {
        constexpr int side = 64;
        Picture picture(side, side);
        for (int y = 0; y < side; ++y)
            for (int x = 0; x < side; ++x)
            {
                const Vec2 at = (Vec2(x, y) + 0.5f) / (side * 0.5f) - 1.0f;
                const float left = Clamp01(1.0f - glm::length(at));
                picture.At(x, y) = Color32(White.WithAlpha(left * left));
            }
        return MakeTexture("Shine", std::move(picture), {.Wrap = TextureWrap::Clamp});
    }();
    return texture;
}

}

Object& AddHalo(Object& place, const Vec3& position, float size, const Color& color)
{
    Object& halo = place.AddChild("Halo");
    halo.SetLocalPosition(position);
    // A single particle that never ends: particles face the camera by themselves.
    ParticleSystem& shine = halo.Add<ParticleSystem>(ParticleSettings{
        .Max = 1, .Burst = 1, .Loop = false, .Shape = ParticleShape::Point, .Lifetime = 1e9f, .Size = size});
    shine.Materials = {ZuvoMaterials::NewFade(Shine(), color)};
    return halo;
}

}
