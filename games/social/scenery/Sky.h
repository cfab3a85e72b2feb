#pragma once

#include <memory>

#include "base/Event.h"
#include "engine/graphics/Material.h"
#include "engine/world/Component.h"

namespace Zuvo
{
class Camera;
}

namespace Zuvo::Games::Social
{

/// What is above: one colour overhead that runs into the fog at the horizon, with clouds by day, stars and a moon by night. It
/// stays around whoever looks.
class Sky final : public Component
{
public:
    /// 0 by day, 1 by night; night to begin with.
    void SetDarkness(float dark);

    void Created() override;

private:
    void AddStars();
    void AddMoon();
    void AddClouds();
    void Follow(Camera& camera);

    std::shared_ptr<Material> _dome, _stars, _moon, _moonShine, _clouds;
    Subscription _rendering;
};

}
