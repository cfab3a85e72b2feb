#pragma once

#include <cstdlib>
#include <filesystem>
#include <optional>

#include <gtest/gtest.h>

#include "Seen.h"
#include "engine/device/Screen.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/graphics/Light.h"
#include "engine/world/Files.h"
#include "engine/world/World.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Gloamforge::Testing
{

/// Pictures of one size, side by side.
class ContactSheet
{
public:
    explicit ContactSheet(int columns) : _columns(columns) {}

    void Add(Picture picture) { _pictures.push_back(std::move(picture)); }
    Picture Joined() const
    {
        const int width = _pictures.front().Width, height = _pictures.front().Height;
        const int rows = (static_cast<int>(_pictures.size()) + _columns - 1) / _columns;
        Picture sheet(width * _columns, height * rows, {30, 30, 34});
        for (int i = 0; i < static_cast<int>(_pictures.size()); ++i)
            for (int y = 0; y < height; ++y)
                for (int x = 0; x < width; ++x)
                    sheet.At(i % _columns * width + x, (rows - 1 - i / _columns) * height + y) = _pictures[i].At(x, y);
        return sheet;
    }

private:
    int _columns;
    std::vector<Picture> _pictures;
};

/// Figures on a floor, in daylight or at night. ZUVO_PICTURES names the folder their pictures go to.
class Stand : public testing::Test
{
public:
    static void Keep(const std::string& name, const Picture& picture)
    {
        if (const char* folder = std::getenv("ZUVO_PICTURES"))
            WriteFile(std::filesystem::path(folder) / (name + ".png"), EncodePng(picture));
    }

protected:
    Stand()
    {
        _device.emplace(World);
        Object& eye = World.Create("Eye");
        eye.IsMainCamera = true;
        Eye = &eye.Add<Camera>();
        Eye->FieldOfView = 25.0f;
        Object& sun = World.Create("Sun");
        sun.SetRotation(Euler(48.0f, 152.0f, 0.0f));
        Sun = &sun.Add<Light>();
        Sun->Kind = LightKind::Directional;
        Sun->Shadows = LightShadows::Soft;
        Platform::Build::Part(World.Create("Floor"), "Ground", UnitMesh::Cube(), Platform::ZuvoMaterials::Lit(Color::Hex(0x5A7A46), 0.0f),
                              {0, -0.5, 0}, {200, 1, 200});
        SetTime(false);
    }
    ~Stand() override
    {
        Environment::Fog = {};
        Environment::Ambient = {};
    }

    void SetTime(bool night)
    {
        Eye->Background = Color::Hex(night ? 0x0D111C : 0x9AA9B4);
        Environment::Ambient = AmbientSettings(Color::Hex(night ? 0x212A48 : 0x8494A0));
        Sun->Tint = Color::Hex(night ? 0x6F86C0 : 0xFFE2B8);
        Sun->Intensity = night ? 0.42f : 0.55f;
    }

    void LookFrom(const Vec3& from, const Vec3& to) { Eye->Owner().SetPose(from, LookRotation(to - from)); }

    /// What the eye sees now, without a frame.
    Picture Snap(int width, int height)
    {
        const auto target = MakeRenderTexture("Picture", width, height);
        Eye->Target = target;
        Eye->Render();
        Eye->Target = nullptr;
        return target->Read();
    }
    /// The same, of a figure that must be seen in it.
    Picture Portray(Object& figure, int size)
    {
        const Picture picture = Snap(size, size);
        figure.SetActive(false);
        EXPECT_GT(Seen(picture, Snap(size, size)), 0.005) << figure.Name;
        figure.SetActive(true);
        return picture;
    }

    Zuvo::World World;
    Camera* Eye;
    Light* Sun;

private:
    std::optional<GraphicsDevice> _device;
};

}
