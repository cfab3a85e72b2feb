#pragma once

#include <span>

#include "platform/core/ThirdPersonCamera.h"

namespace Zuvo::Platform
{

/// For players who are out while others play on: the camera follows one of them, can be turned as ever, and goes on to the next
/// when asked.
class Spectator
{
public:
    bool IsWatching() const { return _isWatching; }
    /// Each frame while the player is out. `others` are those worth watching, in an order that lasts; without any the camera looks at
    /// `place`.
    void Watch(ThirdPersonCamera& camera, std::span<Object* const> others, bool next, Object& place);
    /// Each frame while the player plays: the camera returns to them.
    void Rest(ThirdPersonCamera& camera);

private:
    Ref<Object> _own;    ///< What the camera followed before.
    bool _isWatching = false;
};

}
