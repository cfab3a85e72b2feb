#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "app/Names.h"
#include "base/Task.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Picture.h"

namespace Zuvo
{
class World;
}

/// What all studios have in common: they work through frames, draw without a window, and end the process.
namespace Zuvo::Shell::Studio
{

/// Does the work, then ends the process: with 0, or with 1 and the reason in the log when something could not be made. Makes the
/// folder first.
void Work(World& world, std::filesystem::path folder, Task<> work);

/// What the camera sees over that background, whatever its scene prefers; over the scene's own when there is none.
Picture Render(Camera& camera, const std::optional<Color>& background, int width, int height);

/// Half the size, each pixel the mean of four, opaque.
Picture Downsample(const Picture& big);

/// Throws when it can't be written, as does everything here that writes.
void SavePng(const std::filesystem::path& file, const Picture& picture);

/// The entries of an option that lists what to make, such as "fox,bee". None: everything.
class Wanted
{
public:
    explicit Wanted(std::string_view option);
    bool Has(std::string_view id) const { return _ids.empty() || Names(id); }
    /// Is it asked for by name?
    bool Names(std::string_view id) const;

private:
    std::vector<std::string> _ids;
};

}
