#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/graphics/Texture.h"
#include "engine/ui/Fonts.h"
#include "engine/ui/VectorPainter.h"

namespace Zuvo
{

/// One texture with everything small that the UI draws: letters, round corners, icons. So a whole screen is mostly a single
/// draw call. It grows as needed; once it is as large as it may be it starts anew, and `Age` tells that old places are void.
class Atlas
{
public:
    /// In texels.
    struct Region
    {
        uint16_t X = 0, Y = 0, Width = 0, Height = 0;
    };
    struct Letter
    {
        Region Where;
        int16_t Left = 0, Top = 0;    ///< From the pen on the baseline to the picture's corner, up positive.
    };
    struct Drawing
    {
        Region Where;
        Int2 Corner{0, 0};            ///< From the element's.
    };

    Atlas();

    const Letter& GetLetter(Fonts::FaceId face, uint32_t glyph, float pixels, uint8_t quarterShift);
    /// The top left corner of a box of that radius, in pixels. With a border only the ring is filled, as wide as given at the
    /// left and at the top; without one the whole corner is.
    const Region& GetCorner(float radius, int borderLeft, int borderTop);
    const Drawing& GetDrawing(const VectorPainter& painter, float pixelsPerUnit);
    /// A region of solid white.
    const Region& White() const { return _white; }

    uint32_t Age() const { return _age; }
    const std::shared_ptr<Texture>& Picture() const { return _texture; }

private:
    struct Key
    {
        uint64_t What, Size;
        bool operator==(const Key&) const = default;
    };
    struct KeyHash
    {
        size_t operator()(const Key& key) const { return (key.What * 0x9E3779B97F4A7C15u) ^ (key.Size * 0xC2B2AE3D27D4EB4Fu); }
    };
    /// Regions stand side by side on shelves.
    struct Shelf
    {
        int Y, Height, Used;
    };

    void Clear();
    Region Reserve(int width, int height);
    template <typename TexelAt>
    Region Store(int width, int height, const TexelAt& texelAt);

    std::shared_ptr<Texture> _texture;
    std::vector<Shelf> _shelves;
    std::unordered_map<Key, Letter, KeyHash> _letters;
    std::unordered_map<Key, Region, KeyHash> _corners;
    std::unordered_map<Key, Drawing, KeyHash> _drawings;
    Region _white;
    uint32_t _age = 0;
};

}
