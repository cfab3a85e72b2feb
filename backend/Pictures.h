#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Zuvo::Backend
{

struct Picture
{
    std::string Bytes;        ///< JPEG, written anew: nothing but the picture itself is passed on to others.
    std::string Thumbnail;    ///< JPEG, at most 320 on its longest side.
    int Width = 0, Height = 0;
};

/// None for anything but a JPEG of at most 1280 pixels on its longest side.
std::optional<Picture> ReadPicture(std::string_view jpeg);
std::optional<std::string> DecodeBase64(std::string_view text);

}
