#include "engine/graphics/Camera.h"

#include "engine/device/Screen.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/graphics/Painter.h"
#include "engine/graphics/RenderScene.h"
#include "engine/world/Object.h"
#include "engine/world/World.h"

namespace Zuvo
{

void Camera::Created()
{
    auto& cameras = RenderScene::Of(InWorld()).Cameras;
    std::erase_if(cameras, [](const Ref<Camera>& camera) { return !camera; });
    cameras.push_back(*this);
}

Camera* Camera::Main()
{
    for (const Ref<Camera>& camera : RenderScene::Of(World::Current()).Cameras)
        if (camera && camera->IsLive() && camera->Owner().IsMainCamera)
            return camera.Get();
    return nullptr;
}

void Camera::Render()
{
    if (Painter* painter = GraphicsDevice::CurrentPainter(); painter && Target)
        painter->Paint(*this, *Target);
}

Vec2 Camera::PixelSize() const
{
    return Target ? Vec2(Target->Width(), Target->Height()) : Vec2(Screen::Width(), Screen::Height());
}

float Camera::CurrentAspect() const
{
    const Vec2 size = PixelSize();
    return Aspect > 0.0f ? Aspect : size.x / std::max(size.y, 1.0f);
}

Vec3 Camera::WorldToViewport(const Vec3& point) const
{
    const Vec3 seen = glm::inverse(Owner().Rotation()) * (point - Owner().Position());
    const float height = std::tan(FieldOfView * 0.5f * DegToRad) * std::max(std::abs(seen.z), 1e-6f);
    return {seen.x / (height * CurrentAspect()) * 0.5f + 0.5f + Shift, seen.y / height * 0.5f + 0.5f, seen.z};
}

Vec3 Camera::WorldToScreen(const Vec3& point) const
{
    return WorldToViewport(point) * Vec3(PixelSize(), 1.0f);
}

Ray Camera::ViewportToRay(const Vec2& fraction) const
{
    const float height = std::tan(FieldOfView * 0.5f * DegToRad);
    const Vec3 way{((fraction.x - Shift) * 2.0f - 1.0f) * height * CurrentAspect(), (fraction.y * 2.0f - 1.0f) * height, 1.0f};
    return {Owner().Position(), Owner().Rotation() * glm::normalize(way)};
}

Ray Camera::ScreenToRay(const Vec2& pixel) const
{
    return ViewportToRay(pixel / PixelSize());
}

}
