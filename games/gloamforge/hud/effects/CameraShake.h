#pragma once

#include "engine/graphics/Camera.h"
#include "engine/world/Object.h"

namespace Zuvo::Games::Gloamforge
{

/// Shakes the picture. The camera is back in its place as soon as it is drawn, so nobody else notices.
class CameraShake
{
public:
    CameraShake();
    ~CameraShake() { Undo(); }

    void Start(double now, float seconds, float meters, bool calm);
    void Stop() { _until = 0.0; }
    /// Once the camera stands where it will be drawn from.
    void Apply(double now, bool calm);

private:
    void Undo();

    double _until = 0.0;
    float _meters = 0.0f;
    Ref<Camera> _moved;
    Vec3 _offset{0.0f};
    Subscription _drawn;
};

}
