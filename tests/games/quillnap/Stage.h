#pragma once

#include <cstdlib>
#include <filesystem>

#include <gtest/gtest.h>

#include "engine/graphics/Camera.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/graphics/Light.h"
#include "engine/device/Screen.h"
#include "engine/world/Files.h"
#include "engine/world/World.h"

namespace Zuvo::Games::Quillnap::Testing
{

/// A world that is drawn without a display, and a camera to look at it. ZUVO_PICTURES names the folder its pictures go to.
class Stage : public testing::Test
{
protected:
    Stage()
    {
        Screen::SetSize(1600, 900);
        _device.emplace(World);
        Object& eye = World.Create("Eye");
        eye.IsMainCamera = true;
        Eye = &eye.Add<Camera>();
    }
    ~Stage() override
    {
        Environment::Fog.Enabled = false;
        Environment::Ambient = {};
    }

    void LookFrom(const Vec3& from, const Vec3& to) { Eye->Owner().SetPose(from, LookRotation(to - from)); }
    Light& AddSun(const Quat& turn, float intensity)
    {
        Object& sun = World.Create("Sun");
        sun.SetRotation(turn);
        Light& light = sun.Add<Light>();
        light.Kind = LightKind::Directional;
        light.Intensity = intensity;
        return light;
    }
    static bool PicturesWanted() { return std::getenv("ZUVO_PICTURES") != nullptr; }
    /// Draws a frame, and keeps the picture when somebody wants to see it.
    Picture Shoot(const std::string& name)
    {
        World.Frame(1.0 / 60);
        Picture picture = GraphicsDevice::ReadScreen();
        Keep(picture, name);
        return picture;
    }
    static void Keep(const Picture& picture, const std::string& name)
    {
        if (const char* folder = std::getenv("ZUVO_PICTURES"))
            WriteFile(std::filesystem::path(folder) / (name + ".png"), EncodePng(picture));
    }

    Zuvo::World World;
    Camera* Eye;

private:
    std::optional<GraphicsDevice> _device;
};

}
