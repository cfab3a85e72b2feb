#pragma once

#include <array>
#include <optional>
#include <string_view>

namespace Zuvo::Games::Quillnap::PetModels
{

/// A pet's face in letters, from the top: B its body's colour, D and L darker and lighter, A its accent, E black, W white, O beak,
/// P pink. All else is background.
struct PortraitArt
{
    static constexpr int Side = 16;

    std::array<std::string_view, Side> Rows;

    static std::optional<PortraitArt> Find(std::string_view name);
};

}
