#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "app/Names.h"
#include "app/studios/Poster.h"
#include "app/studios/PosterSheet.h"
#include "base/Task.h"
#include "engine/graphics/Camera.h"

namespace Zuvo::Shell
{

/// Makes the pictures on the games' cards: stages a scene for each in its game's own world, and photographs it. Posters are named
/// after their game.
class CardArtStudio final : public Component
{
public:
    static constexpr int Width = 1280, Height = 720;

    void Run(const std::filesystem::path& folder);

private:
    Task<> Shoot();
    /// False, with a line in the log, when it can't be staged.
    Task<bool> Make(const Poster& poster);
    void Reset() const;
    void Snap(std::string_view name, const Shot& shot, Camera& camera);

    std::filesystem::path _folder;
    PosterSheet _sheet;
};

}
