#pragma once

#include <functional>

#include "engine/world/Component.h"
#include "platform/core/ThirdPersonCamera.h"
#include "platform/core/TurnInput.h"
#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Platform
{

class App;

/// The player at this device.
namespace LocalPlayer
{

/// How a game looks at its player.
struct View
{
    float Distance = 5.5f;         ///< Metres from the camera to the character's head.
    float Height = 1.6f;           ///< Metres from the character's feet to the point that the camera turns around.
    float Shoulder = 0.0f;         ///< Metres that this point stands to the right, so that players see past their own head.
    bool FollowHeading = true;     ///< On touch, the camera swings behind a player who walks sideways.
    float TurnStep = 0.35f;        ///< Share of the whole stick that turns the character towards a target without walking off.
    /// Nobody walks before it says yes: the ground may still be on its way. None: at once.
    std::function<bool()> Ready;
};

struct Hold
{
    Ref<ThirdPersonCamera> Camera;
    std::shared_ptr<TurnInput> Input;    ///< Turns the character where the game wants it; see TurnInput.
};

/// Camera, keys, stick and mouse are the character's from now on. At the first start a line says how.
Hold TakeHold(App& app, PredictedMotor& motor, const View& view = {});

}

/// The hands of the player at this device. A game derives from it and joins it to its player's template; on everybody else's
/// character it rests. `games/parkour/controls/` is the smallest example.
class LocalControls : public Component
{
public:
    void Update() final;

protected:
    /// The character is this player's from now on. Once for each character.
    virtual void Begin(App& app) = 0;
    /// Each frame after `Begin`.
    virtual void Play(App& /*app*/) {}

private:
    bool _isMine = false;
};

}
