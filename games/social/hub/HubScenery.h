#pragma once

#include "engine/world/Component.h"
#include "platform/scenery/Scenery.h"

namespace Zuvo::Games::Social
{

/// Everything of the plaza that is only seen. It stands on the world's own object.
class HubScenery final : public Component
{
public:
    void Created() override;

private:
    void BuildGround();
    void BuildBenches();
    void BuildLamps();
    void BuildForest();
    void SetAtmosphere();

    Platform::Scenery _scenery;
};

}
