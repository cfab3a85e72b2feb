#pragma once

#include <memory>
#include <string>

#include "base/Color.h"
#include "engine/graphics/Texture.h"

namespace Zuvo
{

enum class Shader : uint8_t
{
    Lit,      ///< Takes light and shadow. Opaque.
    Unlit,    ///< Its plain colour, which reads as glowing at night. Opaque, casts no shadow.
    Fade      ///< Plain colour over what lies behind, by its alpha. Casts no shadow.
};

enum class HiddenFaces : uint8_t
{
    None = 0,
    Front = 1,    ///< Inside out: a slightly larger copy of a thing becomes its outline.
    Back = 2
};

/// Draw order. Below opaque things lies the sky: farthest first, never hiding anything.
inline constexpr int QueueSky = 1000;
inline constexpr int QueueOpaque = 2000;
inline constexpr int QueueFade = 3000;

/// How a surface looks: plain data, so a copy is a material of its own. Shared ones (by colour) are never changed: colour a
/// single renderer through `Renderer::SetColor`.
struct Material
{
    std::string Name;
    Shader Look = Shader::Lit;
    Color BaseColor = White;          ///< Multiplied with the picture.
    std::shared_ptr<Texture> Map;     ///< None: white.
    Vec2 MapOffset{0.0f};             ///< Added to the uv: moving it scrolls belts and curtains. Keep it in 0..1.
    Vec2 MapScale{1.0f};
    float Smoothness = 0.5f;          ///< 0 is chalk, 0.9 a wet stone: a smaller and brighter highlight. Lit only.
    HiddenFaces Hidden = HiddenFaces::Back;
    int Queue = 0;                    ///< 0: by shader, QueueOpaque or QueueFade.

    int DrawQueue() const { return Queue != 0 ? Queue : Look == Shader::Fade ? QueueFade : QueueOpaque; }
};

inline std::shared_ptr<Material> MakeMaterial(std::string name, Shader look, const Color& color = White,
                                              std::shared_ptr<Texture> map = nullptr)
{
    auto material = std::make_shared<Material>();
    material->Name = std::move(name);
    material->Look = look;
    material->BaseColor = color;
    material->Map = std::move(map);
    return material;
}

}
