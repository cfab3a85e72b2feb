#pragma once

#include "engine/graphics/Camera.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/logic/TapPick.h"

/// What a tap on the screen meant in the world: offer a `Tap` all that it may have meant. Taps count from the bottom left.
namespace Zuvo::Platform
{

class ThirdPersonCamera;

namespace TapScreen
{

/// The one the player looks through.
Camera* CameraOf(const ThirdPersonCamera* view);
/// The width of a fingertip in pixels, given in millimetres.
float Finger(float mm = 6.0f);
/// NaN for what lies behind the camera, as in PixelsToUpright.
float Pixels(const Camera& camera, const Vec3& world, const Vec2& tap);
/// To the line from feet to head, so that a tap anywhere on a figure counts.
float PixelsToUpright(const Camera& camera, const Vec3& feet, float height, const Vec2& tap);
/// Half a thing's width on the screen in pixels, given in metres; 0 for what lies behind the camera.
float HalfWidth(const Camera& camera, const Vec3& middle, float metres);
/// Something stands in the way. The last `slack` metres don't count: there the thing's own collider may be.
bool Blocked(const Camera& camera, const Vec3& world, LayerMask mask, float slack);
Ray RayThrough(const Camera& camera, const Vec2& tap);

/// Something upright that a tap may have meant. Kind, id and rank are those of `Logic::TapPick`.
struct Candidate
{
    int Kind = 0, Id = 0, Rank = 0;
    Vec3 Feet{0.0f};
    float Height = 0.0f, HalfWidth = 0.0f;    ///< Metres.
    float Finger = TapScreen::Finger();       ///< Pixels by which a tap may miss it.
    float Slack = 0.25f;                      ///< As in `Blocked`.
    LayerMask Walls = ZuvoLayers::SolidMask();

    Vec3 Middle() const { return Feet + Up * (Height / 2.0f); }
};

/// One tap, held against everything that it may have meant.
class Tap
{
public:
    Tap(const Camera& camera, const Vec2& at) : _camera(camera), _at(at) {}

    /// True when nothing better was offered before. `sight` is the point that nothing may hide.
    bool Offer(const Candidate& thing, const Vec3& sight);
    bool Offer(const Candidate& thing) { return Offer(thing, thing.Middle()); }
    /// The same for what is right under the finger.
    bool Touch(int kind, int id, int rank = 0) { return Best.Offer(kind, id, 0.0f, 0.0f, rank); }

    /// What it meant, of all that was offered. What is measured in another way is offered here.
    Logic::TapPick Best;

private:
    const Camera& _camera;
    const Vec2 _at;
};

}

}
