#pragma once

#include <functional>
#include <memory>
#include <unordered_map>

#include "base/Color.h"
#include "engine/graphics/Texture.h"
#include "games/quillnap/logic/economy/Rarities.h"

namespace Zuvo::Games::Quillnap
{

using namespace Logic;

/// A colour as art is written: 0xRRGGBB, or a shade of one.
struct Paint
{
    Color32 Texel;

    constexpr Paint(uint32_t rgb)
        : Texel(static_cast<uint8_t>(rgb >> 16), static_cast<uint8_t>(rgb >> 8), static_cast<uint8_t>(rgb))
    {
    }
    constexpr Paint(Color32 texel) : Texel(texel) {}
    constexpr operator Color32() const { return Texel; }
};

struct UvRect
{
    float X = 0.0f, Y = 0.0f, Width = 0.0f, Height = 0.0f;
};

/// All colours of the game's art in one picture: 4 × 4 texels for each colour that a model uses, a tile for each egg's shell, and
/// the painted ground of every map. So whole landscapes draw with one material.
class Palette
{
public:
    static constexpr int AtlasWidth = 256, AtlasHeight = 2048;
    using GroundColour = std::function<Color32(float x, float z)>;

    Palette();

    const std::shared_ptr<Texture>& Atlas() const { return _atlas; }

    // Colours
    static constexpr Color32 Hex(uint32_t rgb) { return Paint(rgb); }
    /// Lighter or darker, by a factor; opaque.
    static Color32 Shade(Paint colour, float factor);
    static Color32 Mix(Paint a, Paint b, float t);
    /// One of three brightnesses, for things that stand about in numbers.
    static Color32 Vary(Paint colour, uint32_t hash, float spread = 0.1f) { return Shade(colour, 1 + spread * (static_cast<int>(hash % 3) - 1)); }
    /// How the outline of a rarity's eggs shines; white up to rare.
    static Color RimColour(Rarity rarity);

    /// Where a colour lies. It is painted when it is first asked for.
    Vec2 Swatch(Paint colour);

    // Ground: each map has a region of its own. Uvs take places in the world.
    static constexpr int GroundColumns = 180, GroundRows = 930;
    static constexpr float GroundTexel = 2.0f, GroundMinX = -180.0f, GroundMinZ = -120.0f;
    static Vec2 GroundUv(float x, float z);
    static Vec2 DimensionGroundUv(float x, float z);
    static Vec2 HollowGroundUv(float x, float z);
    /// The wide land beside the valley, west and east, at 16 m a texel.
    static Vec2 SidesGroundUv(float x, float z);
    void PaintGround(const GroundColour& colourAt) { RepaintGround(colourAt, GroundMinZ, 1740.0f); }
    /// Only what lies between two z.
    void RepaintGround(const GroundColour& colourAt, float zFrom, float zTo);
    void PaintDimensionGround(const GroundColour& dimension, const GroundColour& hollow);
    void PaintSidesGround(const GroundColour& colourAt) { RepaintSidesGround(colourAt, GroundMinZ, 1752.0f); }
    void RepaintSidesGround(const GroundColour& colourAt, float zFrom, float zTo);

    /// The shell of a species' egg: u runs around it, v from bottom to top.
    static constexpr int SkinCapacity = 384;
    static UvRect SkinRect(int species);

private:
    void PaintSkins();

    std::shared_ptr<Texture> _atlas;
    std::unordered_map<uint32_t, Vec2> _swatches;
    Vec2 _firstSwatch{0.0f};
};

}
