#include <array>

#include <fmt/format.h>

#include "app/StartTools.h"
#include "app/studios/PosterImage.h"
#include "app/studios/Studio.h"
#include "engine/world/Files.h"
#include "engine/world/Object.h"
#include "engine/world/World.h"

/// The pictures of the project's page, out of the posters that come with the program: a small one for each game, and a wide one of
/// several side by side.
namespace Zuvo::Shell
{

namespace
{

constexpr std::string_view Small[] = {"quillnap", "gloamforge", "survival", "scp",      "parkour", "mystery",
                                      "vantorbel", "creative",  "hub",      "townlife"};
constexpr int SmallWidth = 320, SmallHeight = 180;

constexpr std::array<std::string_view, 5> Side = {"quillnap", "gloamforge", "scp173", "parkour", "survival"};
constexpr int WideWidth = 1600, WideHeight = 440, Slant = 70, Seam = 6;    // pixels
constexpr Color32 SeamColor{18, 24, 38, 255};
constexpr int Quality = 84;

Picture Poster(std::string_view id)
{
    const auto file = Resources::Find(fmt::format("Zuvo/GameArt/{}.jpg", id));
    const auto picture = file ? DecodePicture(ReadFile(*file).value_or("")) : std::nullopt;
    if (!picture)
        throw std::runtime_error(fmt::format("There is no poster of {}.", id));
    return *picture;
}

/// Slanted strips, each with the middle of its poster.
Picture Wide()
{
    constexpr int Count = static_cast<int>(Side.size()), Strip = WideWidth / Count, Width = Strip + Slant;
    Picture wide(WideWidth, WideHeight, SeamColor);
    for (int i = 0; i < Count; ++i)
    {
        const Picture poster = Poster(Side[static_cast<size_t>(i)]);
        const float share = static_cast<float>(Width * poster.Height) / static_cast<float>(WideHeight * poster.Width);
        const Picture part = Resized(PosterImage::Middle(poster, share, 1.0f), Width, WideHeight);
        for (int y = 0; y < WideHeight; ++y)
        {
            const int lean = Slant * y / WideHeight;
            const int from = i == 0 ? 0 : lean - Slant / 2 + Seam, to = i == Count - 1 ? Strip : lean - Slant / 2 + Strip;
            for (int x = from; x < to; ++x)
                wide.At(i * Strip + x, y) = part.At(std::clamp(x + Slant / 2, 0, Width - 1), y);
        }
    }
    return wide;
}

Task<> Make(std::filesystem::path folder)
{
    const auto save = [&folder](std::string_view name, const Picture& picture)
    { WriteFile(folder / fmt::format("{}.jpg", name), EncodeJpeg(picture, Quality)); };
    save("zuvo", Wide());
    for (const std::string_view id : Small)
        save(id, Resized(Poster(id), SmallWidth, SmallHeight));
    co_return;
}

const bool Registered = StartTools::Register("-zuvo-page-art", [](const ToolStart& start)
{ Studio::Work(start.Root.InWorld(), start.Folder, Make(start.Folder)); });

}

}
