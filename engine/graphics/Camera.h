#pragma once

#include <memory>

#include "base/Color.h"
#include "base/Event.h"
#include "engine/graphics/Texture.h"
#include "engine/world/Component.h"

namespace Zuvo
{

struct Ray
{
    Vec3 Origin{0.0f};
    Vec3 Direction{0.0f, 0.0f, 1.0f};    ///< Length 1.
};

/// Looks along its object's +z. Each frame it draws the world to the screen or into its target; while it is off it draws only
/// when told to.
class Camera final : public Component
{
public:
    float FieldOfView = 60.0f;    ///< Degrees from the lower to the upper edge.
    float Near = 0.1f;            ///< Metres. Below 0.05 distant surfaces begin to flicker through each other.
    float Far = 400.0f;           ///< Metres along the view. Beyond it nothing is drawn: keep it where the fog has closed.
    Color Background = Black;     ///< The sky. Fog of another colour shows a hard horizon.
    float Aspect = 0.0f;          ///< Width ÷ height; 0 takes it from what is drawn into.
    float Shift = 0.0f;           ///< Moves the picture to the right by this share of its width, without bending it as a turn would.
    std::shared_ptr<RenderTexture> Target;    ///< None: the screen.
    /// A ball that scenery in front of it doesn't hide: centre and radius in metres. Radius 0: none.
    Vec4 Followed{0.0f};
    /// Metres around the camera in which scenery gives way as well, narrowing towards that ball. Nothing lower than a metre below its centre does:
    /// the ground stays.
    float Clearing = 0.0f;

    /// The first live camera whose object is marked as the main one. None while loading and on workers.
    static Camera* Main();

    /// Draws now, into the target: what changed just before shows, what is undone right after does not reach the screen.
    /// Does nothing without a target.
    void Render();

    /// About to draw through that camera, also for `Render`. Handlers may still move, show and hide things for this picture.
    static inline Event<Camera&> Rendering;
    /// Once a frame, after all its cameras have drawn and before the UI.
    static inline Event<> FrameRendered;

    // Where things are on the screen. Valid at any time, for the camera's place as it is now. Pixels and fractions count from
    // the bottom left; z is the depth along the view in metres, negative behind the camera.
    Vec3 WorldToScreen(const Vec3& point) const;
    Vec3 WorldToViewport(const Vec3& point) const;
    Ray ScreenToRay(const Vec2& pixel) const;
    Ray ViewportToRay(const Vec2& fraction) const;

    /// Width ÷ height as it is drawn now.
    float CurrentAspect() const;

    void Created() override;

private:
    Vec2 PixelSize() const;
};

}
