#pragma once

#include "engine/graphics/Camera.h"
#include "engine/physics/Layers.h"

/// What a tap on the screen may have meant in the world: how far it was from things, in pixels. Offer the answers to a
/// `Logic::TapPick`. Taps count from the bottom left.
namespace Zuvo::Platform
{

class ThirdPersonCamera;

namespace TapScreen
{

/// The one the player looks through.
Camera* CameraOf(const ThirdPersonCamera* view);
/// The width of a fingertip in pixels, given in millimetres.
float Finger(float mm);
/// NaN for what lies behind the camera, as in PixelsToUpright.
float Pixels(const Camera& camera, const Vec3& world, const Vec2& tap);
/// To the line from feet to head, so that a tap anywhere on a figure counts.
float PixelsToUpright(const Camera& camera, const Vec3& feet, float height, const Vec2& tap);
/// Half a thing's width on the screen in pixels, given in metres; 0 for what lies behind the camera.
float HalfWidth(const Camera& camera, const Vec3& middle, float metres);
/// Something stands in the way. The last `slack` metres don't count: there the thing's own collider may be.
bool Blocked(const Camera& camera, const Vec3& world, LayerMask mask, float slack);
Ray RayThrough(const Camera& camera, const Vec2& tap);

}

}
