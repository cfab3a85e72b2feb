#include "platform/core/TapScreen.h"

#include <limits>

#include "engine/device/Screen.h"
#include "engine/physics/Physics.h"
#include "platform/core/ThirdPersonCamera.h"

namespace Zuvo::Platform::TapScreen
{

namespace
{

constexpr float Nearest = 0.05f;    // metres before the camera
constexpr float Nowhere = std::numeric_limits<float>::quiet_NaN();

float OpenAlong(const Camera& camera, const Vec3& way)
{
    const auto* view = camera.Owner().Get<ThirdPersonCamera>();
    return view ? view->OpenAlong(way) : 0.0f;
}

}

Camera* CameraOf(const ThirdPersonCamera* view)
{
    Camera* camera = view ? view->Owner().Get<Camera>() : nullptr;
    return camera ? camera : Camera::Main();
}

float Finger(float mm)
{
    return Logic::TapRule::FingerPixels(Screen::Dpi(), mm);
}

float Pixels(const Camera& camera, const Vec3& world, const Vec2& tap)
{
    const Vec3 at = camera.WorldToScreen(world);
    return at.z <= Nearest ? Nowhere : glm::distance(Vec2(at.x, at.y), tap);
}

float PixelsToUpright(const Camera& camera, const Vec3& feet, float height, const Vec2& tap)
{
    const Vec3 low = camera.WorldToScreen(feet), high = camera.WorldToScreen(feet + Up * height);
    return low.z <= Nearest || high.z <= Nearest ? Nowhere : Logic::TapRule::DistanceToSegment(tap.x, tap.y, low.x, low.y, high.x, high.y);
}

float HalfWidth(const Camera& camera, const Vec3& middle, float metres)
{
    const Vec3 a = camera.WorldToScreen(middle), b = camera.WorldToScreen(middle + camera.Owner().Rotation() * Right * metres);
    return a.z <= Nearest || b.z <= Nearest ? 0.0f : glm::distance(Vec2(a), Vec2(b));
}

bool Blocked(const Camera& camera, const Vec3& world, LayerMask mask, float slack)
{
    const Vec3 eye = camera.Owner().Position(), way = Normalize(world - eye);
    const float open = OpenAlong(camera, way), length = glm::distance(eye, world) - open;
    return length > slack + 0.01f && Physics::In(camera.InWorld()).Ray(eye + way * open, way, length - slack, mask);
}

Ray RayThrough(const Camera& camera, const Vec2& tap)
{
    Ray ray = camera.ScreenToRay(tap);
    ray.Origin += ray.Direction * OpenAlong(camera, ray.Direction);
    return ray;
}

bool Tap::Offer(const Candidate& thing, const Vec3& sight)
{
    const float pixels = PixelsToUpright(_camera, thing.Feet, thing.Height, _at);
    const float radius = HalfWidth(_camera, thing.Middle(), thing.HalfWidth) + thing.Finger;
    return pixels <= radius && !Blocked(_camera, sight, thing.Walls, thing.Slack) &&
           Best.Offer(thing.Kind, thing.Id, pixels, radius, thing.Rank);
}

}
