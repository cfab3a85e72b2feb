#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Color.h"

namespace Zuvo
{

/// Pixels in memory. Row 0 is the bottom one, each from left to right; files store them the other way up and are turned
/// here, so nobody else has to.
struct Picture
{
    int Width = 0;
    int Height = 0;
    std::vector<Color32> Pixels;

    Picture() = default;
    Picture(int width, int height, Color32 fill = {0, 0, 0, 0})
        : Width(width), Height(height), Pixels(static_cast<size_t>(width) * static_cast<size_t>(height), fill)
    {
    }

    bool IsEmpty() const { return Pixels.empty(); }
    Color32& At(int x, int y) { return Pixels[static_cast<size_t>(y) * Width + x]; }
    const Color32& At(int x, int y) const { return Pixels[static_cast<size_t>(y) * Width + x]; }
};

/// A PNG or JPEG file's picture, told apart by its first bytes. None for anything broken or above 8192 on a side.
std::optional<Picture> DecodePicture(std::string_view bytes);
std::string EncodePng(const Picture& picture);
/// Quality 0 to 100; 88 can't be told from the original on a phone. Alpha is dropped.
std::string EncodeJpeg(const Picture& picture, int quality);

/// The same picture at another size, each new pixel the mean of what it covers.
Picture Resized(const Picture& picture, int width, int height);

}
