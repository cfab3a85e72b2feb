/*
 * Gives tests a world with a main camera, a directional sun and a graphics device whose screen can
 * be read back as a picture. A test calls Use to put an island into it, aims with LookFrom and
 * calls Shoot, which runs one frame and returns what was drawn. Pictures are also written as files
 * if the environment names a folder.
 */
#pragma once

#include <cstdlib>
#include <filesystem>

#include <gtest/gtest.h>

#include "engine/device/Screen.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/graphics/Light.h"
#include "engine/world/Files.h"
#include "engine/world/World.h"
#include "games/gloamforge/blocks/IslandBlocks.h"
#include "games/gloamforge/blocks/IslandDrawing.h"
#include "games/gloamforge/logic/generation/WorldGen.h"

namespace Zuvo::Games::Gloamforge::Testing
{

/// A phone that looks at an island, without a display. ZUVO_PICTURES names the folder its pictures go to.
class IslandScene : public testing::Test
{
protected:
    IslandScene()
    {
        Screen::SetSize(1600, 720);
        _device.emplace(World);
        Object& eye = World.Create("Eye");
        eye.IsMainCamera = true;
        Eye = &eye.Add<Camera>();
        Eye->FieldOfView = 60.0f;
        Object& sun = World.Create("Sun");
        sun.SetRotation(Euler(50.0f, -35.0f, 0.0f));
        Sun = &sun.Add<Light>();
        Sun->Kind = LightKind::Directional;
        Sun->Shadows = LightShadows::Soft;
    }
    ~IslandScene() override
    {
        // Fog and ambient light are shared by the whole program, so they are put back here, or
        // they would tint the next test's pictures.
        Environment::Fog = {};
        Environment::Ambient = {};
    }

    IslandBlocks& Use(Logic::StageWorld gen, const Logic::StageSpec& spec)
    {
        // One island at a time: the old one goes at once, and references that earlier calls
        // returned end with it.
        if (_island)
            _island->DestroyNow();
        _island = &World.Create("Island");
        IslandBlocks& blocks = _island->Add<IslandBlocks>();
        blocks.UseWorld(std::make_shared<Logic::StageWorld>(std::move(gen)), spec);
        return blocks;
    }

    void LookFrom(const Vec3& from, const Vec3& to) { Eye->Owner().SetPose(from, LookRotation(to - from)); }

    Picture Shoot(const std::string& name)
    {
        // Taking a picture also moves the world on by a sixtieth of a second, so two shots in a
        // row are two frames.
        World.Frame(1.0 / 60.0);
        const Picture picture = GraphicsDevice::ReadScreen();
        Keep(name, picture);
        return picture;
    }
    static void Keep(const std::string& name, const Picture& picture)
    {
        if (const char* folder = std::getenv("ZUVO_PICTURES"))
            WriteFile(std::filesystem::path(folder) / (name + ".png"), EncodePng(picture));
    }

    // Declared before the device that is built on it, so it is destroyed after it. Eye and Sun
    // point to components in this world.
    Zuvo::World World;
    Camera* Eye;
    Light* Sun;

private:
    std::optional<GraphicsDevice> _device;
    Object* _island = nullptr;
};

}
