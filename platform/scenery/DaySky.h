#pragma once

#include "platform/scenery/Sky.h"

namespace Zuvo::Platform
{

/// A sky that changes with the hours: clouds by day, stars and a moon by night. The camera's background becomes the fog's colour.
class DaySky final : public Component
{
public:
    /// 0 by day, 1 by night; night to begin with.
    void SetDarkness(float dark);

    void Created() override;

private:
    std::shared_ptr<Material> _dome, _stars, _clouds;
    Sky::Moon _moon;
    Subscription _rendering;
};

}
