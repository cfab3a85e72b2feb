#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "app/Names.h"
#include "base/Math.h"

namespace Zuvo
{
class Texture;
}

namespace Zuvo::Shell
{

/// A picture that came with the program, by its name below resources/; none when there is none. It is read in its own time:
/// until then the texture is clear, with the proportions of `shape`.
std::shared_ptr<Texture> LoadArt(const std::string& name, Int2 shape);

/// The pictures of games, 16:9.
namespace GameArt
{

/// The game's own, or a sign of it on a moonlit hill in its colour until somebody has made one. None for an empty id.
std::shared_ptr<Texture> For(std::string_view gameId, std::string_view accent = {});

}

}
