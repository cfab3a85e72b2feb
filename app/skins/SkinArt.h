#pragma once

#include <memory>
#include <string_view>

#include "app/Names.h"
#include "base/Color.h"

namespace Zuvo
{
class Texture;
}

/// How costumes are told apart in lists: by picture, or by two colours.
namespace Zuvo::Shell::SkinArt
{

struct Colors
{
    Color Ground;
    Color Ink;
};
Colors Swatch(std::string_view costume);
/// Letters that can be read on such a ground.
Color InkOn(const Color& ground);

/// The picture of its card; none when there is no such picture.
std::shared_ptr<Texture> For(std::string_view costume);

}
