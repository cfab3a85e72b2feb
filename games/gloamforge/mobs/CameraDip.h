#pragma once

#include "engine/graphics/Camera.h"
#include "engine/world/Object.h"

namespace Zuvo::Games::Gloamforge
{

/// The ground gives way a little under a heavy step. Only the picture moves: the camera is back before anybody reads it again.
class CameraDip
{
public:
    CameraDip();

    void Nudge(bool calm);
    /// Once the camera stands where it will be drawn from.
    void Apply(float dt);
    void Undo();

private:
    float _left = 0.0f, _seconds = 1.0f, _meters = 0.0f;
    Ref<Camera> _moved;
    Vec3 _offset{0.0f};
    Subscription _drawn;
};

}
