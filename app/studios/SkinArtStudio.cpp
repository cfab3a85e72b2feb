#include "app/studios/SkinArtStudio.h"

#include <fmt/format.h>

#include "app/StartTools.h"
#include "app/studios/CutOut.h"
#include "app/studios/Staging.h"
#include "app/studios/Studio.h"
#include "base/LogOutput.h"
#include "base/Random.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/Quality.h"
#include "engine/world/Tasks.h"
#include "engine/world/World.h"
#include "platform/avatar/AvatarFactory.h"

namespace Zuvo::Shell
{

namespace
{

using Platform::AvatarConfig;

const AvatarConfig Wearer{.Skin = 2, .HairColor = 1, .Eyes = "round"};

const bool Registered = StartTools::Register("-zuvo-skin-art", [](const ToolStart& start)
{ start.Root.Add<SkinArtStudio>().Run(start.Folder); });

}

void SkinArtStudio::Run(const std::filesystem::path& folder)
{
    _folder = folder;
    Studio::Work(InWorld(), folder, Shoot());
}

Task<> SkinArtStudio::Shoot()
{
    Quality::Set("High");
    Stage();
    co_await NextFrame();
    const Studio::Wanted wanted("-zuvo-skin-art-only");
    std::vector<Picture> pictures;
    int failed = 0;
    for (const std::string_view costume : Platform::AvatarCatalog::Costume)
    {
        if (!wanted.Has(costume))
            continue;
        const std::string name(costume);
        Object* figure = nullptr;
        try
        {
            figure = &Pose(costume);
        }
        catch (const std::exception& failure)
        {
            LogLine(LogLevel::Error, "[zuvo] skin art " + name + " failed: " + failure.what());
            ++failed;
            continue;
        }
        co_await NextFrame();
        pictures.push_back(Thumbnail());
        Studio::SavePng(_folder / (name + ".png"), pictures.back());
        figure->DestroyNow();
        LogLine(LogLevel::Info, "[zuvo] skin art " + name + ".png: " + Coverage(pictures.back()));
        co_await NextFrame();
    }
    if (!pictures.empty())
        WriteSheet(pictures);
    if (failed > 0)
        throw std::runtime_error(std::to_string(failed) + " costumes are missing");
    LogLine(LogLevel::Info, "[zuvo] skin art done");
}

void SkinArtStudio::Stage()
{
    Environment::Fog.Enabled = false;
    Environment::Ambient = {{0.46f, 0.5f, 0.6f}, {0.34f, 0.33f, 0.38f}, {0.18f, 0.17f, 0.2f}};
    Staging::Sun(Owner(), {1, 0.95f, 0.88f}, 1, {35, 140, 0});
    Staging::Sun(Owner(), {0.72f, 0.82f, 1}, 0.38f, {20, -130, 0});
    Staging::Sun(Owner(), {0.92f, 0.88f, 1}, 0.55f, {28, 20, 0});

    // From the front and a little to the side
    const Vec3 eye = HeadingVector(-28) * 8.0f + Up * 1.6f, target(0, 1.17f, 0);
    Camera& camera = Owner().AddChild("SkinArtCamera").Add<Camera>();
    camera.SetEnabled(false);
    camera.Near = 0.5f;
    camera.Far = 30.0f;
    camera.FieldOfView = 18.0f;
    camera.Aspect = 1.0f;
    camera.Owner().SetPose(eye, LookRotation(target - eye));
    _camera = camera;
}

Object& SkinArtStudio::Pose(std::string_view costume)
{
    if (!Platform::AvatarFactory::Dresses(costume))
        throw std::invalid_argument("the avatar factory has no costume '" + std::string(costume) + "'");
    Random::Shared() = Random(26);
    AvatarConfig look = Wearer;
    look.Costume = costume;
    return *Staging::Figure(Owner(), look, Zero, 0, Staging::Idle).Rig->Owner().Parent();
}

Picture SkinArtStudio::Thumbnail() const
{
    CutOut figure(Studio::Render(*_camera, Clear, Size * Super, Size * Super), Studio::Render(*_camera, White, Size * Super, Size * Super), Super);
    const auto seen = [&](const Vec3& point) { return Vec2(_camera->WorldToViewport(point)) * static_cast<float>(Size); };
    const Vec2 feet = seen(Zero);
    Vec2 reach(4, 2);
    for (const Vec3& rim : {Vec3(0.45f, 0, 0), Vec3(-0.45f, 0, 0), Vec3(0, 0, 0.3f), Vec3(0, 0, -0.3f)})
        reach = glm::max(reach, glm::abs(seen(rim) - feet));
    figure.AddShadow(feet, reach);
    figure.Bleed();
    return figure.Finish();
}

std::string SkinArtStudio::Coverage(const Picture& picture)
{
    int left = picture.Width, right = -1, low = picture.Height, high = -1;
    for (int y = 0; y < picture.Height; ++y)
        for (int x = 0; x < picture.Width; ++x)
            if (picture.At(x, y).A >= 128)
            {
                left = std::min(left, x);
                right = std::max(right, x);
                low = std::min(low, y);
                high = std::max(high, y);
            }
    if (right < 0)
        return "empty";
    return fmt::format("figure {}x{} px from ({}, {}), {} px clear above", right - left + 1, high - low + 1, left, low, picture.Height - 1 - high);
}

void SkinArtStudio::WriteSheet(const std::vector<Picture>& pictures) const
{
    constexpr int Columns = 4;
    const int rows = (static_cast<int>(pictures.size()) + Columns - 1) / Columns;
    const Color ground = Color::Hex(0x2A3148);
    Picture sheet(Columns * Size, rows * Size, ground);
    for (int i = 0; i < static_cast<int>(pictures.size()); ++i)
        for (int y = 0; y < Size; ++y)
            for (int x = 0; x < Size; ++x)
            {
                const Color pixel = pictures[static_cast<size_t>(i)].At(x, y).ToColor();
                sheet.At(i % Columns * Size + x, (rows - 1 - i / Columns) * Size + y) = Lerp(ground, pixel, pixel.A).WithAlpha(1.0f);
            }
    Studio::SavePng(_folder / "review" / "sheet.png", sheet);
    LogLine(LogLevel::Info, "[zuvo] skin art review/sheet.png");
}

}
