#pragma once

#include <array>
#include <memory>

#include "engine/graphics/Texture.h"

namespace Zuvo::Platform
{

class PixelSkin;

/// A rectangle of a skin to paint on: one face of a box. Positions are texels from its upper left corner as seen from outside,
/// y down; whatever falls outside the face is cut off. Alpha doesn't count.
struct SkinFace
{
    PixelSkin* Skin = nullptr;
    int X = 0;    ///< The upper left corner's place on the skin, whose y counts from the top.
    int Y = 0;
    int W = 0;
    int H = 0;

    void Texel(int x, int y, Color32 color) const { Texels(x, y, 1, 1, color); }
    void Texels(int x, int y, int w, int h, Color32 color) const;
    /// In skin units, each number rounded to whole texels by itself.
    void Rect(float x, float y, float w, float h, Color32 color) const;
    void Fill(Color32 color) const { Texels(0, 0, W, H, color); }
    /// Darker toward the lower edge, with a grain that belongs to the place on the skin.
    void Shade(float bottom = 0.08f, float noise = 0.035f, int seed = 1) const;
};

/// The six faces of a box on the skin.
struct BoxUv
{
    SkinFace Front, Back, Left, Right, Top, Bottom;

    std::array<SkinFace, 4> Around() const { return {Front, Back, Left, Right}; }
    void Fill(Color32 color) const;
    /// The top gets half the darkening.
    void Shade(float bottom = 0.08f, float noise = 0.035f, int seed = 1) const;
};

/// The picture a figure wears: every box has a place of its own on it, painted texel by texel. Two texels make a skin unit.
class PixelSkin
{
public:
    static constexpr int Size = 256;
    static constexpr int Px = 2;
    static constexpr int Gutter = 2;    ///< Free texels between rectangles.

    PixelSkin() : _picture(Size, Size, Background) {}
    PixelSkin(const PixelSkin&) = delete;
    PixelSkin& operator=(const PixelSkin&) = delete;

    /// The next free rectangle. Throws std::runtime_error once the skin is full.
    SkinFace Alloc(int w, int h);
    /// Faces for a box of that size in units, unfolded so that neighbours on the figure are neighbours here.
    BoxUv Box(float width, float height, float depth);
    /// For a box of one flat colour: all faces are the same 2 × 2 texels.
    BoxUv Solid();

    /// Row 0 is the skin's upper edge.
    Color32& At(int x, int y) { return _picture.At(x, Size - 1 - y); }

    /// The picture leaves with the texture: the skin is finished.
    std::shared_ptr<Texture> ToTexture();

    /// −1 to 1, always the same for a place and seed.
    static float Hash(int x, int y, int seed);

private:
    static constexpr Color32 Background{0x28, 0x24, 0x2C};

    Picture _picture;
    // Rectangles stand side by side on shelves, filled from the top.
    int _shelfX = 0;
    int _shelfY = 0;
    int _shelfH = 0;
};

}
