#pragma once

#include <cstdlib>
#include <filesystem>
#include <optional>

#include <gtest/gtest.h>

#include "engine/device/Screen.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/FrameCounters.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/graphics/Quality.h"
#include "engine/world/Files.h"
#include "engine/world/World.h"
#include "games/scp/logic/gen/SiteGen.h"
#include "games/scp/views/LightPool.h"
#include "games/scp/views/SiteView.h"

namespace Zuvo::Games::Scp::Testing
{

/// ZUVO_PICTURES names the folder that pictures go to.
inline void Keep(const std::string& name, const Picture& picture)
{
    if (const char* folder = std::getenv("ZUVO_PICTURES"))
        WriteFile(std::filesystem::path(folder) / (name + ".png"), EncodePng(picture));
}

/// Somebody with a flashlight looks at a stage's site, on a device without a display.
class Walk
{
public:
    enum class Screen
    {
        Phone,
        Desktop
    };
    enum class Power
    {
        On,
        Blackout
    };

    explicit Walk(std::string_view game, int stage, Screen screen = Screen::Desktop)
        : Map(SiteGen::Build(SiteSpec::For(*ScpGames::Find(game), stage))), _screen(screen)
    {
        const bool phone = screen == Screen::Phone;
        phone ? Zuvo::Screen::SetSize(1200, 540) : Zuvo::Screen::SetSize(1280, 720);
        Quality::Set(phone ? "Low" : "Medium");
        _device.emplace(Here);
        Object& eye = Here.Create("Eye");
        eye.IsMainCamera = true;
        Eye = &eye.Add<Camera>();
        _flashlight.emplace(eye, Map.Stairwell() ? Map.Spec.BeamRange + 1.0f : 16.0f);
        _flashlight->Place().SetLocalPosition({0.0f, -0.3f, 0.7f});
        Site->Build(Map, false);
        Set(Power::On, false);
    }
    ~Walk()
    {
        Environment::Ambient = {};
        Environment::Fog = {};
        Quality::Set("Medium");
    }

    void Set(Power power, bool flashlight)
    {
        SiteClockReading now;
        now.Blackout = power == Power::Blackout;
        now.Light = now.Blackout ? Map.Spec.NightLight : Map.Spec.Power;
        Site->SetClock(now, false);
        _flashlight->SetIntensity(flashlight ? 3.2f : 0.0f);
    }

    void LookFrom(const Vec3& from, const Vec3& to) const { Eye->Owner().SetPose(from, LookRotation(to - from)); }
    /// Along the longest free way.
    void StandAt(const Vec3& feet) const
    {
        float best = 0.0f, heading = 0.0f;
        for (float way = 0.0f; way < 360.0f; way += 15.0f)
        {
            float free = 0.0f;
            while (free < 30.0f && Map.ClearLine(feet, feet + HeadingVector(way) * free, [](int) { return false; }))
                free += 0.5f;
            if (free > best)
                std::tie(best, heading) = std::pair(free, way);
        }
        Eye->Owner().SetPose(Vec3(feet.x, Map.HeightAt(feet) + 1.75f, feet.z),
                             Euler(Map.Stairwell() ? 20.0f : 6.0f, heading, 0.0f));
    }
    /// In front of something, wherever there is room.
    void StandBefore(const Vec3& thing, float height, float away) const
    {
        for (float way = 0.0f; way < 360.0f; way += 15.0f)
            if (const Vec3 from = Vec3(thing.x, 0.0f, thing.z) + HeadingVector(way) * away;
                Map.OnFloor(from) && Map.ClearLine(from, thing, [](int) { return false; }))
                return LookFrom(from + Up * 1.6f, {thing.x, height, thing.z});
    }

    Picture Shoot(const std::string& name)
    {
        Here.Frame(0.5);    // enough for lights to find their places
        const Picture picture = GraphicsDevice::ReadScreen();
        Keep(name + (_screen == Screen::Phone ? "-phone" : ""), picture);
        return picture;
    }

    /// How many of a picture's pixels are brighter than that, 0..1.
    static double Brighter(const Picture& picture, int than)
    {
        const auto bright = [than](const Color32& p) { return std::max({p.R, p.G, p.B}) > than; };
        return static_cast<double>(std::ranges::count_if(picture.Pixels, bright)) / static_cast<double>(picture.Pixels.size());
    }

    SiteMap Map;
    World Here;
    Camera* Eye = nullptr;
    SiteView* Site = &Here.Create("Site").Add<SiteView>();

private:
    Screen _screen;
    std::optional<GraphicsDevice> _device;
    std::optional<Flashlight> _flashlight;
};

}
