#include "platform/scenery/ZuvoMaterials.h"

#include <unordered_map>

#include <fmt/format.h>

namespace Zuvo::Platform
{

namespace
{

/// One for each colour that a screen of 8 bits can tell apart, and each thousandth of smoothness.
const std::shared_ptr<Material>& Shared(Shader look, const char* kind, const Color& color, float smoothness)
{
    static std::unordered_map<uint64_t, std::shared_ptr<Material>> materials;
    const Color32 texel(color);
    const uint64_t key = uint64_t(look) << 48 | uint64_t(smoothness * 1000.0f) << 32 | texel.Packed();
    std::shared_ptr<Material>& material = materials[key];
    if (!material)
    {
        material = MakeMaterial(fmt::format("{} {:02X}{:02X}{:02X}", kind, texel.R, texel.G, texel.B), look, color);
        material->Smoothness = smoothness;
    }
    return material;
}

}

const std::shared_ptr<Material>& ZuvoMaterials::Lit(const Color& color, float smoothness)
{
    return Shared(Shader::Lit, "Lit", color, Clamp01(smoothness));
}

const std::shared_ptr<Material>& ZuvoMaterials::Glow(const Color& color)
{
    return Shared(Shader::Unlit, "Glow", color, 0.0f);
}

std::shared_ptr<Material> ZuvoMaterials::NewLitTextured(std::shared_ptr<Texture> texture, float smoothness)
{
    auto material = MakeMaterial("Lit textured", Shader::Lit, White, std::move(texture));
    material->Smoothness = smoothness;
    return material;
}

std::shared_ptr<Material> ZuvoMaterials::NewUnlitTextured(std::shared_ptr<Texture> texture)
{
    return MakeMaterial("Unlit textured", Shader::Unlit, White, std::move(texture));
}

std::shared_ptr<Material> ZuvoMaterials::NewFade(std::shared_ptr<Texture> texture, const Color& color)
{
    return MakeMaterial("Fade", Shader::Fade, color, std::move(texture));
}

}
