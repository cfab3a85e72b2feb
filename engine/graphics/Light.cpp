/*
 * Puts a new light on its world's list, after dropping references gone null.
 */
#include "engine/graphics/Light.h"

#include "engine/graphics/RenderScene.h"

namespace Zuvo
{

void Light::Created()
{
    auto& lights = RenderScene::Of(InWorld()).Lights;
    std::erase_if(lights, [](const Ref<Light>& light) { return !light; });
    lights.push_back(*this);
}

}
