#include "app/studios/Studio.h"

#include <algorithm>

#include "base/LogOutput.h"
#include "base/Text.h"
#include "engine/world/Files.h"
#include "engine/world/Tasks.h"
#include "engine/world/World.h"
#include "platform/core/LaunchArgs.h"

namespace Zuvo::Shell::Studio
{

namespace
{

Task<> WorkToTheEnd(World& world, std::filesystem::path folder, Task<> work)
{
    int code = 0;
    try
    {
        std::filesystem::create_directories(folder);
        co_await std::move(work);
    }
    catch (const std::exception& failure)
    {
        LogLine(LogLevel::Error, std::string("[zuvo] studio failed: ") + failure.what());
        code = 1;
    }
    world.Quit(code);
}

}

void Work(World& world, std::filesystem::path folder, Task<> work)
{
    Start(WorkToTheEnd(world, std::move(folder), std::move(work)));
}

Picture Render(Camera& camera, const std::optional<Color>& background, int width, int height)
{
    // Worlds give the main camera the colour of their fog: this comes after them.
    const Subscription last = Camera::Rendering.Subscribe([&](Camera& drawing)
    {
        if (&drawing == &camera)
            drawing.Background = background.value_or(drawing.Background);
    });
    const auto target = MakeRenderTexture("Studio", width, height);
    const auto before = std::exchange(camera.Target, target);
    camera.Render();
    camera.Target = before;
    return target->Read();
}

Picture Downsample(const Picture& big)
{
    Picture small(big.Width / 2, big.Height / 2);
    for (int y = 0; y < small.Height; ++y)
        for (int x = 0; x < small.Width; ++x)
        {
            const Color32 &a = big.At(2 * x, 2 * y), &b = big.At(2 * x + 1, 2 * y), &c = big.At(2 * x, 2 * y + 1), &d = big.At(2 * x + 1, 2 * y + 1);
            const auto mean = [](int sum) { return static_cast<uint8_t>(sum / 4); };
            small.At(x, y) = {mean(a.R + b.R + c.R + d.R), mean(a.G + b.G + c.G + d.G), mean(a.B + b.B + c.B + d.B)};
        }
    return small;
}

void SavePng(const std::filesystem::path& file, const Picture& picture)
{
    WriteFile(file, EncodePng(picture));
}

Wanted::Wanted(std::string_view option)
{
    const std::string list = Platform::LaunchArgs::Get(option);
    for (size_t from = 0; !list.empty() && from <= list.size();)
    {
        const size_t to = std::min(list.find(',', from), list.size());
        _ids.push_back(list.substr(from, to - from));
        from = to + 1;
    }
}

bool Wanted::Names(std::string_view id) const
{
    return std::ranges::find(_ids, id) != _ids.end();
}

}
