#pragma once

#include <vector>

#include "engine/graphics/Picture.h"

namespace Zuvo::Shell
{

/// A figure without what was behind it. Colours are not yet weighted by how much of the pixel they cover.
class CutOut
{
public:
    /// From two drawings of the same scene, over clear black and over white. Each pixel is the mean of `share` × `share` of them.
    CutOut(const Picture& onBlack, const Picture& onWhite, int share);

    /// A soft oval behind the figure. Middle and half-axes in pixels, from the lower left.
    void AddShadow(const Vec2& middle, const Vec2& reach);
    /// Gives clear pixels the colour of their neighbours, so that the picture has no dark rim when it is shown smaller.
    void Bleed();

    Picture Finish() const;

private:
    struct Pixel
    {
        Vec3 Tint{0.0f};
        float Alpha = 0.0f;
    };

    int _width, _height;
    std::vector<Pixel> _pixels;
};

}
