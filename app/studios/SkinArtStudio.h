#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "app/Names.h"
#include "base/Task.h"
#include "engine/graphics/Camera.h"

namespace Zuvo::Shell
{

/// Makes the pictures of costumes that players choose by: the same person in each, cut out, with a soft shadow at the feet. A sheet
/// of all of them lies in `review/`.
class SkinArtStudio final : public Component
{
public:
    static constexpr int Size = 256;     ///< Pixels a side.
    static constexpr int Super = 4;      ///< How many times larger it is drawn.

    void Run(const std::filesystem::path& folder);

    /// Where the figure stands in its picture, in words for the log.
    static std::string Coverage(const Picture& picture);

private:
    Task<> Shoot();
    void Stage();
    /// Throws for a costume that nobody has sewn.
    Object& Pose(std::string_view costume);
    Picture Thumbnail() const;
    void WriteSheet(const std::vector<Picture>& pictures) const;

    std::filesystem::path _folder;
    Ref<Camera> _camera;
};

}
