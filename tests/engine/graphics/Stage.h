#pragma once

#include <gtest/gtest.h>

#include <GLES3/gl3.h>

#include "engine/graphics/Camera.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Particles.h"
#include "engine/graphics/Quality.h"
#include "engine/graphics/Renderer.h"
#include "engine/world/World.h"

namespace Zuvo
{

/// An empty world with a camera at the origin that draws into a texture of its own, in plain white light without fog.
class Stage : public testing::Test
{
protected:
    Stage() : _device(_world)
    {
        Environment::Fog = {};
        Environment::Ambient = AmbientSettings(White);
        Quality::Set("Medium");
        Eye.Target = MakeRenderTexture("Stage", 64, 64, 1);
    }

    void TearDown() override { EXPECT_EQ(glGetError(), 0u) << "a GLES call that the driver refused"; }

    static std::shared_ptr<Material> Paint(const Color& color, Shader look = Shader::Unlit) { return MakeMaterial("Paint", look, color); }

    MeshRenderer& Show(const std::shared_ptr<Mesh>& mesh, std::shared_ptr<Material> material, const Vec3& at, const Vec3& scale = One,
                       const Quat& rotation = NoRotation)
    {
        Object& object = _world.Create(mesh->Name);
        object.SetLocalPose(at, rotation);
        object.SetLocalScale(scale);
        return object.Add<MeshRenderer>(mesh, std::move(material));
    }

    Light& Shine(LightKind kind, const Vec3& at, const Quat& rotation = NoRotation)
    {
        Object& object = _world.Create("Light");
        object.SetLocalPose(at, rotation);
        Light& light = object.Add<Light>();
        light.Kind = kind;
        return light;
    }

    /// The camera's picture now.
    Picture Look()
    {
        Eye.Render();
        return Eye.Target->Read();
    }
    /// Its pixel at a fraction of width and height, from the bottom left.
    Color32 LookAt(float x = 0.5f, float y = 0.5f)
    {
        const Picture picture = Look();
        return picture.At(static_cast<int>(x * static_cast<float>(picture.Width)), static_cast<int>(y * static_cast<float>(picture.Height)));
    }

    World _world;
    GraphicsDevice _device;
    Camera& Eye = _world.Create("Eye").Add<Camera>();
};

}
