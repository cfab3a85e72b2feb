#pragma once

#include <optional>

#include "engine/physics/Layers.h"
#include "engine/world/Component.h"
#include "engine/world/Object.h"
#include "platform/core/ShadowOnly.h"

namespace Zuvo::Platform
{

class ZuvoInput;

/// Orbits behind the player's character, and never looks through walls; scenery that still stands between turns see-through. In a
/// shaft it looks from the player's eyes. The app lends the one there is: `App::GameplayCamera`.
class ThirdPersonCamera final : public Component
{
public:
    explicit ThirdPersonCamera(ZuvoInput& input) : _input(input) {}
    /// With a camera, ears and everything, as the main camera.
    static ThirdPersonCamera& Create(World& world, ZuvoInput& input);

    Ref<Object> Target;
    float Distance = 5.5f;            ///< Metres behind the pivot.
    float StepBack = 0.0f;            ///< Metres more, for as long as something large is in front. Change it smoothly.
    float MinDistance = 0.6f;         ///< Closer, and it looks out of the player's head.
    float Clearing = 0.0f;            ///< Metres around the camera in which scenery turns see-through. Only where nothing is hidden on purpose.
    float Height = 1.6f;              ///< Height of the pivot above the target's origin.
    float Shoulder = 0.0f;            ///< Metres the pivot stands to the right.
    float MinPitch = -35.0f;          ///< Degrees; positive looks down.
    float MaxPitch = 70.0f;
    float CollisionRadius = 0.25f;    ///< Less, and walls at the edge of the picture are cut open.
    LayerMask CollisionMask = Layers::All;
    float MouseSensitivity = 1.0f;
    float TouchSensitivity = 1.0f;
    bool InvertY = false;
    bool AutoFollow = false;          ///< On touch, swings behind a player who moves sideways.

    /// Heading in degrees, 0..360: what movement is relative to.
    float Yaw() const { return _yaw; }
    float Pitch() const { return _pitch; }
    /// Faces that way at once, and leaves AutoFollow out for a second. Without a pitch it looks down as far as before.
    void TurnTo(float yaw, std::optional<float> pitch = {});

    /// Mouse motion turns the camera only while it is locked; then the pointer is hidden too, and clicks act in the game.
    void SetCursorLocked(bool locked);
    bool CursorLocked() const { return _cursorLocked; }

    /// From outside an opened wall it sees, and taps, what is behind. How many metres of that way (length 1) are open.
    float OpenAlong(const Vec3& way) const;

    /// Whether it would stand so close, with that shoulder, that the figure is hidden.
    bool HidesFigure(float shoulder) const;
    /// Whether it stands so close right now.
    bool HidesFigure() const { return _figure.Hides(); }

    void LateUpdate() override;
    int LateOrder() const override { return LateOrderCamera; }
    void Destroyed() override;

private:
    /// Scenery between the camera and the figure turns see-through.
    void ClearView(bool atWall, float dt);
    void TakeLook();
    void Follow(float dt);
    void HoldPointer(bool hold) const;
    /// What it turns about: above the target, and as far aside as walls allow.
    Vec3 Pivot(float shoulder) const;
    /// On all four sides.
    bool IsWalledIn(const Vec3& pivot) const;
    /// How far a ball of the collision radius gets.
    float Sweep(const Vec3& from, const Vec3& way, float length, float least) const;

    ZuvoInput& _input;
    float _yaw = 0.0f;
    float _pitch = 18.0f;
    float _currentDistance = Distance;
    float _currentClearing = 0.0f;
    bool _isBeyondWall = false;
    bool _cursorLocked = false;
    double _lastManualLook = -10.0;

    ShadowOnly _figure;
};

}
