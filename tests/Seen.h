#pragma once

#include <algorithm>
#include <cstdlib>

#include "engine/graphics/Picture.h"

namespace Zuvo
{

/// How much of a picture looks different from another of the same view, 0 to 1. With the other taken without something: how much is
/// seen of that. Both are drawn by this machine, so whatever its driver does differently is in both.
inline double Seen(const Picture& picture, const Picture& other)
{
    constexpr int Faint = 3;    // of 255
    size_t seen = 0;
    for (size_t i = 0; i < picture.Pixels.size(); ++i)
    {
        const Color32 a = picture.Pixels[i], b = other.Pixels.at(i);
        seen += std::max({std::abs(a.R - b.R), std::abs(a.G - b.G), std::abs(a.B - b.B)}) > Faint;
    }
    return static_cast<double>(seen) / static_cast<double>(picture.Pixels.size());
}

}
