/*
 * Makes posters by staging each in a world of its own and photographing it. Shoot walks through
 * the wanted posters and hands them one at a time to Make, which resets the surroundings, builds
 * the scene under a root object, waits until it is ready, applies the shot's light and fog, and
 * has Snap draw and save it. Make destroys the root on success and failure alike, so posters don't
 * leak into each other. Failures are counted, and they end the run with an exception only after
 * all posters were tried.
 */
#include "app/studios/CardArtStudio.h"

#include "app/StartTools.h"
#include "app/studios/Studio.h"
#include "base/LogOutput.h"
#include "base/Random.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Quality.h"
#include "engine/world/Files.h"
#include "engine/world/Tasks.h"
#include "engine/world/World.h"
#include "platform/core/LaunchArgs.h"

namespace Zuvo::Shell
{

namespace
{

constexpr float GlowAbove = 0.68f;
constexpr double ReadyWithin = 120.0;    ///< Seconds.

// As they come with the program: large enough for a phone's widest picture, and small enough to load at once
constexpr std::string_view ToShip = "-zuvo-card-art-ship";
// The same 16:9 as the full size, so shrinking doesn't distort.
constexpr int ShippedWidth = 960, ShippedHeight = 540, ShippedQuality = 84;

const bool Registered = StartTools::Register("-zuvo-card-art", [](const ToolStart& start)
{ start.Root.Add<CardArtStudio>().Run(start.Folder); });

}

void CardArtStudio::Run(const std::filesystem::path& folder)
{
    _folder = folder;
    Studio::Work(InWorld(), folder, Shoot());
}

Task<> CardArtStudio::Shoot()
{
    Quality::Set("High");
    const Studio::Wanted wanted("-zuvo-card-art-only");
    int failed = 0;
    for (const std::span<const Poster> posters : {GamePosters(), AnomalyPosters()})
        for (const Poster& poster : posters)
            if (wanted.Has(poster.Id))
                failed += co_await Make(poster) ? 0 : 1;
    // The flag beside each group's name is passed to ZonePosters and selects which of the two sets
    // it returns.
    for (const auto& [group, facilities] : {std::pair("zones", true), {"zones-special", false}})
        if (wanted.Names(group))
            for (const Poster& poster : ZonePosters(facilities))
                failed += co_await Make(poster) ? 0 : 1;
    // Only PNG posters are added to the sheet. In a run for shipping it stays empty, and no sheet
    // is written.
    if (const Picture sheet = _sheet.Whole(); !sheet.IsEmpty())
        Studio::SavePng(_folder / "as-players-see-them.png", sheet);
    if (failed > 0)
        throw std::runtime_error(std::to_string(failed) + " posters are missing");
    LogLine(LogLevel::Info, "[zuvo] card art done");
}

Task<bool> CardArtStudio::Make(const Poster& poster)
{
    // Must come before the stage is built: it destroys every light in the world, and staging
    // should draw its random numbers from the fresh seed.
    Reset();
    Object& root = InWorld().Create("Poster-" + std::string(poster.Id));
    Shot shot;
    try
    {
        shot = poster.Stage(root);
    }
    catch (const std::exception& failure)
    {
        LogLine(LogLevel::Error, "[zuvo] poster " + std::string(poster.Id) + " failed: " + failure.what());
        // Staging may have thrown halfway, so what it had already built is removed before the next
        // poster.
        root.DestroyNow();
        co_return false;
    }

    // Worlds look at the main camera to know what matters. Until the picture is taken it draws next to nothing
    Object& eye = root.AddChild("PosterCamera");
    eye.IsMainCamera = true;
    eye.SetPose(shot.Eye, LookRotation(shot.Target - shot.Eye));
    Camera& camera = eye.Add<Camera>();
    camera.FieldOfView = shot.Fov;
    camera.Aspect = static_cast<float>(Width) / Height;
    // Keeps the 16:9 proportions at 16 × 9 pixels. Snap asks for its own size later, so this
    // doesn't limit the poster.
    camera.Target = MakeRenderTexture("Glimpse", 16, 9, 1);
    co_await NextFrame();
    co_await NextFrame();
    // A shot without a Ready condition goes on after the two frames above. With one, it has 120
    // seconds before the poster counts as failed.
    if (shot.Ready && !co_await WaitUntil(shot.Ready, std::chrono::duration<double>(ReadyWithin)))
    {
        LogLine(LogLevel::Error, "[zuvo] poster " + std::string(poster.Id) + " failed: its world is never done");
        root.DestroyNow();
        co_return false;
    }
    co_await NextFrame();
    // From here to the picture nothing waits for a frame, so the world gets no update in which to
    // replace the light and fog set below.
    if (shot.Before)
        shot.Before();
    if (shot.Ambient)
        Environment::Ambient = AmbientSettings(*shot.Ambient);
    // Values that the shot leaves open keep what the world has set.
    Environment::Fog.Tint = shot.FogTint.value_or(Environment::Fog.Tint);
    Environment::Fog.Density = shot.FogDensity.value_or(Environment::Fog.Density);
    Snap(poster.Id, shot, camera);
    root.DestroyNow();
    co_await NextFrame();
    co_return true;
}

/// Clears the last poster away and begins chance anew: whoever stands in a picture looks the same each time it is made.
void CardArtStudio::Reset() const
{
    // A fixed seed gives every poster the same sequence, whichever posters were made before it.
    Random::Shared() = Random(99);
    InWorld().ForEach<Light>([](const Light& light) { light.Owner().Destroy(); });
    Environment::Fog = {};
    Environment::Ambient = AmbientSettings(Color(0.3f, 0.3f, 0.35f));
}

void CardArtStudio::Snap(std::string_view name, const Shot& shot, Camera& camera)
{
    camera.Near = 0.1f;
    camera.Far = 400.0f;
    constexpr int DrawnWidth = 2 * Width, DrawnHeight = 2 * Height;
    Picture picture;
    if (shot.Sky)
    {
        // A pixel that differs between the two drawings lets the background through. Behind uses
        // that to lay the sky under the scene, so all three pictures need the same camera and
        // size.
        const Picture onBlack = Studio::Render(camera, Clear, DrawnWidth, DrawnHeight);
        const Picture onWhite = Studio::Render(camera, White, DrawnWidth, DrawnHeight);
        picture = PosterImage::Behind(onBlack, onWhite, PosterImage::PaintSky(*shot.Sky, camera, DrawnWidth, DrawnHeight));
    }
    else
        picture = Studio::Render(camera, shot.Background, DrawnWidth, DrawnHeight);
    // Glow goes first, so that it picks bright spots by their brightness before the vignette
    // changes it. The sky is already in the picture and can glow too.
    if (shot.Glow > 0.0f)
        PosterImage::Glow(picture, shot.Glow, GlowAbove);
    if (shot.Vignette > 0.0f)
        PosterImage::Vignette(picture, shot.Vignette);

    std::string file(name);
    // The extension is appended to `file` itself, so the log line below names the file as written.
    // The shipped size is made straight from the doubled drawing, 2560 to 960 wide, without a step
    // at 1280 between.
    if (Platform::LaunchArgs::Has(ToShip))
        WriteFile(_folder / (file += ".jpg"), EncodeJpeg(Resized(picture, ShippedWidth, ShippedHeight), ShippedQuality));
    else
    {
        const Picture poster = Studio::Downsample(picture);
        Studio::SavePng(_folder / (file += ".png"), poster);
        _sheet.Add(poster);
    }
    LogLine(LogLevel::Info, "[zuvo] poster " + file);
}

}
