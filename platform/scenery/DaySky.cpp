#include "platform/scenery/DaySky.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/Environment.h"
#include "engine/world/Object.h"

namespace Zuvo::Platform
{

namespace
{

constexpr Color NightAbove = Color::Hex(0x0B1030), DayAbove = Color::Hex(0x6C93CF);
/// Low over the trees, where those who arrive look.
const Vec3 MoonWay = HeadingVector(-17) + Up * 0.14f;

}

void DaySky::Created()
{
    Sky& sky = Owner().Add<Sky>();
    _dome = sky.AddDome(NightAbove);
    _stars = sky.AddStars(520, 11, White);
    _moon = sky.AddMoon(MoonWay, 0.5f, White, White);
    _clouds = sky.AddClouds(21, White);
    SetDarkness(1.0f);
    _rendering = Camera::Rendering.Subscribe([this](Camera& camera)
    {
        if (IsLive())
            camera.Background = Environment::Fog.Tint;
    });
}

void DaySky::SetDarkness(float dark)
{
    _dome->BaseColor = Lerp(DayAbove, NightAbove, dark);
    _stars->BaseColor = Color(0.92f, 0.93f, 1.0f, 0.9f * dark);
    _moon.Disc->BaseColor = Color::Hex(0xF6ECC9, dark);
    _moon.Shine->BaseColor = Color::Hex(0xB9C6F2, 0.34f * dark);
    _clouds->BaseColor = Lerp(Color(1.0f, 0.99f, 0.97f, 0.85f), Color(0.3f, 0.34f, 0.56f, 0.12f), dark);
}

}
