#pragma once

#include "base/Event.h"
#include "engine/world/Component.h"
#include "platform/scenery/Scenery.h"

namespace Zuvo
{
class Camera;
}

namespace Zuvo::Games::Creative
{

/// Everything around the blocks: a small island in a calm sea at night, with a dock for guests and a lighthouse far out.
class IslandScenery final : public Component
{
public:
    void Created() override;
    void Update() override;

private:
    void BuildSea();
    void BuildGround();
    void BuildPlot();
    void BuildLights(Platform::Scenery& parts);
    void BuildDock();
    void BuildWoods();
    void BuildLighthouse();
    void BuildSky();
    void SetLight();

    Ref<Object> _sky, _beam;
    Subscription _rendering;
};

}
