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

/// Draws a world without a display, from a camera of its own. ZUVO_PICTURES names the folder its pictures go to.
class Studio
{
public:
    explicit Studio(World& world) : _world(world)
    {
        Screen::SetSize(1600, 900);
        _device.emplace(world);
        Object& eye = world.Create("Eye");
        eye.IsMainCamera = true;
        world.Keep(eye);
        Eye = &eye.Add<Camera>();
    }
    ~Studio()
    {
        Environment::Fog.Enabled = false;
        Environment::Ambient = {};
    }

    void LookFrom(const Vec3& from, const Vec3& to) { Eye->Owner().SetPose(from, LookRotation(to - from)); }
    static bool PicturesWanted() { return std::getenv("ZUVO_PICTURES") != nullptr; }
    /// Draws a frame, and keeps the picture when somebody wants to see it.
    Picture Shoot(const std::string& name)
    {
        _world.Frame(1.0 / 60);
        Picture picture = GraphicsDevice::ReadScreen();
        Keep(picture, name);
        return picture;
    }
    static void Keep(const Picture& picture, const std::string& name)
    {
        if (const char* folder = std::getenv("ZUVO_PICTURES"))
            WriteFile(std::filesystem::path(folder) / (name + ".png"), EncodePng(picture));
    }

    Camera* Eye;

private:
    World& _world;
    std::optional<GraphicsDevice> _device;
};

struct OwnWorld
{
    Zuvo::World World;
};

/// A world that is there to be drawn.
class Stage : public testing::Test, protected OwnWorld, protected Studio
{
protected:
    Stage() : Studio(World) {}

    Light& AddSun(const Quat& turn, float intensity)
    {
        Object& sun = World.Create("Sun");
        sun.SetRotation(turn);
        Light& light = sun.Add<Light>();
        light.Kind = LightKind::Directional;
        light.Intensity = intensity;
        return light;
    }
};

}
